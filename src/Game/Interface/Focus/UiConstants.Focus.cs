/*
 * Names the lines said while the camera shows something, each as the tail of a text key. The
 * pattern FOCUS_{0} completes it: GateGate's runner aside, ReasonOf builds FOCUS_gate_done that
 * way by hand, so a changed value needs a text under the new key.
 */
namespace Grellix.Game;

public static partial class UiConstants
{
    /// <summary>What is said while the camera shows something.</summary>
    [TextsOf("FOCUS_{0}")]
    public static partial class FocusMessages
    {
        public const string QuestTarget = "quest_target";
        public const string QuestGoal = "quest_goal";
        public const string QuestGrowth = "quest_growth";
        /// <summary>
        /// FocusUnitFlowRunner says it after FlyTo has returned true; if no such unit is alive, it
        /// stays silent.
        /// </summary>
        public const string QuestPrey = "quest_prey";
        public const string Brings = "brings";
        public const string Teacher = "teacher";

        /// <summary>He has just caught all of them.</summary>
        public const string Back = "back";
        public const string Grows = "grows";
        public const string Collect = "collect";
        public const string Sell = "sell";
        public const string Waits = "waits";
        public const string Clock = "clock";
        public const string Call = "call";
        public const string Swap = "swap";
        public const string Fog = "fog";
        public const string QuestBehindGate = "quest_behind_gate";
        public const string QuestDoor = "quest_door";
        public const string QuestGate = "quest_gate";
        public const string GateToEarn = "gate_to_earn";

        /// <summary>Why it opens.</summary>
        public const string GateEarned = "gate_earned";
        /// <summary>
        /// ReasonOf falls back to it when the gate's level has no cost. Unlike GateEarned it is not
        /// formatted, so a {0} in its text would stay visible.
        /// </summary>
        public const string GateDone = "gate_done";
        /// <summary>
        /// The text hangs on the value, not on the constant's name, which differs here.
        /// </summary>
        public const string LockedRing = "unlock_unit_zone";
        public const string Opened = "farm_unlocked";
        public const string Newcomers = "newcomers";
        public const string Finished = "construction_complete";
        public const string Aim = "aim";
        public const string Costume = "costume";
        public const string NextPiece = "next_piece";
        public const string AllParts = "all_parts";
        public const string Lifted = "lifted";
        public const string Repair = "repair";
        public const string InJar = "in_jar";
        /// <summary>
        /// Said once for each closed gate that bears the flow's name.
        /// </summary>
        public const string Gate = "ftue_focus_zenthar_power";
    }
}
