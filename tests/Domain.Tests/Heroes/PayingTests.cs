/*
 * Runs one purchase scenario twice, once for unlocking the zone lair and once for buying the skin
 * Fancy_Body: first with too little HardCurrency, then with enough, then a second time. Give
 * overwrites both balances, Buy executes the command and takes an empty log as success, and Purse
 * reads the balances back.
 */
namespace Grellix.Domain.Tests;

public sealed class PayingTests
{
    public static TheoryData<string> Purchases => ["zone", "skin"];

    [Theory]
    [MemberData(nameof(Purchases))]
    public void A_purchase_is_refused_when_the_second_currency_is_short_and_paid_only_once(string purchase)
    {
        using var game = new PlayedGame("meadow");
        Give(100, 1);
        Buy(succeeds: false);
        Assert.Equal((100, 1), Purse());

        Give(100, 10);
        Buy(succeeds: true);
        var afterwards = Purse();
        // From 100 and 10 the zone takes 20 Money and 3 HardCurrency, the skin 30 and 2.
        Assert.Equal(purchase == "zone" ? (80, 7) : (70, 8), afterwards);
        Buy(succeeds: purchase == "zone"); // the second skin is refused, the second unlocking is nothing to do
        Assert.Equal(afterwards, Purse());

        if (purchase == "skin")
        {
            // A bought skin lies in a drop first. It stays locked until that drop is opened, which
            // also puts it on the main player.
            Assert.False(game.Get<HeroSkinsModel>().Get("Fancy_Body").IsUnlocked);
            game.Execute(new OpenDropCommand(game.Data.Drops.First.Guid));
            Assert.Equal(("Fancy_Body", true), (game.Get<HeroesModel>().MainPlayer.ActiveBodySkin, game.Data.Drops.IsEmpty));
        }
        else Assert.True(game.Get<UnitZonesModel>().Get("lair").IsUnlocked);

        void Buy(bool succeeds)
        {
            using var log = new LogCapture();
            if (purchase == "zone") game.Execute(new UnlockUnitZoneCommand("lair"));
            else game.Execute(new PurchaseHeroSkinCommand("Fancy_Body"));
            Assert.Equal(succeeds, !log.Messages.Any());
        }

        void Give(int money, int gems) => game.Write(data =>
        {
            data.Currencies.Get("Money").Amount.Value = money;
            data.Currencies.Get("HardCurrency").Amount.Value = gems;
        });

        (int, int) Purse() => (Amount("Money"), Amount("HardCurrency"));

        int Amount(string currency) => game.Data.Currencies.Get(currency).Amount.Value.Value.RoundToIntUnsafe();
    }
}
