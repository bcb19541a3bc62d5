/*
 * Prints for four stages of the game what is earned without the player and what special catches
 * are worth beside it. Run plays each in a thread of its own and prints the lines in fixed order
 * once all are done. Play measures over four minutes of game time.
 */
namespace Grellix.Bench;

/// <summary>What Gildfish and parcels bring, beside what helpers earn in a minute and what the game takes for the income.</summary>
static class GiftsBench
{
    const double Seconds = 240;

    public static void Run()
    {
        Measure.Repeats = false;
        var lines = new string[4];
        var threads = new[] { "Island", "Steps", "Frostcap", "Underroot" }.Select((name, i) => new Thread(() => lines[i] = Play(name))).ToList();
        threads.ForEach(static thread => thread.Start());
        threads.ForEach(static thread => thread.Join());
        foreach (var line in lines) Console.WriteLine(line);
    }

    static string Play(string name)
    {
        // Island is put together from building levels, the others are kept games.
        var beginning = name == "Island" ? new Beginning().With("upgrades", 10).With("black_market", 7).With("spring", 6).With("burrow", 8) : new Beginning(KeptGame.Read(name));
        using var place = new PlayedPlace(savedGame: beginning.Save());
        place.Enter("scenes/Main");
        // What comes in during these first 30 seconds isn't counted.
        place.Wait(30);
        var (money, units, hero) = (place.App.Get<CurrenciesModel>().Get("Money"), place.App.Get<UnitsModel>(), place.App.Get<HeroesModel>().LocationPlayer);
        var (before, began) = (money.TotalCollected, Clock.Time);
        place.Wait(Seconds);
        // Scaled to a minute by the time that really passed: 800 Coins in 240 seconds are 200.
        var earned = (money.TotalCollected - before) * 60 / (Clock.Time - began);
        var extra = hero.GetExtraCurrencyPercent("Money");
        return $"{name,-10} income as estimated {money.Gps:0}, without the player {earned:0} a minute; catches pay x{extra:0.00}; 12 Gildfish {units.Get("gildfish").CurrentCost["Money"] * extra * 12:0}, a parcel {units.Get("parcel").CurrentCost["Money"] * extra:0}";
    }
}
