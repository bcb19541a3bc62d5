namespace Grellix.Domain;

/// <summary>What stood in older saves.</summary>
public static partial class MigrationConstants
{
    /// <summary>Quests that are no more.</summary>
    public static readonly string[] FORMER_QUESTS = ["Quest_Rocket_1_2", "Quest_Crown_Raft"];

    /// <summary>Flags were saved as texts.</summary>
    public static class Values
    {
        public const string TRUE = "True";
        public const string FALSE = "False";
    }
}
