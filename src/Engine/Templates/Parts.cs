using System.Numerics;
using System.Reflection;

namespace Grellix.Engine.Templates;

/// <summary>Sets a field of the view: a number, a length of time.</summary>
public sealed class Field : ViewPart
{
    public string name = "";
    public string value = "";

    public void Put(object view, FieldInfo field)
    {
        try
        {
            field.SetValue(view, Values.For(field.FieldType)?.ReadAny(value));
        }
        catch (FormatException exception)
        {
            Log.Error($"{view.GetType().Name}.{name}: {exception.Message}");
        }
    }

    protected internal override void Bind(Element around, ViewBinder binder)
    {
    }
}

/// <summary>The element around is only touched where its picture is.</summary>
public sealed class ImageAlphaHitThreshold : ViewPart
{
    const int Fineness = 64;

    public Picture? target;

    /// <summary>How opaque the picture must be there.</summary>
    public float threshold = 0.5f;

    internal bool Covers(Vector2 point)
    {
        if (target is null || Pictures.Find(target.Key) is not { } picture || target.Bounds.Width <= 0) return true;
        var place = target.FromCanvas(point) / new Vector2(target.Bounds.Width, target.Bounds.Height) * Fineness;
        if (place.X < 0 || place.Y < 0 || place.X >= Fineness || place.Y >= Fineness) return false;
        using var pixels = picture.InPixels(Fineness, Fineness).PeekPixels();
        return pixels.GetPixelColor((int)place.X, (int)place.Y).Alpha >= threshold * 255;
    }

    protected internal override void Bind(Element around, ViewBinder binder) => around.HitShape = this;
}

/// <summary>The button around shows and hides something else. Both are hidden at first, whatever the state is.</summary>
public sealed class EngineButtonToggle : ViewPart
{
    public enum DefaultState
    {
        Off,
        On,
    }

    public Element? toggleable;
    public DefaultState defaultState;

    bool isOn;

    public void Toggle()
    {
        isOn = !isOn;
        toggleable?.IsShown = isOn;
    }

    protected internal override void Bind(Element around, ViewBinder binder)
    {
        isOn = defaultState == DefaultState.On;
        if (around is Button button)
        {
            button.Clicked += Toggle;
            binder.Lifetime.Register(() => button.Clicked -= Toggle);
        }

        toggleable?.IsShown = false;
        around.IsShown = false;
    }
}

/// <summary>One clip of a sequence.</summary>
public sealed class SkeletalAnimationInfo
{
    public string animation = "";

    /// <summary>Seconds between the end of the clip before and this one.</summary>
    public float delay;

    /// <summary>It runs on, and none follows.</summary>
    public bool isLoop;

    /// <summary>The view's event that is raised when it has ended.</summary>
    public string finished = "";
}

/// <summary>Plays clips of the element around, one after the other.</summary>
public sealed class SkeletalAnimationController : ViewPart
{
    public List<SkeletalAnimationInfo> animations = [];

    protected internal override void Bind(Element around, ViewBinder binder) => Play(around, binder).Forget();

    async Task Play(Element around, ViewBinder binder)
    {
        foreach (var info in animations)
        {
            if (info.delay > 0) await Wait.UnscaledSeconds(info.delay);
            do
            {
                if (binder.Lifetime.IsEnded) return;
                around.PlayClip(info.animation);
                await Wait.UnscaledSeconds(around.Animator.LengthOf(info.animation));
            }
            while (info.isLoop);

            if (!binder.Lifetime.IsEnded) binder.FindEvent(around, info.finished)?.Raise();
        }
    }
}

/// <summary>Plays a clip of the element around as a film, and tells the view of it.</summary>
public sealed class VideoPlayerEventsBinder : ViewPart
{
    public string videoPlayer = "";
    public string onStarted = "";
    public string onLoopEndReached = "";
    public string onErrorReceived = "";

    protected internal override void Bind(Element around, ViewBinder binder) => Play(around, binder).Forget();

    async Task Play(Element around, ViewBinder binder)
    {
        await Wait.NextFrame(); // the view listens by then
        if (around.Animator.LengthOf(videoPlayer) is not (> 0 and var seconds))
        {
            if (binder.FindEvent(around, onErrorReceived) is ViewEvent<string> error) error.Raise($"There is no film '{videoPlayer}'");
            return;
        }

        around.PlayClip(videoPlayer);
        binder.FindEvent(around, onStarted)?.Raise();
        await Wait.UnscaledSeconds(seconds);
        if (!binder.Lifetime.IsEnded) binder.FindEvent(around, onLoopEndReached)?.Raise();
    }
}
