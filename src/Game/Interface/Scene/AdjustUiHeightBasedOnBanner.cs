using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Lifts the element around above a banner at the lower edge of the screen.</summary>
public sealed class AdjustUiHeightBasedOnBanner : ViewPart
{
    const float Most = 999;

    /// <summary>The distance that the element has from the edge anyway.</summary>
    public float bottomGap = 80;

    protected override void Bind(Element around, ViewBinder binder)
    {
        var initialPosition = around.AnchoredPosition;
        var shownHeight = 0;
        App.Current.Container.TryGet<IPylonMonetization>(out var monetization);
        Frame.On(FrameStep.Interface, binder.Lifetime, () =>
        {
            var adHeight = monetization?.GetAdHeight() ?? 0;
            if (adHeight == shownHeight) return;
            shownHeight = adHeight;
            var lift = Math.Clamp(ElementLayer.Covered.Bottom + adHeight / ScreenLayers.Scale - bottomGap, 0, Most);
            around.AnchoredPosition = initialPosition with { Y = initialPosition.Y + lift };
        });
    }
}
