/*
 * Gives timed events, contextual offers, piggy banks and film binges a pair of console buttons
 * each, to start and to end them. The local function Add registers each pair, and the callers
 * supply the two actions. Most pairs just execute a command with the definition's key, while
 * events go through StartEvent and EndEvent, which look at the event's state first and tell in the
 * console why nothing was done.
 */
namespace Grellix.Game;

/// <summary>Begins and ends each event and offer at once, whatever the calendar and their conditions say.</summary>
sealed class OfferButtons(
    LookupCollection<TimedEventDef> eventDefs, TimedEventsModel events, LookupCollection<ContextualOfferDef> offerDefs, LookupCollection<PiggyBankDef> jars, LookupCollection<RVBingeDef> binges) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Offers);
        foreach (var def in eventDefs.Items)
        {
            var name = DeveloperButtonsModule.Title(def.key);
            // Events are labelled with a title made from the key; the other kinds below use the
            // bare key.
            Add(name, def.key, () => StartEvent(world, def.key), () => EndEvent(world, def.key));
        }

        foreach (var def in offerDefs.Items)
            Add(def.key, def.linker, () => StartOffer(world, def.key), () => world.Execute(new ExpireOfferCommand(def.key)));
        foreach (var def in jars.Items) Add(def.key, "piggy bank", () => world.Execute(new StartDatePiggyBankCommand(def.key)), () => world.Execute(new ExpirePiggyBankCommand(def.key)));
        foreach (var def in binges.Items) Add(def.key, "short films", () => world.Execute(new StartRVBingeCommand(def.key)), () => world.Execute(new ExpireRVBingeCommand(def.key)));
        buttons.Known("short film").RegisterCommand("Show an offer for a film", static () => new ShowRVOfferCommand());
        buttons.Known("short film").RegisterCommand("Show an offer of a booster", static () => new ShowRVBoosterOfferCommand());
        buttons.RegisterCommand("End all plans", static () => new ClearSubscriptionCommand());

        // The doubled braces leave a literal {0}: for the name "Jar" the family is "{0} Jar", and
        // its members are "Start Jar" and "End Jar".
        void Add(string name, string? otherName, Action start, Action end)
        {
            var row = buttons.Known(otherName).Family($"{{0}} {name}");
            row.RegisterAction($"Start {name}", start);
            row.RegisterAction($"End {name}", end);
        }
    }

    /// <summary>By itself its page would wait for the right moment.</summary>
    static void StartOffer(World world, string key)
    {
        // The offer is started before its page is opened, so the page finds it running.
        world.Execute(new StartOfferCheatCommand(key));
        world.Open(new OpenContextualOfferFlow(key));
    }

    /// <summary>Of stars and skies only one is there at a time.</summary>
    void StartEvent(World world, string key)
    {
        var wanted = events.Get(key);
        if (wanted.IsActive)
        {
            DebugConsole.Tell($"{DeveloperButtonsModule.Title(key)} is running already.");
            return;
        }

        // A Multiprogress event without an open segment has nothing to play, so it is refused
        // before others are ended for it.
        if (wanted is { Type: TimedEventType.Multiprogress, OpenSegment: null })
        {
            DebugConsole.Tell($"{DeveloperButtonsModule.Title(key)} has no stages for this player yet.");
            return;
        }

        // Running events of the same type are ended first; Normal ones may run side by side. The
        // wanted event can't be among them, as it was found inactive above.
        if (wanted.Type != TimedEventType.Normal)
            foreach (var other in events.Values.FindAll(other => other.IsActive && other.Type == wanted.Type)) EndEvent(world, other.Key);
        world.Execute(new StartEventCommand(key));
    }

    void EndEvent(World world, string key)
    {
        // The pattern takes in both a missing event and an inactive one, and both get the message.
        if (events.Get(key) is { IsActive: true } running) world.System<TimedEventsSystem>().Finish(running);
        else DebugConsole.Tell($"{DeveloperButtonsModule.Title(key)} isn't running.");
    }
}
