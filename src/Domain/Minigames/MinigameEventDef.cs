namespace Grellix.Domain;

/// <summary>The space minigame as a timed event: its planets and prices, energy prices and milestone rewards.</summary>
[DDEObject]
public sealed class MinigameEventDef
{
    [DDE("key")] public string key;
    /// <summary>While it runs, one can fly there.</summary>
    [DDE("timed_event"), DDEExternalKey(typeof(TimedEventDef))] public string timedEventKey;
    /// <summary>Sold in the list of planets. Tokens are taken only if it has some among its extra drops.</summary>
    [DDE("popup_store_item", null), DDEExternalKey(typeof(StoreItemDef))] public string? popupStoreItem;
    /// <summary>In their order: each opens the next.</summary>
    [DDE("planets")] public List<MinigameEventPlanetDef> planets;
    /// <summary>The first one for the first planet, and so on.</summary>
    [DDE("milestone_rewards", DDE.Empty)] public List<DropDef> milestoneRewards;
    /// <summary>What each planet pays in this sky. Without it: the drops of the planet.</summary>
    [DDE("reward_settings", DDE.Empty), DDEExternalKey(typeof(MinigameRewardSettingsDef))] public List<string> minigameReward;
    /// <summary>In Tokens, as the next three.</summary>
    [DDE("energy_needed_start_strong", 1)] public int energyNeededStartStrong;
    /// <summary>For all three upgrades of a level.</summary>
    [DDE("energy_needed_level_up", 1)] public int energyNeededLevelUp;
    /// <summary>For both things in a crate.</summary>
    [DDE("energy_needed_miniboss_encounter", 1)] public int energyNeededMinibossEncounter;
    /// <summary>To go on after a fall.</summary>
    [DDE("energy_needed_death_revival", 1)] public int energyNeededDeathRevival;
}
