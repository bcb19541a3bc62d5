using System.Numerics;

namespace Grellix.Domain;

/// <summary>Lets a booster go on where it was.</summary>
public readonly record struct ActivateTimedLimitedBoosterCommand(TimedLimitedBoosterModel Booster) : ICommand;

/// <summary>Remembers when the game was left.</summary>
public readonly record struct SaveLastTimeActiveBoosterCommand(TimedLimitedBoosterModel Booster) : ICommand;

/// <summary>Takes a booster that has shown up.</summary>
/// <param name="BoosterKey">The place where it did.</param>
/// <param name="FromTheBeginning">Otherwise it goes on where it was, at no price.</param>
/// <param name="RemoveCurrency">In spite of its name: nothing is charged, because a rewarded video has paid.</param>
public readonly record struct ActivateTimedLimitedFromSpawnerBoosterCommand(string BoosterKey, bool FromTheBeginning, bool RemoveCurrency) : ICommand;

public readonly record struct DeActivateTimedLimitedBoosterCommand(string TimedLimitedBoosterKey) : ICommand;

/// <summary>Gives a booster as a reward. It begins to work at once, and one that works already does so longer.</summary>
public readonly record struct OpenBoosterDropCommand(Drop Drop) : ICommand;

/// <summary>Nobody has taken the booster in time.</summary>
public readonly record struct ExpiredBoosterSpawnerCommand(string BoosterSpawnerKey) : ICommand;

/// <summary>Nobody sends it, and nothing happens.</summary>
public readonly record struct OpenBoosterSpawnerPopupCommand(string BoosterSpawnerKey) : ICommand;

/// <summary>A booster shows up.</summary>
public readonly record struct SpawnBoosterSpawnerCommand(string BoosterSpawnerKey, Vector3 SpawnPosition) : ICommand;

/// <summary>From now on a booster may show up.</summary>
public readonly record struct StartBoosterSpawnerCommand(string BoosterSpawnerKey) : ICommand;

/// <summary>Saves how long the active boosters have worked.</summary>
public readonly record struct SaveBoostersTimeCommand : ICommand;

/// <summary>Creates the saved boosters.</summary>
public readonly record struct InitialConfigureTimedLimitedBoostersCommand : ICommand;

/// <summary>Creates the saved places where boosters show up.</summary>
public readonly record struct InitialConfigureBoostersSpawnsCommand : ICommand;

/// <summary>Creates the saved booster settings.</summary>
public readonly record struct InitialConfigureBoostersConfigsCommand : ICommand;

public sealed class TimedLimitedBoosterCommandHandler(TimedLimitedBoostersModel boosters)
    : ICommandHandler<ActivateTimedLimitedBoosterCommand>, ICommandHandler<SaveLastTimeActiveBoosterCommand>, ICommandHandler<DeActivateTimedLimitedBoosterCommand>,
        ICommandHandler<SaveBoostersTimeCommand>, ICommandHandler<OpenBoosterDropCommand>, INonLoggedCommandHandler
{
    public void Execute(CommandContext context, ActivateTimedLimitedBoosterCommand command) => command.Booster.Activate(commandFromTheBeginning: false);

    public void Execute(CommandContext context, SaveLastTimeActiveBoosterCommand command) => command.Booster.SaveLastTimeActive();

    public void Execute(CommandContext context, DeActivateTimedLimitedBoosterCommand command)
    {
        if (boosters.TryGet(command.TimedLimitedBoosterKey, out var booster)) booster.DeActivate();
        else Log.Error($"Booster {command.TimedLimitedBoosterKey} can't be found");
    }

    public void Execute(CommandContext context, OpenBoosterDropCommand command) => boosters.Get(command.Drop.ItemKey!).Prolong();

    public void Execute(CommandContext context, SaveBoostersTimeCommand command)
    {
        foreach (var booster in boosters.GetActiveBoosters()) booster.SaveTime();
    }
}

public sealed class BoosterSpawnerCommandHandler(BoostersSpawnsModel spawners, CurrenciesModel currencies)
    : ICommandHandler<ActivateTimedLimitedFromSpawnerBoosterCommand>, ICommandHandler<ExpiredBoosterSpawnerCommand>, ICommandHandler<OpenBoosterSpawnerPopupCommand>,
        ICommandHandler<SpawnBoosterSpawnerCommand>, ICommandHandler<StartBoosterSpawnerCommand>
{
    public void Execute(CommandContext context, ActivateTimedLimitedFromSpawnerBoosterCommand command)
    {
        if (Find(command.BoosterKey, "Booster") is not { } spawner) return;
        if (spawner.IsClaimed)
        {
            Log.Error($"Booster {spawner.Key} was claimed already");
            return;
        }

        var booster = spawner.TimeLimitedBooster;
        if (command is { FromTheBeginning: true, RemoveCurrency: false } && booster.HardCurrencyPrice > 0)
        {
            var price = new Dictionary<string, BigDouble> { [CurrencyKeys.HardCurrency] = booster.HardCurrencyPrice };
            if (!currencies.CanPayOrLog(price)) return;
            context.Execute(new SpendCurrenciesCommand(price));
        }

        spawner.Claim();
        booster.Activate(command.FromTheBeginning);
        context.RequestUserDataSave(); // it is paid for
    }

    public void Execute(CommandContext context, ExpiredBoosterSpawnerCommand command) => Find(command.BoosterSpawnerKey, "Spawn Booster")?.FinishBoosterSpawner();

    public void Execute(CommandContext context, OpenBoosterSpawnerPopupCommand command)
    {
    }

    public void Execute(CommandContext context, SpawnBoosterSpawnerCommand command) => Find(command.BoosterSpawnerKey, "Spawn Booster")?.SpawnBoosterSpawn(command.SpawnPosition);

    public void Execute(CommandContext context, StartBoosterSpawnerCommand command) => Find(command.BoosterSpawnerKey, "Booster Spawner")?.StartBoosterSpawner();

    BoosterSpawnModel? Find(string key, string what)
    {
        if (spawners.TryGet(key, out var spawner)) return spawner;
        Log.Error($"{what} {key} can't be found");
        return null;
    }
}

public sealed class InitialConfigureBoostersCommandHandler(GameDef gameDef, GameData gameData)
    : ICommandHandler<InitialConfigureTimedLimitedBoostersCommand>, ICommandHandler<InitialConfigureBoostersSpawnsCommand>, ICommandHandler<InitialConfigureBoostersConfigsCommand>
{
    public void Execute(CommandContext context, InitialConfigureTimedLimitedBoostersCommand command)
    {
        foreach (var def in gameDef.TimedLimitedBoosters.Items) gameData.TimedLimitedBoosters.Lookup.GetOrCreate(def.key, out _);
    }

    public void Execute(CommandContext context, InitialConfigureBoostersSpawnsCommand command)
    {
        foreach (var def in gameDef.BoostersSpawns.Items) gameData.BoostersSpawns.Lookup.GetOrCreate(def.key, out _);
    }

    public void Execute(CommandContext context, InitialConfigureBoostersConfigsCommand command)
    {
        foreach (var def in gameDef.BoostersConfigs.Items) gameData.BoosterConfigs.Lookup.GetOrCreate(def.key, out _);
    }
}
