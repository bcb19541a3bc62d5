/*
 * Plays whole games in which taps and keys come while pages open, close or lie over one another.
 * WholeGame.Play takes the steps of a test and a Beginning, which sets the levels and the money
 * the game starts with. The steps stand the player beside a building, let frames pass at 60 to a
 * second, send input, and then compare the models with what should have been bought or claimed.
 * Places are often read from the screen early and tapped later as bare points, so that the tap
 * hits whatever lies there by then. The numbers of frames between inputs are therefore part of
 * what is tested.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game.Tests;

/// <summary>A tap on a button that is seen does what it says, whatever has just closed.</summary>
public sealed class TapTests
{
    /// <summary>On the page a counter that can be tapped lies over the price.</summary>
    [Theory]
    [InlineData(0.1)]
    [InlineData(0.4)]
    [InlineData(0.7)]
    [InlineData(1)]
    public void Whoever_closes_a_page_buys_at_once_on_the_card_below(double seconds) => WholeGame.Play([game =>
    {
        var nest = game.Get<ConstructionsModel>().Get("upgrades");
        RoundWalk.Stand(World.Default.FindBeside(nest));
        TestInterface.Turn(240);
        // The place is kept while the card is free. The later tap goes to this point and not to a
        // name, so anything still lying over the card would catch it.
        var price = ScreenLayers.Find("costButton")!.Value;
        World.Default.OpenUpgrades();
        TestInterface.Turn(90);
        TestInterface.Tap("×");
        // Seconds become frames: 0.1 gives 6, 0.4 gives 24, 0.7 gives 42 and 1 gives 60. Tap has
        // already turned two frames after the release.
        TestInterface.Turn((int)(seconds * 60));
        TestInterface.Tap(new Vector2(price.MidX, price.MidY));
        TestInterface.Turn(30);
        // One level above the 3 he began with. A swallowed tap would leave 3.
        Assert.Equal(4, nest.Lvl);
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("black_market", 1).With("spring", 1).Owning(10_000_000, "Money"));

    /// <summary>The spring has a next level at once. Where the garden's price was, its page can be opened.</summary>
    [Theory]
    [InlineData("spring", 2, 8)]
    [InlineData("spring", 2, 20)]
    [InlineData("garden", 1, 8)]
    [InlineData("garden", 1, 20)]
    public void The_second_of_two_quick_taps_buys_again_or_does_nothing(string key, int level, int frames) => WholeGame.Play([game =>
    {
        var building = game.Get<ConstructionsModel>().Get(key);
        RoundWalk.Stand(World.Default.FindBeside(building));
        TestInterface.Turn(240);
        // A card without a costButton gives the place of its costPanel. With neither, Value throws
        // here.
        var price = (ScreenLayers.Find("costButton") ?? ScreenLayers.Find("costPanel"))!.Value;
        for (var i = 0; i < 2; i++)
        {
            TestInterface.Tap(new Vector2(price.MidX, price.MidY));
            TestInterface.Turn(frames);
        }

        TestInterface.Turn(60);
        // The second number is the count of pages: only the first is left, so neither tap may
        // leave one open.
        Assert.Equal((level, 1), (building.Lvl, game.App.Navigator!.Count));
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("black_market", 3).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_3").After("Quest_5").After("Quest_Rocket_2").Owning(1_000_000, "Money").Owning(100_000, "Caviar").Owning(1000, "Mushroom_1"));

    /// <summary>However long the key is held, and only while nothing lies over the card.</summary>
    [Theory]
    [InlineData(KeyCode.Space, 1_000_000, 4)]
    [InlineData(KeyCode.Enter, 1_000_000, 4)]
    [InlineData(KeyCode.Space, 1, 3)]
    public void A_key_buys_on_the_open_card_once(KeyCode key, int money, int level) => WholeGame.Play([game =>
    {
        var nest = game.Get<ConstructionsModel>().Get("upgrades");
        Press(); // no card is open yet
        Assert.Equal(3, nest.Lvl);
        RoundWalk.Stand(World.Default.FindBeside(nest));
        TestInterface.Turn(240);
        World.Default.OpenUpgrades();
        TestInterface.Turn(90);
        Press();
        // The page still lies over the card, so a whole second of the key has bought nothing.
        Assert.Equal(3, nest.Lvl);
        TestInterface.Tap("×");
        TestInterface.Turn(90);
        Press();
        Assert.Equal(level, nest.Lvl);

        // Holds the key for 60 frames and repeats it after each, as a keyboard does. If repeats
        // counted, a million would pay for more than the one level expected.
        void Press()
        {
            Engine.Input.KeyDown(key);
            for (var i = 0; i < 60; i++)
            {
                TestInterface.Turn(1);
                Engine.Input.KeyRepeated(key);
            }

            Engine.Input.KeyUp(key);
            TestInterface.Turn(2);
        }
    }], content: "", beginning: new Beginning().With("upgrades", 3).With("black_market", 1).With("spring", 1).Owning(money, "Money"));

    /// <summary>The ice works run, and their card offers a short film that saves an hour. Only a tap starts it.</summary>
    [Fact]
    public void No_key_plays_a_film() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        var works = game.Get<MinesModel>().GetByConstruction("ice_works").First();
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Properties.SetBool(AdGameProperties.NoRewarded.Name, true); // a film pays at once
        World.Default.Execute(new StartMineCommand("ice_works"));
        RoundWalk.Stand(World.Default.FindBeside(game.Get<ConstructionsModel>().Get("ice_works")));
        TestInterface.Turn(240);
        // Without the offer on the card, a key that does nothing would prove nothing.
        Assert.NotNull(ScreenLayers.Find("− 1:00:00"));
        Engine.Input.KeyDown(KeyCode.Space);
        TestInterface.Turn(1);
        Engine.Input.KeyUp(KeyCode.Space);
        TestInterface.Turn(60);
        // More than an hour is left, so the key has not taken 3600 seconds off.
        Assert.InRange(works.TimeLeft.ToDoubleUnsafe(), 3600, 7200);
        game.App.FlowContext.RootNavigator.PopToFirst(); // the key has opened the building
        TestInterface.Turn(60);
        TestInterface.Tap("− 1:00:00");
        TestInterface.Turn(60);
        // From at most 7200 seconds the film takes 3600, which leaves an hour or less.
        Assert.InRange(works.TimeLeft.ToDoubleUnsafe(), 0, 3600);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("ice_works", 4).Owning(3000, "SnowFlake"));

    [Fact]
    public void Whoever_claims_and_changes_the_tab_claims_there_at_once() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new AscendUnlockCommand(1));
        var goals = game.Get<AscendsModel>().Open.ToList();
        // The first goal gets its full target, and below so does each mission, so that both tabs
        // have something to claim.
        World.Default.Execute(new AscendSetProgressCommand(goals[0], goals[0].Def.TaskTarget));
        TestInterface.AwaitTab(game, TaskTab.Missions);
        World.Default.Execute(new IntroduceDailyMissionsCommand(game.Get<DailyMissionsModels>().GetFirstAvailable()!));
        var missions = game.Get<DailyMissionTasksModels>().GetDailyMissionTasksPerDay(0);
        foreach (var mission in missions) World.Default.Execute(new ProgressDailyMissionTaskCommand(mission, mission.Goal));
        TestInterface.OpenTab(game, TaskTab.Missions);
        TestInterface.Turn(90);
        // Read on the tab of the missions, because the last tap comes before the name could safely
        // be looked up there again.
        var claim = ScreenLayers.Find("Claim")!.Value;
        TestInterface.Tap("Ranks tab");
        TestInterface.Turn(60);
        TestInterface.Tap("Claim");
        TestInterface.Tap("Missions tab");
        // A tenth of a second after the change of tabs, so the tap falls into whatever the change
        // still shows.
        TestInterface.Turn(6);
        TestInterface.Tap(new Vector2(claim.MidX, claim.MidY));
        TestInterface.Turn(30);
        // One claim on each tab. A lost second tap would give (1, 0).
        Assert.Equal((1, 1), (goals.Count(static goal => goal.IsClaimed), missions.Count(static mission => mission.IsClaimed)));
    }], content: "", beginning: new Beginning().With("upgrades", 12));

    /// <summary>What lies on it belongs to it, as the bar of a feast.</summary>
    [Fact]
    public void A_button_at_the_edge_answers_wherever_it_is_tapped() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new StartEventCommand("Event_Shower"));
        World.Default.Execute(new EventFinishShowIntroCommand(game.Get<TimedEventsModel>().Get("Event_Shower")));
        TestInterface.Await("Event button");
        TestInterface.Turn(60);
        var parts = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Seen(layer.Root)).First(static one => one.name == "parts"); // a page may lie over it
        // Makes sure that the button really holds a Bar, else the points below would not cover
        // that case.
        Assert.Contains(Seen(parts).Where(static one => one.name == "Event button").SelectMany(Seen), static one => one is Bar);
        // Tries 49 points inside each button, at eighths of its width and height: one 80 wide is
        // hit at 10, 20 and so on to 70. What remains are points whose hit is no button.
        var dead = from button in Seen(parts).OfType<Button>()
                   from x in Enumerable.Range(1, 7)
                   from y in Enumerable.Range(1, 7)
                   let point = button.ToCanvas(new Vector2(button.Bounds.Width * x / 8, button.Bounds.Height * y / 8))
                   where !IsOfButton(parts.Hit(parts.Parent!.FromCanvas(point)))
                   select $"{button.name} at {x}/8, {y}/8";
        Assert.Empty(dead);

        // Climbs from the hit to its parents, so a picture or bar inside a button counts. Past the
        // root, null ends it with false.
        static bool IsOfButton(Element? hit) => hit is Button || hit is not null && IsOfButton(hit.Parent);


        // A hidden or fully transparent element drops out with all that stands in it.
        static IEnumerable<Element> Seen(Element element) => element.IsShown && element.Opacity > 0 ? element.children.SelectMany(Seen).Prepend(element) : [];
    }], content: "", beginning: new Beginning().With("upgrades", 8).After("Quest_13").After("Quest_22").After("Quest_Rocket_1").With(static data => data.Cards.Lookup.GetOrCreate("Card_Load", out _).CurrentPartsCount.Value = 1));
}
