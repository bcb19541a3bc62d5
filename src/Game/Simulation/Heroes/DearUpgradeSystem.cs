namespace Grellix.Game;

/// <summary>New tentacles, and what takes the Gems of some evenings, are the dearest things for sale. Whoever has bought one is celebrated as soon as he has closed the page. He hears the number that the page has promised: tentacles that he has for a while don't count.</summary>
public sealed class DearUpgradeSystem(World world, UpgradesModel upgrades, HeroesModel heroes, TemplateCache templates, ISoundEffectService sounds) : GameSystem
{
    const string Tentacles = "RodsCount";
    const int ManyGems = 60;

    readonly EventStream<SpendCurrenciesOnUpgradeEvent> purchases = world.Events<SpendCurrenciesOnUpgradeEvent>();
    UpgradeModel? bought;

    public override void Update(float dt)
    {
        foreach (var purchase in purchases)
        {
            if (!upgrades.TryGet(purchase.upgradeKey ?? purchase.key, out var upgrade)) continue;
            if (upgrade.UpgradeDisplayKey == Tentacles || purchase.currencies.TryGetValue(CurrencyKeys.HardCurrency, out var gems) && gems >= ManyGems) bought = upgrade;
        }

        if (bought is null || App.Current.Navigator is not { Count: 1 } || heroes.LocationPlayerOrNone is not { } player) return;
        templates.Celebrate(player.Position, sounds);
        world.PublishNextFrame(bought.UpgradeDisplayKey == Tentacles
            ? new UINotificationMessageEventData(UiConstants.Messages.MORE_TENTACLES, HeroParameter.RodsCount.Whole(player.LastingBoosts.Get(HeroParameter.RodsCount, BoostTag.None)).ToFloatUnsafe())
            : new UINotificationMessageEventData(UiConstants.Messages.DEAR_UPGRADE, LocalizationService.Localize(bought.UpgradeDisplayKey), bought.Lvl));
        bought = null;
    }
}
