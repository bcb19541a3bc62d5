/*
 * Drives the choice of perks at a level-up from the cheats, and logs what each step did. Drawing
 * or force-drawing fills the pending selection that the model shows; selecting a slot or claiming
 * all needs one, and ends it through the normal commands. Those two handlers then open the drops
 * of the perks themselves, with ApplyLevelUpPerkDropsCommand, and compare snapshots of upgrades
 * and currencies from before and after. The dry run only calls the draw service and leaves the
 * selection alone.
 */
using System.Globalization;
using System.Text;

namespace Grellix.Domain;

/// <summary>Offers perks as if this level had just been reached.</summary>
public readonly record struct DrawLevelUpPerkSelectionCheatCommand : ICommand;

/// <summary>Takes one of the perks on offer. What it costs in Gems is given, and a film counts as watched.</summary>
public readonly record struct SelectLevelUpPerkSlotCheatCommand(int SlotIndex, bool RvWatched, bool UseCrystalFallback) : ICommand;

/// <summary>Takes all perks on offer, in the same way.</summary>
public readonly record struct ClaimAllLevelUpPerksCheatCommand : ICommand;

public readonly record struct LogLevelUpPerkSelectionCheatCommand : ICommand;

/// <summary>Offers these perks. An empty key leaves its slot empty.</summary>
public readonly record struct ForceDrawLevelUpPerksCheatCommand(string Slot0PerkKey, string Slot1PerkKey, string Slot2PerkKey) : ICommand;

/// <summary>Draws, says what came out, and changes nothing.</summary>
/// <param name="LevelIndex">From 0.</param>
public readonly record struct TestLevelUpPerkDrawCheatCommand(int LevelIndex) : ICommand;

/// <summary>Gives the player what a perk holds, without showing it.</summary>
public readonly record struct ApplyLevelUpPerkDropsCommand(string PerkKey) : ICommand;

/// <summary>What these commands say in the log.</summary>
public static class LevelUpPerkCheatLog
{
    public const string NoSelection = "[LevelUpPerk cheat] No pending selection — run draw first.";

    public static void LogSelection(string prefix, LevelUpPerkSelectionModel selection)
    {
        // Without a pending selection there are no slots worth describing, so the prefix is logged
        // with "none".
        if (!selection.IsPending)
        {
            Log.Information($"{prefix}: none (IsPending=false).");
            return;
        }

        // Asks for slots 0 to SlotCount - 1, so the payments stand in the order of the slots.
        var payments = string.Join(", ", Enumerable.Range(0, LevelUpPerkDrawService.SlotCount).Select(selection.GetSlotPaymentType));
        Log.Information(
            $"{prefix}: level={selection.LevelIndex} perks=[{string.Join(", ", selection.PerkKeys)}] payments=[{payments}] claimAllPayment={selection.GetClaimAllPaymentType()} reshuffleCount={selection.Data.ReshuffleCount.Value}");
    }

    /// <summary>
    /// Wraps the single key in a list, so that one perk and several are written in the same form.
    /// </summary>
    public static string SnapshotPerkEffects(string perkKey, PerksModel perks, UpgradesModel upgrades, CurrenciesModel currencies) => SnapshotPerkEffects([perkKey], perks, upgrades, currencies);

    /// <summary>How far the upgrades and currencies are now that these perks raise.</summary>
    public static string SnapshotPerkEffects(IReadOnlyList<string> perkKeys, PerksModel perks, UpgradesModel upgrades, CurrenciesModel currencies)
    {
        var text = new StringBuilder();
        // Unknown keys, such as those of empty slots, add nothing. A perk that is there twice is
        // written twice.
        foreach (var key in perkKeys)
            if (perks.TryGet(key, out var perk)) AppendPerkSnapshot(text, perk.Def, upgrades, currencies);
        // Each entry ends in "; ", and the last ending is cut off: "a.lvl=2; b=50; " becomes
        // "a.lvl=2; b=50".
        return text.Length == 0 ? "(no tracked effects)" : text.ToString().TrimEnd(' ', ';');
    }

    /// <summary>
    /// Reads the levels and amounts as they are at this moment, so a comparison takes one call
    /// before the change and one after it. Drops that are neither upgrades nor currencies, or whose
    /// key is unknown, leave no entry. The invariant culture keeps the numbers the same in every
    /// language.
    /// </summary>
    public static void AppendPerkSnapshot(StringBuilder builder, PerkDef perkDef, UpgradesModel upgrades, CurrenciesModel currencies)
    {
        foreach (var drop in perkDef.drops)
        {
            if (drop is UpgradeDropDef given && upgrades.TryGet(given.key, out var upgrade)) builder.Append(CultureInfo.InvariantCulture, $"{upgrade.Key}.lvl={upgrade.Lvl}; ");
            else if (drop is CurrencyDropDef paid && currencies.TryGet(paid.currency, out var currency)) builder.Append(CultureInfo.InvariantCulture, $"{currency.Key}={currency.Amount}; ");
        }
    }

