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
        layers = new ZStackWidget
        {
            Children = // the lowest first
            [
                Layer<UnitHealthBarUiDynamicData>(static data => new UnitHealthBarWidget(data)),
                Later("UnitAdBlockWorldWidget"),
                Later("UnitCurrencyIconWidget"),
                Layer<ConstructionUiDynamicData>(static data => new ConstructionWorldWidgetContainer(data)),
                Later("IntroCinematicWorldWidgetContainer"),
                Later("UnitCurrencyEffectWidget"),
                Layer<HeroExperienceEffectDynamicData>(static data => new HeroExperienceEffectWidget(data)),
                Layer<HeroCargoEffectDynamicData>(static data => new HeroCargoEffectWidget(data)),
                Later("GateConditionWorldWidget"),
                Later("GateDescriptionWorldWidget"),
                Later("GateQuestTrackerWorldWidget", "GateWorldWidget"), // the first one if IsQuestCountGate
                Later("BotCargoWorldWidgetWidget"),
                Later("UnitZoneGlobalTimerWidget"),
                Later("FogAreaCellWorldWidget"),
                Layer<DelayedCurrencyUiDynamicData>(CreateDelayedCurrency),
                Later("UnitZoneUnlockWorldWidget"),
                Layer<DamageEffectDynamicData>(static data => new DamageEffectWorldWidget(data)),
            ],
        };
    }

    /// <summary>What was sold flies from the load to its counter. Without these places it has arrived at once.</summary>
    public DelayedCurrencyWidget? CreateDelayedCurrency(DelayedCurrencyUiDynamicData data)
    {
        if (MainMenuCargoWidget.GlobalKey.Current is { } cargo && MainMenuWidget.GlobalKey.Current is { } menu)
            return new DelayedCurrencyWidget(data, cargo.PlayerCargoCurrenciesRegistry, menu.CurrenciesRegistry);
        data.Land(world);
        return null;
    }

    protected override Widget Build(BuildContext place) => layers;

    UnpositionedStackWidget Layer<TData>(Func<TData, Widget?> convert) where TData : class => new() { Source = context.Get(Lifetime, convert) };

    /// <summary>A layer that stays empty for now.</summary>
    static EmptyWidget Later(params ReadOnlySpan<string> classNames) => new();
}
