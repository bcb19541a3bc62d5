using Grellix.Framework;

namespace Grellix.Playtest;

/// <summary>Presses all that the developers' console has, hidden buttons too.</summary>
static class ConsoleHand
{
    /// <summary>A page that a button has opened may take so long to let itself be closed.</summary>
    const double SecondsToClose = 12;

    /// <summary>What ends the program, and what tests the log on purpose.</summary>
    static readonly string[] left = ["Fail half-way", "Mandatory update", "Throw System Exception", "Log Error", "Log Exception"];

    /// <summary>One after the other, with some frames between. Questions are answered with no, and pages closed.</summary>
    /// <returns>How many there were.</returns>
    public static int PressAll(GameInWindow game)
    {
        var buttons = DebugConsole.Entries.OfType<DebugButton>().Where(static button => !left.Contains(button.Name)).ToList();
        ProgramPanels.AnswerInAdvance = static _ => PanelAnswer.No;
        foreach (var button in buttons)
        {
            button.Action();
            game.Wait(0.05);
            LeavePages(game);
            if (game.HasErrors) throw new PlaytestException($"\"{button.Name}\" has brought errors:\n{string.Join('\n', game.TakeErrors())}");
        }

        ProgramPanels.AnswerInAdvance = null;
        return buttons.Count;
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

    static void LeavePages(GameInWindow game)
    {
        for (var waited = 0.0; App.Current!.Navigator is { Count: > 1 } && waited < SecondsToClose; waited += 0.4)
        {
            game.Hold(KeyCode.Escape, 0.1);
            game.Wait(0.3);
        }
    }
}
