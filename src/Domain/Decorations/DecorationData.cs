/*
 * Binds a decoration's two flags to its stored record; the commands write them and DecorationModel
 * reads them.
 */
namespace Grellix.Domain;

/// <summary>One decoration.</summary>
public sealed class DecorationData : UdObject
{
    public readonly UdValue<bool> IsSelected;
    public readonly UdValue<bool> IsUnlocked;

    public DecorationData(UdArgs args) : base(args)
    {
        IsSelected = Child("is_selected");
        IsUnlocked = Child("is_unlocked");
    }
}
