using System.Numerics;

namespace Grellix.Game;

/// <summary>Where the buttons of offers stand.</summary>
static class OfferButtonPlaces
{
    [ThreadStatic] static string? sought;

    [field: ThreadStatic]
    static ViewPositionRegistry Places => field ??= new ViewPositionRegistry();

    public static void Set(string offerKey, Vector2 place) => Places.Set(offerKey, new Vector3(place, 0));

    public static Vector2? Find(string offerKey)
    {
        sought = offerKey;
        return Places.TryGet(offerKey, out var place) ? new Vector2(place.X, place.Y) : null;
    }

    /// <summary>Once after each time that somebody has looked for it.</summary>
    public static bool IsSought(string offerKey)
    {
        if (sought != offerKey) return false;
        sought = null;
        return true;
    }
}

/// <summary>The page of an offer comes as others do. It goes into its button, so that the player knows where it is.</summary>
sealed class OfferRoute(string offerKey, RouteSettings settings, Func<PageRoute, Widget> page)
    : PageRoute(settings, page, (animation, child) => Wrap(offerKey, animation, child), 0.15f, 0.3f)
{
    const float PageWidth = 1080, LeastScale = 0.08f, HeightOfSlide = 0.2f;

    static OverlayWidget Wrap(string offerKey, IAnimation animation, Widget page) => new(animation, UiConstants.Views.BlackOverlay)
    {
        Child = new CompositeTransitionWidget(page)
        {
            Opacity = new(0, new Motion<float>(animation, static (share, isClosing) => isClosing ? Math.Min(share * 3, 1) : share)),
            Position = new(default, new Motion<Vector2>(animation, (share, isClosing) => isClosing ? GoalOf(offerKey) * (1 - share) : new Vector2(0, HeightOfSlide * (share - 1)))),
            Scale = new(Vector3.One, new Motion<Vector3>(animation, static (share, isClosing) => isClosing ? new Vector3(LeastScale + (1 - LeastScale) * share) : Vector3.One)),
        },
    };

    /// <summary>From the middle of the page to its button, in parts of the page.</summary>
    static Vector2 GoalOf(string offerKey)
    {
        var size = ScreenLayers.Size;
        return OfferButtonPlaces.Find(offerKey) is { } place ? new Vector2((place.X - size.X / 2) / PageWidth, 0.5f - place.Y / size.Y) : new Vector2(0, -HeightOfSlide);
    }

    sealed class Motion<T>(IAnimation animation, Func<float, bool, T> at) : IReactive<T>
    {
        public T Value => at(animation.Value, animation.IsReversed);
    }
}
