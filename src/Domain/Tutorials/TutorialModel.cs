using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Grellix.Domain;

/// <summary>How far the player has come in one tutorial, what ends its stage, and where the arrow leads meanwhile.</summary>
public sealed class TutorialModel(
    Lifetime lifetime,
    TutorialDef def,
    TutorialData data,
    World world,
    AppSharedFormulaContext formulas,
    LocationsModel locations,
    HeroesModel heroes,
    ConstructionsModel constructions,
    UnitZonesModel zones,
    QuestsModel quests,
    QuestGoalsModel goals)
    : Model<TutorialDef, TutorialData>(lifetime, def, data)
{
    /// <summary>The whole interface.</summary>
    public const int EVERYTHING = int.MaxValue;

    const string NONE = "null";

    /// <summary>Whoever is led to some is turned round only by others that are clearly nearer.</summary>
    const float ShareOfShown = 0.8f;

    public string Key => Def.key;
    public int TotalStages => Def.totalStages;

    /// <summary>The last one only marks the end.</summary>
    public int CurrentStage => Math.Max(0, Math.Min(Data.CurrentStage.Value, TotalStages - 1));

    public bool IsActive => Data.IsActive.Value && CurrentStage < TotalStages;

    /// <summary>Parts of the interface appear one after the other as it rises.</summary>
    public int CurrentUIStage => Data.UIStage.Value;

    public bool ReachedUpgrades => Data.ReachedUpgrades.Value;

    public bool WorldPointersUnlocked => CurrentStage >= Def.unlockWorldPointersAtStage;

    public bool ShowNavStart => Of(Def.showNavsStart);
    public bool ShowNavEnd => Of(Def.showNavsEnd);

    /// <summary>Something in the interface ends the stage, not its condition.</summary>
    public bool Manual => Of(Def.manual);

    public bool IncrementsUI => Of(Def.incrementUIs);
    public int CargoCondition => Of(Def.cargoRequirements);
    public int ExpCondition => Of(Def.experienceRequirements);
    public string? QuestKey => Of(Def.questConditions);
    public QuestConditionType QuestConditionType => Of(Def.questConditionTypes);
    public string NavAidTemplate => Def.navAidTemplate;

    /// <summary>For all stages. Without one no stage ever ends.</summary>
    public bool ConditionExpression => Def.conditionExpression?.Calc(formulas) ?? false;

    public int MaxLevelIndex => Def.maxLevel - 1;
    public bool ReachedMaxLevel => locations.Current.LevelIndex >= MaxLevelIndex;

    public bool CurrentCondition => ConditionExpression && MainConditions;

    /// <summary>A stage waits for its quest. One without, or whose quest doesn't exist, waits for load and experience.</summary>
    public bool MainConditions => quests.TryGet(QuestKey, out var quest)
        ? QuestConditionType switch
        {
            QuestConditionType.Start => quest.IsStarted,
            QuestConditionType.ReadyToEnd => quest.IsFinished || IsQuestGoalAccomplished,
            QuestConditionType.End => quest.IsFinished,
            _ => true,
        }
        : Conditionals;

    /// <summary>Whether the load and the experience are as the stage wants them. A load of 0 means an empty one.</summary>
    public bool Conditionals
    {
        get
        {
            if (CargoCondition == 0 && ExpCondition == 0) return true;
            var cargo = heroes.LocationPlayer.CurrentCargo;
            return (CargoCondition == 0 ? cargo <= 0 : cargo >= CargoCondition) && ExpCondition <= locations.Current.LevelExp;
        }
    }

    bool IsQuestGoalAccomplished => !goals.TryGet(QuestKey, out var goal) || goal.GoalsCount != 1 || goal.HasEnoughWithCargo;

    /// <summary>What the camera shows at this stage.</summary>
    public bool HasCameraFocus([NotNullWhen(true)] out string? entityName)
    {
        entityName = Of(Def.cameraFocusEntities);
        return entityName is not (null or "" or NONE);
    }

    /// <summary>Where the arrow leads, and how near one has arrived. An empty key: it leads nowhere. Of several rings with the same units that is the nearest.</summary>
    /// <param name="from">The player's place.</param>
    /// <param name="shown">The key of the one to which it leads already. It stays until another one is clearly nearer.</param>
    public (string Key, Vector3 Position, float Radius) GetNavTarget(Vector3 from, string shown)
    {
        if (constructions.TryGet(Of(Def.construction), out var construction)) return (construction.Key, construction.Pos, construction.Radius);
        if (!zones.TryGet(Of(Def.unitZone), out var zone)) return ("", default, 0);
        var (nearest, least) = (zone, float.PositiveInfinity);
        foreach (var ring in zones.AllValues)
            if (ring.UnitKey == zone.UnitKey && ring.IsActive && Vector3.Distance(ring.Pos, from) * (ring.Key == shown ? ShareOfShown : 1) is var distance && distance < least) (nearest, least) = (ring, distance);
        return (nearest.Key, nearest.Pos, nearest.Def.spawnRadius);
    }

    /// <summary>A new player gets the tutorial; who has passed its last level at an earlier start is through with it.</summary>
    public override void Initialize()
    {
        base.Initialize();
        if (CurrentStage == 0 && locations.Current.Level == 1) world.Execute(new SetTutorialActiveCommand(this, true));
        if ((ReachedMaxLevel || !IsActive) && CurrentUIStage < EVERYTHING) world.Execute(new EndTutorialCommand(this));
    }

    T? Of<T>(List<T> stages) => CurrentStage < stages.Count ? stages[CurrentStage] : default;
}
