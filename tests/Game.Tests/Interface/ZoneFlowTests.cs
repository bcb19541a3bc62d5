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
        var (zone, gems) = (game.Get<UnitZonesModel>().Get("pool"), game.Data.Currencies.Get("HardCurrency").Amount);
        game.App.ExecuteWithTransaction(new OpenCurrencyDropCommand(Drop.BigDouble("currency", "HardCurrency", 10)));
        game.App.ExecuteWithTransaction(new ConvertUnitToTimerUnitZoneCommand("pool"));
        Turn(2);
        Assert.Equal((true, 2), (zone.IsGlobalCleared, zone.GlobalTimerSkipCost)); // a Gem for five minutes

        var asked = game.App.FlowContext.InitiateFlow(new SkipUnitZoneGlobalTimerFlow("pool", WithConfirmation: true), checkSingle: true);
        Turn(1);
        Assert.True(asked.Done());
        Assert.NotNull(ScreenLayers.Find("They are resting"));
        TestInterface.Tap("2");
        game.App.FlowContext.InitiateFlow(new SkipUnitZoneGlobalTimerFlow("pool", WithConfirmation: false), checkSingle: true).Done();
        Turn(2);
        Assert.Null(ScreenLayers.Find("They are resting"));
        Assert.Equal((8, 1), (gems.Value.Value.RoundToIntUnsafe(), zone.ActiveUnitCount));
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
