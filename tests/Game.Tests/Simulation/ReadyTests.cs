/*
 * Checks what the player sees and hears while a building grows. The tests start from a kept game
 * with 5000 CaveMoney, and first open the queued drops and return to the first page, so that
 * nothing else covers the screen. Then they start the growth by command, by standing near, or by
 * tapping on the page, turn frames, and look at messages, labels or pages.
 */
namespace Grellix.Game.Tests;

public sealed class ReadyTests
{
    /// <summary>The line at the top speaks of another quest meanwhile.</summary>
    [Fact]
    public void Whoever_is_out_hunting_hears_that_he_can_grow() => WholeGame.Play([static game =>
    {
        // ToList takes a copy, so the drops may change while they are opened.
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        var said = new List<string>();
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, news =>
        {
            foreach (var one in news) said.Add(one.messageKey);
        });
        var cocoon = game.Get<ConstructionsModel>().Get("cocoon").Pos;
        // 40 away from the cocoon: he is to hear of it from afar.
        RoundWalk.Stand(cocoon + new System.Numerics.Vector3(40, 0, 0));
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_9", Track: true));
        World.Default.Execute(new StartConstructionProgressCommand("cocoon"));
        TestInterface.Turn(60);
        Assert.DoesNotContain(UiConstants.Messages.READY, said);
        // The clock jumps over the time of growing; the frames after it let the game notice.
        Clock.UtcNow = Clock.UtcNow.AddMinutes(20);
        TestInterface.Turn(120);
        // Exactly one message in all: a second one, or any other, fails too.
        Assert.Single(said, UiConstants.Messages.READY);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).Owning(5000, "CaveMoney"));

    /// <summary>It takes two seconds, and then a moment until the film has begun.</summary>
    [Fact]
    public void Nobody_is_told_to_tap_for_what_grows_by_itself() => WholeGame.Play([static game =>
    {
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        var cocoon = game.Get<ConstructionsModel>().Get("cocoon");
        var before = cocoon.Lvl;
        RoundWalk.Stand(cocoon.Pos - 14 * System.Numerics.Vector3.UnitZ);
        TestInterface.Turn(120);
        // Not awaited, since it needs the frames that the loop below turns.
        HeroGrowth.Begin(World.Default, cocoon.Key).Forget();
        for (var frame = 0; cocoon.Lvl == before && frame < 900; frame++)
        {
            TestInterface.Turn(1);
            // Looked at after each frame, so a label that shows for only one of them fails as
            // well.
            Assert.Equal((null, null), (ScreenLayers.Find("Grow now!"), ScreenLayers.Find("Ready! Tap to grow")));
        }

        // Also fails if the 900 frames ran out before it grew.
        Assert.Equal(before + 1, cocoon.Lvl);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).Owning(5000, "CaveMoney"));

    /// <summary>Its page has nothing more to offer then, and would only hide how it grows.</summary>
    [Fact]
    public void Whoever_has_paid_for_the_next_size_is_back_in_play() => WholeGame.Play([static game =>
    {
        foreach (var queued in game.Data.Drops.Dict.ToList()) World.Default.Execute(new OpenDropCommand(queued.Guid));
        game.App.FlowContext.RootNavigator.PopToFirst();
        World.Default.InitiateFlow(new OpenConstructionFlow("cocoon")).Forget();
        TestInterface.Await("Grow");
        TestInterface.Turn(60);
        TestInterface.Tap("Grow");
        TestInterface.Turn(60);
        // It grows, and only the first page is left.
        Assert.Equal((true, 1), (game.Get<ConstructionsProgressModel>().Get("cocoon").InProgress, game.App.FlowContext.RootNavigator.Count));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).Owning(5000, "CaveMoney"));
}
