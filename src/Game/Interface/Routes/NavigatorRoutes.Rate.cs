namespace Grellix.Game;

public static partial class NavigatorRoutes
{
    /// <summary>Ends with the number of stars, or 0.</summary>
    public static Task<int> PushRate(NavigatorState navigator, string rateKey) =>
        navigator.Push<int>(SlideDown("rate", route => new RateWidget(rateKey) { OnClose = stars => route.Close(stars) }, closesOnBack: false));

    /// <summary>Ends with what the player wants to say, or nothing.</summary>
    public static Task<string?> PushOpinion(NavigatorState navigator, string rateKey) =>
        navigator.Push<string>(SlideDown("opinion", route => new OpinionWidget(rateKey) { OnClose = route.Close }, closesOnBack: false));
}
