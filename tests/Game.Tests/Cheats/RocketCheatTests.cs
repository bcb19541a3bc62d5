/*
 * Presses the rocket cheat until the main rocket quest is finished, once by command and once by
 * typing into the debug console. In the first test a press that completes no quest makes Give
 * remove one obstacle, and the list of what was given shows which obstacles came up. Afterwards no
 * unit that belongs to the quests may be left. The second test gives nothing itself and gets by
 * with Enter.
 */
namespace Grellix.Game.Tests;

public sealed class RocketCheatTests
{
    /// <summary>Whenever a press brings nothing, something is missing that other buttons give.</summary>
    [Fact]
    public void Press_by_press_the_rocket_gets_whole_and_leaves_nothing_behind() => WholeGame.Play([static game =>
    {
        var quests = game.Get<QuestsModel>();
        var world = World.Default;
        var (presses, given) = (0, new List<string>());
        for (; !quests.Get("Quest_Rocket_Main").IsFinished && presses < 60; presses++)
        {
            var before = quests.GetCompletedQuestsCount();
            world.Execute(new CompleteRocketChainQuestCheatCommand());
            for (var i = 0; i < 5; i++) Frame.Turn(0.05f);
            // The count is compared only after five frames, so that the command has had time to
            // take effect.
            if (quests.GetCompletedQuestsCount() == before) given.Add(Give(game, world));
        }

        // 60 would mean that the loop gave up; fewer than 8 that the chain was cut short.
        Assert.InRange(presses, 8, 59);
        Assert.Contains("winter_base", given);
        Assert.Contains("cocoon", given);
        Assert.Contains("an hour", given);
        for (var i = 0; i < 10; i++) Frame.Turn(0.05f);
        Assert.Empty(Collect(world.Filter.With<UnitWorldPointMarker>().With<UnitComponent>().Build(), static entity => entity.Get<UnitComponent>().model.IsHuntOnlyOnQuest));
        Assert.Empty(Collect(world.Filter.With<UnitComponent>().With<QuestUnitMarker>().Build(), static entity => entity.Get<UnitComponent>().model.HuntOnlyOnQuest?.StartsWith("Quest_Rocket", StringComparison.Ordinal) == true));
        Assert.DoesNotContain("Quest_Rocket", game.Data.TrackedQuestKey.Value);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>What stands in the way is asked for at the next Enter.</summary>
    [Fact]
    public void In_a_new_game_Enter_alone_makes_the_rocket_whole() => WholeGame.Play([static game =>
    {
        Press(KeyCode.F1);
        Input.Typed("rocket step");
        var presses = 0;
        for (; !game.Get<QuestsModel>().Get("Quest_Rocket_Main").IsFinished && presses < 60; presses++) Press(KeyCode.Enter);
        Assert.InRange(presses, 8, 40);
    }], changeModules: static modules =>
    {
        DebugConsole.IsEnabled = true;
        return modules;
    }, content: "");

    static void Press(KeyCode key)
    {
        Input.KeyDown(key);
        TestInterface.Turn(2);
        Input.KeyUp(key);
        TestInterface.Turn(2);
    }

    /// <summary>The gate, the next level of the snow base, then growth, then the time that the repair takes.</summary>
    static string Give(WholeGame game, World world)
    {
        // One call gives one thing, the first that is still missing. The price is added in full,
        // whatever the player owns, so that the unlock can be paid.
        if (game.Get<ZoneLevelsModel>().Get("steps_2") is { IsUnlocked: false, Cost: var cost })
        {
            foreach (var (currency, amount) in cost) world.Execute(new AddCurrencyInstantCheatCommand(currency, amount));
            world.Execute(new UnlockZoneLevelCommand("steps_2"));
            return "steps_2";
        }

        foreach (var key in new[] { "winter_base", "cocoon" })
        {
            // The base counts as done at level 2, the cocoon only at its highest. With the base at
            // 1 it is chosen once more; at 2 the cocoon has its turn, and when that is full, time
            // is all that is left to give.
            if (game.Get<ConstructionsModel>().Get(key) is not { AtMaxLvl: false } building || key == "winter_base" && building.Lvl >= 2) continue;
            world.Execute(new UpgradeConstructionFreeCommand(key, 1));
            return key;
        }

        Clock.UtcNow += TimeSpan.FromHours(1);
        return "an hour";
    }

    static List<Entity> Collect(Filter filter, Func<Entity, bool> isWanted)
    {
        var found = new List<Entity>();
        foreach (var entity in filter)
            if (isWanted(entity)) found.Add(entity);
        return found;
    }
}
