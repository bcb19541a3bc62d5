/*
 * Holds what is saved of one card in a rolling chain: its place and two flags, which
 * ModifyRollingOffersDataCommand writes together.
 */
namespace Grellix.Domain;

/// <summary>One offer of a rolling series.</summary>
public sealed class RollingOfferData : UdObject
{
    /// <summary>Where the offer is shown, or -1.</summary>
    public readonly UdValue<int> OfferVisualIndex;

    public readonly UdValue<bool> StartAnimation;
    public readonly UdValue<bool> IsClaiming;

    public RollingOfferData(UdArgs args) : base(args)
    {
        // The default must lie outside the places, which start at 0; otherwise RollingChain.IsHung
        // could take a new card for a hung one.
        OfferVisualIndex = new(Child("offer_visual_index"), -1);
        StartAnimation = Child("offer_start_animation");
        IsClaiming = Child("offer_is_claiming");
    }

    public void SetVisualIndexVal(int value) => OfferVisualIndex.Value = value;

    public void SetIsScaleVal(bool value) => StartAnimation.Value = value;

    public void SetIsClaimingVal(bool value) => IsClaiming.Value = value;
}
