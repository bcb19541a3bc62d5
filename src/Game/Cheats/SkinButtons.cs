/*
 * Gives each player skin two console buttons: one wins it as a drop, the other starts
 * HeroSkinActivationFlow for the hero. That flow's runner looks the skin up and executes the
 * command that puts it on, without asking whether it is owned.
 */
namespace Grellix.Game;

/// <summary>Each skin: as a reward, and put on without owning it.</summary>
sealed class SkinButtons(LookupCollection<HeroSkinDef> skins, HeroesModel heroes) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Creature);
        foreach (var skin in skins.Items.Where(static skin => HeroSkinModel.IsPlayerSkinType(skin.type)))
        {
            buttons.RegisterCommand($"Win {DeveloperButtonsModule.Title(skin.key)}", () => new AddDropCheatCommand(Drop.Int("hero_skin", skin.key, 1)));
            // The hero is read at the click, so the skin goes to whoever is the location's player
            // then.
            buttons.RegisterAction($"Wear {DeveloperButtonsModule.Title(skin.key)}", () => world.InitiateFlow(new HeroSkinActivationFlow(skin.key, heroes.LocationPlayer.Guid)).Forget());
        }
    }
}

/// <summary>Puts a skin on a hero.</summary>
public readonly record struct HeroSkinActivationFlow(string SkinKey, string HeroGuid) : IFlow;

public sealed class HeroSkinActivationFlowRunner(HeroSkinsModel skins) : IFlowRunner<HeroSkinActivationFlow>
{
    public Task Execute(FlowContext context, HeroSkinActivationFlow flow)
    {
        // An unknown key is logged, and the flow still ends as completed.
        if (skins.TryGet(flow.SkinKey, out var skin)) context.Execute(new HeroSkinActivationCommand(skin.Key, flow.HeroGuid));
        else Log.Error($"No skin with key: {flow.SkinKey}");
        return Task.CompletedTask;
    }
}
