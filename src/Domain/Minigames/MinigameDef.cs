namespace Grellix.Domain;

/// <summary>One planet of the space minigame: its waves, spawners, bosses, upgrades and rewards.</summary>
[DDEObject]
public sealed class MinigameDef
{
    [DDE("key")] public string key;
    [DDE("maximum_deaths", 1)] public int maximumDeaths;
    [DDE("planet_pos_x", 0f)] public float posX;
    [DDE("planet_pos_z", 0f)] public float posZ;
    [DDE("world_name_in_scene", "")] public string worldName;
    [DDE("worlds_container_tag", "")] public string worldsContainerTag;
    [DDE("durations_in_sec", DDE.Empty)] public List<float> waveDurationSeconds;
    [DDE("time_delay_between_waves", DDE.Empty)] public List<float> timeDelayBetweenWavesSeconds;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    [DDE("has_boss_fight", false)] public bool isBossFight;
    [DDE("final_boss_key", ""), DDEExternalKey(typeof(UnitDef))] public string finalBossKey;
    [DDE("spawners", DDE.Empty)] public List<SpawnerDef> spawners;
    [DDE("mini_bosses", DDE.Empty), DDEExternalKey(typeof(UnitZoneDef), None = "null")] public List<string> miniBossSpawners;
    [DDE("upgrade_time", DDE.Empty)] public List<float> upgradeTimes;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    [DDE("has_start_strong", false)] public bool hasStartStrong;
    [DDE("start_strong_upgrades", DDE.Empty), DDEExternalKey(typeof(UpgradeDef))] public List<string> startStrongUpgrades;
    [DDE("android_ad_unit", null)] public string? androidAdUnit;
    [DDE("ios_ad_unit", null)] public string? iosAdUnit;
}
