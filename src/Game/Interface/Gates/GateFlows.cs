using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>Opens the gates whose conditions have come true, one after the other.</summary>
/// <param name="WithoutFilms">Those wait to which the view would have to fly, but not for long: then a line of news does.</param>
/// <param name="OnlyNew">What has opened before waits for a pause: no tap has just asked for its film.</param>
/// <param name="WithUnseen">He has a pause: then he also sees one that has opened while he hunted on.</param>
public readonly record struct GateOpeningFlow(bool WithoutFilms = false, bool OnlyNew = false, bool WithUnseen = false) : IFlow;

public sealed class GateOpeningFlowRunner(World world, GateSystem gates, ZoneLevelsModel zoneLevels, UnitZonesModel rings, HeroesModel heroes, LocationsModel locations, GamePropertiesModel properties, IAnalytics analytics) : IFlowRunner<GateOpeningFlow>
{
    /// <summary>Whoever hunts on for longer has no pause for a film.</summary>
    const double Patience = 30;

    /// <summary>After so long nobody knows what the film answers.</summary>
    const double Latest = 60;

    /// <summary>What a tap opens may be ready so long before it counts as tapped.</summary>
    const double SecondsOfTap = 0.5;

    /// <summary>Whoever has ended it sooner, with a tap that was on its way before, has seen no door sink.</summary>
    const double SecondsToSee = 1.5;

    /// <summary>So far behind the gate one sees where it leads, if nobody lives there within the other distance.</summary>
    const float WayToLand = 38, WayToHerd = 80;

    /// <summary>A new land begins so near, and one sees it so far behind its border.</summary>
    const float WayToBorder = 120, WayIntoLand = 24;

    /// <summary>Of the way to a herd that lies behind the gate, and not beside it.</summary>
    const float ShareAhead = 0.75f;

    double? waitingSince;

    public Task Execute(FlowContext context, GateOpeningFlow flow)
    {
        if (App.Current.Navigator is { Count: > 1 }) return Task.CompletedTask; // he reads something
        var (ready, waits) = ((List<Entity>?)null, false);
        foreach (var gate in gates.GetGateEntities())
        {
            if (!gates.IsReadyToOpen(gate)) continue;
            if (!IsFilmed(gate) || !flow.WithoutFilms && !IsLate && !(flow.OnlyNew && HasWaited) && !gates.IsAtClosedGate(Player)) (ready ??= []).Add(gate);
            else waits = true;
        }

        waitingSince = waits ? waitingSince ?? Clock.Time : null;
        if (ready is not null) return Open(context, ready);
        if (flow.WithUnseen && FindUnseen() is { IsAlive: true } unseen) return Open(context, [unseen]);
        if (Clock.Time > waitingSince + Patience && world.System<RightMomentSystem>() is { MayTell: true } moment) OpenWithNews(moment);
        return Task.CompletedTask;
    }

    Entity FindUnseen()
    {
        foreach (var gate in gates.GetGateEntities())
            if (gate.Get<GateComponent>() is { isOpened: true, isUnseen: true } && IsFilmed(gate)) return gate;
        return default;
    }

    bool IsLate => Clock.Time > waitingSince + Latest;

    /// <summary>It was ready before his last tap, which has asked for something else: no film comes between him and that.</summary>
    bool HasWaited => waitingSince < world.System<CalmSystem>().AnsweredAt - SecondsOfTap;

    void OpenWithNews(RightMomentSystem moment)
    {
        foreach (var gate in gates.GetGateEntities())
        {
            if (!gates.IsReadyToOpen(gate)) continue;
            Report(gate);
            OpenInPassing(gate).Forget();
            gate.Get<GateComponent>().isUnseen = GateSystem.WithCameraFocus(gate);
            Announce(gate);
            moment.Introduced();
            return; // the next one has a line of its own
        }
    }

