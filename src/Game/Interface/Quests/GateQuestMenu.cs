/*
 * Lists the goals of the quest behind a gate, and leads from each to where it can be met. Build
 * finds the quest through the gate's key and makes one tile per goal; WayTo chooses what a tile
 * does when expanded. The ways close this menu before they start a flow or send a command, since
 * they lead to another place. OpenGateQuestFlow is the way in: its runner pushes the menu on the
 * root navigator.
 */
namespace Grellix.Game;

/// <summary>What a gate asks for, each with the way to it.</summary>
public sealed record GateQuestMenuWidget(string GateKey) : Widget
{
    public Action? OnClose { get; init; }
}

public sealed class GateQuestMenuState : BuildState<GateQuestMenuWidget>
{
    [Inject] readonly GateTimersModel gates = null!;
    [Inject] readonly QuestGoalsModel questGoals = null!;
    [Inject] readonly QuestsModel quests = null!;
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly World world = null!;

    /// <summary>
    /// The gate must have a quest, as its QuestKey is used without a check. Rows count from zero,
    /// so the first, third and fifth are even.
    /// </summary>
    protected override Widget Build(BuildContext context) => new PopupWidget("POPUP_GATE_QUEST_REQUIREMENTS")
    {
        OnClose = Close,
        Content = QuestTiles.List(
        [
            .. questGoals.Get(gates.Get(Widget.GateKey).QuestKey!).Goals.Select((goal, i) => new QuestElementWidget(goal.QuestKey, goal.Key, goal.Type)
            {
                Key = goal.Key,
                WithCargo = true,
                ElementType = QuestElementType.Gate,
                IsEven = i % 2 == 0,
                OnExpand = WayTo(goal),
            }),
        ]),
    };

    void Close() => Widget.OnClose?.Invoke();

    /// <summary>
    /// The case for level 0 must stand before the general one for levels, which would otherwise
    /// take it too. It passes the quest's key, where the others pass the goal's. Other types get
    /// null and so no way.
    /// </summary>
    Action? WayTo(QuestGoalModel.GoalModel goal) => goal.Type switch
    {
        GoalType.Quest => () => ShowQuest(goal.Key),
        GoalType.ConstructionLevel when constructions.Get(goal.Key).Lvl == 0 => () => ShowSite(goal.QuestKey), // it sells nothing yet
        GoalType.ConstructionLevel => () => OpenConstruction(goal.Key),
        GoalType.UpgradeCategories => () => OpenUpgrades(goal.Key),
        _ => null,
    };

    void ShowQuest(string key)
    {
        Close();
        // A quest that names a starting construction leads there. One that is unknown or names
        // none is left to the focus command.
        if (quests.TryGet(key, out var quest) && !string.IsNullOrEmpty(quest.ConstructionStart)) world.InitiateFlowOfTap(new FocusConstructionFlow(quest.ConstructionStart)).Forget();
        else world.Execute(new RequestQuestFocusCommand(key));
    }

    void ShowSite(string quest)
    {
        Close();
        QuestGuide.LeadTo(questGoals.Get(quest));
    }

    void OpenConstruction(string key)
    {
        Close();
        world.InitiateFlowOfTap(new OpenConstructionFlow(key)).Forget();
    }

    void OpenMedalShop(string key, string category)
    {
        Close();
        world.InitiateFlowOfTap(new OpenMedalShopFlow(key, category)).Forget();
    }

    void OpenUpgrades(string category)
    {
        // Searches before it closes: if no upgrade has this subcategory, the tap does nothing and
        // the menu stays open.
        if (!upgrades.TryFind(category, static (category, upgrade) => upgrade.SubCategory == category, out var found)) return;
        // The medal shop can be opened at a category, so it gets that too; other constructions
        // open by their key alone.
        if (found.Construction == "medal_shop") OpenMedalShop(found.Construction, category);
        else OpenConstruction(found.Construction!);
    }
}

/// <summary>Opens it.</summary>
public readonly record struct OpenGateQuestFlow(string GateTimerKey) : IFlow;

public sealed class OpenGateTimerQuestFlowRunner : IFlowRunner<OpenGateQuestFlow>
{
    public Task Execute(FlowContext context, OpenGateQuestFlow flow) => NavigatorRoutes.PushGateQuestMenu(context.RootNavigator, flow.GateTimerKey);
}
