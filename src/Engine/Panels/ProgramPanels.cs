namespace Grellix.Engine;

/// <summary>Shows panels of the program, one after the other, and short lines that go by themselves. All of it runs on unscaled time.</summary>
public static class ProgramPanels
{
    /// <summary>Layers of the game stay below this order.</summary>
    public const int LayerOrder = 1000;

    [ThreadStatic] static ProgramPanelLayer? layer;

    static ProgramPanelLayer Layer => layer ??= new ProgramPanelLayer();

    /// <summary>The panel that now takes all input, or none.</summary>
    public static ProgramPanel? Open => layer?.Panel;

    /// <summary>Answers in the player's place, as in tests. Where it gives no answer, the panel opens.</summary>
    [field: ThreadStatic]
    public static Func<ProgramPanel, PanelAnswer?>? AnswerInAdvance { get; set; }

    /// <summary>Opens the panel as soon as those before it are closed. Who waits for the answer goes on in the next task step.</summary>
    public static Completion<PanelAnswer> Show(ProgramPanel panel)
    {
        var answer = new Completion<PanelAnswer>();
        if (AnswerInAdvance?.Invoke(panel) is { } known) answer.TrySetResult(known);
        else Layer.Show(panel, answer);
        return answer;
    }

    /// <summary>Shows a line at the upper edge for a while. Of several, the newest three stay.</summary>
    public static void Tell(string title, string text = "", float seconds = 6) => Layer.Tell(title, text, seconds);
}
