/*
 * Leads from a task of the ranks to a step, through the same routes that daily missions take. The
 * step is returned as the route made it, with no icon or count of the task laid over it.
 */
namespace Grellix.Domain;

/// <summary>From a task of the ranks to where it is done.</summary>
public sealed partial class StepFinder
{
    /// <summary>None: it is done anywhere, or already.</summary>
    public NextStep Of(AscendModel task)
    {
        if (task.IsCompleted || task.TaskKeys is not [var key, ..]) return None("", $"{task.Key} is done anywhere");
        var missing = (task.Def.TaskTarget - task.Progress).ToDoubleUnsafe();
        // The goal handed to At only chooses its arm: CONSTRUCTION_UNLOCK ends in building or
        // visiting the mine, BUY_SHOP_UPGRADE opens the purchase if the key is the home.
        return task.Def.TaskType switch
        {
            AscendTaskType.EatUnit => Catch(task.Key, missing, unit => unit.Key == key),
            AscendTaskType.GetCurrency => Carry(key, missing),
            AscendTaskType.GetCurrencyFarm when sources.MineOf(key)?.ConstructionKey is { } mine => At(constructions.Get(mine), TaskGoal.CONSTRUCTION_UNLOCK),
            AscendTaskType.FullyUpgrade => At(constructions.Get(key), TaskGoal.BUY_SHOP_UPGRADE),
            AscendTaskType.LevelUpConstruction => Level("", key, 0),
            AscendTaskType.CompleteQuest => Of(key),
            _ => None("", $"{task.Key} is done anywhere"),
        };
    }
}
