/*
 * Builds the column shown for one construction: its currencies, a header, a middle of mines,
 * upgrades and research, and a footer. BuildBody asks BuildHeader, BuildMiddle and BuildFooter in
 * turn. Header and footer go through their rules from top to bottom and the first that fits wins,
 * so the order of the tests matters. The chosen tab, the unlocked upgrades and the row to open at
 * are kept between builds. BuildUpgrades fills the kept list on first use, and as middle and
 * footer both go through it, they agree on the rows.
 */
using System.Numerics;
using static Grellix.Domain.CoreConstants;

namespace Grellix.Game;

/// <summary>All that a construction offers. Popups hold it, and other screens do as one of their parts.</summary>
/// <param name="ConstructionKey">The construction.</param>
/// <param name="OnClose">Closes the popup, if there is one.</param>
public sealed record ConstructionContentWidget(string ConstructionKey, Action? OnClose) : Widget;

/// <summary>Puts the body together by rules.</summary>
public sealed class ConstructionContentState : BuildState<ConstructionContentWidget>
{
    /// <summary>
    /// Compared with Model.Key letter for letter, so the capital in the reactor's key counts.
    /// </summary>
    const string WeaknessBoss = "weakness_boss", Reactor = "Reactor", Laboratory = "laboratory";

    readonly UpgradesModel upgrades;
    readonly InvestigationsModel investigations;
    readonly ReactorsModel reactors;
    readonly MinesModel mines;
    readonly GuidanceModel guidance;
    readonly World world;
    readonly Computed<ConstructionModel> model;
    readonly Computed<bool> hasAnyTempUpgrades;
    readonly Computed<string> researchTitle;
    /// <summary>
    /// What was last chosen. Read it through Tab, which passes over it while there are no temporary
    /// upgrades.
    /// </summary>
    readonly Atom<UpgradesTab> tab = new(UpgradesTab.Default);

    /// <summary>What is unlocked when the page opens. What a purchase unlocks comes with the next page, and what it ends stays as long: nothing moves under the hand.</summary>
    List<UpgradeModel>? unlocked;

    /// <summary>The row that is seen first.</summary>
    string? opensAt;

    /// <summary>
    /// These three are still null while the constructor runs. The lambda for researchTitle reads
    /// two of them, so it must not be evaluated before they are filled in.
    /// </summary>
    [Inject] readonly NextPurchase purchase = null!;
    [Inject] readonly ItemsModel items = null!;
    [Inject] readonly Savings savings = null!;

    public ConstructionContentState(
        UpgradesModel upgrades, InvestigationsModel investigations, ReactorsModel reactors, ConstructionsModel constructions, MinesModel mines, GuidanceModel guidance, World world)
    {
        this.guidance = guidance;
        this.upgrades = upgrades;
        this.investigations = investigations;
        this.reactors = reactors;
        this.mines = mines;
        this.world = world;
        model = new Computed<ConstructionModel>(Lifetime, () => constructions.Get(Widget.ConstructionKey));
        // Asks the upgrades themselves and not the kept list, so it can turn false while the page
        // is open; Tab then falls back to Default.
        hasAnyTempUpgrades = new Computed<bool>(Lifetime, () =>
            upgrades.GetUpgradesByConstruction(Widget.ConstructionKey).Exists(static upgrade => upgrade is { ResetOnPrestige: true, IsActive: true, CanShow: true }));
        // Looks at all research, not just that of this construction. One that runs outweighs the
        // rest: with one active and one held the title is "research", and with none active and one
        // held "research_rests". "research_waits" needs the speed item to be waiting and savings
        // to keep from none.
        researchTitle = new Computed<string>(Lifetime, () => investigations.AllValues.Exists(static research => research.IsActive) ? "research" : investigations.AllValues.Exists(IsHeld) ? "research_rests"
            : items.IsWaiting(InvestigationMenuItemState.SpeedItem) && !investigations.AllValues.Exists(savings.KeepsFrom) ? "research_waits" : "research");
    }

