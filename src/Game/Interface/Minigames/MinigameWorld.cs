namespace Grellix.Game;

/// <summary>The sign of the launch pad.</summary>
public sealed record MinigameWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

/// <summary>The same for developers: it lists all planets.</summary>
public sealed record MinigameDebugWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface IMinigameWorldState : IViewState
{
    string ConstructionKey { get; }

    bool HasNotifier { get; }

    bool IsOpen { get; }

    /// <summary>The one that opens next, if somebody knows.</summary>
    string NextSky { get; }

    /// <summary>Until then. 0 if nobody knows.</summary>
    int SecondsBeforeStart { get; }

    /// <summary>All its planets are won.</summary>
    bool IsConquered { get; }

    /// <summary>Without them nobody flies to the next planet.</summary>
    int MissingTickets { get; }

    /// <summary>The creature brings some.</summary>
    bool IsCarryingTickets { get; }

    /// <summary>0: one has landed.</summary>
    int SecondsToComet { get; }

    /// <summary>Who grumbles in the jar beside the pad: the quest for which he was caught. Empty: nobody sits there yet.</summary>
    string InJar { get; }

    /// <summary>What he says.</summary>
    string JarLine { get; }

    /// <summary>How far the capsule flies. Nothing once somebody speaks from the jar.</summary>
    string About { get; }

    void OpenMinigameSelectionScreen();
}

public sealed class MinigameWorldState : ViewState<MinigameWorldWidget>, IMinigameWorldState
{
    public const string GiantsHunt = "Quest_Stars_Main", GreatFair = "Quest_Fair_Main";

    readonly World world;
    readonly TimedEventsModel events;
    readonly MinigameEventsModel skies;
    readonly TicketWait tickets;
    readonly ComingSkies coming;

    public MinigameWorldState(World world, TimedEventsModel events, MinigameEventsModel skies, CurrenciesModel currencies, HeroesModel heroes, Sources sources, EventsCalendar calendar, QuestsModel quests)
    {
        List<QuestModel> caught = [.. quests.AllValues.Where(quest => quest is { QuestGoalKey: GiantsHunt, IsFinished: true } && !HasSlippedOut(quests, quest))];
        InJar = caught.Count > 0 ? caught[Chance.Whole(0, caught.Count)].QuestKey : "";
        (this.world, this.events, this.skies) = (world, events, skies);
        tickets = new TicketWait(Lifetime, () => Planets, currencies, heroes, sources);
        coming = new ComingSkies(Lifetime, () => Sky, events, calendar);
    }

    public override string View => UiConstants.Views.World.MinigameWorldView;

    public string ConstructionKey => Widget.Data.ConstructionKey;
    public bool HasNotifier => false;
    public bool IsOpen => Sky is not null;
    public string NextSky => IsOpen ? coming[0].Key : Next?.Key ?? "";
    public int SecondsBeforeStart => IsOpen ? coming[0].Seconds : Next?.SecondsBeforeStart ?? 0;

    public bool IsConquered => Planets?.GalaxyConquered == true;
    public int MissingTickets => tickets.Missing;
    public bool IsCarryingTickets => tickets.IsCarrying;
    public int SecondsToComet => tickets.Seconds;
    public string InJar { get; }
    public string JarLine => InJar.Length > 0 ? $"JAR_SAYS_{InJar}" : "";
    public string About => InJar.Length > 0 ? "" : "STARS_CAPSULE";

    TimedEventModel? Next => events.ByRank.Where(one => one.Construction == ConstructionKey && one is { IsEnabled: true, StartsInFuture: true }).MinBy(static one => one.SecondsBeforeStart);
    MinigameEventModel? Planets => Sky is { } sky ? skies.GetByEventKey(sky.Key) : null;
    TimedEventModel? Sky => events.TryFind(ConstructionKey, static (key, one) => one.IsActive && one.Construction == key, out var open) ? open : null;

    /// <summary>For the great fair each giant is caught again, with a quest of the same number.</summary>
    static bool HasSlippedOut(QuestsModel quests, QuestModel quest) =>
        quests.TryGet(GreatFair, out var fair) && fair.IsEnabled && quests.TryGet(quest.QuestKey.Replace("Sky", "Fair", StringComparison.Ordinal), out var again) && !again.IsFinished;

    public void OpenMinigameSelectionScreen()
    {
        if (Sky is { } sky) world.InitiateFlowOfTap(new OpenMinigamePlanetSelectionPopupFlow(sky)).Forget();
    }
}

public sealed class MinigameDebugWorldState(World world) : ViewState<MinigameDebugWorldWidget>, IMinigameWorldState
{
    public override string View => UiConstants.Views.World.MinigameWorldView;

    public string ConstructionKey => Widget.Data.ConstructionKey;
    public bool HasNotifier => false;
    public bool IsOpen => true;
    public string NextSky => "";
    public int SecondsBeforeStart => 0;
    public bool IsConquered => false;
    public int MissingTickets => 0;
    public bool IsCarryingTickets => false;
    public int SecondsToComet => 0;
    public string InJar => "";
    public string JarLine => "";
    public string About => "";

    public void OpenMinigameSelectionScreen() => world.InitiateFlowOfTap(new OpenMinigameGalaxySkirmoraSelectionScreenFlow()).Forget();
}

public sealed class MinigameWorldView : AutoView<IMinigameWorldState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open_sel_screen", () => State.OpenMinigameSelectionScreen())];
}
