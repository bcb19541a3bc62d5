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

    /// <summary>Every end takes the one way home.</summary>
    [Theory]
    [InlineData("won", 0, 1, 11, 6)]
    [InlineData("won as the last", 2, 3, 7, 18)]
    [InlineData("won when its time is up", 0, 1, 11, 3)]
    [InlineData("fallen", 0, 0, 10, 0)]
    [InlineData("fallen twice", 0, 0, 10, 0)]
    [InlineData("quit", 1, 1, 8, 0)]
    public void However_a_run_ends_he_is_at_home_with_his_hands_free_and_paid_once(string how, int planet, int won, int tickets, int paid) => WholeGame.Play([game =>
    {
        var (player, heroes, currencies) = (new PlanetPlayer(game), game.Get<HeroesModel>(), game.Get<CurrenciesModel>());
        Assert.True(player.Fly(planet));
        var gems = currencies.Get(CurrencyKeys.HardCurrency).Amount;
        using (game.App.UserDataService.Root.BeginTransactionScope()) heroes.MinigamePlayer.Data.Currencies["Metall1"] = 2; // a giant was caught
        var runs = World.Default.System<MinigamesSystem>();
        if (planet > 0) PlanetPlayer.TapWhenThere("Decline");
        PlanetPlayer.TurnUntil(() => TimeScale.Value == 1);
        if (how.EndsWith("time is up")) Clock.UtcNow = Clock.UtcNow.AddHours(45);
        Frame.Turn(PlayedPlace.Step);

        if (how.StartsWith("won"))
        {
            runs.FinishGame();
            while (PlanetPlayer.TapWhenThere("Go on") && game.Data.IsPlayingGalaxySkirmora)
            {
            }
        }
        else if (how.StartsWith("fallen"))
        {
            if (how.EndsWith("twice")) // a scene helps once
            {
                World.Default.PublishNextFrame(new HeroDamageRequestedEvent(heroes.MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false));
                Assert.True(PlanetPlayer.TapWhenThere("Go on"));
                Assert.True(PlanetPlayer.TurnUntil(() => !heroes.MinigamePlayer.IsDead && TimeScale.Value == 1));
            }

            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(heroes.MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false));
            Assert.True(PlanetPlayer.TapWhenThere("Give up"));
            PlanetPlayer.TapWhenThere("Go on");
        }
        else
        {
            World.Default.InitiateFlow(new OpenMinigameQuitPopupFlow(), checkSingle: false).Forget();
            Assert.True(PlanetPlayer.TapWhenThere("Leave"));
        }

        Assert.True(PlanetPlayer.TurnUntil(() => !game.Data.IsPlayingGalaxySkirmora), game.App.FlowContext.RootNavigator.Top.Name);
        while (PlanetPlayer.TapWhenThere("Go on"))
        {
        } // milestones pay, too

        Assert.Equal((1f, false, won, tickets), (
            TimeScale.Value, heroes.LocationPlayer.entity.Has<BlockUserInputMarker>(), game.Get<MinigameEventsModel>().Get("Event_Sky_1").PlanetsFinished, currencies.Get(CurrencyKeys.MinigameTicket).Amount.RoundToIntUnsafe()));
        Assert.Equal(how == "quit" ? 0 : 2, currencies.Get("Metall1").Amount.RoundToIntUnsafe());
        Assert.Equal(paid, (currencies.Get(CurrencyKeys.HardCurrency).Amount - gems).RoundToIntUnsafe());
        Assert.Equal(1, World.Default.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build().Count);
    }], content: "", beginning: PlanetPlayer.Beginning(won: planet));
}
