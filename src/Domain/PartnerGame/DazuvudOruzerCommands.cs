/*
 * Changes the saved state of the partner promotion: its experience, the reported percentage, the
 * first look and the player's id. The model's own path through it runs in a ring: experience is
 * added up to the next fifth, the partner is told, and his answer saves the new count, which opens
 * the next fifth. When an answer calls for a new cycle, the start has to run before the count is
 * saved, because it sets that count back to 0. Without a current promotion these changes do
 * nothing.
 */
namespace Grellix.Domain;

/// <summary>Adds experience to the cycle. At each fifth it waits until that is reported.</summary>
public readonly record struct DazuvudOruzerAddXpCommand(BigDouble Xp) : ICommand;

/// <summary>The partner has counted so far.</summary>
public readonly record struct SaveLastDazuvudOruzerProgressionCommand(float LastPercentage) : ICommand;

/// <summary>The player has had the first look.</summary>
public readonly record struct SaveOpenedDazuvudOruzerPopupCommand : ICommand;

/// <summary>Begins a cycle that takes so much experience.</summary>
public readonly record struct SetDazuvudOruzerStartedCommand(BigDouble TotalXp) : ICommand;

/// <summary>The partner has sent the player. It counts only at the very beginning.</summary>
public readonly record struct SetPartnerUserCommand : ICommand;

public readonly record struct InitialConfigureDazuvudOruzerCommand : ICommand;

public sealed class SaveDazuvudOruzerPercentageCommandHandler(DazuvudOruzersModel partners) : ICommandHandler<DazuvudOruzerAddXpCommand>
{
    public void Execute(CommandContext context, DazuvudOruzerAddXpCommand command)
    {
        if (partners.Current?.Data is not { } data) return;
        // The cap lies one step above the last reported percentage, and what goes beyond it is
        // lost. With a total of 1000 and 20 reported, 390 plus 50 stops at about 400, not 440.
        // From 80 on the cap is the full total.
        data.CurrentProgression.Value = BigDouble.Min(data.CurrentProgression.Value + command.Xp, data.ProgressionAt(data.LastSavedEventCount.Value + DazuvudOruzerModel.PARTNER_GAME_INCREASE_STEP));
    }
}

public sealed class SaveLastDazuvudOruzerProgressionCommandHandler(DazuvudOruzersModel partners) : ICommandHandler<SaveLastDazuvudOruzerProgressionCommand>
{
    public void Execute(CommandContext context, SaveLastDazuvudOruzerProgressionCommand command)
    {
        if (partners.Current?.Data is not { } data) return;
        data.LastSavedEventCount.Value = (int)command.LastPercentage;
        // Only ever raises the experience: with a total of 1000 and 40 reported, 350 becomes about
        // 400, while 450 would stay.
        data.CurrentProgression.Value = BigDouble.Max(data.CurrentProgression.Value, data.ProgressionAt(data.LastSavedEventCount.Value)); // the game may have ended before it was saved
    }
}

public sealed class SaveOpenedDazuvudOruzerPopupCommandHandler(DazuvudOruzersModel partners) : ICommandHandler<SaveOpenedDazuvudOruzerPopupCommand>
{
    public void Execute(CommandContext context, SaveOpenedDazuvudOruzerPopupCommand command) => partners.Current?.Data.HasSeenFirstPopup.Value = true;
}

public sealed class SetDazuvudOruzerStartedCommandHandler(DazuvudOruzersModel partners) : ICommandHandler<SetDazuvudOruzerStartedCommand>
{
    public void Execute(CommandContext context, SetDazuvudOruzerStartedCommand command)
    {
        if (partners.Current?.Data is not { } data) return;
        data.CurrentProgression.Value = BigDouble.Zero;
        // The cap for added experience is reckoned from this count. Left at 80, the new cycle
        // could fill to its end without waiting for a single report.
        data.LastSavedEventCount.Value = 0;
        data.TotalProgression.Value = command.TotalXp;
    }
}

public sealed class SetPartnerUserCommandHandler(GameData gameData, LocationsModel locations, DazuvudOruzersModel partners, DazuvudOruzerApi api) : ICommandHandler<SetPartnerUserCommand>
{
    public void Execute(CommandContext context, SetPartnerUserCommand command)
    {
        if (locations.Main.Level != 1 || partners.Current?.Data is not { } data) return;
        // Set even when an id exists already; only the steps below are for a player without one.
        gameData.DazuvudOruzerUser.Value = true;
        // A repeated command keeps the id, since it is the one the model logs in with.
        if (data.UserId.Value.Length > 0) return;
        api.ClearClientTokenCache();
        data.UserId.Value = Guid.NewGuid().ToString();
    }
}

public sealed class InitialConfigureDazuvudOruzerCommandHandler(GameData gameData, LookupCollection<DazuvudOruzerDef> defs)
    : CreateRecordsHandler<InitialConfigureDazuvudOruzerCommand, DazuvudOruzerDef, DazuvudOruzerData>(defs, gameData.DazuvudOruzer);
