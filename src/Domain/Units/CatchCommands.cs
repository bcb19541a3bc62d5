using System.Numerics;

namespace Grellix.Domain;

/// <summary>What puts units into the world.</summary>
public enum SpawnerType
{
    UnitZone = 0,
    UnitFarm = 1,
    EventBoss = 2,
}

/// <summary>A hero has caught a unit.</summary>
/// <param name="HeroGuid">The hero.</param>
/// <param name="UnitZoneKey">The zone or farm from which the unit came.</param>
/// <param name="Position">Where it was caught.</param>
/// <param name="ExtraCurrency">What this very unit pays besides what all of its kind pay.</param>
/// <param name="SpawnerType">What the key before names.</param>
/// <param name="UnitKey">The kind of unit. Zones know it themselves.</param>
public readonly record struct CatchUnitByHeroCommand(
    string HeroGuid, string UnitZoneKey, Vector3 Position, Dictionary<string, BigDouble>? ExtraCurrency = null, SpawnerType SpawnerType = SpawnerType.UnitZone,
    string? UnitKey = null) : ICommand;

/// <summary>A hero has caught several units. The lists run in parallel; without the last two all units come from zones.</summary>
public readonly record struct CatchMultipleUnitsByHeroCommand(
    string HeroGuid, List<string> UnitZoneKeysList, List<Vector3> UnitPositionsList, List<Dictionary<string, BigDouble>?> ExtraCurrencyList,
    List<SpawnerType>? SpawnerTypesList = null, List<string>? UnitKeysList = null) : ICommand;

/// <summary>A film has opened what a unit is shut up in. That pays at once: nobody has to carry it home.</summary>
/// <param name="Amount">Of its currency.</param>
public readonly record struct OpenUnitCommand(string UnitKey, string SpawnerKey, SpawnerType SpawnerType, Vector3 Position, BigDouble Amount) : ICommand;

/// <param name="exp">What one unit gave, with all bonuses.</param>
/// <param name="position">Where it was caught.</param>
/// <param name="multiplier">2 if it was doubled by luck.</param>
/// <param name="isOfHelper">A crab has caught it, perhaps in another land.</param>
public readonly record struct ExpAddedEvent(BigDouble exp, Vector3 position, BigDouble multiplier, bool isOfHelper = false);

