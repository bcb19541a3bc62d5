using System.Numerics;

namespace Grellix.Game;

/// <summary>The player has done something great. His creature leaps.</summary>
public readonly record struct GreatMomentEvent;

static class Confetti
{
    /// <summary>By then all of it has fallen.</summary>
    const float Seconds = 4;

    public static void ThrowConfetti(this TemplateCache templates, Vector3 place, float height = 12) =>
        templates.Get("FX/Feast").Instantiate(place + height * Vector3.UnitY, Quaternion.Identity).Destroy(Seconds);

    /// <summary>For the player's greatest moments.</summary>
    public static void Celebrate(this TemplateCache templates, Vector3 place, ISoundEffectService sounds)
    {
        sounds.PlayOneShot(SoundKeys.PlanetWon);
        templates.ThrowConfetti(place);
        World.Default.PublishNextFrame(new GreatMomentEvent());
    }
}
