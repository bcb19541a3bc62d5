namespace Grellix.Domain;

/// <summary>The kind of an ascension task decides in which table its keys are.</summary>
sealed class AscendTasksRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.Ascends.Items)
        {
            if (string.IsNullOrEmpty(def.TaskKey) || TableOf(def.TaskType) is not { } type) continue;
            var (name, table) = tables.Tables[type];
            foreach (var key in def.TaskKey.Split(',').Except(table.AllItems.Select(static row => row.Key)))
                tables.Report(def, "task_key", $"{def.Key}.task_key: There is no '{key}' in {name}");
        }
    }

    static Type? TableOf(AscendTaskType type) => type switch
    {
        AscendTaskType.EatUnit => typeof(UnitDef),
        AscendTaskType.GetCurrency or AscendTaskType.GetCurrencyFromDrop or AscendTaskType.GetCurrencyFarm or AscendTaskType.SpendCurrencyOnStore => typeof(CurrencyDef),
        AscendTaskType.UnlockBuilding or AscendTaskType.FullyUpgrade or AscendTaskType.LevelUpConstruction => typeof(ConstructionDef),
        AscendTaskType.CompleteQuest => typeof(QuestDef),
        _ => null,
    };
}
