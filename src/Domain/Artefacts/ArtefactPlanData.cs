/*
 * Stores how many artefacts a plan has made and when it was last used, which starts its cool-down.
 */
namespace Grellix.Domain;

/// <summary>One plan from which artefacts are crafted.</summary>
public sealed class ArtefactPlanData : UdObject
{
    public readonly UdValue<int> CreatedCount;
    public readonly UdValue<GameTime> LastUseTime;

    public ArtefactPlanData(UdArgs args) : base(args)
    {
        CreatedCount = Child("created_count");
        LastUseTime = Child("last_use_time");
    }
}
