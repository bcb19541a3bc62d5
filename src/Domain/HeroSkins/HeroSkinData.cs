/*
 * Keeps a skin's level and ownership in child values that commands set through Value.
 */
namespace Grellix.Domain;

/// <summary>One skin.</summary>
public sealed class HeroSkinData : UdObject
{
    /// <summary>
    /// InitialConfigureHeroSkinsCommand sets it to 1, only on a newly created record.
    /// </summary>
    public readonly UdValue<int> Level;
    public readonly UdValue<bool> IsUnlocked;

    public HeroSkinData(UdArgs args) : base(args)
    {
        Level = Child("level");
        IsUnlocked = Child("is_unlocked");
    }
}
