using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Shows the player something in the place: takes the view there, says what it is and comes back. Whatever happens, all
/// that it took is given back at its end: view, input, its own page.
/// </summary>
/// <remarks>One shows at a time, others wait for it. What is started within one joins it.</remarks>
public sealed class Showing : IAsyncDisposable
{
    internal const float WayBackSeconds = 1.5f;
    const float MenuSeconds = 0.5f;

    /// <summary>Of a film, which shows more than one thing.</summary>
    const float SizeOfStage = 1.6f;

    /// <summary>Who was about to tap a button when a flight begins still finds it.</summary>
    const float SecondsToNotice = 0.55f;

    /// <summary>Who was reaching for a button as a film hid it still finds it.</summary>
    const float SecondsToReach = 2;

    /// <summary>The same under the thumb, where one soon taps to end the film.</summary>
    const float SecondsOfThumb = 0.6f;

    /// <summary>What comes so soon after a tap is what he wants to see, though he runs.</summary>
    const double SecondsOfTap = 0.5;

    static readonly AsyncLocal<Showing?> around = new();
    [ThreadStatic] static Showing? current;

    /// <summary>What a film hid under the thumb: that may have come to steer, so it is meant only after a short tap.</summary>
    [ThreadStatic] static (Engine.Templates.Button Button, Vector2 Place, double Time)? reached;

    /// <summary>When the interface has made room for the last film.</summary>
    [ThreadStatic] static double lastFilm;

    /// <summary>The player has tapped a button that the last film hid. It may open no page, before which the film would end.</summary>
    [ThreadStatic] static bool isLeft;

    /// <summary>When the view is with the creature again.</summary>
    [ThreadStatic] static double viewBack;

    readonly FlowContext context;
    readonly Showing outermost;
    readonly GamePropertiesModel properties = World.Default.Get<GamePropertiesModel>();
    readonly MessageModel message = World.Default.Get<MessageModel>();
    readonly BlockInputSystem input = World.Default.Get<BlockInputSystem>();
    readonly StepAsideSystem aside = World.Default.Get<StepAsideSystem>();
    readonly JoystickInputSystem stick = World.Default.Get<JoystickInputSystem>();
    readonly bool wasSteered;
    LifetimeController? block;
    Entity? target;
    VirtualCamera? camera;
    SceneObject? revealed;
    PageRoute? page;
    string? waiting;
    int flights; // of the outermost one: those that are away, its own and those within it
    double filmStart; // of the outermost one, too
    long? tapsBefore; // its first flight
    double wordsGone; // of the outermost one: when the last words have faded
    bool isOver;

    public Showing(FlowContext context)
    {
        this.context = context;
        outermost = around.Value?.outermost is { isOver: false } outer ? outer : this;
        around.Value = this;
        wasSteered = outermost == this ? IsSteered && Clock.Time < World.Default.System<CalmSystem>()?.AnsweredAt + SecondsOfTap : outermost.wasSteered;
    }

    /// <summary>The view is somewhere else than with the creature, which nobody should steer now.</summary>
    public static bool IsViewAway => current is { flights: > 0 };

    /// <summary>It is there, or still on its way back.</summary>
    public static bool IsViewElsewhere => IsViewAway || viewBack - Clock.Time is > 0 and <= WayBackSeconds;

    /// <summary>It is away, and the interface has made room for the film.</summary>
    public static bool IsFilm => IsViewAway && Clock.UnscaledTime >= current!.filmStart && !isLeft;

    /// <summary>It is away, though the player is already at a button that the film hid.</summary>
    public static bool IsLeft => IsViewAway && isLeft;

    /// <summary>Called in every frame by what a film hides, before it shows itself again: a tap on one of its buttons counts, and ends the film.</summary>
    public static void HandTapTo(Engine.Templates.Element? hidden)
    {
        if (hidden is { underThumb: true } && reached is { } press) EndTap(press.Button, press.Place, press.Time);
        if (hidden is not { Opacity: 0 } || Clock.UnscaledTime > lastFilm + (hidden.underThumb ? SecondsOfThumb : SecondsToReach)) return;
        foreach (var pointer in Input.Pointers)
            if (pointer.Phase == PointerPhase.Pressed && hidden.FindButton(pointer.Position) is { disabled.Value: false } button)
            {
                isLeft = true;
                if (hidden.underThumb) reached = (button, pointer.Position, Clock.UnscaledTime);
                else button.Click();
            }
    }

    static void EndTap(Engine.Templates.Button button, Vector2 place, double time)
    {
        foreach (var pointer in Input.Pointers)
        {
            if (pointer.IsDown) continue;
            reached = null;
            if (pointer.Phase == PointerPhase.Released && Vector2.Distance(pointer.Position, place) < Engine.Templates.ElementLayer.ThumbThreshold && Clock.UnscaledTime < time + Engine.Templates.ElementLayer.SecondsOfTap) button.Click();
            return;
        }
    }

    /// <summary>The player has tapped or steered on the way there. He has seen enough.</summary>
    public bool IsCutShort { get; private set; }

