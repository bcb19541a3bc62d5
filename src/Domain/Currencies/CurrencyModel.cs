namespace Grellix.Domain;

/// <summary>One currency: what is saved of it, what the player can spend, and what the counters show.</summary>
public sealed class CurrencyModel : Model<CurrencyDef, CurrencyData>
{
    readonly AppSharedFormulaContext formulas;
    readonly GamePropertiesModel properties;
    readonly ReactiveList<DelayedCurrencyVisualization> pending = new();
    readonly Dictionary<string, BigDouble> investigations = [];
    readonly Atom<int> investigationsVersion;
    readonly Atom<BigDouble> mineNotCollected;
    readonly Computed<BigDouble> allInvestigationAmount, amount, shownAmount;
    BigDouble rest = BigDouble.Zero;

    public CurrencyModel(Lifetime lifetime, CurrencyDef def, CurrencyData data, AppSharedFormulaContext formulas, GamePropertiesModel properties)
        : base(lifetime, def, data)
    {
        this.formulas = formulas;
        this.properties = properties;
        Boosts = new BoostCollection<CurrencyParameter>(lifetime);
        investigationsVersion = new Atom<int>(lifetime, 0);
        mineNotCollected = new Atom<BigDouble>(lifetime, BigDouble.Zero);
        allInvestigationAmount = new Computed<BigDouble>(lifetime, () =>
        {
            _ = investigationsVersion.Value;
            var sum = BigDouble.Zero;
            foreach (var (_, reserved) in investigations) sum += reserved; // each frame, while research runs
            return sum;
        });
        amount = new Computed<BigDouble>(lifetime, () =>
        {
            var held = Data.Amount.Value + MineNotCollected;
            var max = MaxAmount;
            return (max > BigDouble.Zero ? BigDouble.Min(held, max) : held) - AllInvestigationAmount;
        });
        shownAmount = new Computed<BigDouble>(lifetime, () =>
        {
            var shown = Amount;
            foreach (var handle in pending) shown -= handle.Amount;
            return BigDouble.Max(shown, BigDouble.Min(Amount, BigDouble.Zero)); // a gain can be spent before its icon has landed
        });
    }

    public BoostCollection<CurrencyParameter> Boosts { get; }

    public string Key => Def.key;
    public string Location => Def.location;
    public CurrencyCategory Category => Def.category;
    public string? SaleConstruction => Def.saleConstruction;

    /// <summary>The building that it is for.</summary>
    public string? Building => Def.takenBy.FirstOrDefault();

    public bool IsMoney => Def.IsMoney;

    /// <summary>Single buildings take it.</summary>
    public bool IsSupply => Category == CurrencyCategory.Secondary && !IsMoney;

    public bool LoseOnDeath => Def.loseOnDeath;
    public bool IsSpecial => Def.isSpecial;
    public bool IsInstantDrop => Def.instantDrop;
    public string? Quest => Def.quest;
    public bool HasQuest => Def.isQuest;
    public bool IsQuestCategory => Category == CurrencyCategory.Quest;
    public bool IsEvent => Def.isEvent;

    /// <summary>A quest counts its units, a leaderboard what was caught, some medals who was beaten. So nothing that raises the pay of animals raises it.</summary>
    public bool CountsCatches => IsEvent || IsQuestCategory || Def.countsCatches;

    public bool IsAffectedByCheats => Def.affectedByCheats;
    public bool IsAffectedByScale => Def.affectedByScale;
    public string? StoreGroup => Def.storeGroup;
    public string? SkipRewardCurrency => Def.skipRewardCurrency;
    public string? WorldEffectTemplate => Def.worldEffectTemplate;
    public string? ShowZone => Def.showZone;
    public bool IsWinter => Def.isWinter;
    public BoostTag Tag => Def.boostTag ?? BoostTag.None;

    /// <summary>What the player can spend. The maximum cuts before reservations are taken off, so it can be negative.</summary>
    public BigDouble Amount => amount.Value;

    public BigDouble AmountWithoutMines => Amount - MineNotCollected;

    /// <summary>What the counters show: gains whose icons are still flying are left out.</summary>
    public BigDouble AmountWithDelayedVisualization => shownAmount.Value;

    /// <summary>Nothing means that there is no maximum.</summary>
    public BigDouble MaxAmount => Boosts.GetValue(CurrencyParameter.MaxAmount) * properties.Get(GameProperties.Floats.ProductionCapacity);

    public bool HasMaxAmount => BigDouble.Abs(MaxAmount) > BigDouble.Zero;

    public bool IsMaxedOut => IsMaxed(Amount);

    public BigDouble TotalCollected => Data.TotalCollected.Value;

    /// <summary>The player has had some.</summary>
    public bool IsKnown => TotalCollected > BigDouble.Zero || Amount > BigDouble.Zero;

    public BigDouble CollectedBeforeReset => Data.CollectedBeforeReset.Value + MineNotCollected;

    /// <summary>Income per minute, as the simulation last measured it.</summary>
    public BigDouble Gps
    {
        get => Data.Gps.Value;
        set
        {
            Data.Gps.Value = value;
            Data.NoteBest();
        }
    }

    /// <summary>What the automatic mines hold. The simulation keeps it up to date.</summary>
    public BigDouble MineNotCollected { get => mineNotCollected.Value; set => mineNotCollected.Value = value; }

    /// <summary>The amount before the running investigations reserved theirs, by which they share the balance.</summary>
    public BigDouble PrevAmount { get; set; }

    /// <summary>What running investigations have reserved, by their keys.</summary>
    public IReadOnlyDictionary<string, BigDouble> Investigations
    {
        get
        {
            _ = investigationsVersion.Value;
            return investigations;
        }
    }

