/*
 * Picks the screen that belongs to a construction key and pushes it on the root navigator. The
 * runner first settles which key counts, then tries fixed keys, the models and at last the plain
 * construction menu, and returns the task of whichever it chose.
 */
namespace Grellix.Game;

/// <summary>Opens the screen of a construction: its popup, or one of its own.</summary>
public readonly record struct OpenConstructionFlow(string ConstructionKey) : IFlow;

public sealed class OpenConstructionFlowRunner(
    ProgressUpgradesModel progressUpgrades, ComputerItemsModel computerItems, ConstructionsModel constructions, ExchangersModel exchangers, ChainExchangersModel chainExchangers)
    : IFlowRunner<OpenConstructionFlow>
{
    public Task Execute(FlowContext context, OpenConstructionFlow flow)
    {
        // Followed for one step: if A names B, all the checks below test B, and what B itself
        // names is ignored. Null or empty keeps A.
        var key = constructions.Get(flow.ConstructionKey).OpenConstruction is { Length: > 0 } other ? other : flow.ConstructionKey;
        var navigator = context.RootNavigator;
        // The first match wins, so the order ranks the screens: a key with both a progress track
        // and an exchanger opens the upgrades.
        return key switch
        {
            "hero_skins" => context.InitiateFlow(new OpenSkinsMenuFlow()),
            CoreConstants.Artefacts.KETTLE => NavigatorRoutes.PushArtefactsMenu(navigator),
            _ when progressUpgrades.Values.Exists(track => track.ConstructionKey == key) => NavigatorRoutes.PushConstructionProgressUpgradesMenu(navigator, key),
            _ when computerItems.AllValues.Exists(item => item.Construction == key) => NavigatorRoutes.PushConstructionComputerMenu(navigator, key),
            _ when exchangers.TryGet(key, out _) => NavigatorRoutes.PushExchangerMenu(navigator, key),
            _ when chainExchangers.Values.Find(chain => chain.ConstructionKey == key) is { } chain => NavigatorRoutes.PushChainExchangerMenu(navigator, chain.Key),
            _ when constructions.Get(key).WorldUIKey == CoreConstants.WorldUIKeys.MEDAL_SHOP => NavigatorRoutes.PushMedalShopMenu(navigator, key, null),
            _ => NavigatorRoutes.PushConstructionMenu(navigator, key),
        };
    }
}
