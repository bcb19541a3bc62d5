/*
 * Checks what mines and research earn and spend as time passes, whether the game is closed, the
 * clock jumps or frames go by. The local Play runs sessions built with After and sets Clock.UtcNow
 * before each to the end of the last one plus the given seconds, which may be negative. Other
 * tests call WholeGame.Play with one session and a Beginning that sets buildings, upgrades and
 * quests. Inside a session, Frame.Turn(60) passes a minute in one frame, while the local Turn
 * passes a few frames so that commands and written data take effect before they are read.
 */
namespace Grellix.Game.Tests;

/// <summary>What mines and research have done when the player comes back.</summary>
[Trait("Pace", "long"), Trait("Minutes", "10")]
public class AbsenceTests
{
    /// <summary>
    /// In seconds, as After and Frame.Turn take them.
    /// </summary>
    const double Hour = 3600, Day = 24 * Hour;

    /// <summary>Whoever has three levels of some research saves Ink for his goal.</summary>
    const string Known = "Star_Lore";

    /// <summary>The pond makes 2.5 a minute, and 1,200 fill it.</summary>
    [Theory]
    [InlineData(60, 2.5)]
    [InlineData(Hour, 150)]
    [InlineData(8 * Hour, 1200)]
    [InlineData(3650 * Day, 1200)]
    [InlineData(-Hour, 0)]
    [InlineData(-365 * Day, 0)]
    public void A_mine_holds_what_the_time_was_worth(double seconds, double expected)
    {
        // The third session starts with no time in between and must find the same amount: opening
        // the game again may not pay the absence twice.
        Play(After(0, static game => Build(game, "pond")), After(seconds, Check), After(0, Check)); // closed
        // The same span once more with the game left open. An hour is worth 60 × 2.5 = 150, eight
        // hours just fill the pond, and a clock that went back gives 0.
        Play(After(0, game =>
        {
            Build(game, "pond");
            Clock.UtcNow = Clock.UtcNow.AddSeconds(seconds); // the computer slept
            Turn(5);
            Check(game);
        }));

        // The tolerance of 0.1 covers the few frames that are turned around the span; at 2.5 a
        // minute they add very little.
        void Check(WholeGame game) => Assert.Equal(expected, game.Get<MinesModel>().Get("pond").CurrentAmount.ToDoubleUnsafe(), 0.1);
    }

    /// <summary>
    /// The purchase is the last thing in the first session, with no Turn behind it, so the starting
    /// time has to be kept without another frame.
    /// </summary>
    [Fact]
    public void A_new_mine_counts_from_its_purchase_though_the_player_quits_behind_the_reward() => Play(
        After(0, static game =>
        {
            // These five hours pass before the pond is bought. If they counted, the hour after the
            // purchase would find far more than 150.
            Clock.UtcNow = Clock.UtcNow.AddHours(5);
            Turn(5);
            // This purchase is a paid one, unlike those made through Build, so it needs Money
            // first.
            Give(game, "Money", 300);
            game.App.FlowContext.Execute(new UpgradeConstructionCommand("pond", 1));
        }),
        After(Hour, static game => Assert.Equal(150, game.Get<MinesModel>().Get("pond").CurrentAmount.ToDoubleUnsafe(), 0.1)));

    /// <summary>
    /// Plays the same eight hours twice, each in a game of its own: once in frames of a minute,
    /// once as a single absence. Both must end in the same description.
    /// </summary>
    [Fact]
    public void A_night_of_research_is_worth_the_same_whether_one_watches_or_not()
    {
        string played = "", away = "";
        Play(After(0, game =>
        {
            Begin(game);
            // 8 × 60 frames of 60 seconds each make the eight hours.
            for (var i = 0; i < 8 * 60; i++) Frame.Turn(60);
            played = Describe(game);
        }));
        Play(After(0, Begin), After(8 * Hour, game => away = Describe(game)));
        Assert.Equal(played, away);

        static void Begin(WholeGame game)
        {
            Build(game, "laboratory");
            // More than enough: two at 10 a minute for 480 minutes use 9600, so neither run is cut
            // short by a lack of Ink.
            Give(game, "CaveBlackElixir", 20000);
            Research(game, "firm_grip", "deep_pockets");
        }

        // Levels, progress and remaining Ink go into one text, rounded to two decimals and to
        // whole Ink, so that tiny differences from adding up many frames don't matter.
        static string Describe(WholeGame game) =>
            $"{string.Join(", ", game.Get<InvestigationsModel>().AllValues.Select(static research => $"{research.FirstUpgradeModel.Lvl} and {research.TotalProgress.ToDoubleUnsafe():0.00}"))}; {game.Get<CurrenciesModel>().Get("CaveBlackElixir").Amount.ToDoubleUnsafe():0}";
    }

