/*
 * Plays three interface flows in a running game: a giant called to a zone, a paid skip of a zone's
 * rest, and an advert that opens a box. Play starts the game with the arena content, lets two
 * seconds pass and hands it to the test. The tests start a flow, let time pass with Turn, and then
 * compare the screen with the models. Flows started without a Turn between them meet before a
 * further frame, which is how double taps are tried.
 */
namespace Grellix.Game.Tests;

public class ZoneFlowTests
{
    /// <summary>The flow must end, or no other could ever start.</summary>
    [Theory]
    [InlineData("drum", true)]
    [InlineData("island", false)] // nobody can get there
    public void A_giant_is_called_and_the_input_is_free_afterwards(string zone, bool comes) => Play(game =>
    {
        var called = game.App.FlowContext.InitiateFlow(new SpawnBossFlow(zone), checkSingle: true);
        Turn(8);
        Assert.Equal(comes, ScreenLayers.Find("Grumble comes!") is not null);
        if (comes) TestInterface.Tap("Grumble comes!");
        Turn(4);
        Assert.True(called.Done());
        Assert.True(game.App.IsFlowExecutionAllowed());
        Assert.True(game.Get<UnitZonesModel>().Get(zone).Unit.CanGoToIdle);
        Assert.False(game.Get<HeroesModel>().LocationPlayer.entity.Has<BlockUserInputMarker>());
    });

    [Fact]
    public void A_skipped_wait_is_paid_once() => Play(game =>
    {
        // Both objects are kept and read again later, so the asserts below see the balance and the
        // units as they are then.
        var (zone, gems) = (game.Get<UnitZonesModel>().Get("pool"), game.Data.Currencies.Get("HardCurrency").Amount);
        game.App.ExecuteWithTransaction(new ConvertUnitToTimerUnitZoneCommand("pool"));
        Turn(2);
        Assert.Equal((true, 2), (zone.IsGlobalCleared, zone.GlobalTimerSkipCost)); // a Gem for five minutes

        var asked = game.App.FlowContext.InitiateFlow(new SkipUnitZoneGlobalTimerFlow("pool", WithConfirmation: true), checkSingle: true);
        Turn(1);
        Assert.True(asked.Done());
        TestInterface.Tap("2");
        Turn(1);
        Assert.True(ScreenLayers.Find("They are resting") is not null && ScreenLayers.Find("2 to go") is not null); // who can't pay stays, and knows why

        game.App.ExecuteWithTransaction(new OpenCurrencyDropCommand(Drop.BigDouble("currency", "HardCurrency", 10)));
        Assert.True(game.App.Navigator!.Back()); // he has read it
        Turn(1);
        Assert.True(game.App.Navigator!.Back()); // not now
        Turn(1);
        // Still all 10: neither the tap without enough Gems nor leaving the page has taken
        // anything.
        Assert.Equal((10, true), (gems.Value.Value.RoundToIntUnsafe(), game.App.IsFlowExecutionAllowed()));
        game.App.FlowContext.InitiateFlow(new SkipUnitZoneGlobalTimerFlow("pool", WithConfirmation: true), checkSingle: true).Forget();
        Turn(1);
        TestInterface.Tap("2");
        // The tap and this second skip come without a frame between them. One of them may pay: 10
        // - 2 = 8, where two payments would leave 6.
        game.App.FlowContext.InitiateFlow(new SkipUnitZoneGlobalTimerFlow("pool", WithConfirmation: false), checkSingle: true).Done();
        Turn(2);
        Assert.Null(ScreenLayers.Find("They are resting"));
        Assert.Equal((8, 1), (gems.Value.Value.RoundToIntUnsafe(), zone.ActiveUnitCount));
    });

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // closed before its end
    public void One_advert_opens_a_box_and_pays_at_once(bool isWatched) => Play(game =>
    {
        var (adverts, coins) = (0, game.Get<CurrenciesModel>().Get("Money"));
        // The tuple counts the advert and picks the answer in one expression; the panel gets
        // Item2.
        ProgramPanels.AnswerInAdvance = _ => (adverts++, isWatched ? PanelAnswer.TimeIsUp : PanelAnswer.No).Item2;
        var box = World.Default.System<UnitFocusSystem>().GetFocusUnit("parcel");
        box.Get<UnitAdBlockedMarker>().promised = 1e6; // he earned more as he read its sign
        for (var tap = 0; tap < 2; tap++) World.Default.InitiateFlowOfTap(new UnitAdUnlockFlow("parcel", box)).Forget();
        Turn(1);
        // A watched advert opens the box, so the second tap shows no other. One that was closed
        // leaves it shut, and the second tap asks again, which makes two.
        Assert.Equal((isWatched, isWatched ? 1 : 2), (coins.Amount >= 1e6, adverts));
        Assert.Equal(isWatched, !box.IsAlive || !box.Has<UnitAdBlockedMarker>());
        Assert.Equal((true, false), (game.App.IsFlowExecutionAllowed(), TimeScale.IsPaused));
    });

    static void Play(Action<WholeGame> test) => WholeGame.Play([game =>
    {
        Turn(2);
        test(game);
    }], content: "arena");

    static void Turn(double seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(1 / 60d);
    }
}
