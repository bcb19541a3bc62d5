/*
 * Plays the planet minigame in three respects: how often the group hug is among the upgrades
 * offered, how much health the giant has after the hero has died and gone on, and who is told to
 * come closer. The first test draws offers straight from the model and turns no frames. The other
 * two run a whole game, fly to the planet, jump to the last wave and wait for the giant. They look
 * him up through one helper, which needs him to be there already.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public sealed class GiantHelpTests
{
    /// <summary>Nobody is pushed to it, and nobody meets the giant without having had the choice.</summary>
    [Fact]
    public void Group_hug_is_offered_like_all_others_but_once_for_certain_before_the_giant() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var run = place.App.Get<MinigamesModel>().Get("Planet_Foam");
        Assert.InRange(CountOffers(0, 200), 40, 110); // three of eight

        // Twenty rounds, because a single one could succeed by chance at three in eight.
        // ResetState makes each round a fresh run, in which the one draw at wave index 2 has to
        // hold the group hug.
        for (var i = 0; i < 20; i++)
        {
            run.ResetState();
            Assert.Equal(1, CountOffers(2, 1));
        }

        // No reset comes before this: the last round has already had its certain offer, so the
        // same wave is back to chance, about 75 of 200.
        Assert.InRange(CountOffers(2, 200), 40, 110);

        int CountOffers(int wave, int choices)
        {
            place.App.Write(_ => run.Data.WaveIndex.Value = wave);
            var count = 0;
            for (var i = 0; i < choices; i++)
            {
                Clock.UtcNow = Clock.UtcNow.AddMilliseconds(17);
                run.GenerateRandomUpgradeParameters();
                // Three different upgrades in each draw, so the group hug adds one to the count at
                // most.
                Assert.Equal(3, run.RandomUpgradeParameters!.Distinct().Count());
                if (run.RandomUpgradeParameters!.Contains(HeroParameter.RodsGroup)) count++;
            }

            return count;
        }
    });

    /// <summary>A film or Tokens let him go on where he was, or nearly.</summary>
    [Fact]
    public void Whoever_goes_on_meets_a_giant_who_has_rested_a_little() => WholeGame.Play([static game =>
    {
        var (player, run) = (new PlanetPlayer(game), game.Get<MinigamesModel>());
        Assert.True(player.Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        // The index counts from zero, so MaxWaves - 1 is the last wave. The giant is there once
        // the boss health has risen above zero, and only then may Giant() be asked for.
        using (game.App.UserDataService.Root.BeginTransactionScope()) run.CurrentModel!.Data.WaveIndex.Value = run.CurrentModel.MaxWaves - 1;
        Assert.True(PlanetPlayer.TurnUntil(() => run.CurrentModel!.CurrentBossMaxHealth > BigDouble.Zero, 20));
        var giant = Giant();
        giant.Get<UnitComponent>().currentHealth = giant.Get<UnitComponent>().model.MaxHealth * 0.2;
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(game.Get<HeroesModel>().MinigamePlayer.entity, default, 1000, ignoreResist: true, visualEffect: false, isOwnDoing: true));
        Assert.True(PlanetPlayer.TapWhenThere("Go on"));
        Assert.True(PlanetPlayer.TurnUntil(() => !game.Get<HeroesModel>().MinigamePlayer.IsDead));
        // He had 20 % when the hero died, so the rest is worth 14 to 23 points of his full health.
        // He is looked up anew for his present health.
        Assert.InRange((Giant().Get<UnitComponent>().currentHealth / giant.Get<UnitComponent>().model.MaxHealth).ToDoubleUnsafe(), 0.34, 0.43);
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>A blow has emptied his arms, and he runs about right beside the giant.</summary>
    [Theory]
    [InlineData(8, false)]
    [InlineData(30, true)]
    public void Only_who_is_too_far_away_is_told_to_come_closer(float away, bool isTold) => WholeGame.Play([game =>
    {
        var (player, run, heard) = (new PlanetPlayer(game), game.Get<MinigamesModel>(), new List<string>());
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        Assert.True(player.Fly(0));
        Assert.True(PlanetPlayer.TurnUntil(static () => TimeScale.Value == 1));
        using (game.App.UserDataService.Root.BeginTransactionScope()) run.CurrentModel!.Data.WaveIndex.Value = run.CurrentModel.MaxWaves - 1;
        Assert.True(PlanetPlayer.TurnUntil(() => run.CurrentModel!.CurrentBossMaxHealth > BigDouble.Zero, 20));
        World.Default.System<BlockFishingSystem>().BlockFishing();
        var (hero, words) = (game.Get<HeroesModel>().MinigamePlayer, LocalizationService.Localize(UiConstants.Messages.GIANT_FAR));
        // Points from the giant to the side on which the hero already stands: with the giant at 50
        // and the hero at 20 it is -X, and 8 away means 42.
        var inland = Giant().Get<PositionComponent>().position.X > hero.Position.X ? -Vector3.UnitX : Vector3.UnitX; // beyond him the land may end
        // Ends early once the words are on the screen. Where nobody is to be told, all 600 frames
        // have to pass without them.
        for (var frame = 0; frame < 600 && ScreenLayers.Find(words) is null; frame++)
        {
            run.CurrentModel!.HealHero();
            // Every 20 frames he is put back at the wanted distance from where the giant is now,
            // and the key changes: W at frame 0, S at 20, W at 40. So he keeps running without
            // drifting away.
            if (frame % 20 == 0)
            {
                hero.entity.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = Giant().Get<PositionComponent>().position + away * inland });
                Input.KeyUp(frame % 40 == 0 ? KeyCode.S : KeyCode.W);
                Input.KeyDown(frame % 40 == 0 ? KeyCode.W : KeyCode.S);
            }

            Frame.Turn(PlayedPlace.Step);
            // Guards the set-up: 30 allows 18 to 42. For 8 only the upper end, 20, means anything,
            // as the lower one is below zero.
            Assert.InRange(Vector3.Distance(hero.Position, Giant().Get<PositionComponent>().position), away - 12, away + 12);
        }

        Assert.Equal(isTold, heard.Contains(UiConstants.Messages.GIANT_FAR));
        if (!isTold) return;
        Assert.InRange(ScreenLayers.Find(words)!.Value.Top, ScreenLayers.Size.Y * 0.85f, ScreenLayers.Size.Y); // below the fight
        hero.entity.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = Giant().Get<PositionComponent>().position + 8 * inland });
        Assert.True(PlanetPlayer.TurnUntil(() => ScreenLayers.Find(words) is null, 1)); // he reads it no longer than it is true
    }], content: "", beginning: PlanetPlayer.Beginning());

    /// <summary>
    /// Gives the first unit marked as a minigame boss, or a default entity if there is none, so
    /// callers wait for the boss health first.
    /// </summary>
    static Entity Giant()
    {
        foreach (var one in World.Default.Filter.With<UnitComponent>().Build())
            if (one.Get<UnitComponent>() is { isMinigameBoss: true }) return one;
        return default;
    }
}
