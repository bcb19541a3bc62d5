/*
 * Plays whole games turn by turn and checks that the line at the top, the pointer, the arrows on
 * the ground and the building cards agree about what the hero should do next. Each test hands
 * WholeGame.Play one function and a Beginning, which sets the upgrades, quests and load it starts
 * from. The function places the hero with RoundWalk.Stand, acts through commands, flows or taps,
 * lets time pass with TestInterface.Turn (sixty turns to a second), and then reads GuidanceModel,
 * the line's widget or the world's systems. World.Default, Input, Showing and ScreenLayers are
 * reached statically, so the order of steps within a test matters. Where a waiting reward would
 * take the line, TakeRewards has to run first.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What a tap on the line at the top does, where what it says can be done.</summary>
public sealed class LineTapTests
{
    /// <summary>A hundred Mushrooms pay more for a film, so there is something to choose.</summary>
    [Fact]
    public void Beside_who_takes_a_quest_a_tap_on_the_line_hands_it_in() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // Tracking comes before TakeRewards, so once the claims are gone the next step is already
        // that of Quest_14.
        World.Default.Execute(new QuestReworkTrackCommand("Quest_14", Track: true));
        TakeRewards(game);
        var (line, nest) = (QuestReworkToastWidget.GlobalKey.Current!, game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey));
        // The three places are one far off, one just outside the nest's southern edge at 1.1
        // radii, and one within it at 0.8. With a radius of 10 the last two lie 11 and 8 units
        // from the centre. Both have to count as being there.
        foreach (var (place, isThere) in new[] { (new Vector3(45, 0, 60), false), (nest.Pos - nest.Radius * 1.1f * Vector3.UnitZ, true), (nest.Pos - nest.Radius * 0.8f * Vector3.UnitZ, true) })
        {
            RoundWalk.Stand(place);
            TestInterface.Turn(30);
            // Kind and part must stay the same at all three places. Only CanTake may change with
            // the distance, so a failure here tells a wrong goal from a wrong reach.
            Assert.Equal((StepKind.HandIn, "Quest_14", isThere), (game.Get<GuidanceModel>().Next?.Kind, game.Get<GuidanceModel>().Next?.Part, line.CanTake));
            Assert.Equal(isThere, line.Context.IsCalled(HudCall.Line)); // until then other rewards have their marks
        }

        // The first tap must open the hand-in page without sending the view away. Only the second
        // tap, on the page's own button, finishes the quest.
        TestInterface.Tap("Toast");
        TestInterface.Turn(90);
        Assert.False(Showing.IsViewAway);
        TestInterface.Tap("Hand in");
        TestInterface.Turn(60);
        Assert.True(game.Get<QuestsModel>().Get("Quest_14").IsFinished);
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("garden", 1).After("Quest_0_1").After("Quest_1").Owning(100, "Mushroom_1").Doing("Quest_14"));

    /// <summary>His finger was already on its way when the card came.</summary>
    [Fact]
    public void No_tap_that_is_meant_for_what_lay_there_buys_what_the_card_sells() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        TakeRewards(game);
        TestInterface.Turn(60);
        // The building is whichever one the guidance names after the rewards are gone, not a fixed
        // key. The test throws here if the next step has no place, so the beginning must leave a
        // step that leads to a building.
        var shop = game.Get<ConstructionsModel>().Get(game.Get<GuidanceModel>().Next!.Place!.Value.Building);
        var level = shop.Lvl;
        RoundWalk.Stand(shop.Pos - shop.Radius * 0.8f * Vector3.UnitZ);
        // Single turns find the very turn in which the card opens, with four seconds as the limit.
        // A coarser wait would blur the short delay that the next line counts from that moment.
        for (var i = 0; i < 240 && !World.Default.System<WorldViewUpdateSystem>().IsCardOpen; i++) TestInterface.Turn(1);
        // Fourteen turns are a little under a quarter of a second. The card is drawn and its
        // button can be found by then, yet a tap must still be ignored.
        TestInterface.Turn(14);
        // The rectangle is read once and serves both taps, so the two presses differ in time
        // alone.
        var price = ScreenLayers.Find("costButton")!.Value;
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        TestInterface.Turn(40);
        Assert.Equal(level, shop.Lvl);
        // At least 54 turns after the opening (14 + 40) the same press has to buy exactly one
        // level. This shows that the first tap was turned down for coming early and not for
        // missing the button.
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        TestInterface.Turn(30);
        Assert.Equal(level + 1, shop.Lvl);
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").Owning(100000, "Money"));

    /// <summary>The sign stays where it is, or a press for its button would miss.</summary>
    [Fact]
    public void The_open_sign_of_a_building_never_hides_the_pointer() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // Each test here that leads the pointer sets this flag before its first call of PointTo or
        // LeadTo.
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.QuestPointerUnlocked, true));
        var nest = game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey);
        RoundWalk.Stand(nest.Pos - nest.Radius * 0.8f * Vector3.UnitZ);
        TestInterface.Turn(240);
        var from = FindPlayer().Get<PositionComponent>().position;
        // The goal lies 300 units to the south, the side on which IsSignOpen looks for the sign,
        // so the pointer is drawn towards the very place that the sign covers.
        var pointer = PointTo(from - 300 * Vector3.UnitZ);
        // Without this check the next one would pass just because no sign was there. IsSignOpen
        // probes sixty points, from 10 to 69 units south of the hero, and one hit is enough.
        Assert.True(IsSignOpen(), "No sign is open");
        Assert.False(World.Default.System<WorldViewUpdateSystem>().IsBehindSign(pointer.root.Position));
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").Owning(100, "Money"));

    /// <summary>It lies above the load, where it covers nothing of the building.</summary>
    [Fact]
    public void The_card_stays_when_a_level_was_bought() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var nest = game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey);
        RoundWalk.Stand(nest.Pos - nest.Radius * 0.8f * Vector3.UnitZ);
        TestInterface.Turn(240);
        Assert.True(IsSignOpen());
        // The command raises the level directly, without a tap on the card, so nothing but the
        // change of level can close the sign.
        World.Default.Execute(new UpgradeConstructionCommand(nest.Key, 1));
        // Eighteen rounds of ten turns watch the sign for three seconds. Looking after each round
        // also catches a sign that closes and opens again, which a single look at the end would
        // miss.
        for (var i = 0; i < 18; i++)
        {
            TestInterface.Turn(10);
            Assert.True(IsSignOpen());
        }
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").Owning(100000, "Money"));

    /// <summary>The line is seen above the page on which he buys.</summary>
    [Fact]
    public void Behind_a_page_the_line_names_no_price_that_was_paid() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_4", Track: true));
        TakeRewards(game);
        TestInterface.Turn(60);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        Assert.Equal(StepKind.Buy, game.Get<GuidanceModel>().Next?.Kind);
        World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
        TestInterface.Turn(60);
        // Text and row are both read before the purchase, because the guidance may move on to
        // another step once it is paid. The row is what the step is about, and the command below
        // buys exactly that.
        var (before, row) = (line.Detail, game.Get<GuidanceModel>().Next!.About);
        World.Default.Execute(new UpgradeCommand(row, ConstructionModel.HomeKey, false));
        TestInterface.Turn(10);
        // Only a change is asked for and no certain wording. It has to come within ten turns,
        // while the page is still open.
        Assert.NotEqual(before, line.Detail);
    }], content: "", beginning: new Beginning().With("upgrades", 5).With("black_market", 1).With("spring", 1).After("Quest_0_1").After("Quest_1").After("Quest_2").Owning(5000, "Money").Owning(500, "Caviar").Doing("Quest_4"));

    /// <summary>
    /// The pointer is first placed with nothing in its way, then a bubble is put exactly where its
    /// arrow stood, and the pointer led to the same goal must settle somewhere else.
    /// </summary>
    [Fact]
    public void The_pointer_leaves_a_bubble_free_that_can_be_bought() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.QuestPointerUnlocked, true));
        // The goal is computed once and used for both calls of PointTo, so the bubble is the only
        // thing that differs between them.
        var goal = FindPlayer().Get<PositionComponent>().position + 300 * Vector3.UnitX;
        var before = PointTo(goal).arrow.Position;
        var bubble = new SceneObject("Bubble");
        bubble.Transform.Position = before;
        // One scene object fills all four roles of the component, so area, bubble and price share
        // the single position set above.
        World.Default.CreateEntity().Set(new BoosterSpawnerItemComponent { spawnItem = bubble, spawnArea = bubble, bubble = bubble, price = bubble, skin = [] });
        var pointer = PointTo(goal);
        // This proves that the bubble claims its place at all. Otherwise the check below would
        // also hold if bubbles were ignored and the arrow had merely drifted.
        Assert.True(World.Default.System<WorldViewUpdateSystem>().IsTaken(before));
        Assert.False(World.Default.System<WorldViewUpdateSystem>().IsTaken(pointer.arrow.Position));
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1"));

    /// <summary>Over an animal that gets away stands why. A bar alone leaves room.</summary>
    [Theory]
    [InlineData(SlipReason.TooFast, true)]
    [InlineData(SlipReason.None, false)]
    public void The_pointer_leaves_words_over_an_animal_free(SlipReason said, bool isTaken) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.QuestPointerUnlocked, true));
        // The size is changed before anything is measured, since the place for the bar is derived
        // from where the arrow stands on this screen.
        ScreenLayers.Resize(1280, 720);
        TestInterface.Turn(10);
        var player = FindPlayer().Get<PositionComponent>().position;
        // Lerp doesn't clamp its amount, so 1.4 goes past the arrow on the line from the player.
        // With the arrow 10 units away the place is 14 units away.
        var place = Vector3.Lerp(player, PointTo(player + 300 * Vector3.UnitX).arrow.Position, 1.4f); // beside the creature's face, before which no bar stands
        // Both cases add the same bar at the same place, with 10 of 30 health. Only the reason for
        // slipping differs, so the words alone decide whether the place is taken.
        game.Get<UiDynamicContext>().Add(new UnitHealthBarUiDynamicData(Lifetime.Eternal) { UnitKey = "hopper", Health = 10, MaxHealth = 30, Scale = 1, Slip = said, WorldPos = place });
        TestInterface.Turn(10);
        Assert.Equal(isTaken, World.Default.System<WorldViewUpdateSystem>().IsTaken(place));
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1"));

    /// <summary>The rocket's bridge lies to the west. But the pointer has the rocket's picture, and he sees that.</summary>
    [Fact]
    public void What_is_seen_needs_a_pointer_only_across_the_water_and_that_points_at_it() => WholeGame.Play([static _ =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.QuestPointerUnlocked, true));
        // Both goals lie straight ahead along Z, 50 and 40 units away. The first has water between
        // and needs a pointer, the second can simply be walked to.
        foreach (var (from, goal, isAcross) in new[] { (new Vector3(79, 0, 100), new Vector3(79, 0, 150), true), (new Vector3(45, 0, 60), new Vector3(45, 0, 100), false) })
        {
            RoundWalk.Stand(from);
            TestInterface.Turn(120);
            World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss(); // the market's card would hide it
            // The dismissal needs a turn to take effect before the goal is marked.
            TestInterface.Turn(1);
            LeadTo(goal);
            // Both goals must count as clearly seen. If one were hidden, its pointer could be
            // explained by that and would say nothing about the water.
            Assert.True(World.Default.System<WorldViewUpdateSystem>().IsClearlySeen(goal, wasHidden: true));
            // The pointer entity keeps its component in both cases, and a null place means that no
            // pointer is shown.
            Assert.Equal(isAcross, FindPlayer().Get<ShownPointerComponent>().place is not null);
            // The angle is taken between the arrow and the straight line to the goal. At most 3
            // degrees leaves no room for an arrow that turns towards the bridge.
            if (isAcross) Assert.InRange(Maths.Degrees(PointTo(goal).arrow.Forward, goal - from), 0, 3);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 9).After("Quest_0_1").After("Quest_1").After("Quest_5"));

    /// <summary>The way to the rocket goes round by the pier.</summary>
    [Fact]
    public void The_way_that_is_left_falls_with_each_step() => WholeGame.Play([static _ =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.QuestPointerUnlocked, true));
        var (path, goal) = (new GroundPath(), new Vector3(79, 0, 150));
        // The test asks the ground for its own path and uses its length as the measure. The start
        // is fixed, so what the pointer says can be compared with path.Length minus what was
        // walked.
        Assert.True(World.Default.Ground.Path(new Vector3(-50, 0, 0), goal, path));
        var left = new List<int>();
        // The hero is set down every 20 units and stops short of the last 60. On a path of 300
        // units that gives twelve readings, from 0 to 220.
        for (var walked = 0f; walked < path.Length - 60; walked += 20)
        {
            RoundWalk.Stand(path.At(walked));
            // TrimEnd takes off any mix of the two characters at the end, so a text like "240M."
            // becomes 240. Any other unit or a fraction makes the parse fail, and the test with
            // it.
            left.Add(int.Parse(PointTo(goal).distanceTxt.text!.TrimEnd('M', '.')));
            // Each reading may be off by 6 either way. As the stops are 20 apart, two neighbouring
            // readings within these bounds still differ by at least 8.
            Assert.InRange(left[^1], path.Length - walked - 6, path.Length - walked + 6);
        }

        Assert.Equal(left.OrderDescending(), left);
    }], content: "", beginning: new Beginning().With("upgrades", 9).After("Quest_0_1").After("Quest_1").After("Quest_5"));

    /// <summary>He waits beside the jar, and for a few minutes only. A reward can wait, and a tap on the line doesn't take it meanwhile.</summary>
    [Fact]
    public void Whom_the_player_has_let_out_comes_first() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.UnitPointerUnlocked, true));
        var (jar, spark, guidance) = (game.Get<ConstructionsModel>().Get("Reactor"), game.Get<UnitZonesModel>().Get("spark"), game.Get<GuidanceModel>());
        RoundWalk.Stand(RoundWalk.Stops(jar).First());
        TestInterface.Turn(120);
        // The guest must be empty first, or the wait below would end at once and prove nothing.
        Assert.Equal("", guidance.Guest);
        // The zone is told to wait before its count is updated by the command. The spark then
        // appears some time later, so the loop below looks once a second for up to ten seconds.
        spark.WaitToSpawn = true;
        World.Default.Execute(new UpdateUnitZoneRespawnCountCommand(spark.Key));
        for (var i = 0; i < 10 && guidance.Guest.Length == 0; i++) TestInterface.Turn(60);
        Assert.Equal("spark", guidance.Guest);
        TestInterface.Turn(10);
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        Assert.False(line.CanTake);
        // Tracking a quest that is done would normally offer its reward on the line. Title, icon
        // and CanTake must all stay with the guest nonetheless.
        World.Default.Execute(new QuestReworkTrackCommand("Quest_10", Track: true)); // that is done
        TestInterface.Turn(10);
        Assert.Equal(("Catch Spark", "spark", false), (line.Title, line.Icon, line.CanTake));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>His arms don't reach it from there, but its card is open.</summary>
    [Fact]
    public void Who_has_called_a_building_that_buys_his_load_sells_it_there() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var igloo = game.Get<ConstructionsModel>().Get("winter_base");
        RoundWalk.Stand(igloo.Pos - 26 * Vector3.UnitX);
        // The load is written straight into the hero's data, inside a transaction scope like the
        // other direct writes to Currencies in these tests.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["SnowFlake"] = 2160;
        TestInterface.Turn(10);
        // Call takes the building's entity and not its model, so the entity is searched by
        // comparing models. The hero's own position is passed along, as he stands 26 units off.
        foreach (var building in World.Default.Filter.With<ConstructionComponent>().Build())
            if (building.Get<ConstructionComponent>().model == igloo) World.Default.System<ConstructionUiDynamicDataSystem>()!.Call(building, game.Get<HeroesModel>().LocationPlayer.Position);
        TestInterface.Turn(120);
        // The amount is read through CurrenciesModel and not from the hero's data written above.
        // The whole load of 2160 has to be there after two seconds, not just a part.
        Assert.Equal(2160, game.Get<CurrenciesModel>().Get("SnowFlake").Amount);
    }], content: "", beginning: new Beginning().BehindEastGate().With("upgrades", 9).With("winter_base", 1));

    /// <summary>What runs out again never looked like a part of what he has paid for.</summary>
    [Fact]
    public void What_a_booster_adds_to_the_load_counts_and_shines() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // Both values are taken before the booster starts. Change is a plain value held from that
        // moment, while later calls of the local function ask the model anew.
        var (own, change) = (hero.CargoSize, Change());
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<TimedLimitedBoostersModel>().Get("Quest_Cargo").Activate(commandFromTheBeginning: true);
        TestInterface.Turn(10);
        // The booster has to add exactly 12 to the hero's room and to both numbers on the sign.
        // From 20 and a next level of 25 it would be 32, 32 and 37.
        Assert.Equal((own + 12, change.Now + 12, change.Next + 12), (hero.CargoSize, Change().Now, Change().Next)); // signs count the room as the screen does
        // The search is for the exact text, colour tag included. It begins with 0, so the hero
        // must carry nothing at this point.
        Assert.NotNull(ScreenLayers.Find($"0 / <color=#ffe08a>{own + 12}</color>"));

        // First throws if the building lists no change of the cargo capacity, so the nest must
        // still have a level that raises it.
        HeroChange Change() => game.Get<BoostConstructionsModel>().Get(ConstructionModel.HomeKey).ListChanges(hero).First(static one => one.Parameter == HeroParameter.CargoCapacity);
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1"));

    /// <summary>He saw it there and taps, but the view has set out for something else.</summary>
    [Fact]
    public void A_reward_is_taken_also_where_the_line_was_before_a_flight() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        Assert.True(game.Get<GuidanceModel>().Own is { IsClaim: true });
        // The quest's key is kept now, because after the tap the guidance no longer has this claim
        // as its own step.
        var quest = game.Get<GuidanceModel>().Own!.Part;
        // The rectangle is remembered before the view sets out. The press below goes to these old
        // coordinates, whatever the screen shows there by then.
        var line = ScreenLayers.Find("Toast")!.Value;
        World.Default.InitiateFlowOfTap(new ShowStepFlow(game.Get<GuidanceModel>().StepTo(CurrencyKeys.Money))).Forget();
        // The flight takes some turns to become a film, so the test waits for it in single turns
        // and gives up after five seconds. The check behind the loop tells the two endings apart.
        for (var i = 0; i < 300 && !Showing.IsFilm; i++) TestInterface.Turn(1);
        Assert.True(Showing.IsFilm);
        // Press and release are sent separately with two turns between them, as a finger would do
        // it, and aim at a point instead of at a named button.
        Input.PointerDown(0, new Vector2(line.MidX, line.MidY));
        TestInterface.Turn(2);
        Input.PointerUp(0, new Vector2(line.MidX, line.MidY));
        TestInterface.Turn(2);
        Assert.True(game.Get<QuestsModel>().Get(quest).IsFinished);
    }], content: "", beginning: new Beginning().With("upgrades", 4).Doing("Quest_0_1"));

    /// <summary>An arrow over one of them is enough for whoever stands beside them.</summary>
    [Theory]
    [InlineData(20, 0, false)]
    [InlineData(-60, 20, true)]
    public void The_view_flies_only_to_animals_that_he_does_not_see(float x, float z, bool isFilm) => WholeGame.Play([game =>
    {
        // With catching switched off the hero can stand near animals for the whole test without
        // changing what there is to see.
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        RoundWalk.Stand(new(x, 0, z));
        TestInterface.Turn(60);
        World.Default.InitiateFlowOfTap(new ShowStepFlow(game.Get<GuidanceModel>().StepTo(CurrencyKeys.Money))).Forget();
        var hasFlown = false;
        for (var i = 0; i < 120; i++)
        {
            TestInterface.Turn(1);
            // The result is gathered over all 120 turns, so a film that begins and ends in between
            // still counts.
            hasFlown |= Showing.IsFilm;
        }

        // Where a film is expected the second half is true by itself. Without one, a living animal
        // must be marked, so from (20, 0) the result has to be no film and a mark.
        Assert.Equal((isFilm, true), (hasFlown, isFilm || World.Default.System<PreyMarkSystem>().Marked.IsAlive));
    }], content: "", beginning: new Beginning());

    /// <summary>The buttons are still there as the view sets out, and there again as it comes back. What was tapped opens while the view still moves.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_tap_counts_though_the_view_is_on_its_way(bool isComingBack) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.InitiateFlow(new FocusConstructionFlow("pond")).Forget();
        TestInterface.Turn(20);
        // Twenty turns after the start the view is already away but the film hasn't begun. This is
        // the short stretch that the first case is about.
        Assert.Equal((true, false), (Showing.IsViewAway, Showing.IsFilm));
        // In the case of setting out the condition is false at once and the loop is skipped. When
        // coming back it runs until the view is home, for ten seconds at most.
        for (var i = 0; i < 600 && isComingBack && Showing.IsViewAway; i++)
        {
            TestInterface.Turn(1);
            // A page that opens over the first one is closed straight away, so that it neither
            // keeps the view away nor is mistaken for the page checked below.
            if (game.App.Navigator!.Count > 1) game.App.Navigator.Top.Close();
        }

        World.Default.InitiateFlowOfTap(new OpenUpgradesFlow()).Forget();
        TestInterface.Turn(20);
        Assert.Equal("upgrades_menu", game.App.Navigator!.Top.Name);
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1"));

    /// <summary>He is out for Mushrooms, and reads at home that other quests are done.</summary>
    [Fact]
    public void A_reward_that_he_has_read_at_home_waits_for_his_tap_wherever_he_goes() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_14", Track: true));
        var (line, guidance, nest) = (QuestReworkToastWidget.GlobalKey.Current!, game.Get<GuidanceModel>(), game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey));
        // The hero reads the line at the nest first and only then goes far away. The other way
        // round the test would not show that a reward, once read, goes along with him.
        foreach (var place in new[] { nest.Pos - nest.Radius * 1.1f * Vector3.UnitZ, new(45, 0, 60) })
        {
            RoundWalk.Stand(place);
            TestInterface.Turn(60);
            // Own still names the tracked Quest_14 while the line offers the reward of another
            // quest. Both must hold at both places.
            Assert.Equal(("Quest_14", true), (guidance.Own?.Quest, line.CanTake));
        }

        TestInterface.Tap("Toast");
        TestInterface.Turn(60);
        // The tap has to finish Quest_0_1 and leave nothing further to take, though Quest_14 is
        // still running.
        Assert.Equal((true, false), (game.Get<QuestsModel>().Get("Quest_0_1").IsFinished, line.CanTake));
    }], content: "", beginning: new Beginning().With("upgrades", 4).With("garden", 1).Doing("Quest_0_1").Doing("Quest_14"));

    /// <summary>He is out for Magpies, and wants some Coins besides. Arrows and pointer mean the same animals, and their pay has to be sold.</summary>
    [Fact]
    public void Who_carries_the_Coins_that_he_has_asked_for_is_led_to_where_he_sells_them() => WholeGame.Play([static game =>
    {
        var (guidance, arrows) = (game.Get<GuidanceModel>(), World.Default.System<PlayerNavAidSystem>());
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_1_1", Track: true));
        RoundWalk.Stand(new(-40, 0, 90));
        TestInterface.Turn(60);
        // He asks for 27 Coins. Further down he is given 30, which covers the wish and turns the
        // line from the hunt to the sale.
        QuestGuide.LeadTo(guidance.StepTo(CurrencyKeys.Money, 27));
        TestInterface.Turn(500);
        Assert.StartsWith("This way: ", QuestReworkToastWidget.GlobalKey.Current!.Title);
        // The arrows may already have ended here, so their end is checked only if there is one. It
        // must then lie within 30 units of the guidance's target.
        if (arrows.ShownWayEnd is { } end) Assert.InRange(Vector3.Distance(end, guidance.Target!.Value.Position), 0, 30);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Money"] = 30;
        TestInterface.Turn(30);
        // The goal changes without a tap or a new request. Half a second after the load reaches
        // the sum, line and guidance must both name the building that buys it.
        Assert.Equal(("Enough! Sell at: Castle", "upgrades"), (QuestReworkToastWidget.GlobalKey.Current!.Title, guidance.Target?.Key));
    }], content: "", beginning: new Beginning().BehindEastGate().Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1"));

    /// <summary>
    /// The first tap takes the reward. A second one soon after is treated as left over and must
    /// show no way, while a later one counts again.
    /// </summary>
    [Fact]
    public void Who_taps_once_more_after_a_reward_is_led_nowhere() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var quest = game.Get<GuidanceModel>().Own!.Part;
        TestInterface.Tap("Toast");
        TestInterface.Turn(20);
        Assert.True(game.Get<QuestsModel>().Get(quest).IsFinished);
        // The first round taps 20 turns after the reward and expects nothing. The second follows
        // 90 turns later, with the same tap, and expects a way.
        foreach (var isLed in new[] { false, true })
        {
            TestInterface.Tap("Toast");
            TestInterface.Turn(90);
            Assert.Equal(isLed, World.Default.System<PlayerNavAidSystem>().HasShownWay);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 4).Doing("Quest_0_1"));

    /// <summary>Outside the portal the line means one of two herds, and inside the other one is nearer.</summary>
    [Fact]
    public void Behind_a_door_no_arrows_lead_away_from_those_whom_the_line_names() => WholeGame.Play([static game =>
    {
        var (arrows, guidance) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>());
        TestInterface.Turn(120);
        QuestGuide.LeadTo(guidance.Own!);
        TestInterface.Turn(600);
        TestInterface.Tap("continue");
        TestInterface.Turn(200);
        // Arrows must be leading before he goes through the door. Otherwise their absence inside
        // would prove nothing.
        Assert.True(arrows.IsLeading);
        World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("portal_door"))).Forget();
        TestInterface.Turn(600);
        // The nearest prey is another kind inside than the one the arrows were started for, and so
        // the old way has to end.
        Assert.Equal("mite", game.Get<IWays>().Prey?.Unit);
        Assert.False(arrows.IsLeading, $"It leads to {arrows.ShownWayEnd}");
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>Another one may be nearer than on the way before.</summary>
    [Fact]
    public void View_and_arrows_lead_to_the_same_animal_as_the_pointer_and_end_beside_it() => WholeGame.Play([static game =>
    {
        var (arrows, guidance, ways) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>(), game.Get<IWays>());
        RoundWalk.Stand(new(-40, 0, 0));
        TestInterface.Turn(120);
        QuestGuide.LeadTo(guidance.Own!);
        TestInterface.Turn(300);
        // Marker and pointer must mean the very same entity, not only the same kind. The pattern
        // also fails if the marked animal is no longer alive.
        Assert.True(World.Default.System<PreyMarkSystem>().Marked is { IsAlive: true } shown && shown == World.Default.System<GuidanceSystem>().Prey); // "Catch this one!"
        Assert.InRange(Vector3.Distance(ways.Prey!.Value.Position, ways.Here), 0, 45);
        Assert.False(arrows.IsLeading, $"It leads to {arrows.ShownWayEnd}");
        RoundWalk.Stand(new(-60, 0, 110));
        TestInterface.Turn(60);
        // The place handed over is that of an earlier way, but the prey is named with it. The
        // arrows must therefore end within 30 units of the present target and not simply go where
        // they were told.
        arrows.LeadTo(new(27, 0, 8), prey: ways.Prey!.Value.Unit);
        TestInterface.Turn(5);
        Assert.True(arrows.IsLeading);
        Assert.InRange(Vector3.Distance(arrows.ShownWayEnd!.Value, guidance.Target!.Value.Position), 0, 30);
    }], content: "", beginning: new Beginning().With("upgrades", 6).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_5").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1"));

    /// <summary>From the snow's base the root door is far. He runs to and fro, and has asked for nothing.</summary>
    [Fact]
    public void Who_comes_no_nearer_to_what_the_line_says_is_shown_the_way() => WholeGame.Play([static game =>
    {
        var (arrows, guidance, stick) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>(), new Vector2(540, 1500));
        RoundWalk.Stand(new(440, 0, 20));
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TakeRewards(game);
        TestInterface.Turn(300);
        // After five seconds of standing still no way is shown. It has to be his running that
        // brings the arrows, which the loop below supplies.
        Assert.Equal(("Portal", false), (guidance.Target?.Building, arrows.HasShownWay)); // who stands may know the way
        Input.PointerDown(0, stick);
        // The stick goes right and left by turns for half a second each, so he moves without
        // getting nearer. Fourteen rounds give him seven seconds, and the loop ends as soon as
        // arrows lead.
        for (var turn = 0; turn < 14 && !arrows.IsLeading; turn++)
        {
            Input.PointerMoved(0, stick + new Vector2(turn % 2 == 0 ? 100 : -100, 0));
            TestInterface.Turn(30);
        }

        Input.PointerUp(0, stick);
        Assert.True(arrows.IsLeading, $"{guidance.Next}, {guidance.Target}, {game.Get<HeroesModel>().LocationPlayer.Position}");
        Assert.InRange(Vector3.Distance(arrows.ShownWayEnd!.Value, guidance.Target!.Value.Position), 0, 24);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>The straight way ends at the water.</summary>
    [Fact]
    public void Who_has_something_to_hand_in_far_away_sees_arrows_on_the_ground_at_once() => WholeGame.Play([static game =>
    {
        var (arrows, guidance) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>());
        RoundWalk.Stand(new(-40, 0, 0));
        // The parts come straight into his load, and with them the quest's next step becomes the
        // hand-in. Nobody calls LeadTo in this test, so the arrows must start on their own.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_1"] = 5;
        TestInterface.Turn(120);
        Assert.Equal((StepKind.HandIn, "Quester_Rocket_Main"), (guidance.Next?.Kind, guidance.Target?.Building));
        Assert.True(arrows.IsLeading);
        Assert.InRange(Vector3.Distance(arrows.ShownWayEnd!.Value, guidance.Target!.Value.Position), 0, 24);
    }], content: "", beginning: new Beginning().With("upgrades", 6).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_5").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1"));

    /// <summary>As those back to a giant who has knocked him out.</summary>
    [Fact]
    public void Arrows_to_something_else_make_way_for_what_he_has_to_hand_in() => WholeGame.Play([static game =>
    {
        var (arrows, guidance, elsewhere) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>(), new Vector3(-40, 0, 90));
        RoundWalk.Stand(new(-40, 0, 0));
        TestInterface.Turn(120);
        // The hand-in must not be the goal yet, so that the change further down can only come from
        // the parts he receives.
        Assert.NotEqual(StepKind.HandIn, guidance.Own?.Kind);
        arrows.LeadTo(elsewhere, isOwnWish: true);
        TestInterface.Turn(30);
        // The arrows are seen to lead elsewhere first, although this way was his own wish. Only
        // then does it mean something that they give way to the hand-in.
        Assert.InRange(Vector3.Distance(arrows.ShownWayEnd!.Value, elsewhere), 0, 24);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_1"] = 5;
        TestInterface.Turn(120);
        Assert.Equal((StepKind.HandIn, "Quester_Rocket_Main"), (guidance.Next?.Kind, guidance.Target?.Building));
        Assert.InRange(Vector3.Distance(arrows.ShownWayEnd!.Value, guidance.Target!.Value.Position), 0, 24);
    }], content: "", beginning: new Beginning().With("upgrades", 6).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_5").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1"));

    /// <summary>His quest wants Magpies, but a line that names both was read as one goal.</summary>
    [Fact]
    public void Whoever_is_shown_who_brings_something_reads_their_name_while_arrows_lead_there() => WholeGame.Play([static game =>
    {
        // The key is held here and not the widget, so each use of Current asks for the widget that
        // is there at that moment.
        var (arrows, guidance, line) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>(), QuestReworkToastWidget.GlobalKey);
        RoundWalk.Stand(new(-40, 0, 90));
        TestInterface.Turn(120);
        var (own, step) = (guidance.Own, guidance.StepTo("Caviar"));
        // Title and icon are remembered together, since both have to come back unchanged when the
        // arrows are hidden.
        var goal = (line.Current!.Title, line.Current.Icon);
        Assert.Equal((StepKind.Hunt, own!.Icon), (own.Kind, goal.Icon));
        QuestGuide.LeadTo(step);
        TestInterface.Turn(600);
        // While arrows lead, the line has the name and icon of the animal that brings the Caviar,
        // and Prey is empty so that the quest's own animals aren't named beside it.
        Assert.Equal((true, "This way: Scamp", step.Place!.Value.Unit, ""), (arrows.IsLeading, line.Current!.Title, line.Current.Icon, line.Current.Prey));
        arrows.Hide("shown way");
        TestInterface.Turn(5);
        Assert.Equal(goal, (line.Current!.Title, line.Current.Icon));
    }], content: "", beginning: new Beginning().With("upgrades", 6).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_5").Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1"));

    /// <summary>Else the button of a door, the pointer and the arrows would lead to two places.</summary>
    [Fact]
    public void Doors_and_pointer_lead_where_he_has_asked_until_he_taps_the_line() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new(-84, 0, -420));
        TestInterface.Turn(60);
        TakeRewards(game);
        TestInterface.Turn(60);
        var (guidance, line) = (game.Get<GuidanceModel>(), QuestReworkToastWidget.GlobalKey);
        // Door and target are kept as a pair. Both must change when he asks for something else,
        // and both must return after the tap on the line.
        var goal = (guidance.Teleport, guidance.Target?.Key);
        QuestGuide.LeadTo(guidance.StepTo("SnowFlake"));
        TestInterface.Turn(600);
        Assert.StartsWith("This way", line.Current!.Title);
        Assert.NotEqual(goal, (guidance.Teleport, guidance.Target?.Key));
        // The door he is offered must be the same building that pointer and arrows take as their
        // target. Comparing the two catches a door that leads to the old goal.
        Assert.Equal(guidance.Target!.Value.Building, game.Get<TeleportsModel>().Get(guidance.Teleport!).Construction);
        TestInterface.Tap("continue"); // until then the film covers the line
        TestInterface.Turn(130);
        // FocusQuest is called on the widget itself, so this step doesn't depend on where the line
        // lies on the screen.
        line.Current.FocusQuest();
        TestInterface.Turn(600);
        Assert.Equal(goal, (guidance.Teleport, guidance.Target?.Key));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>Else the line would name his goal, and the arrows lead to those of the mission.</summary>
    [Fact]
    public void A_mission_that_he_asks_for_takes_the_line() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new(-84, 0, -420));
        TestInterface.Turn(60);
        TakeRewards(game);
        TestInterface.Turn(60);
        var (guidance, line) = (game.Get<GuidanceModel>(), QuestReworkToastWidget.GlobalKey);
        // The first daily task is chosen that leads to an animal of another kind than the present
        // target. If it were the same kind, the line could look right without having changed, and
        // if there is none, First throws.
        var wanted = game.Get<DailyMissionTasksModels>().GetDailyMissionTasksPerDay(0).Select(guidance.StepOf).First(step => step.Place is { Unit.Length: > 0 } place && place.Unit != guidance.Target?.Unit);
        Assert.Null(guidance.Own?.Mission);
        QuestGuide.LeadTo(wanted);
        TestInterface.Turn(600);
        Assert.Equal(wanted.Place!.Value.Unit, guidance.Asked?.Unit);
        Assert.StartsWith("This way", line.Current!.Title);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>Only who stood there when he asked for it wants to leave, and not for long.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_way_elsewhere_ends_where_he_can_pay_for_his_goal(bool stoodThere) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TakeRewards(game);
        TestInterface.Turn(60);
        var (arrows, goal) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>().Next!);
        Assert.Equal(StepKind.Pay, goal.Kind);
        var shop = game.Get<ConstructionsModel>().Get(goal.Place!.Value.Building);
        var beside = shop.Pos - shop.Radius * 0.8f * Vector3.UnitZ;
        // In one case he asks while standing beside the shop, in the other from far away.
        // Everything after this line is the same for both.
        RoundWalk.Stand(stoodThere ? beside : new(45, 0, 60));
        TestInterface.Turn(60);
        arrows.LeadTo(new(-40, 0, 90), "pond", isOwnWish: true);
        TestInterface.Turn(60);
        Assert.Equal("pond", arrows.ShownBuilding);
        RoundWalk.Stand(beside);
        TestInterface.Turn(60);
        // One second after he stands beside the shop, the way is gone if he came from elsewhere
        // and still shown if he had asked for it there. Four seconds later it must be gone in both
        // cases.
        Assert.Equal(stoodThere ? "pond" : "", arrows.ShownBuilding);
        TestInterface.Turn(240);
        Assert.Equal("", arrows.ShownBuilding);
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").Owning(100000, "Money"));

    /// <summary>Its card says what there is, also if he can buy nothing. The arrows end before one side only.</summary>
    [Theory]
    [InlineData("medal_shop")]
    [InlineData("cave_market")]
    public void The_way_to_a_building_ends_on_all_its_sides(string key) => WholeGame.Play([game =>
    {
        var (arrows, building) = (World.Default.System<PlayerNavAidSystem>(), game.Get<ConstructionsModel>().Get(key));
        // The far place comes from a ring 50 units outside the building. He returns to it before
        // each round, so that every way starts from the same distance.
        var far = RoundWalk.Stops(building.Pos, building.Radius + 50).Last();
        foreach (var stop in RoundWalk.Stops(building).ToList())
        {
            RoundWalk.Stand(far);
            TestInterface.Turn(60);
            arrows.LeadToBuilding(building);
            TestInterface.Turn(30);
            // The way must have begun before he is set down at the stop. An empty name afterwards
            // then means that it ended there.
            Assert.Equal(key, arrows.ShownBuilding);
            RoundWalk.Stand(stop);
            TestInterface.Turn(120);
            Assert.Equal("", arrows.ShownBuilding);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>As after "Show me" at a feast.</summary>
    [Theory]
    [InlineData(false, 28, 4)]
    [InlineData(true, 1, 6)]
    public void A_way_elsewhere_ends_soon_for_who_doesnt_take_it(bool walks, int isThere, int isGone) => WholeGame.Play([game =>
    {
        var (arrows, guidance, ground, stick) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>(), World.Default.Ground, new Vector2(540, 1500));
        var start = new Vector3(440, 0, 20);
        RoundWalk.Stand(start);
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TakeRewards(game);
        TestInterface.Turn(60);
        var goal = guidance.Target!.Value.Position;
        // Sixteen directions, 22.5 degrees apart, are tried for an end 70 units away. It must lie
        // more than 60 units from the goal, on the ground and within walking reach, so that the
        // two ways can't be confused below.
        var (x, z) = Enumerable.Range(0, 16).Select(static side => MathF.SinCos(side * MathF.Tau / 16)).First(way => start + 70 * new Vector3(way.Sin, 0, way.Cos) is var end && Vector3.Distance(end, goal) > 60 && ground.Nearest(end, 1, out _) && arrows.CanWalkTo(end, 1));
        arrows.LeadTo(start + 70 * new Vector3(x, 0, z));
        // Who stands still keeps the way for at least 28 seconds and has lost it after 32. Who
        // walks without following it keeps it for 1 second and has lost it after 7.
        Turn(isThere);
        Assert.True(arrows.HasShownWay);
        Turn(isGone);
        // The way has ended either if no arrows are left or if they now lead to within 30 units of
        // his own goal.
        Assert.True(arrows.ShownWayEnd is not { } end || Vector3.Distance(end, goal) < 30, $"{arrows.ShownWayEnd}");
        Input.PointerUp(0, stick);

        arrows.LeadTo(goal);
        // Forty seconds are longer than the 32 after which the other way was gone, so time alone
        // must not end a way to his goal.
        TestInterface.Turn(60 * 40);
        Assert.True(arrows.HasShownWay); // this is what the line says

        // This hides nothing of TestInterface.Turn, but counts in seconds: each is two rounds of
        // thirty turns. The finger is put down again at every call if he walks.
        void Turn(int seconds)
        {
            if (walks) Input.PointerDown(0, stick);
            for (var i = 0; i < seconds * 2; i++)
            {
                // The two pushes are exact opposites along the line of the way, half a second
                // each, so he keeps moving and yet makes no headway.
                if (walks) Input.PointerMoved(0, stick + 100 * (i % 2 == 0 ? new Vector2(-x, z) : new Vector2(x, -z)));
                TestInterface.Turn(30);
            }
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>With the view elsewhere he couldn't keep up with it.</summary>
    [Fact]
    public void A_tap_on_the_line_lets_nobody_go_whom_his_arms_hold() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        TakeRewards(game);
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("meadow").Pos);
        for (var i = 0; i < 600 && !FindPlayer().Has<HeroIsFishingMarker>(); i++) TestInterface.Turn(1);
        // The loop above also ends when its ten seconds are over. This check makes sure that he
        // really holds an animal before the line is used.
        Assert.True(FindPlayer().Has<HeroIsFishingMarker>());
        var (from, arrows) = (FindPlayer().Get<PositionComponent>().position, World.Default.System<PlayerNavAidSystem>());
        QuestReworkToastWidget.GlobalKey.Current!.FocusQuest();
        for (var i = 0; i < 60; i++)
        {
            TestInterface.Turn(1);
            // The view is checked in each single turn, as even a short flight would be enough to
            // lose the animal.
            Assert.False(Showing.IsViewAway);
        }

        // The positions must be equal to the last digit, so he wasn't moved at all. The way has to
        // be shown all the same.
        Assert.Equal(from, FindPlayer().Get<PositionComponent>().position);
        Assert.True(arrows.HasShownWay);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>He only wanted to see it, and goes on with what he was at.</summary>
    [Fact]
    public void After_a_look_his_quest_is_back_as_soon_as_he_catches_for_it() => WholeGame.Play([static game =>
    {
        var (arrows, guidance) = (World.Default.System<PlayerNavAidSystem>(), game.Get<GuidanceModel>());
        RoundWalk.Stand(new(440, 0, 20));
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_Rocket_4_1", Track: true));
        TakeRewards(game);
        TestInterface.Turn(60);
        var prey = guidance.Own!.Place!.Value.Unit;
        Assert.NotEmpty(prey);
        arrows.LeadTo(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos);
        TestInterface.Turn(180);
        // The foreign animal comes first and must leave the way alone, and then the one his quest
        // wants ends it. In the other order the way would already be gone and the foreign animal
        // would prove nothing.
        foreach (var (unit, isShown) in new[] { ("hopper", true), (prey, false) })
        {
            // The event reaches its listeners in the next frame, so a few turns must pass before
            // the arrows are read.
            World.Default.PublishNextFrame(new UnitEatenEvent(unit, FindPlayer(), default, disableEffects: true));
            TestInterface.Turn(5);
            Assert.Equal(isShown, arrows.HasShownWay);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>Under the roots no Mushrooms grow, so the way leads through the door. What he does there he would have to guess.</summary>
    [Fact]
    public void Whoever_saves_up_hears_what_is_missing_and_not_which_door_comes_first() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(new(-84, 0, -420));
        TestInterface.Turn(60);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_14", Track: true));
        TakeRewards(game);
        TestInterface.Turn(60);
        var (guidance, line) = (game.Get<GuidanceModel>(), QuestReworkToastWidget.GlobalKey.Current!);
        // The step has to be one of earning Mushrooms, with a building as the target. That the way
        // leads through a building is thus settled before the text is compared.
        Assert.True(guidance is { Next: { Kind: StepKind.Earn, Currency: "Mushroom_1" }, Target.Building.Length: > 0 }, $"{guidance.Next}, {guidance.Target}");
        // The full text is compared: it gives the amount still missing, and any mention of a door
        // would make it differ.
        Assert.Equal("Islets: 40 <sprite name=Mushroom_1> to go", line.Detail);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>The ice works stand beside the place where the sledge ends, just out of sight. Others lie farther away, and he may do something else before he rides.</summary>
    [Theory]
    [InlineData("ice_works", 5)]
    [InlineData("campfire_3", 150)]
    public void What_he_has_asked_for_is_still_shown_after_the_ride(string key, int secondsBefore) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new(-86, 0, -20));
        TestInterface.Turn(60);
        TakeRewards(game);
        var (arrows, wanted) = (World.Default.System<PlayerNavAidSystem>(), game.Get<ConstructionsModel>().Get(key));
        arrows.LeadOnTo(StepFinder.PlaceOf(wanted));
        // The time before the ride is given in seconds, so 5 becomes 300 turns and 150 becomes
        // 9000. The wish has to outlast both.
        TestInterface.Turn(60 * secondsBefore);
        World.Default.InitiateFlow(new UseTeleportFlow(game.Get<TeleportsModel>().Get("sledge"))).Forget();
        TestInterface.Turn(60 * 5);
        Assert.True(World.Default.System<ConstructionGeneratorSystem>().TryFind(key, out var building));
        // If he arrives so near that the building's sign opens, the wish is fulfilled and arrows
        // aren't needed. Otherwise they must still lead to the same key.
        Assert.True(building.Has<OpenSignMarker>() || (arrows.IsLeading && arrows.ShownBuilding == key), $"It leads to {arrows.ShownBuilding}, {arrows.ShownWayEnd}");
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("winter_base", 4).With("campfire_1", 1).With("campfire_2", 1).With("campfire_3", 1).With("ice_works", 1));

    /// <summary>Its page would wait until he is safe, and a tap seem lost.</summary>
    [Fact]
    public void A_reward_goes_from_the_line_while_somebody_fights_him() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(120);
        while (game.App.FlowContext.RootNavigator.Count > 1) game.App.FlowContext.RootNavigator.Pop();
        var (line, ring, hero) = (QuestReworkToastWidget.GlobalKey.Current!, game.Get<UnitZonesModel>().Get("moths"), game.Get<HeroesModel>().LocationPlayer);
        // The place is remembered while the line still offers the reward, so that he can be
        // brought back to it after the fight.
        var safe = hero.Position;
        Assert.True(line.CanTake);
        RoundWalk.Stand(ring.Pos);
        // The fight begins only when the rest system no longer calls him safe. Checking the line
        // earlier could still find the reward rightly on it.
        for (var i = 0; i < 120 && World.Default.System<HeroRestSystem>().IsSafe; i++) TestInterface.Turn(1);
        for (var i = 0; i < 60; i++)
        {
            // His health is set anew before every turn, full for the first thirty and a fifth
            // afterwards. So he survives the test, and the line is checked both for a healthy and
            // for a badly hurt hero.
            hero.CurrentHealth = hero.Health * (i < 30 ? 1 : 0.2);
            TestInterface.Turn(1);
            Assert.False(line.CanTake || line.Title.StartsWith("Done", StringComparison.Ordinal), line.Title);
        }

        hero.CurrentHealth = hero.Health;
        RoundWalk.Stand(safe);
        TestInterface.Turn(300);
        // The reward was only held back and not lost. Five seconds after he is back in the first
        // place, healthy again, the line offers it once more.
        Assert.True(line.CanTake);
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")));

    /// <summary>Over his head, wherever it ends.</summary>
    static bool IsSignOpen() => Enumerable.Range(10, 60).Any(static south => World.Default.System<WorldViewUpdateSystem>().IsBehindSign(FindPlayer().Get<PositionComponent>().position - south * Vector3.UnitZ));

    /// <summary>
    /// The hero is looked up anew at each call, and the test fails here with a plain assertion if
    /// there is none with a scene object.
    /// </summary>
    static Entity FindPlayer()
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<SceneObjectComponent>().Build().TryFirst(out var player));
        return player;
    }

    /// <summary>Where the pointer stands after a second, if the line leads there.</summary>
    static WorldPointerConfig PointTo(Vector3 place)
    {
        // The line's goal is led there for a full second first. Assert.Single then demands exactly
        // one pointer below the hero's scene object, so none and two both fail.
        LeadTo(place);
        return Assert.Single(FindPlayer().Get<SceneObjectComponent>().sceneObject.GetAllBelow<WorldPointerConfig>());
    }

    /// <summary>
    /// Makes a fresh entity at the place the only target of the quest pointer and holds it there
    /// for sixty turns. Callers that need the pointer itself use PointTo instead.
    /// </summary>
    static void LeadTo(Vector3 place)
    {
        var goal = World.Default.CreateEntity();
        goal.Set(new PositionComponent { position = place });
        for (var i = 0; i < 60; i++)
        {
            // The marker is taken from every entity and set on the goal again before each turn, so
            // a target that the game marks in between can't draw the pointer away for longer than
            // that turn. Goals of earlier calls lose it here too.
            foreach (var other in World.Default.Filter.With<QuestPointerTargetMarker>().Build()) other.Remove<QuestPointerTargetMarker>();
            goal.Set(new QuestPointerTargetMarker { picture = "pond" });
            TestInterface.Turn(1);
        }
    }

    /// <summary>They come before anything else, and some open a page.</summary>
    static void TakeRewards(WholeGame game)
    {
        // Own is read again in each round, because finishing one quest can bring up the next
        // claim. It ends when the own step is no claim or is null, and after twenty rounds at the
        // latest.
        for (var i = 0; i < 20 && game.Get<GuidanceModel>().Own is { IsClaim: true } reward; i++) World.Default.Execute(new FinishQuestCommand(reward.Part));
        TestInterface.Turn(60);
        // Pages are closed from the top until only the first is left. Each gets half a second to
        // go, and the limit of twenty keeps a page that won't close from hanging the test.
        for (var i = 0; i < 20 && game.App.Navigator!.Count > 1; i++)
        {
            game.App.Navigator.Top.Close();
            TestInterface.Turn(30);
        }
    }
}