    public static string FormatEffectDelta(string before, string after) => $"before [{before}] after [{after}]";

    /// <summary>The whole price, whatever the player has.</summary>
    public static void GrantCrystalsIfNeeded(CommandContext context, int cost)
    {
        // Uses the instant command, because the payment follows at once and a queued reward could
        // come too late for it. A cost of 0 or less adds nothing.
        if (cost >= 1) context.Execute(new AddCurrencyInstantCheatCommand(CurrencyKeys.HardCurrency, cost));
    }
}

public sealed class DrawLevelUpPerkSelectionCheatCommandHandler(LocationsModel locations, LevelUpPerkSelectionModel selection) : ICommandHandler<DrawLevelUpPerkSelectionCheatCommand>
{
    public void Execute(CommandContext context, DrawLevelUpPerkSelectionCheatCommand command)
    {
        var location = locations.Current;
        // Only a warning: the draw goes on in such a location too.
        if (!location.HasNewLevelSystem) Log.Warning("[LevelUpPerk cheat] Location has no new level system; draw may not match production flow.");
        // The command fills the selection that the next line logs, so the order matters.
        context.Execute(new StartLevelUpPerkSelectionCommand(location.CurrentLevelIndex));
        LevelUpPerkCheatLog.LogSelection("[LevelUpPerk cheat] Drew at current level", selection);
    }
}

public sealed class SelectLevelUpPerkSlotCheatCommandHandler(LevelUpPerkSelectionModel selection, PerksModel perks, UpgradesModel upgrades, CurrenciesModel currencies)
    : ICommandHandler<SelectLevelUpPerkSlotCheatCommand>
{
    public void Execute(CommandContext context, SelectLevelUpPerkSlotCheatCommand command)
    {
        if (!selection.IsPending)
        {
            Log.Information(LevelUpPerkCheatLog.NoSelection);
            return;
        }

        // The key is kept here, because the drops and the second snapshot need it after the
        // selection has ended.
        var (slot, key) = (command.SlotIndex, selection.GetPerkKey(command.SlotIndex));
        // Checked before anything is paid or selected: ApplyLevelUpPerkDropsCommand throws on an
        // unknown key, and by then the selection would be used up.
        if (!perks.TryGet(key, out _))
        {
            Log.Warning($"[LevelUpPerk cheat] Slot {slot} holds no known perk ('{key}').");
            return;
        }

        // Taken before the Gems are given, so a currency that the perk raises shows the whole
        // change, price included.
        var before = LevelUpPerkCheatLog.SnapshotPerkEffects(key, perks, upgrades, currencies);
        var payment = selection.GetSlotPaymentType(slot);
        // The price must be in the purse before the selection below, which can fail for want of
        // payment.
        if (payment == LevelUpPerkSelectionModel.PaymentCrystal) LevelUpPerkCheatLog.GrantCrystalsIfNeeded(context, selection.Settings.paidSlotCrystalCost);
        // The && binds first: a film slot counts as watched unless the Gems are asked for instead,
        // and RvWatched counts for any slot. So a film slot with both flags false gives true, and
        // with only UseCrystalFallback set gives false.
        var isWatched = command.RvWatched || payment == LevelUpPerkSelectionModel.PaymentRv && !command.UseCrystalFallback;
        context.Execute(new SelectLevelUpPerkCommand(slot, isWatched, command.UseCrystalFallback));
        // SelectLevelUpPerkCommand returns no result. A selection that is still pending was
        // refused, and then no drops may be given.
        if (selection.IsPending)
        {
            Log.Warning($"[LevelUpPerk cheat] Select slot {slot} failed (payment or invalid state).");
            return;
        }

        // Comes between the end of the selection and the second snapshot, or the log would show no
        // effect of the perk.
        context.Execute(new ApplyLevelUpPerkDropsCommand(key));
        var after = LevelUpPerkCheatLog.SnapshotPerkEffects(key, perks, upgrades, currencies);
        Log.Information($"[LevelUpPerk cheat] Selected slot {slot} perk='{key}'. Effects: {LevelUpPerkCheatLog.FormatEffectDelta(before, after)}");
    }
}

