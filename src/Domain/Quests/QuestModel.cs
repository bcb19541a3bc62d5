using System.Numerics;

namespace Grellix.Domain;

/// <summary>One quest: whether it can be taken, how far it is, what it pays. Its goals are in <see cref="QuestGoalModel"/>.</summary>
public sealed class QuestModel : Model<QuestDef, QuestData>
{
    /// <summary>So near to what he lifts the creature comes, whatever stands around it.</summary>
    public const float LiftingReach = 18;

    readonly AppSharedFormulaContext formulas;
    readonly Computed<bool> isEnabled, isActive, isReachable;

    public QuestModel(Lifetime lifetime, QuestDef def, QuestData data, AppSharedFormulaContext formulas, ReachableConstructions reachable, GameData gameData)
        : base(lifetime, def, data)
    {
        this.formulas = formulas;
        isEnabled = new Computed<bool>(lifetime, () => Def.enabledCondition?.Calc(formulas) ?? true);
        isActive = new Computed<bool>(lifetime, () => Def.activePredicate?.Calc(formulas) ?? true);
        isReachable = new Computed<bool>(lifetime, () => Location == gameData.CurrentLocation.Value && reachable.Contains(ConstructionStart));
    }

    public string QuestKey => Def.key;
    public string Location => Def.location;

    /// <summary>Where it is taken.</summary>
    public string? ConstructionStart => Def.constructionStart;

    /// <summary>Where it is handed in.</summary>
    public string? ConstructionFinish => Def.constructionFinish;

    /// <summary>What the creature lifts to end it. None: it is handed in with a tap.</summary>
    public Vector3? LiesAt => Def.liesAtX == 0 && Def.liesAtZ == 0 ? null : new Vector3(Def.liesAtX, 0, Def.liesAtZ);

    /// <summary>It is there at all.</summary>
    public bool IsEnabled => isEnabled.Value;

    /// <summary>It can be taken, and worked on.</summary>
    public bool IsActive => isActive.Value;

    public bool CanStart => IsActive;

    /// <summary>It makes so much easier that it comes before all others.</summary>
    public bool IsFirst => Def.firstCondition?.Calc(formulas) == true;

    public bool IsMainQuest => Def.isMainQuest;
    public bool IsStarted => Data.QuestStarted.Value;
    public bool IsFinished => Data.QuestFinished.Value;
    public bool IsInProgress => IsStarted && !IsFinished;
    public bool IsAnimationFinished => Data.QuestAnimationFinished.Value;

    /// <summary>It has stood in the quest list.</summary>
    public bool SeenInUI => Data.SeenInUI.Value;

    public bool QuestConstructionFocusRequested => Data.QuestConstructionFocusRequested.Value;

    // A focus is done when it was shown, or when there is nothing to show.
    public bool QuestUnitFocusedOnStart => Data.QuestUnitFocusedOnStart.Value || string.IsNullOrEmpty(FocusUnitOnStart);
    public bool QuestUnitFocusedOnFinish => Data.QuestUnitFocusedOnFinish.Value || string.IsNullOrEmpty(FocusUnitOnFinish);
    public bool QuestConstructionFocusedOnStart => Data.QuestConstructionFocusedOnStart.Value || string.IsNullOrEmpty(FocusConstructionOnStart);
    public bool QuestConstructionFocusedOnFinish => Data.QuestConstructionFocusedOnFinish.Value || string.IsNullOrEmpty(FocusConstructionOnFinish);

    public string? FocusUnitOnStart => Def.focusUnitOnStart;
    public string? FocusUnitOnFinish => Def.focusUnitOnFinish;
    public string? FocusConstructionOnStart => Def.focusConstructionOnStart;
    public string? FocusConstructionOnFinish => Def.focusConstructionOnFinish;

    public bool HasMultipleFocusUnitsOnStart => FocusUnitOnStart?.Contains(',') == true;
    public string[] FocusUnitsOnStart => FocusUnitOnStart?.Split(',') ?? [""];

    /// <summary>The smaller, the further up.</summary>
    public int UiPriority => IsInProgress ? 0 : Def.uiPriority;

    public bool ExcludeInNewUiWin => Def.excludeInNewUiWin;
    public bool UseShortDescription => Def.useShortDescription;

    public string TitleKey => $"{QuestKey}{(UseShortDescription ? "_Short_Title" : "_Title")}";

    /// <summary>The text that says what to do.</summary>
    public string DescriptionKey => $"{QuestKey}{(UseShortDescription ? "_Short_Title" : "_Description")}";

    public bool VisibleInPanel => Def.visibleInPanel;
    public bool ShowAlways => Def.showAlways;
    public bool HideGoals => Def.showAlways;
    public bool IsMainQuestAtQuester => Def.isMainQuestAtQuester;
    public bool ShowMessageOnUnitAnimation => Def.showMessageOnUnitAnimation;
    public bool HasInactiveState => Def.hasInactiveState;
    public bool HideReward => Def.hideReward;
    public bool AllowRv => Def.allowRv;

    /// <summary>What each currency reward becomes after a rewarded video.</summary>
    public int RvReward => Def.rvReward;

    /// <summary>The quest of which this one is a part.</summary>
    public string? QuestGoalKey => Def.questGoalKey;

    public bool IsPart => !string.IsNullOrEmpty(QuestGoalKey);

    public List<string> QuestGoalKeys => Def.questGoal;
    public Dictionary<string, int> ConstructionGoals => Def.constructionGoal;
    public string SpecialConstructionIconKey => Def.specialConstructionIconKey;
    public string SpawnQuestUnitOnFinish => Def.spawnQuestUnitOnFinish;
    public string? QuestLockedUiTemplate => Def.questLockedUi;
    public float TimelineDelay => Def.timelineDelay;
    public float QuestUnitSpeed => Def.questUnitSpeed;
    public float NotifiersScaleFactor => Def.notifiersScaleFactor;
    public Vector3 QuestUnitTargetPosition => new(Def.questUnitTargetPosX, 0, Def.questUnitTargetPosZ);

    /// <summary>What it pays now, multiplied as the quest says. What he has read stays so. A new list each time.</summary>
    public List<DropDef> DropRewards
    {
        get
        {
            var multiplier = Def.dropRewardsMultiplierExpression?.Calc(formulas).RoundToIntUnsafe() ?? 1;
            return Def.dropRewards.ConvertAll(drop => drop is CurrencyDropDef currency ? Keep(Multiply(currency, multiplier)) : drop);
        }
    }

    /// <summary>The player could walk to where it is taken.</summary>
    public bool IsReachableByPlayer() => isReachable.Value;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable(QuestKey + CoreConstants.Quests.Postfixes.FINISHED, () => IsFinished ? 1 : 0);
        formulas.RegisterVariable(QuestKey + CoreConstants.Quests.Postfixes.STARTED, () => IsStarted ? 1 : 0);
    }

    CurrencyDropDef Keep(CurrencyDropDef drop) => drop.gpsCoefficient is not null && Data.Promised.TryGetValue(drop.currency, out var income)
        ? new() { type = drop.type, currency = drop.currency, amount = drop.GetAmount(formulas, income) } : drop;

    static CurrencyDropDef Multiply(CurrencyDropDef drop, int multiplier) => new()
    {
        type = drop.type,
        currency = drop.currency,
        amount = drop.amount * multiplier,
        formulaAmount = drop.formulaAmount,
        min = drop.min,
        max = drop.max,
        gpsCoefficient = drop.gpsCoefficient,
        minAmount = drop.minAmount,
    };
}
