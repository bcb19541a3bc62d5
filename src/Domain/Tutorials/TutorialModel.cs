namespace Grellix.Domain;

/// <summary>How far the player has come in one tutorial.</summary>
public sealed class TutorialModel(Lifetime lifetime, TutorialDef def, TutorialData data) : Model<TutorialDef, TutorialData>(lifetime, def, data)
{
    public string Key => Def.key;
    public int TotalStages => Def.totalStages;
    public int CurrentStage => Math.Max(0, Math.Min(Data.CurrentStage.Value, TotalStages - 1));
    public bool IsActive => Data.IsActive.Value && CurrentStage < TotalStages;

    public bool WorldPointersUnlocked => CurrentStage >= Def.unlockWorldPointersAtStage;

    /// <summary>Parts of the interface appear one after the other as it rises.</summary>
    public int CurrentUIStage => Data.UIStage.Value;
}