public sealed class CatchUnitCommandsHandler(
    UnitsModel units, UnitZonesModel zones, HeroesModel heroes, GamePropertiesModel properties, CurrenciesModel currencies, UpgradesModel upgrades,
    TutorialsModel tutorials, IAnalytics analytics) :
    ICommandHandler<CatchUnitByHeroCommand>,
    ICommandHandler<CatchMultipleUnitsByHeroCommand>,
    ICommandHandler<OpenUnitCommand>
{
    public void Execute(CommandContext context, CatchUnitByHeroCommand command)
    {
        var unit = FindUnit(command.SpawnerType, command.UnitZoneKey, command.UnitKey);
        var exp = TakeExp(context, heroes.GetByGuid(command.HeroGuid), unit, command.Position);

        Load(context, command.HeroGuid, unit, command.Position, command.ExtraCurrency, command.SpawnerType, command.UnitZoneKey);
        context.Execute(new AddExpCommand(exp));
        context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.UnitsCatched, 1));
        ResetUpgrades(context, unit);
        if (!unit.WasCaught)
        {
            RewardFirstCatch(context, unit);
            ShowFirstInterface(context);
        }

        unit.Data.CaughtCount.Value++;
    }

    public void Execute(CommandContext context, CatchMultipleUnitsByHeroCommand command)
    {
        var hero = heroes.GetByGuid(command.HeroGuid);
        var total = BigDouble.Zero;
        for (var i = 0; i < command.UnitZoneKeysList.Count; i++)
        {
            var spawnerType = command.SpawnerTypesList?[i] ?? SpawnerType.UnitZone;
            var spawnerKey = command.UnitZoneKeysList[i];
            var unit = FindUnit(spawnerType, spawnerKey, command.UnitKeysList?[i]);
            total += TakeExp(context, hero, unit, command.UnitPositionsList[i]);
            ResetUpgrades(context, unit);
            if (!unit.WasCaught) RewardFirstCatch(context, unit);
            ShowFirstInterface(context);
            Load(context, command.HeroGuid, unit, command.UnitPositionsList[i], command.ExtraCurrencyList[i], spawnerType, spawnerKey);
            unit.Data.CaughtCount.Value++;
        }

        context.Execute(new AddExpCommand(total));
        context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.UnitsCatched, command.UnitZoneKeysList.Count));
    }

    public void Execute(CommandContext context, OpenUnitCommand command)
    {
        var unit = units.Get(command.UnitKey);
        context.Execute(new AddExpCommand(TakeExp(context, heroes.LocationPlayer, unit, command.Position)));
        context.Execute(new OpenCurrencyDropCommand(Drop.BigDouble("currency", unit.PrimaryCurrency.Key, command.Amount)));
        context.Execute(new ReturnUnitToSpawnerCommand(command.SpawnerKey, unit.Key, command.SpawnerType));
        if (!unit.WasCaught) RewardFirstCatch(context, unit);
        unit.Data.CaughtCount.Value++;
    }

    void ShowFirstInterface(CommandContext context)
    {
        if (tutorials.CurrentTutorialModel is { IsActive: true, CurrentUIStage: 0 } tutorial) context.Execute(new IncreaseTutorialUIStageCommand(tutorial, Increment: true));
    }

    UnitModel FindUnit(SpawnerType spawnerType, string spawnerKey, string? unitKey) =>
        spawnerType == SpawnerType.UnitZone ? zones.Get(spawnerKey).Unit : units.Get(unitKey ?? "");

    /// <summary>Also starts the life of its kind anew.</summary>
    BigDouble TakeExp(CommandContext context, HeroModel hero, UnitModel unit, Vector3 position)
    {
        unit.Data.SpawnTime.Value = default;
        var luck = RandomUtils.Roll(hero.DoubleExpChance) ? 2 : 1;
        var exp = unit.Exp * (1 + hero.ExpBonusPercent) * luck
            * Math.Max(properties.Get(GameProperties.Floats.ExpMultiplier), 1) * Math.Max(properties.Get(GameProperties.Floats.ScaleMultiplier), 1);
        context.PublishEvent(new ExpAddedEvent(exp, position, luck, !hero.IsPlayer));
        return exp;
    }

    static void Load(
        CommandContext context, string heroGuid, UnitModel unit, Vector3 position, Dictionary<string, BigDouble>? extraCurrency, SpawnerType spawnerType, string spawnerKey)
    {
        context.Execute(new PutCargoToHeroCommand(heroGuid, unit.Key, position, extraCurrency));
        context.Execute(new ReturnUnitToSpawnerCommand(spawnerKey, unit.Key, spawnerType));
    }

    void ResetUpgrades(CommandContext context, UnitModel unit)
    {
        if (unit.Def.resetUpgradeCategoryOnDeath is not { } category) return;
        foreach (var upgrade in upgrades.GetUpgradesBySubcategory(category)) context.Execute(new ResetUpgradeCommand(upgrade.Key, minigame: false));
    }

    void RewardFirstCatch(CommandContext context, UnitModel unit)
    {
        analytics.Send(new UnitFirstCaughtAnalyticsEvent(unit.Key));
        context.QueueRewards(unit.Def.caughtDrops, currencies, analytics, unit.Key, "CatchEngineByHero", DropSources.FirstCatch);
        unit.Data.CaughtOnce.Value = true;
    }
}

/// <summary>Frees the place of a unit that has left the world.</summary>
public readonly record struct ReturnUnitToSpawnerCommand(string SpawnerKey, string UnitKey, SpawnerType SpawnerType) : ICommand;

public sealed class ReturnUnitToSpawnerCommandHandler : ICommandHandler<ReturnUnitToSpawnerCommand>
{
    public void Execute(CommandContext context, ReturnUnitToSpawnerCommand command)
    {
        switch (command.SpawnerType)
        {
            case SpawnerType.UnitZone: context.Execute(new ConvertUnitToTimerUnitZoneCommand(command.SpawnerKey)); break;
            case SpawnerType.UnitFarm: context.Execute(new ConvertUnitToTimerUnitFarmCommand(command.SpawnerKey, command.UnitKey)); break;
            default: throw new ArgumentOutOfRangeException(nameof(command), command.SpawnerType, null);
        }
    }
}