    public enum UpgradesTab
    {
        Default = 0,

        /// <summary>Those that the next prestige takes away.</summary>
        Temp = 1,
    }

    public ConstructionModel Model => model.Value;

    public bool HasAnyTempUpgrades => hasAnyTempUpgrades.Value;

    /// <summary>Without temporary upgrades there is nothing to choose.</summary>
    public UpgradesTab Tab => HasAnyTempUpgrades ? tab.Value : UpgradesTab.Default;

    bool IsReactor => Model.Key == Reactor;

    bool IsLaboratory => Model.Key == Laboratory;

    bool IsLevelBoss => Model.FeatureType == FeatureType.LevelBosses;

    bool IsGrowingWinterMine => Model is { Category: ConstructionCategory.Mine, FeatureType: FeatureType.Winter, AtMaxLvl: false };

    /// <summary>
    /// Leaves out winter mines at any level, so it is never true together with IsGrowingWinterMine.
    /// </summary>
    bool IsSimpleMine => Model is { Category: ConstructionCategory.Mine, FeatureType: not (FeatureType.Winter or FeatureType.ManualMine) };

    /// <summary>It would go on, but something else needs what it takes.</summary>
    bool IsHeld(InvestigationModel research) => research.IsWaiting && savings.KeepsFrom(research);

    public static bool NeedToShow(MineModel mine) => mine is { IsActive: true, HideInConstruction: false };

    protected override void InitState()
    {
        world.PublishNextFrame(new ConstructionOpenedEvent(Widget.ConstructionKey));
        // Decided once, at opening. Temporary upgrades that turn up later bring the tabs, but do
        // not switch to theirs.
        if (HasAnyTempUpgrades) tab.Value = UpgradesTab.Temp;
        // Without skipFirst this could run at opening and undo the tab chosen just above. Setting
        // the list to null makes the next BuildUpgrades read the upgrades anew; opensAt is left as
        // it was.
        Reaction.On(Lifetime, () => Model.PrestigeCount, _ => (unlocked, tab.Value) = (null, UpgradesTab.Default), skipFirst: true); // there he spends what he has just got
    }

    protected override Widget Build(BuildContext context) => BuildBody();

    internal ColumnWidget BuildBody() => new()
    {
        Children = [new ConstructionCurrenciesHeaderWidget(Model.Key), BuildHeader(), .. BuildMiddle(), BuildFooter()],
        CrossSize = AxisSize.Greatest,
        Gap = 24,
    };

    /// <summary>
    /// The first match wins. A laboratory at level 0 passes its own rule and goes on to prestige,
    /// level boss and at last HeaderUiKey; from level 1 it gets the research title, whatever those
    /// say. A simple mine that cannot be upgraded goes on in the same way.
    /// </summary>
    Widget BuildHeader() =>
        Model.Key == ConstructionModel.MarketKey ? new ConstructionWidget(Model.Key)
        : IsSimpleMine && Model.CanBeUpgraded ? new ConstructionWidget(Model.Key) { ViewReference = UiConstants.Views.Constructions.ConstructionMineView }
        : Model.Key == WeaknessBoss ? new ConstructionDescriptionWidget(Model.Key)
        : IsReactor ? new ReactorStateMessageWidget()
        : IsLaboratory && Model.Lvl > 0 ? new VisualGroupWidget(researchTitle.Value) { View = UiConstants.Views.Upgrades.VisualGroupLaboratory } // or a player comes back to an empty purse
        : Model.HasPrestige ? new ConstructionPrestigeWidget(Model.Key)
        : IsLevelBoss ? new LevelBossWidget(Model.Key)
        : Model.HeaderUiKey switch
        {
            HeaderUIKeys.UNIT_FARM => new UnitFarmConstructionWidget(Model.Key),
            HeaderUIKeys.DESCRIPTION => new ConstructionDescriptionWidget(Model.Key),
            HeaderUIKeys.BIOM => new ConstructionBiomWidget(Model.Key, Model.Biom, Widget.OnClose),
            _ => new EmptyWidget(),
        };

