/*
 * Plays the game, deals damage to the player's hero through events and looks among the screen
 * layers for what the interface makes of it. The events are published for the next frame, so each
 * test turns some frames before it looks.
 */
namespace Grellix.Game.Tests;

public class DamageEffectTests
{
    [Fact]
    public void The_number_that_flies_off_is_what_all_blows_took_together() => WholeGame.Play([static game =>
    {
        var world = game.Get<World>();
        Assert.True(world.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        // Seven blows of 2 arrive in the same frame and must make one text, "-14", instead of
        // seven times "-2".
        for (var i = 0; i < 7; i++) world.PublishNextFrame(new HeroDamagedEvent(player, 2, visualEffect: true));
        TestInterface.Turn(5);
        Assert.NotNull(ScreenLayers.Find("-14"));
    }]);

    [Theory]
    [InlineData(50, true)]
    [InlineData(0, false)]
    public void The_edges_turn_red_and_a_bar_tells_what_is_left_unless_it_is_too_late(int health, bool isSeen) => WholeGame.Play([game =>
    {
        var world = game.Get<World>();
        Assert.True(world.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        using (game.App.UserDataService.Root.BeginTransactionScope()) player.Get<HeroComponent>().model.CurrentHealth = health;
        world.PublishNextFrame(new HeroDamagedEvent(player, 1, visualEffect: false));
        TestInterface.Turn(5);
        // At 50 health both layers must be there, at 0 neither.
        Assert.Equal((isSeen, isSeen), (ScreenLayers.Find("damageEffect") is not null, ScreenLayers.Find("playerHealth") is not null));
        TestInterface.Turn(60 * 10);
        Assert.Null(ScreenLayers.Find("damageEffect") ?? ScreenLayers.Find("playerHealth"));
    }]);
}
