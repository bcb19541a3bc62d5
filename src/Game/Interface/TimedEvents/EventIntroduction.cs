namespace Grellix.Game;

/// <summary>Introduces an event at its first run: a page, a flight to what is to be caught, and the offers that belong to it.</summary>
/// <param name="EventKey">The player has tapped its button. None: whichever is new, in a good moment.</param>
public readonly record struct StartEventsFlow(string? EventKey = null) : IFlow;

/// <summary>Tells whoever is in another place of new planets. Their button is only at home.</summary>
public readonly record struct TellOfPlanetsFlow : IFlow;

/// <summary>Shows the nearest unit that pays the event's currency.</summary>
public readonly record struct EventFocusUnitFlow(TimedEventModel Event) : IFlow;

public sealed class StartEventFlowRunner(TimedEventsModel events, GamePropertiesModel properties, LocationsModel locations, GameData gameData, World world, MinigameEventsModel skies) : IFlowRunner<StartEventsFlow>
{
    /// <summary>Of the event that was introduced last. Its offers go before all others.</summary>
    string? condition;

    public Task Execute(FlowContext context, StartEventsFlow flow) =>
        flow.EventKey is { } tapped ? Explain(context, events.Get(tapped))
        : properties.Get(GameProperties.Booleans.CheatSkipPopups) ? Task.CompletedTask
        : condition is not null && world.System<RightMomentSystem>().MayOffer ? Offer(context, condition)
        : world.System<RightMomentSystem>().MayIntroduce && FindNew() is { } timedEvent ? Introduce(context, timedEvent)
        : Task.CompletedTask;

    bool IsOnIslands => locations.Current.IsMain && gameData.CurrentLocationZone.Value != CoreConstants.LocationZones.WORLD_3;

    /// <summary>Whoever has flown to a sky knows what it is.</summary>
    internal static bool IsNew(TimedEventModel timedEvent, MinigameEventsModel skies) =>
        timedEvent is { IsActive: true, IsIntroduced: false } && skies.GetByEventKey(timedEvent.Key) is not ({ WasVisited: true } or { PlanetsFinished: > 0 });

    /// <summary>It runs, and he has missed it when it ends. So it waits for nothing else that is new, wherever he is; the next sky comes soon.</summary>
    internal static bool IsFeast(TimedEventModel timedEvent) => timedEvent is { IsActive: true, Type: not TimedEventType.GalaxySkirmora };

    bool NeedsIntroduction(TimedEventModel timedEvent) => IsNew(timedEvent, skies) && (IsFeast(timedEvent) || IsOnIslands && world.System<RightMomentSystem>().MayTeach(timedEvent.Key));

    /// <summary>Feasts go first, and of them the one that ends soonest.</summary>
    TimedEventModel? FindNew()
    {
        TimedEventModel? first = null;
        for (var i = 0; i < events.Values.Count; i++)
            if (events.Values[i] is var one && NeedsIntroduction(one) && (first is null || (!IsFeast(one), one.SecondsBeforeEnd).CompareTo((!IsFeast(first), first.SecondsBeforeEnd)) < 0)) first = one;
        return first;
    }

    // One at a time: the next one waits until he is calm again.
    async Task Introduce(FlowContext context, TimedEventModel timedEvent)
    {
        await context.WaitForSeconds(this, timedEvent.InfoPopupShowDelay);
        if (NeedsIntroduction(timedEvent) && world.System<RightMomentSystem>().MayExplain) await Explain(context, timedEvent);
    }

    async Task Explain(FlowContext context, TimedEventModel timedEvent)
    {
        var isToShow = await NavigatorRoutes.PushEventInfoPopup(context.RootNavigator, timedEvent.Key);
        world.System<RightMomentSystem>().Offered(); // only what belongs to it follows at once
        world.System<RightMomentSystem>().Taught(timedEvent.Key);
        context.Execute(new EventFinishShowIntroCommand(timedEvent));
        condition = string.IsNullOrEmpty(timedEvent.Def.activeProperty) ? null : timedEvent.Def.activeProperty;
        if (isToShow) await Show(context, timedEvent);
    }

    async Task Offer(FlowContext context, string active)
    {
        condition = null;
        await context.InitiateFlow(new PopupContextualWithConditionFlow(active));
        await context.InitiateFlow(default(DropOpeningFlow)); // what a free offer has given
        await context.InitiateFlow(new PopupRVBingeWithConditionFlow(active));
    }

