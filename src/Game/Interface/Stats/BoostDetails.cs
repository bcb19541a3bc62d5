namespace Grellix.Game;

/// <summary>Tells what a value is made of.</summary>
/// <param name="Header">Names the value.</param>
/// <param name="BoostDetails">Its modifiers.</param>
/// <param name="OutputType">Whether the value is a share of something.</param>
public readonly record struct ShowBoostDetailsFlow(string Header, BoostDetails BoostDetails, BoostOutputType OutputType = BoostOutputType.Value) : IFlow;

public sealed class ShowBoostDetailsFlowRunner : IFlowRunner<ShowBoostDetailsFlow>
{
    public Task Execute(FlowContext context, ShowBoostDetailsFlow flow) => NavigatorRoutes.PushBoostDetailsMenu(context.RootNavigator, flow.Header, flow.BoostDetails, flow.OutputType);
}

/// <summary>The modifiers of a value, those that count alike together: as one would work them out.</summary>
public sealed record BoostDetailsMenuWidget(string Header, BoostDetails BoostDetails) : Widget
{
    public BoostOutputType OutputType { get; set; }

    public Action? OnClose { get; set; }
}

public sealed class BoostDetailsMenuState : BuildState<BoostDetailsMenuWidget>
{
    /// <summary>More are scrolled.</summary>
    const int MostRows = 8;

    static readonly BoostType[] order = [BoostType.Additive, BoostType.Multiplicative, BoostType.AdditivePercent, BoostType.MultiplicativePercent];

    protected override Widget Build(BuildContext context)
    {
        using (Reactive.Untracked()) return BuildPopup();
    }

    PopupWidget BuildPopup()
    {
        var sources = Widget.BoostDetails.Enumerate().GroupBy(static item => (item.type, NameOf(item.info))).Select(static same => same.Aggregate(Join));
        var kinds = sources.GroupBy(static item => item.type).OrderBy(static kind => Array.IndexOf(order, kind.Key)).ToList();
        GroupingWidget[] groups = [.. kinds.Select(BuildGroup)];
        return new PopupWidget(Widget.Header)
        {
            OnClose = Widget.OnClose,
            Content = kinds.Sum(static kind => kind.Count() + 1) > MostRows
                ? new ScrollListWidget { Children = groups, CrossAlignment = Alignment.Stretch, Gap = 20 }
                : new ColumnWidget { Children = groups, CrossAlignment = Alignment.Stretch, CrossSize = AxisSize.Greatest, Gap = 20 },
        };
    }

    static string? NameOf(BoostInfo info) => info.localizationKey is { } key and not BoostInfos.LEVEL_BONUS ? LocalizationService.Localize(key) : info.category;

    /// <summary>What has the same name is one source, as the perks of all rarities are.</summary>
    static BoostDetails.Item Join(BoostDetails.Item one, BoostDetails.Item other) => one with
    {
        value = one.type switch
        {
            BoostType.Multiplicative => one.value * other.value,
            BoostType.MultiplicativePercent => (1 + one.value) * (1 + other.value) - 1,
            _ => one.value + other.value,
        },
    };

    GroupingWidget BuildGroup(IGrouping<BoostType, BoostDetails.Item> kind) => new()
    {
        GroupingKey2 = $"BOOST_TYPE_{kind.Key}",
        ViewReference = UiConstants.Views.Boosts.Group,
        Content = new ColumnWidget
        {
            Children = [.. kind.OrderBy(static item => item.info.category, StringComparer.Ordinal).Select(item => new BoostItemWidget(item) { OutputType = Widget.OutputType })],
            CrossAlignment = Alignment.Stretch,
            CrossSize = AxisSize.Greatest,
            Gap = 12,
        },
    };
}

/// <summary>One modifier: where it comes from, and how much it gives.</summary>
public sealed record BoostItemWidget(BoostDetails.Item Item) : Widget
{
    public BoostOutputType OutputType { get; set; }
}

public interface IBoostItemState : IViewState
{
    string? LocalizationKey { get; }

    string? Category { get; }

    string BoostType { get; }

    /// <summary>Names the source where several share a text.</summary>
    string? SourceKey { get; }

    /// <summary>It comes from this one. Its picture says so.</summary>
    string Building { get; }

    BigDouble Value { get; }

    /// <summary>Whether what is added is a share.</summary>
    bool IsPercent { get; }
}

public sealed class BoostItemState : ViewState<BoostItemWidget>, IBoostItemState
{
    public override string View => UiConstants.Views.Boosts.Item;

    public string? LocalizationKey => Widget.Item.info.localizationKey;

    public string? Category => Widget.Item.info.category;

    public string? SourceKey => Building.Length > 0 ? Building : LocalizationKey;

    public string Building => LocalizationKey == BoostInfos.LEVEL_BONUS ? Category![BoostInfos.CONSTRUCTION.Length..] : "";

    public string BoostType => Widget.Item.type.ToString();

    public bool IsPercent => Widget.OutputType == BoostOutputType.Percent;

    public BigDouble Value => Widget.Item.value;
}

public sealed class BoostItemView : AutoView<IBoostItemState>;
