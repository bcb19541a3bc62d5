namespace Grellix.Game;

/// <summary>The next planet of a sky can be flown to. True if he flies there at once: then he is still where he was.</summary>
public readonly record struct OpenMinigameNewPlanetUnlockedPopupFlow(MinigameEventModel? MinigameEvent) : IFlow<bool>;

/// <summary>All planets of a sky are won.</summary>
public readonly record struct OpenMinigameGalaxyConqueredPopupFlow : IFlow;

public sealed record MinigameNewPlanetUnlockedPopupWidget(MinigameEventModel? MinigameEvent) : Widget
{
    /// <summary>Told whether he flies on.</summary>
    public Action<bool>? OnResult { get; set; }
}

public interface IMinigameNewPlanetUnlockedPopupState : IViewState
{
    string UnlockedPlanetName { get; }

    string UnlockedPlanetKey { get; }

    /// <summary>Until its sky closes.</summary>
    int SecondsLeft { get; }

    /// <summary>He has the Tickets for it.</summary>
    bool CanFlyOn { get; }

    BigDouble Price { get; }

    string PriceCurrencyKey { get; }

    /// <summary>So many more it takes.</summary>
    BigDouble Missing { get; }

    void FlyOn();

    void Close();
}

public sealed class MinigameNewPlanetUnlockedPopupState(MinigamesModel minigames, TimedEventsModel events, CurrenciesModel currencies) : ViewState<MinigameNewPlanetUnlockedPopupWidget>, IMinigameNewPlanetUnlockedPopupState
{
    public override string View => UiConstants.Views.Minigame.MinigameNewPlanetUnlockedPopupView;

    public string UnlockedPlanetKey => Next?.planet ?? "";

    public int SecondsLeft => events.TryGet(Widget.MinigameEvent?.TimedEventKey ?? "", out var sky) ? Math.Max(sky.SecondsBeforeEnd, 0) : 0;
    public string UnlockedPlanetName => minigames.TryGet(UnlockedPlanetKey, out var planet) ? planet.Key : "";
    public bool CanFlyOn => SecondsLeft > 0 && currencies.TryGet(PriceCurrencyKey, out var currency) && currency.IsEnough(Price);
    public BigDouble Price => Next?.cost ?? BigDouble.Zero;
    public string PriceCurrencyKey => Next?.costCurrency ?? "";
    public BigDouble Missing => currencies.TryGet(PriceCurrencyKey, out var tickets) ? BigDouble.Max(Price - tickets.Amount, BigDouble.Zero) : BigDouble.Zero;

    MinigameEventPlanetDef? Next => Widget.MinigameEvent?.NextPlanet;

    public void FlyOn()
    {
        if (CanFlyOn) Widget.OnResult?.Invoke(true);
    }

    public void Close() => Widget.OnResult?.Invoke(false);

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class MinigameNewPlanetUnlockedPopupView : AutoView<IMinigameNewPlanetUnlockedPopupState>
{
    protected override AutoViewVariableBinding[] Variables =>
        [this.Variable("new_planet_name", () => State.UnlockedPlanetName, ""), this.Variable("new_planet_key", () => State.UnlockedPlanetKey, "")];

    protected override AutoViewEventBinding[] Events => [this.Event("fly_on", () => State.FlyOn()), this.Event("tap_to_continue", () => State.Close()), this.Event("close", () => State.Close())];
}

public sealed record MinigameGalaxyConqueredPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IMinigameGalaxyConqueredPopupState : IViewState
{
    /// <summary>The sky that is conquered. Each has its own picture.</summary>
    string SkyKey { get; }

    /// <summary>The great one who has guarded it.</summary>
    string Giant { get; }

    /// <summary>The next one beyond all that have been open, or nothing.</summary>
    string NextSky { get; }

    /// <summary>The day when that opens.</summary>
    string NextSkyWhen { get; }

    /// <summary>What he can look forward to, unless it is the same.</summary>
    string Tomorrow { get; }

    void Close();
}

public sealed class MinigameGalaxyConqueredPopupState(MinigamesModel minigames, MinigameEventsModel skies, TimedEventsModel events, Tomorrow tomorrow) : ViewState<MinigameGalaxyConqueredPopupWidget>, IMinigameGalaxyConqueredPopupState
{
    public override string View => UiConstants.Views.Minigame.MinigameGalaxyConqueredPopupView;

    public string SkyKey => minigames.CurrentModel?.EventModel?.Key ?? "";
    public string Giant => minigames.CurrentModel?.FinalBossKey ?? "";
    public string NextSky => skies.FindUnseen(events);
    public string Tomorrow => tomorrow.Words.About == NextSky ? "" : StepWording.Say(tomorrow.Words);
    public string NextSkyWhen => NextSkies.SayWhen(tomorrow, NextSky);

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);
}

public sealed class MinigameGalaxyConqueredPopupView : AutoView<IMinigameGalaxyConqueredPopupState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("tomorrow", () => State.Tomorrow, ""), .. NextSkies.Variables(this, () => State.NextSky)];

    protected override AutoViewEventBinding[] Events => [this.Event("tap_to_continue", () => State.Close()), this.Event("close", () => State.Close())];
}

static class NextSkies
{
    /// <summary>The next one beyond all that have ever been open: the rocket doesn't reach it yet.</summary>
    public static string FindUnseen(this MinigameEventsModel skies, TimedEventsModel events) =>
        skies.AllValues.Reverse().TakeWhile(sky => events.TryGet(sky.TimedEventKey, out var timedEvent) && !timedEvent.HasRun).LastOrDefault()?.Key ?? "";

    /// <summary>Nobody foresees one that is too far.</summary>
    public static string SayWhen(Tomorrow tomorrow, string sky) => tomorrow.DaysTo(sky) is { } days ? StepWording.Begin(StepWording.DayOf(days)) : LocalizationService.Localize("STARS_NEXT");

    public static IEnumerable<AutoViewVariableBinding> Variables<TState>(AutoView<TState> view, Func<string> sky) where TState : class, IViewState =>
    [
        view.Variable("next_sky", sky, ""),
        view.Variable("about_next_sky", () => sky() is { Length: > 0 } key ? $"ABOUT_{key}" : "", ""),
    ];
}

/// <summary>However such a page closes, the creature goes home, unless it flies on.</summary>
public sealed class MinigameGalaxyPopupsRunner : IFlowRunner<OpenMinigameNewPlanetUnlockedPopupFlow, bool>, IFlowRunner<OpenMinigameGalaxyConqueredPopupFlow>
{
    public async Task<bool> Execute(FlowContext context, OpenMinigameNewPlanetUnlockedPopupFlow flow)
    {
        var fliesOn = false;
        await RunPages.WhileItStands(context, "New planet", async () =>
        {
            fliesOn = await NavigatorRoutes.PushMinigameNewPlanetUnlockedPopup(context.RootNavigator, flow.MinigameEvent);
            if (!fliesOn) await context.InitiateFlow(new FlyHomeFlow(EmptyCargo: false));
        });
        return fliesOn;
    }

    public Task Execute(FlowContext context, OpenMinigameGalaxyConqueredPopupFlow flow) => RunPages.WhileItStands(context, "Sky conquered", async () =>
    {
        await NavigatorRoutes.PushMinigameGalaxyConqueredPopup(context.RootNavigator);
        await context.InitiateFlow(new FlyHomeFlow(EmptyCargo: false));
    });
}
