namespace Grellix.Domain;

/// <summary>The space minigame as a timed event: its planets and prices, energy prices and milestone rewards.</summary>
[DDEObject]
public sealed class MinigameEventDef
{
    [DDE("key")] public string key;
    [DDE("timed_event"), DDEExternalKey(typeof(TimedEventDef))] public string timedEventKey;
    [DDE("popup_store_item", null), DDEExternalKey(typeof(StoreItemDef))] public string? popupStoreItem;
    [DDE("planets")] public List<MinigameEventPlanetDef> planets;
    [DDE("milestone_rewards", DDE.Empty)] public List<DropDef> milestoneRewards;
    [DDE("reward_settings", DDE.Empty), DDEExternalKey(typeof(MinigameRewardSettingsDef))] public List<string> minigameReward;
    [DDE("energy_needed_start_strong", 1)] public int energyNeededStartStrong;
    [DDE("energy_needed_level_up", 1)] public int energyNeededLevelUp;
    [DDE("energy_needed_miniboss_encounter", 1)] public int energyNeededMinibossEncounter;
    [DDE("energy_needed_death_revival", 1)] public int energyNeededDeathRevival;
}
