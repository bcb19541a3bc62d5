namespace Grellix.Domain;

/// <summary>One location, and the player's level in it.</summary>
public sealed class LocationData : UdObject
{
    /// <summary>From 0, in the old level system; the player sees one more.</summary>
    public readonly UdValue<ProtectedInt> LevelIndex;

    public readonly UdValue<ProtectedBigDouble> Exp;

    /// <summary>The creature that the player steers here.</summary>
    public readonly UdValue<string?> PlayerGuid;

    public readonly UdValue<string?> Zone;
    public readonly UdValue<ProtectedInt> NewLevelIndex;
    public readonly UdValue<bool> NewLevelMigrated;

    public LocationData(UdArgs args) : base(args)
    {
        LevelIndex = Child("level_index");
        Exp = Child("exp");
        PlayerGuid = Child("playerGuid");
        Zone = Child("zone");
        NewLevelIndex = Child("new_level_index");
        NewLevelMigrated = Child("new_level_migrated");
    }
}
