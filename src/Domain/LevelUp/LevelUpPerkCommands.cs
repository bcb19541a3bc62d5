namespace Grellix.Domain;

/// <summary>Offers three perks for a new level. An offer that still waits is replaced.</summary>
/// <param name="LevelIndex">From 0.</param>
public readonly record struct StartLevelUpPerkSelectionCommand(int LevelIndex) : ICommand;

/// <summary>Takes one of the perks on offer. If it can't be paid, nothing happens.</summary>
/// <param name="SlotIndex">From 0 to 2.</param>
/// <param name="RvWatched">The player has watched an advert for it.</param>
/// <param name="UseCrystalFallback">There was no advert, and he pays.</param>
/// <param name="IsRest">The game chooses it for him, and all that it chooses comes in one box.</param>
public readonly record struct SelectLevelUpPerkCommand(int SlotIndex, bool RvWatched, bool UseCrystalFallback, bool IsRest = false) : ICommand;

/// <summary>Takes all perks on offer.</summary>
public readonly record struct ClaimAllLevelUpPerksCommand(bool RvWatched, bool UseCrystalFallback) : ICommand;

/// <summary>Offers three other perks, none less rare than the one that it replaces.</summary>
public readonly record struct ReshuffleLevelUpPerksCommand : ICommand;

/// <summary>Queues what perks give, as one box.</summary>
/// <param name="PerkKeys">Those that aren't known give nothing.</param>
/// <param name="SourceKey">How they were chosen.</param>
/// <param name="CurrencyRewardReason">Why currencies among the rewards are given, for the reports.</param>
public readonly record struct QueueLevelUpPerkDropsCommand(IReadOnlyList<string> PerkKeys, string SourceKey, string CurrencyRewardReason) : ICommand;

