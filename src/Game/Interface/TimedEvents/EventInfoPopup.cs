namespace Grellix.Game;

/// <summary>Explains an event, with a page of its own for each.</summary>
public sealed record EventInfoPopupWidget(string EventKey) : Widget
{
    public Action? OnClose { get; set; }

    /// <summary>He wants to see what it is about.</summary>
    public Action? OnShow { get; set; }
}

public interface IEventInfoPopupState : IViewState
{
    string EventKey { get; }

    /// <summary>0 while it doesn't run: then there is nothing to be shown.</summary>
    int SecondsLeft { get; }

    /// <summary>A crab brings home what he catches for it.</summary>
    bool HasCarrier { get; }

    void Close();

    void Show();
}

public sealed class EventInfoPopupState(TimedEventsModel events, HeroesModel heroes) : ViewState<EventInfoPopupWidget>, IEventInfoPopupState
{
    public override string? View => EventModel.InfoPopupTemplate;

    public TimedEventModel EventModel => events.Get(EventKey);

    public string EventKey => Widget.EventKey;

    public int SecondsLeft => EventModel.IsActive ? EventModel.SecondsBeforeEnd : 0;

    public bool HasCarrier => heroes.Carrier is not null;

    public void Close() => Widget.OnClose?.Invoke();

    public void Show() => Widget.OnShow?.Invoke();
}

public sealed class EventInfoPopupView : AutoView<IEventInfoPopupState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("seconds_before_end", () => State.SecondsLeft)];

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close()), this.Event("show", () => State.Show())];
}