    /// <summary>Developers can switch off all flights and words. For steps that make no sense without them.</summary>
    public bool IsSeen => !properties.Get(GameProperties.Booleans.IgnoreCameras);

    /// <summary>Closes all pages, so that the place can be seen.</summary>
    public async Task CloseMenus()
    {
        await TakeTurn();
        if (context.RootNavigator.Count < 2) return;
        context.RootNavigator.PopToFirst();
        await Wait.Seconds(MenuSeconds);
    }

    /// <summary>Until the end or <see cref="UnblockInput"/>, also if something within it unblocks the input.</summary>
    public void BlockInput()
    {
        if (block is not null) return;
        block = new LifetimeController();
        Frame.On(FrameStep.Scripts, block.Lifetime, KeepBlocked);
        KeepBlocked();
    }

    public void UnblockInput()
    {
        if (block is null) return;
        block.End();
        block = null;
        input.UnblockInput();
    }

    /// <summary>Takes the view there, from wherever it is.</summary>
    /// <param name="entity">What is shown.</param>
    /// <param name="stage">Where something will happen, if that isn't where it is now. The player's creature makes room there.</param>
    /// <param name="pose">Where the creature goes to be seen itself.</param>
    /// <param name="follows">Whether the view goes along with it. At a herd it rests.</param>
    /// <returns>False if there is nothing to be seen: the target is gone, or is nowhere.</returns>
    public async Task<bool> FlyTo(Entity entity, Vector3? stage = null, Vector3? pose = null, bool follows = true)
    {
        await TakeTurn();
        if (!entity.IsAlive || !entity.Has<PositionComponent>()) return false;
        await FlyBack(wait: false);
        if (!IsSeen || HasSeenEnough()) return true;
        target = entity;
        Reveal(entity);
        BeginFlight();
        if (pose is { } place) aside.GoTo(place, isAlone: stage is null);
        else if (stage is { } there) aside.MakeRoom(there); // from there it sees what comes
        else if (!entity.Has<PlayerHeroMarker>() && new FocusCameraTargetMarker { entity = entity } is var shown) aside.MakeRoom(entity.Get<PositionComponent>().position, shown.Scale.X, shown.Stage); // nobody makes room for himself
        await context.InitiateFlow(new CameraFocusFlow(entity, follows));
        return true;
    }

    /// <summary>The same with a view that the place offers.</summary>
    public async Task FlyTo(VirtualCamera view, Vector3? stage = null, Vector3? pose = null)
    {
        await TakeTurn();
        await FlyBack(wait: false);
        if (!IsSeen || HasSeenEnough()) return;
        camera = view;
        camera.Object.Active = true;
        BeginFlight();
        if (pose is { } place) aside.GoTo(place, isAlone: false);
        else if (stage is { } there) aside.MakeRoom(there, SizeOfStage);
        await WaitForCamera(WayBackSeconds);
    }

    /// <summary>Waits for the camera, or until the player steers or taps for something else, also just as it sets out: then he has seen enough, and nothing more is said of it.</summary>
    internal static async Task WaitForCamera(float seconds)
    {
        var (start, showing, earlierTaps) = (Clock.Time, around.Value, App.Current.Taps);
        await Wait.Until(() => Clock.Time >= start + seconds || IsEnough());

        bool IsEnough()
        {
            if (Clock.Time == start || !(IsLeft || Steering.Begins || App.Current.IsTapWaiting && App.Current.Taps != earlierTaps)) return false; // what he does while it begins comes before it
            showing?.IsCutShort = true;
            return true;
        }
    }

    /// <summary>Leaves the player time to look, in real time. Who steers, has tapped for something else or has ended the flight has looked.</summary>
    public static async Task Rest(float seconds)
    {
        if (around.Value is { IsCutShort: true }) return;
        var (end, earlierTaps) = (Clock.UnscaledTime + seconds, App.Current.Taps);
        await Wait.Until(() => Clock.UnscaledTime >= end || IsLeft || Steering.IsHeld || App.Current.IsTapWaiting && App.Current.Taps != earlierTaps);
    }

    /// <summary>Gives the view back before the end.</summary>
    public async Task FlyBack(bool wait = true)
    {
        var (seen, offered) = (target, camera);
        (target, camera) = (null, null);
        if ((seen is not null || offered is not null) && --outermost.flights == 0) viewBack = Clock.Time + WayBackSeconds;
        if (offered is { Object.IsAlive: true }) offered.Object.Active = false;
        if (revealed is { IsAlive: true }) revealed.Active = false;
        revealed = null;
        if (seen is not null) await context.InitiateFlow(new CameraUnfocusFlow(seen.Value, wait));
        else if (offered is not null && wait) await WaitForWayBack();
    }

    /// <summary>What he has tapped meanwhile opens at once, while the view still comes back.</summary>
    internal static async Task WaitForWayBack()
    {
        var end = Clock.Time + WayBackSeconds;
        await Wait.Until(() => Clock.Time >= end || App.Current.IsTapWaiting);
    }

