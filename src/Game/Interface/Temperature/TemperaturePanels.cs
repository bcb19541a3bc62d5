/*
 * Turns the freeze model of the creature into what three widgets show: a notifier of cold, a
 * thermometer and frost on the screen. Their states share FreezeViewState, which looks the model
 * up anew at each read, so a missing model reads as zero. A state answers null for its View while
 * there is nothing to show. The views bind to the state interfaces, and the thermometer alone
 * takes an event, which ends in Explain.
 */
namespace Grellix.Game;

/// <summary>Reads how cold the player's creature is. Nothing of it is shown while it is warm.</summary>
public abstract class FreezeViewState<TWidget>(FreezeStatesModel states) : ViewState<TWidget> where TWidget : Widget
{
    /// <summary>
    /// Half rounds to the even neighbour: -0.5 reads 0 and -0.6 reads -1. IsCold compares this
    /// rounded value, so a slight frost counts only once the freeze level is above 0.
    /// </summary>
    public float Temperature => MathF.Round(State?.Temperature ?? 0) + 0; // never "-0"

    /// <summary>Above zero only stiff arms are worth a word.</summary>
    public bool IsCold => State is { IsCold: true } && (Temperature < 0 || State.CurrentFreezeLevel.level > 0);

    protected FreezeStateModel? State => states.TryGet(FreezeStateKeys.Grellix, out var state) ? state : null;

    /// <summary>
    /// A whole of zero, as when there is no model, answers 0 instead of dividing. The result isn't
    /// clamped here; TemperatureScale does that for itself.
    /// </summary>
    protected static float Ratio(BigDouble part, BigDouble whole) => whole == BigDouble.Zero ? 0 : (part / whole).ToFloatUnsafe();
}

/// <summary>What the cold does to the creature now, and how much a fire helps.</summary>
public sealed record MainMenuTemperatureNotifierWidget : Widget;

public interface IMainMenuTemperatureNotifierState : IViewState
{
    BigDouble ColdDamage { get; }

    BigDouble ColdDps { get; }

    BigDouble Coldness { get; }

    BigDouble CampfireEffect { get; }

    float Temperature { get; }
}

public sealed class MainMenuTemperatureNotifierState(FreezeStatesModel states) : FreezeViewState<MainMenuTemperatureNotifierWidget>(states), IMainMenuTemperatureNotifierState
{
    public override string? View => IsCold ? UiConstants.Views.MainMenu.TemperatureNotifier : null;

    public BigDouble ColdDamage => State?.ColdDamageAmount ?? BigDouble.Zero;

    public BigDouble ColdDps => State?.ColdDps ?? BigDouble.Zero;

    public BigDouble Coldness => Ratio(ColdDps, State?.TemperatureCapacity ?? BigDouble.Zero);

    public BigDouble CampfireEffect => State?.CampfireEffect ?? BigDouble.Zero;
}

public sealed class MainMenuTemperatureNotifierView : AutoView<IMainMenuTemperatureNotifierState>;

/// <summary>The thermometer, and how far the creature has frozen.</summary>
public sealed record TemperatureWidget : Widget;

public interface ITemperatureState : IViewState
{
    int FreezeLevel { get; }

    float Temperature { get; }

    /// <summary>How high the thermometer stands: 0 is the coldest there is.</summary>
    float TemperatureScale { get; }

    BigDouble MaxColdDamage { get; }

    BigDouble CurrentColdDamage { get; }

    float FreezeLevelScale { get; }

    int MaxFreezeLevel { get; }

    BigDouble GlobalFreezeRatio { get; }

    /// <summary>Says what the cold does, and shows the way to where it is warm.</summary>
    void Explain();
}

public sealed class TemperatureWidgetState(FreezeStatesModel states, Warmth warmth, World world) : FreezeViewState<TemperatureWidget>(states), ITemperatureState
{
    public override string? View => IsCold ? UiConstants.Views.Temperature.TemperatureView : null;

    public int FreezeLevel => Level?.level ?? 0;

    /// <summary>
    /// At -10 with a minimum of -40 the ratio is 0.25 and the scale 0.75. Above zero the ratio is
    /// negative, and the clamp makes that a full 1. A minimum of zero gives 1 too.
    /// </summary>
    public float TemperatureScale => 1 - Math.Clamp(Ratio(Temperature, State?.TotalMinTemperature ?? 0), 0, 1);

    /// <summary>
    /// The damage that fits into the current level alone: from 0.25 to 0.5 with a capacity of 200
    /// that is 50. State! holds because Level comes out of State.
    /// </summary>
    public BigDouble MaxColdDamage => Level is { } level ? (level.endRange - level.startRange) * State!.TemperatureCapacity : BigDouble.Zero;

    /// <summary>
    /// Counts from the start of the level: of 70 damage in that example 50 lie below it, so 20
    /// remain and FreezeLevelScale is 20 / 50 = 0.4.
    /// </summary>
    public BigDouble CurrentColdDamage => Level is { } level ? State!.ColdDamageAmount - level.startRange * State.TemperatureCapacity : BigDouble.Zero;

    public float FreezeLevelScale => Ratio(CurrentColdDamage, MaxColdDamage);

    public int MaxFreezeLevel => FreezeLevel + 1;

    public BigDouble GlobalFreezeRatio => State?.FreezeRatio ?? BigDouble.Zero;

    FreezeLevelDef? Level => State?.CurrentFreezeLevel;

    public void Explain()
    {
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.COLD_ABOUT));
        // The message goes out either way, but the way is shown only if a fire is found.
        if (warmth.FindNearest() is { } fire) world.System<PlayerNavAidSystem>().LeadToBuilding(fire);
    }
}

public sealed class TemperatureView : AutoView<ITemperatureState>
{
    SeenThrough seenThrough = null!;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("cold_damage", () => State.CurrentColdDamage, 1),
        this.Variable("freeze_scale", () => State.FreezeLevelScale),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("explain", () => State.Explain())];

    protected override void Awake()
    {
        base.Awake();
        seenThrough = new(Element);
    }

    protected override void Update() => seenThrough.Update(Element.ToCanvas(default), Element.ToCanvas(new(Element.Bounds.Width, Element.Bounds.Height)));
}

/// <summary>Frost that creeps in from the edges of the screen.</summary>
public sealed record FreezingEffectWidget : Widget;

public interface IFreezingEffectState : IViewState
{
    float FreezingScale { get; }
}

public sealed class FreezingEffectState(FreezeStatesModel states) : FreezeViewState<FreezingEffectWidget>(states), IFreezingEffectState
{
    /// <summary>
    /// Asks the model's Coldness and not IsCold, so the frost can come and go apart from the two
    /// panels above.
    /// </summary>
    public override string? View => FreezingScale > 0 ? UiConstants.Views.Temperature.FreezingEffectView : null;

    public float FreezingScale => State?.Coldness.ToFloatUnsafe() ?? 0;
}

public sealed class FreezingEffectView : AutoView<IFreezingEffectState>;
