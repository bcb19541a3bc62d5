namespace Grellix.Game;

/// <summary>The goals of one quest within the menu of a building.</summary>
public sealed record QuestUpgradeWidget(string QuestKey) : Widget;

public interface IQuestUpgradeState : IViewState
{
    string QuestKey { get; }

    /// <summary>What comes next for the big aim, as the line at the top says it.</summary>
    string Step { get; }

    /// <summary>Where, or how far that is.</summary>
    string Detail { get; }

    /// <summary>The name of the big aim.</summary>
    string Aim { get; }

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

    public string Step => Next is { } step ? Wording.TitleInLine(step) : "";

    public string Detail => Next is { } step ? Wording.DetailInLine(step) : "";

    public string Aim => guidance.Aim is { } aim ? LocalizationService.Localize(aim.TitleKey) : "";

    NextStep? Next => guidance.Aim is { } aim && guidance.StepOf(aim.QuestKey) is { Kind: not StepKind.None } step ? step : null;

    StepWording Wording => new(questGoals, currencies);

    public WidgetState QuestsState => questsState.State;
}

public sealed class QuestUpgradeView : AutoView<IQuestUpgradeState>
{
    public ViewPanel questsPanel = new();

    protected override AutoViewEventBinding[] Events => [this.Event("show_aim", QuestGuide.LeadToAim)];
}
