/*
 * Ties the player's picture settings to the renderer, the frame rate and a counter on the screen.
 * Install waits for the lifetime and the properties, then sets up three reactions on that
 * lifetime, each of which reads properties and hands the value to its effect. While the counter is
 * switched on it has a nested lifetime of its own, under which FrameRateCounter.Show puts up its
 * layer and counts frames.
 */
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>What the player has set for the picture, as long as the game runs.</summary>
public sealed class SettingsModule : ScriptableModule
{
    const int SavingRate = 30;

    public override void Setup(ModuleSetup module)
    {
    }

    public override async Task Install(Resolver resolver)
    {
        var lifetime = await resolver.Get<Lifetime>();
        var properties = await resolver.Get<GamePropertiesModel>();
        Reaction.On(lifetime, () => properties.Get(SettingsGameProperties.HighQuality), static isHigh => RenderWorld.Current.HasFineLight = isHigh);
        // The effect uses IsSaving alone. IsUneven is in the pair so that switching the jitter
        // changes the value as well, and the rate is set anew.
        Reaction.On(
            lifetime,
            () => (IsSaving: properties.Get(SettingsGameProperties.BatterySave), IsUneven: properties.Get(FrameRateJitterGameProperties.FpsJitterEnabled)),
            static frames => Frame.Rate = frames.IsSaving ? SavingRate : Frame.UsualRate); // the jitter goes on from here, and leaves the rate anywhere when it ends

        LifetimeController? counter = null;
        Reaction.On(lifetime, () => properties.Get(SettingsGameProperties.FrameRateCounter), isShown =>
        {
            // The old counter ends before a new one is made, so two never lie on each other.
            counter?.End();
            counter = isShown ? lifetime.CreateNested() : null;
            if (counter is not null) FrameRateCounter.Show(counter.Lifetime);
        });
    }
}

/// <summary>How many frames are turned in a second, above all pages.</summary>
static class FrameRateCounter
{
    const double Interval = 0.5;

    public static void Show(Lifetime lifetime)
    {
        var layer = new ElementLayer(ProgramPanels.LayerOrder - 3, lifetime);
        var template = ViewTemplate.Find("ui/Frame Rate Counter")!.Make();
        template.IsInert = true;
        layer.Root.Add(template);

        var text = (Text)template.Find("Rate")!;
        var (frames, since) = (0, Clock.RealTime);
        Frame.On(FrameStep.Interface, lifetime, () =>
        {
            frames++;
            var seconds = Clock.RealTime - since;
            // Counts for at least half a second before it writes: 31 frames in 0.52 seconds are
            // 59.6, shown as 60.
            if (seconds < Interval) return;
            Span<char> digits = stackalloc char[8];
            ((int)Math.Round(frames / seconds)).TryFormat(digits, out var length);
            text.Show(digits[..length]);
            (frames, since) = (0, Clock.RealTime);
        });
    }
}
