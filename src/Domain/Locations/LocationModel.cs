namespace Grellix.Domain;

/// <summary>One world of the game with the player's level in it. Two level systems share one experience value.</summary>
public sealed class LocationModel : Model<LocationDef, LocationData>
{
    readonly AppSharedFormulaContext sharedContext;
    readonly FormulaContext<BigDouble> formulaContext, newFormulaContext, anyLevelContext;
    readonly Dictionary<int, Computed<int>> newLevels = [];
    readonly Computed<BigDouble> levelExp, newLevelExp;
    readonly Computed<bool> hasNewLevelSystem, hasLevelUpPhase2;
    readonly Computed<int> earnedLevels;
    readonly Atom<bool> isLevelingUp;
    int anyLevelIndex;

    public LocationModel(Lifetime lifetime, LocationDef def, LocationData data, AppSharedFormulaContext sharedContext, Features features)
        : base(lifetime, def, data)
    {
        this.sharedContext = sharedContext;
        formulaContext = ContextOf(() => LevelIndex);
        newFormulaContext = ContextOf(() => NewLevelIndex);
        anyLevelContext = ContextOf(() => anyLevelIndex);
        levelExp = new Computed<BigDouble>(lifetime, GetLevelExp);
        newLevelExp = new Computed<BigDouble>(lifetime, GetNewLevelExp);
        hasNewLevelSystem = new Computed<bool>(lifetime, () =>
            Def is { newMaxLevel: > 0, newLevelExp.Count: > 0 } && features.IsEnabled(FeatureToggles.NewLevelProgression));
        hasLevelUpPhase2 = new Computed<bool>(lifetime, () => HasNewLevelSystem && features.IsEnabled(FeatureToggles.LevelUpPhase2));
        earnedLevels = new Computed<int>(lifetime, CountEarnedLevels);
        isLevelingUp = new Atom<bool>(lifetime, false);
    }

    public string Key => Def.key;

    public string LocationScene => Def.locationScene;

    public string HomeConstruction => Def.homeConstruction;

    public bool IsMain => Key == CoreConstants.Locations.MAIN;

    public string? PlayerGuid => Data.PlayerGuid.Value;

    public int LevelIndex => Data.LevelIndex.Value;

    public int Level => LevelIndex + 1;

    /// <summary>The player has caught something there.</summary>
    public bool HasBegun => IsMain || LevelIndex > 0 || Exp > BigDouble.Zero;

    public int MaxLevelIndex => Def.maxLevel - 1;

    public bool AtMaxLevel => LevelIndex >= MaxLevelIndex;

    /// <summary>Gathered inside the current level, whichever system counts.</summary>
    public BigDouble Exp => Data.Exp.Value;

    public BigDouble LevelExp => levelExp.Value;

    public int NewLevelIndex => Data.NewLevelIndex.Value;

    public int NewLevel => NewLevelIndex + 1;

    public int NewMaxLevelIndex => Def.newMaxLevel - 1;

    public bool AtNewMaxLevel => NewLevelIndex >= NewMaxLevelIndex;

    public BigDouble NewLevelExp => newLevelExp.Value;

    /// <summary>The feature is on, and the location has levels for it.</summary>
    public bool HasNewLevelSystem => hasNewLevelSystem.Value;

    public bool HasLevelUpPhase2 => hasLevelUpPhase2.Value;

    public int CurrentLevel => HasNewLevelSystem ? NewLevel : Level;

    public int CurrentLevelIndex => HasNewLevelSystem ? NewLevelIndex : LevelIndex;

    public BigDouble CurrentLevelExp => HasNewLevelSystem ? NewLevelExp : LevelExp;

    public bool IsMaxed => HasNewLevelSystem ? AtNewMaxLevel : AtMaxLevel;

    /// <summary>Enough experience was gathered for the next level.</summary>
    public bool CanLevelUp => !IsMaxed && Exp >= CurrentLevelExp;

    /// <summary>It suffices for so many.</summary>
    public int EarnedLevels => earnedLevels.Value;

    /// <summary>A level-up is being shown. Not saved.</summary>
    public bool IsLevelingUp { get => isLevelingUp.Value; set => isLevelingUp.Value = value; }

    public BigDouble GetLevelExp() => Calc(Def.levelExp, LevelIndex, formulaContext);

