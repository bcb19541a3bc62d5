namespace Grellix.Game;

/// <summary>Widgets that play something once. Each says itself when it has finished.</summary>
public sealed class PlayedUiData<TData>(UiDynamicContext context, Func<Lifetime, TData> make) : IDisposable
    where TData : class, IPlayedUiDynamicData
{
    readonly UiDataPublisher<TData> publisher = new(context, make);
    readonly List<TData> playing = [];

    /// <summary>A record to be filled and handed to <see cref="Play"/>.</summary>
    public TData Take() => publisher.Take();

    public void Play(TData data)
    {
        data.IsPlayed = false;
        publisher.Show(data);
        playing.Add(data);
    }

    /// <summary>Once a frame: withdraws those that have finished.</summary>
    public void RemovePlayed()
    {
        for (var i = playing.Count - 1; i >= 0; i--)
        {
            if (!playing[i].IsPlayed) continue;
            publisher.Withdraw(playing[i]);
            playing.RemoveAt(i);
        }
    }

    /// <summary>They go before they have finished.</summary>
    public void End()
    {
        foreach (var one in playing) one.IsPlayed = true;
        RemovePlayed();
    }

    public void Dispose()
    {
        playing.Clear();
        publisher.Dispose();
    }
}
