using System.Numerics;

namespace Grellix.Game;

static class Confetti
{
    /// <summary>By then all of it has fallen.</summary>
    const float Seconds = 4;

    public static void ThrowConfetti(this TemplateCache templates, Vector3 place, float height = 12) =>
        templates.Get("FX/Feast").Instantiate(place + height * Vector3.UnitY, Quaternion.Identity).Destroy(Seconds);
}
