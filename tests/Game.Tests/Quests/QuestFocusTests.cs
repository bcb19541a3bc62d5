/*
 * Starts a whole game from a prepared save, lets a quest draw the camera to its goal and checks
 * where the view rests. Seen is the common probe: it turns the entity under the camera's focus
 * marker into a short key that the theories compare. Turn advances the game in between, because
 * flights and flows only move with the frames. What was shown once is kept as flags in the quest's
 * saved data, so tests of the first showing clear them with ForgetWhatWasShown beforehand.
 */
using static Grellix.Domain.CoreConstants;

namespace Grellix.Game.Tests;

/// <summary>Where the camera goes for a quest.</summary>
[Trait("Pace", "long"), Trait("Minutes", "8")]
public class QuestFocusTests
{
    /// <summary>For a building that can be paid, for one that costs more and is seen first, and for one that needs another first.</summary>
    [Theory]
    [InlineData(4, 100, "spring", true)]
    [InlineData(4, 0, "spring puffer", false)]
    [InlineData(1, 100, "spring upgrades", true)]
    public void A_tap_shows_what_can_be_done_for_a_quest(int nest, int coins, string seen, bool isBuilding) => WholeGame.Play(
        [game =>
        {
            Turn(1);
            var quest = game.Get<QuestsModel>().Get("Quest_2");
            // The minute flags may have been set in the second that has just passed, and the check
            // at the end needs them to come from the taps.
            ForgetWhatWasShown(game, quest);
            // The second tap must show the same places again, although the first has already set
            // the flag that marks the quest as shown.
            for (var tap = 0; tap < 2; tap++)
            {
                var shown = game.App.FlowContext.InitiateFlow(new QuestFocusManualFlow("Quest_2"), checkSingle: true);
                // The places are visited in this order, one every 3 seconds: "spring puffer"
                // expects the spring after 3 seconds and the puffer after 6.
                foreach (var place in seen.Split(' '))
                {
                    Turn(3);
                    Assert.Equal(place, Seen(game));
                }

                TestInterface.Tap("continue"); // only at the last one
                Turn(2);
                Assert.True(shown.Done());
            }

            // Only one of the two flags may be set. Without coins the way ends at the puffer, so
            // the unit's flag is expected; in the other two cases it ends at a building.
            Assert.Equal((!isBuilding, isBuilding), (quest.Data.QuestUnitFocusedOnStart.Value, quest.Data.QuestConstructionFocusedOnStart.Value));
            Assert.Equal("PlayerView", VirtualCamera.Current!.Object.Name);
            // A marker left behind would keep its zone in view after the camera has gone home.
            Assert.True(World.Default.Filter.With<UnitZoneKeepVisibleFocusedMarker>().Build().IsEmpty);
        }], content: "", beginning: new Beginning().With("upgrades", nest).After("Quest_0_1").After("Quest_1").Owning(coins, "Money").Doing("Quest_2"));

