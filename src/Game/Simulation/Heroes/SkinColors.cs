using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On a skin: the colours that it has instead of the creature's own. Tentacles belong to the creature, but take them, too.</summary>
public sealed class SkinColors : Script
{
    public Color? skin, skinLight, skinDark, spot, tentacleTip;

    /// <summary>All below the object that have the creature's colours.</summary>
    public void Paint(SceneObject dressed)
    {
        foreach (var part in dressed.GetAllBelow<Renderer>(inactive: true))
        {
            part.color = Replace(part.color);
            if (part is Tube { tipColor: { } tip } arm) arm.tipColor = Replace(tip);
        }
    }

    public static void PaintTentacles(Entity hero)
    {
        var colors = hero.TryGet<HeroSkinComponent<HeroSkinBodyKey>>(out var worn) ? worn.skinSceneObject.Get<SkinColors>() : null;
        foreach (var rod in hero.Get<HeroComponent>().currentRods)
        {
            if (!rod.IsAlive || rod.Get<FishingRodComponent>() is not { renderer: Tube arm } parts) continue;
            var tip = colors?.tentacleTip ?? Own(nameof(tentacleTip));
            (arm.color, arm.tipColor) = (colors?.skinLight ?? Own(nameof(skinLight)), tip);
            if (parts.restingRenderer is Tube resting) (resting.color, resting.tipColor) = (colors?.skin ?? Own(nameof(skin)), tip); // it grows out of the body before all eyes
        }
    }

    Color Replace(Color color) =>
        color == Own(nameof(skin)) ? skin ?? color
        : color == Own(nameof(skinLight)) ? skinLight ?? color
        : color == Own(nameof(skinDark)) ? skinDark ?? color
        : color == Own(nameof(spot)) ? spot ?? color
        : color == Own(nameof(tentacleTip)) ? tentacleTip ?? color
        : color;

    static Color Own(string name) => Palette.TryRead(name, out var color) ? color : Color.White;
}
