/*
 * Registers console buttons that use a teleport or open a gate. OpenGate gives the player the
 * gate's cost, unlocks it by command and then has GateSystem open what is ready.
 */
namespace Grellix.Game;

/// <summary>Every way that needs no walking, and the gates that one has to earn.</summary>
sealed class TravelButtons(LookupCollection<TeleportDef> defs, TeleportsModel teleports, LookupCollection<ZoneLevelDef> gateDefs, ZoneLevelsModel gates) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Places);
        foreach (var def in defs.Items) buttons.RegisterAction($"Use {def.key}", () => world.Open(new UseTeleportFlow(teleports.Get(def.key))));
        // The label comes from Open, which RocketNeeds calls too, so its hint names exactly this
        // button.
        foreach (var def in gateDefs.Items) buttons.Known("gate").RegisterAction(Open(def.key), () => OpenGate(world, def.key));
    }

    /// <summary>Name of the button for a gate.</summary>
    public static string Open(string gate) => $"Open {gate}";

    void OpenGate(World world, string key)
    {
        if (!gates.Exists(key, out var gate)) return;
        if (gate.IsUnlocked)
        {
            DebugConsole.Tell("It is open already.");
            return;
        }

        // The whole cost is added whatever the player has: with 40 of 100 he gets 100 more. It
        // must come before the unlocking, which can then be afforded.
        foreach (var (currency, amount) in gate.Cost) world.Execute(new AddCurrencyInstantCheatCommand(currency, amount));
        world.Execute(new UnlockZoneLevelCommand(key));
        world.System<GateSystem>().OpenReadyGates();
    }
}
