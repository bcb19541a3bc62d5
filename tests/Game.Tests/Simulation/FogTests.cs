using System.Numerics;

namespace Grellix.Game.Tests;

public class FogTests
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)] // he has nothing to lose
    public void Fog_is_announced_before_it_hurts_and_its_danger_before_the_load_is_gone(bool hasLoad) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Position = new Vector3(290, 0, -36);
        place.Enter("scenes/Main");
        place.Turn(3);
        var told = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, batch =>
        {
            foreach (var message in batch) told.Add(message.messageKey);
        });
        place.App.Execute(new SetHeroHealthCommand(hero.Guid));

        place.Hold(KeyCode.W);
        while (hero.CurrentHealth >= hero.Health) place.Turn();
        place.Hold();
        Assert.Contains(UiConstants.Messages.FOG_HURTS, told);
        Assert.DoesNotContain(UiConstants.Messages.FOG_TAKES_LOAD, told);

        while (!hero.IsDead)
        {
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
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Position = new Vector3(290, 0, z);
        place.Enter("scenes/Main");
        place.App.Execute(new SetHeroHealthCommand(hero.Guid));
        place.Wait(2);
        Assert.Equal(isHurt, hero.CurrentHealth < hero.Health);
    });
}
