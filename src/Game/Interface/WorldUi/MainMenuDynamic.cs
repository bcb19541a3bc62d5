/*
 * Stacks the widgets that float over the world, one layer for each type of record. The constructor
 * builds the whole stack once, and Build hands it out. Layer ties a record type to the function
 * that turns a record into a widget, while WhenBuilt looks a widget class up by name and reaches
 * Layer through LayerOf.
 */
using System.Reflection;

namespace Grellix.Game;

/// <summary>All that floats over things of the world: a widget for each record that the simulation publishes.</summary>
public sealed record MainMenuDynamicWidget : Widget;

public sealed class MainMenuDynamicState : BuildState<MainMenuDynamicWidget>
{
    readonly World world;
    readonly UiDynamicContext context;
    readonly ZStackWidget layers;

    public MainMenuDynamicState(World world, UiDynamicContext context)
    {
        (this.world, this.context) = (world, context);
        // The context must be set before this, as Layer reads it while the list is being filled.
        layers = new ZStackWidget
        {
            Children = // the lowest first
            [
                Layer<UnitHealthBarUiDynamicData>(static data => new UnitHealthBarWidget(data)),
                WhenBuilt("UnitAdBlockWorldWidget"),
                WhenBuilt("UnitCurrencyIconWidget"),
                Layer<ConstructionUiDynamicData>(static data => new ConstructionWorldWidgetContainer(data)),
                WhenBuilt("IntroCinematicWorldWidgetContainer"),
                WhenBuilt("UnitCurrencyEffectWidget"),
                Layer<HeroExperienceEffectDynamicData>(static data => new HeroExperienceEffectWidget(data)),
                Layer<HeroCargoEffectDynamicData>(static data => new HeroCargoEffectWidget(data)),
                WhenBuilt("GateConditionWorldWidget"),
                WhenBuilt("GateDescriptionWorldWidget"),
                Layer<GateUiDynamicData>(static data => data.IsQuestCountGate ? new GateQuestTrackerWorldWidget(data) : new GateWorldWidget(data)),
                WhenBuilt("BotCargoWorldWidgetWidget"),
                WhenBuilt("UnitZoneGlobalTimerWidget"),
                WhenBuilt("FogAreaCellWorldWidget"),
                Layer<DelayedCurrencyUiDynamicData>(CreateDelayedCurrency),
                WhenBuilt("UnitZoneUnlockWorldWidget"),
                Layer<DamageEffectDynamicData>(static data => new DamageEffectWorldWidget(data)),
            ],
        };
    }

    /// <summary>What was sold flies from the load to its counter. Without these places it has arrived at once.</summary>
    public DelayedCurrencyWidget? CreateDelayedCurrency(DelayedCurrencyUiDynamicData data)
    {
        // The load gives the start and the menu the end, so both must be there.
        if (MainMenuCargoWidget.GlobalKey.Current is { } cargo && MainMenuWidget.GlobalKey.Current is { } menu)
            return new DelayedCurrencyWidget(data, cargo.PlayerCargoCurrenciesRegistry, menu.CurrenciesRegistry);
        // The amount still reaches its counter: Land marks the record as played and publishes the
        // event for the next frame.
        data.Land(world);
        return null;
    }

    protected override Widget Build(BuildContext place) => layers;

    UnpositionedStackWidget Layer<TData>(Func<TData, Widget?> convert) where TData : class => new() { Source = context.Get(Lifetime, convert) };

    /// <summary>Shows the widget of that name as soon as there is one. The record in its constructor says for what.</summary>
    Widget WhenBuilt(string className)
    {
        // A name that isn't found leaves an empty widget in its place, so the order of the other
        // layers stays.
        if (Planned.Find(GetType().Assembly, className)?.GetConstructors().FirstOrDefault() is not { } constructor) return new EmptyWidget();
        // The record type is known only at run time. The flags fit a private instance method; were
        // LayerOf public or static, this would find nothing.
        var layer = typeof(MainMenuDynamicState).GetMethod(nameof(LayerOf), BindingFlags.Instance | BindingFlags.NonPublic)!;
        return (Widget)layer.MakeGenericMethod(constructor.GetParameters()[0].ParameterType).Invoke(this, [constructor])!;
    }

    /// <summary>
    /// Reflection fills in no optional parameters, so the constructor must take the record and
    /// nothing else.
    /// </summary>
    UnpositionedStackWidget LayerOf<TData>(ConstructorInfo constructor) where TData : class => Layer<TData>(data => (Widget)constructor.Invoke([data]));
}
