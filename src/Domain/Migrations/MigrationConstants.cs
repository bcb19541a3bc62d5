namespace Grellix.Domain;

/// <summary>What stood in older saves.</summary>
public static partial class MigrationConstants
{
    /// <summary>Flags were saved as texts.</summary>
    public static class Values
    {
        public const string TRUE = "True";
        public const string FALSE = "False";
    }
}
