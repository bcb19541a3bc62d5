/*
 * Adds a back end that writes each event it gets to the log as one multi-line entry, with a line
 * per argument. The module's Install waits for the registration and then hands it the adapter,
 * which Analytics calls from there on.
 */
using System.Text;

namespace Grellix.Framework;

/// <summary>Writes every event to the log.</summary>
public sealed class DebugLogAnalyticsAdapter : IAnalyticsAdapter
{
    /// <summary>
    /// Reused for all events. That needs calls one at a time, which holds as back ends are called
    /// on the main thread.
    /// </summary>
    readonly StringBuilder text = new();

    public string Name => "DebugLog";

    public void Send(BakedAnalyticsEvent evt)
    {
        // Spares building the text when it wouldn't be logged.
        if (!Log.IsInformationLogged) return;
        text.Clear().Append("Analytics: ").Append(evt.Name).Append('\n');
        foreach (var arg in evt.EnumerateArgs()) text.Append(" - ").Append(arg.Key).Append(" = ").Append(arg.Value).Append('\n');
        Log.Information(text.ToString());
    }

    /// <summary>
    /// Nothing to do: Send keeps no event back.
    /// </summary>
    public void Flush()
    {
    }
}

public sealed class DebugLogAnalyticsModule : IScriptableModule
{
    public string Name => "Debug Log Analytics";

    public void Setup(ScriptableModule.ModuleSetup module)
    {
    }

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        var registration = await resolver.Get<IAnalyticsRegistration>();
        await resolver.Get<GamePropertiesModel>();
        registration.RegisterAdapter(new DebugLogAnalyticsAdapter());
    }
}
