/*
 * Plays whole games from prepared saves to check which of them begin with the creature asleep in
 * its tank, and that it wakes and obeys after the burst. Play lets the game run for half a second
 * before a test looks at it. Moves is an action as well as a check: it steers the creature and
 * turns frames, so whatever describes the state before has to be asserted first.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>How a new game begins, and how every other one does.</summary>
public class IntroTests
{
    /// <summary>
    /// Name of the start, whether the creature sleeps, and the stage of the interface. The test
    /// below builds the save by comparing the name, so a new row needs its own branch there or it
    /// plays like "new".
    /// </summary>
    public static readonly TheoryData<string, bool, int> Starts = new()
    {
        { "new", true, 0 },
        { "seen", false, 0 },
        { "without tutorial", false, int.MaxValue },
        { "level 2", false, int.MaxValue },
        { "caught something", false, int.MaxValue },
        { "far from the jar", false, 0 },
    };

    [Theory]
    [MemberData(nameof(Starts))]
    public void Only_a_new_game_begins_asleep(string start, bool isAsleep, int interfaceStage) => Play(
        game =>
        {
            Assert.Equal(isAsleep, game.Get<HeroesModel>().IsGrellixSleeping);
            Assert.Equal(isAsleep, IsWhole);
            // Apart from "seen", the saves hold false here. For "caught something" it must have
            // become true within the first half second, so the game sets it itself.
            if (start != "level 2") Assert.Equal(!isAsleep, game.Data.HasSeenIntroCinematic.Value);
            Assert.Equal(interfaceStage, game.Get<TutorialsModel>().CurrentTutorialUIStage);
            Assert.Equal(!isAsleep, Moves(game));
        },
        new Beginning { IsFirstStart = true }.With(data =>
        {
            data.HasSeenIntroCinematic.Value = start == "seen";
            if (start == "caught something") data.Properties.SetInt(GameProperties.Ints.UnitsCatched.Name, 3);
            if (start is "without tutorial" or "level 2") data.Locations.Lookup.GetOrCreate("Main", out var _);
            if (start == "without tutorial") data.TutorialsData.Lookup.GetOrCreate(TutorialsModel.MAIN_TUTORIAL_KEY, out _).CurrentStage.Value = 6;
            if (start == "level 2") data.Locations.Lookup.GetOrCreate("Main", out _).LevelIndex.Value = 1;
            // Here a saved position away from the jar is the one sign that the game isn't new, and
            // it has to be enough.
            if (start != "far from the jar") return;
            var hero = data.Heroes.HeroByGuid.GetOrCreate(CoreConstants.Heroes.PLAYER_GUID, out _);
            (hero.HeroKey.Value, hero.Health.Value, hero.Position.Value) = ("grellix", 100, new Vector3(-60, 0, 90));
        }));

    [Theory]
    [InlineData("whole")]
    [InlineData("missing")]
    [InlineData("endless")]
    public void However_the_burst_ends_the_creature_is_awake_and_obeys(string sequence) => Play(game =>
    {
        var provider = Scenes.Get<IntroCinematicProvider>()!;
        // Without a director the sequence can't play, and with a disabled one it doesn't advance
        // to its end. In both cases the creature must be awake within the same eight seconds.
        if (sequence == "missing") provider.timelineDirector = null;
        if (sequence == "endless") provider.timelineDirector!.Enabled = false;
        TestInterface.Tap("Wake up!");
        for (var i = 0; i < 8 * 60; i++) Frame.Turn(1 / 60d);

        Assert.False(IsWhole);
        Assert.True(game.Data.HasSeenIntroCinematic.Value);
        Assert.False(game.Get<HeroesModel>().IsGrellixSleeping);
        // Has to come before Moves, because the first steps bring the camera back to the player.
        Assert.NotEqual("PlayerView", VirtualCamera.Current!.Object.Name); // it looks at the rocket
        Assert.True(Moves(game));
        Assert.Equal("PlayerView", VirtualCamera.Current!.Object.Name);
    }, new Beginning { IsFirstStart = true });

    [Fact]
    public void What_has_flown_out_of_the_jar_stays_where_it_fell() => Play(static _ =>
    {
        TestInterface.Tap("Wake up!");
        // By 3.5 seconds after the tap the lid must have come to rest; one more second may not
        // shift it.
        for (var i = 0; i < 3.5 * 60; i++) Frame.Turn(1 / 60d);
        var lid = Scenes.Find("Shards")!.Transform.Children[^1];
        var fallen = lid.Position;
        for (var i = 0; i < 60; i++) Frame.Turn(1 / 60d);
        Assert.Equal(fallen, lid.Position);
    }, new Beginning { IsFirstStart = true });

    /// <summary>
    /// Looks among inactive objects too, since the tank is switched off by the burst and has to be
    /// found then as well.
    /// </summary>
    static bool IsWhole => Scenes.Find("tank", inactive: true)!.Active;

    /// <summary>
    /// Holds the key for half a second and asks for more than 2 units of way. The key is let go
    /// before the result is returned, so later frames run unsteered.
    /// </summary>
    static bool Moves(WholeGame game)
    {
        var before = game.Get<HeroesModel>().LocationPlayer.Position;
        Input.KeyDown(KeyCode.W);
        for (var i = 0; i < 30; i++) Frame.Turn(1 / 60d);
        Input.KeyUp(KeyCode.W);
        return Vector3.Distance(before, game.Get<HeroesModel>().LocationPlayer.Position) > 2;
    }

    static void Play(Action<WholeGame> session, Beginning beginning) => WholeGame.Play(
        [game =>
        {
            for (var i = 0; i < 30; i++) Frame.Turn(1 / 60d);
            session(game);
        }], content: "", beginning: beginning);
}
