namespace Grellix.Game;

/// <summary>One upgrade: what it gives now, what the next level will give, and its price.</summary>
/// <param name="UpgradeKey">Of its next level.</param>
/// <param name="MayBeBest">No other building sells anything clearly better.</param>
public sealed record UpgradesMenuItemWidget(string UpgradeKey, bool MayBeBest = true) : Widget, IUpgradeRow
{
    /// <summary>All that raise the same thing, each for another money. Their prices stand side by side. Empty: just the one.</summary>
    public IReadOnlyList<string> Together { get; init; } = [];

    /// <summary>The list was opened to show it.</summary>
    public bool IsAsked { get; init; }
}

public interface IUpgradesMenuItemState : IUpgradeRowState
{
    string Style { get; }

    string BgStyle { get; }

    string UpgradeDisplayKey { get; }

    /// <summary>The key of its name. What raises the pay for each catch has another one where that counts only at home.</summary>
    string NameKey { get; }

    /// <summary>Of all rows it is the one to buy next.</summary>
    bool IsBest { get; }

    /// <summary>It has the mark for now, as it helps against what has just stopped him. That isn't the best one.</summary>
    bool IsHelp { get; }

    /// <summary>The list was opened to show it, or the line at the top asks for it, and he can't pay it yet, or it costs Gems, or brings him nothing but that. Of all rows only one has a mark.</summary>
    bool IsGoal { get; }

    /// <summary>So soon it has brought what it costs. Of all rows the best one says it, and what a night pays. Empty: nobody knows.</summary>
    string Reason { get; }

    bool HasReason { get; }

    /// <summary>Of all tiers, as the line at the top counts it.</summary>
    int WholeLevel { get; }

    /// <summary>What the crabs earn while the game is closed, what the prey pays, or how good the creature is at it, all in all. Else what the upgrade gives.</summary>
    string Total { get; }

    string NextTotal { get; }

    /// <summary>The key of the text below its name: its level, or what it is good for if nobody could guess that, or if it is the one to buy next.</summary>
    string NoteText { get; }

    /// <summary>The key of what it is good for, where no numbers say that. Empty: its name or its total does.</summary>
    string WhatItGives { get; }

    /// <summary>It raises what the crabs earn while the game is closed.</summary>
    bool IsNightWork { get; }

    /// <summary>Whose pay shows what it adds to each catch. Empty: it adds nothing to that.</summary>
    string Prey { get; }

    /// <summary>In which he pays it.</summary>
    string Currency { get; }

    /// <summary>What all animals pay now and after the next level, where the row is about something else. Empty: that stays as it is.</summary>
    string MorePay { get; }

    bool HasMorePay { get; }

    /// <summary>The money of the marked price, where there are several.</summary>
    string MarkedMoney { get; }

    int UnlocksAtLevel { get; }

    /// <summary>The level of its building that brings more of it. 0: it has reached its end.</summary>
    int GoesOnAtLevel { get; }

    /// <summary>It has reached its end, and Gems still raise the same.</summary>
    bool GoesOnForGems { get; }

    /// <summary>The player's level is high enough.</summary>
    bool IsUnlockedLvlBased { get; }

    WidgetState CostButton { get; }

    /// <summary>The next level is free for a short film. That stands beside the price, never where the finger has just bought the last one.</summary>
    bool IsFreeForFilm { get; }

    WidgetState Film { get; }

    void ShowForGems();
}

public sealed class UpgradesMenuItemState : UpgradeRowState<UpgradesMenuItemWidget>, IUpgradesMenuItemState
{
    const string LevelNote = "RESEARCH_LEVEL";

    const int Percent = 100;

    const float LengthOfPrices = 832, HeightOfPrice = 104, GapOfPrices = 8;

    /// <summary>More side by side have no room for what they bring.</summary>
    const int MostPerLine = 3;

    readonly UpgradesModel upgrades;
    readonly ChildHolder costButton, film;

    [Inject] readonly MinesModel mines = null!;
    [Inject] readonly NightWork night = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly NextPurchase purchase = null!;
    [Inject] readonly Gains gains = null!;
    [Inject] readonly LocationsModel locations = null!;

