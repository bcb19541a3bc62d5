/*
 * Checks the herds, arrows, rewards and pages of the lantern feast, from a single respawn
 * calculation to whole games begun from kept saves. The cases about arrows start the event, finish
 * its intro, place the hero with RoundWalk.Stand and then let frames pass before they ask
 * PlayerNavAidSystem where the shown way ends. Their saves mark another event as finished
 * beforehand, so that it doesn't begin in place of this one. Flows that wait for a tap are started
 * without awaiting them, because the test itself must go on turning frames and tapping.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Those whom a feast brings come back all at once.</summary>
public class FeastHerdTests
{
    [Theory]
    [InlineData(-2, 3)]
    [InlineData(1, 14)]
    public void A_herd_comes_back_together_and_not_one_by_one(int secondsAfterClock, int count) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var ring = place.App.Get<UnitZonesModel>().Get("lamplings");
        // Three are left, and the last spawn is set so that the clock ran out secondsAfterClock
        // ago. With a spawn time of 600, a value of -2 puts it 598 seconds back, so the ring keeps
        // its 3; a value of 1 puts it 601 seconds back, and all 14 are there at once.
        place.App.Write(data => (data.UnitZones.Lookup[ring.Key].UnitCount.Value, data.UnitZones.Lookup[ring.Key].LastSpawnTime.Value) = (3, new GameTime(Clock.UtcNow.AddSeconds(-ring.SpawnTimeSeconds - secondsAfterClock))));
        // The command is executed directly and no frame is turned, so the count follows from the
        // saved values and the clock alone.
        place.App.Execute(new UpdateUnitZoneRespawnCountCommand(ring.Key));
        Assert.Equal(count, ring.ActiveUnitCount);
    });

    [Fact]
    public void Show_me_leads_to_the_ring_that_is_full_or_says_that_the_clock_counts() => WholeGame.Play([static game =>
    {
        var (rings, arrows) = (game.Get<UnitZonesModel>(), World.Default.System<PlayerNavAidSystem>());
        World.Default.Execute(new StartEventCommand("Event_Lantern"));
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get("Event_Lantern")));
        var (near, other, far) = (rings.Get("lamplings"), rings.Get("lamplings_jar"), rings.Get("lamplings_steps"));
        RoundWalk.Stand(near.Pos with { Z = near.Pos.Z + 40 });
        TestInterface.Turn(60);

        Empty(near);
        Show();
        // The end must lie within 24 of the other ring's centre: anywhere on the ring is good
        // enough, but the empty one nearby isn't.
        Assert.InRange(Vector3.Distance(arrows.ShownWayEnd!.Value, other.Pos), 0, 24);
        // The message must be missing now, or finding it later wouldn't show that the second
        // request brought it up.
        Assert.Null(ScreenLayers.Find("They all come back here: the clock says when"));

        // All three are emptied right before the request, the near one again, so that no ring has
        // had the time since the first round to fill up.
        Empty(near);
        Empty(other);
        Empty(far);
        Show();
        Assert.NotNull(ScreenLayers.Find("They all come back here: the clock says when"));

        // A herd exists twice, as saved counts and as living units, and both must go. The clock
        // starts anew at this moment, so nothing is due back soon, and the transaction stays open
        // until the method ends.
        void Empty(UnitZoneModel ring)
        {
            using var _ = game.App.UserDataService.Root.BeginTransactionScope();
            var saved = game.Data.UnitZones.Lookup[ring.Key];
            (saved.UnitCount.Value, saved.RespawnUnitCount.Value, saved.LastSpawnTime.Value) = (0, 0, new GameTime(Clock.UtcNow));
            foreach (var unit in World.Default.Filter.With<UnitComponent>().Build())
                if (Vector3.Distance(unit.Get<UnitComponent>().position, ring.Pos) < 30) unit.Destroy();
        }

        // Asks for the way to the event's lights and gives the guide 150 frames, two and a half
        // seconds, to lay arrows or to show its message.
        void Show()
        {
            QuestGuide.LeadTo(game.Get<GuidanceModel>().StepTo("Event_Light"));
            TestInterface.Turn(150);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With(static data =>
    {
        data.ContextualEventsCompletedCount.Value = 1;
        data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).UpdateFinishedDates(default);
    }));

    /// <summary>He takes his time to choose what the level gives.</summary>
    [Fact]
    public void Arrows_to_the_feast_stay_after_a_new_level() => WholeGame.Play([static game =>
    {
        var (ring, arrows) = (game.Get<UnitZonesModel>().Get("lamplings"), World.Default.System<PlayerNavAidSystem>());
        World.Default.Execute(new StartEventCommand("Event_Lantern"));
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get("Event_Lantern")));
        RoundWalk.Stand(ring.Pos with { Z = ring.Pos.Z + 70 });
        TestInterface.Turn(60);
        QuestGuide.LeadTo(game.Get<GuidanceModel>().StepTo("Event_Light"));
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.IgnoreCameras, true)); // the film of a quest would wait for a tap
        // Twelve seconds pass before the end is remembered, so a way that is still being changed
        // isn't taken as the measure.
        TestInterface.Turn(60 * 12);
        var end = arrows.ShownWayEnd;
        Assert.NotNull(end);

        var location = game.Get<LocationsModel>().Current;
        while (!location.CanLevelUp) World.Default.Execute(new AddExpCommand(50));
        // The flow waits for his choice. Awaiting it here would block the test, which has to tap
        // the slot itself.
        World.Default.InitiateFlow(new LevelUpFlow(), checkSingle: false).Forget();
        TestInterface.Await("slot0View");
        // He hesitates for 40 seconds, so arrows that last only for a while after the request
        // would be gone by the time he chooses.
        TestInterface.Turn(60 * 40);
        TestInterface.Tap("slot0View");
        TestInterface.Turn(60 * 8);
        // The very same point is asked for, not just any arrows: a way to something else after the
        // new level would fail.
        Assert.Equal(end, arrows.ShownWayEnd);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With(static data =>
    {
        data.ContextualEventsCompletedCount.Value = 1;
        data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).UpdateFinishedDates(default);
    }));

    /// <summary>He has read the number before.</summary>
    [Fact]
    public void A_feast_gives_as_many_scraps_as_it_promises() => WholeGame.Play([static game =>
    {
        foreach (var pack in game.Get<TimedEventProgressionsModel>().Get("lanterns").Rewards.SelectMany(static reward => reward.drops).OfType<CardPackDropDef>())
        {
            var drop = game.App.FlowContext.Execute(new BuildDropCommand(pack), default(Drop));
            // The promise is the sum of the formulas of all parts of the pack, the gift is the
            // built drop with everything in it laid out. Parts of 3 and 5 must give 8 cards in
            // all.
            Assert.Equal(pack.drops.Sum(part => part.count.Calc(game.Get<AppSharedFormulaContext>()).ToDoubleUnsafe()), DropUtils.GetAllDrops(drop).Sum(static card => card.IntAmount));
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>He has no crab, and his line speaks of something else.</summary>
    [Fact]
    public void The_page_of_the_feast_sends_home_who_carries_many_lights() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new StartEventCommand("Event_Lantern"));
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get("Event_Lantern")));
        var home = game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos;
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("lamplings_steps").Pos);
        // He stands at a ring of the feast, so catching is switched off before any frame passes,
        // or the herd there would change what he carries.
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        TestInterface.Turn(60);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Event_Light"] = 486;
        World.Default.InitiateFlow(new OpenEventMenuFlow("Event_Lantern"), checkSingle: false).Forget();
        TestInterface.Await("Show me");
        TestInterface.Tap("Show me");
        TestInterface.Turn(150);
        // The nearest ring is right beside him, so an end within 40 of home shows that his load
        // decided the way.
        Assert.InRange(Vector3.Distance(World.Default.System<PlayerNavAidSystem>().ShownWayEnd!.Value, home), 0, 40);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With(static data =>
    {
        data.ContextualEventsCompletedCount.Value = 1;
        data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).UpdateFinishedDates(default);
    }));

    /// <summary>He has asked on the page that explains the feast, or on its list of rewards.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Behind_the_door_the_arrows_go_on_to_the_ring_whatever_the_line_at_the_top_says(bool isNew) => WholeGame.Play([game =>
    {
        var (rings, arrows) = (game.Get<UnitZonesModel>(), World.Default.System<PlayerNavAidSystem>());
        World.Default.Execute(new StartEventCommand("Event_Lantern"));
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get("Event_Lantern")));
        var snow = game.Get<ConstructionsModel>().Get("campfire_1").Pos;
        RoundWalk.Stand(snow with { Z = snow.Z - 12 });
        TestInterface.Turn(60);
        // Both ways of asking must lead to the same arrows. The flow is started without waiting
        // for it, the guide is called directly.
        if (isNew) World.Default.InitiateFlow(new EventFocusUnitFlow(game.Get<TimedEventsModel>().Get("Event_Lantern")), checkSingle: false).Forget();
        else QuestGuide.LeadTo(game.Get<GuidanceModel>().StepTo("Event_Light"));
        TestInterface.Turn(150);
        Assert.True(arrows.ShownWayEnd is { X: > 340 }); // the door is in the snow, too

        // He goes to where the arrows end and is then put back to where he began, so the arrows
        // have been followed to their end once without his having passed the door.
        RoundWalk.Stand(arrows.ShownWayEnd!.Value);
        TestInterface.Turn(30);
        RoundWalk.Stand(snow with { Z = snow.Z - 12 });
        TestInterface.Turn(60);
        Assert.True(arrows.IsLeading && arrows.ShownWayEnd is { X: > 340 }); // he has run past it

        var ring = rings.Get("lamplings");
        RoundWalk.Stand(ring.Pos with { Z = ring.Pos.Z + 70 }); // from here he sees none of them
        TestInterface.Turn(60);
        // Now that he is on the other side, the way must no longer end at the door but within 24
        // of the ring's centre.
        Assert.InRange(Vector3.Distance(arrows.ShownWayEnd!.Value, ring.Pos), 0, 24);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With(static data =>
    {
        data.ContextualEventsCompletedCount.Value = 1;
        data.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).UpdateFinishedDates(default);
    }));
}
