namespace Grellix.Game;

/// <summary>Sells the upgrades of the home in the player's land.</summary>
public sealed record UpgradesMenuWidget : Widget
{
    /// <summary>The display key of an upgrade.</summary>
    public const string Horn = "Horn";

    /// <summary>The name of its page.</summary>
    public const string Page = "upgrades_menu";

    /// <summary>By its display key, the upgrade that he wants to see. Else the list begins with its first row, always the same way.</summary>
    public string? OpensAt { get; set; }

    public Action? OnClose { get; set; }
}

public sealed class UpgradesMenuState(World world, UpgradesModel upgrades, LocationsModel locations, QuestsModel quests, IAnalytics analytics, IAdvertising advertising, NextPurchase purchase, Gains gains, NightWork night, CurrenciesModel currencies, HeroesModel heroes) : BuildState<UpgradesMenuWidget>
{
    const string UI_NAME = "POPUP_UPGRADES_MENU", Placement = "upgrades";

    const float HeightOfBetter = 110;

    /// <summary>What costs more than so many times what he has, or earns in a minute, comes later.</summary>
    const int TimesTooDear = 50;

    /// <summary>So many rows there are at least.</summary>
    const int FewestRows = 3;

    /// <summary>What the upgrades are bought for in the end. While this quest runs, its goals stand above them.</summary>
    const string LastAim = "Quest_Main";

    /// <summary>The names of its rows, and what each sells, if that is several for different money. What opens meanwhile comes with the next page: nothing moves under the hand.</summary>
    List<(string Name, List<UpgradeModel> Together)>? rows;

    /// <summary>The money of the land, and what the rows cost when the page opens.</summary>
    List<string>? counted;

    /// <summary>Something else in his land was a better purchase when the page opened. Its row keeps its room once it isn't any more.</summary>
    bool? hasBetter;

    protected override Widget Build(BuildContext context)
    {
        rows ??= FindRows();
        var best = purchase.FindBetterThan(locations.Current.HomeConstruction);
        var better = hasBetter == false ? null : FindElsewhere(best);
        hasBetter ??= better is not null;
        return BuildPage([.. rows.Select(row => BuildRow(row.Name, row.Together, best, isBestHere: better is null))], better, best);
    }

    /// <summary>The building, and what to buy there.</summary>
    (ConstructionModel Building, string Name)? FindElsewhere(UpgradeModel? best) =>
        purchase.FindBuildingBetterThan(locations.Current.HomeConstruction) is var (building, pay) ? (building, $"<sprite name={building.Key}> {LocalizationService.Localize(building.Key)}\n{GainTexts.Describe(pay)}")
        : best is null || rows!.Exists(row => row.Together.Contains(best)) ? null : (best.ConstructionModel, NameOf(best));

    PopupWidget BuildPage(List<UpgradesMenuItemWidget> items, (ConstructionModel Building, string Name)? better, UpgradeModel? best) => new(UI_NAME)
    {
        OnClose = Close,
        ViewReference = UiConstants.Views.Upgrades.UpgradesMenu,
        Content = new ColumnWidget
        {
            Children =
            [
                new ConstructionCurrenciesHeaderWidget(locations.Current.HomeConstruction) { Currencies = counted ??= FindCurrencies(items) },
                .. quests.TryGet(LastAim, out var aim) && aim.IsInProgress ? [new QuestUpgradeWidget(LastAim)] : Array.Empty<Widget>(),
                new ScrollGridWidget { Children = [.. items], MostPerLine = 1, CrossAlignment = Alignment.Center, Gap = new(0, 16), OpensAt = Widget.OpensAt is { } wanted ? [wanted] : [] },
                hasBetter == true ? BuildBetter(better) : new SeveralLevelsWidget([.. items.SelectMany(static row => row.Together.Count > 0 ? row.Together : [row.UpgradeKey]).Where(key => key == best?.Key || upgrades.Get(key).Construction == locations.Current.HomeConstruction)], best?.Key),
            ],
            CrossSize = AxisSize.Greatest,
            Gap = 24,
        },
    };

    /// <summary>Several buildings sell the same things, and only one of them is the best to go to. While its name stands here, no row is marked. It stands below them, so that they are at the same place with and without it.</summary>
    ContainerWidget BuildBetter((ConstructionModel Building, string Name)? better) => new()
    {
        Height = HeightOfBetter,
        Child = better is not var (building, name) ? null : new PopupButtonWidget("UPGRADE_BETTER") { ViewReference = UiConstants.Views.Upgrades.BetterElsewhere, Amount = name, OnClick = () => GoTo(building) },
    };

    /// <summary>The building, what it sells, and why that is better.</summary>
    string NameOf(UpgradeModel better) => $"<sprite name={better.Construction}> {LocalizationService.Localize(better.Construction!)}\n{LocalizationService.Localize(better.UpgradeDisplayKey)}: {(gains.SayPaysBack(night, better) is { Length: > 0 } reason ? reason : better.DisplayDeltaText)}";

    void GoTo(ConstructionModel building)
    {
        Close();
        world.System<PlayerNavAidSystem>().LeadToBuilding(building);
    }

    /// <summary>What isn't good for anything yet comes when it is.</summary>
    List<(string, List<UpgradeModel>)> FindRows()
    {
        using (Reactive.Untracked())
        {
            var all = ForSale.Select(static upgrade => upgrade.UpgradeDisplayKey).Distinct().Select(FindFor).Where(static upgrade => upgrade.IsUnlocked).InOrder(purchase.Sold);
            return (all.FindAll(IsNearEnough) is { Count: >= FewestRows } near ? near : all).ConvertAll(upgrade => (upgrade.UpgradeDisplayKey, FindTogether(upgrade.UpgradeDisplayKey)));
        }
    }

