namespace Grellix.Game;

/// <summary>Sells the upgrades of the home in the player's land.</summary>
public sealed record UpgradesMenuWidget : Widget
{
    /// <summary>The display key of an upgrade.</summary>
    public const string Horn = "Horn";

    /// <summary>The name of its page.</summary>
    public const string Page = "upgrades_menu";

    /// <summary>By its display key, the upgrade that he wants to see.</summary>
    public string? OpensAt { get; set; }

    public Action? OnClose { get; set; }
}

public sealed class UpgradesMenuState(World world, UpgradesModel upgrades, LocationsModel locations, QuestsModel quests, IAnalytics analytics, IAdvertising advertising, NextPurchase purchase) : BuildState<UpgradesMenuWidget>
{
    const string UI_NAME = "POPUP_UPGRADES_MENU", Placement = "upgrades";

    const float HeightOfBetter = 90;

    /// <summary>What the upgrades are bought for in the end. While this quest runs, its goals stand above them.</summary>
    const string LastAim = "Quest_Main";

    /// <summary>The names of its rows. What opens meanwhile comes with the next page: nothing moves under the hand.</summary>
    List<string>? names;

    bool? takesCaviar;

    /// <summary>Something else in his land was a better purchase when the page opened. Its row keeps its room once it isn't any more.</summary>
    bool? hasBetter;

    /// <summary>What he wants to see, else what he was told to buy, else the best one.</summary>
    string? opensAt;

    protected override Widget Build(BuildContext context)
    {
        var better = hasBetter != false ? purchase.FindBetterThan(locations.Current.HomeConstruction) : null;
        hasBetter ??= better is not null;
        return BuildPage([.. BuildUpgrades(isBestHere: better is null)], better);
    }

    PopupWidget BuildPage(List<Widget> rows, ConstructionModel? better) => new(UI_NAME)
    {
        OnClose = Close,
        ViewReference = UiConstants.Views.Upgrades.UpgradesMenu,
        Content = new ColumnWidget
        {
            Children =
            [
                new ConstructionCurrenciesHeaderWidget(locations.Current.HomeConstruction),
                .. quests.TryGet(LastAim, out var aim) && aim.IsInProgress ? [new QuestUpgradeWidget(LastAim)] : Array.Empty<Widget>(),
                .. BuildBetter(better),
                new ScrollGridWidget { Children = rows, MostPerLine = 1, CrossAlignment = Alignment.Center, Gap = new(0, 16), OpensAt = [opensAt ??= Widget.OpensAt is { } wanted ? FindFor(wanted).Key : FindNamed()] },
                new SeveralLevelsWidget([.. rows.OfType<IUpgradeRow>().Select(static row => row.UpgradeKey)]),
                .. (takesCaviar ??= TakesCaviar) ? [new VisualGroupWidget("CAVIAR_COMES_FROM")] : Array.Empty<Widget>(), // also while he has enough, and after the last row that takes some: no button moves under the hand
            ],
            CrossSize = AxisSize.Greatest,
            Gap = 24,
        },
    };

    /// <summary>Several buildings sell the same things, and only one of them is the best to go to. While its name stands here, no row is marked.</summary>
    IEnumerable<Widget> BuildBetter(ConstructionModel? better)
    {
        if (hasBetter != true) yield break;
        yield return new ContainerWidget
        {
            Height = HeightOfBetter,
            Child = better is null ? null : new PopupButtonWidget("UPGRADE_BETTER") { ViewReference = UiConstants.Views.Upgrades.BetterElsewhere, Amount = $"<sprite name={better.Key}> {LocalizationService.Localize(better.Key)}", OnClick = () => GoTo(better) },
        };
    }

    void GoTo(ConstructionModel building)
    {
        Close();
        world.System<PlayerNavAidSystem>().LeadToBuilding(building);
    }

    string FindNamed()
    {
        using (Reactive.Untracked()) return purchase.FindNamedAt(locations.Current.HomeConstruction) ?? (hasBetter == true ? null : purchase.FindAt(locations.Current.HomeConstruction)) ?? "";
    }

    bool TakesCaviar => ForSale.Any(static upgrade => upgrade.UpgradePrices.ContainsKey(CurrencyKeys.Caviar));

    /// <summary>What isn't good for anything yet comes when it is.</summary>
    IEnumerable<Widget> BuildUpgrades(bool isBestHere) => (names ??= ForSale.Select(static upgrade => upgrade.UpgradeDisplayKey).Distinct().Select(FindFor).Where(static upgrade => upgrade.IsUnlocked)
            .InOrder().ConvertAll(static upgrade => upgrade.UpgradeDisplayKey))
        .Select(FindFor).Select(upgrade => new UpgradesMenuItemWidget(upgrade.Key, isBestHere) { Key = upgrade.Key });

    IEnumerable<UpgradeModel> ForSale => upgrades.AllValues.Where(upgrade => upgrade.Construction == locations.Current.HomeConstruction);

    /// <summary>Of several that go by one name, as the first horn and a better one, the row sells what can be had now.</summary>
    UpgradeModel FindFor(string name)
    {
        var steps = ForSale.Where(upgrade => upgrade.UpgradeDisplayKey == name);
        return steps.FirstOrDefault(static step => step.IsUnlocked) ?? steps.First();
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
