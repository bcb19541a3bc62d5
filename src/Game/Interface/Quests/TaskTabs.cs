namespace Grellix.Game;

/// <summary>What there is to do, in one place: the pages behind the button of the quests.</summary>
public enum TaskTab
{
    Quests,
    Missions,
    Ranks,
}

/// <summary>Which of these pages there are, and where something waits to be taken.</summary>
public sealed class TaskPages(
    QuestsModel quests, QuestGoalsModel goals, GuidanceModel guidance, DailyMissionsModels programmes, DailyMissionTasksModels missions, AscendsModel ranks, LocationsModel locations, GamePropertiesModel properties, GameData gameData)
{
    static readonly TaskTab[] all = Enum.GetValues<TaskTab>();

    public bool HasAnyReward
    {
        get
        {
            foreach (var tab in all)
                if (HasReward(tab)) return true;
            return false;
        }
    }

    /// <summary>A page comes with the first thing that can be taken there, and then stays.</summary>
    public bool Has(TaskTab tab) => HasBegun(tab) && (IsKnown(tab) || HasReward(tab));

    /// <summary>What the player does counts there, whether he knows the page or not.</summary>
    public bool HasBegun(TaskTab tab) => tab switch
    {
        TaskTab.Missions => programmes.TryGet(out var programme) && programme.DidFeatureOpen,
        TaskTab.Ranks => ranks.AscendUnlocked || locations.Main.Level >= ranks.MinLevel,
        _ => true,
    };

    /// <summary>One that is there, and that he has yet to open. None: that with the quests.</summary>
    public TaskTab New => Array.Find(all, tab => !IsKnown(tab) && Has(tab));

    /// <summary>The first on which something waits. None: that with the quests.</summary>
    public TaskTab WithReward => Array.Find(all, HasReward);

    /// <summary>Of quests besides the one that the line at the top names.</summary>
    public bool HasReward(TaskTab tab) => HasBegun(tab) && tab switch
    {
        TaskTab.Missions => missions.HasUnclaimedTasks || missions.HasReadyChest(),
        TaskTab.Ranks => ranks.CanClaim && (IsKnown(tab) || properties.Get(NewButtons.MarkOf(HudButton.Ranks))), // a line says first that there are ranks
        _ => quests.GetAllAvailableQuests().Exists(quest => goals.Get(quest.QuestKey).CanClaimInList && !(guidance.Next is { Kind: StepKind.HandIn, Part: var taken } && taken == quest.QuestKey)),
    };

    /// <summary>He has been there. Games from before didn't note it, but whoever has come farther was.</summary>
    bool IsKnown(TaskTab tab) => tab switch
    {
        TaskTab.Missions => properties.Get(GameProperties.Booleans.MissionsSeen) || programmes.TryGet(out var programme) && programme.CurrentSavedDayIndex > 0,
        TaskTab.Ranks => properties.Get(GameProperties.Booleans.RanksSeen) || gameData.LastAscendTierClaimed.Value > 0,
        _ => true,
    };
}

static class TaskPagesOfWorld
{
    public static Task<bool> OpenTasks(this World world, TaskTab tab) => tab switch
    {
        TaskTab.Missions => world.InitiateFlowOfTap(new OpenDailyMissionsPopupFlow(Open: true, Automatic: false)),
        TaskTab.Ranks => world.InitiateFlowOfTap(new OpenAscendPopupFlow()),
        _ => world.InitiateFlowOfTap(new OpenQuestReworkWindowFlow(Open: true)),
    };
}

/// <summary>Leads from one of these pages to the others.</summary>
/// <param name="Tab">The one that is open.</param>
/// <param name="Close">Closes it.</param>
public sealed record TaskTabsWidget(TaskTab Tab, Action Close) : Widget;

public interface ITaskTabsState : IViewState
{
    bool IsQuests { get; }

    bool IsMissions { get; }

    bool IsRanks { get; }

    bool HasMissions { get; }

    bool HasRanks { get; }

    bool QuestsWait { get; }

    bool MissionsWait { get; }

    bool RanksWait { get; }

    void Show(TaskTab tab);
}

public sealed class TaskTabsState(TaskPages pages, World world) : ViewState<TaskTabsWidget>, ITaskTabsState
{
    public override string View => UiConstants.Views.Quests.TaskTabs;

    public bool IsQuests => Widget.Tab == TaskTab.Quests;

    public bool IsMissions => Widget.Tab == TaskTab.Missions;

    public bool IsRanks => Widget.Tab == TaskTab.Ranks;

    public bool HasMissions => IsMissions || pages.Has(TaskTab.Missions);

    public bool HasRanks => IsRanks || pages.Has(TaskTab.Ranks);

    public bool QuestsWait => pages.HasReward(TaskTab.Quests);

    public bool MissionsWait => pages.HasReward(TaskTab.Missions);

    public bool RanksWait => pages.HasReward(TaskTab.Ranks);

    public void Show(TaskTab tab)
    {
        if (tab == Widget.Tab) return;
        Widget.Close();
        world.OpenTasks(tab).Forget();
    }
}

public sealed class TaskTabsView : AutoView<ITaskTabsState>
{
    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("show_quests", () => State.Show(TaskTab.Quests)),
        this.Event("show_missions", () => State.Show(TaskTab.Missions)),
        this.Event("show_ranks", () => State.Show(TaskTab.Ranks)),
    ];
}
