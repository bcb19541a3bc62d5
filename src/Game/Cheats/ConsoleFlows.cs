namespace Grellix.Game;

/// <summary>What buttons of the console do to the rest of the game.</summary>
static class ConsoleFlows
{
    [ThreadStatic] static int asked;

    /// <summary>Starts what opens a page or a place. The console makes way for it, or says why it doesn't come.</summary>
    /// <param name="world">Any world.</param>
    /// <param name="flow">The flow.</param>
    /// <param name="checkSingle">It waits for no other flow, and starts beside none.</param>
    public static void Open<TFlow>(this World world, TFlow flow, bool checkSingle = true) where TFlow : struct, IFlow
    {
        var run = world.InitiateFlow(flow, checkSingle);
        if (run is { IsCompletedSuccessfully: true, Result: false }) Log.Warning("Something else is still going on. Close the page first.");
        else DebugConsole.Close();
        run.Forget();
    }

    /// <summary>Starts it once nothing else goes on, unless another is asked for until then. The words of a film are ended for it; a page is left to the player.</summary>
    public static async Task OpenInTurn<TFlow>(this World world, TFlow flow) where TFlow : struct, IFlow
    {
        DebugConsole.Close();
        var number = ++asked;
        while (number == asked && !await world.InitiateFlow(flow))
        {
            NavigatorRoutes.EndWordsOfFilm(world.GetNavigatorState());
            await Wait.NextFrame();
        }
    }

    /// <summary>Whether there is such a row. Everybody asks here before he sends a command, since most of them stop the game without it.</summary>
    public static bool Exists<TDef, TData, TModel>(this KeyedSingleInstanceModel<TDef, TData, TModel> models, string key, out TModel model)
        where TDef : class where TData : UdObject where TModel : Model<TDef, TData>
    {
        if (models.TryGet(key, out var found))
        {
            model = found;
            return true;
        }

        Log.Warning($"There is no '{key}' among {typeof(TModel).Name.Replace("Model", "s", StringComparison.Ordinal)}.");
        model = null!;
        return false;
    }
}