    public BigDouble GetNewLevelExp() => HasNewLevelSystem ? Calc(Def.newLevelExp!, NewLevelIndex, newFormulaContext) : GetLevelExp();

    /// <summary>All experience that the levels of the old system have cost so far.</summary>
    public BigDouble ComputeSpentOldExp() => GetOldExpUpTo(LevelIndex);

    /// <summary>An older version has saved levels, and none were counted in the new way since.</summary>
    internal bool HasOldLevelsOnly => LevelIndex > 0 && NewLevelIndex == 0;

    /// <summary>All experience that was ever gathered here.</summary>
    internal BigDouble TotalExp => Exp + (!HasNewLevelSystem || HasOldLevelsOnly ? ComputeSpentOldExp() : GetNewExpUpTo(NewLevelIndex));

    public BigDouble GetNewLevelExpForIndex(int levelIndex) => HasNewLevelSystem ? GetExp(Def.newLevelExp!, levelIndex) : BigDouble.Zero;

    /// <summary>The level of the new system that takes as much experience. Requirements are written in old levels.</summary>
    public int GetNewLevelForOldLevel(int oldLevel) => (newLevels.TryGetValue(oldLevel, out var newLevel) ? newLevel : AddNewLevel(oldLevel)).Value;

    /// <summary>The level index of the old system that the levels of the new one have paid for.</summary>
    public int ComputeAlignedOldLevelIndex()
    {
        if (!HasNewLevelSystem) return LevelIndex;

        var left = GetNewExpUpTo(NewLevelIndex);
        var index = 0;
        for (; index < MaxLevelIndex; index++)
        {
            var exp = GetExp(Def.levelExp, index);
            if (left < exp) break;
            left -= exp;
        }

        return index;
    }

    Computed<int> AddNewLevel(int oldLevel) => newLevels[oldLevel] = new Computed<int>(Lifetime, () => ToNewLevel(oldLevel));

    int ToNewLevel(int oldLevel)
    {
        if (!HasNewLevelSystem) return oldLevel;

        var total = GetOldExpUpTo(oldLevel - 1);
        var spent = BigDouble.Zero;
        var level = 1;
        for (; level <= Def.newMaxLevel && spent < total; level++) spent += GetExp(Def.newLevelExp!, level - 1);
        return Math.Min(level, Def.newMaxLevel);
    }

    /// <summary>What the first levels of the old system cost together.</summary>
    internal BigDouble GetOldExpUpTo(int levelIndex) => GetExpUpTo(Def.levelExp, levelIndex);

    /// <summary>So much of all experience that a level takes is there, from 0 to 1.</summary>
    public float ShareOfWayTo(int level) => GetExpUpTo(HasNewLevelSystem ? Def.newLevelExp! : Def.levelExp, level - 1) is var all && all > BigDouble.Zero ? Math.Clamp((TotalExp / all).ToFloatUnsafe(), 0, 1) : 1;

    BigDouble GetNewExpUpTo(int levelIndex) => GetExpUpTo(Def.newLevelExp!, levelIndex);

    BigDouble GetExpUpTo(List<FormulaBigDouble> formulas, int levelIndex)
    {
        var sum = BigDouble.Zero;
        for (var i = 0; i < levelIndex; i++) sum += GetExp(formulas, i);
        return sum;
    }

    int CountEarnedLevels()
    {
        var (formulas, last, left) = HasNewLevelSystem ? (Def.newLevelExp!, NewMaxLevelIndex, Exp) : (Def.levelExp, MaxLevelIndex, Exp);
        var index = CurrentLevelIndex;
        while (index < last && left >= GetExp(formulas, index)) left -= GetExp(formulas, index++);
        return index - CurrentLevelIndex;
    }

    BigDouble GetExp(List<FormulaBigDouble> formulas, int index)
    {
        anyLevelIndex = index;
        return Calc(formulas, index, anyLevelContext);
    }

    /// <summary>The last formula serves all further levels.</summary>
    static BigDouble Calc(List<FormulaBigDouble> formulas, int index, FormulaContext<BigDouble> context) =>
        formulas[Math.Min(index, formulas.Count - 1)]?.Calc(context) ?? BigDouble.Zero;

    FormulaContext<BigDouble> ContextOf(Func<BigDouble> n)
    {
        var context = new FormulaContext<BigDouble>(sharedContext);
        context.RegisterVariable("n", n);
        return context;
    }
}
