using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The creature is under way between two places, behind the loading screen.</summary>
/// <param name="From">The teleport that it takes, or the boat.</param>
/// <param name="Skin">What it wears.</param>
/// <param name="Start">When, in real time.</param>
public sealed record Journey(string From, string Skin, double Start);

/// <summary>Part of the loading screen: shows what carries the creature, and it in there. Without a journey one only sees that something goes on.</summary>
public sealed class Ride : ViewPart
{
    /// <summary>The ways on which it goes like this: teleports, or the boat. None: shown without a journey.</summary>
    public string[] from = [];

    /// <summary>Those that go the other way: then the clips run that wait for "back".</summary>
    public string[] back = [];
    public Element? scene;
    public Picture? traveller;

    /// <summary>Two screens may cover one journey: the second goes on where the first was.</summary>
    protected override void Bind(Element around, ViewBinder binder)
    {
        var journey = App.Current.Container.TryGet<TeleportSystem>(out var teleports) ? teleports.Journey : null;
        var isBack = journey is not null && back.Contains(journey.From);
        var isIts = isBack || (journey is null ? from.Length == 0 : from.Contains(journey.From));
        scene?.IsShown = isIts;
        if (!isIts || journey is null) return;
        traveller?.Key = journey.Skin;
        scene?.SetFlag("back", isBack);
        scene?.Animator.Move((float)(Clock.UnscaledTime - journey.Start));
    }
}
