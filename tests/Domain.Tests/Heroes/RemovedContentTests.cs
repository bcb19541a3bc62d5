/*
 * Fills a save with references to a location, heroes, skins, a currency, a unit and a zone that
 * exist only in extra rows, then removes those rows and restarts. Afterwards defaults must stand
 * in for what is gone, the Money must still be there, the log must name each missing key, and
 * catching and selling must still work.
 */
namespace Grellix.Domain.Tests;

public sealed class RemovedContentTests
{
    [Fact]
    public void A_save_that_names_what_is_gone_starts_and_keeps_the_rest()
    {
        using var game = new PlayedGame("meadow",
            ("locations", """[{ key: "Moon", location_scene: "scenes/Main", home_construction: "upgrades", max_level: 1, level_exp: ["1"] }]"""),
            ("heroes", """
                ---
                key: "moon_grellix"
                location: "Minigame"
                rods_count: 1
                health: 5
                hero_type: "Player"
                ---
                key: "moon_bot"
                rods_count: 1
                health: 5
                """),
            ("hero_skins", """
                ---
                key: "Moon_Body"
                type: "PlayerBody"
                ---
                key: "Moon_Trail"
                type: "PlayerTrail"
                """),
            ("currencies", """[{ key: "Cheese" }]"""),
            ("units", """[{ key: "mouse", cost: { Cheese: 1 } }]"""),
            ("unit_zones", """[{ key: "crater", unit_key: "mouse", unit_count: 1 }]"""));
        game.Write(data =>
        {
            data.CurrentLocation.Value = data.DesiredLocation.Value = "Moon";
            data.Currencies.Get("Money").Amount.Value = 12;
            data.Heroes.HeroByGuid.Get("playerMinigame").HeroKey.Value = "moon_grellix";
            var player = data.Heroes.HeroByGuid.Get("player");
            player.ActiveBodySkin.Value = "Moon_Body";
            player.ActiveTrailSkin.Value = "Moon_Trail";
            player.Currencies["Cheese"] = 3;
            player.Currencies["Money"] = 4;
        });
        // The bot has to be created while the row of moon_bot still exists; after the restart its
        // guid leads to nobody.
        game.Execute(new CreateConfiguredBotCommand("bot", "moon_bot"));

        // The order matters: the rows go before the restart, and the capture starts before it too,
        // because the messages arise while the game loads the save.
        game.RemoveMoreRows();
        using var log = new LogCapture();
        game.Restart();

        var heroes = game.Get<HeroesModel>();
        Assert.Equal(("Main", "Default_Body", "Sparks"), (game.Get<LocationsModel>().Current.Key, heroes.LocationPlayer.ActiveBodySkin, heroes.LocationPlayer.ActiveTrailSkin));
        Assert.Equal(["Money"], heroes.LocationPlayer.CurrentCurrencies.Keys);
        Assert.Equal("grellix_minigame", heroes.MinigamePlayer.Key);
        Assert.False(heroes.TryGetByGuid("bot", out _));
        Assert.Equal(12, game.Data.Currencies.Get("Money").Amount.Value.Value);
        Assert.All(["Moon", "Moon_Body", "Moon_Trail", "moon_grellix", "bot", "Cheese", "mouse", "crater"], gone => Assert.Contains(log.Messages, line => line.Contains(gone)));

        game.Execute(new CatchUnitByHeroCommand("player", "meadow", default));
        game.Execute(new SaleCargoHeroCommand("player", "upgrades"));
        // The sale raises the Money from 12 to 23. The cargo had 4 Money written into the save
        // before the catch added to it.
        Assert.Equal(23, game.Data.Currencies.Get("Money").Amount.Value.Value);
    }
}