    /// <summary>10 Ink a minute for each research. Its well brings 2, up to 240, once the laboratory has level 3.</summary>
    [Theory]
    [InlineData("too little for two", 500, 8 * Hour, "3 3", 500, 0)]
    [InlineData("just enough for two that began apart", 225, 600, "2 2", 220, 2)]
    [InlineData("fed by the well", 100, 2 * Hour, "4", 340, 0)]
    [InlineData("eleven times as fast for an hour", 20000, 8 * Hour, "11", 10800, 1)]
    [InlineData("the clock was put back", 20000, -30 * Day, "0", 0, 1)]
    public void Research_uses_what_there_was(string what, int ink, double seconds, string levels, double paid, int running) => Play(
        After(0, game =>
        {
            Build(game, "laboratory");
            // The well comes with a higher laboratory, so this case builds once more.
            if (what == "fed by the well") Build(game, "laboratory");
            Give(game, "CaveBlackElixir", ink);
            Research(game, "firm_grip");
            // 60 minutes at 110 and seven hours at 10 make 6600 + 4200 = 10800, the amount this
            // case expects to be paid.
            if (what == "eleven times as fast for an hour") game.App.FlowContext.Execute(new OpenItemDropCommand(Drop.Int("item", "Investigation_Speed_x10", 3600)));
            // The wording of a case decides what is set up: "two" starts a second research and
            // "apart" delays it. Changing a name in the data therefore changes the test.
            if (!what.Contains("two")) return;
            if (what.Contains("apart"))
            {
                // The first runs alone for two minutes and uses 20. Both then use 20 a minute, so
                // ten minutes take 200 more: 220 of 225 are paid and both still run.
                Clock.UtcNow = Clock.UtcNow.AddMinutes(2);
                Turn(5);
            }

            Research(game, "deep_pockets");
        }),
        After(seconds, game =>
        {
            var research = game.Get<InvestigationsModel>().AllValues;
            var amount = game.Get<CurrenciesModel>().Get("CaveBlackElixir").Amount.ToDoubleUnsafe();
            // What the well brought is added to the Ink given, or it would hide a part of what was
            // paid: 100 + 240 = 340, all of it used.
            var well = what == "fed by the well" ? 240 : 0;
            // Only research that runs or has been paid for is listed, so the levels of untouched
            // ones don't appear in the text.
            Assert.Equal(
                (levels, paid, running),
                (string.Join(' ', research.Where(static one => one.IsActive || one.Data.TotalSpentResourcesAmount.Value > 0).Select(static one => one.FirstUpgradeModel.Lvl)), Math.Round(ink + well - amount), research.Count(static one => one.IsActive)));
        }));

    /// <summary>
    /// The end of the faster time is measured against the present time. It has to move back
    /// together with the clock, or a year would be added to it.
    /// </summary>
    [Fact]
    public void A_clock_that_is_put_back_prolongs_no_faster_time() => Play(
        After(0, static game =>
        {
            Build(game, "laboratory");
            Give(game, "CaveBlackElixir", 20000);
            Research(game, "firm_grip");
            game.App.FlowContext.Execute(new OpenItemDropCommand(Drop.Int("item", "Investigation_Speed_x10", 3600)));
            // Half of the hour is used up, so 1800 seconds must remain. The tolerance of 65 is a
            // little more than one of these frames.
            for (var i = 0; i < 30; i++) Frame.Turn(60);
        }),
        After(-365 * Day, static game =>
            Assert.Equal(1800, (game.Get<ItemsModel>().GetEndTime("Investigation_Speed_x10") - game.Get<ITimeService>().Now).TotalSeconds, 65.0)));

