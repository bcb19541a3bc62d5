/*
 * Checks each row of Ascends in two ways: whether its target is within what MostOf finds
 * attainable, and whether its keys exist in the table that TableOf picks. Both go by the task
 * type, and both report against the row's own column.
 */
namespace Grellix.Domain;

/// <summary>The kind of an ascension task decides in which table its keys are, and how far it can be done.</summary>
sealed class AscendTasksRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var def in tables.Def.Ascends.Items)
        {
            var keys = string.IsNullOrEmpty(def.TaskKey) ? [] : def.TaskKey.Split(',');
            if (MostOf(tables.Def, def.TaskType, keys) is var most && most < def.TaskTarget) tables.Report(def, "task_target", $"{def.Key}: Nobody can get further than {most}");
            // Types such as Login belong to no table, so their keys aren't looked up.
            if (keys.Length == 0 || TableOf(def.TaskType) is not { } type) continue;
            var (name, table) = tables.Tables[type];
            foreach (var key in keys.Except(table.AllItems.Select(static row => row.Key)))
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

    /// <summary>
    /// Levels and upgrades take the best single key, quests count the keys: buildings with 10 and
    /// 20 levels give 20, two quests give 2. No keys give 0 for the first two; long.MaxValue means
    /// no limit.
    /// </summary>
    static long MostOf(GameDef def, AscendTaskType type, string[] keys) => type switch
    {
        AscendTaskType.Visit => 0, // nothing tells of it
        AscendTaskType.LevelUpConstruction => keys.Select(key => def.Constructions.TryGet(key, out var building) ? building.maxLvl : 0L).DefaultIfEmpty().Max(),
        AscendTaskType.FullyUpgrade => keys.Select(key => def.Upgrades.Items.Where(upgrade => upgrade.construction == key && Counts(upgrade)).Sum(LevelsOf)).DefaultIfEmpty().Max(),
        AscendTaskType.CompleteQuest when keys.Length > 0 => keys.Length,
        _ => long.MaxValue,
    };

    static bool Counts(UpgradeDef upgrade) => !upgrade.ignoreForConstructionUpgrade && !upgrade.price.ContainsKey(CurrencyKeys.HardCurrency);

    /// <summary>
    /// Only a single entry in maxLvl is a usable bound. Otherwise int.MaxValue stands for no limit,
    /// and summing as long leaves room for several of them.
    /// </summary>
    static long LevelsOf(UpgradeDef upgrade) => upgrade.maxLvl is [var only] ? only : int.MaxValue;
}