public sealed class ClaimAllLevelUpPerksCheatCommandHandler(LevelUpPerkSelectionModel selection, PerksModel perks, UpgradesModel upgrades, CurrenciesModel currencies)
    : ICommandHandler<ClaimAllLevelUpPerksCheatCommand>
{
    public void Execute(CommandContext context, ClaimAllLevelUpPerksCheatCommand command)
    {
        if (!selection.IsPending)
        {
            Log.Information(LevelUpPerkCheatLog.NoSelection);
            return;
        }

        // Read while the selection is pending, since the keys are needed again after the claim.
        var keys = selection.PerkKeys;
        var before = LevelUpPerkCheatLog.SnapshotPerkEffects(keys, perks, upgrades, currencies);
        // One payment covers all slots here; the payment types of the single slots play no part.
        var payment = selection.GetClaimAllPaymentType();
        if (payment == LevelUpPerkSelectionModel.PaymentCrystal) LevelUpPerkCheatLog.GrantCrystalsIfNeeded(context, selection.Settings.claimAllCrystalCost);
        // A film counts as watched whenever the claim asks for one, and Gems are never offered in
        // its place.
        context.Execute(new ClaimAllLevelUpPerksCommand(RvWatched: payment == LevelUpPerkSelectionModel.PaymentRv, UseCrystalFallback: false));
        // Still pending means that the claim was refused, so the perks give nothing.
        if (selection.IsPending)
        {
            Log.Warning("[LevelUpPerk cheat] Claim all failed (payment or invalid state).");
            return;
        }

        // The drops are opened perk by perk in slot order, and only after the claim has gone
        // through.
        foreach (var key in keys)
            if (perks.TryGet(key, out _)) context.Execute(new ApplyLevelUpPerkDropsCommand(key)); // a forced draw may leave slots empty
        var after = LevelUpPerkCheatLog.SnapshotPerkEffects(keys, perks, upgrades, currencies);
        Log.Information($"[LevelUpPerk cheat] Claimed all perks [{string.Join(", ", keys)}]. Effects: {LevelUpPerkCheatLog.FormatEffectDelta(before, after)}");
    }
}

public sealed class LogLevelUpPerkSelectionCheatCommandHandler(LevelUpPerkSelectionModel selection) : ICommandHandler<LogLevelUpPerkSelectionCheatCommand>
{
    public void Execute(CommandContext context, LogLevelUpPerkSelectionCheatCommand command) => LevelUpPerkCheatLog.LogSelection("[LevelUpPerk cheat] Pending selection", selection);
}

public sealed class ForceDrawLevelUpPerksCheatCommandHandler(GameData gameData, LocationsModel locations, LevelUpPerkSelectionModel selection) : ICommandHandler<ForceDrawLevelUpPerksCheatCommand>
{
    public void Execute(CommandContext context, ForceDrawLevelUpPerksCheatCommand command)
    {
        var saved = gameData.LevelUpPerkSelection;
        // What was drawn before is dropped first, so that nothing of it mixes with the new keys.
        saved.Clear();
        // The keys are saved without a look into the tables. One that names no perk is turned away
        // later, when its slot is selected.
        saved.SetDrawAndSave(context, locations.Current.CurrentLevelIndex, command.Slot0PerkKey, command.Slot1PerkKey, command.Slot2PerkKey);
        // The saved data was written directly, not by StartLevelUpPerkSelectionCommand, so the
        // model has to be told to drop its pending outcome before the log reads it.
        selection.ResetPendingOutcome();
        LevelUpPerkCheatLog.LogSelection("[LevelUpPerk cheat] Force-drew with overrides", selection);
    }
}

public sealed class TestLevelUpPerkDrawCheatCommandHandler(GameDef gameDef, AppSharedFormulaContext formulas) : ICommandHandler<TestLevelUpPerkDrawCheatCommand>
{
    public void Execute(CommandContext context, TestLevelUpPerkDrawCheatCommand command)
    {
        // The draw gets the level and the tables as arguments and hands its result back. Null
        // means that no choice came out, and otherwise the result is only logged, so the pending
        // selection stays as it was.
        if (LevelUpPerkDrawService.Draw(command.LevelIndex, gameDef.LevelUpPerks.Items, gameDef.LevelUpPerkRarityWeights.Items, formulas, LevelUpPerkRarityWeightsDef.DefaultKey) is not { } drawn)
        {
            Log.Warning("[LevelUpPerk cheat] The tables give no choice.");
            return;
        }

        Log.Information(
            $"[LevelUpPerk cheat] Dry-run draw level={command.LevelIndex} perks=[{drawn.Slot0PerkKey}, {drawn.Slot1PerkKey}, {drawn.Slot2PerkKey}] duplicateFallback=[{drawn.Slot0AllowedDuplicate}, {drawn.Slot1AllowedDuplicate}, {drawn.Slot2AllowedDuplicate}] hadAnyDuplicate={drawn.HadAnyDuplicateFallback}. Does not persist — use Draw at current level to save selection.");
    }
}

public sealed class ApplyLevelUpPerkDropsCommandHandler(PerksModel perks) : ICommandHandler<ApplyLevelUpPerkDropsCommand>
{
    public void Execute(CommandContext context, ApplyLevelUpPerkDropsCommand command)
    {
        // A wrong key stops the command with an exception. Callers that may hold empty slots have
        // to look the key up first, as the two handlers above do.
        if (!perks.TryGet(command.PerkKey, out var perk)) throw new InvalidOperationException($"Perk '{command.PerkKey}' not found.");
        // Each entry is first built into a finished drop and then opened, one after the other in
        // the order of the table, with the perk's key passed along.
        foreach (var def in perk.Def.drops) DropKinds.All.Open(context, context.Execute(new BuildDropCommand(def), default(Drop)), command.PerkKey);
    }
}