    /// <summary>110 Ink a minute with it: 1100 last for ten minutes of its hour, whether somebody watches or not.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Research_waits_for_its_currency_and_the_faster_time_with_it(bool watches)
    {
        const string Faster = "Investigation_Speed_x10";
        Play(
            After(0, game =>
            {
                Build(game, "laboratory");
                game.App.FlowContext.Execute(new OpenItemDropCommand(Drop.Int("item", Faster, 3600)));
                // Nothing is being researched yet, so these two minutes mustn't shorten the faster
                // time: a full 60 are expected next.
                Pass(2);
                Assert.Equal(60, MinutesLeft(game), 0.2);
                // 1100 at 110 a minute last for ten minutes, which leaves 50 of the 60 in either
                // case.
                Give(game, "CaveBlackElixir", 1100);
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Upgrades.Lookup.GetOrCreate("Firm_Grip", out _).Lvl.Value = 12; // the next level takes longer than all this
                Research(game, "firm_grip");
                // When watched, the Ink runs out in this session and the absence that follows may
                // change nothing more. Otherwise all of it is spent during the absence.
                if (watches) Pass(120);
            }),
            After(2 * Hour, game =>
            {
                var research = game.Get<InvestigationsModel>().Get("firm_grip");
                // Waiting differs from being paused: it goes on by itself as soon as there is Ink,
                // as the next steps show.
                Assert.Equal((false, true), (research.IsActive, research.IsWaiting));
                Assert.Equal(50, MinutesLeft(game), 0.6);

                Give(game, "CaveBlackElixir", 1100);
                Turn(5);
                // Five minutes use 550 of the new 1100 and bring the faster time from 50 to 45.
                Pass(5);
                Assert.Equal((true, false), (research.IsActive, research.IsWaiting));
                Assert.Equal(45, MinutesLeft(game), 0.6);
                // The other 550 last for five more minutes. The remaining 55 pass without Ink and
                // must cost nothing, hence 40.
                Pass(60);
                Assert.Equal(40, MinutesLeft(game), 0.6);

                // After a pause the research is neither active nor waiting, and new Ink alone
                // mustn't start it again.
                game.App.FlowContext.Execute(new PauseInvestigationCommand("firm_grip"));
                Give(game, "CaveBlackElixir", 20000);
                Pass(5);
                Assert.Equal((false, false), (research.IsActive, research.IsWaiting));
                Research(game, "firm_grip");
                // One minute more than the 40 that were left, with plenty of Ink, so the faster
                // time has to be used up.
                Pass(41);
                Assert.False(game.Get<ItemsModel>().Has(Faster));
            }));

        static double MinutesLeft(WholeGame game) => (game.Get<ItemsModel>().GetEndTime(Faster) - game.Get<ITimeService>().Now).TotalMinutes;

        // Goes in frames of a minute rather than in one long one, as if somebody were watching.
        static void Pass(int minutes)
        {
            for (var i = 0; i < minutes; i++) Frame.Turn(60);
        }
    }

