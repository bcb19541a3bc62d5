namespace Grellix.Framework;

/// <summary>Covers the screen while the game starts, with a bar that never stands still for long.</summary>
public abstract class PreloaderUI : ScreenLayer
{
    const int LayerOrder = 900;
    const float HideSeconds = 0.2f;

    /// <summary>How much of the bar fills in a second when something is done.</summary>
    const float Speed = 5;

    /// <summary>So far it creeps by itself, ever slower: full it is only when the game is there. So much of what is left it creeps in a second.</summary>
    const float AlmostFull = 0.95f, Creep = 0.12f;

    readonly LifetimeController lifetime = new();
    readonly float stoppagePoint = Chance.Number(0.6f, 0.8f);
    float targetProgress;

    /// <summary>How far the bar is filled, 0 to 1.</summary>
    protected float Progress { get; private set; }

    protected float Opacity { get; private set; } = 1;

    public override bool HasChanged => true;

    public void Show()
    {
        ScreenLayers.Add(this, LayerOrder, lifetime.Lifetime);
        Frame.On(FrameStep.Scripts, lifetime.Lifetime, Move);
    }

    public override bool Takes(System.Numerics.Vector2 point) => true;

    public void UpdateProgress(float progress) => targetProgress = progress;

    /// <summary>Fills the bar, fades and is gone.</summary>
    public async Task AnimateHide()
    {
        do
        {
            Progress = Math.Min(Progress + Clock.UnscaledDeltaTime * Speed, 1);
            await Wait.NextFrame();
        }
        while (Progress < 1);

        while ((Opacity -= Clock.UnscaledDeltaTime / HideSeconds) > 0) await Wait.NextFrame();
        lifetime.End();
    }

    /// <summary>Creeps by itself and follows real progress quickly. The last part is left for the end.</summary>
    void Move()
    {
        var seconds = Clock.UnscaledDeltaTime;
        Progress += Math.Max(AlmostFull - Progress, 0) * (1 - MathF.Exp(-Creep * seconds));
        if (targetProgress * stoppagePoint is var done && Progress < done) Progress = Math.Min(Progress + seconds * Speed, done);
    }
}
