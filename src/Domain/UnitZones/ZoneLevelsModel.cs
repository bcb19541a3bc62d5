/*
 * Tells which zone level of the current location comes next and whether enough was earned to open
 * it. ZoneLevelsModel filters and orders the levels, while each ZoneLevelModel judges its own cost
 * against CurrenciesModel. Nothing here opens a level: IsUnlocked is read from the data, and Next
 * and CanBeUnlocked follow from it.
 */
namespace Grellix.Domain;

/// <summary>The stages that open as the player earns. Nothing is paid for them.</summary>
public sealed class ZoneLevelsModel : KeyedSingleInstanceModel<ZoneLevelDef, ZoneLevelData, ZoneLevelModel>
{
    readonly Computed<List<ZoneLevelModel>> locationValues;
    readonly Computed<ZoneLevelModel?> next;

    public ZoneLevelsModel(Lifetime lifetime, Func<ZoneLevelDef, ZoneLevelData, ZoneLevelModel> factory, LookupCollection<ZoneLevelDef> defs, GameData gameData)
        : base(lifetime, factory, defs, gameData.ZoneLevels.Lookup)
    {
        locationValues = new(lifetime, () => Values.FindAll(level => level.Location == gameData.CurrentLocation.Value));
        // With level index 1 open and 2 and 3 locked, this gives 2. MinBy returns null for an
        // empty sequence of a reference type, so Next is null when no level here is locked.
        next = new(lifetime, () => LocationValues.Where(level => !level.IsUnlocked).MinBy(level => level.LevelIndex));
    }

    public IReadOnlyList<ZoneLevelModel> AllValues => Values;

    /// <summary>Those of the location where the player is.</summary>
    public List<ZoneLevelModel> LocationValues => locationValues.Value;

    /// <summary>The lowest that is still locked.</summary>
    public ZoneLevelModel? Next => next.Value;

    /// <summary>What must be earned for it, if that opens it.</summary>
    public KeyValuePair<string, BigDouble>? NextCost => Next is { Cost.Count: > 0 } level ? level.Cost.First() : null;
}

public sealed class ZoneLevelModel : Model<ZoneLevelDef, ZoneLevelData>
{
    readonly CurrenciesModel currencies;
    readonly AppSharedFormulaContext formulas;
    readonly Computed<bool> canBeUnlocked;

    public ZoneLevelModel(Lifetime lifetime, ZoneLevelDef def, ZoneLevelData data, CurrenciesModel currencies, AppSharedFormulaContext formulas) : base(lifetime, def, data)
    {
        (this.currencies, this.formulas) = (currencies, formulas);
        canBeUnlocked = new Computed<bool>(lifetime, HasEarnedEnough);
    }

    public string Key => Def.key;
    public string Location => Def.location;
    public int LevelIndex => Def.levelIndex;

    /// <summary>As the player counts.</summary>
    public int Level => LevelIndex + 1;

    /// <summary>What must have been earned, spent or not.</summary>
    public Dictionary<string, BigDouble> Cost => Def.cost;

    public bool IsUnlocked => Data.IsUnlocked.Value;
    public bool CanBeUnlocked => canBeUnlocked.Value;

    public override void Initialize()
    {
        base.Initialize();
        // The function reads the state when it is called, so it yields 0 before the unlocking and
        // 1 after it. A key of "a" gives the variable a_Opened.
        formulas.RegisterVariable($"{Key}_Opened", () => IsUnlocked ? 1 : 0);
    }

    /// <summary>
    /// False for an open level, so it isn't offered again. Otherwise the first currency that falls
    /// short decides. An empty cost passes at once, although NextCost is null for it.
    /// </summary>
    bool HasEarnedEnough()
    {
        if (IsUnlocked) return false;
        foreach (var (currency, amount) in Cost)
            if (!currencies.Get(currency).IsEnoughCollected(amount))
                return false;
        return true;
    }
}

public sealed class ZoneLevelsModule : KeyedModelModule<ZoneLevelDef, ZoneLevelData, ZoneLevelModel, ZoneLevelsModel>;
