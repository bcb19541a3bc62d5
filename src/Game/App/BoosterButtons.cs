/*
 * Adds a console command for each booster definition; the booster's model is looked up when the
 * button is pressed, not when it is registered.
 */
namespace Grellix.Game;

/// <summary>Each booster at once, wherever the creature is.</summary>
sealed class BoosterButtons(LookupCollection<TimedLimitedBoosterDef> boosters, TimedLimitedBoostersModel models) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        foreach (var booster in boosters.Items) buttons.RegisterCommand(DeveloperButtonsModule.Title(booster.key), () => new ActivateTimedLimitedBoosterCommand(models.Get(booster.key)));
    }
}
