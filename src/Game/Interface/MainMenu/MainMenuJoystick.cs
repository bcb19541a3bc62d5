using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Steers the creature.</summary>
public sealed record MainMenuJoystickWidget : Widget;

public interface IMainMenuJoystickState : IViewState
{
    bool IsVisible { get; }

    /// <summary>The creature is on its way, perhaps by keys, or was in an earlier session.</summary>
    bool HasSteered { get; }

    /// <summary>The first minutes are over: he knows where to press.</summary>
    bool IsLearnt { get; }

    /// <summary>A building's card lies there.</summary>
    bool IsBesideCard { get; }

    /// <summary>The player sees something else than the creature, and steers nothing.</summary>
    bool IsFilm { get; }

    void OnJoystickMove(Vector2 offset);

    void OnJoystickDrop();

    /// <summary>It was touched, but not to steer.</summary>
    /// <param name="place">On the canvas.</param>
    void OnTap(Vector2 place);
}

public sealed class MainMenuJoystickState(JoystickInputSystem input, World world) : ViewState<MainMenuJoystickWidget>, IMainMenuJoystickState
{
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<VelocityComponent>().Build();

    /// <summary>By then he has steered for some minutes.</summary>
    const int QuestsToLearn = 4;

    readonly BuildingMarks marks = new(world, world.System<ConstructionUiDynamicDataSystem>(), world.System<PlayerNavAidSystem>(), world.Get<GuidanceModel>());

    [Inject] readonly GameData gameData = null!;
    [Inject] readonly QuestsModel quests = null!;

    /// <summary>It is drawn by the template around it.</summary>
    public override string? View => null;

    public bool IsVisible => !gameData.IsIntroCinematicActive.Value;

    public bool HasSteered => quests.AllValues.Exists(static quest => quest.IsFinished) || players.TryFirst(out var player) && player.Get<VelocityComponent>().velocity != default;

    public bool IsLearnt => quests.GetCompletedQuestsCount() >= QuestsToLearn;

    public bool IsBesideCard => Context.IsBesideSign();

    public bool IsFilm => Showing.IsFilm;

    public void OnJoystickMove(Vector2 offset) => input.OnJoystickMove(offset);

    public void OnJoystickDrop() => input.OnJoystickDrop();

    public void OnTap(Vector2 place)
    {
        var hud = Context.Find<IMainMenuContainerState>();
        if (!IsVisible || IsFilm || hud?.TapFaded?.Invoke(place) == true) return;
        if (hud is { IsMenuOpen: true })
        {
            hud.Leave(); // he means nothing that lies in the dark behind it
            return;
        }

        marks.Tap(place);
        world.System<UnitZoneHeroEnterSystem>().SayAgain();
    }
}

public sealed class MainMenuJoystickView : AutoView<IMainMenuJoystickState>
{
    public Joystick? joystick;

    bool isUnderstood;

    /// <summary>Where it is while it is pressed, from the middle of the screen. Words make way.</summary>
    [field: ThreadStatic] public static (Vector2 At, Vector2 Half)? Pressed { get; private set; }

    protected override void Activate()
    {
        base.Activate();
        if (joystick is null) return;
        joystick.OnMove = State.OnJoystickMove;
        joystick.OnDrop = State.OnJoystickDrop;
        joystick.OnTap = State.OnTap;
    }

    protected override void Deactivate()
    {
        base.Deactivate();
        Pressed = null;
        if (joystick is null) return;
        joystick.Release(); // or the creature would run on
        joystick.OnMove = null;
        joystick.OnDrop = null;
        joystick.OnTap = null;
    }

    protected override void Update()
    {
        if (HasState && joystick is not null) joystick.IsShown = State.IsVisible && !State.IsFilm;
        if (joystick is { IsPressed: true } && !IsSeen(joystick)) joystick.Release();
        Pressed = joystick is { IsPressed: true, stickBgTransform: { } ground } ? (ground.ToCanvas(ground.Size / 2) - ScreenLayers.Size / 2, ground.Size / 2) : null;
        if (!HasState || joystick is null || !(isUnderstood || State.HasSteered)) return;
        var isDrawn = !State.IsLearnt && !State.IsBesideCard;
        if (!isUnderstood || joystick.IsDrawn != isDrawn) (isUnderstood, joystick.IsDrawn) = (true, isDrawn); // it needs no more invitation
    }

    static bool IsSeen(Element element)
    {
        for (var one = element; one is not null; one = one.Parent)
            if (!one.IsShown || one.Opacity <= 0)
                return false;
        return true;
    }
}

/// <summary>Its base jumps to where it is pressed, and the stick follows the finger around it. It is dragged along by a finger that goes farther, so that turning back takes effect at once.</summary>
public sealed class Joystick : Element
{
    /// <summary>How far the stick goes.</summary>
    const float Radius = 120;

    /// <summary>No finger holds quite still.</summary>
    const float TapMove = 24;

    public Element? stickBgTransform;
    public Element? stickTransform;

    Vector2 initialBgPosition, start;
    bool isDragged, isTap;

    public override bool IsControl => true;

    public override bool TakesHeldPointer => true;

    public bool IsPressed { get; private set; }

    /// <summary>Also while nobody presses it.</summary>
    public bool IsDrawn
    {
        get;
        set
        {
            field = value;
            if (!IsPressed) SetTrigger(Rest);
        }
    }

    string Rest => IsDrawn ? "release" : "vanish";

    /// <summary>Hears where the stick stands: y upwards, at most 1 long.</summary>
    public Action<Vector2>? OnMove { get; set; }

    public Action? OnDrop { get; set; }

    /// <summary>Hears where on the canvas it was touched by who didn't steer.</summary>
    public Action<Vector2>? OnTap { get; set; }

    protected override void OnPointer(PointerPhase phase, Vector2 place)
    {
        if (stickBgTransform is not { } ground) return;
        var middle = new Vector2(ground.Bounds.MidX, ground.Bounds.MidY);
        switch (phase)
        {
            case PointerPhase.Pressed:
                if (!IsPressed) initialBgPosition = ground.at;
                IsPressed = true;
                isTap = Layer?.WasThere(ToCanvas(place), isPrice: true) != true;
                start = place;
                ground.at = place - middle;
                SetTrigger("press");
                ChangeLook();
                break;
            case PointerPhase.Moved when IsPressed:
                isTap &= Vector2.Distance(place, start) < TapMove;
                Drag(place - middle - ground.at);
                break;
            case PointerPhase.Released or PointerPhase.Cancelled:
                var hasTapped = IsPressed && isTap && phase == PointerPhase.Released && Vector2.Distance(place, start) < TapMove; // a quick push may begin and end between two frames
                Release();
                if (hasTapped) OnTap?.Invoke(ToCanvas(start));
                break;
        }
    }

    /// <summary>Lets go, if it is pressed.</summary>
    public void Release()
    {
        if (!IsPressed) return;
        IsPressed = false;
        if (isDragged) OnDrop?.Invoke();
        isDragged = false;
        stickBgTransform?.at = initialBgPosition;
        stickTransform?.AnchoredPosition = Vector2.Zero;
        SetTrigger(Rest);
    }

    void Drag(Vector2 moved)
    {
        var length = moved.Length();
        var output = length > 0.00001f ? moved / length * Math.Min(length / Radius, 1) : Vector2.Zero;
        output.Y = -output.Y;
        stickTransform?.AnchoredPosition = output * Radius;
        isDragged = true;
        OnMove?.Invoke(output);
        if (length > Radius) stickBgTransform?.at += moved * (1 - Radius / length);
    }
}