    internal static Task Show(FlowContext context, TimedEventModel timedEvent) => timedEvent switch
    {
        { Type: not TimedEventType.GalaxySkirmora, Progression: { } track } when !World.Default.Get<LocationsModel>().Current.IsMain =>
            context.InitiateFlow(new ShowStepFlow(World.Default.Get<GuidanceModel>().StepTo(World.Default.Get<TimedEventProgressionsModel>().Get(track).TargetCurrency))), // the way home
        { Type: TimedEventType.Multiprogress } => context.InitiateFlow(new MultiprogressEventFocusUnitFlow(timedEvent.Key)),
        { Type: TimedEventType.GalaxySkirmora, Construction: { } launchPad } => ShowPad(context, World.Default.Get<ConstructionsModel>().Get(launchPad), timedEvent),
        _ => context.InitiateFlow(new EventFocusUnitFlow(timedEvent)),
    };

    /// <summary>He sees what flies there, and then the planets: nobody has to walk to the pad. From another land he would see only a door.</summary>
    static async Task ShowPad(FlowContext context, ConstructionModel pad, TimedEventModel sky)
    {
        if (World.Default.Get<IWays>().To(pad.Pos, pad.Radius, pad.Location).Door is null)
        {
            await using var view = new Showing(context);
            if (!await view.FlyTo(World.Default.System<ConstructionFocusSystem>().GetFocusConstruction(pad.Key))) return;
            await view.Say(sky.MessageKey);
            if (view.IsCutShort) return;
        }

        await context.InitiateFlow(new OpenMinigamePlanetSelectionPopupFlow(sky));
    }
}

public sealed class TellOfPlanetsFlowRunner(TimedEventsModel events, MinigameEventsModel skies, LocationsModel locations, CurrenciesModel currencies, World world) : IFlowRunner<TellOfPlanetsFlow>
{
    /// <summary>Since the game was started.</summary>
    readonly HashSet<string> told = [];

    /// <summary>Whoever has had a Ticket. All others learn at home what planets are.</summary>
    bool KnowsPlanets => currencies.Get(CurrencyKeys.MinigameTicket).IsKnown;

    public Task Execute(FlowContext context, TellOfPlanetsFlow flow)
    {
        for (var i = 0; i < events.Values.Count && !locations.Current.IsMain && KnowsPlanets; i++)
        {
            var sky = events.Values[i];
            if (StartEventFlowRunner.IsFeast(sky) || !StartEventFlowRunner.IsNew(sky, skies) || !told.Add(sky.Key)) continue;
            world.System<RightMomentSystem>().Introduced();
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.PLANETS_AT_HOME, LocalizationService.Localize(sky.Key)));
            break;
        }

        return Task.CompletedTask;
    }
}

public sealed class EventFocusUnitFlowRunner(TimedEventProgressionsModel tracks, UnitsModel units, UnitFocusSystem found, PlayerNavAidSystem arrows, MultiprogressHomecomingSystem homecoming, World world) : QuestFocusRunner, IFlowRunner<EventFocusUnitFlow>
{
    /// <summary>A ring that is far away needs some frames to wake.</summary>
    const double SecondsToWake = 2;

    public async Task Execute(FlowContext context, EventFocusUnitFlow flow)
    {
        if (!tracks.TryGet(flow.Event.Progression, out var track)) return;
        homecoming.Seek(track.TargetCurrency);
        var prey = units.AllValues.Where(unit => unit.Def.cost.ContainsKey(track.TargetCurrency)).Select(static unit => unit.Key).ToList();
        foreach (var key in prey) Wake(key);
        var ring = default(Entity);
        try
        {
            var target = FindNearest(prey);
            for (var end = Clock.Time + SecondsToWake; !target.IsAlive && Clock.Time < end; target = FindNearest(prey)) await Wait.NextFrame();
            if (target.IsAlive)
            {
                arrows.LeadOnTo(new(target.Get<PositionComponent>().position, FarthestGround, Unit: target.Get<UnitComponent>().model.Key));
                ring = world.CreateEntity(); // one that flees would take the view out to the sea
                ring.Set(new PositionComponent { position = target.Get<UnitComponent>().spawnerEntity.Get<UnitSpawnerBaseComponent>().position });
                await Show(context, ring, flow.Event.MessageKey, leads: false);
            }
            else Log.Warning($"Did not find unit entity for event {flow.Event.Key}");
        }
        finally
        {
            if (ring.IsAlive) ring.Destroy();
            foreach (var key in prey) LetSleep(key);
        }
    }

    Entity FindNearest(List<string> prey) => prey.Select(key => found.GetClosestFocusUnit(key, heroes.LocationPlayer.Position)).FirstOrDefault(static unit => unit.IsAlive);
}
