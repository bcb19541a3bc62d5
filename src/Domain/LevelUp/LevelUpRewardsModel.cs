namespace Grellix.Domain;

/// <summary>Two rewards for each level, between which the player chooses.</summary>
public sealed class LevelUpRewardModel(Lifetime lifetime, LevelUpRewardDef def, LevelUpRewardData data) : Model<LevelUpRewardDef, LevelUpRewardData>(lifetime, def, data)
{
    /// <summary>Both rewards of a level, if it has any.</summary>
    /// <param name="levelIndex">The level that was reached, from 0.</param>
    public (CurrencyDropDef First, CurrencyDropDef Second)? Find(int levelIndex) =>
        Def.Reward1.ElementAtOrDefault(levelIndex - 1) is CurrencyDropDef first && Def.Reward2.ElementAtOrDefault(levelIndex - 1) is CurrencyDropDef second ? (first, second) : null;
}

/// <summary>The rewards of levels that offer no perks.</summary>
public sealed class LevelUpRewardsModel(
    Lifetime lifetime, Func<LevelUpRewardDef, LevelUpRewardData, LevelUpRewardModel> factory, LookupCollection<LevelUpRewardDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<LevelUpRewardDef, LevelUpRewardData, LevelUpRewardModel>(lifetime, factory, defs, gameData.LevelUpReward.Lookup)
{
    /// <summary>Only the first row counts.</summary>
    public LevelUpRewardModel? Current => Values.FirstOrDefault();
}

public sealed class LevelUpRewardModule : KeyedModelModule<LevelUpRewardDef, LevelUpRewardData, LevelUpRewardModel, LevelUpRewardsModel>;

/// <summary>Creates the records of new reward tables.</summary>
public readonly record struct InitialConfigureLevelUpRewardCommand : ICommand;

/// <summary>Notes that the player may choose a reward for his new level.</summary>
public readonly record struct LevelUpRewardCommand : ICommand;

/// <summary>Queues the chosen rewards, once for each level. Without any, the choice is merely forgotten.</summary>
public readonly record struct GetLevelUpRewardCommand(Drop[] Drops) : ICommand;

public sealed class InitialConfigureLevelUpRewardCommandHandler(LookupCollection<LevelUpRewardDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureLevelUpRewardCommand, LevelUpRewardDef, LevelUpRewardData>(defs, gameData.LevelUpReward);

public sealed class LevelUpRewardCommandsHandler(GameData gameData) :
    ICommandHandler<LevelUpRewardCommand>,
    ICommandHandler<GetLevelUpRewardCommand>
{
    public void Execute(CommandContext context, LevelUpRewardCommand command)
    {
        gameData.HasLevelReward.Value = true;
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, GetLevelUpRewardCommand command)
    {
        if (!gameData.HasLevelReward.Value) return;
        gameData.HasLevelReward.Value = false;
        if (command.Drops.Length > 0) context.Execute(new QueueDropCommand(
            Drop.LootBox("lootbox", "af_offer", command.Drops), DropSourceType.InGame, DropSources.LevelUpReward, DropSources.LevelUpReward, false, ScreenType.General));
    }
}