public sealed class LevelUpPerkCommandsHandler(
    GameData gameData, GameDef gameDef, LocationsModel locations, LevelUpPerkSelectionModel selection, PerksModel perks, CurrenciesModel currencies, AppSharedFormulaContext formulas, IAnalytics analytics) :
    ICommandHandler<StartLevelUpPerkSelectionCommand>,
    ICommandHandler<SelectLevelUpPerkCommand>,
    ICommandHandler<ClaimAllLevelUpPerksCommand>,
    ICommandHandler<ReshuffleLevelUpPerksCommand>,
    ICommandHandler<QueueLevelUpPerkDropsCommand>
{
    /// <summary>Of the reward that holds what was chosen for him.</summary>
    public const string RestKey = "rest";

    const string ClaimAllKey = "level_up_perks_claim_all";

    public void Execute(CommandContext context, StartLevelUpPerkSelectionCommand command)
    {
        selection.Data.MigrateLegacyHasLevelReward(gameData.HasLevelReward);
        selection.ResetPendingOutcome();
        var land = gameDef.LevelUpPerks.Items.Find(perk => perk.location is not null && perk.location == locations.CurrentOrNone?.Key)?.location;
        if (FindPreset(command.LevelIndex + 1, land) is { } preset) selection.Data.SetDrawAndSave(context, command.LevelIndex, preset.slot0!, preset.slot1!, preset.slot2!);
        else if (Draw(command.LevelIndex, land, LevelUpPerkRarityWeightsDef.DefaultKey) is { } drawn)
            selection.Data.SetDrawAndSave(context, command.LevelIndex, drawn[0], drawn[1], drawn[2]);
        else
        {
            selection.Data.Clear();
            Log.Error($"Level {command.LevelIndex + 1} offers no perks: there are none, or they have no weights");
        }
    }

    public void Execute(CommandContext context, SelectLevelUpPerkCommand command)
    {
        if (!selection.IsPending) return;
        var key = selection.GetPerkKey(command.SlotIndex);
        var payment = selection.GetSlotPaymentType(command.SlotIndex);
        if (!TryPay(context, payment, selection.GetSlotCrystalCost(command.SlotIndex), command.RvWatched, command.UseCrystalFallback, LevelUpAnalyticsEvent.GemsReason, key)) return;

        selection.RecordSelectedPerkOutcome(command.SlotIndex);
        selection.Data.TakenPerkKey.Value = key;
        selection.Data.CompleteAndSave(context);
        var reason = LevelUpAnalyticsEvent.GetSlotCurrencyRewardReason(payment, command.RvWatched, command.UseCrystalFallback);
        context.Execute(new QueueLevelUpPerkDropsCommand([key], command.IsRest ? RestKey : $"slot_{command.SlotIndex}", reason));
    }

    public void Execute(CommandContext context, ClaimAllLevelUpPerksCommand command)
    {
        if (!selection.IsPending) return;
        var payment = selection.GetClaimAllPaymentType();
        if (!TryPay(context, payment, selection.Settings.claimAllCrystalCost, command.RvWatched, command.UseCrystalFallback, LevelUpAnalyticsEvent.GetAllReason, selection.GetPerkKeysJoined())) return;

        selection.RecordClaimAllOutcome();
        selection.Data.CompleteAndSave(context);
        context.Execute(new QueueLevelUpPerkDropsCommand(selection.PerkKeys, "claim_all", LevelUpAnalyticsEvent.GetAllReason));
    }

    public void Execute(CommandContext context, ReshuffleLevelUpPerksCommand command)
    {
        if (!selection.IsPending || !selection.CanReshuffle) return;
        var land = perks.TryGet(selection.PerkKeys[0], out var offered) ? offered.Def.location : null; // he may have left it since
        if (Draw(selection.LevelIndex, land, LevelUpPerkRarityWeightsDef.ReshuffleKey, selection.PerkKeys, [.. selection.PerkKeys.Select(RarityOf)]) is not { } drawn) return;
        if (!TryPayCrystals(context, selection.ReshuffleCost, LevelUpAnalyticsEvent.ReshuffleReason, selection.GetPerkKeysJoined())) return;
        selection.Data.SetReshuffleAndSave(context, drawn[0], drawn[1], drawn[2], selection.Data.ReshuffleCount.Value + 1);
    }

    public void Execute(CommandContext context, QueueLevelUpPerkDropsCommand command)
    {
        var drops = new List<Drop>();
        foreach (var key in command.PerkKeys)
        {
            if (!perks.TryGet(key, out var perk)) continue;
            foreach (var def in perk.Def.drops)
            {
                var drop = context.Execute(new BuildDropCommand(def), default(Drop));
                drops.Add(drop);
                foreach (var part in DropUtils.GetAllDrops(drop))
                    if (part.ItemTypeIs("currency") && currencies.TryGet(part.ItemKey, out var currency))
                        analytics.Send(new TransactionEvent(TransactionEvent.NewId(), LevelUpAnalyticsEvent.PerkAnalyticsKey, part.ReportedAmount(), currency, command.CurrencyRewardReason, key));
            }
        }

        if (drops.Count == 0) return;
        var earlier = command.SourceKey == RestKey ? gameData.Drops.Dict.FirstOrDefault(static queued => queued.SourceKey == RestKey) : null;
        if (earlier is not null) drops.InsertRange(0, gameData.Drops.Dequeue(earlier.Guid).Drop.LootBoxDrops);
        var box = Drop.LootBox("lootbox", command.PerkKeys.Count == 1 && earlier is null ? command.PerkKeys[0] : ClaimAllKey, [.. drops]);
        context.Execute(new QueueDropCommand(box, DropSourceType.InGame, DropSources.LevelUpPerk, command.SourceKey, false, ScreenType.General));
    }

    /// <summary>One with a perk that doesn't exist any more would offer an empty card.</summary>
    LevelUpPerkPresetDef? FindPreset(int level, string? land) => gameDef.LevelUpPerkPresets.Items.Find(preset =>
        preset.level == level && preset.condition?.Calc(formulas) != false && new[] { preset.slot0, preset.slot1, preset.slot2 }.All(key => gameDef.LevelUpPerks.TryGet(key, out var perk) && perk.location == land));

    /// <returns>The keys of three perks, the rarest last. None: the tables give no choice.</returns>
    string[]? Draw(int levelIndex, string? land, string weightsKey, IEnumerable<string>? excludedPerkKeys = null, IReadOnlyList<LevelUpPerkRarity>? leastRarities = null) =>
        LevelUpPerkDrawService.Draw(
            levelIndex, gameDef.LevelUpPerks.Items, gameDef.LevelUpPerkRarityWeights.Items, formulas, weightsKey, excludedPerkKeys, perk => perk.location == land, leastRarities,
            perk => StrongestSoFar(perk, levelIndex)) is { } drawn ? [.. new[] { drawn.Slot0PerkKey, drawn.Slot1PerkKey, drawn.Slot2PerkKey }.OrderBy(RarityOf)] : null;

    /// <summary>The same card, but never weaker than the tables have offered it at an earlier level.</summary>
    PerkDef StrongestSoFar(PerkDef drawn, int levelIndex) => gameDef.LevelUpPerkPresets.Items.Where(preset => preset.level <= levelIndex)
        .SelectMany(static preset => new[] { preset.slot0, preset.slot1, preset.slot2 }).Select(key => key is not null && gameDef.LevelUpPerks.TryGet(key, out var perk) ? perk : drawn)
        .Where(perk => LevelUpPerkDrawService.IsSameCard(perk, drawn) && LevelUpPerkDrawService.IsEligible(perk, formulas, null)).Prepend(drawn).MaxBy(perk => RarityOf(perk.key))!;

    LevelUpPerkRarity RarityOf(string key) => perks.TryGet(key, out var perk) ? Enum.Parse<LevelUpPerkRarity>(perk.Rarity) : LevelUpPerkRarity.Common;

    bool TryPay(CommandContext context, string? payment, int price, bool rvWatched, bool useCrystalFallback, string reason, string perkKeys) => payment switch
    {
        LevelUpPerkSelectionModel.PaymentFree => true,
        LevelUpPerkSelectionModel.PaymentRv => rvWatched || useCrystalFallback && TryPayCrystals(context, price, reason, perkKeys),
        LevelUpPerkSelectionModel.PaymentCrystal => TryPayCrystals(context, price, reason, perkKeys),
        _ => false,
    };

    bool TryPayCrystals(CommandContext context, int price, string reason, string perkKeys)
    {
        if (price <= 0) return true;
        context.Execute(new CollectAutomaticMinesCommand(CurrencyKeys.HardCurrency));
        if (!currencies.Get(CurrencyKeys.HardCurrency).IsEnough(price)) return false;
        context.Execute(new SpendCurrenciesCommand(new() { [CurrencyKeys.HardCurrency] = price }, LevelUpAnalyticsEvent.PerkAnalyticsKey, reason, perkKeys));
        return true;
    }
}
