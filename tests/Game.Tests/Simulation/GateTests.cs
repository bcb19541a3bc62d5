using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The gates of the first places, as they stand in the game.</summary>
public class GateTests
{
    static readonly Vector3 island = new(60, 0, 2), firstStep = new(120, 0, 0), secondStep = new(215, 0, 0), secondShore = new(247, 0, -71), bank = new(270, 0, -64);

    [Fact]
    public void A_gate_opens_when_its_condition_comes_true_and_stands_open_ever_after() => WholeGame.Play(
        [
            static game =>
            {
                SkipFlights(game);
                Assert.False(IsOpen(island, firstStep));
                Change(game, static game =>
                {
                    foreach (var quest in game.Get<QuestsModel>().AllValues.Where(static quest => quest.QuestKey.StartsWith("Quest_")).Take((int)game.Get<QuestsModel>().GetGateUnlockRequiredCount().ToFloatUnsafe())) quest.Data.QuestFinished.Value = quest.Data.QuestAnimationFinished.Value = true;
                });
                Turn(4);
                Assert.True(IsOpen(island, firstStep));
                Assert.False(IsOpen(firstStep, secondStep));
                Change(game, static game => game.Data.ZoneLevels.Lookup["steps_2"].IsUnlocked.Value = true);
                Turn(4);
                Assert.True(IsOpen(firstStep, secondStep));
            },
            static _ =>
            {
                Turn(0.2f);
                Assert.True(IsOpen(island, secondStep));
            },
        ],
        content: "");

    [Fact]
    public void A_paid_gate_closes_again_but_not_on_the_player() => WholeGame.Play(
        [
            static game =>
            {
                SkipFlights(game);
                Change(game, static game => game.Data.Currencies.Get("Caviar").Amount.Value = 1000);
                World.Default.Execute(new UnlockGateTimerCommand("tide_gate"));
                Turn(4);
                Assert.True(IsOpen(secondShore, bank));
            },
            static _ =>
            {
                Put(bank);
                Clock.UtcNow += TimeSpan.FromDays(1);
                Turn(4);
                Assert.True(IsOpen(secondShore, bank));
                Put(secondStep);
                Clock.UtcNow += TimeSpan.FromSeconds(10);
                Turn(8);
                Assert.False(IsOpen(secondShore, bank));
            },
        ],
        content: "");

    static bool IsOpen(Vector3 from, Vector3 to)
    {
        var path = new GroundPath();
        return World.Default.Ground.Path(from, to, path) && path.Status == PathStatus.Complete;
    }

    static void Put(Vector3 place)
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = place });
        Turn(0.1f);
    }

    static void SkipFlights(WholeGame game) => World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.IgnoreCameras, true));

    static void Change(WholeGame game, Action<WholeGame> change)
    {
        using (game.App.UserDataService.Root.BeginTransactionScope()) change(game);
        game.App.UserDataService.SaveUserData();
    }

    static void Turn(float seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(PlayedPlace.Step);
    }
}
