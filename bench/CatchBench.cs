/*
 * Measures what catching costs: memory in frames where the tentacles hold on, and transactions of
 * the saved game while catches come in and when they are sold. One hero goes through these phases
 * in order, first slowed, then made very fast, then moved elsewhere. Each phase needs the state
 * that the one before has left.
 */
using System.Numerics;

namespace Grellix.Bench;

/// <summary>The creature in the middle of the glade's meadow, with tentacles for everybody.</summary>
static class CatchBench
{
    public static void Run()
    {
        using var place = new PlayedPlace("glade");
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Position = new Vector3(24, 0, -4);
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.RodsCount, 5, BoostInfos.Initial);
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CargoCapacity, 100, BoostInfos.Initial);
        using var weak = new LifetimeController();
        // Bound to a lifetime of its own, this brake on catching can be lifted by weak.End() while
        // the other boosts stay.
        hero.Boosts.RegisterAdditiveValue(weak.Lifetime, HeroParameter.CatchingSpeed, -29.9999, BoostInfos.Initial);
        place.Enter("scenes/Glade");
        place.Wait(5);
        Measure.AtMost(0, Measure.UsualBytes(() => place.Turn(), 600), "bytes for a frame in which eight tentacles hold on");

        var before = place.App.Saved.TransactionCount;
        weak.End();
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CatchingSpeed, 1000, BoostInfos.Initial);
        place.Wait(1);
        Measure.AtMost(10, place.App.Saved.TransactionCount - before, $"changes of the saved game in a second with {hero.CurrentCargo} catches");

        place.Wait(0.2); // the last catch is booked
        hero.Position = new Vector3(-22, 0, 22);
        place.Enter("scenes/Glade");
        // Counted afresh after entering, so that writes made by the entry itself do not count
        // towards the sale.
        before = place.App.Saved.TransactionCount;
        place.Wait(0.5);
        Measure.AtMost(1, place.App.Saved.TransactionCount - before, "change for a sale");
    }
}