    public BigDouble AllInvestigationAmount => allInvestigationAmount.Value;

    public bool IsTakenBy(string building) => Def.takenBy.Contains(building);

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable($"gps_{Key}", () => Gps);
        formulas.RegisterVariable($"earned_{Key}", () => EarnedLately);
        formulas.RegisterVariable($"best_{Key}", () => EarnedAtBest);
        formulas.RegisterVariable($"pace_{Key}", () => BestPace);
        formulas.RegisterVariable($"owned_{Key}", () => Amount);
        formulas.RegisterVariable($"total_collected_{Key}", () => TotalCollected);
        formulas.RegisterVariable($"collected_before_reset_{Key}", () => CollectedBeforeReset);
        Boosts.RegisterAdditiveValue(Lifetime, CurrencyParameter.MaxAmount, Def.maxAmount, BoostInfos.Initial);
    }

    /// <summary>What the player himself earns by a minute's hunting. As long as he has hunted little for it, a careful guess is part of it.</summary>
    /// <param name="best">What somebody would earn who does everything right. Nobody is taken to earn more.</param>
    public BigDouble GetOwnIncome(BigDouble best)
    {
        const float UsualShare = 0.2f;

        var seconds = Data.HuntSeconds.Value;
        var guess = best * (UsualShare * MathF.Max(CurrencyData.HuntMemory - seconds, 0));
        return BigDouble.Min((Data.Caught.Value * 60 + guess) / MathF.Max(seconds, CurrencyData.HuntMemory), best);
    }

    /// <summary>What a minute of his hunting brings by now. <see cref="Gps"/> is careful, for what one tap gives: half of it, and minutes late for who earns more all at once.</summary>
    public BigDouble EarnedNow => BigDouble.Max(Gps, Data.JustCaught.Value * 60 / CurrencyData.ShortMemory);

    /// <summary>What a minute of his hunting brought lately, all in all. It is what others who hunt for him go by, and steadier than <see cref="EarnedNow"/>.</summary>
    public BigDouble EarnedLately => Data.EarnedLately;

    /// <summary>What helpers go by who hunt through the night. It doesn't fall while he does something else, so they bring what their hut has promised.</summary>
    public BigDouble EarnedAtBest => BigDouble.Max(EarnedLately, BestHunt);

    /// <summary>The most that a minute's hunting has brought. It changes only when he gets better.</summary>
    public BigDouble BestHunt => Data.BestHunt.Value;

    /// <summary>What prizes go by that shall be felt: a minute of hunting as it was when he did nothing else. It is soon there after a purchase, and isn't forgotten while he hunts for something else.</summary>
    public BigDouble BestPace => BigDouble.Max(EarnedAtBest, Data.BestPace.Value);

    /// <summary>One second of his hunting brings more.</summary>
    public bool IsTrifle(BigDouble amount) => amount * 60 < EarnedAtBest;

    /// <summary>Nobody can spend a part of a coin: catches pay whole ones, and what is left of one comes with the next. So load, purse and prices always add up.</summary>
    internal BigDouble TakeWhole(BigDouble earned)
    {
        const double Rounding = 1e-6;

        var whole = BigDouble.Floor(rest + earned + Rounding);
        rest += earned - whole;
        return whole;
    }

    /// <summary>The saved amount covers it. What mines hold and what is reserved doesn't matter.</summary>
    public bool IsEnough(BigDouble price) => Data.Amount.Value >= price;

    /// <summary>The spendable amount covers it. Before paying, the automatic mines have to be collected.</summary>
    public bool IsEnoughWithAutoCollect(BigDouble price) => Amount >= price;

    public bool IsEnoughCollected(BigDouble total) => TotalCollected >= total;

    public bool IsEnoughCollectedBeforeReset(BigDouble total) => CollectedBeforeReset >= total;

    public bool IsMaxed(BigDouble held) => HasMaxAmount && held >= MaxAmount;

    /// <summary>Holds a gain back from the counters until the caller disposes the handle.</summary>
    public DelayedCurrencyVisualization AddDelayedCurrency(BigDouble gain) => Hold(new DelayedCurrencyVisualization(this, gain));

    /// <summary>The same for a gain that a screen animates.</summary>
    public AnimatedCurrencyVisualization AddAnimatedCurrency(BigDouble gain) => Hold(new AnimatedCurrencyVisualization(this, gain));

    public void RemoveDelayedCurrency(DelayedCurrencyVisualization handle) => pending.Remove(handle);

    public void SetInvestigation(string key, BigDouble reserved)
    {
        if (investigations.TryGetValue(key, out var before) && before.IsExactly(reserved)) return;
        investigations[key] = reserved;
        investigationsVersion.Invalidate();
    }

    public void ResetInvestigationByKey(string key) => SetInvestigation(key, BigDouble.Zero);

    T Hold<T>(T handle) where T : DelayedCurrencyVisualization
    {
        pending.Add(handle);
        return handle;
    }
}

/// <summary>A gain that the counters don't show yet, because its icons are still on their way.</summary>
public class DelayedCurrencyVisualization(CurrencyModel currency, BigDouble amount) : IDisposable
{
    public BigDouble Amount { get; } = amount;
    public string Key => currency.Key;
    public CurrencyCategory Category => currency.Category;

    /// <summary>Something in the world shows the gain instead of an icon.</summary>
    public bool HasWorldEffect { get; set; }

    public bool IsDisposed { get; private set; }

    public void Dispose()
    {
        currency.RemoveDelayedCurrency(this);
        IsDisposed = true;
        GC.SuppressFinalize(this);
    }
}

public sealed class AnimatedCurrencyVisualization(CurrencyModel currency, BigDouble amount) : DelayedCurrencyVisualization(currency, amount);
