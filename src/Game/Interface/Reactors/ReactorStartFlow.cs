/*
 * Plays the tries of the reactors that wait for their start, one reactor after the other. For each
 * it holds back the creature that comes, turns a wheel for every chance up to the first lost one,
 * and then tells the outcome on the open page, at the portal or in a popup. Whichever way it
 * takes, the command for the second phase runs once, and only then are the queued drops opened.
 * The result is there before the first wheel turns; the wheels only show it.
 */
namespace Grellix.Game;

/// <summary>Shows how the reactors that were started come out, and gives what they bring. All of it was rolled and saved with the payment.</summary>
public readonly record struct ReactorStartFlow : IFlow;

public sealed class ReactorStartFlowRunner(
    ReactorsModel reactors, ReactorProbabilitiesModel chances, UnitsModel units, PortalSystem portals, UnitFocusSystem unitFocus, UnitZoneFocusSystem zoneFocus,
    MessageModel message, ISoundEffectService sounds, IAnalytics analytics, GameData gameData, CurrenciesModel currencies, World world) : IFlowRunner<ReactorStartFlow>
{
    /// <summary>
    /// Ten cells of ten points each make up a hundred, so the same number counts the cells and
    /// turns a chance or a roll into one.
    /// </summary>
    const int CELLS = 10, ADD_CYCLES = 2;
    const float DESIRED_TIME = 2.5f, FirstStepShare = 0.35f, WritingSeconds = 0.75f;

    /// <summary>Of a wheel that can't stop on red, until its page closes, and at a portal that he knows.</summary>
    const float SureSeconds = 0.6f, SecondsAfterSure = 0.3f, GlanceSeconds = 1;

    /// <summary>Who hasn't come out by then does so when the creature is there.</summary>
    const float LongestWait = 3;

    /// <summary>So many of those who come out now.</summary>
    int caughtBefore;

    public Task Execute(FlowContext context, ReactorStartFlow flow)
    {
        foreach (var reactor in reactors.AllValues)
            if (reactor.NeedStart) return StartAll(context);
        return Task.CompletedTask;
    }

    async Task StartAll(FlowContext context)
    {
        foreach (var reactor in reactors.AllValues)
        {
            // Asked when its turn comes, so one further on that was started meanwhile is played
            // too.
            if (!reactor.NeedStart) continue;
            var (lucky, unlucky) = (units.Get(reactor.SpawnUnitOnSuccess), units.Get(reactor.SpawnUnitOnFail));
            lucky.CanGoToIdle = unlucky.CanGoToIdle = false; // whoever comes waits until all look at him
            var comer = reactor.Data.Result.Value ? lucky.Key : unlucky.Key;
            // Counted before anything is shown, so that a catch during the show is noticed by
            // SayComer.
            caughtBefore = units.Get(comer).CaughtCount;
            zoneFocus.FocusUnitZones(comer); // in a zone that nobody sees he wouldn't appear
            try
            {
                await Start(context, reactor, comer);
                TakeAmounts(context, reactor);
            }
            finally
            {
                // Also after a failure, or both creatures would be held back for good.
                lucky.CanGoToIdle = unlucky.CanGoToIdle = true;
                zoneFocus.UnfocusUnitZones(comer);
            }
        }
    }

    /// <summary>They fly to their counters: he may be on his way already.</summary>
    void TakeAmounts(FlowContext context, ReactorModel reactor)
    {
        // A copy, because opening a drop may change the collection that is being searched.
        foreach (var queued in gameData.Drops.Dict.Where(queued => queued.SourceKey == reactor.Key && queued.ScreenType == ScreenType.NoScreen).ToList())
        {
            var drop = queued.Drop;
            context.Execute(new OpenDropCommand(queued.Guid));
            FlightHome.Start(world, currencies, [drop]);
        }
    }

    async Task Start(FlowContext context, ReactorModel reactor, string comer)
    {
        if (reactor.NeedAnimateReactor)
        {
            // Cleared before the first wait, so the wheels turn once. A later pass with this unset
            // goes straight to the popup at the end.
            reactor.NeedAnimateReactor = false;
            await TurnWheels(reactor);
            await Wait.Seconds(reactor.ProbabilityKeys.TrueForAll(key => chances.Get(key).IsSure) ? SecondsAfterSure : 1);
            // The page stays open for a lost try, or for any try once the portal was activated.
            // Only a win that would first wake it closes the page and goes on to the camera.
            if ((reactor.WasActivated || !reactor.Data.Result.Value) && NavigatorRoutes.IsConstructionMenuOpen(context.RootNavigator, reactor.ConstructionKey))
            {
                TellOnPage(context, reactor, comer);
                return;
            }

            NavigatorRoutes.CloseConstructionMenu(context.RootNavigator, reactor.ConstructionKey);
            await Wait.Seconds(0.5f);
            await using var view = new Showing(context);
            if (!view.IsSeen)
            {
                Finish(context, reactor);
                return;
            }

            // With another route open, or without a living portal, it leaves this block, which
            // disposes the view, and ends with the popup.
            if (context.RootNavigator.Count == 1 && portals.FindEntityByKey(PortalSystem.Portal) is { IsAlive: true } portal)
            {
                var camera = portal.Get<ConstructionVirtualCameraComponent>().virtualCamera;
                if (reactor.WasActivated)
                {
                    await GlanceAtPortal(context, view, reactor, camera);
                    await WaitFor(comer);
                    SayComer(context, comer, reactor.Data.Result.Value);
                    return;
                }

                await ShowPortal(context, view, reactor, camera);
                await ShowComer(context, view, comer, reactor.Data.Result.Value);
                return;
            }
        }

        var result = reactor.Data.Result.Value;
        Finish(context, reactor);
        await WaitFor(comer);
        // The first await opens the popup, the second lasts until it is closed, so the next
        // reactor doesn't begin before.
        await (await NavigatorRoutes.PushReactorMessage(context.RootNavigator, reactor.Key, result)).Closed;
    }

    /// <summary>There the next try begins, so only the portal's awakening takes him away from it.</summary>
    void TellOnPage(FlowContext context, ReactorModel reactor, string comer)
    {
        var result = reactor.Data.Result.Value;
        sounds.PlayOneShot(result ? SoundKeys.Won : SoundKeys.Lost);
        Write(ReactorStateMessageState.Prefix + (result ? "won" : "lost"), WritingSeconds);
        Finish(context, reactor);
        SayComer(context, comer, result);
    }

    /// <summary>Without a look at the portal, which changes all the same.</summary>
    void Finish(FlowContext context, ReactorModel reactor)
    {
        context.Execute(new StartSecondPhaseReactorCommand(reactor.Key));
        // Asked after the command, so whatever that has changed counts.
        if (reactor.WasActivated) portals.SetPortalState(PortalSystem.Portal, state: true, showParticles: true);
    }

    /// <summary>It is awake, so nothing there needs his answer, and he may run on.</summary>
    async Task GlanceAtPortal(FlowContext context, Showing view, ReactorModel reactor, VirtualCamera camera)
    {
        var result = reactor.Data.Result.Value;
        await view.FlyTo(camera);
        sounds.PlayOneShot(result ? SoundKeys.Won : SoundKeys.Lost);
        view.SayMeanwhile(result ? UiConstants.FocusMessages.PortalSuccess : UiConstants.FocusMessages.PortalFail).Forget();
        Finish(context, reactor);
        await Showing.Rest(GlanceSeconds);
        // Given back here already, so the wait for the creature doesn't hold the camera. Start
        // disposes the view once more when its block ends, so it has to bear a second call.
        await view.DisposeAsync();
    }

    async Task ShowPortal(FlowContext context, Showing view, ReactorModel reactor, VirtualCamera camera)
    {
        var result = reactor.Data.Result.Value;
        view.BlockInput();
        await view.FlyTo(camera);
        portals.SetPortalState(PortalSystem.Portal, result, showParticles: true);
        sounds.PlayOneShot(result ? SoundKeys.Won : SoundKeys.Lost);
        // Not awaited yet: the command runs one second after the words begin. The method goes on
        // when they are over, but not before 2.5 seconds.
        var said = view.Say(result ? UiConstants.FocusMessages.PortalAwake : UiConstants.FocusMessages.PortalFail);
        await Wait.Seconds(1);
        context.Execute(new StartSecondPhaseReactorCommand(reactor.Key));
        await Wait.Seconds(1.5f);
        await said;
        // The portal was set to the lost state with particles above; this takes the particles
        // away.
        if (!result) portals.SetPortalState(PortalSystem.Portal, state: false, showParticles: false);
    }

    /// <summary>Who has hopped out at the reactor, and what for one catches him. Who is in a hurry, or has caught him before, reads it on his way.</summary>
    async Task ShowComer(FlowContext context, Showing view, string comer, bool isLucky)
    {
        await WaitFor(comer);
        // The order matters: the camera flies only if nobody has cut the show short, the creature
        // was never caught and it is alive after the wait.
        var isShown = !view.IsCutShort && !units.Get(comer).WasCaught && unitFocus.GetFocusUnit(comer) is { IsAlive: true } unit && await view.FlyTo(unit);
        if (isShown) await view.Say(WordsOf(isLucky));
        // Words that were cut short are said again as a notification.
        if (!isShown || view.IsCutShort) SayComer(context, comer, isLucky);
    }

    /// <summary>Whoever has caught him meanwhile needn't hear of him.</summary>
    void SayComer(FlowContext context, string comer, bool isLucky)
    {
        // A copy, because the field is overwritten for the next reactor while this notification
        // may still ask. With 3 catches before, it is over at the fourth.
        var before = caughtBefore;
        context.PublishEvent(new UINotificationMessageEventData($"FOCUS_{WordsOf(isLucky)}") { isOver = () => units.Get(comer).CaughtCount > before });
    }

    static string WordsOf(bool isLucky) => isLucky ? UiConstants.FocusMessages.ReactorLucky : UiConstants.FocusMessages.ReactorUnlucky;

    /// <summary>A wheel for each chance, until one is lost.</summary>
    async Task TurnWheels(ReactorModel reactor)
    {
        for (var phase = 1; phase <= reactor.ProbabilityKeys.Count; phase++)
        {
            var chance = chances.Get(reactor.ProbabilityKeys[phase - 1]);
            Write($"{ReactorStateMessageState.Prefix}{phase}", chance.IsSure ? SureSeconds / 2 : WritingSeconds);
            await TurnWheel(chance);
            // The roll has to stay below the chance: with 70, a roll of 69 wins and 70 loses.
            var isGood = chance.Probability > chance.Data.RolledValue.Value;
            chance.ReactorState = isGood ? ReactorState.Good : ReactorState.Bad;
            analytics.Send(isGood ? new ReactorPhaseSuccessAnalyticsEvent(phase) : new ReactorPhaseFailedAnalyticsEvent(phase));
            // The wheels after a lost one don't turn.
            if (!isGood) return;
        }
    }

    async Task TurnWheel(ReactorProbabilityModel chance)
    {
        var good = (chance.Probability / CELLS).ToFloatUnsafe();
        var seconds = chance.IsSure ? SureSeconds : DESIRED_TIME;
        // Whole rounds first, then the cell of the roll. A roll of 43 gives 4 + 20 = 24, and 24 %
        // 10 stops on cell 4; a sure wheel makes one round and ends at 14.
        var last = (int)(chance.Data.RolledValue.Value / CELLS) + (chance.IsSure ? 1 : ADD_CYCLES) * CELLS;
        var waits = SlowingWheel.CalculateTimeValues(seconds, last);
        // The light rests on the first cell for a fixed share: 2.5 * 0.35 = 0.875 seconds, or 0.21
        // on a sure wheel.
        waits[0] = seconds * FirstStepShare;
        // Includes the last step, so there must be last + 1 waits.
        for (var step = 0; step <= last; step++)
        {
            chance.States.Clear();
            for (var cell = 0; cell < CELLS; cell++)
            {
                var isActive = cell == step % CELLS;
                // With a chance of 70 the cells 0 to 6 are good and 7 to 9 bad. The one under the
                // light gets the active form of its colour.
                chance.States.Add(cell < (int)good ? isActive ? ProbabilityState.ActiveGood : ProbabilityState.Good : isActive ? ProbabilityState.ActiveBad : ProbabilityState.Bad);
            }

            sounds.PlayOneShot(SoundKeys.WheelStep);
            await Wait.Seconds(waits[step]);
        }
    }

    void Write(string key, float seconds)
    {
        // Hidden before the key changes, or the new text would show at once as far as the old one
        // was written.
        message.MaxCharacterVisible = 0;
        message.MessageKey = key;
        // Not awaited, so the wheel turns while the line is written. The length is that of the
        // localized text, under the same FOCUS_ key that the view uses.
        Tween.Number(0, LocalizationService.Localize($"FOCUS_{key}").Length, seconds, length => message.MaxCharacterVisible = (int)length);
    }

    async Task WaitFor(string unitKey)
    {
        // Ends without saying whether he came, so whoever needs him alive has to look again. He is
        // fetched anew in each frame.
        for (var end = Clock.Time + LongestWait; !unitFocus.GetFocusUnit(unitKey).IsAlive && Clock.Time < end;) await Wait.NextFrame();
    }
}

static partial class SoundKeys
{
    public const string WheelStep = "WheelStep";
    public const string Won = "Won";
    public const string Lost = "Lost";
}

public static partial class UiConstants
{
    public static partial class FocusMessages
    {
        /// <summary>
        /// For the portal's first awakening; the success below is for one that was awake before.
        /// </summary>
        public const string PortalAwake = "portal_awake";
        public const string PortalSuccess = "portal_success";
        public const string PortalFail = "portal_fail";
        /// <summary>
        /// These two go bare to the view, while SayComer puts FOCUS_ in front.
        /// </summary>
        public const string ReactorLucky = "reactor_lucky";
        public const string ReactorUnlucky = "reactor_unlucky";
    }
}
