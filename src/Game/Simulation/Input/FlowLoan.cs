namespace Grellix.Game;

/// <summary>Something that flows take and must give back: the view, the input. Remembers who took it, in case that one forgets.</summary>
struct FlowLoan
{
    string? takers;

    public void Take()
    {
        if (takers is null && App.ExecutingFlow is not null) takers = string.Join(", ", App.Current.FlowRunners.Select(static runner => runner.GetType().Name));
    }

    public void GiveBack() => takers = null;

    /// <summary>Whether no flow is left that could give it back. Asked every frame.</summary>
    public bool IsForgotten(string what)
    {
        if (takers is null || App.ExecutingFlow is not null) return false;
        Log.Error($"{what} was not given back. These flows ran when it was taken: {takers}");
        takers = null;
        return true;
    }
}
