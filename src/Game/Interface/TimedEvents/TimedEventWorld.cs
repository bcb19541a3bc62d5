/*
 * Puts a sign on a timed event's building. Through the widget's construction key the state finds
 * the template to draw, the event of that building and whether to show the notifier. The view
 * answers the template's "open" event with Open, which starts the event's menu flow. Without a
 * matching event the key is empty, the notifier is off and Open does nothing.
 */
namespace Grellix.Game;

/// <summary>The sign of an event's building.</summary>
public sealed record TimedEventWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IEventWorldState : IViewState
{
    string EventKey { get; }

    /// <summary>Something can be bought there.</summary>
    bool HasNotifier { get; }

    void Open();
}

public sealed class TimedEventWorldState(TimedEventsModel events, ConstructionsModel constructions, UpgradesModel upgrades, World world) : ViewState<TimedEventWorldWidget>, IEventWorldState
{
    public override string? View => constructions.Get(Key).WorldUiTemplate;

    /// <summary>
    /// Searched anew at each read. The key is passed as an argument because a static lambda can't
    /// capture it.
    /// </summary>
    public TimedEventModel? EventModel => events.TryFind(Key, static (key, one) => one.Construction == key, out var timedEvent) ? timedEvent : null;

    public string EventKey => EventModel?.Key ?? "";

    public bool HasNotifier => EventModel is { IsActive: true }
        && upgrades.GetUpgradesByConstruction(Key).Exists(static upgrade => upgrade is { CanShow: true, UpgradeAvailability.Type: UpgradeAvailabilityType.Available });

    string Key => Widget.Data.ConstructionKey;

    public void Open()
    {
        if (EventModel is { } timedEvent) world.InitiateFlowOfTap(new OpenEventMenuFlow(timedEvent.Key)).Forget();
    }
}

public sealed class EventWorldView : AutoView<IEventWorldState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];
}
