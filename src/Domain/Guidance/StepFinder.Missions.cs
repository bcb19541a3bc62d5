/*
 * Turns a daily mission into the one step the player should take next. Of works out what is left,
 * Begin picks a route by the goal, and Of then lays the mission's own icon, count and target over
 * the step that comes back. Carry and Catch ask prey for a ring first and take another route only
 * when it has none. Tasks of the ranks go through At, Carry and Catch too, so a change to these
 * reaches both.
 */
namespace Grellix.Domain;

/// <summary>From a daily mission to where it is done.</summary>
public sealed partial class StepFinder
{
    /// <summary>None: it is done anywhere.</summary>
    public NextStep Of(DailyMissionTasksModel mission)
    {
        var carried = mission.TaskGoal == TaskGoal.COLLECT_CURRENCY ? heroes.CarriedHome(mission.Def.currencyKey).ToDoubleUnsafe() : 0;
        // Only whole pieces of the load count, and never beyond the goal: with 30 of 50 done and
        // 24.7 carried, done is 50 and nothing is missing, which makes Carry send him to sell.
        var done = Math.Min(mission.CurrentGoalAmount + Math.Floor(carried), mission.Goal);
        var step = Begin(mission, mission.Goal - done) with { Mission = mission };
        // A step that has to come first keeps its own icon and numbers, since they measure
        // something other than the mission.
        return step.IsFirst || mission.Def.taskType == TaskType.EVENT ? step : step with
        {
            Icon = mission.Def.taskImageKey,
            Count = (mission.CurrentGoalAmount, mission.Goal), // as its card: what is carried counts once it is sold
            Missing = mission.Goal - done,
            Target = mission.Goal,
        };
    }

    NextStep Begin(DailyMissionTasksModel mission, double missing) => mission.TaskGoal switch
    {
        TaskGoal.COLLECT_CURRENCY => Carry(mission.Def.currencyKey, missing),
        TaskGoal.CONSUME_SPECIFIC_UNITS => Catch(mission.Key, missing, unit => unit.Key == mission.Def.unitKey),
        TaskGoal.CONSUME_NORMAL_UNITS => Catch(mission.Key, missing, static unit => !unit.IsFlying && !unit.FightsBack),
        TaskGoal.CONSUME_FLYING_UNITS => Catch(mission.Key, missing, static unit => unit.IsFlying),
        TaskGoal.CONSUME_GROUND_ATTACKING_UNITS => Catch(mission.Key, missing, static unit => !unit.IsFlying && unit.FightsBack),
        TaskGoal.CONSUME_FLYING_ATTACKING_UNITS => Catch(mission.Key, missing, static unit => unit.IsFlying && unit.FightsBack),
        TaskGoal.LEVEL_UP => Grow("", mission.ShownGoalLevel),
        _ => mission.ConstructionKeys is [var key, ..] ? At(constructions.Get(key), mission.TaskGoal) : None("", $"{mission.Key} is done anywhere"),
    };

    /// <summary>
    /// The home is matched before Beyond is asked. Spending at another building falls to the last
    /// arm, which asks for level 1 while it stands at 0 and otherwise leads to it.
    /// </summary>
    NextStep At(ConstructionModel building, TaskGoal goal) => goal switch
    {
        TaskGoal.EVOLVE_ZENTHAR => Level("", building.Key, 0),
        TaskGoal.SPEND_SPECIFIC_CURRENCY or TaskGoal.BUY_SHOP_UPGRADE when building.Key == ConstructionModel.HomeKey => new(StepKind.Buy, "", building.Key),
        _ => Beyond("", building, 0) ?? (building.Lvl == 0 ? Level("", building.Key, 0) : new(StepKind.Pay, "", building.Key) { Icon = building.Key, Place = PlaceOf(building) }),
    };

    /// <summary>What a building produces doesn't count, only what he catches or picks, once he has brought it home.</summary>
    NextStep Carry(string currency, double missing)
    {
        // Nothing missing means the load is enough once sold. Without a home to sell at, he is
        // sent to earn as usual.
        if (missing <= 0 && ways.Home is { Length: > 0 } home) return new(StepKind.Sell, "", currency) { Currency = currency, Place = PlaceOf(constructions.Get(home)) };
        var (ring, perMinute) = prey.FindBest(currency);
        return ring is null ? To(currency) : new(StepKind.Earn, "", currency) { Currency = currency, PerMinute = perMinute, Place = PlaceOf(ring) };
    }

    /// <summary>Where they are, or what leads to them.</summary>
    NextStep Catch(string mission, double missing, Func<UnitModel, bool> isWanted)
    {
        var step = new NextStep(StepKind.Hunt, "", "");
        // If prey finds no ring, the first one in the list with a wanted unit decides what has to
        // be opened, and later matches aren't tried.
        return prey.FindNear(mission, missing, isWanted) is ({ } open, var perMinute) ? step with { PerMinute = perMinute, Place = PlaceOf(open) }
            : rings.AllValues.FirstOrDefault(ring => !ring.IsMiniGameZone && isWanted(ring.Unit)) is { } closed ? FromClosedRing(step, closed, 0) : None("", "nobody is like that");
    }
}
