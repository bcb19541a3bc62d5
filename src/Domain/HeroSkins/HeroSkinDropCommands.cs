/*
 * Wraps a skin in a drop of type "hero_skin" and, when such a drop is opened, unlocks the skin for
 * the player. The two handlers are tied by that type string and by the skin's key, which travels
 * as the item key.
 */
namespace Grellix.Domain;

public readonly record struct BuildHeroSkinDropCommand(HeroSkinDropDef Def) : ICommand<Drop>;

public sealed class BuildHeroSkinDropCommandHandler : ICommandHandler<BuildHeroSkinDropCommand, Drop>
{
    public Drop Execute(CommandContext context, BuildHeroSkinDropCommand command) => Drop.Int("hero_skin", command.Def.heroSkin, 1);
}

public readonly record struct OpenHeroSkinDropCommand(Drop Drop) : ICommand;

public sealed class OpenHeroSkinDropCommandHandler(HeroSkinsModel skins) : ICommandHandler<OpenHeroSkinDropCommand>
{
    public void Execute(CommandContext context, OpenHeroSkinDropCommand command)
    {
        if (!command.Drop.ItemTypeIs("hero_skin")) throw new InvalidOperationException("Drop is not hero skin");
        context.Execute(new HeroSkinUnlockCommand(skins.Get(command.Drop.ItemKey!).Key, CoreConstants.Heroes.PLAYER_GUID));
    }
}
