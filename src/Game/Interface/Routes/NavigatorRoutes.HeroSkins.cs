/*
 * Opens the wardrobe and the popup of a single skin; both tasks end on closing.
 */
namespace Grellix.Game;

/// <summary>The wardrobe.</summary>
public static partial class NavigatorRoutes
{
    public static Task PushHeroSkinsMenu(NavigatorState navigator) =>
        Closed(navigator, SlideDown("hero_skins_menu", static route => new HeroSkinsPopupWidget { OnClose = route.Close }));

    /// <summary>
    /// The skin's key is added to the wardrobe's name, so the two routes differ.
    /// </summary>
    public static Task PushHeroSkinItemMenu(NavigatorState navigator, string skinKey) =>
        Closed(navigator, ScaleOut($"hero_skins_menu_{skinKey}", route => new HeroSkinItemPopupWidget(skinKey) { OnClose = route.Close }));
}
