using System.Numerics;

namespace Grellix.Game;

/// <summary>Marks where the line at the top leads: the building, or a signpost of its own where none stands.</summary>
public sealed class QuestWorldPointerSystem(World world, GuidanceModel guidance, IWays ways, HeroesModel heroes, ConstructionGeneratorSystem buildings) : GameSystem
{
    /// <summary>So near they are hunted, and nobody has to be led to others, unless none is in the picture: a tiny creature sees less far.</summary>
    const float AtHand = 22;

    /// <summary>The picture of one that waits for him on his way.</summary>
    const string Gate = "locked";

    Entity marked, signpost;
    (StepPlace Place, string Picture)? shown;

    public override void Update(float dt)
    {
        var isWaiting = guidance is { Asked: null, Next.IsToWaitForCrab: true };
        var target = isWaiting || guidance.Next?.Kind == StepKind.Unload ? null : guidance.Target; // home has a pointer of its own
        if (target is { Unit.Length: > 0 } prey && ways.Prey == prey && heroes.LocationPlayerOrNone is { } player && Vector3.Distance(prey.Position, player.Position) < AtHand
            && world.System<WorldViewUpdateSystem>().IsSeen(prey.Position, wasHidden: marked.IsAlive)) target = null;
        (StepPlace Place, string Picture)? next = target is { } there ? (there, PictureOf(there)) : null;
        if (next == shown && marked.IsAlive == shown.HasValue) return;
        if (marked.IsAlive) marked.Remove<QuestPointerTargetMarker>();
        (shown, marked) = (next, default);
        if (next is not var (place, picture)) return;

        if (place.Building.Length == 0 || !buildings.TryFind(place.Building, out marked))
        {
            if (!signpost.IsAlive) signpost = world.CreateEntity();
            marked = signpost;
            marked.Set(new PositionComponent { position = place.Position });
        }

        marked.Set(new QuestPointerTargetMarker { picture = picture });
    }

    /// <summary>Whoever saves up reads whom he catches for that, and not which door comes first.</summary>
    string PictureOf(StepPlace place) => place.Building.Length > 0 && guidance is { Asked: null, Next: { Kind: StepKind.Earn, Place.Unit: { Length: > 0 } prey } } ? prey
        : place.Key.Length > 0 ? place.Key : place == guidance.Next!.Place ? guidance.Next.Icon : Gate;

    public override void Dispose()
    {
        if (signpost.IsAlive) signpost.Destroy();
        (marked, signpost, shown) = (default, default, null);
    }
}
