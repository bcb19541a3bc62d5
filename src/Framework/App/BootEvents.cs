namespace Grellix.Framework;

/// <summary>What others add to the start.</summary>
public static class BootEvents
{
    /// <summary>The start waits for all of these. They may wait for the player.</summary>
    [field: ThreadStatic]
    public static event Func<Task>? OnForceUpdateCheck;

    public static async Task InvokeForceUpdateCheck()
    {
        var handlers = OnForceUpdateCheck?.GetInvocationList();
        if (handlers is null)
        {
            Log.Warning("[BootEvents] No force update handlers registered");
            return;
        }

        Log.Information($"[BootEvents] Invoking {handlers.Length} force update handlers");
        foreach (var handler in handlers)
        {
            try
            {
                await ((Func<Task>)handler)();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, "[BootEvents] Error in force update handler");
            }
        }
    }

    public static void Clear() => OnForceUpdateCheck = null;
}