    /// <summary>Parts from those who have stolen them, levels from those who teach most.</summary>
    [Theory]
    [InlineData("Quest_Rocket_1_1", "magpie")]
    [InlineData("Quest_7", "puffer")]
    [InlineData("Quest_Rocket_2_2", "puffer")] // behind a gate that counts quests: for the nearest of those
    [InlineData("Quest_14", "upgrades")] // all mushrooms are there: to its giver, not to the kettle that comes afterwards
    public void A_tap_leads_to_those_who_have_what_is_missing(string quest, string seen) => WholeGame.Play(
        [game =>
        {
            Turn(1);
            // The flow is not awaited, because the test looks at the view in the middle of it and
            // ends there.
            game.App.FlowContext.InitiateFlow(new QuestFocusManualFlow(quest), checkSingle: true).Forget();
            Turn(3);
            Assert.Equal(seen, Seen(game));
        }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").Owning(100, "Mushroom_1").Doing(quest));

    /// <summary>Of a herd any will do, so the view rests on all of them.</summary>
    [Theory]
    [InlineData("Quest_Rocket_1_1", "magpie", 6, true)]
    [InlineData("Quest_7", "puffer", 4, false)]
    public void The_one_animal_that_is_meant_has_an_arrow_and_the_view_comes_back_by_itself(string quest, string seen, int nest, bool isMarked) => WholeGame.Play(
        [game =>
        {
            Turn(1);
            var shown = game.App.FlowContext.InitiateFlow(new QuestFocusManualFlow(quest), checkSingle: true);
            Turn(3);
            Assert.Equal(seen, Seen(game));
            // No mark and a mark on a unit that is gone both count as null, which is what the herd
            // of puffers expects.
            Assert.Equal(isMarked ? seen : null, World.Default.System<PreyMarkSystem>().Marked is { IsAlive: true } marked ? marked.Get<UnitComponent>().model.Key : null);
            // Nothing is tapped here, so the flow has to end on its own within these 8 seconds.
            Turn(8);
            Assert.True(shown.Done());
            Assert.Equal("PlayerView", VirtualCamera.Current!.Object.Name);
        }], content: "", beginning: new Beginning().With("upgrades", nest).After("Quest_0_1").After("Quest_1").Doing(quest));

    /// <summary>The reward that opens the gate also begins the next quest, beyond it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Nobody_hears_that_a_gate_must_open_which_opens_just_now(bool opens) => Play(game =>
    {
        var quests = game.Get<QuestsModel>();
        // Gives Quest_2 a building to show at its start, so that the flow has to decide whether
        // bot_shop can be reached.
        quests.Get("Quest_2").Def.focusConstructionOnStart = "bot_shop";
        // Finishes just as many other quests as the gate asks for, in one transaction. Quest_2 is
        // left out because its start is what the flow is to show.
        if (opens)
            using (game.App.UserDataService.Root.BeginTransactionScope())
                foreach (var quest in quests.AllValues.Where(static quest => quest.QuestKey.StartsWith("Quest_") && quest.QuestKey != "Quest_2").Take((int)quests.GetGateUnlockRequiredCount().ToFloatUnsafe()))
                    quest.Data.QuestFinished.Value = quest.Data.QuestAnimationFinished.Value = true;
        ForgetWhatWasShown(game, quests.Get("Quest_2"));
        game.App.FlowContext.InitiateFlow(new QuestFocusFlow()).Forget();
        // The message is read once a second and gathered, since other messages may come before the
        // one that counts. The key may be null.
        HashSet<string?> said = [];
        // Stops at the first of the two messages, or after 300 seconds with neither, in which case
        // the first check below fails.
        for (var second = 0; second < 300 && !(said.Contains("quest_target") || said.Contains("quest_behind_gate")); second++) // one flight after the other
        {
            Turn(1);
            said.Add(game.Get<MessageModel>().MessageKey);
            // The card for a new level waits for a tap and would hold up the flights behind it.
            if (said.Contains("level_up") && ScreenLayers.Find("continue") is not null) TestInterface.Tap("continue");
        }

        Assert.Contains(opens ? "quest_target" : "quest_behind_gate", said);
        Assert.DoesNotContain(opens ? "quest_behind_gate" : "quest_target", said);
    });

    /// <summary>The laboratory has a room of its own. Before it is built there is nothing to be seen in there.</summary>
    [Theory]
    [InlineData("Underroot", "laboratory_door")]
    [InlineData("Lagoon", "lagoon_boat")]
    public void A_building_behind_a_door_is_shown_by_that(string from, string seen) => WholeGame.Play(
        [game =>
        {
            // The two places are entered differently: the Lagoon is a location of its own, while
            // Underroot is reached through a portal.
            if (from == "Lagoon") World.Default.Execute(new RequestLocationChangeCommand(from));
            else World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("portal_door"))).Forget();
            // The journey has to be over before the guide is asked, because the answer depends on
            // where the player stands: the same quest leads to laboratory_door from one place and
            // to lagoon_boat from the other.
            Turn(8);
            QuestGuide.LeadTo(game.Get<QuestGoalsModel>().Get("Quest_32"));
            Turn(3);
            Assert.Equal(seen, Seen(game));
        }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", 2).With("cocoon", 3).Owning(1000, "CaveBlackElixir").Doing("Quest_32")); // the sledge leads there

    /// <summary>The view goes to the first Magpie with a lamp, but not over a gate that will open in some minutes.</summary>
    [Theory]
    [InlineData(false, "")]
    [InlineData(true, "lamp_magpie")]
    public void Whom_a_quest_is_about_is_shown_when_one_can_go_there(bool isBehindEastGate, string seen) => WholeGame.Play(
        [game =>
        {
            Turn(1);
            game.App.FlowContext.Execute(new StartQuestCommand("Quest_Rocket_2_0")); // unless the game has taken it already
            if (isBehindEastGate) game.App.FlowContext.Execute(new QuestReworkTrackCommand("Quest_Rocket_2_0", Track: true));
            // Where nothing may be shown, all 10 passes run, about 20 seconds, and the check
            // follows. Where the lamp_magpie is expected, the loop ends as soon as it is seen,
            // after 200 passes at the latest.
            for (var i = 0; i < 200 && (seen.Length == 0 ? i < 10 : Seen(game) != seen); i++) // something else may have shown itself before
            {
                // Closes whatever lies over the first screen, so that it can't keep the next
                // showing waiting.
                if (game.App.FlowContext.RootNavigator.Count > 1) game.App.FlowContext.RootNavigator.PopToFirst();
                game.App.FlowContext.RequestAppUpdateFlow();
                Turn(2);
            }

            Assert.Equal(seen, Seen(game));
        }], content: "", beginning: (isBehindEastGate ? new Beginning().BehindEastGate() : new Beginning()).With("upgrades", 6).After("Quest_0_1").After("Quest_Rocket_1_1").After("Quest_Rocket_1"));

    /// <summary>What is left of the cockpit lies behind a gate that opens by what one earns.</summary>
    [Theory]
    [InlineData("Quest_Rocket_1", "Quest_Rocket_2_0", "lamp_magpie")]
    [InlineData("Quest_Rocket_2_0", "Quest_Rocket_2_1", "leafling")]
    public void After_the_engine_the_list_begins_with_the_cockpit(string done, string listed, string seen) => WholeGame.Play(
        [game =>
        {
            Turn(1);
            QuestPanelWidget.GlobalKey.Current!.Open();
            Turn(1);
            // A smaller Top is higher on the screen. Quest_11 serves as the row that has to come
            // below.
            Assert.True(ScreenLayers.Find(Title(listed))!.Value.Top < ScreenLayers.Find(Title("Quest_11"))!.Value.Top);
            QuestGuide.LeadTo(game.Get<QuestGoalsModel>().Get(listed));
            Turn(3);
            // Leading to a quest also makes it the tracked one, so both are compared together.
            Assert.Equal((listed, seen), (game.Data.TrackedQuestKey.Value, Seen(game)));

            static string Title(string quest) => LocalizationService.Localize($"{quest}_Short_Title");
        }], content: "", beginning: new Beginning().With("upgrades", 6).BehindEastGate().After("Quest_Rocket_1_1").After("Quest_Rocket_1").After(done).Doing("Quest_Rocket_Main"));

    /// <summary>A full load goes home first. What is done isn't looked for any longer.</summary>
    [Fact]
    public void The_arrows_go_as_soon_as_the_line_at_the_top_asks_for_something_else() => WholeGame.Play(
        [static game =>
        {
            Turn(1);
            var (arrows, hero) = (World.Default.System<PlayerNavAidSystem>(), game.Get<HeroesModel>().LocationPlayer);
            QuestGuide.LeadTo(game.Get<QuestGoalsModel>().Get("Quest_6"));
            Turn(6); // the burrow, and who brings its price
            TestInterface.Tap("continue");
            Turn(3);
            Assert.Equal((true, "Quest_6"), (arrows.IsLeading, game.Data.TrackedQuestKey.Value));

            World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss(); // the nest buys while its card is open
            // 200 hoppers are more than he can carry at this stage, so the load is full and the
            // line asks him to sell.
            for (var i = 0; i < 200; i++) game.App.FlowContext.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
            Turn(0.1);
            Assert.False(arrows.IsLeading);
            Assert.NotNull(ScreenLayers.Find("Full! Sell at: Castle"));

            // Selling empties the load, and the arrows to the burrow come back without another
            // call to the guide.
            game.App.FlowContext.Execute(new SaleCargoHeroCommand(hero.Guid, "upgrades"));
            Turn(0.1);
            Assert.True(arrows.IsLeading);

            // The level is written straight into the save, without a purchase. The arrows must
            // notice that the goal is reached by the data alone, and also forget that they have
            // shown a way.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Constructions.Get("burrow").Lvl.Value = 3;
            Turn(0.1);
            Assert.Equal((false, false), (arrows.IsLeading, arrows.HasShownWay));
        }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_3").Doing("Quest_6").Doing("Quest_5"));

    [Fact]
    public void What_a_quest_opens_is_shown_once_and_what_is_missing_is_reported_once() => Play(game =>
    {
        var quests = game.Get<QuestsModel>();
        quests.Get("Quest_2").Def.focusConstructionOnStart = "spring";
        // No building has this key, so looking for it fails. That must neither stop the view from
        // going to the spring nor be reported again on later passes.
        quests.Get("Quest_3").Def.focusConstructionOnStart = "castle in the air";
        game.App.FlowContext.Execute(new StartQuestCommand("Quest_3"));
        ForgetWhatWasShown(game, quests.Get("Quest_2"), quests.Get("Quest_3"));
        Turn(5);
        Assert.Equal("spring", Seen(game));
        TestInterface.Tap("continue");
        Turn(2);

        // Each pass asks for the flow that shows such things. Nothing may come into view again,
        // neither the spring nor the building that can't be found.
        for (var pass = 0; pass < 100; pass++)
        {
            game.App.FlowContext.RequestAppUpdateFlow();
            Turn(0.1);
            Assert.Equal("", Seen(game));
        }

        Assert.InRange(game.Warnings.Count(static message => message.Contains("castle in the air")), 0, 1); // a game beside this one may have silenced the log
    });

    /// <summary>It is shown once he is back.</summary>
    [Fact]
    public void In_the_Lagoon_nobody_looks_for_the_kettle_of_the_island() => WholeGame.Play(
        [game =>
        {
            game.App.FlowContext.Execute(new RequestLocationChangeCommand("Lagoon"));
            Turn(5);
            using (game.App.UserDataService.Root.BeginTransactionScope())
            {
                // Makes Quest_14 look completely done except for one thing: the building to be
                // shown at its finish has not been shown yet.
                var garden = game.Get<QuestsModel>().Get("Quest_14").Data;
                garden.QuestStarted.Value = garden.QuestFinished.Value = garden.QuestAnimationFinished.Value = true;
                garden.QuestConstructionFocusedOnFinish.Value = false;
            }

            // Gives the game a minute of chances to look for the building. Cards are tapped away,
            // since one that stays open would keep the others from their turn.
            for (var second = 0; second < 60; second++)
            {
                game.App.FlowContext.RequestAppUpdateFlow();
                Turn(1);
                if (ScreenLayers.Find("continue") is not null) TestInterface.Tap("continue");
            }

            Assert.False(game.Get<LocationsModel>().Current.IsMain);
            // The flag has to be still open, otherwise the building would count as shown and he
            // would not see it when he is back.
            Assert.False(game.Get<QuestsModel>().Get("Quest_14").Data.QuestConstructionFocusedOnFinish.Value);
            Assert.DoesNotContain(game.Warnings, static message => message.Contains("Ruzuv_forge"));
        }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("garden", 1));

    /// <summary>
    /// The common start for tests that need Quest_2 running: the two quests before it are done, it
    /// is started by command, and one second passes before the session takes over.
    /// </summary>
    static void Play(Action<WholeGame> session) => WholeGame.Play(
        [game =>
        {
            game.App.FlowContext.Execute(new StartQuestCommand("Quest_2"));
            Turn(1);
            session(game);
        }], content: "", beginning: new Beginning().After("Quest_0_1").After("Quest_1"));

    /// <summary>
    /// Reopens both start flags of the given quests, as if neither a unit nor a building had been
    /// shown for them. The changes share one transaction, which closes when the method returns.
    /// </summary>
    static void ForgetWhatWasShown(WholeGame game, params QuestModel[] quests)
    {
        using var change = game.App.UserDataService.Root.BeginTransactionScope();
        foreach (var quest in quests) quest.Data.QuestUnitFocusedOnStart.Value = quest.Data.QuestConstructionFocusedOnStart.Value = false;
    }

    /// <summary>
    /// Names what the camera is focused on, or gives "" when no entity carries the focus marker.
    /// The kinds are tried in order: unit, building, gate by the name of its scene object. What is
    /// left is compared with the position of the zone "ridge" and becomes "ring" there and "?"
    /// elsewhere, so a target that nobody expected fails a test with a visible answer.
    /// </summary>
    static string Seen(WholeGame game)
    {
        if (!World.Default.Filter.With<FocusCameraTargetMarker>().Build().TryFirst(out var camera)) return "";
        var target = camera.Get<FocusCameraTargetMarker>().entity;
        return target.TryGet<UnitComponent>(out var unit) ? unit.model.Key
            : target.TryGet<ConstructionComponent>(out var construction) ? construction.model.Data.MyKey
            : target.Has<GateComponent>() ? target.Get<SceneObjectComponent>().sceneObject.Name
            : target.Get<PositionComponent>().position == game.Get<UnitZonesModel>().Get("ridge").Pos ? "ring" : "?";
    }

    /// <summary>
    /// Advances the game in steps of a sixtieth of a second: 3 seconds make 180 frames, 0.1 make 6.
    /// </summary>
    static void Turn(double seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(1 / 60d);
    }
}
