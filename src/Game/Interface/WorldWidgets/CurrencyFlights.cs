using System.Numerics;

namespace Grellix.Game;

/// <summary>An amount on its way from one place on the screen to another.</summary>
/// <param name="Data">What flies.</param>
/// <param name="StartPosRegistry">Knows where it starts, by its currency.</param>
/// <param name="EndPosRegistry">Knows where it lands.</param>
public abstract record CurrencyFlightWidget(DelayedCurrencyUiDynamicData Data, IViewPositionRegistry StartPosRegistry, IViewPositionRegistry EndPosRegistry) : Widget;

/// <summary>Something sold, from the load to its counter.</summary>
public sealed record DelayedCurrencyWidget(DelayedCurrencyUiDynamicData Data, IViewPositionRegistry StartPosRegistry, IViewPositionRegistry EndPosRegistry)
    : CurrencyFlightWidget(Data, StartPosRegistry, EndPosRegistry);

/// <summary>One of the icons into which a collected reward bursts.</summary>
public sealed record AnimatedCurrencyWidget(
    int Index, DelayedCurrencyUiDynamicData Data, IViewPositionRegistry StartPosRegistry, IViewPositionRegistry EndPosRegistry, bool UseFastAnimation)
    : CurrencyFlightWidget(Data, StartPosRegistry, EndPosRegistry);

public abstract class CurrencyFlightState<TWidget>(World world) : ViewState<TWidget>, IDelayedCurrencyState where TWidget : CurrencyFlightWidget
{
    const int Attempts = 5;

    public Vector3 StartPosition { get; private set; }

    public Vector3 EndPosition { get; private set; }

    public string CurrencyKey => Widget.Data.Currency.Key;

    public bool IsPositionsReady { get; private set; }

    public void NotifyDispose() => Widget.Data.Land(world);

    protected override void InitState() => FindPositions().Forget();

    // An icon that disappears on its way has arrived, or the counter would stay short.
    protected override void Dispose() => Widget.Data.Land(world);

    async Task FindPositions()
    {
        StartPosition = await Find(Widget.StartPosRegistry);
        EndPosition = await Find(Widget.EndPosRegistry);
        IsPositionsReady = true;
    }

    /// <summary>The views that know the place may be drawn some frames later. Without one it is the middle of the screen.</summary>
    async Task<Vector3> Find(IViewPositionRegistry registry)
    {
        for (var attempt = 0; attempt < Attempts && !Lifetime.IsEnded; attempt++)
        {
            await Wait.NextFrame();
            if (registry.TryGet(CurrencyKey, out var position)) return position;
        }

        return default;
    }
}

public sealed class DelayedCurrencyState(World world) : CurrencyFlightState<DelayedCurrencyWidget>(world)
{
    public override string View => UiConstants.Views.World.DelayedCurrencyView;
}

public sealed class AnimatedCurrencyWidgetState(World world) : CurrencyFlightState<AnimatedCurrencyWidget>(world), IAnimatedCurrencyState
{
    public override string View => Widget.UseFastAnimation ? UiConstants.Views.World.FastAnimatedCurrencyView : UiConstants.Views.World.AnimatedCurrencyView;

    public int Index => Widget.Index;
}

static class CurrencyFlightExtensions
{
    /// <summary>Lets the counter rise, and tells the game. Only the first time.</summary>
    public static void Land(this DelayedCurrencyUiDynamicData data, World world)
    {
        if (data.Lifetime.IsEnded || data.IsPlayed) return;
        data.IsPlayed = true;
        world.PublishNextFrame(new DelayedCurrencyReceivedEventData(data.Currency.Key, data.Currency.Category, data.Currency.Amount));
    }
}
