using System.Numerics;

namespace Grellix.Game.Tests;

public class AwayTests
{
    [Fact]
    public void After_a_night_all_open_zones_are_full_and_nothing_else_has_changed() => OwnThread.Run(() =>
    {
        byte[] saved;
        var (money, load) = (BigDouble.Zero, BigDouble.Zero);
        using (var place = new PlayedPlace())
        {
            place.Enter("scenes/Main");
            new SimulatedPlayer(place).Play(150);
            (money, load) = (place.App.Get<CurrenciesModel>().Get("Money").Amount, place.App.Get<HeroesModel>().LocationPlayer.CurrentCargo);
            saved = place.Save();
        }

        Clock.UtcNow += TimeSpan.FromHours(8);
        using var morning = new PlayedPlace(savedGame: saved);
        morning.App.Write(static data => data.Heroes.HeroByGuid["player"].Position.Value = new Vector3(80, 0, -55)); // nothing to catch or sell there
        morning.Enter("scenes/Main");
        morning.Wait(1);
        var zones = morning.App.Get<UnitZonesModel>().LocationValues.FindAll(static zone => zone.IsActive);
        Assert.Equal(4, zones.Count);
        Assert.All(zones, static zone => Assert.Equal(zone.MaxUnitCount, zone.ActiveUnitCount));
        Assert.Equal((money, load), (morning.App.Get<CurrenciesModel>().Get("Money").Amount, morning.App.Get<HeroesModel>().LocationPlayer.CurrentCargo));
    });
}
