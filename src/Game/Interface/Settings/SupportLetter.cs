namespace Grellix.Game;

/// <summary>The letter with which players ask for help. It brings along what helpers ask first.</summary>
static class SupportLetter
{
    /// <summary>Whoever receives it may sort by this.</summary>
    public const string Subject = "Zenthar Skirmora Support Request";

    public static string Link(int level, string message = "") =>
        $"mailto:{CoreConstants.Urls.SupportMail}?subject={Uri.EscapeDataString(Subject)}&body={Uri.EscapeDataString(Body(message, level))}";

    /// <param name="message">What the player has written already.</param>
    /// <param name="level">Of the first place.</param>
    public static string Body(string message, int level) =>
        $"""
        {message}
        --- Please write your message ABOVE this line ---

        --- Technical Information (automatically generated) ---
        Player ID: {CouponsManager.Instance.GetInstallationId()}
        Current Level: {level}
        App Version: {Host.Version}
        Device Model: {Host.Device}
        Operating System: {ShortSystem(Host.System)}
        Platform: {Host.Platform}


        """.ReplaceLineEndings("\n");

    /// <summary>Phones tell more than anybody wants to know.</summary>
    internal static string ShortSystem(string system)
    {
        const string Android = "Android OS", Phone = "iPhone OS";
        if (system.StartsWith(Phone, StringComparison.Ordinal)) return $"iOS {system[Phone.Length..].Trim()}";
        if (!system.StartsWith(Android, StringComparison.Ordinal) || system.Split('/') is not [var version, var build, ..]) return system;
        return $"Android {version[Android.Length..].Trim()} (API {build.Trim().Split(' ')[0].Replace("API-", "", StringComparison.Ordinal)})";
    }
}
