/*
 * Plays whole games and checks when the camera leaves the player to show something, what is said
 * meanwhile, and that the view comes back afterwards. The tests start a flow or set a component,
 * let seconds pass with Turn, and read the current virtual camera, the words on the screen and the
 * number of open pages. AssertQuiet stands for the state of rest to which most of them return.
 * Turn must run between cause and check, since flows move on with the frames.
 */
namespace Grellix.Game.Tests;

/// <summary>What the camera shows by itself, in the running game.</summary>
public class FocusFlowTests
{
    [Fact]
    public void A_finished_build_is_shown_once_and_not_behind_a_page() => WholeGame.Play([
        game =>
        {
            game.App.FlowContext.Execute(new FinishConstructionProgressFocusCommand("winter_base")); // a quest has led here
            game.App.FlowContext.Execute(new StartConstructionProgressCommand("winter_base"));
            Building(game).Set(new ConstructionProgressComponent { needToFocus = true });
            var navigator = game.App.Navigator!;
            NavigatorRoutes.Alert(navigator, AlertDialogWidget.YesNo("QUIT_GAME")).Forget();
            // The alert is open for these eight seconds, so the build that asks for focus has to
            // wait for it.
            Turn(8);
            Assert.Equal("PlayerView", VirtualCamera.Current!.Object.Name);

            navigator.Pop();
            Turn(6); // he looks up first
            Assert.Equal("View", VirtualCamera.Current!.Object.Name);
            Assert.NotNull(ScreenLayers.Find("Finished! Come and have a look."));
            TestInterface.Tap("continue");
            Turn(3);
            AssertQuiet(navigator);
        },
        game =>
        {
            // The same request once more, in the second step of the play: this time the view has
            // to stay with the player.
            Building(game).Set(new ConstructionProgressComponent { needToFocus = true });
            game.App.FlowContext.RequestAppUpdateFlow();
            Turn(2);
            AssertQuiet(game.App.Navigator!);
        },
    ]);

    [Fact]
    public void A_gate_that_the_tutorial_names_is_shown_while_it_is_closed() => WholeGame.Play([game =>
    {
        var gate = default(Entity);
        // There is no break, so the last gate of that name would win; if there is none, gate stays
        // default.
        foreach (var any in World.Default.Filter.With<GateComponent>().Build())
            if (any.Get<SceneObjectComponent>().sceneObject.Name == "East gate") gate = any;
        Turn(1);
        World.Default.InitiateFlow(new TutorialEntityFocusFlow("East gate", IsGate: true)).Forget();
        Turn(2.5);
        // IsAlive matters here: with no gate found and no camera on a target, both sides would be
        // default and equal.
        Assert.True(gate.IsAlive && gate == Seen);
        TestInterface.Tap("continue");
        Turn(3);
        AssertQuiet(game.App.Navigator!);

        // The same flow as before, but for an open gate it has to end without taking the view.
        gate.Get<GateComponent>().isOpened = true;
        World.Default.InitiateFlow(new TutorialEntityFocusFlow("East gate", IsGate: true)).Forget();
        Turn(2);
        AssertQuiet(game.App.Navigator!);
    }], content: "");

    [Fact]
    public void Who_holds_a_rare_unit_reads_that_and_keeps_his_view() => WholeGame.Play([game =>
    {
        TestInterface.KnowButtons();
        var units = World.Default.Filter.With<UnitComponent>().Build();
        Turn(2);
        var held = default(Entity);
        // Runs to the end on purpose, which leaves the last unit of the filter in held.
        foreach (var unit in units) held = unit; // not the first of its kind
        var model = held.Get<UnitComponent>().model;
        model.Def.hasCatchingCamera = true;
        held.Set(new UnitCatchingMarker());
        model.IsCatching = true;
        game.App.FlowContext.RequestAppUpdateFlow();
        Turn(1);
        // The words appear without a flight: the player's camera stays and no page is added.
        AssertQuiet(game.App.Navigator!);
        Assert.NotNull(ScreenLayers.Find($"{LocalizationService.Localize(model.Key)}, a rare one! Hold on to it!"));
    }]);

