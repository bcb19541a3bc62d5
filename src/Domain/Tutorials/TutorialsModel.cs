namespace Grellix.Domain;

/// <summary>All tutorials. The game plays one of them.</summary>
public sealed class TutorialsModel(Lifetime lifetime, Func<TutorialDef, TutorialData, TutorialModel> factory, LookupCollection<TutorialDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<TutorialDef, TutorialData, TutorialModel>(lifetime, factory, defs, gameData.TutorialsData.Lookup)
{
    public const string MAIN_TUTORIAL_KEY = "new_tutorial";

    public TutorialModel? CurrentTutorialModel => TryGet(MAIN_TUTORIAL_KEY, out var tutorial) ? tutorial : null;

    public bool IsAnyTutorialActive => CurrentTutorialModel is { IsActive: true };

    /// <summary>What of the interface is shown: nothing in the planet minigame, everything without a tutorial.</summary>
    public int CurrentTutorialUIStage =>
        gameData.IsPlayingGalaxySkirmora ? int.MinValue
        : CurrentTutorialModel is { IsActive: true } tutorial ? tutorial.CurrentUIStage
        : int.MaxValue;
}

public sealed class TutorialsModule : KeyedModelModule<TutorialDef, TutorialData, TutorialModel, TutorialsModel>;
