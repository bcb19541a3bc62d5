/*
 * Hands the question to a delegate that Initialize stores, and runs it anew at each call. The
 * delegate is kept per thread, so a thread that hasn't called Initialize gets an error in the log
 * and false.
 */
namespace Grellix.Framework;

/// <summary>Whether the machine is online, as whoever can test it says.</summary>
public static class InternetUtils
{
    [ThreadStatic] static Func<bool>? connectionCheck;

    public static void Initialize(Func<bool> connectionCheckMethod)
    {
        connectionCheck = connectionCheckMethod;
        Log.Information("InternetUtils initialized");
    }

    public static bool HasConnection()
    {
        if (connectionCheck is null)
        {
            Log.Error("InternetUtils not initialized! Call Initialize() first.");
            return false;
        }

        var hasConnection = connectionCheck();
        Log.Information($"InternetUtils hasConnection: {hasConnection}");
        return hasConnection;
    }
}
