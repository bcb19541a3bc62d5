using Grellix.Domain;
using Grellix.Framework;
using Grellix.Game;

namespace Grellix.Playtest;

/// <summary>Presses all that the developers' console has, hidden buttons too.</summary>
static class ConsoleHand
{
    /// <summary>A page that a button has opened may take so long to let itself be closed.</summary>
    const double SecondsToClose = 12, SecondsOfEscape = 1;

    /// <summary>What ends the program, and what tests the log on purpose.</summary>
    static readonly string[] left = ["Fail half-way", "Mandatory update", "Throw System Exception", "Log Error", "Log Exception"];

    /// <summary>One after the other, with some frames between. Questions are answered with no.</summary>
    /// <param name="game">The game.</param>
    /// <param name="isOverPage">A page is always open. Otherwise those that open are closed.</param>
    public static void PressAll(GameInWindow game, bool isOverPage = false)
    {
        var buttons = DebugConsole.Entries.OfType<DebugButton>().Where(static button => !left.Contains(button.Name)).ToList();
        ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.No;
        foreach (var button in buttons)
        {
            if (isOverPage && App.Current!.Navigator is { Count: 1 })
            {
                World.Default.InitiateFlow(new OpenStatsFlow()).Forget();
                game.Wait(0.2);
            }

            button.Action();
            if (button.Place.Group is ConsoleGroups.Currencies or ConsoleGroups.Levels or ConsoleGroups.Creature) TakeRewards();
            game.Wait(0.05);
            if (!isOverPage) LeavePages(game);
            if (game.HasErrors) throw new PlaytestException($"\"{button.Name}\" has brought errors:\n{string.Join('\n', game.TakeErrors())}");
        }

        TakeRewards();
        LeavePages(game);
        ProgramPanels.AnswerInAdvance = null;
    }

    /// <summary>Enters a text in each variable, and then what it was before.</summary>
    public static void EnterInAll(GameInWindow game, string text)
    {
        foreach (var variable in DebugConsole.Entries.OfType<DebugVariable>().ToList())
        {
            var before = variable.Text;
            variable.TryEnter(text);
            game.Wait(0.1);
            if (game.HasErrors) throw new PlaytestException($"{text} in {variable.Name} has brought errors:\n{string.Join('\n', game.TakeErrors())}");
            variable.TryEnter(before);
        }
    }

    /// <summary>Hundreds of pages that only say what was given would take minutes.</summary>
    static void TakeRewards()
    {
        foreach (var reward in App.Current!.Container.Get<GameData>().Drops.Dict.Keys().ToList()) World.Default.Execute(new OpenDropCommand(reward));
    }

    /// <summary>With Escape, or by what the page offers instead.</summary>
    static void LeavePages(GameInWindow game)
    {
        for (var waited = 0.0; App.Current!.Navigator is { Count: > 1 } pages && waited < SecondsToClose; waited += 0.4)
        {
            if (waited > SecondsOfEscape) Choose(game, pages.Top);
            game.Hold(KeyCode.Escape, 0.1);
            game.Wait(0.3);
        }
    }

    /// <summary>What waits for a choice would come again.</summary>
    static void Choose(GameInWindow game, PageRoute page)
    {
        TakeRewards();
        World.Default.Execute(new SelectLevelUpPerkCommand(0, false, false));
        World.Default.Execute(new GetLevelUpRewardCommand([]));
        if (Targets.Find("\"Wake up at home\"") is { } home) game.Click(home);
        else page.Close();
    }
}
