/*
 * Checks that reading the quests on offer and a giver's notice allocates no memory while the hero
 * walks a little, with sixty quests open at once.
 */
using System.Numerics;

namespace Grellix.Domain.Tests;

public sealed class ManyQuestsTests
{
    [Fact]
    public void Sixty_quests_cost_nothing_while_nothing_happens()
    {
        var rows = string.Join('\n', Enumerable.Range(0, 60).Select(static i => $"---\nkey: \"quest{i}\"\nconstruction_start: \"upgrades\"\nconstruction_finish: \"cave\"\ncurrency_goal: {{ Money: {i + 5} }}"));
        using var many = new PlayedGame("meadow", ("quests", rows));
        new SceneObject().Add<GroundArea>(static area => area.width = area.depth = 200);
        PlayedGame.Wait(0.1);
        var (hero, quests, giver) = (many.Get<HeroesModel>().LocationPlayer, many.Get<QuestsModel>(), many.Get<QuestGiversModel>().Get("upgrades"));
        Assert.Equal(60, quests.GetAllAvailableQuests().Count);

        var found = 0;
        Look(); // the first time everything is worked out
        var bytes = Allocated.By(() =>
        {
            for (var frame = 0; frame < 20; frame++) Look();
        });
        // The first look and the measured ones make 101, so Allocated.By has to run its action
        // five times: 1 + 5 * 20. A look without CanStart would leave the sum short.
        Assert.Equal((101 * 60, 0), (found, bytes));

        void Look()
        {
            hero.Position += new Vector3(0.1f, 0, 0);
            found += giver.Notice == QuestNotice.CanStart ? quests.GetAllAvailableQuests().Count : 0;
        }
    }
}
