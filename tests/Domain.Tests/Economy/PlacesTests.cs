/*
 * Drives reactors, booster spawners and cards by commands and reads their effects from the purse,
 * the hero and the formulas. Reactors and spawners have phases, so their commands work only in
 * order and after the right waiting time. Some commands refuse with an InvalidOperationException,
 * others only write to the log, which LogCapture collects for the assertions. After a Restart the
 * models are fetched from the game again.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

/// <summary>What reaches into the places: reactors, boosters and cards.</summary>
public class PlacesTests
{
    [Fact]
    public void A_reactor_pays_once_for_each_start_and_never_fails_three_times() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        game["Money"] = game["Ore"] = 1000;
        var (starts, successes, misses) = (0, 0, 0);
        for (; starts < 40; starts++)
        {
            var reactor = game.Get<ReactorsModel>().MainReactor;
            game.Execute(new StartReactorCommand("Reactor_1"));
            game.Wait(300);
            // Restarts once between the phases, so a loaded game must still know that the second
            // phase is due.
            if (starts == 5) game.Restart();
            Assert.Throws<InvalidOperationException>(() => game.Execute(new StartReactorCommand("Reactor_1"))); // the second phase waits
            game.Execute(new StartSecondPhaseReactorCommand("Reactor_1"));
            Assert.Throws<InvalidOperationException>(() => game.Execute(new StartSecondPhaseReactorCommand("Reactor_1")));
            Assert.Throws<InvalidOperationException>(() => game.Execute(new StartReactorCommand("Reactor_1"))); // it has to rest
            game.Wait(300);
            Assert.True(game.Get<UnitZonesModel>().Get("hopper").WaitToSpawn);
            // Counts misses in a row. The range below allows two, so the third try has to succeed.
            misses = game.Data.Reactors.Get("Reactor_1").Result.Value ? 0 : misses + 1;
            if (misses == 0) successes++;
            Assert.InRange(misses, 0, 2);
        }

        // With at most two misses before a success, 40 starts can't bring fewer than 13. At a
        // quarter, and a sure third try, a success takes about 2.3 starts on average, which makes
        // about 17.
        Assert.InRange(successes, 13, 28); // with a chance of a quarter
        game.OpenDrops();
        // 40 starts took 400 Money and 200 Ore, 10 and 5 for each, so the refused starts in the
        // loop cost nothing.
        Assert.Equal((600, 800, 7 * successes, 1), (game["Money"], game["Ore"], game["HardCurrency"], game.Formula("Reactor_1_Started")));
    });

    [Fact]
    public void Chances_of_a_reactor_can_be_raised() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var stability = game.Get<ReactorProbabilitiesModel>().Get("Stability");
        game.Write(data => data.Upgrades.Get("Shielding").Lvl.Value = 1);
        // One level of Shielding is enough to make Stability certain.
        Assert.Equal(100, stability.Probability);
    });

    [Fact]
    public void A_booster_is_paid_once_and_works_for_its_time() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        using var log = new LogCapture();
        var spawners = game.Get<BoostersSpawnsModel>();
        var (spawner, booster, hero) = (spawners.Get("Pond"), game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed"), game.Get<HeroesModel>().Player);
        Assert.Equal(["Pond"], spawners.GetCanBeStartedSpawns().Select(place => place.Key));
        game.Execute(new StartBoosterSpawnerCommand("Pond"));
        game.Execute(new SpawnBoosterSpawnerCommand("Pond", Vector3.One));
        Assert.False(spawners.IsExpired(spawner));

        game["HardCurrency"] = 4;
        game.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand("Pond", true, false));
        // The price is 5, so 4 buy nothing: the purse, the booster and the hero stay as they were,
        // and the refusal is only logged.
        Assert.Equal((4, false, 4), (game["HardCurrency"], booster.IsActivated, hero.MovementSpeed));
        game["HardCurrency"] = 12;
        game.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand("Pond", true, false));
        game.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand("Pond", true, false));
        // 12 less one price of 5 leaves 7. The second command finds the booster claimed and takes
        // nothing.
        Assert.Equal((7, true, 8), (game["HardCurrency"], booster.IsActivated, hero.MovementSpeed));
        Assert.Equal(["Not enough currency HardCurrency", "Booster Pond was claimed already"], log.Messages);

        game.Execute(new ActivateTimedLimitedBoosterCommand(booster)); // it isn't doubled again
        Assert.Equal((8, 1), (hero.MovementSpeed, game.Formula("BoosterActive_Boost_Move_Speed")));

        // Away for 30 seconds after 50. Nobody has told that the game is left.
        game.Wait(50);
        // The booster counts its own seconds, and Wait alone doesn't feed them: had it done so,
        // more than 80 would come out below.
        booster.AddTime(50);
        // Has to come before the clock moves, since the absence is measured from the time saved
        // here.
        game.Execute(new SaveBoostersTimeCommand());
        Clock.UtcNow = Clock.UtcNow.AddSeconds(30);
        game.Restart();
        booster = game.Get<TimedLimitedBoostersModel>().GetActiveBoosters().Single();
        game.Execute(new ActivateTimedLimitedBoosterCommand(booster));
        // 50 seconds played and 30 away make 80, which is 20 more than the booster's 60.
        Assert.Equal((80f, -20, true), (booster.ActiveTime, booster.RemainingTimeInSeconds, booster.IsExpiredByTime));
        // Expiry by itself isn't what the speed is checked after: the command ends the booster,
        // and then the hero is back at 4.
        game.Execute(new DeActivateTimedLimitedBoosterCommand(booster.Key));
        Assert.Equal(4, game.Get<HeroesModel>().Player.MovementSpeed);

        game.Execute(new ExpiredBoosterSpawnerCommand("Pond"));
        Assert.Empty(game.Get<BoostersSpawnsModel>().GetCanBeStartedSpawns());
        // The spawner rests after it has expired and can be started again after 300 seconds at the
        // latest.
        game.Wait(300);
        Assert.Single(game.Get<BoostersSpawnsModel>().GetCanBeStartedSpawns());

        // A video pays for all of it.
        game.Execute(new StartBoosterSpawnerCommand("Pond"));
        game.Execute(new SpawnBoosterSpawnerCommand("Pond", Vector3.One));
        // With this flag set to true the activation leaves the purse alone, whereas false took the
        // price of 5 above.
        game.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand("Pond", true, RemoveCurrency: true));
        Assert.Equal((7, 8), (game["HardCurrency"], game.Get<HeroesModel>().Player.MovementSpeed));
    });

    [Fact]
    public void Parts_of_a_card_pay_for_its_levels() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        using var log = new LogCapture();
        var card = game.Get<CardsModel>().Get("Strong");
        Assert.Equal((CardAvailability.Locked, 3), (card.CardAvailability, card.LevelParts));
        game.Execute(new AddCardPartsCommand("Strong", 8));
        game.Execute(new UpgradeCardCommand("Strong")); // no money
        game["Money"] = 5;
        Assert.Equal(CardAvailability.FirstUnlocked, card.CardAvailability);
        // Of the 8 parts the first level takes 3 and the second 4. The third upgrade finds only 1
        // left and is refused.
        for (var i = 0; i < 3; i++) game.Execute(new UpgradeCardCommand("Strong"));

        // Two levels cost 2 Money in all, and neither refused upgrade took any.
        Assert.Equal((2, 1, 3), (card.Level, card.CurrentParts, game["Money"]));
        Assert.Equal(["Upgrade is not available", "Not enough Strong parts"], log.Messages);
        Assert.Equal(["CatchingSpeed 2 3", "Health 2 3"], card.GetUpgradeAttributes().Select(line => $"{line.parameter} {line.currentValue} {line.nextValue}"));
    });

    [Fact]
    public void A_pack_shares_its_parts_out_among_fitting_cards() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var def = new CardPackDropDef
        {
            key = "pack",
            requireLevel = true,
            anyLocation = true,
            drops = [new CardDropVariant { rarity = CardRarity.Common, count = new("20") }, new CardDropVariant { rarity = CardRarity.Rare, count = new("20") }],
        };
        var drop = game.Execute(new BuildDropCommand(def), default(Drop));
        // Two variants of 20 parts are asked for, but only one finds a fitting card. The other
        // yields nothing, and its 20 aren't added to Strong.
        Assert.Equal("[Drop: type=lootbox, key=pack, lootBoxDrops=[Drop: type=card, key=Strong, intAmount=20]]", drop.ToString());
    });

    [Fact]
    public void A_timed_card_runs_longer_when_it_comes_again() => OwnThread.Run(() =>
    {
        using var game = new EconomyGame();
        var (card, hero) = (game.Get<TimedCardsModel>().Get("Rush"), game.Get<HeroesModel>().Player);
        game.Execute(new TimedCardActivateCommand("Rush"));
        game.Wait(3000);
        game.Execute(new TimedCardActivateCommand("Rush"));
        // A run lasts 3600 seconds. 600 were left when the card came again, and 600 + 3600 makes
        // 4200, while the boost stays at 2 and isn't doubled.
        Assert.Equal((4200f, 2, "x2", ""), (card.SecondsToDeactivation, hero.CatchingSpeed, card.GetVisualText(1), card.GetVisualText(2)));
        // 4199 of the 4200 seconds are enough for the card to count as expired.
        game.Wait(4199);
        Assert.True(card.IsActiveButExpired);
        game.Execute(new TimedCardDeactivateCommand("Rush"));
        Assert.Equal(1, hero.CatchingSpeed);
    });
}
