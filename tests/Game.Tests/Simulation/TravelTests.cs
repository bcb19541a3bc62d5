using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Fog that is bought away, and ways that nobody walks, in the places of the game.</summary>
public class TravelTests
{
    static readonly Vector3 atTheFog = new(258, 0, 0);

    [Fact]
    public void A_cell_of_fog_is_paid_once_however_often_it_is_tapped() => WholeGame.Play([static game =>
    {
        var areas = game.Get<FogAreasModel>();
        var (fog, next) = (areas.Get("steps_fog"), new Vector3(274, 0, 0));
        Change(game, static game => game.Data.Currencies.Get("Money").Amount.Value = 10_000);
        Put(atTheFog);
        Assert.True(areas.IsCatchingLockedAtPosition(next));

        var box = ScreenLayers.Find("7.84K") ?? throw new InvalidOperationException("There is no price");
        for (var i = 0; i < 2; i++)
        {
            Input.PointerDown(0, new Vector2(box.MidX, box.MidY));
            Turn(0.02f);
            Input.PointerUp(0, new Vector2(box.MidX, box.MidY));
            Turn(0.02f);
        }

        Turn(0.5f);
        Assert.False(areas.IsCatchingLockedAtPosition(next));
        Assert.Equal(10_000 - 7_840, game.Get<CurrenciesModel>().Get("Money").Amount);
        Assert.Equal(FogAreaCellUnlockAvailabilityType.NotEnoughCurrency, fog.GetCellUnlockAvailability(12));
    }], content: "");

    [Theory]
    [InlineData("portal_door", "caves_biom", "World3")]
    [InlineData("caves_portal", null, "Default")]
    [InlineData("sledge", null, "Default")]
    public void A_journey_ends_at_its_place_in_one_step_and_the_load_keeps_its_share(string key, string? biom, string zone) => WholeGame.Play(
        [
            game =>
            {
                var (hero, teleport) = (game.Get<HeroesModel>().LocationPlayer, game.Get<TeleportsModel>().Get(key));
                Change(game, static game =>
                {
                    var load = game.Get<HeroesModel>().LocationPlayer.Data;
                    load.Cargo.Value = load.Currencies["Money"] = 5;
                });
                World.Default.InitiateFlow(new UseTeleportFlow(teleport)).Forget();
                while (teleport.UsedCount == 0) Turn(0.02f);
                Assert.Equal((biom, zone), (hero.BiomKey, game.Data.CurrentLocationZone.Value)); // in the same step in which it was counted
                Turn(2);
                Assert.InRange(Vector3.Distance(teleport.TargetPosition, hero.Position), 0, 1);
                Assert.Equal(5 / 10.0, (hero.CurrentCargo / hero.CargoSize).ToDoubleUnsafe(), 3);
                Assert.Null(ScreenLayers.Find("First")); // the cover is gone
            },
            game =>
            {
                var teleport = game.Get<TeleportsModel>().Get(key);
                Turn(0.5f);
                Assert.InRange(Vector3.Distance(teleport.TargetPosition, game.Get<HeroesModel>().LocationPlayer.Position), 0, 1);
                Assert.Equal((1, zone), (teleport.UsedCount, game.Data.CurrentLocationZone.Value));
            },
        ],
        content: "");

    [Fact]
    public void The_dead_do_not_travel() => WholeGame.Play([static game =>
    {
        var teleport = game.Get<TeleportsModel>().Get("sledge");
        Change(game, static game => game.Get<HeroesModel>().LocationPlayer.Data.Health.Value = 0);
        World.Default.InitiateFlow(new UseTeleportFlow(teleport)).Forget();
        Turn(3);
        Assert.Equal(0, teleport.UsedCount);
    }], content: "");

    static void Put(Vector3 place)
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = place });
        Turn(3);
    }

    static void Change(WholeGame game, Action<WholeGame> change)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) change(game);
        game.App.UserDataService.SaveUserData();
    }

    static void Turn(float seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(PlayedPlace.Step);
    }
}
