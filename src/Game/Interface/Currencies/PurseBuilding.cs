/*
 * Shows a building with a grid of the currencies listed for it. The state builds that grid as a
 * child from the widget's list and offers the child's state to the view beside the building's key.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>A building in the drawer, with all that only it takes.</summary>
public sealed record PurseBuildingWidget(string Building, List<string> Currencies) : Widget;

public interface IPurseBuildingState : IViewState
{
    string Building { get; }

    WidgetState Currencies { get; }
}

public sealed class PurseBuildingState : ViewState<PurseBuildingWidget>, IPurseBuildingState
{
    const int PerLine = 2;

    readonly ChildHolder currencies;

    /// <summary>
    /// Each currency is also the key of its widget, so one listed twice would give two siblings the
    /// same key.
    /// </summary>
    public PurseBuildingState() => currencies = Child(() => new GridFlowWidget
    {
        Children = [.. Widget.Currencies.Select(static currency => new CurrencyWidget(currency, null) { Key = currency, ViewReference = UiConstants.Views.Currencies.CurrencyPurseView })],
        MostPerLine = PerLine,
        Gap = new(4, 0),
    });

    public override string View => UiConstants.Views.Currencies.PurseBuildingView;

    public string Building => Widget.Building;

    public WidgetState Currencies => currencies.State;
}

public sealed class PurseBuildingView : AutoView<IPurseBuildingState>
{
    public ViewPanel currencies = new();
}
