namespace Grellix.Domain;

/// <summary>One stage of an event: reached with so much of its currency. It pays on two sides, the premium one only with the event's pass.</summary>
public sealed class MultiprogressEventProgressModel : Model<MultiprogressEventProgressDef, MultiprogressEventProgressData>
{
    readonly CurrenciesModel currencies;
    readonly TimedEventProgressionsModel tracks;
    readonly Computed<float> progress;

    public MultiprogressEventProgressModel(
        Lifetime lifetime, MultiprogressEventProgressDef def, MultiprogressEventProgressData data, CurrenciesModel currencies, TimedEventProgressionsModel tracks,
        LookupCollection<MultiprogressEventProgressDef> defs) : base(lifetime, def, data)
    {
        (this.currencies, this.tracks) = (currencies, tracks);
        PreviousStageDef = defs.Items.Where(one => one.segment == Segment && one.progress < CurrencyNeeded).MaxBy(static one => one.progress);
        progress = new Computed<float>(lifetime, () =>
        {
            var previous = PreviousStageDef?.progress ?? 0;
            return Math.Clamp((this.currencies.Get(Progression.TargetCurrency).Amount.ToFloatUnsafe() - previous) / (CurrencyNeeded - previous), 0, 1);
        });
    }

    public string Key => Def.key;
    public string Segment => Def.segment;
    public string ProgressionKey => Def.progression;
    public List<DropDef> FreeDrops => Def.freeDrops;
    public List<DropDef> PremiumDrops => Def.premiumDrops;

    /// <summary>In all, not since the last stage.</summary>
    public int CurrencyNeeded => Def.progress;

    public TimedEventProgressionModel Progression => tracks.Get(ProgressionKey);

    /// <summary>None for the first one.</summary>
    public MultiprogressEventProgressDef? PreviousStageDef { get; }

    /// <summary>The way from the stage before it, from 0 to 1.</summary>
    public float ProgressPercentage => progress.Value;

    public bool IsAchieved => ProgressPercentage >= 1;

    public bool IsFreeClaimed => IsClaimed(free: true);

    public bool IsPremiumClaimed => IsClaimed(free: false);

    public bool HasUnclaimedRewards => CanClaim(free: true) || CanClaim(free: false);

    /// <summary>It was taken in this run. Unlike <see cref="IsClaimed"/> not true for a side that pays nothing.</summary>
    public bool WasAnyTaken => Data.FreeRewardClaimed.Value || Data.PremiumRewardClaimed.Value;

    /// <summary>What it pays of a currency: no less than the player was shown in this run.</summary>
    public BigDouble AmountOf(CurrencyDropDef drop) => currencies.CalculateAmount(drop, BigDouble.Max(Progression.Data.Promised.TryGetValue(drop.currency, out var income) ? income : 0, currencies.Get(drop.currency).BestPace));

    public List<DropDef> GetDrops(bool free) => free ? FreeDrops : PremiumDrops;

    /// <summary>So is a side that pays nothing.</summary>
    public bool IsClaimed(bool free) => GetDrops(free).Count == 0 || (free ? Data.FreeRewardClaimed : Data.PremiumRewardClaimed).Value;

    public bool CanClaim(bool free) => IsAchieved && !IsClaimed(free) && (free || Progression.BoughtMultiprogressPass);

    /// <summary>What the stage pays, with the amounts of the moment when it was reached. A claim leaves them here.</summary>
    public UdListValue<RewardSlot> GetPending(bool free) => free ? Data.FreeRewardPendingToClaim : Data.PremiumRewardPendingToClaim;

    /// <summary>It is reached, and its amounts aren't fixed yet.</summary>
    public bool MustFix(bool free) => IsAchieved && GetDrops(free).Count > 0 && GetPending(free).Count == 0 && (free || Progression.BoughtMultiprogressPass);

    /// <summary>The same as rewards that can be given.</summary>
    public IEnumerable<DropDef> GetPendingDrops(bool free)
    {
        foreach (var slot in GetPending(free))
        {
            if (slot.Type == RewardType.Currency) yield return new CurrencyDropDef { type = "currency", currency = slot.Key!, amount = slot.Amount };
            if (slot.Type == RewardType.Upgrade) yield return new UpgradeDropDef { type = "upgrade", key = slot.Key!, levels = 1 };
        }
    }

    internal void SetPending(bool free, IEnumerable<RewardSlot> slots)
    {
        var pending = GetPending(free);
        pending.Clear();
        foreach (var slot in slots) pending.Add(slot);
    }

    internal void Claim(bool free)
    {
        if (free) Data.ClaimFree();
        else Data.ClaimPremium();
    }

    /// <summary>As before it was ever reached.</summary>
    internal void Clear()
    {
        (Data.FreeRewardClaimed.Value, Data.PremiumRewardClaimed.Value) = (false, false);
        SetPending(true, []);
        SetPending(false, []);
    }
}

/// <summary>The stages of all events.</summary>
public sealed class MultiprogressEventProgressesModel(
    Lifetime lifetime, Func<MultiprogressEventProgressDef, MultiprogressEventProgressData, MultiprogressEventProgressModel> factory, LookupCollection<MultiprogressEventProgressDef> defs,
    GameData gameData)
    : KeyedSingleInstanceModel<MultiprogressEventProgressDef, MultiprogressEventProgressData, MultiprogressEventProgressModel>(lifetime, factory, defs, gameData.MultiprogressEventProgress.Lookup)
{
    readonly Dictionary<string, List<MultiprogressEventProgressModel>> bySegment = [];

    public new List<MultiprogressEventProgressModel> Values => base.Values;

    /// <summary>The stages of a segment, the easiest first. They are sorted once.</summary>
    public List<MultiprogressEventProgressModel> GetProgressBySegment(string? segment)
    {
        if (segment is null) return [];
        if (bySegment.TryGetValue(segment, out var known)) return known;
        List<MultiprogressEventProgressModel> stages = [.. Values.Where(stage => stage.Segment == segment).OrderBy(static stage => stage.CurrencyNeeded)];
        if (stages.Count == 0) Log.Error($"No progress found for segment '{segment}'");
        return bySegment[segment] = stages;
    }

    /// <summary>The last stage is reached.</summary>
    public bool IsComplete(TimedEventModel timedEvent) => GetProgressBySegment(timedEvent.MultiprogressSegment) is [.., { IsAchieved: true }];

    /// <summary>The player has all, or the time is up. Either way nothing more can be gathered for it.</summary>
    public bool IsFinished(TimedEventModel timedEvent) => IsComplete(timedEvent) || timedEvent.Expired;

    public bool HasUnclaimedRewards(TimedEventModel timedEvent)
    {
        foreach (var stage in GetProgressBySegment(timedEvent.MultiprogressSegment))
            if (stage.HasUnclaimedRewards)
                return true;
        return false;
    }
}
