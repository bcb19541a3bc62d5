using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What a creature does that has become fast.</summary>
public class FastCreatureTests
{
    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)] // it has caught something much better
    public void Hoppers_are_caught_in_passing_only_as_long_as_there_is_nothing_better(bool knowsGlimmers, bool catchesInPassing) => Play(new Vector3(-10, 0, 8), knowsGlimmers, (place, hero) =>
    {
        place.Hold(KeyCode.D);
        while (hero.Position.X < 52) place.Turn();
        Assert.Equal(catchesInPassing, hero.CurrentCargo > 0);

        place.Hold(KeyCode.A);
        while (hero.Position.X > 27) place.Turn();
        place.Hold();
        var before = hero.CurrentCargo;
        place.Wait(3);
        Assert.True(hero.CurrentCargo > before); // who stops among them wants them
    });

    [Theory]
    [InlineData(false, true)]
    [InlineData(true, false)]
    public void Who_reads_the_sign_of_the_market_doesnt_fill_the_load_with_hoppers_from_the_ring_beside_it(bool knowsGlimmers, bool catches) => Play(new Vector3(30, 0, 23), knowsGlimmers, (place, hero) =>
    {
        place.Wait(4);
        Assert.Equal(catches, hero.CurrentCargo > 0);
    });

    [Fact]
    public void A_short_push_leads_no_farther_than_at_first_and_a_long_one_uses_all_the_speed() => Play(new Vector3(-60, 0, 26), true, (place, hero) =>
    {
        Assert.True(place.World.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        Assert.True(hero.MovementSpeed > 1.5 * hero.Def.baseMoveSpeed);

        place.Hold(KeyCode.D);
        Assert.InRange(Go(0.1), 1.5, 3); // at first 2.2
        Go(0.3);
        Assert.Equal(hero.MovementSpeed.ToDoubleUnsafe() / 10, Go(0.1), 0.1);
        place.Hold();
        place.Turn(2);
        Assert.Equal(0, Go(0.1));

        double Go(double seconds)
        {
            var began = player.Get<PositionComponent>().position;
            place.Wait(seconds);
            return Vector3.Distance(began, player.Get<PositionComponent>().position);
        }
    });

    static void Play(Vector3 from, bool knowsGlimmers, Action<PlayedPlace, HeroModel> test) => OwnThread.Run(() =>
    {
        var beginning = new Beginning().With("upgrades", 6).With("burrow", 8).With("spring", 4).With(data =>
        {
            data.Units.Lookup.GetOrCreate("hopper", out _).CaughtOnce.Value = true;
            data.Units.Lookup.GetOrCreate("parcel", out _).CaughtOnce.Value = true; // a prize is no measure
            data.Units.Lookup.GetOrCreate("glimmer", out _).CaughtOnce.Value = knowsGlimmers;
        });
        using var place = new PlayedPlace(savedGame: beginning.Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Position = from;
        place.Enter("scenes/Main");
        place.Wait(1);
        test(place, hero);
    });
}