    void Announce(Entity gate)
    {
        if (!AnnounceEarned(gate)) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.FAR_GATE_OPENED, LocalizationService.Localize(GateTitles.Of(gate))));
    }

    /// <summary>Nobody sees by himself that he has earned enough for it.</summary>
    bool AnnounceEarned(Entity gate)
    {
        if (FindEarned(gate) is not { } earned) return false;
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.GATE_EARNED, earned, LocalizationService.Localize(GateTitles.Of(gate))));
        return true;
    }

    /// <summary>The money that one has to earn for it. None: it wants something else.</summary>
    string? FindEarned(Entity gate) => gate.TryGet<GateZoneComponent>(out var zone) && zoneLevels.TryGet(zone.zoneKey, out var level) && level.Cost is { Count: > 0 } cost && cost.First() is var (currency, earned)
        ? Amounts.Say(BigString.ToString(earned), currency) : null;

    string ReasonOf(Entity gate) => FindEarned(gate) is { } earned
        ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize($"FOCUS_{UiConstants.FocusMessages.GateEarned}"), earned)
        : LocalizationService.Localize($"FOCUS_{UiConstants.FocusMessages.GateDone}");

    void Report(Entity gate) => analytics.Send("door_opened", new AnalyticsArg("door_name", gate.Get<GateComponent>().doorName));

    Vector3 Player => heroes.LocationPlayerOrNone?.Position ?? default;

    bool IsFilmed(Entity gate) => GateSystem.WithCameraFocus(gate) && !GateSystem.IsInSight(gate, Player);

    async Task Open(FlowContext context, List<Entity> ready)
    {
        await using var view = new Showing(context);
        if (ready.Exists(IsFilmed)) await view.CloseMenus();
        for (var i = 0; i < ready.Count; i++)
        {
            var gate = ready[i];
            if (!gate.IsAlive) continue;
            if (!gate.Get<GateComponent>().isOpened) Report(gate);
            if (IsFilmed(gate)) await Show(view, gate, i, ready.Count);
            else OpenInPassing(gate).Forget();
        }
    }

    async Task Show(Showing view, Entity gate, int number, int count)
    {
        view.BlockInput();
        var (place, hasOpened) = (gate.Get<GateComponent>().position, gate.Get<GateComponent>().isOpened);
        if (hasOpened) GateDoor.PutBack(gate.Get<GateComponent>().door); // so that he sees it sink
        await GateFilm.Show(world, view, place, FindLand(place, GateSystem.WayThrough(gate, Player)), Say, () => gates.BeginGateOpening(gate));
        if (gate.IsAlive) GateSystem.FinishGateOpening(gate);
        view.UnblockInput();

        async Task Say()
        {
            gate.Get<GateComponent>().isUnseen = view.IsCutShort && !hasOpened;
            var (isCut, start) = (view.IsCutShort, Clock.UnscaledTime);
            await (hasOpened ? view.Say("gate_opened", reason: ReasonOf(gate)) : view.Say("level_up", number, count, ReasonOf(gate)));
            if (gate.IsAlive && (isCut || view.IsSeen && Clock.UnscaledTime < start + SecondsToSee)) Announce(gate);
        }
    }

    /// <summary>The nearest herd behind the gate, or else the land that begins there.</summary>
    Vector3 FindLand(Vector3 gate, Vector3 through) => rings.LocationValues
        .Where(ring => ring is { IsActive: true, IsUnlocked: true, HasActiveUnits: true, ManualSpawn: false } && Vector3.Distance(ring.Pos, gate) is var way && way < WayToHerd && Vector3.Dot(ring.Pos - gate, through) > way * ShareAhead)
        .Select(static ring => ring.Pos).DefaultIfEmpty(gate + through * (FindBorder(gate, through) is { } border ? border + WayIntoLand : WayToLand)).MinBy(ring => Vector3.Distance(ring, gate));

    /// <summary>So far behind the gate. None: it leads on in the same land.</summary>
    float? FindBorder(Vector3 gate, Vector3 through)
    {
        var land = LandAt(0);
        for (var way = 0f; way < WayToBorder; way++)
            if (LandAt(way) != land) return way;
        return null;

        string LandAt(float way) => Lands.At(gate + through * way, locations.Current.Key);
    }

    async Task OpenInPassing(Entity gate)
    {
        if (GateSystem.IsInSight(gate, Player) && !AnnounceEarned(gate)) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.GATE_OPENED));
        if (properties.Get(GameProperties.Booleans.IgnoreCameras))
        {
            gates.BeginGateOpening(gate);
            GateSystem.FinishGateOpening(gate);
        }
        else await gates.Open(gate);
    }
}

/// <summary>First one sees the door sink, then the land to which it leads.</summary>
static class GateFilm
{
    const float SecondsBeforeDoor = 0.4f, SecondsAtDoor = 1.4f, SecondsToLand = 1.8f;

