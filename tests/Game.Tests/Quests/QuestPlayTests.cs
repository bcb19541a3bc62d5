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

    [Fact]
    public void Who_has_done_all_for_the_nest_brings_back_the_engine() => WholeGame.Play(
    [
        game =>
        {
            using (game.App.UserDataService.Root.BeginTransactionScope())
            {
                foreach (var quest in game.Get<QuestsModel>().AllValues.Where(static quest => quest.ConstructionStart == ConstructionModel.HomeKey)) quest.Data.QuestFinished.Value = true;
                game.Data.Constructions.Get(ConstructionModel.HomeKey).Lvl.Value = 6;
            }

            new SimulatedPlayer(game).Play(300);
            Assert.True(game.Get<QuestsModel>().Get("Quest_Rocket_1_1").IsFinished);
            Assert.Empty(game.Warnings);
        },
    ], content: "", seed: 1);

    /// <summary>The rocket's mechanic: once there is no ground near where he is to go, once it lies beyond the water.</summary>
    [Theory]
    [InlineData(900, 1)]
    [InlineData(0, 10)]
    public void A_unit_that_never_arrives_blocks_nobody(int target, int seconds) => WholeGame.Play(
    [
        game =>
        {
            const string Quest = "Quest_Rocket_1";
            var quest = game.Get<QuestsModel>().Get(Quest);
            (quest.Def.questUnitTargetPosX, quest.Def.questUnitTargetPosZ) = (target, target);
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Quests.Get(Quest).QuestFinished.Value = true;
            Assert.NotNull(game.Get<QuestUnitSystem>().SpawnQuestUnit(Quest));
            TestInterface.Turn(60 * seconds);
            Assert.True(quest.IsAnimationFinished);
            Assert.Empty(game.Warnings);
        },
    ], content: "");
}
