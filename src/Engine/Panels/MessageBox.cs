namespace Grellix.Engine;

/// <summary>Asks the player over everything else. It needs neither widgets nor content, so it also works before they are there.</summary>
public static class MessageBox
{
    /// <summary>One button. True if it was pressed, false if Escape closed the box.</summary>
    public static async Task<bool> Show(string title, string text, string button) =>
        await ProgramPanels.Show(new ProgramPanel(title) { Text = text, Yes = button }) == PanelAnswer.Yes;

    /// <summary>Two buttons. True for <paramref name="yes"/>; Escape answers like <paramref name="no"/>.</summary>
    public static async Task<bool> Ask(string title, string text, string yes, string no, bool isNoAdvised = false, bool isUrgent = false) =>
        await ProgramPanels.Show(new ProgramPanel(title) { Text = text, Yes = yes, No = no, IsNoAdvised = isNoAdvised, IsUrgent = isUrgent }) == PanelAnswer.Yes;
}
