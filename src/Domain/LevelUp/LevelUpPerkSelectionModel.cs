namespace Grellix.Domain;

/// <summary>The choice of perks that waits for the player, and how he may pay for it.</summary>
public sealed class LevelUpPerkSelectionModel : Model
{
    public const string PaymentFree = "free";
    public const string PaymentRv = "rv";
    public const string PaymentCrystal = "crystal";

    /// <summary>Without a table nobody has to pay, or he could never choose.</summary>
    static readonly LevelUpPerkSlotConfigDef freeSlots = new() { slot0 = PaymentFree, slot1 = PaymentFree, slot2 = PaymentFree, claimAll = "" };

    readonly GameDef gameDef;
    readonly PerksModel perks;
    readonly Atom<bool> isProcessing;

    public LevelUpPerkSelectionModel(Lifetime lifetime, GameData gameData, GameDef gameDef, PerksModel perks, AppSharedFormulaContext formulas) : base(lifetime)
    {
        this.gameDef = gameDef;
        this.perks = perks;
        Data = gameData.LevelUpPerkSelection;
        isProcessing = new Atom<bool>(lifetime, false);
        foreach (var perk in perks.Values)
        {
            formulas.RegisterVariable($"{perk.Key}_Offered", () => IsOnOffer(perk.Def) ? 1 : 0);
            formulas.RegisterVariable($"{perk.Key}_Taken", () => Data.TakenPerkKey.Value == perk.Key ? 1 : 0);
        }
    }

    public LevelUpPerkSelectionData Data { get; }

    public bool IsPending => Data.IsPending.Value;

    public int LevelIndex => Data.LevelIndex.Value;

    /// <summary>The current offer was drawn anew.</summary>
    public bool ReshuffleDone => Data.ReshuffledThisSelection.Value;

    /// <summary>A payment or an advert is under way, and nothing else can be chosen. Not saved.</summary>
    public bool IsProcessing { get => isProcessing.Value; set => isProcessing.Value = value; }

    public LevelUpPerkSettingsDef Settings => gameDef.LevelUpPerkSettings.TryGet("default", out var settings) ? settings : new LevelUpPerkSettingsDef();

    /// <summary>Only the first of the whole game can be free.</summary>
    public int ReshuffleCost => Settings.firstReshuffleFree && Data.ReshuffleCount.Value == 0 ? 0 : Settings.reshuffleCrystalCost;

    public bool CanReshuffle => LevelIndex + 1 >= Settings.reshuffleUnlockLevel;

    /// <summary>The tables have lost a perk that is on offer.</summary>
    public bool HasUnknownPerk => PerkKeys.Any(key => !perks.TryGet(key, out _));

    public IReadOnlyList<string> PerkKeys => [Data.Slot0PerkKey.Value, Data.Slot1PerkKey.Value, Data.Slot2PerkKey.Value];

    // What the report of the level will say of the choice. It lives from the choice to the report.
    public string? PendingPerksAvailable { get; private set; }
    public string? PendingPerkChosenRarity { get; private set; }
    public string? PendingPerkChosenType { get; private set; }
    public bool PendingGetAllDone { get; private set; }
    public bool PendingOutcomeRecorded { get; private set; }

    public string GetPerkKey(int slotIndex) => PickSlot(slotIndex, Data.Slot0PerkKey.Value, Data.Slot1PerkKey.Value, Data.Slot2PerkKey.Value);

    public string GetPerkKeysJoined() => string.Join(';', PerkKeys.Where(static key => key.Length > 0));

    public string GetSlotPaymentType(int slotIndex)
    {
        var slots = GetSlotConfig();
        return PickSlot(slotIndex, slots.slot0, slots.slot1, slots.slot2);
    }

    /// <summary>What a perk costs in Gems, if it isn't free.</summary>
    public int GetSlotCrystalCost(int slotIndex) => GetSlotPaymentType(slotIndex) == PaymentRv ? Settings.rvFallbackCrystalCost : Settings.paidSlotCrystalCost;

    /// <summary>Empty: he can't take them all.</summary>
    public string GetClaimAllPaymentType() => GetSlotConfig().claimAll;

    /// <summary>One of <see cref="AnalyticConstants.RvTypes"/>.</summary>
    public string GetSlotRvType(int slotIndex) =>
        perks.TryGet(GetPerkKey(slotIndex), out var perk) ? LevelUpAnalyticsEvent.FormatRvType(perk.Def) : AnalyticConstants.RvTypes.Booster;

    public void RecordSelectedPerkOutcome(int slotIndex)
    {
        if (perks.TryGet(GetPerkKey(slotIndex), out var perk)) RecordOutcome(LevelUpAnalyticsEvent.FormatRarity(perk.Def.rarity), LevelUpAnalyticsEvent.FormatPerkType(perk.Def), false);
        else RecordOutcome(null, null, false);
    }

    public void RecordClaimAllOutcome() => RecordOutcome(LevelUpAnalyticsEvent.GetAllValue, LevelUpAnalyticsEvent.GetAllValue, true);

    /// <summary>The player has left without a choice.</summary>
    public void RecordForceCloseOutcome() => RecordOutcome(null, null, false);

    public void ResetPendingOutcome()
    {
        (PendingPerksAvailable, PendingPerkChosenRarity, PendingPerkChosenType) = (null, null, null);
        (PendingGetAllDone, PendingOutcomeRecorded) = (false, false);
    }

    void RecordOutcome(string? rarity, string? type, bool getAllDone)
    {
        PendingPerksAvailable = LevelUpAnalyticsEvent.FormatPerksAvailable(Data, gameDef.LevelUpPerks);
        (PendingPerkChosenRarity, PendingPerkChosenType) = (rarity, type);
        (PendingGetAllDone, PendingOutcomeRecorded) = (getAllDone, true);
    }

    /// <summary>The row of the highest level that was reached.</summary>
    LevelUpPerkSlotConfigDef GetSlotConfig() => gameDef.LevelUpPerkSlotConfigs.Items.Where(def => def.level <= LevelIndex).MaxBy(static def => def.level) ?? freeSlots;

    static string PickSlot(int slotIndex, string slot0, string slot1, string slot2) => slotIndex switch
    {
        0 => slot0,
        1 => slot1,
        2 => slot2,
        _ => throw new ArgumentOutOfRangeException(nameof(slotIndex)),
    };

    /// <summary>Also once the player has chosen, until the next level.</summary>
    bool IsOnOffer(PerkDef perk) => PerkKeys.Any(key => perks.TryGet(key, out var offered) && LevelUpPerkDrawService.IsSameCard(offered.Def, perk));
}