    public static async Task Show(World world, Showing view, Vector3 place, Vector3 land, Func<Task> say, Action open)
    {
        var gaze = world.CreateEntity();
        gaze.Set(new PositionComponent { position = place });
        try
        {
            await view.FlyTo(gaze);
            await Showing.Rest(SecondsBeforeDoor);
            open(); // the words belong to what one sees then, not to a closed door
            var said = say();
            await LookBehind(gaze, place, land, said);
            await said;
            await view.FlyBack(wait: false);
        }
        finally
        {
            gaze.Destroy();
        }
    }

    static async Task LookBehind(Entity gaze, Vector3 gate, Vector3 land, Task said)
    {
        for (var start = Clock.Time + SecondsAtDoor; !said.IsCompleted && Clock.Time < start + SecondsToLand; await Wait.NextFrame())
        {
            var share = Math.Clamp((float)(Clock.Time - start) / SecondsToLand, 0, 1);
            gaze.Set(new PositionComponent { position = Vector3.Lerp(gate, land, share * share * (3 - 2 * share)) });
        }
    }
}

/// <summary>Opens the gates that have been paid for. Who is in the same land sees it, all others read of it.</summary>
public readonly record struct GateTimerOpeningFlow : IFlow;

public sealed class GateTimerOpeningFlowRunner(World world, GateTimerSystem gates, UnitZonesModel rings, HeroesModel heroes, LocationsModel locations) : IFlowRunner<GateTimerOpeningFlow>
{
    public Task Execute(FlowContext context, GateTimerOpeningFlow flow)
    {
        if (App.Current.Navigator is { Count: > 1 }) return Task.CompletedTask; // he reads something
        foreach (var gate in gates.GetGateEntities())
        {
            if (!GateTimerSystem.IsReadyToOpen(gate)) continue;
            if (LandAt(gate.Get<GateTimerComponent>().position) == LandAt(heroes.LocationPlayer.Position)) return Open(context, gate);
            gates.FinishGateOpening(gate);
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.FAR_GATE_OPENED, LocalizationService.Localize(GateTitles.Of(gate.Get<GateTimerComponent>().key))));
        }

        return Task.CompletedTask;
    }

    string LandAt(Vector3 place) => Lands.At(place, locations.Current.Key);

    async Task Open(FlowContext context, Entity gate)
    {
        await using var view = new Showing(context);
        await view.CloseMenus();
        view.BlockInput();
        var (place, key) = (gate.Get<GateTimerComponent>().position, gate.Get<GateTimerComponent>().key);
        await GateFilm.Show(world, view, place, FindPrey(gate.Get<GateTimerComponent>().model.Def.prey, place), Say, () => gates.BeginGateOpening(gate));
        if (gate.IsAlive) gates.FinishGateOpening(gate);

        Task Say()
        {
            var prey = $"FOCUS_gate_opened_{key}"; // who lives behind it
            if (!LocalizationService.HasKey(prey, LocalizationService.LANG_EN)) return view.Say("gate_opened", 1, 1);
            if (view.IsCutShort) context.PublishEvent(new UINotificationMessageEventData(prey));
            return view.Say("gate_opened", 1, 1, LocalizationService.Localize(prey));
        }
    }

    /// <summary>Where those live for whom one goes through it. Without any it is the gate itself.</summary>
    Vector3 FindPrey(string? unit, Vector3 gate) =>
        rings.AllValues.Where(ring => ring.UnitKey == unit).Select(static ring => ring.Pos).DefaultIfEmpty(gate).MinBy(ring => Vector3.Distance(ring, gate));
}

/// <summary>Closes the gates whose time is over. Nobody has to see it.</summary>
public readonly record struct GateTimerClosingFlow : IFlow;

public sealed class GateTimerClosingFlowRunner(GateTimerSystem gates) : IFlowRunner<GateTimerClosingFlow>
{
    const float RisingSeconds = 1.5f;

    public Task Execute(FlowContext context, GateTimerClosingFlow flow)
    {
        foreach (var gate in gates.GetGateEntities())
            if (GateTimerSystem.IsReadyToClose(gate)) return Close(gate);
        return Task.CompletedTask;
    }

    async Task Close(Entity gate)
    {
        gates.BeginGateClosing(gate);
        await Wait.Seconds(RisingSeconds);
        if (gate.IsAlive) GateTimerSystem.FinishGateClosing(gate);
    }
}