    /// <summary>
    /// Yields from top to bottom: a single mine not pinned to the footer, pinned research, the
    /// rows, then a single mine that is pinned to the footer.
    /// </summary>
    IEnumerable<Widget> BuildMiddle()
    {
        var shownMines = Model.Mines.Select(mines.Get).Where(NeedToShow).ToList();
        // Null for no shown mine as well as for several. Two shown mines both go into the rows;
        // one alone is taken out of them and stands above or below, by PinToFooter.
        var single = shownMines is [var only] ? only : null;
        var research = investigations.AllValues.FindAll(investigation => investigation.ConstructionKey == Model.Key);
        // Made into a list so that the rows and the test for the background use the same widgets,
        // built once.
        var researchRows = BuildInvestigations(research.Where(static investigation => !investigation.PinToHeader)).ToList();
        List<Widget> rows = [.. single is null ? shownMines.Select(BuildMine) : [], .. BuildUpgrades(), .. researchRows];

        if (single is { PinToFooter: false }) yield return BuildMine(single);
        // Here the rows lie straight in the column, without scrolling. Mines.Count counts hidden
        // mines too: a simple mine with three, none active, comes here, but with one of the three
        // active it gets the grid.
        if (IsReactor || (IsSimpleMine && (Model.Mines.Count == 1 || !Model.HasAnyActiveMine)))
            foreach (var row in rows)
                yield return row;
        else
        {
            foreach (var investigation in research.Where(static investigation => investigation.PinToHeader)) yield return BuildInvestigation(investigation);
            if (rows.Count > 0)
                yield return new ScrollGridWidget
                {
                    Key = "rows",
                    Children = rows,
                    MostPerLine = 1,
                    CrossAlignment = Alignment.Center,
                    Gap = new Vector2(0, 20),
                    Behind = researchRows.Count > 0 ? new BgWidget() : null,
                    OpensAt = [opensAt ??= FindWanted(rows)],
                };
        }

        if (single is { PinToFooter: true }) yield return BuildMine(single);
    }

    /// <summary>His goal, else what he was told to buy, else the best one.</summary>
    string FindWanted(List<Widget> rows)
    {
        // Untracked, so that a new goal does not rebuild the page by being read here. The goal
        // counts only if a row bears its key; otherwise the purchase named for this construction
        // is taken, then any that is found for it.
        using (Reactive.Untracked()) return guidance.Own?.About is { } goal && rows.Exists(row => ((WidgetKey)goal).Equals(row.Key)) ? goal : purchase.FindNamedAt(Model.Key) ?? purchase.FindAt(Model.Key) ?? "";
    }

    static Widget BuildMine(MineModel mine) => new MinesWidget(mine.Key) { Key = mine.Key };

    /// <summary>
    /// Filter and order are applied once and kept; just the choice by tab is made on each call.
    /// With Tab at Default, the rows are those that a prestige leaves alone.
    /// </summary>
    IEnumerable<Widget> BuildUpgrades() => Group(
        (unlocked ??= upgrades.GetUpgradesByConstruction(Model.Key).Where(static upgrade => upgrade is { IsActive: true, CanShow: true, HideInConstruction: false }).InOrder(purchase.Sold))
            .Where(upgrade => upgrade.ResetOnPrestige == (Tab == UpgradesTab.Temp)),
        static upgrade => upgrade.VisualGroup,
        BuildUpgrade);

