namespace Grellix.Game.Tests;

public class QuestListTests
{
    [Fact]
    public void Without_quests_it_says_what_else_there_is_and_asks_for_no_parts() => WholeGame.Play([FinishAll, static _ =>
    {
        TestInterface.Turn(120);
        World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: true), checkSingle: false).Forget();
        TestInterface.Turn(120);
        Assert.Null(ScreenLayers.Find(LocalizationService.Localize("QUESTS_NOTHING_NOW")));
        Assert.Null(ScreenLayers.Find(LocalizationService.Localize("Quest_Main_Description")));
        TestInterface.Tap("Show other");
        TestInterface.Turn(60);
        Assert.Null(ScreenLayers.Find("Show other"));
    }], content: "", beginning: PlanetPlayer.Beginning(won: 3));

    static void FinishAll(WholeGame game)
    {
        using var change = game.App.UserDataService.Root.BeginTransactionScope();
        foreach (var quest in game.Get<QuestsModel>().AllValues)
            quest.Data.QuestStarted.Value = quest.Data.QuestFinished.Value = quest.Data.QuestAnimationFinished.Value = quest.Data.SeenInUI.Value = true;
        game.Get<FollowedQuest>().ForgetFinished();
    }
}
