namespace Grellix.Game;

/// <summary>New tentacles are the dearest thing that the nest sells. Whoever has bought some is celebrated as soon as no page hides him.</summary>
public sealed class NewTentaclesSystem(World world, UpgradesModel upgrades, HeroesModel heroes, TemplateCache templates, ISoundEffectService sounds) : GameSystem
{
    const string Tentacles = "RodsCount";

    readonly EventStream<SpendCurrenciesOnUpgradeEvent> purchases = world.Events<SpendCurrenciesOnUpgradeEvent>();
    bool isDue;

    public override void Update(float dt)
    {
        foreach (var purchase in purchases)
            isDue |= purchase.upgradeKey is { } key && upgrades.TryGet(key, out var upgrade) && upgrade.UpgradeDisplayKey == Tentacles;
        if (!isDue || App.Current.Navigator is not { Count: 1 } || heroes.LocationPlayerOrNone is not { } player) return;
        isDue = false;
        sounds.PlayOneShot(SoundKeys.PlanetWon);
        templates.ThrowConfetti(player.Position);
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.MORE_TENTACLES, player.RodsCount.ToFloatUnsafe()));
    }
}