    /// <summary>
    /// A ProbabilityKey goes before the level boss. The type chosen here also matters to
    /// BuildFooter, which picks rows by type.
    /// </summary>
    Widget BuildUpgrade(UpgradeModel upgrade) =>
        !string.IsNullOrEmpty(upgrade.ProbabilityKey) ? new UpgradesReactorMenuItemWidget(upgrade.Key) { Key = upgrade.Key }
        : IsLevelBoss ? new UpgradesLevelBossMenuItemWidget(upgrade.Key) { Key = upgrade.Key }
        : new UpgradesMenuItemWidget(upgrade.Key) { Key = upgrade.Key };

    /// <summary>
    /// Sorted before grouping, because GroupBy keeps groups in order of first appearance and rows
    /// in the order they came. Levels 5 and 2 in one group of the same order thus show as 2, 5.
    /// </summary>
    IEnumerable<Widget> BuildInvestigations(IEnumerable<InvestigationModel> research) => Group(
        research.OrderBy(static investigation => investigation.VisualGroupOrder).ThenBy(static investigation => investigation.RequiredLevel),
        static investigation => investigation.VisualGroup,
        BuildInvestigation);

    /// <summary>
    /// Bears the key of its first upgrade and not its own, so FindWanted can match a goal that
    /// names that upgrade.
    /// </summary>
    static Widget BuildInvestigation(InvestigationModel investigation) => new InvestigationMenuItemWidget(investigation.Key) { Key = investigation.FirstUpgradeModel.Key };

    /// <summary>Those without a group first, then each group below its name.</summary>
    IEnumerable<Widget> Group<T>(IEnumerable<T> items, Func<T, string?> groupOf, Func<T, Widget> build) => items
        .GroupBy(item => groupOf(item) ?? "")
        .OrderBy(static group => group.Key.Length > 0)
        .SelectMany(group => group.Key.Length > 0 ? group.Select(build).Prepend(BuildLabel(group.Key)) : group.Select(build));

    /// <summary>
    /// The prefix keeps the label's key apart from a row whose key equals the group's name.
    /// </summary>
    Widget BuildLabel(string group) => new VisualGroupWidget(group)
    {
        Key = $"group {group}",
        View = IsLaboratory ? UiConstants.Views.Upgrades.VisualGroupLaboratory : UiConstants.Views.Upgrades.VisualGroup,
    };

    Widget BuildFooter()
    {
        // One active mine is enough, but more than one must be unhidden, active or not: two
        // unhidden mines with one running get the button.
        if (Model.HasAnyActiveMine && Model.Mines.Count(key => !mines.Get(key).HideInConstruction) > 1) return new CollectAllMinesButtonWidget(Model.Key);
        if (IsGrowingWinterMine)
            return new ConstructionWidget(Model.Key)
            {
                ViewReference = Model.HasUpgradeUI ? UiConstants.Views.Constructions.ConstructionManualMineView : UiConstants.Views.Constructions.ConstructionManualMinePrepareView,
            };
        if (IsReactor) return reactors.AllValues.Find(reactor => reactor.ConstructionKey == Model.Key) is { } reactor ? new ReactorItemWidget(reactor.Key) : new EmptyWidget();
        // OfType leaves out the group labels, so just the keys of plain upgrade rows are passed
        // on. Past this line there are temporary upgrades, and the tabs take the footer's place.
        if (!HasAnyTempUpgrades) return new SeveralLevelsWidget([.. BuildUpgrades().OfType<UpgradesMenuItemWidget>().Select(static row => row.UpgradeKey)]);
        return PopupHeaderTabWidget.Row(BuildTab(UpgradesTab.Temp), BuildTab(UpgradesTab.Default));
    }

    /// <summary>
    /// The enum member's name is handed to the widget, so renaming a member changes what the tab is
    /// called there.
    /// </summary>
    Widget BuildTab(UpgradesTab member) => new PopupHeaderTabWidget(member.ToString())
    {
        ViewReference = UiConstants.Views.UpgradesTab,
        IsActive = Tab != member, // here it means that one can choose it
        OnClick = () => tab.Value = member,
    };
}
