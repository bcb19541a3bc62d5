namespace Grellix.Domain;

/// <summary>One of several offers at the same price.</summary>
public sealed class MoreSamePriceOfferData : UdObject
{
    /// <summary>Where the offer is shown, or -1.</summary>
    public readonly UdValue<int> OfferVisualIndex;

    public readonly UdValue<bool> IsClaiming;

    public MoreSamePriceOfferData(UdArgs args) : base(args)
    {
        OfferVisualIndex = new(Child("offer_visual_index"), -1);
        IsClaiming = Child("offer_is_claiming");
    }

    public void SetVisualIndexVal(int value) => OfferVisualIndex.Value = value;

    public void SetIsClaimingVal(bool value) => IsClaiming.Value = value;
}
