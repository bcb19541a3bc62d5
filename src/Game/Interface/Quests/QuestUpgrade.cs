namespace Grellix.Game;

/// <summary>The goals of one quest within the menu of a building.</summary>
public sealed record QuestUpgradeWidget(string QuestKey) : Widget;

public interface IQuestUpgradeState : IViewState
{
    string QuestKey { get; }

    /// <summary>What comes next for the big aim, as the line at the top says it.</summary>
    string Step { get; }

    WidgetState QuestsState { get; }
}

public sealed class QuestUpgradeState : ViewState<QuestUpgradeWidget>, IQuestUpgradeState
{
    readonly ChildHolder questsState;

    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    public QuestUpgradeState(QuestGoalsModel questGoals) => questsState = Child(() => QuestTiles.OfGoals(questGoals.Get(QuestKey), QuestElementType.Upgrades, 8));

    public override string View => UiConstants.Views.Quests.QuestUpgradeView;

    public string QuestKey => Widget.QuestKey;

    public string Step => guidance.Aim is { } aim && guidance.StepOf(aim.QuestKey) is { Kind: not StepKind.None } step ? new StepWording(questGoals, currencies).TitleInLine(step) : "";

    public WidgetState QuestsState => questsState.State;
}

public sealed class QuestUpgradeView : AutoView<IQuestUpgradeState>
{
    public ViewPanel questsPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("show_aim", QuestGuide.LeadToAim)];
}
