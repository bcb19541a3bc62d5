using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>What introduces something new.</summary>
public static partial class NavigatorRoutes
{
    /// <summary>Ends when it is closed.</summary>
    public static Task PushFeatureIntroduction(NavigatorState navigator, string iconKey, string headerTextLocalizationKey, string descriptionTextLocalizationKey, Element? buttonTransform) =>
        Closed(navigator, Fade("feature_introduction_screen", route => new FeatureIntroductionWidget(iconKey, headerTextLocalizationKey, descriptionTextLocalizationKey, buttonTransform) { OnClose = route.Close }, closesOnBack: false));
}
