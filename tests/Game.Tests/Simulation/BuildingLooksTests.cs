/*
 * Checks what can be seen of a building: the fluid and state of a foundry, the decorations and
 * looks of a level, and the scaffold of a timed build. Play is the common path: it lets a test
 * prepare the app, enters the workshops scene, turns three frames and only then runs the body. The
 * test with more levels than looks needs no place and calls ShowLevel directly.
 */
namespace Grellix.Game.Tests;

public class BuildingLooksTests
{
    [Fact]
    public void The_fluid_of_a_foundry_rises_with_the_purse_and_drains_while_it_works() => Play(static place =>
    {
        var app = place.App;
        Assert.Equal((FoundryState.Opened, 0.4), Look(0));
        // Half of the rise: 2.2 lies midway between the 0.4 of an empty purse and the 4.0 of a
        // full one.
        Assert.Equal((FoundryState.Opened, 2.2), Look(1500));
        Assert.Equal((FoundryState.Closed, 4.0), Look(5000)); // more than it takes

        app.Execute(new StartMineCommand("ice_works"));
        // The purse is empty before the hour passes, so the 2.2 seen afterwards comes from the
        // work under way and not from money.
        app.Write(static data => data.Currencies.Get("SnowFlake").Amount.Value = 0);
        Clock.UtcNow = Clock.UtcNow.AddHours(1);
        Assert.Equal((FoundryState.Closed, 2.2), Look(0));
        Clock.UtcNow = Clock.UtcNow.AddHours(2);
        Assert.Equal(FoundryState.Opened, Look(0).State);

        (FoundryState State, double Height) Look(int purse)
        {
            app.Write(data => data.Currencies.Get("SnowFlake").Amount.Value = purse);
            place.Wait(2); // what was added has landed
            place.World.System<ConstructionGeneratorSystem>().TryFind("ice_works", out var building);
            var foundry = building.Get<VisualFoundryComponent>();
            return (foundry.state, Math.Round(foundry.fluidTransform.Transform.LocalPosition.Y, 1));
        }
    });

    [Theory]
    [InlineData(1, false, true)]
    [InlineData(2, true, true)]
    [InlineData(3, true, false)]
    public void Decorations_come_and_go_with_levels(int level, bool hasCart, bool hasLadder) => Play(
        _ => Assert.Equal((hasCart, hasLadder), (Find("Cart from 2").Active, Find("Ladder until 2").Active)),
        app => app.Execute(new SetConstructionLevelCommand("quarry", level)));

    [Fact]
    public void A_building_keeps_its_last_look_when_it_has_more_levels_than_looks() => OwnThread.Run(static () =>
    {
        var levels = new List<SceneObject> { new("Hut"), new("House") };
        var looks = new ConstructionVisualLevelComponent { levels = levels };
        // Level 6 of two looks ends at the last one, and level 1 is the first entry. The second
        // call goes down again, so it also proves that House gets hidden.
        ConstructionLevelVisualSystem.ShowLevel(ref looks, 6);
        Assert.Equal([false, true], levels.Select(static look => look.Active));
        ConstructionLevelVisualSystem.ShowLevel(ref looks, 1);
        Assert.Equal([true, false], levels.Select(static look => look.Active));
    });

    [Fact]
    public void A_timed_build_has_a_scaffold_until_its_time_is_up() => Play(static place =>
    {
        Assert.Equal("Yard Bricks", Seen());
        place.App.Write(static data => data.Currencies.Get("Money").Amount.Value = 50);
        place.App.Execute(new StartConstructionProgressCommand("tower"));
        Assert.Equal("Bricks Scaffold Countdown", Seen());
        Clock.UtcNow = Clock.UtcNow.AddMinutes(11);
        Assert.Equal("Yard Flag", Seen());

        string Seen()
        {
            place.Turn(3);
            place.World.System<ConstructionGeneratorSystem>().TryFind("tower", out var tower);
            var root = tower.Get<SceneObjectComponent>().sceneObject;
            // The order of this array, not that of the scene, sets the order in the text. Hidden
            // parts must be searched too, or there would be nothing to ask for Active.
            return string.Join(' ', new[] { "Yard", "Bricks", "Scaffold", "Flag", "Countdown" }.Where(name => root.Find(name, inactive: true)!.Active));
        }
    });

    static SceneObject Find(string name) => Scenes.Find(name, inactive: true)!;

    static void Play(Action<PlayedPlace> test, Action<TestApp<GameData>>? prepare = null) => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        using var place = new PlayedPlace("workshops");
        // Has to come before Enter, so that the scene is entered with the level already set.
        prepare?.Invoke(place.App);
        place.Enter("scenes/Workshops");
        place.Turn(3);
        test(place);
        // An empty log passes as well; only a message of another kind fails.
        Assert.All(log.Messages, static message => Assert.Contains("no player position", message));
    });
}
