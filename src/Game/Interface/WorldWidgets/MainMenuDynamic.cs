/*
 * Stacks one layer for each kind of record over the world, and turns the records into widgets. The
 * constructor builds the whole stack once; each layer asks the UiDynamicContext for a living list,
 * which grows and shrinks as systems add and remove records. Build then only hands out that stack,
 * since changes reach the layers through their lists. Delayed currency is the special case: it
 * needs two places in the menu to fly between, and is booked at once when either is missing.
 */
namespace Grellix.Game;

/// <summary>All that floats over things of the world: a widget for each record that the simulation publishes.</summary>
public sealed record MainMenuDynamicWidget : Widget;

public sealed class MainMenuDynamicState : BuildState<MainMenuDynamicWidget>
{
    readonly World world;
    readonly UiDynamicContext context;
    readonly ZStackWidget layers;

    /// <summary>
    /// The fields must be set before the layers are made. Layer reads the context, and Get converts
    /// records that are already published at once, so CreateDelayedCurrency may need the world
    /// while this constructor still runs.
    /// </summary>
    public MainMenuDynamicState(World world, UiDynamicContext context)
    {
        (this.world, this.context) = (world, context);
        layers = new ZStackWidget
        {
            Children = // the lowest first: what flies hides no sign
            [
                Layer<UnitHealthBarUiDynamicData>(static data => new UnitHealthBarWidget(data)),
                Layer<UnitCurrencyIconUiDynamicData>(static data => new UnitCurrencyIconWidget(data)),
                Layer<UnitCurrencyEffectUiDynamicData>(static data => new UnitCurrencyEffectWidget(data)),
                Layer<HeroExperienceEffectDynamicData>(static data => new HeroExperienceEffectWidget(data)),
                Layer<HeroCargoEffectDynamicData>(static data => new HeroCargoEffectWidget(data)),
                Layer<DelayedCurrencyUiDynamicData>(CreateDelayedCurrency),
                Layer<UnitAdBlockUiDynamicData>(static data => new UnitAdBlockWorldWidget(data)),
                Layer<ConstructionUiDynamicData>(static data => new ConstructionWorldWidgetContainer(data)),
                Layer<IntroCinematicUiDynamicData>(static data => new IntroCinematicWorldWidgetContainer(data)),
                Layer<GateTimerUiDynamicData>(static data => new GateConditionWorldWidget(data)),
                Layer<GateDescriptionUiDynamicData>(static data => new GateDescriptionWorldWidget(data)),
                Layer<GateUiDynamicData>(static data => data.IsQuestCountGate ? new GateQuestTrackerWorldWidget(data) : new GateWorldWidget(data)),
                Layer<BotCargoUiDynamicData>(static data => new BotCargoWorldWidgetWidget(data)),
                Layer<UnitZoneTimerUiDynamicData>(static data => new UnitZoneGlobalTimerWidget(data)),
                Layer<FogAreaCellUiDynamicData>(static data => new FogAreaCellWorldWidget(data)),
                Layer<UnitZoneUnlockUiDynamicData>(static data => new UnitZoneUnlockWorldWidget(data)),
                Layer<PlayerHealthUiDynamicData>(static data => new PlayerHealthWorldWidget(data)),
                Layer<DamageEffectDynamicData>(static data => new DamageEffectWorldWidget(data)),
                Layer<SaleSumUiDynamicData>(static data => new SaleSumWorldWidget(data)), // the sign of its building may open meanwhile
            ],
        };
    }

    /// <summary>What was sold flies from the load to its counter. Without these places it has arrived at once.</summary>
    public DelayedCurrencyWidget? CreateDelayedCurrency(DelayedCurrencyUiDynamicData data)
    {
        // Both registries are looked up when the record comes in, not when this state is made, so
        // the menu may be built later than the layers.
        if (MainMenuCargoWidget.GlobalKey.Current is { } cargo && MainMenuWidget.GlobalKey.Current is { } menu)
            return new DelayedCurrencyWidget(data, cargo.PlayerCargoCurrenciesRegistry, menu.CurrenciesRegistry);
        // Land does here what the flight would have ended with. The null then tells the collection
        // to keep no widget, so a later Remove of this record finds nothing and does nothing.
        data.Land(world);
        return null;
    }

    /// <summary>
    /// It must stay the same instance: layers made anew here would each register one more
    /// collection, and their widgets would get new keys and lose their state.
    /// </summary>
    protected override Widget Build(BuildContext place) => layers;

    /// <summary>
    /// The context keeps its lists by the exact type argument, so a record shows up only if it was
    /// added under this same TData. The collection leaves the context when the Lifetime of this
    /// state ends.
    /// </summary>
    UnpositionedStackWidget Layer<TData>(Func<TData, Widget?> convert) where TData : class => new() { Source = context.Get(Lifetime, convert) };
}
