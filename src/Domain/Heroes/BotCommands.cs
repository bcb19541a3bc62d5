namespace Grellix.Domain;

/// <summary>Creates a bot, or sees that an existing one has something to wear.</summary>
/// <param name="guid">Chosen by whoever creates it.</param>
/// <param name="key">What kind of bot it is.</param>
public readonly record struct CreateConfiguredBotCommand(string guid, string key) : ICommand;

public sealed class CreateConfiguredBotCommandHandler(GameData gameData, LookupCollection<HeroDef> defs, HeroSkinsModel skins) : ICommandHandler<CreateConfiguredBotCommand>
{
    public void Execute(CommandContext context, CreateConfiguredBotCommand command)
    {
        var def = defs.Get(command.key);
        var bot = gameData.Heroes.HeroByGuid.GetOrCreate(command.guid, out var created);
        if (created)
        {
            bot.HeroKey.Value = command.key;
            bot.Health.Value = 1;
        }

        bot.ActiveBodySkin.Value = skins.ReplaceMissing(bot.ActiveBodySkin.Value, def.BodySkinType);
    }
}

/// <summary>Looks after all saved bots.</summary>
public readonly record struct CreateInitialBotsCommand : ICommand;

public sealed class CreateInitialBotsCommandHandler(GameData gameData, LookupCollection<HeroDef> defs) : ICommandHandler<CreateInitialBotsCommand>
{
    public void Execute(CommandContext context, CreateInitialBotsCommand command)
    {
        foreach (var hero in gameData.Heroes.HeroByGuid)
            if (defs.TryGet(hero.HeroKey.Value, out var def) && def.heroType != HeroType.Player)
                context.Execute(new CreateConfiguredBotCommand(hero.Guid, def.key));
    }
}