    /// <summary>It appears while one looks.</summary>
    [Theory]
    [InlineData("winter_base", 4, "Storm light", "This is the storm jar! Its lightning opens the portal to a new land.")]
    [InlineData("ice_works", 1, "Storm light", "This is the storm jar! Its lightning opens the portal to a new land.")]
    [InlineData("campfire_1", 1, "Thaw", "The fire burns, and spring comes! Here your arms thaw.")]
    public void A_new_level_in_the_snow_shows_what_it_brings(string building, int level, string brought, string news) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new(405, 0, 36));
        Turn(2);
        // The decoration is hidden at first, so the search has to include inactive objects.
        var decoration = Scenes.Find(brought, inactive: true)!;
        Assert.False(decoration.Active);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<ConstructionsModel>().Get(building).Data.Lvl.Value = level;
        World.Default.InitiateFlowOfTap(new UpgradeConstructionFocusFlow(building)).Forget();
        // Waits ten seconds at most, in 20 steps of half a second, and stops as soon as the news
        // is read.
        for (var i = 0; i < 20 && !IsSaid(news); i++) Turn(0.5f);
        Assert.True(IsSaid(news));
        Assert.True(decoration.Active);

        var creature = game.Get<HeroesModel>().LocationPlayer;
        Turn(0.7);
        var place = creature.Position;
        Input.KeyDown(KeyCode.A); // he needn't wait until the view is back
        Turn(0.7);
        Input.KeyUp(KeyCode.A);
        // The beginning puts the building one level below the tested one: winter_base starts at 3
        // and goes to 4, ice_works starts at 0 and goes to 1. For ice_works, winter_base already
        // stands at 4.
        Assert.True(creature.Position.X < place.X - 2);
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", building == "ice_works" ? 4 : 3).With("ice_works", building == "winter_base" ? 1 : 0));

    /// <summary>He stayed at the sign, where he could buy more, and went on.</summary>
    [Theory]
    [InlineData(false), InlineData(true)]
    public void Who_already_hunts_again_reads_what_his_purchase_has_brought(bool hasJustBought) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new(405, 0, 36));
        Turn(2);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build().TryFirst(out var player));
        // The marker alone makes him a hunter here; no rod has to be in use.
        player.Set(new HeroIsFishingMarker { activeRods = [] });
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<ConstructionsModel>().Get("campfire_1").Data.Lvl.Value = 1;
        // This call makes the difference between the two cases: with it the view flies although he
        // hunts, without it the view stays.
        if (hasJustBought) World.Default.System<CalmSystem>().Answer();
        World.Default.InitiateFlowOfTap(new UpgradeConstructionFocusFlow("campfire_1")).Forget();
        var hasFlown = false;
        for (var i = 0; i < 20; i++)
        {
            Turn(0.2);
            // Looks every 0.2 seconds for four seconds and remembers a flight that is over before
            // the loop ends.
            hasFlown |= Showing.IsViewAway;
        }

        Assert.Equal(hasJustBought, hasFlown);
        // The purchase has its effect in both cases, whether the view has flown or not.
        Assert.True(Scenes.Find("Thaw", inactive: true)!.Active);
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", 3).With("ice_works", 0));

    [Theory]
    [InlineData("Escape")]
    [InlineData("minimised")]
    [InlineData("destroyed")]
    public void Whatever_happens_during_a_flight_everything_is_shown_in_turn(string what) => WholeGame.Play([game =>
    {
        var flow = new FocusConstructionFlow("winter_base", "gate_opened");
        var context = game.App.FlowContext;
        // Both flows start at once. The second has to wait for the first and mustn't be lost,
        // whatever happens to the first.
        Task[] flights = [context.InitiateFlow(flow), context.InitiateFlow(new FocusConstructionFlow("upgrades", "evolution"))];
        Turn(0.7);
        // The disturbance comes 0.7 seconds after the start, before any words have been checked.
        // Being minimised is a pause and a return with no frame between them.
        if (what == "Escape") Press(KeyCode.Escape);
        if (what == "minimised") WindowEvents.SetPaused(true);
        if (what == "minimised") WindowEvents.SetPaused(false);
        if (what == "destroyed") Building(game).Destroy();
        Turn(2);
        // In the middle of the queue the first text is read and the second isn't yet; after the
        // tap it is the other way round.
        Assert.Equal((true, false), (IsSaid("The gate stands open!"), IsSaid("Grellix has grown!")));
        TestInterface.Tap("continue");
        Turn(5);
        Assert.Equal((false, true), (IsSaid("The gate stands open!"), IsSaid("Grellix has grown!")));
        TestInterface.Tap("continue");
        Turn(3);
        foreach (var flight in flights) flight.Done();
        AssertQuiet(game.App.Navigator!);
    }]);

    [Fact]
    public void A_skin_won_before_there_is_a_wardrobe_holds_nothing_up() => WholeGame.Play([game =>
    {
        TestInterface.KnowButtons();
        // With no wardrobe in the world both flows have to finish at once, or a runner would
        // remain and block what comes later.
        for (var won = 0; won < 2; won++) game.App.FlowContext.InitiateFlow(new FocusOnSkinConstructionFlow()).Done();
        Turn(1);
        Assert.Empty(game.App.FlowRunners);
        Assert.Equal("PlayerView", VirtualCamera.Current!.Object.Name);

        var wardrobe = World.Default.CreateEntity();
        var model = game.Get<ConstructionsModel>().Get("winter_base");
        // Gives the model of winter_base the key of the wardrobe, so that the new entity passes
        // for one.
        model.Def.key = "hero_skins";
        wardrobe.Set(new ConstructionComponent { model = model });
        wardrobe.Set(new PositionComponent());
        Turn(1);
        Assert.Equal("PlayerView", VirtualCamera.Current!.Object.Name); // only a site

        // Level 1 turns the site into a building, and now the skin won earlier is shown without a
        // new flow being started here.
        using (game.App.UserDataService.Root.BeginTransactionScope()) model.Data.Lvl.Value = 1;
        Turn(4);
        Assert.Equal("View", VirtualCamera.Current!.Object.Name);
        TestInterface.Tap("Continue");
        Turn(4);
        AssertQuiet(game.App.Navigator!);
    }]);

    /// <summary>
    /// The entity that the focus camera is aimed at, or default while no camera carries the marker.
    /// </summary>
    static Entity Seen => World.Default.Filter.With<FocusCameraTargetMarker>().Build().TryFirst(out var camera) ? camera.Get<FocusCameraTargetMarker>().entity : default;

    static Entity Building(WholeGame game) => game.Get<ConstructionFocusSystem>().GetFocusConstruction("winter_base");

    static bool IsSaid(string text) => ScreenLayers.Find(text) is not null;

    static void Press(KeyCode key)
    {
        Input.KeyDown(key);
        Turn(0.05);
        Input.KeyUp(key);
    }

    /// <summary>
    /// Rest means both: the player's own camera, and a single route on the navigator.
    /// </summary>
    static void AssertQuiet(NavigatorState navigator)
    {
        Assert.Equal("PlayerView", VirtualCamera.Current!.Object.Name);
        Assert.Equal(1, navigator.Count);
    }

    /// <summary>
    /// Plays 60 frames a second. A part of a frame counts as a whole one: 2.5 seconds are 150
    /// frames, 0.51 seconds are 31.
    /// </summary>
    static void Turn(double seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(1 / 60d);
    }
}
