/*
 * Moves gates through their states: a record is created, paying sets IsUnlocked, opening sets
 * IsOpened, and closing clears both, so that a later payment is no longer skipped. The steps share
 * CloseDate, and each but the final closing writes it. Nothing here watches the clock: whoever
 * sends the commands decides when a gate opens or closes.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new gates.</summary>
public readonly record struct InitialConfigureGateTimersCommand : ICommand;

public sealed class InitialConfigureGateTimersCommandHandler(GameData gameData, LookupCollection<GateTimerDef> defs, ITimeService time)
    : ICommandHandler<InitialConfigureGateTimersCommand>
{
    public void Execute(CommandContext context, InitialConfigureGateTimersCommand command)
    {
        foreach (var def in defs.Items)
        {
            var gate = gameData.GateTimers.Lookup.GetOrCreate(def.key, out var created);
            // Only new records get a date, so running this again leaves a running timer alone.
            if (created) gate.CloseDate.Value = time.Now;
        }
    }
}

/// <summary>Pays for a gate. Whoever offers it has looked at its conditions.</summary>
public readonly record struct UnlockGateTimerCommand(string GateKey) : ICommand;

public sealed class UnlockGateTimerCommandHandler(GateTimersModel gates, QuestsModel quests, ITimeService time) : ICommandHandler<UnlockGateTimerCommand>
{
    public void Execute(CommandContext context, UnlockGateTimerCommand command)
    {
        var gate = gates.Get(command.GateKey);
        // A repeated command for a paid gate ends here, before anything is spent.
        if (gate.IsUnlocked) return;
        if (!gate.CanPay) throw new InvalidOperationException("Has not enough currencies");

        context.Execute(new SpendCurrenciesCommand(gate.Cost, gate.Key, "UnlockGateTimer", gate.Key));
        if (quests.TryGet(gate.QuestKey, out var quest)) context.Execute(new FinishQuestCommand(quest.QuestKey));
        gate.Data.IsUnlocked.Value = true;
        gate.Data.CloseDate.Value = time.Now.AddSeconds(gate.BaseTimer);
        context.RequestUserDataSave();
    }
}

/// <summary>The gate stands open. Its time begins.</summary>
public readonly record struct OpenGateTimerCommand(string GateKey) : ICommand;

public sealed class OpenGateTimerCommandHandler(GateTimersModel gates, ITimeService time) : ICommandHandler<OpenGateTimerCommand>
{
    public void Execute(CommandContext context, OpenGateTimerCommand command)
    {
        var gate = gates.Get(command.GateKey);
        if (gate.IsOpened) return;
        gate.Data.IsOpened.Value = true;
        // Replaces the date set at payment: with a BaseTimer of 60, a gate paid for at second 0
        // and opened at second 20 moves from 60 to 80. The return above keeps a repeated command
        // from moving it again.
        gate.Data.CloseDate.Value = time.Now.AddSeconds(gate.BaseTimer);
    }
}

/// <summary>The time of a gate is over.</summary>
/// <param name="GateKey">The gate.</param>
/// <param name="InZone">The creature stands in it, so it waits.</param>
public readonly record struct CloseGateTimerCommand(string GateKey, bool InZone) : ICommand;

public sealed class CloseGateTimerCommandHandler(GateTimersModel gates, ITimeService time) : ICommandHandler<CloseGateTimerCommand>
{
    public void Execute(CommandContext context, CloseGateTimerCommand command)
    {
        var gate = gates.Get(command.GateKey).Data;
        // With the creature inside, both flags stay and the date moves to PatienceSeconds from
        // now, so closing takes another command.
        if (command.InZone) gate.CloseDate.Value = time.Now.AddSeconds(GateTimerModel.PatienceSeconds);
        else gate.IsUnlocked.Value = gate.IsOpened.Value = false;
    }
}
