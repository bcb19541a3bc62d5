/*
 * Counts how often a teleport was used; IncrementTeleportUseCountCommandHandler raises it,
 * TeleportModel shows it.
 */
namespace Grellix.Domain;

/// <summary>One teleport.</summary>
public sealed class TeleportData : UdObject
{
    public readonly UdValue<int> UsedCount;

    public TeleportData(UdArgs args) : base(args)
    {
        UsedCount = Child("used_count");
    }
}
