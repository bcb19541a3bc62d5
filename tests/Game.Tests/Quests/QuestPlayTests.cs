namespace Grellix.Game.Tests;

public sealed class QuestPlayTests
{
    [Fact]
    public void Somebody_new_is_always_told_what_to_do_and_is_paid_for_it() => WholeGame.Play(
    [
        game =>
        {
            var (data, quests) = (game.Data, game.Get<QuestsModel>());
            var (silence, longestSilence) = (0f, 0f);
            Frame.On(FrameStep.Interface, game.Lifetime, () =>
            {
                var isTold = quests.TryGet(data.TrackedQuestKey.Value, out var quest) && quest is { IsFinished: false, CanStart: true, IsEnabled: true } && quest.IsReachableByPlayer();
                silence = isTold ? 0 : silence + Clock.DeltaTime;
                longestSilence = Math.Max(longestSilence, silence);
            });
            new SimulatedPlayer(game).Play(200);

            Assert.InRange(longestSilence, 0, 2);
            Assert.InRange(quests.AllValues.Count(static quest => quest.IsFinished), 2, 6);
            Assert.Equal(2, quests.GetAllAvailableQuests().Count);
            Assert.True(quests.GetAllAvailableQuests().TrueForAll(static quest => quest.IsStarted));
            Assert.Empty(game.Warnings);
        },
    ], content: "");
}