    /// <summary>He knows the money that it costs, and can have as much soon. What he has come for is there in any case, and so is what he has bought before.</summary>
    bool IsNearEnough(UpgradeModel upgrade)
    {
        return upgrade.Lvl > 0 || !upgrade.UpgradeAvailability.IsOnSale || Widget.OpensAt == upgrade.UpgradeDisplayKey || purchase.IsForGoal(upgrade) || purchase.IsAdvised(upgrade)
            || (currencies.Knows(upgrade.UpgradePrices) && !upgrade.UpgradePrices.Any(price => IsTooDear(currencies.Get(price.Key), price.Value)));

        static bool IsTooDear(CurrencyModel currency, BigDouble price) => BigDouble.Max(currency.Amount, currency.BestPace) is var reach && reach >= 1 && price > reach * TimesTooDear;
    }

    /// <summary>What raises the same for different money. At home that is also what other lands take for it, and Gems.</summary>
    List<UpgradeModel> FindTogether(string name)
    {
        var (home, isMain) = (locations.Current.HomeConstruction, locations.Current.HomeConstruction == ConstructionModel.HomeKey);
        var together = upgrades.AllValues.FindAll(upgrade => upgrade.UpgradeDisplayKey == name && upgrade is { HasConstruction: true, Price.Count: 1, IsUnlocked: true, IsUnlockedLevelBased: true, UpgradeAvailability.IsOnSale: true }
            && (upgrade.Construction == home || (isMain && upgrade.Def is { heroGroup: "players", heroUpgrade.bonusMoney: not null } && upgrade.ConstructionModel.Lvl > 0 && upgrade.Price.Keys.All(currency => currencies.Get(currency).IsKnown))));
        if (together.Count < 2) return [];
        var paysHere = together.Exists(static upgrade => upgrade.PlayerChange is { IsPay: true, IsForHome: false });
        return [.. together.OrderBy(upgrade => upgrade.Construction != home), .. upgrades.AllValues.Where(upgrade => paysHere && upgrade is { IsHardUpgrade: true, HasConstruction: false, UpgradeAvailability.IsOnSale: true, PlayerChange.IsPay: true } && currencies.Get(CurrencyKeys.HardCurrency).IsKnown)];
    }

    /// <summary>Of several for different money it is about the marked one, else about the first that has levels left.</summary>
    UpgradesMenuItemWidget BuildRow(string name, List<UpgradeModel> together, UpgradeModel? best, bool isBestHere)
    {
        var isAsked = name == Widget.OpensAt;
        isBestHere &= isAsked || Widget.OpensAt is null; // he is shown one row, so no other has a mark
        if (together.Count == 0) return new(FindFor(name).Key, isBestHere && best is null) { Key = name, IsAsked = isAsked };
        var marked = best is not null && isBestHere ? together.Find(upgrade => upgrade == best) : together.Find(upgrade => upgrade.Construction == locations.Current.HomeConstruction && purchase.FindAt(upgrade.Construction!) == upgrade.Key);
        var shown = marked ?? together.Find(upgrade => purchase.IsGoal(upgrade.Key)) ?? together.Find(static upgrade => upgrade.UpgradeAvailability.IsOnSale) ?? together[0];
        return new(shown.Key, isBestHere && marked is not null) { Key = name, IsAsked = isAsked, Together = together.ConvertAll(static upgrade => upgrade.Key) };
    }

    /// <summary>First that of the land, and then in the order of the rows.</summary>
    List<string> FindCurrencies(List<UpgradesMenuItemWidget> items)
    {
        using (Reactive.Untracked())
        {
            var prices = items.SelectMany(static row => row.Together.Count > 0 ? row.Together : [row.UpgradeKey]).Select(upgrades.Get).Where(static upgrade => upgrade.UpgradeAvailability.IsOnSale).SelectMany(static upgrade => upgrade.UpgradePrices.Keys);
            return [.. (currencies.MoneyOf(heroes.LocationPlayerOrNone?.BiomKey) is { } own ? prices.Prepend(own.Key) : prices).Distinct()];
        }
    }

    IEnumerable<UpgradeModel> ForSale => upgrades.AllValues.Where(upgrade => upgrade.Construction == locations.Current.HomeConstruction);

    /// <summary>Of several that go by one name, as the first horn and a better one, the row sells what can be had now.</summary>
    UpgradeModel FindFor(string name)
    {
        var steps = ForSale.Where(upgrade => upgrade.UpgradeDisplayKey == name);
        return steps.FirstOrDefault(static step => step is { IsUnlocked: true, UpgradeAvailability.Type: not UpgradeAvailabilityType.AtMaxLvl }) ?? steps.FirstOrDefault(static step => step.IsUnlocked) ?? steps.First();
    }

    void Close()
    {
        purchase.Advise(null);
        var end = new BatchCommand();
        foreach (var upgrade in upgrades.MainUpgrades) end.Add(new ResetUpgradeTimeCommand(upgrade.Key)); // videos are offered for what was bought since
        end.Add(new ForceUserDataSaveCommand());
        world.Execute(end);
        advertising.ShowInterstitial(Placement).Forget();
        analytics.Send(new DialogueAnalyticsEvent("popUp", UI_NAME, "close_button", "closed"));
        Widget.OnClose?.Invoke();
    }
}
