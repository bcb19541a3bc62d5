namespace Grellix.Domain;

/// <summary>The player may choose a reward for his new level.</summary>
public readonly record struct LevelUpRewardCommand : ICommand;

public sealed class LevelUpRewardCommandHandler(GameData gameData) : ICommandHandler<LevelUpRewardCommand>
{
    public void Execute(CommandContext context, LevelUpRewardCommand command) => gameData.HasLevelReward.Value = true;
}

/// <summary>Queues what he has chosen. There is one choice, so a second tap gives nothing.</summary>
public readonly record struct GetLevelUpRewardCommand(Drop[] Drops) : ICommand;

public sealed class GetLevelUpRewardCommandHandler(GameData gameData) : ICommandHandler<GetLevelUpRewardCommand>
{
    public void Execute(CommandContext context, GetLevelUpRewardCommand command)
    {
        if (!gameData.HasLevelReward.Value) return;
        gameData.HasLevelReward.Value = false;
        context.Execute(new QueueDropCommand(
            Drop.LootBox("lootbox", "af_offer", command.Drops), DropSourceType.InGame, "level_up_reward", "level_up_reward", false, ScreenType.General));
    }
}