    /// <summary>
    /// The goal is a better laboratory, and three levels of Known are already there, so an ordinary
    /// start only puts the research in line. GoesFirst sets the goal aside for a single level.
    /// </summary>
    [Fact]
    public void Research_waits_for_what_the_goal_costs_unless_the_player_starts_it_himself() => WholeGame.Play(
        [static game =>
        {
            game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_38", Track: true)); // a better laboratory costs Ink
            Give(game, "CaveBlackElixir", 100);
            Turn(5);
            var research = game.Get<InvestigationsModel>().Get("firm_grip");
            Research(game, research.Key);
            Assert.Equal((false, true), (research.IsActive, research.IsWaiting));
            // Only this flag differs from the start that has just been left waiting.
            game.App.FlowContext.Execute(new StartInvestigationCommand(research.Key, GoesFirst: true));
            Turn(5);
            Assert.Equal((true, false), (research.IsActive, research.IsWaiting));
            // 100 less the 30 of one level. The whole level is paid at the start and not minute by
            // minute.
            Assert.Equal(70, game.Get<CurrenciesModel>().Get("CaveBlackElixir").Amount.ToDoubleUnsafe(), 0.1); // gone at once, so his goal doesn't run backwards
            for (var i = 0; i < 10; i++) Frame.Turn(60);
            Assert.Equal((false, true, 1), (research.IsActive, research.IsWaiting, research.FirstUpgradeModel.Lvl)); // one level, the rest is kept
            Assert.True(game.Get<CurrenciesModel>().Get("CaveBlackElixir").Amount >= 70);
            // The precedence has to end with the pause: the ordinary start that follows must wait
            // for the goal again.
            game.App.FlowContext.Execute(new StartInvestigationCommand(research.Key, GoesFirst: true));
            game.App.FlowContext.Execute(new PauseInvestigationCommand(research.Key));
            Research(game, research.Key);
            Assert.Equal((false, true), (research.IsActive, research.IsWaiting));
        }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).WithUpgrade(Known, 3).After("Quest_32").Doing("Quest_38"));

    /// <summary>It takes 110 Ink in that minute.</summary>
    [Fact]
    public void Research_rests_for_no_goal_while_it_is_faster() => WholeGame.Play(
        [static game =>
        {
            game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_38", Track: true));
            Give(game, "CaveBlackElixir", 300);
            Turn(5);
            var (research, items) = (game.Get<InvestigationsModel>().Get("firm_grip"), game.Get<ItemsModel>());
            // First it has to rest for the goal, so that the later change can only come from the
            // faster time.
            Research(game, research.Key);
            Assert.Equal((false, true), (research.IsActive, research.IsWaiting));
            game.App.FlowContext.Execute(new OpenItemDropCommand(Drop.Int("item", "Investigation_Speed_x10", 60)));
            Turn(5);
            // The item mustn't be waiting either, which means that its minute is running.
            Assert.Equal((true, false), (research.IsActive, items.IsWaiting("Investigation_Speed_x10")));
            // The first of these minutes uses up the faster time. After it the research must rest
            // for the goal again, with about 300 - 110 = 190 Ink left.
            for (var i = 0; i < 5; i++) Frame.Turn(60);
            Assert.Equal((true, false), (research.IsWaiting, items.Has("Investigation_Speed_x10")));
            Assert.InRange(game.Get<CurrenciesModel>().Get("CaveBlackElixir").Amount.ToDoubleUnsafe(), 188, 205); // and what the well brings
        }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).WithUpgrade(Known, 3).After("Quest_32").Doing("Quest_38"));

    /// <summary>
    /// Here the beginning leaves out the three levels of Known, unlike the tests in which research
    /// rests at once. So three levels are done in spite of the goal, and only then does it wait.
    /// </summary>
    [Fact]
    public void The_first_three_levels_of_research_rest_for_no_goal() => WholeGame.Play(
        [static game =>
        {
            game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_38", Track: true));
            Give(game, "CaveBlackElixir", 300);
            Turn(5);
            var research = game.Get<InvestigationsModel>().Get("firm_grip");
            Research(game, research.Key);
            // Thirty minutes are more than three levels take, so it is the rule that stops the
            // research and not the end of the test.
            for (var i = 0; i < 30; i++) Frame.Turn(60);
            Assert.Equal((true, 3), (research.IsWaiting, research.FirstUpgradeModel.Lvl));
        }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).After("Quest_32").Doing("Quest_38"));

