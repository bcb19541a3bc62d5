namespace Grellix.Game;

/// <summary>Opens the screen of a construction: its popup, or one of its own.</summary>
public readonly record struct OpenConstructionFlow(string ConstructionKey) : IFlow;

/// <remarks>Screens of their own are opened by the features that they belong to, each in a file of its own. Where none is built, the popup opens.</remarks>
public sealed partial class OpenConstructionFlowRunner(ProgressUpgradesModel progressUpgrades, ComputerItemsModel computerItems, ConstructionsModel constructions)
    : IFlowRunner<OpenConstructionFlow>
{
    const string Skins = "hero_skins", Forge = "Ruzuv_forge";

    public Task Execute(FlowContext context, OpenConstructionFlow flow)
    {
        var key = constructions.Get(flow.ConstructionKey).OpenConstruction is { Length: > 0 } other ? other : flow.ConstructionKey;
        Task? screen = null;
        if (key == Skins) OpenSkins(context, ref screen);
        else if (key == Forge) OpenArtefacts(context, ref screen);
        else if (progressUpgrades.Values.Exists(track => track.ConstructionKey == key)) OpenProgressUpgrades(context, key, ref screen);
        else if (computerItems.AllValues.Exists(item => item.Construction == key)) OpenComputer(context, key, ref screen);
        return screen ?? NavigatorRoutes.PushConstructionMenu(context.RootNavigator, key);
    }

    partial void OpenSkins(FlowContext context, ref Task? screen);

    partial void OpenArtefacts(FlowContext context, ref Task? screen);

    partial void OpenProgressUpgrades(FlowContext context, string constructionKey, ref Task? screen);

    partial void OpenComputer(FlowContext context, string constructionKey, ref Task? screen);
}
