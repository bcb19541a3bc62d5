/*
 * Holds one level-up offer in the saved state: three perk keys, the level they were drawn for and
 * whether a choice is still due. SetDraw opens an offer, SetReshuffle swaps its perks, and
 * CompleteAndSave closes it but keeps their keys, whereas Clear empties the slots too. The
 * variants ending in AndSave change the values first and then request a save; the others leave
 * that to their caller.
 */
namespace Grellix.Domain;

/// <summary>The perks drawn at a level-up, from which the player still has to choose.</summary>
public sealed class LevelUpPerkSelectionData : UdObject
{
    public readonly UdValue<bool> IsPending;
    public readonly UdValue<int> LevelIndex;
    public readonly UdValue<string> Slot0PerkKey;
    public readonly UdValue<string> Slot1PerkKey;
    public readonly UdValue<string> Slot2PerkKey;
    public readonly UdValue<int> ReshuffleCount;
    /// <summary>
    /// True from a reshuffle until the next SetDraw; Clear leaves it as it is.
    /// </summary>
    public readonly UdValue<bool> ReshuffledThisSelection;

    /// <summary>The last that the player has chosen.</summary>
    public readonly UdValue<string> TakenPerkKey;

    public LevelUpPerkSelectionData(UdArgs args) : base(args)
    {
        IsPending = Child("is_pending");
        LevelIndex = Child("level_index");
        Slot0PerkKey = new(Child("slot_0_perk_key"), "");
        Slot1PerkKey = new(Child("slot_1_perk_key"), "");
        Slot2PerkKey = new(Child("slot_2_perk_key"), "");
        ReshuffleCount = Child("reshuffle_count");
        ReshuffledThisSelection = Child("reshuffled_this_selection");
        TakenPerkKey = new(Child("taken_perk_key"), "");
    }

    public bool HasDrawnPerks =>
        !string.IsNullOrEmpty(Slot0PerkKey.Value) || !string.IsNullOrEmpty(Slot1PerkKey.Value) || !string.IsNullOrEmpty(Slot2PerkKey.Value);

    /// <summary>
    /// ReshuffleCount isn't touched here, so it runs on from offer to offer: after two reshuffles
    /// at one level, the first at the next makes it 3.
    /// </summary>
    public void SetDraw(int levelIndex, string slot0, string slot1, string slot2)
    {
        IsPending.Value = true;
        LevelIndex.Value = levelIndex;
        SetSlots(slot0, slot1, slot2);
        ReshuffledThisSelection.Value = false;
    }

    public void SetDrawAndSave(CommandContext context, int levelIndex, string slot0, string slot1, string slot2)
    {
        SetDraw(levelIndex, slot0, slot1, slot2);
        context.RequestUserDataSave();
    }

    /// <summary>The player has chosen. The drawn perks stay readable.</summary>
    public void CompleteAndSave(CommandContext context)
    {
        IsPending.Value = false;
        context.RequestUserDataSave();
    }

    /// <summary>
    /// Index 0 is also a real level, so ask IsPending, not LevelIndex, whether there is an offer.
    /// </summary>
    public void Clear()
    {
        IsPending.Value = false;
        LevelIndex.Value = 0;
        SetSlots("", "", "");
    }

    public void ClearAndSave(CommandContext context)
    {
        Clear();
        context.RequestUserDataSave();
    }

    /// <summary>
    /// Takes the new total, not a step: the reshuffle handler passes the old count plus one. The
    /// offer stays pending for the same level.
    /// </summary>
    public void SetReshuffle(string slot0, string slot1, string slot2, int reshuffleCount)
    {
        SetSlots(slot0, slot1, slot2);
        ReshuffleCount.Value = reshuffleCount;
        ReshuffledThisSelection.Value = true;
    }

    public void SetReshuffleAndSave(CommandContext context, string slot0, string slot1, string slot2, int reshuffleCount)
    {
        SetReshuffle(slot0, slot1, slot2, reshuffleCount);
        context.RequestUserDataSave();
    }

    /// <summary>A choice among no perks could never be made.</summary>
    public void RepairInconsistentState()
    {
        // A single filled slot is enough to keep the offer; no save is requested here.
        if (IsPending.Value && !HasDrawnPerks) Clear();
    }

    /// <summary>The perks take the place of the reward that older saves still announce.</summary>
    public void MigrateLegacyHasLevelReward(UdValue<bool> hasLevelReward)
    {
        if (hasLevelReward.Value) hasLevelReward.Value = false;
    }

    void SetSlots(string slot0, string slot1, string slot2)
    {
        Slot0PerkKey.Value = slot0;
        Slot1PerkKey.Value = slot1;
        Slot2PerkKey.Value = slot2;
    }
}
