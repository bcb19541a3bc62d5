/*
 * Lets the hero meet fog and checks when it warns him, where it hurts him and what stands in it
 * once it is cleared. Each test starts from WithRingInFog, which closes three cells of a kept game
 * again, and places the hero before the scene is entered. The first test then plays frame by frame
 * until his state changes, the others for a set time.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class FogTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)] // he has nothing to lose
    public void Fog_is_announced_before_it_hurts_and_its_danger_before_the_load_is_gone(bool hasLoad) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: WithRingInFog());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Position = new Vector3(306, 0, -36);
        place.Enter("scenes/Main");
        place.Turn(3);
        var told = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, batch =>
        {
            foreach (var message in batch) told.Add(message.messageKey);
        });
        // The loop below takes any health under the full value as the first harm, so his health is
        // set before he walks in.
        place.App.Execute(new SetHeroHealthCommand(hero.Guid));

        place.Hold(KeyCode.W);
        while (hero.Position.Z < 0) place.Turn();
        place.Hold();
        while (hero.CurrentHealth >= hero.Health) place.Turn();
        Assert.Contains(UiConstants.Messages.FOG_HURTS, told);
        Assert.DoesNotContain(UiConstants.Messages.FOG_TAKES_LOAD, told);

        while (!hero.IsDead)
        {
            // The load is written anew before each turn, whatever the last one took. With 5 he has
            // something to lose right up to his death, and still the warning may come just once.
            place.App.Write(_ => hero.Data.Cargo.Value = hasLoad ? 5 : 0);
            place.Turn();
        }

        Assert.Equal(hasLoad ? 1 : 0, told.Count(static message => message == UiConstants.Messages.FOG_TAKES_LOAD));
        Assert.Equal(1, told.Count(static message => message == UiConstants.Messages.FOG_HURTS));
    });

    /// <summary>Who stands at its edge to clear it pays only Coins.</summary>
    [Theory]
    [InlineData(-22, false)]
    [InlineData(-16, true)]
    public void Fog_hurts_behind_its_edge(float z, bool isHurt) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: WithRingInFog());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        // The two cases stand 6 apart on the same line, and the edge that hurts lies between -22
        // and -16.
        hero.Position = new Vector3(306, 0, z);
        place.Enter("scenes/Main");
        place.App.Execute(new SetHeroHealthCommand(hero.Guid));
        place.Wait(2);
        Assert.Equal(isHurt, hero.CurrentHealth < hero.Health);
    });

    /// <summary>He stands at its edge for as long as it takes to read the price, with arms that reach through all of it.</summary>
    [Fact]
    public void Whoever_clears_fog_finds_the_herd_there() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: WithRingInFog());
        place.App.Get<HeroesModel>().LocationPlayer.Position = new Vector3(284, 0, 0);
        place.Enter("scenes/Main");
        place.Wait(8);
        var (hidden, herd) = (new GroundBox(new Vector3(303, 0, 0), new Vector3(12)), place.World.Filter.With<UnitComponent>().Build());
        // The herd must be there while the cell is still closed. The same range after clearing
        // shows that it neither vanished nor doubled.
        Assert.InRange(CountThere(), 6, 8);
        place.World.Execute(new FogAreaUnlockCellCommand("steps_fog", 13));
        place.Wait(0.7f);
        Assert.InRange(CountThere(), 6, 8);

        int CountThere()
        {
            var count = 0;
            // The filter is walked anew at each call, so units that came or went in between are
            // counted as they stand now.
            foreach (var entity in herd)
                if (entity.Get<UnitComponent>() is { model.Key: "big_bubble" } unit && hidden.Contains(unit.position)) count++;
            return count;
        }
    });

    static byte[] WithRingInFog() => new Beginning(KeptGame.Read("Frostcap")).With(static data =>
    {
        // Clearing opens cell 13 alone, so 8 and 18 stay in fog beside it.
        foreach (var cell in (ReadOnlySpan<int>)[8, 13, 18]) data.FogAreas.Lookup.Get("steps_fog").SetCellUnlocked(cell, false);
    }).Save();
}
