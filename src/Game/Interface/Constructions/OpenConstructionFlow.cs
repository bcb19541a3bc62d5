namespace Grellix.Game;

/// <summary>Opens the screen of a construction: its popup, or one of its own.</summary>
public readonly record struct OpenConstructionFlow(string ConstructionKey) : IFlow;

public sealed class OpenConstructionFlowRunner(ProgressUpgradesModel progressUpgrades, ComputerItemsModel computerItems, ConstructionsModel constructions)
    : IFlowRunner<OpenConstructionFlow>
{
    public Task Execute(FlowContext context, OpenConstructionFlow flow)
    {
        var key = constructions.Get(flow.ConstructionKey).OpenConstruction is { Length: > 0 } other ? other : flow.ConstructionKey;
        var navigator = context.RootNavigator;
        return key switch
        {
            "hero_skins" => context.InitiateFlow(new OpenSkinsMenuFlow()),
            "Ruzuv_forge" => NavigatorRoutes.PushArtefactsMenu(navigator),
            _ when progressUpgrades.Values.Exists(track => track.ConstructionKey == key) => NavigatorRoutes.PushConstructionProgressUpgradesMenu(navigator, key),
            _ when computerItems.AllValues.Exists(item => item.Construction == key) => NavigatorRoutes.PushConstructionComputerMenu(navigator, key),
            _ => NavigatorRoutes.PushConstructionMenu(navigator, key),
        };
    }
}
