/*
 * Checks the tutorial through three values: its own stage, the stage of the interface, and whether
 * arrows lie on the ground. The tests start a game through Play, move it on by commands, taps or
 * direct writes to its data, and compare the three in AssertAt. A test may also pass a step that
 * writes a half-finished tutorial into the saved game, so that it begins at a later stage. Where
 * there are two sessions, the second goes on from what the first left behind.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game.Tests;

/// <summary>The first minutes of a new game, behind the intro.</summary>
public class TutorialTests
{
    [Fact]
    public void Each_step_ends_with_what_it_asks_for_and_the_interface_grows() => Play(game =>
    {
        AssertAt(game, stage: 0, interfaceStage: 0, arrow: true);
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("meadow").Pos - 15 * Vector3.UnitZ); // beside the nest he would sell them
        // Four catches open the next stage of the interface but do not finish the step. The six
        // below make ten, and those end it.
        Catch(game, 4);
        AssertAt(game, 0, 1, arrow: true);
        Catch(game, 6);
        AssertAt(game, 1, 1, arrow: true);
        game.App.FlowContext.Execute(new EmptyCargoHeroCommand(CoreConstants.Heroes.PLAYER_GUID));
        AssertAt(game, 2, 2, arrow: false);
        // One upgrade leads from stage 2 to 4, because nothing waits at 3 any more. The building
        // has its second level now, and the three rounds of the loop bring it to the fifth.
        Build(game, "upgrades");
        AssertAt(game, 4, 2, arrow: false);
        for (var level = 2; level < 5; level++) Build(game, "upgrades"); // its fifth level promises the upgrades, market or not
        AssertAt(game, 5, 3, arrow: false);

        var tutorial = game.Get<TutorialsModel>().CurrentTutorialModel!;
        game.App.FlowContext.Execute(new IncreaseTutorialStageCommand(tutorial, Reset: false)); // the menu of upgrades was closed
        AssertAt(game, 6, int.MaxValue, arrow: false);
        Assert.False(tutorial.IsActive);
    });

    [Theory]
    [InlineData(0, 1, true)]
    [InlineData(1, 1, true)]
    [InlineData(2, 2, false)]
    [InlineData(3, 2, false, 4)] // once it waited for the market
    [InlineData(4, 2, false)]
    [InlineData(5, 3, false)]
    public void A_killed_game_goes_on_with_its_step(int stage, int interfaceStage, bool arrow, int? goesOnAt = null) => Play(
        game => AssertAt(game, goesOnAt ?? stage, interfaceStage, arrow),
        data =>
        {
            data.Locations.Lookup.GetOrCreate(CoreConstants.Locations.MAIN, out _);
            var tutorial = data.TutorialsData.Lookup.GetOrCreate(TutorialsModel.MAIN_TUTORIAL_KEY, out _);
            (tutorial.IsActive.Value, tutorial.CurrentStage.Value, tutorial.UIStage.Value) = (true, stage, interfaceStage);
            var hero = data.Heroes.HeroByGuid.GetOrCreate(CoreConstants.Heroes.PLAYER_GUID, out _);
            (hero.HeroKey.Value, hero.Health.Value, hero.Position.Value, hero.Cargo.Value, hero.Currencies["Money"]) = ("grellix", 100, new(30, 0, -30), 5, 5);
            // The building has to fit the stage, since a step whose level is already reached is
            // passed at once. Stages 0 to 2 get level 1, stages 3 and 4 get level 2, stage 5 gets
            // level 5.
            data.Constructions.Lookup.GetOrCreate("upgrades", out _).Lvl.Value = stage < 3 ? 1 : stage < 5 ? 2 : 5;
        });

    /// <summary>There are two fields of Hoppers.</summary>
    [Fact]
    public void The_first_arrows_lead_to_the_nearest_field() => Play(static game =>
    {
        // The meadow comes twice, so that the arrows have to turn back and not only choose once.
        foreach (var field in new[] { "meadow", "west_meadow", "meadow" })
        {
            var ring = game.Get<UnitZonesModel>().Get(field).Pos;
            RoundWalk.Stand(ring - 15 * Vector3.UnitZ);
            AssertAt(game, 0, 0, arrow: true);
            Assert.InRange(Vector3.Distance(Scenes.Find("PathArrows")!.GetBelow<Line>(inactive: true)!.points[^1], ring), 0, 8);
        }
    });

    [Fact]
    public void Who_reaches_its_highest_level_needs_it_no_more() => Play(game =>
    {
        Catch(game, 10);
        // The scope closes with this one statement, so the level is written before AssertAt turns
        // its frames. Ten catches alone would lead to stage 1 only.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<LocationsModel>().Main.Data.LevelIndex.Value = 1;
        AssertAt(game, 6, int.MaxValue, arrow: false);
    });

    /// <summary>Tapped twice at once, and then the game ends with the menu open.</summary>
    [Fact]
    public void Opening_the_upgrades_leads_on_by_one_step_whatever_happens() => Play(
        [
            static game =>
            {
                AssertAt(game, 5, 3, arrow: false);
                TestInterface.Turn();
                TestInterface.Tap("Upgrades");
                TestInterface.Tap("Upgrades");
                TestInterface.Turn();
                // Opening the menu raises the stage of the interface alone, and the second tap
                // adds nothing. The step waits for the menu to close, which does not happen in
                // this session.
                AssertAt(game, 5, 4, arrow: false);
            },
            static game =>
            {
                AssertAt(game, 5, 4, arrow: false);
                // The first round closes the menu and ends the tutorial. The second does the same
                // again, to show that 6 does not become 7.
                for (var i = 0; i < 2; i++)
                {
                    TestInterface.Turn();
                    TestInterface.Tap("Upgrades");
                    TestInterface.Turn();
                    game.App.Navigator!.Back();
                    TestInterface.Turn();
                    AssertAt(game, 6, int.MaxValue, arrow: false);
                    if (i > 0) continue;
                    TestInterface.Await("continue"); // the gate is shown
                    TestInterface.Turn(60);
                    TestInterface.Tap("continue");
                    TestInterface.Turn(120);
                }
            },
        ],
        static data =>
        {
            data.Locations.Lookup.GetOrCreate(CoreConstants.Locations.MAIN, out _);
            var tutorial = data.TutorialsData.Lookup.GetOrCreate(TutorialsModel.MAIN_TUTORIAL_KEY, out _);
            (tutorial.IsActive.Value, tutorial.CurrentStage.Value, tutorial.UIStage.Value) = (true, 5, 3);
            data.Constructions.Lookup.GetOrCreate("upgrades", out _).Lvl.Value = 5;
            data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1);
        });

    static void Play(Action<WholeGame> session, Action<GameData>? soFar = null) => Play([session], soFar);

    /// <summary>
    /// IsFirstStart keeps Save from marking the tutorial as finished, but also makes it write the
    /// intro as unseen. The steps run after that in their order, so the first one corrects the
    /// intro and soFar has the last word.
    /// </summary>
    static void Play(Action<WholeGame>[] sessions, Action<GameData>? soFar) => WholeGame.Play(
        sessions, content: "", beginning: new Beginning { IsFirstStart = true }.With(static data => data.HasSeenIntroCinematic.Value = true).With(soFar ?? (static _ => { })));

    static void Catch(WholeGame game, int count)
    {
        for (var i = 0; i < count; i++)
            game.App.FlowContext.Execute(new CatchUnitByHeroCommand(CoreConstants.Heroes.PLAYER_GUID, "meadow", default));
    }

    static void Build(WholeGame game, string construction) => game.App.FlowContext.Execute(new UpgradeConstructionFreeCommand(construction, 1));

    static void AssertAt(WholeGame game, int stage, int interfaceStage, bool arrow)
    {
        // The game needs some frames to react to a command or a write before its values can be
        // compared.
        for (var i = 0; i < 5; i++) Frame.Turn(1 / 60d);
        var tutorials = game.Get<TutorialsModel>();
        Assert.Equal((stage, interfaceStage, arrow), (tutorials.CurrentTutorialModel!.CurrentStage, tutorials.CurrentTutorialUIStage, Scenes.Find("PathArrows") is not null));
    }
}
