/*
 * Lists in a popup which values of heroes, mines and cold are changed now, and how far ascending
 * has come. StatsMenuState puts SettingsStatsTabWidget into the popup, and its state picks the
 * rows once from the injected models. Most rows get only a key or guid and a parameter, and their
 * own states look the model up again, so the numbers stay live while the choice of rows stands
 * still.
 */
namespace Grellix.Game;

/// <summary>Shows what the creature, its helpers and the mines can do now.</summary>
public readonly record struct OpenStatsFlow : IFlow;

public sealed class OpenStatsFlowRunner : IFlowRunner<OpenStatsFlow>
{
    public Task Execute(FlowContext context, OpenStatsFlow flow) => NavigatorRoutes.PushStatsMenu(context.RootNavigator);
}

public sealed record StatsMenuWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class StatsMenuState : BuildState<StatsMenuWidget>
{
    protected override Widget Build(BuildContext context) => new PopupWidget("POPUP_STATS_MENU") { OnClose = Widget.OnClose, Content = new SettingsStatsTabWidget() };
}

/// <summary>A group for each kind of hero, each mine and kind of cold, with a row for each value that something changes.</summary>
public sealed record SettingsStatsTabWidget : Widget;

public sealed class SettingsStatsTabState : BuildState<SettingsStatsTabWidget>
{
    /// <summary>
    /// Enum.GetValues sorts by numeric value, so the numbers in the enum decide the order of the
    /// rows within a hero.
    /// </summary>
    static readonly HeroParameter[] heroParameters = Enum.GetValues<HeroParameter>();

    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly MinesModel mines = null!;
    [Inject] readonly FreezeStatesModel freezeStates = null!;
    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly GamePropertiesModel properties = null!;
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly AscendsModel ascends = null!;
    [Inject] readonly AscendTiersModel ranks = null!;

    protected override Widget Build(BuildContext context)
    {
        using (Reactive.Untracked()) return BuildList(); // the rows stay while the page is open; their values go on
    }

    ScrollListWidget BuildList()
    {
        // None stands for values without a tag. Without it here the filter in BuildHero would drop
        // every untagged row.
        HashSet<BoostTag> inPlay = [.. units.UnitsWithActiveZone.Select(static unit => unit.BoostTag), .. currencies.CurrencyBoostTags, BoostTag.None];
        var names = FindTagNames();
        // The spreads run the queries at once, still inside the untracked scope. DistinctBy keeps
        // the first hero of each key, so two of a kind give one group with the first one's
        // numbers.
        return new ScrollListWidget
        {
            CrossAlignment = Alignment.Stretch,
            Gap = 20,
            Children =
            [
                .. heroes.LocationHeroes.DistinctBy(static hero => hero.Key).Select(hero => BuildHero(hero, inPlay, names)),
                .. mines.Values.Where(IsMineStatsVisible).Select(BuildMine),
                .. freezeStates.Values.Where(KnowsCold).Select(BuildFreeze),
                .. BuildAscend(),
            ],
        };
    }

    /// <summary>What a tag is called: the first upgrade that aims at it says so.</summary>
    Dictionary<BoostTag, string?> FindTagNames()
    {
        var names = new Dictionary<BoostTag, string?>();
        // TryAdd keeps the first entry even if its key is null; a later upgrade can't replace it,
        // and the row then falls back to its StatKey.
        foreach (var upgrade in upgrades.AllValues)
            foreach (var tag in upgrade.Def.boostTargetTags ?? [])
                names.TryAdd(tag, upgrade.BoostItemInfo.boostTagLocalizationKey);
        return names;
    }

