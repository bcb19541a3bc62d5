/*
 * Makes a button in the Creature group for each booster. Register looks up whether a parameter of
 * the enum belongs to the booster's key, and the press sends one of two commands accordingly.
 */
namespace Grellix.Game;

/// <summary>Starts any booster from its beginning. Those that the creature can't have on are of quests.</summary>
sealed class BoosterButtons(LookupCollection<TimedLimitedBoosterDef> boosters, TimedLimitedBoostersModel models) : IDeveloperButtons
{
    public void Register(ICheatButtonsRegistry buttons, World world)
    {
        buttons = buttons.In(ConsoleGroups.Creature);
        var parameters = Enum.GetValues<LimitedTimedBoosterParameter>();
        foreach (var booster in boosters.Items)
        {
            // Without a match Array.Find gives the enum's default, which sends the press to the
            // second command with the booster's model.
            var own = Array.Find(parameters, parameter => TimedLimitedBoostersModel.GetBoosterKeyByParam(parameter) == booster.key);
            buttons.RegisterAction(DeveloperButtonsModule.Title(booster.key), () =>
            {
                if (own != default) world.Execute(new ActivateTimeLimitedBoosterCheatCommand(own));
                else world.Execute(new ActivateTimedLimitedBoosterCommand(models.Get(booster.key)));
            });
        }
    }
}
