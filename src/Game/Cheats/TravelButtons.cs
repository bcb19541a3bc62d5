namespace Grellix.Game;

/// <summary>Every way that needs no walking.</summary>
sealed class TravelButtons(LookupCollection<TeleportDef> defs, TeleportsModel teleports) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        foreach (var def in defs.Items) buttons.In(ConsoleGroups.Places).RegisterAction($"Use {def.key}", () => world.Open(new UseTeleportFlow(teleports.Get(def.key))));
    }
}