    /// <summary>
    /// Prepend puts the untagged row before the tagged ones of the same parameter. A name from the
    /// upgrades makes the text key: UnitCostPercent with the name "x" gives "UnitCostPercent_x".
    /// The row for BonusMoneyPercent goes only if the untagged row for pay is there to carry it, so
    /// what Coins bring is shown in either case.
    /// </summary>
    static GroupingWidget BuildHero(HeroModel hero, HashSet<BoostTag> inPlay, Dictionary<BoostTag, string?> names) => Group(
        $"HERO_{hero.Key}",
        from parameter in heroParameters
        from tag in hero.TaggedBoosts.EnumerateAllTags(parameter).Prepend(BoostTag.None)
        where inPlay.Contains(tag) && hero.TaggedBoosts.HasNonzeroBoost(parameter, tag) && SaysSomething(hero, parameter, tag) && !(parameter == HeroParameter.BonusMoneyPercent && IsPartOfPay(hero))
        select new StatsMenuHeroParameterItemWidget(hero.Guid, parameter, tag, names.GetValueOrDefault(tag) is { } name ? $"{parameter}_{name}" : null));

    /// <summary>These are the same for everybody until something changes them.</summary>
    static bool SaysSomething(HeroModel hero, HeroParameter parameter, BoostTag tag) =>
        parameter is not (HeroParameter.RodsGroup or HeroParameter.MinMoveSpeed or HeroParameter.UnitDamageResist or HeroParameter.UnitSlowdownPercent) || hero.TaggedBoosts.CreateDetails(parameter, tag).Enumerate().Skip(1).Any();

    /// <summary>What Coins bring on top stands in the line for pay.</summary>
    static bool IsPartOfPay(HeroModel hero) => hero.CoinsOnPay > BigDouble.Zero && hero.TaggedBoosts.HasNonzeroBoost(HeroParameter.UnitCostPercent, BoostTag.None);

    /// <summary>
    /// Takes only parameters with a boost. The row gets the mine's key and asks MinesModel for the
    /// value itself.
    /// </summary>
    static GroupingWidget BuildMine(MineModel mine) => Group(
        $"Mines_{mine.TitleKey}",
        from parameter in Enum.GetValues<MineParameter>()
        where mine.Boosts.HasAnyBoost(parameter)
        select new StatsMenuMineParameterItemWidget(mine.Key, parameter));

    /// <summary>Before he has been in the snow it would mean nothing to him.</summary>
    bool KnowsCold(FreezeStateModel freeze) => freeze.IsCold || currencies.Get(CurrencyKeys.SnowFlake).TotalCollected > BigDouble.Zero;

    /// <summary>
    /// Reached only for those that pass KnowsCold: it is cold now, or a SnowFlake has been
    /// collected at some time.
    /// </summary>
    static GroupingWidget BuildFreeze(FreezeStateModel freeze) => Group(
        $"FREEZE_{freeze.Key}",
        from parameter in Enum.GetValues<FreezeStateParameter>()
        where freeze.Boosts.HasAnyBoost(parameter)
        select new StatsMenuFreezeParameterItemWidget(freeze.Key, parameter));

    /// <summary>
    /// An empty array adds nothing to the list. These two rows get finished numbers, not keys, so
    /// unlike the others they keep what they showed when the list was built.
    /// </summary>
    GroupingWidget[] BuildAscend() => !ascends.AscendUnlocked ? [] :
    [
        Group(CoreConstants.Ascend.TITLE,
        [
            new GenericStatsItemWidget(CoreConstants.Ascend.FINISHED, ascends.ClaimedCount, CurrencyKeys.AscendCurrency),
            new GenericStatsItemWidget(CoreConstants.Ascend.RANK_LEVEL, ranks.CurrentTier, ranks.CurrentMedalImageKey),
        ]),
    ];

    /// <summary>
    /// Copies the rows at once, so lazy queries don't run later outside the untracked scope.
    /// Without rows it still gives a group, with an empty grid.
    /// </summary>
    static GroupingWidget Group(string key, IEnumerable<Widget> rows) => new()
    {
        GroupingKey2 = key,
        Content = new GridFlowWidget { Children = [.. rows], MostPerLine = 2, CrossAlignment = Alignment.Center, Gap = new(16, 16) },
    };

    /// <summary>
    /// &amp;&amp; binds before ||: the property lets every mine through, and without it a mine must
    /// be active and produce. An active mine with a rate of 0 is left out.
    /// </summary>
    bool IsMineStatsVisible(MineModel mine) => properties.Get(AppGameProperties.ShowNothingBoostsInDetails) || mine.IsActive && mine.ProductionRate > BigDouble.Zero;
}