    /// <summary>Says the text "FOCUS_" and the key, and ends when the player has tapped it away. Who has something to do meanwhile awaits it later.</summary>
    /// <param name="key">The text.</param>
    /// <param name="about">What is named in it.</param>
    /// <param name="always">Also if nothing is seen.</param>
    public Task Say(string key, string about = "", bool always = false, string reason = "") => Speak(key, NavigatorRoutes.PushCameraFocusScreenAndWait, always, about, reason);

    /// <summary>The same, and comes back by itself once one has had time to read and look.</summary>
    /// <param name="key">The text.</param>
    /// <param name="about">What is named in it.</param>
    /// <param name="reason">What it is good for, in words.</param>
    public Task SayForAWhile(string key, string about, string reason) => Speak(key, NavigatorRoutes.PushCameraFocusScreenForAWhile, about: about, reason: reason);

    /// <summary>Says what a construction waits for that can't be built yet.</summary>
    public Task SayNeeded(string constructionKey)
    {
        waiting = constructionKey;
        return Say(UiConstants.FocusMessages.QuestTarget);
    }

    /// <summary>The same for one of several gates that open together.</summary>
    public Task Say(string key, int current, int total, string reason = "") =>
        Speak(key, navigator => NavigatorRoutes.PushGateCameraFocusScreenAndWait(navigator, current, total), reason: reason);

    /// <summary>Says it without waiting for a tap, until something else is said, <see cref="BeSilent"/> or the end.</summary>
    public Task SayMeanwhile(string key, string about = "") => Speak(key, NavigatorRoutes.PushCameraFocusScreen, about: about);

    public void BeSilent()
    {
        if (page is { IsOpen: true }) outermost.wordsGone = Clock.UnscaledTime + NavigatorRoutes.FadeSeconds;
        page?.Close();
        page = null;
    }

    public async ValueTask DisposeAsync()
    {
        if (isOver) return;
        try
        {
            BeSilent();
            UnblockInput(); // the creature runs while the view comes back to it
            await FlyBack(wait: !App.Current.UserDataService.Root.IsTransactionActive); // a failed command stops the game, and its time
        }
        finally
        {
            isOver = true;
            UnblockInput();
            if (current == this) current = null;
        }
    }

    /// <summary>The right moment may have passed while menus closed or somebody far away woke. Who steers keeps his view, unless he did so as he asked for this one. Who has ended one flight, or has tapped for something else since, sees no second one.</summary>
    bool HasSeenEnough() => IsCutShort |= (!wasSteered && IsSteered) || HasTapped;

    /// <summary>For something else, since the first flight.</summary>
    bool HasTapped => tapsBefore is { } earlier && (isLeft || App.Current.IsTapWaiting && App.Current.Taps != earlier);

    /// <summary>From another world a building is hidden.</summary>
    void Reveal(Entity entity)
    {
        if (!entity.Has<ConstructionComponent>() || !entity.TryGet<SceneObjectComponent>(out var building) || building.sceneObject.Active) return;
        revealed = building.sceneObject;
        revealed.Active = true;
    }

    void BeginFlight()
    {
        var goesOn = outermost.filmStart > 0 && Clock.Time < viewBack; // from one thing straight to the next
        if (outermost.flights++ == 0 && !goesOn) (isLeft, lastFilm) = (false, outermost.filmStart = Clock.UnscaledTime + SecondsToNotice);
        tapsBefore ??= App.Current.Taps;
        World.Default.Get<ISoundEffectService>().PlayOneShot(SoundKeys.Flight);
    }

    bool IsSteered => Steering.IsKeyHeld || stick.IsSteering;

    async ValueTask TakeTurn()
    {
        while (current is not null && current != outermost) await Wait.NextFrame();
        current = outermost;
        if (block is not null) KeepBlocked();
    }

    void KeepBlocked()
    {
        if (current is null || current == outermost) input.BlockInput();
    }

    async Task Speak(string key, Func<NavigatorState, Task> push, bool always = false, string about = "", string reason = "")
    {
        await TakeTurn();
        IsCutShort |= HasTapped;
        if ((!IsSeen || IsCutShort) && !always) return;
        BeSilent();
        while (Clock.UnscaledTime < outermost.wordsGone) // else they would say the new text as they fade, beside it
        {
            await Wait.NextFrame();
            if (isOver) return;
        }

        if (key == UiConstants.FocusMessages.QuestPrey && target is { IsAlive: true } prey && prey.TryGet<UnitComponent>(out var unit))
        {
            about = unit.model.Key;
            World.Default.System<PreyMarkSystem>().Mark(prey);
        }

        (message.MessageKey, message.About, message.Reason) = (key, about, reason);
        message.LockedConstruction = waiting ?? (key == UiConstants.FocusMessages.QuestTarget && target is { IsAlive: true } seen
            && seen.TryGet<ConstructionComponent>(out var construction) && construction.model is { Lvl: 0, CanBuild: false } locked ? locked.Key : null);
        var said = push(context.RootNavigator);
        page = context.RootNavigator.Top;
        await said;
        if (page is { IsOpen: false }) outermost.wordsGone = Clock.UnscaledTime + NavigatorRoutes.FadeSeconds;
    }
}