    public UpgradesMenuItemState(UpgradesModel upgrades) : base(upgrades)
    {
        this.upgrades = upgrades;
        costButton = Child(() => Widget.Together.Count > 0 ? BuildPrices() : IsForSale ? BuildPrice() : new EmptyWidget());
        film = Child(BuildFilm);
    }

    public override string View => Widget.Together.Count > 0 ? UiConstants.Views.Upgrades.UpgradesMenuSharedItem : Model.UpgradeAvailability.Type switch
    {
        UpgradeAvailabilityType.Blocked => OwnOr(Model.UpgradeBlockedUi, UiConstants.Views.Upgrades.UpgradesMenuBlockedItem),
        UpgradeAvailabilityType.AtMaxLvl => OwnOr(Model.UpgradeMaxedUi, UiConstants.Views.Upgrades.UpgradesMenuMaxedItem),
        _ => OwnOr(Model.UpgradeUi, UiConstants.Views.Upgrades.UpgradesMenuItem),
    };

    public string Style => Model.Style;

    public string BgStyle => Model.BgStyle;

    public string UpgradeDisplayKey => Model.UpgradeDisplayKey;

    public string NameKey => IsPayAtHome ? GainTexts.CoinsAtHome : UpgradeDisplayKey;

    public int WholeLevel => Model.Lvl;

    public string Total => Totals.Now;

    public bool IsBest => IsMarked && !IsOnlyGoal && (Widget.MayBeBest || IsAdvised);

    public bool IsHelp => IsBest && IsAdvised;

    public bool IsGoal => (Widget.IsAsked && !IsBest) || (purchase.IsGoal(UpgradeKey) && (IsMarked ? IsOnlyGoal : !(Model.HasConstruction && purchase.FindAt(Model.Construction!) is not null)));

    public string Reason => IsNightWork || (IsBest && !IsHelp && !CountsElsewhere) ? gains.SayPaysBack(night, Model) : "";

    public bool HasReason => Reason.Length > 0;

    bool IsMarked => Model.HasConstruction && purchase.FindAt(Model.Construction!) == UpgradeKey;

    /// <summary>It raises Coins, and nobody pays any where he is.</summary>
    bool CountsElsewhere => Currency == CurrencyKeys.Money && locations.Current.HomeConstruction != ConstructionModel.HomeKey;

    /// <summary>It counts for each catch at home, whoever that is: what a single one pays would leap with each new herd.</summary>
    bool IsShareOfCoins => Model.PlayerChange is { Parameter: HeroParameter.BonusMoneyPercent };

    bool IsPayAtHome => Model.PlayerChange is { IsPay: true, IsForHome: true };

    bool IsAdvised => purchase.IsAdvised(Model);

    /// <summary>Health is no way to earn, nor is here what counts elsewhere. What takes long to pay for itself isn't the best one either.</summary>
    bool IsOnlyGoal => purchase.IsGoal(UpgradeKey) && !IsAdvised && (!purchase.PaysBackSoon(Model) || (Model.Def.heroUpgrade is not null && (CountsElsewhere || !Gains.HelpsToEarn(Model))));

    public string NextTotal => Totals.Next;

    public string NoteText => Widget.Together.Count > 0 ? "UPGRADE_WITH_ANY_MONEY" : CountsElsewhere && !IsPayAtHome ? "UPGRADE_FOR_HOME" : Model.Price.ContainsKey(CurrencyKeys.Caviar) ? "UPGRADE_CAVIAR_FROM" : Known($"UPGRADE_FOR_{UpgradeDisplayKey}") ?? (IsBest && WhatItGives.Length > 0 ? WhatItGives : LevelNote);

    public string WhatItGives => GoesOnForGems ? "" : Known($"UPGRADE_FOR_{UpgradeDisplayKey}") ?? Known($"UPGRADE_GIVES_{UpgradeDisplayKey}") ?? "";

    public bool IsNightWork => NightWork.IsRaisedBy(Model) && night.WorthAfter(Model) >= 1;

