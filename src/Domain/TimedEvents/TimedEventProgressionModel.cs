namespace Grellix.Domain;

/// <summary>The track of an event: rewards that come as soon as enough of its currency was gathered.</summary>
public sealed class TimedEventProgressionModel : Model<TimedEventProgressionDef, TimedEventProgressionData>
{
    readonly CurrenciesModel currencies;
    readonly ItemsModel items;
    readonly Computed<int> currentStage;

    public TimedEventProgressionModel(
        Lifetime lifetime, TimedEventProgressionDef def, TimedEventProgressionData data, LookupCollection<TimedEventRewardDef> rewards, CurrenciesModel currencies, ItemsModel items)
        : base(lifetime, def, data)
    {
        (this.currencies, this.items) = (currencies, items);
        Rewards = [.. rewards.Items.Where(reward => reward.group == Key).OrderBy(static reward => reward.progress)];
        currentStage = new Computed<int>(lifetime, () => Rewards.Count(reward => IsEnough(reward.progress)));
    }

    public string Key => Def.key;
    public string EventKey => Def.eventKey;
    public string TargetCurrency => Def.targetCurrency;
    public string? MultiprogressPremiumPassItem => Def.multiprogressPremiumPassItem;
    public string? CustomMenuUi => Def.customMenuUi;
    public string? CustomItemUi => Def.customItemUi;
    public string? CustomItemUiSpecial => Def.customItemUiSpecial;

    /// <summary>In the order in which the track reaches them.</summary>
    public List<TimedEventRewardDef> Rewards { get; }

    public int TotalRewardsCount => Rewards.Count;

    public BigDouble TargetCurrencyAmount => currencies.Get(TargetCurrency).Amount;

    public int ClaimedRewardsCount => Data.ClaimedRewards.Count;

    public bool AllCollected => ClaimedRewardsCount == TotalRewardsCount;

    /// <summary>How many rewards are reached, claimed or not.</summary>
    public int CurrentStage => currentStage.Value;

    public bool HasRewardsToCollect
    {
        get
        {
            foreach (var reward in Rewards)
                if (CanClaim(reward))
                    return true;
            return false;
        }
    }

    /// <summary>The last one when all are claimed. A track without rewards has none.</summary>
    public TimedEventRewardDef? NextReward => Rewards.Count == 0 ? null : Rewards[Math.Min(ClaimedRewardsCount, Rewards.Count - 1)];

    public string? LastUnclaimedKey => Rewards.Find(reward => !IsClaimed(reward.key))?.key;

    public float Progress01ToNextReward => NextReward is { } next ? Math.Clamp((TargetCurrencyAmount / next.progress).ToFloatUnsafe(), 0, 1) : 1;

    public bool BoughtMultiprogressPass => MultiprogressPremiumPassItem is { } pass && items.Has(pass);

    public bool IsEnough(BigDouble progress) => progress <= TargetCurrencyAmount;

    public bool IsClaimed(string rewardKey) => Data.ClaimedRewards.ContainsKey(rewardKey);

    /// <summary>He got only the rest of it.</summary>
    public bool HadCostumeOf(string rewardKey) => IsClaimed(rewardKey) && Data.ClaimedRewards.Get(rewardKey).HadCostume.Value;

    public bool CanClaim(TimedEventRewardDef reward) => IsEnough(reward.progress) && !IsClaimed(reward.key);

    /// <summary>What a reward of the track pays: no less than the player was shown in this run.</summary>
    public BigDouble AmountOf(CurrencyDropDef drop) => currencies.CalculateAmount(drop, Data.Promised.TryGetValue(drop.currency, out var income) ? income : currencies.Get(drop.currency).EarnedLately);

    /// <summary>Its place on the track, beginning with 1. Empty for a reward of another track.</summary>
    public string GetMilestoneNumberText(string rewardKey) =>
        Rewards.FindIndex(reward => reward.key == rewardKey) is var index and >= 0 ? (index + 1).ToString(BigDouble.Culture) : "";
}

/// <summary>The tracks of all events.</summary>
public sealed class TimedEventProgressionsModel(
    Lifetime lifetime, Func<TimedEventProgressionDef, TimedEventProgressionData, TimedEventProgressionModel> factory, LookupCollection<TimedEventProgressionDef> defs,
    GameData gameData)
    : KeyedSingleInstanceModel<TimedEventProgressionDef, TimedEventProgressionData, TimedEventProgressionModel>(lifetime, factory, defs, gameData.TimedEventProgressions.Lookup)
{
    public new List<TimedEventProgressionModel> Values => base.Values;
}
