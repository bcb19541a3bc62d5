/*
 * Turns the offer's definition and saved points into what a progress bar shows: level,
 * requirement, share filled and reward. The clamped level leads: it picks the requirement and cuts
 * the level's drops out of one flat list, from which icons and amount follow. Without a bar the
 * numbers are 0 and the reward list is empty.
 */
namespace Grellix.Domain;

// A bar that fills with the stars of the cards, level after level.
public sealed partial class ContextualOfferModel
{
    const string BoxIcon = "rolling_offer_lootbox_icon";

    public bool HasLoadingBar => Def.hasLoadingBar;
    public List<int> ProgressLevels => Def.progressLevels;
    /// <summary>
    /// Splits the flat DropsOnLevelCompletion into levels: with counts 2, 1, 3 the level of index 2
    /// skips 2 + 1 drops and pays the three from index 3 on.
    /// </summary>
    public List<int> RewardsCountPerLevel => Def.rewardsCountPerLevel;
    public List<DropDef> DropsOnLevelCompletion => Def.dropsOnLevelCompletion;

    public int PointsAccumulated => Data.PointsAccumulated.Value;
    /// <summary>
    /// A saved level behind the last one is held there: with 3 levels, 3 reads as 2. Lookups below
    /// index with it, so a bar needs at least one level.
    /// </summary>
    public int PointsProgressCurrentLevel => HasLoadingBar ? Math.Clamp(Data.PointsProgressCurrentLevel.Value, 0, ProgressLevels.Count - 1) : 0;
    public int CurrentPointsProgressRequirement => HasLoadingBar ? ProgressLevels[PointsProgressCurrentLevel] : 0;
    /// <summary>
    /// The cast keeps the fraction: 30 of 40 points give 0.75, not 0.
    /// </summary>
    public float RewardedPointsProgress => HasLoadingBar ? Math.Clamp(PointsAccumulated / (float)CurrentPointsProgressRequirement, 0, 1) : 0;

    /// <summary>Its level is complete, and hasn't been paid yet.</summary>
    public bool IsBarFull => HasLoadingBar && PointsAccumulated >= CurrentPointsProgressRequirement;

    public List<DropDef> LeveledRollingOfferRewards => GetLeveledRollingOfferRewards();
    public int LeveledRollingOfferRewardsCount => LeveledRollingOfferRewards.Count;

    /// <summary>Whether the picture of the level's reward is that of a currency or a box, not of an upgrade.</summary>
    public bool IsRewardCurrency => LeveledRollingOfferRewards is { Count: > 1 } or [CurrencyDropDef];

    public string LeveledRollingOfferRewardCurrencyIconKey => IsRewardCurrency ? GetLevelIconKey() : "Money";
    public string LeveledRollingOfferRewardUpgradesIconKey => IsRewardCurrency ? "E_Movement_Speed_6" : GetLevelIconKey();
    /// <summary>
    /// Counts the first drop alone, even if the level pays several.
    /// </summary>
    public BigDouble LeveledRollingOfferRewardAmount => GetDropAmount(LeveledRollingOfferRewards.FirstOrDefault()).Amount;
    public string LeveledRollingOfferRewardAmountStr => GetDropAmount(LeveledRollingOfferRewards.FirstOrDefault()).Text;

    /// <summary>What the present level pays.</summary>
    public List<DropDef> GetLeveledRollingOfferRewards() =>
        HasLoadingBar ? DropsOnLevelCompletion.GetRange(RewardsCountPerLevel.Take(PointsProgressCurrentLevel).Sum(), RewardsCountPerLevel[PointsProgressCurrentLevel]) : [];

    /// <summary>The stars that a card brings.</summary>
    public int PointsOf(RollingOfferModel card) =>
        HasLoadingBar ? (int)MathF.Round(properties.Get(GameProperties.Floats.RollingOfferStarsMultiplier) * card.PointsReward, MidpointRounding.ToEven) : 0;

    public string GetDropIconKey(DropDef? drop)
    {
        if (drop is null) Log.Error("ContextualOfferModel::Drop Def is null!!!");
        return drop switch
        {
            CurrencyDropDef currency => currency.currency,
            UpgradeDropDef def when upgrades.TryGet(def.key, out var upgrade) => upgrade.UpgradeDisplayKey,
            _ => "",
        };
    }

    public (BigDouble Amount, string Text) GetDropAmount(DropDef? drop)
    {
        // Must precede the null check: without a bar there is no reward, so a null drop is no
        // error then.
        if (!HasLoadingBar) return (BigDouble.Zero, "");
        if (drop is null) Log.Error("ContextualOfferModel::Drop Def is null!!!");
        return drop switch
        {
            CurrencyDropDef currency when currencies.CalculateAmount(currency) is var amount => (amount, BigString.ToString(amount)),
            UpgradeDropDef def when upgrades.TryGet(def.key, out var upgrade) => (upgrade.UpgradeDeltaValue, $"+{upgrade.UpgradeDeltaValue}{(upgrade.BoostIsPercent ? "%" : "")}"),
            _ => (BigDouble.Zero, ""),
        };
    }

    /// <summary>
    /// Several drops share the box, and so does an empty list.
    /// </summary>
    string GetLevelIconKey() => LeveledRollingOfferRewards is [var only] ? GetDropIconKey(only) : BoxIcon;
}