    public string Prey => IsShareOfCoins ? "" : gains.PayOf(Model)?.Prey.Key ?? "";

    public string Currency => gains.PayOf(Model)?.Currency ?? "";

    public string MorePay => Model.PlayerChange is { IsPay: false } && Model.PayChange is { IsForHome: false } change && change.Next > change.Now ? GainTexts.DescribePay(change) : "";

    public bool HasMorePay => MorePay.Length > 0;

    public string MarkedMoney => HasReason && Widget.Together.Count > 0 ? Model.Price.Keys.First() : "";

    public int UnlocksAtLevel => Model.UnlocksAtDisplayLevel;

    public int GoesOnAtLevel => Model is { HasConstruction: true, Def.maxLvl: { Count: > 0 } caps } && Model.TierMaxLvl < caps[^1] ? Model.ConstructionModel.Lvl + 1 : 0;

    public bool GoesOnForGems => Model.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl && GoesOnAtLevel == 0 && Model.PlayerChange is { } own && upgrades.AllValues.Exists(other => other is { IsHardUpgrade: true, HasConstruction: false, HeroGroup: not null, UpgradeAvailability.IsOnSale: true } && other.PlayerChange?.Parameter == own.Parameter);

    public bool IsUnlockedLvlBased => Model.IsUnlockedLevelBased;

    public override BigDouble CurrentValue => UpgradeKey switch
    {
        "Mine_Meat_1_Capacity" => Mine.ProductionCapacity,
        "Mine_Meat_1_Rate" => Mine.ProductionRate * Mine.TimeDivider,
        _ => Model.CurrentBoostValue,
    };

    public override BigDouble NextValue => Model.CurrentBoostValue is var value && value == BigDouble.Zero
        ? Model.UpgradeDeltaValue
        : CurrentValue * (value + Model.UpgradeDeltaValue) / value;

    public WidgetState CostButton => costButton.State;

    public bool IsFreeForFilm => IsForSale && CanPayWithVideo;

    public WidgetState Film => film.State;

    bool IsForSale => IsUnlocked && IsUnlockedLvlBased && Model.UpgradeAvailability.Type is not (UpgradeAvailabilityType.Blocked or UpgradeAvailabilityType.AtMaxLvl);

    (string Now, string Next) Totals => IsNightWork ? (BigString.ToString(BigDouble.Floor(night.Worth)), BigString.ToString(BigDouble.Floor(night.WorthAfter(Model))))
        : !IsShareOfCoins && gains.PayOf(Model) is var (_, _, now, next) ? (BigString.ToStringWithContext(now, next), BigString.ToStringWithContext(next, now))
        : ((Model.PlayerChange ?? Model.HelperChange) is { } change ? GainTexts.WholeOf(change with { IsForHome = false }, Model.BoostIsPercent) : null) ?? (Say(CurrentValue), Say(NextValue));

    /// <summary>Times that get shorter and giants that get weaker say by how much, also when they can't get any less. What multiplies says so, as it soon goes beyond 100%.</summary>
    string Say(BigDouble value)
    {
        var isFactor = Model.BoostIsPercent && Model.BoostInfo.BoostType == BoostType.Multiplicative;
        var change = isFactor ? value - Percent : value;
        if (change == BigDouble.Zero) return "";
        if (!Model.BoostIsPercent) return $"{(Model.DefaultValue > 0 ? "" : "+")}{BigString.ToString(value)}"; // with what is there without it, that is all of it
        var isLess = change < BigDouble.Zero || NextValue < CurrentValue;
        if (isFactor && !isLess) return $"×{BigString.ToString(value / Percent)}";
        return string.Create(BigDouble.Culture, $"{(isLess ? "−" : "+")}{BigDouble.Abs(change).ToDoubleUnsafe():0.#}%");
    }

    MineModel Mine => mines.Get(Model.MineKey!);

