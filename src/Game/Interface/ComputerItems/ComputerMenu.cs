/*
 * Shows the popup of one construction with a tab for the construction and one for its computer.
 * InitState chooses the first tab; later a tap on a header writes CurrentTab, and the popup's
 * cross-fade shows the tab it names. Below the required computer level the computer tab is built
 * empty and its header refuses taps.
 */
namespace Grellix.Game;

public enum ComputerTab
{
    Construction = 0,
    Computer = 1,
}

/// <summary>The popup of a construction that holds a computer: its level, and the parts that chance puts together.</summary>
public sealed record ComputerMenuWidget(string ConstructionKey) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class ComputerMenuState(ConstructionsModel constructions, UpgradesModel upgrades, ComputerItemsModel computerItems, CurrenciesModel currencies) : BuildState<ComputerMenuWidget>
{
    public Atom<ComputerTab> CurrentTab { get; } = new(ComputerTab.Construction);

    string Key => Widget.ConstructionKey;

    bool HasNewPC => computerItems.GetByConstruction(Key).Exists(static item => item.HasNew);

    bool CanRoll => computerItems.CanRoll(constructions.Get(Key), currencies);

    /// <summary>
    /// With level 5 required, level 4 is locked and level 5 is open. The var pattern only names the
    /// model.
    /// </summary>
    bool IsLocked => constructions.Get(Key) is var model && model.Lvl < model.RequiredComputerLevel;

    protected override void InitState()
    {
        // Drawn parts that wait are enough; a possible draw counts only when unlocked. Otherwise
        // CurrentTab keeps its first value, Construction.
        if (HasNewPC || (!IsLocked && CanRoll)) CurrentTab.Value = ComputerTab.Computer;
    }

    protected override Widget Build(BuildContext context) => new PopupWidget($"CONSTRUCTION_{Key}") { OnClose = Widget.OnClose, Content = BuildPopup() };

    ColumnWidget BuildPopup() => new()
    {
        Children =
        [
            PopupHeaderTabWidget.Row(BuildTabHeader(ComputerTab.Construction), BuildTabHeader(ComputerTab.Computer)), // above, so that no tab comes where a price was
            new CrossFadeWidget(BuildConstructionTab(), IsLocked ? new EmptyWidget() : BuildComputerTab()) { ShowsSecond = CurrentTab.Value == ComputerTab.Computer },
        ],
        CrossAlignment = Alignment.Center,
        CrossSize = AxisSize.Greatest,
        Gap = 20,
    };

    /// <summary>As high as the other tab, so its parts spread.</summary>
    ColumnWidget BuildConstructionTab() => new()
    {
        Children = [new ConstructionContentWidget(Key, null), new ComputerItemsWidget(Key)],
        CrossAlignment = Alignment.Center,
        CrossSize = AxisSize.Greatest,
        Gap = 164,
    };

    ColumnWidget BuildComputerTab() => new()
    {
        Children = [new ConstructionCurrenciesHeaderWidget(Key), new ComputerWidget(Key)],
        CrossAlignment = Alignment.Center,
        CrossSize = AxisSize.Greatest,
        Gap = 24,
    };

    /// <summary>
    /// The argument uses the construction's key, while Key in the initializer is the header's own,
    /// taken from the tab. Drawn parts that wait put a mention on both headers; without them each
    /// answers for its own tab.
    /// </summary>
    PopupHeaderTabWidget BuildTabHeader(ComputerTab tab) => new(tab == ComputerTab.Construction ? Key : tab.ToString())
    {
        Key = tab.ToString(),
        ViewReference = UiConstants.Views.Computer.ComputerMenuTab,
        IsActive = CurrentTab.Value == tab,
        IsLocked = tab == ComputerTab.Computer && IsLocked,
        HasMention = HasNewPC || (tab == ComputerTab.Computer ? CanRoll : HasUpgrade()),
        OnClick = () =>
        {
            if (tab != ComputerTab.Computer || !IsLocked) CurrentTab.Value = tab;
        },
    };

    /// <summary>
    /// Hard upgrades don't count. One available upgrade is enough, and none gives false.
    /// </summary>
    bool HasUpgrade() => upgrades.GetUpgradesByConstruction(Key).Exists(static upgrade => upgrade is { IsHardUpgrade: false, UpgradeAvailability.Type: UpgradeAvailabilityType.Available });
}
