namespace Grellix.Game;

/// <summary>The tutorial has reached its next stage.</summary>
public readonly record struct TutorialProgressUpdateEvent(int tutorialState);

/// <summary>Ends each stage of the tutorial when the player has done what it asks for, and leads him there by arrows.</summary>
public sealed class TutorialsSystem(World world, TutorialsModel tutorials, PlayerNavAidSystem arrows, TemplateCache templates, GameData gameData, HeroesModel heroes) : GameSystem
{
    const int ArrowResolution = 30;
    const float FarthestGround = 60;

    int begunStage = -1; // another one can end it, as the interface does
    string arrow = "";

    public override void Update(float dt)
    {
        if (gameData.IsIntroCinematicActive.Value || tutorials.CurrentTutorialModel is not { } tutorial) return;
        if (!tutorial.IsActive)
        {
            if (begunStage >= 0) End();
            return;
        }

        while (tutorial.IsActive)
        {
            if (begunStage != tutorial.CurrentStage)
            {
                begunStage = tutorial.CurrentStage;
                ApplyNavAid(tutorial, tutorial.ShowNavStart);
            }

            if (tutorial.ReachedMaxLevel)
            {
                world.Execute(new EndTutorialCommand(tutorial));
                End();
                return;
            }

            if (!tutorial.CurrentCondition || tutorial.Manual)
            {
                if (arrow.Length > 0) ApplyNavAid(tutorial, isShown: true); // another ring may be nearer by now
                return;
            }

            FinishStage(tutorial);
        }

        End();
    }

    public override void Dispose()
    {
        begunStage = -1;
        arrow = "";
    }

    void FinishStage(TutorialModel tutorial)
    {
        if (tutorial.IncrementsUI) world.Execute(new IncreaseTutorialUIStageCommand(tutorial, Increment: true));
        ApplyNavAid(tutorial, tutorial.ShowNavEnd);
        world.Execute(new IncreaseTutorialStageCommand(tutorial, Reset: false));
        world.PublishNextFrame(new TutorialProgressUpdateEvent(tutorial.CurrentStage));
        if (tutorial.CurrentStage == tutorial.TotalStages - 1) world.Execute(new EndTutorialCommand(tutorial));
    }

    void End()
    {
        begunStage = -1;
        HideArrow();
    }

    /// <summary>The arrows end on the open ground before a building: no way leads to its middle.</summary>
    void ApplyNavAid(TutorialModel tutorial, bool isShown)
    {
        var (key, place, radius) = tutorial.GetNavTarget(heroes.LocationPlayerOrNone?.Position ?? default, arrow);
        if (key != arrow || !isShown) HideArrow();
        if (!isShown || key.Length == 0 || arrow.Length > 0) return;
        if (world.Ground.Nearest(place, FarthestGround, out var open)) place = open;
        arrow = key;
        arrows.Show(key, place, ArrowResolution, loop: false, tutorial.NavAidTemplate.Length > 0 ? templates.Get(tutorial.NavAidTemplate) : null, radius / 2);
    }

    void HideArrow()
    {
        if (arrow.Length > 0) arrows.Hide(arrow);
        arrow = "";
    }
}