    /// <summary>Whoever has just bought a level can have the next one for a video as well, if only the one price is missing. He still can when he comes back with that, or he pays.</summary>
    bool CanPayWithVideo => Model is { UpgradePrices.Count: 1, Lvl: > 0 } && advertising.IsRewardedAvailable
        && (Model.IsRVPromised || (Model is { ShouldShowRV: true, UpgradeAvailability.Type: UpgradeAvailabilityType.NoEnoughCurrency } && Model.Data.TimeAtUpgrade.Value != DateTime.MinValue));

    Widget BuildFilm()
    {
        if (!IsFreeForFilm) return new EmptyWidget();
        Model.PromiseRV();
        return new RVOfferUpgradesButtonWidget(Model.UpgradePrices, UpgradeKey, Model.Drops) { Interactable = true, PrimaryCurrency = Model.PrimaryCurrency, OnBuy = RVOfferUpgrade };
    }

    CostButtonWidget BuildPrice() => new(Model.UpgradePrices, UpgradeKey)
    {
        ViewReference = UiConstants.Views.CostButtonOfRow,
        Interactable = Model.UpgradeAvailability.Type == UpgradeAvailabilityType.Available,
        PrimaryCurrency = Model.PrimaryCurrency,
        OnBuy = Upgrade,
    };

    /// <summary>What is at its end keeps its place, so that no other price comes there.</summary>
    GridFlowWidget BuildPrices()
    {
        var lines = (Widget.Together.Count + MostPerLine - 1) / MostPerLine;
        var perLine = (Widget.Together.Count + lines - 1) / lines;
        var width = (LengthOfPrices + GapOfPrices) / perLine - GapOfPrices;
        return new()
        {
            Children = [.. Widget.Together.Select(upgrades.Get).Select(upgrade => new ContainerWidget { Key = upgrade.Key, Width = width, Height = HeightOfPrice, Child = upgrade.UpgradeAvailability.IsOnSale ? BuildPrice(upgrade) : null })],
            MostPerLine = perLine,
            Gap = new(GapOfPrices, GapOfPrices),
        };
    }

    CostButtonWidget BuildPrice(UpgradeModel upgrade) => new(upgrade.UpgradePrices, upgrade.Key)
    {
        ViewReference = UiConstants.Views.CostButtonOfSeveral,
        Interactable = upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available,
        OpenTopUpIfNotEnough = upgrade is { IsHardUpgrade: true, UpgradeAvailability.Type: UpgradeAvailabilityType.Available } // it asks first
            || !Widget.Together.Any(other => upgrades.Get(other).UpgradeAvailability.Type == UpgradeAvailabilityType.Available), // else a page would take the tap on the other price
        Use = GainOf(upgrade),
        OnBuy = () => world.Buy(upgrade),
    };

    string GainOf(UpgradeModel upgrade) => upgrade.PlayerChange is { IsPay: true } change ? GainTexts.DescribePay(change with { IsForHome = false })
        : gains.PayOf(upgrade) is var (_, _, now, next) && now > BigDouble.Zero ? string.Create(BigDouble.Culture, $"+{((next / now - 1) * Percent).ToDoubleUnsafe():0.#}%")
        : $"+{BigString.ToString(upgrade.UpgradeDeltaValue)}{(upgrade.BoostIsPercent ? "%" : "")}";

    public void ShowForGems() => world.InitiateFlowOfTap(new OpenGemsMenuFlow()).Forget();

    void Upgrade() => world.Buy(Model);

    void RVOfferUpgrade() => world.Execute(new UpgradeCommand(UpgradeKey, Model.ConstructionModel.Key, true));

    protected override void InitState()
    {
        if (upgrades.AreWatchedVideosOver) world.Execute(new RVOfferUpgradesCommand(ByPass: true));
    }

    static string? Known(string text) => LocalizationService.HasKey(text, LocalizationService.LANG_EN) ? text : null;

    static string OwnOr(string? own, string usual) => string.IsNullOrEmpty(own) ? usual : own;
}

public sealed class UpgradesMenuItemView : AutoView<IUpgradesMenuItemState>
{
    public ViewPanel costButton = new();
    public ViewPanel film = new();

    protected override AutoViewEventBinding[] Events => [this.Event("show_for_gems", () => State.ShowForGems())];
}
