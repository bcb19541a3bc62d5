/*
 * Each run sends at most one message: a lasting skin if one can be named, else a building in the
 * hero's land with enough cheap upgrades. Both searches share one set of keys, so the same runner
 * names nothing twice.
 */
namespace Grellix.Game;

/// <summary>Names a building whose upgrades the player has long been able to pay, and what the wardrobe sells for good as soon as he can. Their marks are seen only from nearby.</summary>
public readonly record struct TellOfUpgradesFlow : IFlow;

public sealed class TellOfUpgradesFlowRunner(UpgradesModel upgrades, HeroSkinsModel skins, ConstructionsModel constructions, StepFinder finder, GuidanceModel guidance, HeroesModel heroes, LocationsModel locations, World world) : IFlowRunner<TellOfUpgradesFlow>
{
    /// <summary>Fewer he finds when he comes by.</summary>
    const int Many = 4;

    const string Wardrobe = "hero_skins";

    /// <summary>Since the game was started.</summary>
    readonly HashSet<string> told = [ConstructionModel.HomeKey];

    public Task Execute(FlowContext context, TellOfUpgradesFlow flow)
    {
        // Skins are named only in the main location, once the wardrobe stands. Adding to the set
        // is the last test below, so a skin not yet for sale stays unmarked and can be named
        // later.
        if (constructions.TryGet(Wardrobe, out var wardrobe) && wardrobe is { IsActive: true, Lvl: > 0 } && locations.Current.IsMain)
            foreach (var skin in skins.Values)
                if (skin is { LastsForGood: true, IsForSale: true, UnlockConditionType: SkinUnlockConditionType.CanBePurchased } && told.Add(skin.Key))
                {
                    world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.WARDROBE_SELLS, LocalizationService.Localize(skin.Key), RewardUses.OfSkin(skin)));
                    return Task.CompletedTask;
                }

        var here = Lands.At(heroes.LocationPlayer.Position, locations.Current.Key);
        foreach (var row in upgrades.LocationValues)
        {
            // The home is in the set from the start, so it is never named here.
            if (!IsWaiting(row) || told.Contains(row.ConstructionModel.Key) || Lands.Of(row.ConstructionModel) != here) continue;
            var count = 0;
            foreach (var other in upgrades.GetUpgradesByConstruction(row.ConstructionModel.Key))
                if (IsWaiting(other)) count++;
            // With three waiting rows the building is passed over unmarked, and a later run counts
            // it again. With four it is named.
            if (count < Many) continue;
            told.Add(row.ConstructionModel.Key);
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.UPGRADES_WAIT, LocalizationService.Localize(row.ConstructionModel.Key), count));
            break;
        }

        return Task.CompletedTask;
    }

    /// <summary>
    /// Cheapness is judged beside the prices of his next step, or without any if there is none.
    /// </summary>
    bool IsWaiting(UpgradeModel row) => row is { HasConstruction: true, IsHardUpgrade: false, IsForSale: true, ConstructionModel: { IsActive: true, Lvl: > 0 } } && finder.IsCheap(row.UpgradePrices, guidance.Next?.Prices);
}
