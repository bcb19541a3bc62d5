using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// An arrow hops over the one animal that is meant: over the one that the view has just shown, and then over the nearest of its kind, until the player has
/// caught one. So nobody looks for it among others. Those that live only for a quest have it unasked, each of them until the quest has enough.
/// </summary>
public sealed class PreyMarkSystem(World world, TemplateCache templates, GuidanceModel guidance, GuidanceSystem prey, UnitsModel kinds) : GameSystem
{
    /// <summary>So high is the word that says why it has got away.</summary>
    const float WordHeight = 11;

    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();
    SceneObject? mark;
    Entity shown;
    string sought = "";

    /// <summary>The animal that has the arrow. None: there is none.</summary>
    public Entity Marked { get; private set; }

    public void Mark(Entity unit) => (shown, sought) = (unit, unit.Get<UnitComponent>().model.Key);

    public override void Update(float dt)
    {
        foreach (var meal in meals)
            if (meal.unitKey == sought && meal.catcherHeroEntityId.IsAlive && meal.catcherHeroEntityId.Has<PlayerHeroMarker>()) (shown, sought) = (default, "");
        if (!Showing.IsViewAway) shown = default;
        Marked = shown.IsAlive ? shown : Showing.IsViewAway ? default : FindNear();
        if (Marked.IsAlive && (Marked.Has<UnitCatchingMarker>() || !Marked.TryGet<UnitComponent>(out var caught) || UnitFsm.IsJumpingToHero(caught.stateMachine))) Marked = default; // its own bar says the rest
        if (!Marked.IsAlive)
        {
            mark?.Active = false;
            return;
        }

        mark ??= templates.Get("Misc/Prey mark").Instantiate(default, Quaternion.Identity);
        mark.Active = true;
        mark.Transform.Position = UnitAsideComponent.PositionOf(Marked) + Marked.Get<UnitComponent>().healthBarOffset + (Marked.TryGet<UnitSlippedMarker>(out var slipped) && Clock.Time < slipped.until ? WordHeight : 0) * Vector3.UnitY;
    }

    public override void Dispose()
    {
        mark?.Destroy();
        (mark, shown, Marked, sought) = (null, default, default, "");
    }

    Entity FindNear() => guidance is { Next.Place.Unit: { Length: > 0 } wanted } && (wanted == sought || (guidance.Guest.Length == 0 && kinds.Get(wanted).IsHuntOnlyOnQuest)) ? prey.Prey : default;
}
