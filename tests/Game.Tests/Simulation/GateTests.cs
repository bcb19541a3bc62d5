/*
 * Plays the game around its gates and checks when they open, close and are shown. Whether a gate
 * is open is mostly asked of the ground: IsOpen looks for a complete path between a point before
 * it and one behind it. Tests bring about the condition with FinishQuests, Change or a command,
 * then let Turn play frames. Long waits are made by moving Clock.UtcNow, followed by a few turns
 * in which the game can notice. Where Play gets two steps, the second checks what has lasted from
 * the first.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The gates of the first places, as they stand in the game.</summary>
[Trait("Pace", "long"), Trait("Minutes", "8")]
public class GateTests
{
    /// <summary>
    /// The points are used in pairs, one on each side of a gate: island and firstStep, firstStep
    /// and secondStep, secondShore and bank for tide_gate, hall and giants. They must lie on ground
    /// that can be walked, or IsOpen would say no whatever the gate does.
    /// </summary>
    static readonly Vector3 island = new(60, 0, 2), firstStep = new(120, 0, 0), secondStep = new(215, 0, 0), secondShore = new(247, 0, -71), bank = new(270, 0, -64), hall = new(36, 0, -415), giants = new(62, 0, -415);

    [Fact]
    public void A_gate_opens_when_its_condition_comes_true_and_stands_open_ever_after() => WholeGame.Play(
        [
            static game =>
            {
                SkipFlights(game);
                Assert.False(IsOpen(island, firstStep));
                FinishQuests(game);
                Turn(4);
                Assert.True(IsOpen(island, firstStep));
                Assert.False(IsOpen(firstStep, secondStep));
                // The sum is exactly the next level's cost, so a zone level with a next cost must
                // still be ahead at this point.
                Change(game, static game => game.Data.Currencies.Get("Money").AddAmount(game.Get<ZoneLevelsModel>().NextCost!.Value.Value)); // what was earned opens it
                Turn(25); // he could pay for the nest now, and has some seconds for that
                Assert.True(IsOpen(firstStep, secondStep));
            },
            static _ =>
            {
                // A fifth of a second leaves no time to earn or watch anything: the gates must
                // stand open from the start. The path from island to secondStep leads through
                // both.
                Turn(0.2f);
                Assert.True(IsOpen(island, secondStep));
            },
        ],
        content: "");

    [Fact]
    public void Whoever_comes_to_a_gate_with_all_quests_done_sees_it_open_at_once() => WholeGame.Play([static game =>
    {
        Put(new Vector3(-20, 0, 20));
        // The runner has to be known before the flow is started. Its 60 seconds outlast the few
        // that this test plays, so the busy flow is there to the end.
        game.App.RegisterFlowRunner(typeof(BusyFlow), new BusyFlowRunner());
        World.Default.InitiateFlow(default(BusyFlow), checkSingle: false).Forget();
        FinishQuests(game);
        Turn(1);
        Assert.False(IsOpen(island, firstStep)); // a film waits its turn
        Put(new Vector3(44, 0, 2));
        Turn(1);
        Assert.False(IsOpen(island, firstStep)); // it is still beyond the edge of the picture
        // Now the gate is in the picture, and it opens although the busy flow still runs: opening
        // doesn't depend on the film.
        Put(island);
        Turn(2);
        Assert.True(IsOpen(island, firstStep));
        Assert.Null(ScreenLayers.Find("Quest rewards open it"));
    }], content: "");

    /// <summary>As soon as he lets go nobody would know what the film answers.</summary>
    [Fact]
    public void Whoever_goes_on_hunting_reads_that_a_gate_has_opened_and_sees_it_once_in_a_pause() => WholeGame.Play([static game =>
    {
        Put(new Vector3(-20, 0, 20));
        FinishQuests(game);
        var told = 0;
        CountNews(game, () => told++);
        // For a minute he runs left and right by turns, so he is never at rest for long and yet
        // stays near his place. Each second asks for the gate again, which must not repeat the
        // news.
        for (var second = 0; second < 60; second++)
        {
            game.App.FlowContext.InitiateFlow(new GateOpeningFlow(WithoutFilms: true)).Forget();
            Input.KeyDown(second % 2 == 0 ? KeyCode.A : KeyCode.D);
            Turn(1);
            Input.KeyUp(second % 2 == 0 ? KeyCode.A : KeyCode.D);
        }

        Assert.Equal((1, true), (told, IsOpen(island, firstStep)));
        Turn(0.1f); // he has let go
        // A plain request in the pause brings no film for a gate he has already read about. The
        // film has to be asked for with WithUnseen, as below.
        game.App.FlowContext.InitiateFlow(new GateOpeningFlow()).Forget();
        Turn(0.5f);
        Assert.False(Showing.IsViewAway);
        // The first round shows the gate and keeps the view there until "continue" is tapped. The
        // second makes the same request and must show nothing, as he has seen it by then.
        foreach (var isShown in new[] { true, false })
        {
            game.App.FlowContext.InitiateFlow(new GateOpeningFlow(WithUnseen: true)).Forget();
            Turn(2);
            Assert.Equal(isShown, Showing.IsViewAway);
            Turn(12);
            Assert.Equal(isShown, Showing.IsViewAway); // he has all the time to read
            if (isShown) TestInterface.Tap("continue");
            Turn(4);
            Assert.True(IsOpen(island, firstStep));
        }
    }], content: "");

    [Fact]
    public void Whoever_runs_on_as_the_view_flies_to_a_gate_reads_what_it_wanted_to_show() => WholeGame.Play([static game =>
    {
        Put(new Vector3(-20, 0, 20));
        FinishQuests(game);
        var told = 0;
        CountNews(game, () => told++);
        game.App.FlowContext.InitiateFlow(new GateOpeningFlow()).Forget();
        Turn(0.3f);
        // The view is already under way but nothing has been told, so the one message counted
        // later comes from his running on.
        Assert.Equal((true, 0), (Showing.IsViewAway, told));
        Input.KeyDown(KeyCode.A);
        Turn(4);
        Input.KeyUp(KeyCode.A);
        Assert.Equal((1, true), (told, IsOpen(island, firstStep)));
    }], content: "");

    /// <summary>He was about to open a page as the film began.</summary>
    [Theory]
    [InlineData(0.3f)]
    [InlineData(2)]
    public void Whoever_has_tapped_the_film_of_a_gate_away_unseen_reads_of_it(float seconds) => WholeGame.Play([game =>
    {
        Put(new Vector3(-20, 0, 20));
        FinishQuests(game);
        var told = 0;
        CountNews(game, () => told++);
        game.App.FlowContext.InitiateFlow(new GateOpeningFlow()).Forget();
        Turn(seconds);
        World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
        Turn(3);
        Assert.Equal((1, true, "upgrades_menu"), (told, IsOpen(island, firstStep), game.App.Navigator!.Top.Name));
    }], content: "");

    /// <summary>Beside the way there lives a herd in the fog of the second Step.</summary>
    [Fact]
    public void The_film_of_the_snow_gate_ends_in_the_snow() => WholeGame.Play([static game =>
    {
        Put(new Vector3(120, 0, 0));
        Turn(1);
        // The level is written straight into the data, so the properties are synced before the
        // flow is asked for gates.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Locations.Get("Main").LevelIndex.Value = 12;
        World.Default.Execute(new SyncGamePropertiesCommand());
        game.App.FlowContext.InitiateFlow(new GateOpeningFlow()).Forget();
        var farthest = 0f;
        // Looks twice a second for ten seconds and keeps the largest X under the middle of the
        // picture. Samples count only while the view is away, so the hero's own place doesn't mix
        // in.
        for (var i = 0; i < 20; i++)
        {
            Turn(0.5f);
            if (Showing.IsViewAway) farthest = MathF.Max(farthest, Camera.Main!.GroundAt(new Vector2(0.5f))!.Value.X);
        }

        Assert.Equal(CoreConstants.LocationZones.WINTER, Lands.At(new(farthest, 0, 60), CoreConstants.Locations.MAIN));
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    /// <summary>He has just tapped for something else, and goes on with that.</summary>
    [Fact]
    public void The_film_of_a_gate_that_was_ready_before_answers_no_later_tap() => WholeGame.Play([static game =>
    {
        Put(new Vector3(-20, 0, 20));
        FinishQuests(game);
        Input.KeyDown(KeyCode.A);
        // A is held, so he is running while the gate becomes ready, and this request may not take
        // the view away.
        Assert.False(IsAwayAfter(new(WithoutFilms: true)));
        World.Default.System<CalmSystem>().Answer();
        Assert.False(IsAwayAfter(new(OnlyNew: true)));
        Input.KeyUp(KeyCode.A);
        Turn(0.1f);
        // With the key released and no option set, the same gate does get its film. Without this
        // check the two refusals above could just mean that there was nothing to show.
        Assert.True(IsAwayAfter(new()));

        bool IsAwayAfter(GateOpeningFlow flow)
        {
            game.App.FlowContext.InitiateFlow(flow).Forget();
            Turn(1);
            return Showing.IsViewAway;
        }
    }], content: "");

    [Fact]
    public void The_film_of_a_paid_gate_waits_until_the_page_is_closed() => WholeGame.Play([static game =>
    {
        SkipFlights(game);
        Change(game, static game => game.Data.Currencies.Get("Caviar").Amount.Value = 1000);
        NavigatorRoutes.PushCardsMenu(game.App.Navigator!).Forget();
        Turn(1);
        World.Default.Execute(new UnlockGateTimerCommand("tide_gate"));
        Turn(4);
        // The page for cards is still open as the second on the stack, and the gate has been paid
        // for but stays shut behind it.
        Assert.Equal((2, false), (game.App.Navigator!.Count, IsOpen(secondShore, bank)));
        game.App.Navigator.Top.Close();
        Turn(8);
        Assert.True(IsOpen(secondShore, bank));
    }], content: "");

    [Fact]
    public void A_paid_gate_closes_again_but_not_on_the_player() => WholeGame.Play(
        [
            static game =>
            {
                SkipFlights(game);
                Change(game, static game => game.Data.Currencies.Get("Caviar").Amount.Value = 1000);
                World.Default.Execute(new UnlockGateTimerCommand("tide_gate"));
                Turn(4);
                Assert.True(IsOpen(secondShore, bank));
            },
            static _ =>
            {
                Put(bank);
                // A day is more than the gate's time, yet he stands on the far bank, and closing
                // would cut him off.
                Clock.UtcNow += TimeSpan.FromDays(1);
                Turn(4);
                Assert.True(IsOpen(secondShore, bank));
                // Once he is back on the near side the overdue gate may close, without being paid
                // or timed anew.
                Put(secondStep);
                Clock.UtcNow += TimeSpan.FromSeconds(10);
                Turn(8);
                Assert.False(IsOpen(secondShore, bank));
            },
        ],
        content: "");

    [Theory]
    [InlineData("", null, false)]
    [InlineData("TRUE", null, true)]
    [InlineData("TRUE", "FALSE", false)]
    [InlineData("FALSE", "TRUE", false)]
    [InlineData("TRUE", "TRUE", true)]
    public void A_gate_with_two_conditions_wants_both_in_play_and_at_a_start(string first, string? second, bool opens) => WholeGame.Play([_ =>
    {
        var door = new SceneObject("Door");
        // The gate is built by hand from a door and two conditions. An empty first condition with
        // no second doesn't count as fulfilled, while a missing second one leaves the decision to
        // the first.
        new SceneObject { Transform = { Position = firstStep } }.Add<GateProvider>(gate => (gate.component.condition, gate.component.condition2, gate.component.door) = (first, second, door.Transform));
        Turn(0.1f);
        World.Default.System<GateSystem>().OpenReadyGates();
        // An open gate has its door switched off, so Active is the opposite of opens.
        Assert.Equal(!opens, door.Active);
    }], content: "");

    [Theory]
    [InlineData("no", 0, false)] // not paid
    [InlineData("paid", 0, true)] // the game ended before the door moved
    [InlineData("paid", 86_400, false)] // the time was up while away
    [InlineData("paid", -86_400, false)] // the clock was put back: no wait is that long
    public void A_gate_with_a_time_stands_after_a_restart_as_it_was_paid(string paid, int seconds, bool isOpen) => WholeGame.Play(
        [
            game =>
            {
                SkipFlights(game);
                if (paid == "no") return;
                Change(game, static game => game.Data.Currencies.Get("Caviar").Amount.Value = 1000);
                World.Default.Execute(new UnlockGateTimerCommand("tide_gate"));
                // Saved right after paying, with no frame turned in between, so the payment is
                // stored while the door hasn't moved yet.
                game.App.UserDataService.SaveUserData();
            },
            game =>
            {
                // The clock moves before the first turn of this step, so the gate meets the new
                // time as if it had passed while away.
                Clock.UtcNow += TimeSpan.FromSeconds(seconds);
                Turn(8);
                Assert.Equal(isOpen, IsOpen(secondShore, bank));
                var gate = game.Get<GateTimersModel>().Get("tide_gate");
                Assert.Equal((isOpen, isOpen), (gate.IsUnlocked, gate.IsOpened));
                // With the clock put back by 86,400 seconds a plain subtraction would leave a day
                // more than BaseTimer to wait. The remaining time must stay within its range in
                // each case.
                Assert.InRange(gate.Timer, 0, gate.BaseTimer);
                Clock.UtcNow += TimeSpan.FromSeconds(gate.BaseTimer + 5);
                Turn(8);
                Assert.False(IsOpen(secondShore, bank)); // at the latest then
            },
        ],
        content: "");

    [Theory]
    [InlineData(1, false)] // a tap leads to what is missing
    [InlineData(2, true)]
    public void A_gate_with_a_quest_opens_for_good_once_that_is_done(int marketLevel, bool opens) => WholeGame.Play(
        [
            game =>
            {
                SkipFlights(game);
                // The hall is reached through portal_door first; Put then sets him at the exact
                // spot by the gate.
                game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", game.Get<HeroesModel>().LocationPlayer.Guid));
                Put(hall);
                Turn(1);
                TestInterface.Tap("Unlock gate");
                Turn(4);
                if (opens) TestInterface.Tap("Collect"); // the quest's reward comes first
                Turn(6);
                Assert.Equal(opens, IsOpen(hall, giants));
                // With the market at 2 the quest is done and another one is tracked or none. At 1
                // it remains the tracked one.
                Assert.Equal(opens, game.Data.TrackedQuestKey.Value != "Quest_Zone3_1_1");
            },
            game =>
            {
                // A week would close a gate with a time. This one must be as it was left, open or
                // shut.
                Clock.UtcNow += TimeSpan.FromDays(7);
                Turn(2);
                Assert.Equal(opens, IsOpen(hall, giants));
                Assert.Equal(opens, ScreenLayers.Find("Giants’ gate") is null);
                Assert.Equal(opens, game.Get<QuestsModel>().Get("Quest_Zone3_1_1").IsFinished);
            },
        ],
        content: "", beginning: new Beginning().With("cocoon", 2).With("cave_market", marketLevel).WithUpgrade("Cave_Mites", 1));

    /// <summary>Its quest has promised that. He is elsewhere, and sees where it stands.</summary>
    [Fact]
    public void A_gate_opens_as_soon_as_the_reward_of_its_quest_is_taken() => WholeGame.Play(
        [
            game =>
            {
                Put(new Vector3(-61, 0, -370));
                Turn(1);
                World.Default.Claim("Quest_Zone3_1_1");
                var isShown = false;
                // Fifteen seconds in half-second looks. The line about new land stands there for
                // just a while, so isShown keeps any sighting, and it is read before the tap that
                // may send it away.
                for (var i = 0; i < 30; i++)
                {
                    Turn(0.5f);
                    if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect"); // the reward comes first
                    isShown |= ScreenLayers.Find("The gate opens: new land!") is not null;
                    if (ScreenLayers.Find("Tap to go on") is not null) TestInterface.Tap("Tap to go on");
                }

                Assert.Equal((true, true), (isShown, IsOpen(hall, giants)));
            },
        ],
        content: "", beginning: new Beginning().With("cocoon", 2).With("cave_market", 2).Doing("Quest_Zone3_1_1"));

    [Theory]
    [InlineData(0, true, "upgrades")] // beyond the water lies another one, which is nearer
    [InlineData(7, true, "winter_base")]
    [InlineData(7, false, "upgrades")] // nobody is sent to a land that is new to him
    public void The_way_home_leads_through_no_closed_gate(int oldLevel, bool knowsSnow, string home) => WholeGame.Play([_ =>
    {
        Put(new Vector3(322, 0, 0));
        Turn(1);
        // Behind the east gate the answer depends on the case: winter_base needs both old level 7
        // and a woolly caught before. If either is missing, the way leads to upgrades.
        Assert.Equal(home, ShownHome());
        Put(new Vector3(150, 0, 0)); // nearer to the nest, from wherever one comes
        Turn(1);
        Assert.Equal("upgrades", ShownHome());

        static string ShownHome()
        {
            // A missing marker fails here, rather than as a wrong key in the comparison.
            Assert.True(World.Default.Filter.With<BasePointMarker>().Build().TryFirst(out var shown));
            return shown.Get<ConstructionComponent>().model.Key;
        }
    }], content: "", beginning: new Beginning().BehindEastGate().With(data =>
    {
        data.Locations.Lookup.GetOrCreate("Main", out var _).LevelIndex.Value = oldLevel;
        data.Units.Lookup.GetOrCreate("nutter", out _).CaughtOnce.Value = true;
        data.Units.Lookup.GetOrCreate("woolly", out _).CaughtOnce.Value = knowsSnow;
    }));

    /// <summary>It lets no other flow in.</summary>
    readonly record struct BusyFlow : IFlow;

    sealed class BusyFlowRunner : IFlowRunner<BusyFlow>
    {
        public Task Execute(FlowContext context, BusyFlow flow) => Wait.Seconds(60).AsTask();
    }

    /// <summary>
    /// Calls told once for each message about a far gate, even if several come in one batch. It
    /// must be called before the flow starts, as earlier messages are not heard.
    /// </summary>
    static void CountNews(WholeGame game, Action told) => World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
    {
        foreach (var message in messages)
            if (message.messageKey == UiConstants.Messages.FAR_GATE_OPENED) told();
    });

    static void FinishQuests(WholeGame game) => Change(game, static game =>
    {
        // Finishes just as many quests as the gate requires, in the order of AllValues. The
        // animation flag is set with the other, so no quest is left finished but still waiting for
        // its animation.
        foreach (var quest in game.Get<QuestsModel>().AllValues.Where(static quest => quest.QuestKey.StartsWith("Quest_")).Take((int)game.Get<QuestsModel>().GetGateUnlockRequiredCount().ToFloatUnsafe())) quest.Data.QuestFinished.Value = quest.Data.QuestAnimationFinished.Value = true;
    });

    static bool IsOpen(Vector3 from, Vector3 to)
    {
        var path = new GroundPath();
        // A search can also end with a path that stops short of the goal, for instance at a closed
        // door, so a found path alone is not enough.
        return World.Default.Ground.Path(from, to, path) && path.Status == PathStatus.Complete;
    }

    static void Put(Vector3 place)
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        // This is only a request on the entity; the six frames turned afterwards give the game
        // time to carry it out before the caller goes on.
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = place });
        Turn(0.1f);
    }

    static void SkipFlights(WholeGame game) => World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.IgnoreCameras, true));

    static void Change(WholeGame game, Action<WholeGame> change)
    {
        // The scope covers this one statement and ends before the save, so what is saved is the
        // finished change.
        using (game.App.UserDataService.Root.BeginTransactionScope()) change(game);
        game.App.UserDataService.SaveUserData();
    }

    static void Turn(float seconds)
    {
        // Counts sixty frames to the second: 4 gives 240 and 0.5 gives 30. A part of a frame is
        // played as a whole one.
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(PlayedPlace.Step);
    }
}
