using System.Diagnostics.CodeAnalysis;

namespace Grellix.Domain;

/// <summary>One sky: its planets in their order, how many are won, and what that pays.</summary>
public sealed class MinigameEventModel(
    Lifetime lifetime, MinigameEventDef def, MinigameEventData data, AppSharedFormulaContext formulas, MinigameRewardSettingsModel rewards, CurrenciesModel currencies)
    : Model<MinigameEventDef, MinigameEventData>(lifetime, def, data)
{
    public string Key => Def.key;
    public string TimedEventKey => Def.timedEventKey;
    public List<MinigameEventPlanetDef> Planets => Def.planets;
    public List<DropDef> MilestoneRewards => Def.milestoneRewards;
    public int PlanetsFinished => Data.PlanetsFinished.Value;
    public bool GalaxyConquered => PlanetsFinished >= Planets.Count;

    /// <summary>From 1. 0 before the first.</summary>
    public int LastMilestoneClaimed => Data.LastMilestoneClaimed.Value;

    public MinigameEventPlanetDef? NextPlanet => GalaxyConquered ? null : Planets[PlanetsFinished];

    /// <summary>What things cost in Tokens.</summary>
    public int EnergyNeededStartStrong => Def.energyNeededStartStrong;
    public int EnergyNeededLevelUp => Def.energyNeededLevelUp;
    public int EnergyNeededSupplyDrop => Def.energyNeededMinibossEncounter;
    public int EnergyNeededDeathRevival => Def.energyNeededDeathRevival;

    /// <summary>How many were won when it last ended: the next run may have begun before anybody reads it. Not saved.</summary>
    public int LastPlanetsFinished { get; set; }

    /// <summary>Whether the player had flown there by then. Not saved.</summary>
    public bool WasVisited { get; set; }

    /// <summary>The planet that is played. Not saved.</summary>
    public int CurrentPlanetIndex { get; set; }

    public MinigameRewardSettingsModel MinigameRewardSettingModel => rewards;

    /// <summary>What its first victory pays in this sky. Nothing: what the planet itself pays.</summary>
    public List<DropDef> GetRewardsForPlanetIndex(int planetIndex)
    {
        if (planetIndex >= Def.minigameReward.Count || string.IsNullOrEmpty(Def.minigameReward[planetIndex])) return [];
        var setting = rewards.Get(Def.minigameReward[planetIndex]).Def;
        var isPromised = setting.drops.Exists(IsPromised);
        return [.. setting.drops.Where((drop, index) => isPromised && drop is CurrencyDropDef money && (money.gpsCoefficient is not null || Data.Promised.ContainsKey(money.currency)) ? IsPromised(drop) : setting.enabledExpression?[index].Calc(formulas) ?? false)];
    }

    /// <summary>Whoever comes to a new land meanwhile is still paid in what he was shown.</summary>
    bool IsPromised(DropDef drop) => drop is CurrencyDropDef { gpsCoefficient: not null } money && Data.Promised.TryGetValue(money.currency, out _);

    /// <summary>The same, with what the planet pays in its place. Amounts never fall below those that the player was shown.</summary>
    public List<DropDef> GetRewards(int planetIndex, MinigameModel planet) => (GetRewardsForPlanetIndex(planetIndex) is { Count: > 0 } own ? own : planet.Drops).ConvertAll(Keep);

    DropDef Keep(DropDef drop) => drop is CurrencyDropDef { gpsCoefficient: not null } money && Data.Promised.TryGetValue(money.currency, out var income)
        ? new CurrencyDropDef { type = money.type, currency = money.currency, amount = currencies.CalculateAmount(money, BigDouble.Max(income, currencies.Get(money.currency).BestPace)) }
        : drop;
}

/// <summary>All skies.</summary>
public sealed class MinigameEventsModel(
    Lifetime lifetime, Func<MinigameEventDef, MinigameEventData, MinigameEventModel> factory, LookupCollection<MinigameEventDef> defs, GameData gameData,
    MinigamesModel minigames, LookupCollection<StoreItemDef> storeItems)
    : KeyedSingleInstanceModel<MinigameEventDef, MinigameEventData, MinigameEventModel>(lifetime, factory, defs, gameData.MinigameEventsData.Lookup)
{
    public IReadOnlyList<MinigameEventModel> AllValues => Values;

    /// <summary>What is on offer sells Tokens, too. Only then pages take them.</summary>
    public bool HasReviveTokenCurrentEvent =>
        TryGetActive(out var sky) && sky is not null && storeItems.TryGet(sky.Def.popupStoreItem, out var item)
        && item.extraDrops.Exists(static drop => drop is CurrencyDropDef { currency: CurrencyKeys.MinigameReviveToken });

    /// <summary>Whoever flies now has somewhere to go.</summary>
    public bool HasPlanetToWin => TryFindActive(out var sky) && !sky.GalaxyConquered;

    public MinigameEventModel? GetByEventKey(string? eventKey) => Values.Find(sky => sky.TimedEventKey == eventKey);

    /// <summary>The sky of the run, else the one that is open.</summary>
    /// <returns>Whether there is one. It may still have no planets, and then no model.</returns>
    public bool TryGetActive(out MinigameEventModel? model)
    {
        model = null;
        if (!minigames.HasAvailableGames) return false;
        model = gameData.IsPlayingGalaxySkirmora && minigames.CurrentModel?.EventModel is { } own ? own : GetByEventKey(minigames.OpenSky);
        return true;
    }

    /// <summary>The same for those who can't do without its planets.</summary>
    public bool TryFindActive([NotNullWhen(true)] out MinigameEventModel? model) => TryGetActive(out model) && model is not null;
}

/// <summary>What the victories of one planet pay.</summary>
public sealed class MinigameRewardSettingModel(Lifetime lifetime, MinigameRewardSettingsDef def, MinigameRewardSettingsData data)
    : Model<MinigameRewardSettingsDef, MinigameRewardSettingsData>(lifetime, def, data);

public sealed class MinigameRewardSettingsModel(
    Lifetime lifetime, Func<MinigameRewardSettingsDef, MinigameRewardSettingsData, MinigameRewardSettingModel> factory, LookupCollection<MinigameRewardSettingsDef> defs,
    GameData gameData)
    : KeyedSingleInstanceModel<MinigameRewardSettingsDef, MinigameRewardSettingsData, MinigameRewardSettingModel>(lifetime, factory, defs, gameData.MinigameRewardsSettingsData.Lookup);