    /// <summary>The next level of the laboratory costs 660. With a fifth of that it is near.</summary>
    [Theory]
    [InlineData(120, 3, 0)]
    [InlineData(160, 0, 160)]
    [InlineData(600, 0, 600)]
    [InlineData(750, 2, 670)] // the third one would cost too much
    public void Research_goes_on_by_itself_until_its_Ink_buys_a_better_laboratory(int ink, int levels, int left) => WholeGame.Play(
        [game =>
        {
            // A fifth of 660 is 132. With 120 the laboratory is still far and research goes on;
            // 160 is past that mark and is kept whole. 750 leaves 90 to spare, enough for two
            // levels.
            Give(game, "CaveBlackElixir", ink);
            Turn(5);
            var research = game.Get<InvestigationsModel>().Get("firm_grip");
            Research(game, research.Key);
            // Long enough for each case to come to rest, since it must be waiting at the end.
            for (var i = 0; i < 30; i++) Frame.Turn(60);
            Assert.Equal((true, levels), (research.IsWaiting, research.FirstUpgradeModel.Lvl));
            Assert.InRange(game.Get<CurrenciesModel>().Get("CaveBlackElixir").Amount.ToDoubleUnsafe(), left, left + 70); // and what the well brings
        }],
        content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).WithUpgrade(Known, 3).After("Quest_32").Doing("Quest_Rocket_4_1"));

    /// <summary>A better laboratory costs 660, and a level of research 30.</summary>
    [Fact]
    public void What_he_saves_for_a_better_laboratory_is_still_there_after_some_hours() => WholeGame.Play(
        [static game =>
        {
            // 43 more than the laboratory costs: enough for one level at 30, which leaves 673, but
            // not for a second.
            Give(game, "CaveBlackElixir", 703);
            Turn(5);
            Research(game, "firm_grip");
            // Two hours in a single frame. At 10 a minute they could take 1200, so the limit has
            // to hold within a long step too and not only between frames.
            Frame.Turn(2 * 3600);
            Turn(5);
            Assert.True(game.Get<InvestigationsModel>().Get("firm_grip").FirstUpgradeModel.Lvl > 0);
            Assert.InRange(game.Get<CurrenciesModel>().Get("CaveBlackElixir").Amount.ToDoubleUnsafe(), 660, 1000);
        }],
        content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).WithUpgrade(Known, 3).After("Quest_32").Doing("Quest_Rocket_4_1"));

    /// <summary>Two run at a time, and the first level takes three minutes.</summary>
    [Fact]
    public void What_is_lined_up_takes_turns_with_what_runs() => WholeGame.Play(
        [static game =>
        {
            Give(game, "CaveBlackElixir", 600);
            Turn(5);
            var all = game.Get<InvestigationsModel>();
            var (first, second, third) = (all.Get("firm_grip"), all.Get("quick_quill"), all.Get("deep_pockets"));
            // These two fill both places, so the third can only be lined up and isn't active yet.
            Research(game, first.Key, second.Key);
            World.Default.Execute(new LineUpInvestigationCommand(third.Key));
            Assert.Equal((true, true, false), (first.IsActive, second.IsActive, third.IsActive));
            // Four minutes are enough for the first level, which takes three. Its place must then
            // go to the one in line instead of to its own second level.
            for (var i = 0; i < 4; i++) Frame.Turn(60);
            Assert.Equal((true, 1), (third.IsActive, first.FirstUpgradeModel.Lvl));
            // After 24 minutes all three should be about equally far. Two at 10 a minute use 480
            // of the 600 by then, so Ink isn't what holds them back.
            for (var i = 0; i < 20; i++) Frame.Turn(60);
            Assert.All([first, second, third], static research => Assert.InRange(research.FirstUpgradeModel.Lvl, 2, 3));
        }],
        content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 4).After("Quest_32").Doing("Quest_Rocket_4_1"));

    /// <summary>Nothing calls him to begin. Once he has, it doesn't rest.</summary>
    [Fact]
    public void Research_names_the_goal_that_needs_its_Ink() => WholeGame.Play(
        [static game =>
        {
            game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_38", Track: true));
            Give(game, "CaveBlackElixir", 100);
            Turn(5);
            // The test doesn't await the opening of the menu. The frames turned next let it appear
            // before its texts are looked for.
            NavigatorRoutes.PushConstructionMenu(game.App.FlowContext.RootNavigator, "laboratory").Forget();
            Turn(60);
            Assert.NotNull(ScreenLayers.Find("Ink saved for: Laboratory to level 2"));
            TestInterface.Tap("Research");
            Turn(60);
            // "Stop" stands there only if the tap has really started the research, although the
            // same goal makes an ordinary start wait elsewhere.
            Assert.NotNull(ScreenLayers.Find("Stop"));
            Assert.NotNull(ScreenLayers.Find("Each level of research costs Ink"));
        }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).WithUpgrade(Known, 3).After("Quest_32").Doing("Quest_38"));

    /// <summary>The laboratory's own quest pays it.</summary>
    [Fact]
    public void Faster_research_is_for_sale_only_to_whom_no_quest_owes_it() => WholeGame.Play(
        [static game =>
        {
            // gems is the observed amount itself and not a number, so its value is read once below
            // as owned and again after the reward.
            var (sold, items, gems) = (game.Get<StoreItemsModel>().Get("quick_ink"), game.Get<ItemsModel>(), game.Data.Currencies.Get("HardCurrency").Amount);
            // Enough to keep research running through the two hours at the end: even at 110 a
            // minute they take 13,200 at most. The faster time passes only while research runs.
            Give(game, "CaveBlackElixir", 20_000);
            Research(game, "firm_grip");
            Turn(5);
            var owned = gems.Value;
            Assert.False(sold.IsAvailableInCategory);
            NavigatorRoutes.PushConstructionMenu(game.App.FlowContext.RootNavigator, "laboratory").Forget();
            Turn(60);
            TestInterface.Tap("10× faster");
            Turn(240);
            TestInterface.Tap("Collect");
            Turn(120);
            // The unchanged gems show that the faster time came from the quest and wasn't bought.
            // While it lasts, it isn't for sale either.
            Assert.Equal((true, true, owned, false), (game.Get<QuestsModel>().Get("Quest_32").IsFinished, items.Has("Investigation_Speed_x10"), gems.Value, sold.IsAvailableInCategory));

            // By now the faster time has run out and the quest is finished, so nothing stands in
            // the way of the sale.
            Clock.UtcNow = Clock.UtcNow.AddHours(2);
            Turn(60);
            Assert.True(sold.IsAvailableInCategory);
        }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).Owning(50, "HardCurrency").Doing("Quest_32"));

    /// <summary>Another quest may want a better laboratory meanwhile.</summary>
    [Fact]
    public void Research_goes_on_while_the_goal_needs_something_else() => WholeGame.Play(
        [static game =>
        {
            // Both quests are open, but only this one is tracked. With Quest_38 tracked instead,
            // the same start would have to wait.
            game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true)); // to grow costs Glowdust
            Give(game, "CaveBlackElixir", 100);
            Turn(5);
            Research(game, "firm_grip");
            Assert.True(game.Get<InvestigationsModel>().Get("firm_grip").IsActive);
        }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).WithUpgrade(Known, 3).After("Quest_32").Doing("Quest_38").Doing("Quest_Rocket_4_1"));

    /// <summary>Goals change while he hunts, and each time research rests or goes on.</summary>
    [Fact]
    public void Why_research_rests_is_said_once_and_not_while_something_else_is_new() => WholeGame.Play(
        [static game =>
        {
            var told = 0;
            // Counts the messages of this one kind from before the first start, so that none is
            // missed.
            World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, lines =>
            {
                foreach (var line in lines) told += line.messageKey == UiConstants.Messages.RESEARCH_HELD ? 1 : 0;
            });
            game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_38", Track: true));
            Give(game, "CaveBlackElixir", 100);
            Turn(5);
            var moment = World.Default.System<RightMomentSystem>();
            // Something new has just been introduced, so the start that follows must rest without
            // saying why.
            moment.Introduced();
            Research(game, "firm_grip");
            Assert.Equal(0, told);
            for (var i = 0; i < 3; i++)
            {
                // Lets the moment of the introduction pass. The message may then come, but three
                // further starts must bring it only once in all.
                moment.Update(100);
                Turn(5);
                Research(game, "firm_grip");
            }

            Assert.Equal(1, told);
        }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).WithUpgrade(Known, 3).After("Quest_32").Doing("Quest_38"));

    /// <summary>
    /// 900 is 240 more than the laboratory costs. Research may use what is to spare and must then
    /// wait, so that the goal can still be paid.
    /// </summary>
    [Fact]
    public void Research_goes_on_while_the_goal_can_be_paid_as_well() => WholeGame.Play(
        [static game =>
        {
            game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_38", Track: true));
            Give(game, "CaveBlackElixir", 900);
            Turn(5);
            var research = game.Get<InvestigationsModel>().Get("firm_grip");
            Research(game, research.Key);
            // An hour at 10 a minute would take 600 and leave only 300. The balance checked below
            // shows that it stopped in time.
            for (var i = 0; i < 60; i++) Frame.Turn(60);
            Assert.Equal((false, true), (research.IsActive, research.IsWaiting));
            Assert.True(research.FirstUpgradeModel.Lvl > 0);
            Assert.True(game.Get<CurrenciesModel>().Get("CaveBlackElixir").Amount >= 700); // a better laboratory costs so much
        }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3).With("laboratory", 1).WithUpgrade(Known, 3).After("Quest_32").Doing("Quest_38"));

    /// <summary>A session that begins so many seconds after the last one has ended.</summary>
    static (double SecondsLater, Action<WholeGame> Play) After(double seconds, Action<WholeGame> play) => (seconds, play);

    /// <summary>
    /// Plays the sessions one after another on the same kept game. Each call begins at the same
    /// fixed time, so two calls within one test can be compared.
    /// </summary>
    static void Play(params (double SecondsLater, Action<WholeGame> Play)[] sessions)
    {
        // Shared by the two functions below: a session leaves its closing time in now, and next
        // counts which session is to start.
        var (now, next) = (new DateTime(2026, 5, 4, 12, 0, 0, DateTimeKind.Utc), 0);
        WholeGame.Play(
            [.. sessions.Select(session => (Action<WholeGame>)(game =>
            {
                // A few frames come first, so that what the absence was worth is reckoned before
                // the session looks at it.
                Turn(5);
                session.Play(game);
                // Taken from the clock and not from the plan, since a session may pass hours of
                // its own.
                now = Clock.UtcNow;
            }))],
            content: "workshops",
            changeModules: modules =>
            {
                // Sets the clock while the modules are being put together, before the session
                // plays. It relies on being called once for each session and in their order,
                // because next moves on with every call.
                Clock.UtcNow = now.AddSeconds(sessions[next++].SecondsLater);
                return modules;
            });
    }

    /// <summary>
    /// For letting things take effect, not for passing time: each frame lasts only
    /// PlayedPlace.Step.
    /// </summary>
    static void Turn(int frames)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(PlayedPlace.Step);
    }

    /// <summary>
    /// Costs nothing, so a test's currencies stay as they were given. The frames behind it let the
    /// new level take effect.
    /// </summary>
    static void Build(WholeGame game, string building)
    {
        game.App.FlowContext.Execute(new UpgradeConstructionFreeCommand(building, 1));
        Turn(5);
    }

    /// <summary>
    /// Sets the balance and doesn't add to it: whatever was left before is gone. No frame is turned
    /// here, so tests that depend on the change call Turn themselves.
    /// </summary>
    static void Give(WholeGame game, string currency, double amount)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get(currency).Amount.Value = (BigDouble)amount;
    }

    /// <summary>
    /// Starts all keys before any frame is turned, so that they begin at the same moment. Two
    /// separate calls would begin five frames apart.
    /// </summary>
    static void Research(WholeGame game, params string[] keys)
    {
        foreach (var key in keys) game.App.FlowContext.Execute(new StartInvestigationCommand(key));
        Turn(5);
    }
}
