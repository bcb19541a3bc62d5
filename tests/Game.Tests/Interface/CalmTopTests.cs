/*
 * Plays the game with a prepared beginning and checks that what is shown on the screen keeps its
 * place: cards, the quest line, the collect button and notices. Each test hands WholeGame.Play one
 * step, which puts the player somewhere with RoundWalk.Stand, lets frames pass with
 * TestInterface.Turn and reads places with ScreenLayers.Find by a text or a name. The order
 * matters: a place is read once the card has had its frames to open, then comes the tap or change
 * under test, then the second reading. What lies higher on the screen has the smaller Top.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Below the line at the top stands one thing at most, and it stays where it is.</summary>
public sealed class CalmTopTests
{
    /// <summary>
    /// Standing at the first spot opens the card of "upgrades"; at the second the tests expect
    /// IsHunting within 600 frames.
    /// </summary>
    static readonly Vector3 atNest = new(-22, 0, 12), atHoppers = new(27, 0, 8);

    /// <summary>
    /// Only the money changes between the two readings of the text, so a shift of its place can
    /// come from nothing but the look of a card that can be paid.
    /// </summary>
    [Fact]
    public void A_card_is_as_high_whether_one_can_pay_or_not_and_stays_when_one_has_paid() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(atNest);
        TestInterface.Turn(90);
        // The nest begins at level 7, so its card announces what level 8 brings; that text serves
        // as the mark whose place is compared.
        var brings = LocalizationService.Localize("SIGN_NEXT_upgrades_8");
        var before = ScreenLayers.Find(brings);
        Assert.NotNull(before);
        // 5000 covers the 600 on the button that is tapped below.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get(CurrencyKeys.Money).Amount.Value = 5000;
        TestInterface.Turn(30);
        Assert.Equal(before, ScreenLayers.Find(brings));
        TestInterface.Tap("600");
        TestInterface.Turn(10);
        Assert.Equal(8, game.Get<ConstructionsModel>().Get("upgrades").Lvl);
        // After the purchase the card's name has to lie wholly between the middle of the screen
        // and the top of "Hold".
        Assert.True(ScreenLayers.Find(LocalizationService.Localize("upgrades")) is { } name && name.Top > ScreenLayers.Size.Y / 2 && name.Bottom < ScreenLayers.Find("Hold")!.Value.Top);
    }], content: "", beginning: new Beginning().With("upgrades", 7).With("black_market", 1));

    /// <summary>The level that he buys ends his quest. Whoever taps twice wants the next one, and each thing is still where it was.</summary>
    [Fact]
    public void A_reward_that_comes_while_a_card_is_open_is_taken_in_the_line_and_moves_nothing() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // Read before he walks to the nest, so the later comparisons also show that opening the
        // card did not move the line.
        var place = ScreenLayers.Find("QuestsToast");
        RoundWalk.Stand(atNest);
        TestInterface.Turn(90);
        var (line, nest, name) = (QuestReworkToastWidget.GlobalKey.Current!, game.Get<ConstructionsModel>().Get("upgrades"), LocalizationService.Localize("upgrades"));
        var (price, title) = (ScreenLayers.Find("costButton")!.Value, ScreenLayers.Find(name)!.Value);
        Assert.True(price.Top > place!.Value.Bottom);
        // The point is kept from before the first tap, so the second tap lands on the same spot
        // whatever the card shows there by then.
        var next = new Vector2(price.MidX, price.MidY);
        TestInterface.Tap(next);
        // Four seconds, frame by frame, so that even a short jump is caught. The index stands on
        // both sides of the comparison only to name the frame in a failure. The card's name may be
        // gone for a while, and then the line alone is checked.
        for (var i = 0; i < 240; i++)
        {
            TestInterface.Turn(1);
            Assert.Equal((i, place), (i, ScreenLayers.Find("QuestsToast"))); // no film takes him away either
            if (ScreenLayers.Find(name) is { } now) Assert.Equal((i, title.Left, title.Top), (i, now.Left, now.Top));
        }

        // Level 5 and one purchase make 6, and that ends the quest: its reward is ready but not
        // yet taken.
        Assert.Equal((6, true), (nest.Lvl, line.CanTake));
        TestInterface.Tap(next);
        TestInterface.Turn(30);
        // The second tap bought level 7 and did not take the reward, or Quest_5 would be finished
        // here.
        Assert.Equal((7, false), (nest.Lvl, game.Get<QuestsModel>().Get("Quest_5").IsFinished));
        for (var i = 0; i < 300 && !line.CanTake; i++) TestInterface.Turn(1); // first it says what he has bought
        // Taking it in the line finishes the quest and buys nothing: the level is still 7.
        TestInterface.Tap("Toast");
        TestInterface.Turn(10);
        Assert.Equal((7, true), (nest.Lvl, game.Get<QuestsModel>().Get("Quest_5").IsFinished));
    }], content: "", beginning: new Beginning().With("upgrades", 5).With("black_market", 1).With("spring", 1).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_3").Owning(100000, "Money").Doing("Quest_5"));

    /// <summary>What it makes now takes more words, and the price of the next level more room, or none.</summary>
    [Fact]
    public void What_a_pond_holds_is_collected_in_the_same_place_after_each_level() => WholeGame.Play([static game =>
    {
        var pond = game.Get<ConstructionsModel>().Get("pond");
        // He stands at four fifths of the radius from the middle, on the side of smaller z, and so
        // within the pond's reach.
        RoundWalk.Stand(pond.Pos - pond.Radius * 0.8f * Vector3.UnitZ);
        TestInterface.Turn(120);
        var before = ScreenLayers.Find("Collect")!.Value;
        // The loop goes on until the last level and relies on each command to raise Lvl. The 150
        // frames let the card settle before its button is read again.
        while (pond.Lvl < pond.MaxLvl)
        {
            World.Default.Execute(new UpgradeConstructionCommand(pond.Key, 1));
            TestInterface.Turn(150);
            var now = ScreenLayers.Find("Collect")!.Value;
            // Right is compared and not Left, so a longer text may widen the button to the left.
            // The level is equal on both sides and only tells at which one a failure came.
            Assert.Equal((pond.Lvl, MathF.Round(before.Top), MathF.Round(before.Right)), (pond.Lvl, MathF.Round(now.Top), MathF.Round(now.Right)));
        }
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("black_market", 3).With("spring", 6).With("pond", 1).After("Quest_0_1").After("Quest_1").After("Quest_2").Owning(1e9, "Money").Owning(1e9, "Caviar"));

    /// <summary>
    /// The quest is set back to not started while he stands 80 away, so the notice can be seen
    /// before he comes near; walking up to 14 must then be enough to take it.
    /// </summary>
    [Fact]
    public void What_is_new_at_a_home_is_taken_there_without_a_button() => WholeGame.Play([static game =>
    {
        var giver = game.Get<QuestGiversModel>().Get("raft");
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("raft").Pos - new Vector3(0, 0, 80));
        TestInterface.Turn(30);
        using (game.App.UserDataService.Root.BeginTransactionScope()) giver.Quest!.Data.QuestStarted.Value = false;
        Assert.Equal(QuestNotice.CanStart, giver.Notice);
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("raft").Pos - new Vector3(0, 0, 14));
        TestInterface.Turn(90);
        Assert.NotEqual(QuestNotice.CanStart, giver.Notice);
        // No text that offers a new quest is left on the screen either.
        Assert.Null(ScreenLayers.Find(LocalizationService.Localize("QUEST_NEW")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>There was a present for his first Puffer, and meanwhile he is warned.</summary>
    [Fact]
    public void What_has_come_waits_below_the_line_until_the_news_are_read() => WholeGame.Play([static _ =>
    {
        RoundWalk.Stand(atHoppers);
        for (var i = 0; i < 600 && !World.Default.System<ConstructionUiDynamicDataSystem>().IsHunting; i++) TestInterface.Turn(1);
        // Both are published for the next frame, so the present and the warning compete for the
        // place from the start.
        World.Default.PublishNextFrame(new FirstCatchPaidEventData("puffer", CurrencyKeys.Money, 100));
        World.Default.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.HEALTH_LOW));
        var warning = LocalizationService.Localize(UiConstants.Messages.HEALTH_LOW);
        var (warned, paid) = (0, 0);
        for (var i = 0; i < 900; i++)
        {
            TestInterface.Turn(1);
            var (isWarned, isPaid) = (UINotificationMessageView.IsAtTop && ScreenLayers.Find(warning) is not null, ScreenLayers.Find("First") is not null);
            // The frames 0 to 10 are exempt, as both may overlap while one makes way. After that a
            // single frame with both fails.
            if (i > 10) Assert.False(isWarned && isPaid);
            if (isWarned) warned++;
            if (isPaid) paid++;
        }

        // Without this the test would also pass if neither was shown. Of 900 frames the warning
        // needs more than one second and the present more than five.
        Assert.True(warned > 60 && paid > 300, $"{warned} and {paid} frames");
    }], content: "", beginning: new Beginning().With("upgrades", 7));

    /// <summary>Only its button waits until he is safe.</summary>
    [Fact]
    public void A_reward_stays_in_the_line_while_he_fights() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(300);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        var title = line.Title;
        Assert.Equal((true, true), (line.CanTake, line.QuestIsDone));
        // No frame passes between the flag and the check, so CanTake has to change at once while
        // title and QuestIsDone stay.
        game.Get<Ways>().IsInFight = true;
        Assert.Equal((title, false, true), (line.Title, line.CanTake, line.QuestIsDone));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>Around the creature is his prey, and a card lies over the stick.</summary>
    [Fact]
    public void Words_stand_at_the_top_while_he_hunts_or_reads_a_card_and_else_over_the_stick() => WholeGame.Play([static _ =>
    {
        var height = ScreenLayers.Size.Y;
        RoundWalk.Stand(atNest);
        TestInterface.Turn(300);
        Assert.InRange(Say(), 0, height / 4);
        // Ten seconds let the last warning go; otherwise the next search could find the old one in
        // its old place.
        TestInterface.Turn(600);
        // He still stands at the nest, so the card is closed by hand to get the case without card
        // or hunt.
        World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss();
        TestInterface.Turn(10);
        Assert.InRange(Say(), height / 2, height);
        TestInterface.Turn(600);
        RoundWalk.Stand(atHoppers);
        for (var i = 0; i < 600 && !World.Default.System<ConstructionUiDynamicDataSystem>().IsHunting; i++) TestInterface.Turn(1);
        Assert.InRange(Say(), 0, height / 4);

        // Publishes the warning, gives it ten frames to appear and returns its lower edge. The
        // bottom must lie in the upper quarter for "at the top", or in the lower half for "over
        // the stick".
        static float Say()
        {
            World.Default.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.HEALTH_LOW));
            TestInterface.Turn(10);
            return ScreenLayers.Find(LocalizationService.Localize(UiConstants.Messages.HEALTH_LOW))!.Value.Bottom;
        }
    }], content: "", beginning: new Beginning().With("upgrades", 7));
}
