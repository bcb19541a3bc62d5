namespace Grellix.Game.Tests;

public class LagoonTests
{
    /// <summary>Whatever level the raft has, also in a game that was there before these quests.</summary>
    [Theory]
    [InlineData(1), InlineData(5), InlineData(7), InlineData(9)]
    public void The_line_has_a_goal_there_until_the_raft_has_its_last_level(int raft) => WholeGame.Play(
        [
            game =>
            {
                TestInterface.Turn(60);
                for (var quest = Next(game); game.Get<QuestGoalsModel>().Get(quest).CanFinish; quest = Next(game)) Finish(game, quest);
                Assert.Equal("Lagoon", game.Get<QuestsModel>().Get(Next(game)).Def.location);
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", raft));

    [Fact]
    public void Who_has_the_whole_raft_already_gets_its_costume() => WholeGame.Play(
        [
            static game =>
            {
                TestInterface.Turn(60);
                Finish(game, "Quest_Raft_Pearl");
                Assert.Contains(game.Data.Drops.Dict.SelectMany(static queued => DropUtils.GetAllDrops(queued.Drop)), static drop => drop.ItemKey == "Skin_Pearl");
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).With("raft", 10));

    /// <summary>In the corner, as at home, and the nest's own stay at home.</summary>
    [Fact]
    public void The_raft_sells_upgrades_for_Pearls() => WholeGame.Play(
        [
            static game =>
            {
                TestInterface.Turn(60);
                var (hero, speed) = (game.Get<HeroesModel>().LocationPlayer, game.Get<HeroesModel>().LocationPlayer.MovementSpeed);
                TestInterface.Tap("Upgrades");
                TestInterface.Turn(60);
                TestInterface.Tap("30");
                TestInterface.Turn();
                Assert.Equal((3, 70), (hero.MovementSpeed - speed, game.Data.Currencies.Get("Pearl").Amount.Value));
            },
        ],
        content: "", beginning: new Beginning(KeptGame.Read("Lagoon")).Owning(100, "Pearl"));

    static string Next(WholeGame game) => game.Get<GuidanceModel>().Next!.Quest;

    static void Finish(WholeGame game, string quest)
    {
        Assert.True(game.Get<QuestGoalsModel>().Get(quest).CanFinish);
        World.Default.Claim(quest);
        TestInterface.Turn(60);
    }
}
