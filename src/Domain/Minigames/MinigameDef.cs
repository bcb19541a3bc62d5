namespace Grellix.Domain;

/// <summary>One planet of the space minigame: its waves, spawners, bosses, upgrades and rewards.</summary>
[DDEObject]
public sealed class MinigameDef
{
    [DDE("key")] public string key;
    [DDE("maximum_deaths", 1)] public int maximumDeaths;
    /// <summary>Its middle, where one lands.</summary>
    [DDE("planet_pos_x", 0f)] public float posX;
    [DDE("planet_pos_z", 0f)] public float posZ;
    /// <summary>The object with its pictures.</summary>
    [DDE("world_name_in_scene", "")] public string worldName;
    /// <summary>The object that holds those of all planets has this tag.</summary>
    [DDE("worlds_container_tag", "")] public string worldsContainerTag;
    /// <summary>Of each wave, in seconds.</summary>
    [DDE("durations_in_sec", DDE.Empty)] public List<float> waveDurationSeconds;
    /// <summary>The rest before each wave, in seconds.</summary>
    [DDE("time_delay_between_waves", DDE.Empty)] public List<float> timeDelayBetweenWavesSeconds;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>The last wave ends with a giant, not by the clock.</summary>
    [DDE("has_boss_fight", false)] public bool isBossFight;
    /// <summary>Who that is.</summary>
    [DDE("final_boss_key", ""), DDEExternalKey(typeof(UnitDef))] public string finalBossKey;
    /// <summary>The rings of each wave, counted from 0.</summary>
    [DDE("spawners", DDE.Empty)] public List<SpawnerDef> spawners;
    /// <summary>For each wave the ring of a small giant, or "null". Who lives in it has the same key, or no crate falls.</summary>
    [DDE("mini_bosses", DDE.Empty), DDEExternalKey(typeof(UnitZoneDef), None = "null")] public List<string> miniBossSpawners;
    /// <summary>The ring of those that gather around who stands.</summary>
    [DDE("crowd", null), DDEExternalKey(typeof(UnitZoneDef))] public string? crowd;
    /// <summary>Seconds of catching for each level.</summary>
    [DDE("upgrade_time", DDE.Empty)] public List<float> upgradeTimes;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
    /// <summary>Right after the landing one can have some levels for a scene or Tokens.</summary>
    [DDE("has_start_strong", false)] public bool hasStartStrong;
    /// <summary>Which ones. Three are given.</summary>
    [DDE("start_strong_upgrades", DDE.Empty), DDEExternalKey(typeof(UpgradeDef))] public List<string> startStrongUpgrades;
    [DDE("android_ad_unit", null)] public string? androidAdUnit;
    [DDE("ios_ad_unit", null)] public string? iosAdUnit;
}
