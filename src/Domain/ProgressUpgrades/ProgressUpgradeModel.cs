namespace Grellix.Domain;

/// <summary>A track of rewards at a construction. It advances with the levels of the construction's upgrades, or with all that was ever collected of a currency.</summary>
public sealed class ProgressUpgradeModel : Model<ProgressUpgradeDef, ProgressUpgradeData>
{
    readonly Computed<BigDouble> targetAmount;

    public ProgressUpgradeModel(
        Lifetime lifetime, ProgressUpgradeDef def, ProgressUpgradeData data, LookupCollection<ProgressUpgradeRewardDef> rewards, UpgradesModel upgrades,
        CurrenciesModel currencies) : base(lifetime, def, data)
    {
        Rewards = [.. rewards.Items.Where(reward => reward.progressUpgradeKey == Key).OrderBy(reward => reward.progress)];
        targetAmount = new Computed<BigDouble>(lifetime, () =>
            HasCurrency ? currencies.Get(TargetCurrency!).TotalCollected : upgrades.GetUpgradesByConstruction(ConstructionKey).Sum(upgrade => (long)upgrade.Lvl));
    }

    public string Key => Def.key;
    public string ConstructionKey => Def.constructionKey;
    public string? TargetCurrency => Def.targetCurrency;
    public bool HasCurrency => !string.IsNullOrEmpty(TargetCurrency);
    public string? CustomMenuUi => Def.customMenuUi;
    public string? CustomItemUi => Def.customItemUi;
    public string? CustomItemUiSpecial => Def.customItemUiSpecial;

    /// <summary>In the order in which the track reaches them.</summary>
    public List<ProgressUpgradeRewardDef> Rewards { get; }

    /// <summary>How far the track has advanced.</summary>
    public BigDouble TargetAmount => targetAmount.Value;

    public int ClaimedRewardsCount => Data.ClaimedRewards.Count;
    public int TotalRewardsCount => Rewards.Count;
    public bool AllCollected => ClaimedRewardsCount == TotalRewardsCount;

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

    /// <summary>The next reward that is a level of the construction. None: no level comes with it any more.</summary>
    public ProgressUpgradeRewardDef? NextLevel => Rewards.Find(reward => !IsClaimed(reward.key) && reward.drops.Exists(drop => drop is ConstructionUpgradeDropDef level && level.key == ConstructionKey));

    /// <summary>The last one when all are claimed. A track without rewards has none.</summary>
    public ProgressUpgradeRewardDef? NextReward => Rewards.Count == 0 ? null : Rewards[Math.Min(ClaimedRewardsCount, Rewards.Count - 1)];

    public string? LastUnclaimedKey => Rewards.Find(reward => !IsClaimed(reward.key))?.key;

    public float Progress01ToNextReward => NextReward is { } next ? Math.Clamp((TargetAmount / next.progress).ToFloatUnsafe(), 0, 1) : 1;

    public bool IsEnough(BigDouble rewardProgress) => rewardProgress <= TargetAmount;

    public bool IsClaimed(string rewardKey) => Data.ClaimedRewards.ContainsKey(rewardKey);

    public bool CanClaim(ProgressUpgradeRewardDef reward) => IsEnough(reward.progress) && !IsClaimed(reward.key);
}

/// <summary>All tracks of rewards at constructions.</summary>
public sealed class ProgressUpgradesModel(
    Lifetime lifetime, Func<ProgressUpgradeDef, ProgressUpgradeData, ProgressUpgradeModel> factory, LookupCollection<ProgressUpgradeDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ProgressUpgradeDef, ProgressUpgradeData, ProgressUpgradeModel>(lifetime, factory, defs, gameData.ProgressUpgrades.Lookup)
{
    public new List<ProgressUpgradeModel> Values => base.Values;

    /// <summary>At this building something waits that was earned by its upgrades.</summary>
    public bool HasRewardsAt(string construction)
    {
        foreach (var track in Values)
            if (track.ConstructionKey == construction && track.HasRewardsToCollect) return true;
        return false;
    }
}

public sealed class ProgressUpgradesModule : KeyedModelModule<ProgressUpgradeDef, ProgressUpgradeData, ProgressUpgradeModel, ProgressUpgradesModel>;
