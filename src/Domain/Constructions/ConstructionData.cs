/*
 * Holds the changing state of one construction, with each value bound to a named child.
 */
namespace Grellix.Domain;

/// <summary>One construction.</summary>
public sealed class ConstructionData : UdObject
{
    public readonly UdValue<ProtectedInt> Lvl;
    public readonly UdValue<ProtectedInt> PrestigeCount;
    public readonly UdValue<ProtectedInt> ActiveInvestigationsCount;

    /// <summary>Rolls at the construction's computer since their last reset.</summary>
    public readonly UdValue<ProtectedInt> RollCount;

    public ConstructionData(UdArgs args) : base(args)
    {
        // The text, not the field's name, selects the child, so changing it binds the field to
        // another one.
        Lvl = Child("lvl");
        PrestigeCount = Child("prestige_count");
        ActiveInvestigationsCount = Child("active_investigations_count");
        RollCount = Child("roll_count");
    }
}
