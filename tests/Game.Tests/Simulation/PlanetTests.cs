namespace Grellix.Game.Tests;

public class PlanetTests
{
    [Fact]
    public void A_planet_is_played_from_the_pad_to_the_next_one() => WholeGame.Play([static game =>
    {
        var player = new PlanetPlayer(game);
        var run = player.Play(0);
        Assert.StartsWith("WON", run);
        Assert.Contains("minigame_choose_upgrade_popup", run);
        for (var i = 0; i < 300; i++) Frame.Turn(PlayedPlace.Step);

        var (heroes, currencies) = (game.Get<HeroesModel>(), game.Get<CurrenciesModel>());
        Assert.Equal("minigame_skirmora_selection_popup", game.App.FlowContext.RootNavigator.Top.Name);
        Assert.Equal((game.Get<TeleportsModel>().Get("teleport_home").TargetPosition, 1f), (heroes.LocationPlayer.Position, TimeScale.Value));
        Assert.Equal((11, 1), (currencies.Get(CurrencyKeys.MinigameTicket).Amount.RoundToIntUnsafe(), game.Get<MinigameEventsModel>().Get("Event_Sky_1").PlanetsFinished));
        Assert.Empty(heroes.MinigamePlayer.CurrentCurrencies);
        Assert.Empty(game.Warnings);
    }], content: "", beginning: PlanetPlayer.Beginning());
}
