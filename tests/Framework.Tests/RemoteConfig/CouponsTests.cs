/*
 * Checks what CouponsManager and RemoteSegmentationManager make of remote values. Both are reached
 * through a static Instance, so a test sets the state it depends on before it looks at the result.
 * The coupon tests also watch the log, since a rejected coupon must not show its contents there.
 */
namespace Grellix.Framework.Tests;

public sealed class CouponsTests
{
    [Fact]
    public void The_last_who_waits_for_the_installation_id_gets_it() => OwnThread.Run(() =>
    {
        var coupons = CouponsManager.Instance;
        List<string> told = [];
        // There is room for one waiting callback, so the second replaces the first. It is dropped
        // once it has been told, which is why a2 reaches nobody until the third registers and gets
        // the known id at once.
        coupons.RegisterFirebaseIdCallback(id => told.Add($"first {id}"));
        coupons.RegisterFirebaseIdCallback(id => told.Add($"second {id}"));
        coupons.SetInstallationId("a1");
        coupons.SetInstallationId("a2");
        coupons.RegisterFirebaseIdCallback(id => told.Add($"third {id}"));

        Assert.Equal(["second a1", "third a2"], told);
    });

    [Fact]
    public void Only_coupons_that_can_be_redeemed_are_kept_and_none_is_logged() => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        // Each name but the first fails in its own way: already used, expired, without a date,
        // with an id that is no number, or listed without an entry, for which GetValueOrDefault
        // returns null.
        var remote = new Dictionary<string, string>
        {
            ["Coupon_all_param"] = """{ "param_names": ["good", "used", "old", "undated", "broken", "missing"] }""",
            ["good"] = """{ "couponID": 1, "expiryDate": "2999-01-31 12:00", "rewards": [{ "rewardType": "Money", "rewardValue": 5 }] }""",
            ["used"] = """{ "couponID": 2, "expiryDate": "2999-01-31 12:00", "deepLinkKey": "SECRET" }""",
            ["old"] = """{ "couponID": 3, "expiryDate": "2001-01-31 12:00", "deepLinkKey": "SECRET" }""",
            ["undated"] = """{ "couponID": 4, "deepLinkKey": "SECRET" }""",
            ["broken"] = """{ "couponID": "SECRET" }""",
        };
        CouponsManager.Instance.SetUsedCouponsId(2);
        CouponsManager.Instance.SetCouponsConfigData(remote.GetValueOrDefault);

        var coupon = Assert.Single(CouponsManager.Instance.CouponDatas);
        Assert.Equal((1, 5), (coupon.couponID, coupon.rewards![0].rewardValue));
        // Five names are dropped but four messages are expected. Every entry except the good one
        // holds the word SECRET, so a message that quotes its entry is noticed.
        Assert.Equal(4, log.Messages.Count());
        Assert.DoesNotContain(log.Messages, static message => message.Contains("SECRET"));
    });

    [Theory]
    [InlineData("hpu", RemoteSegmentationManager.SegmentationType.HPU)]
    [InlineData("PU", RemoteSegmentationManager.SegmentationType.PU)]
    [InlineData("7", RemoteSegmentationManager.SegmentationType.NONE)]
    [InlineData(null, RemoteSegmentationManager.SegmentationType.NONE)]
    public void A_segment_is_one_of_four_words(string? text, RemoteSegmentationManager.SegmentationType segment)
    {
        // Starting from NPU shows that an unknown or missing word resets the segment and doesn't
        // just leave it. The text 7 matters because Enum.TryParse would take a number.
        RemoteSegmentationManager.Instance.SetUserSegmentation("NPU");
        RemoteSegmentationManager.Instance.SetUserSegmentation(text);
        Assert.Equal(segment, RemoteSegmentationManager.Instance.CurrentUserSegmentation);
    }
}
