using System.Numerics;

namespace Grellix.Domain;

/// <summary>Where pin, arrows and doors lead.</summary>
public sealed partial class GuidanceModel
{
    /// <summary>So near to a gate he sees what opens it.</summary>
    const float AtGate = 9;

    Computed<StepPlace?>? end, asked, target, targetOfGoal;

    /// <summary>What he wants to be led to instead of his goal, until he is there. None: to his goal, or something can't wait.</summary>
    public StepPlace? Asked => (asked ??= new(lifetime, FindAsked)).Value;

    /// <summary>There they lead: to what he has asked for, else to his goal. That is prey that is in sight, or where it lives. An open door on the way comes first, and a gate that waits for him. Whoever is with a boss isn't called away.</summary>
    public StepPlace? Target => (target ??= new(lifetime, () => Asked is { } place ? FindTarget(place) : IsWithBoss && !IsHuntingHere ? null : TargetOfGoal)).Value;

    /// <summary>The same, whatever he has asked for.</summary>
    public StepPlace? TargetOfGoal => (targetOfGoal ??= new(lifetime, () => FindTarget(EndOfGoal))).Value;

    /// <summary>Whom they mean. Empty: nobody.</summary>
    public string Prey => End?.Unit ?? "";

    /// <summary>Which way he is to take there, if it is a door from which several begin.</summary>
    public string? Teleport => End is { } place ? ways.To(place).Teleport : null;

    /// <summary>Behind all doors.</summary>
    StepPlace? End => Asked ?? EndOfGoal;

    /// <summary>While a reward waits for a tap they lead to what comes after it.</summary>
    StepPlace? EndOfGoal => (end ??= new(lifetime, () => (Next is { IsClaim: true } ? AfterReward : Next)?.Place)).Value;

    /// <summary>The boss himself, or others among whom they fight.</summary>
    bool IsHuntingHere => EndOfGoal is { Unit: { Length: > 0 } prey } place && (prey == ways.Guest || surroundings.DistanceTo(place) < PreyFinder.BesideRing);

    /// <summary>What leads to his goal, too, is no other way: its door, or a giant's den.</summary>
    StepPlace? FindAsked()
    {
        if (ways.Asked is not { } place || Next is { Kind: <= StepKind.Sky } next && next != Own) return null;
        return EndOfGoal is { } goal && (goal.Key == place.Key || TargetOfGoal?.Key == place.Key || IsDen(goal)) ? null : place;

        bool IsDen(StepPlace goal) => place.Unit.Length == 0 && goal.Unit.Length > 0 && Vector3.Distance(goal.Position, place.Position) < NearErrand;
    }

    StepPlace? FindTarget(StepPlace? end)
    {
        if (end is not { } place) return null;
        if (ways.Prey is { } prey && prey.Unit == place.Unit) return prey;
        var way = ways.To(place);
        return way.Door is { } door ? StepFinder.PlaceOf(constructions.Get(door)) : way.Gate is { } gate ? new(gate, AtGate) : place;
    }
}
