/*
 * Fetches and claims the player's coupons through IHttpApiService, and turns their rewards into
 * drops. CouponService adds a filter and log entries to the calls and keeps no coupons itself.
 * CouponRewardMapper works apart from it: it goes through a list of rewards and lets Map find out
 * the kind of each.
 */
namespace Grellix.Domain;

/// <summary>The player's coupons. Nothing here fails: without the service there are none.</summary>
public interface ICouponService
{
    /// <summary>Claimed ones, too: one whose letter got lost still gets it.</summary>
    Task<List<CouponModel>> GetCouponsForUser(string installationId);

    /// <returns>Nothing if there was nothing to claim.</returns>
    Task<BatchClaimResult?> MarkMultipleCouponsAsClaimed(string installationId, IReadOnlyList<CouponModel> coupons);
}

public sealed class CouponService : ICouponService
{
    readonly IHttpApiService httpApiService;

    public CouponService(IHttpApiService httpApiService)
    {
        ArgumentNullException.ThrowIfNull(httpApiService);
        this.httpApiService = httpApiService;
        Log.Information("CouponService initialized with HTTP API.");
    }

    public async Task<List<CouponModel>> GetCouponsForUser(string installationId)
    {
        var all = await httpApiService.GetUserCoupons(installationId);
        Log.Information($"CouponService: {all.Count} coupons, {all.Count(static coupon => coupon.CanBeClaimed)} are available (unclaimed and not expired)");
        return all;
    }

    public async Task<BatchClaimResult?> MarkMultipleCouponsAsClaimed(string installationId, IReadOnlyList<CouponModel> coupons)
    {
        var codes = coupons.Where(static coupon => !coupon.Claimed && coupon.Code is not null).Select(static coupon => coupon.Code!).ToList();
        if (codes.Count == 0) return null;

        var result = await httpApiService.ClaimMultipleCoupons(installationId, codes);
        Log.Information($"CouponService: Batch claim completed. Success: {result.TotalClaimed}/{result.TotalRequested}");
        // When the request fails, HttpApiService gives a result with TotalRequested set and no
        // lines. This loop is silent then, and only the totals tell that nothing was claimed.
        foreach (var line in result.Results)
            if (!line.Success)
                Log.Warning($"CouponService: ✗ Failed to claim a coupon: {line.Error}");
        return result;
    }
}

/// <summary>Turns what a coupon promises into rewards of this game.</summary>
public interface ICouponRewardMapper
{
    /// <summary>Nothing if one of them is unknown to this version: a newer one will know it.</summary>
    List<Drop> MapCouponRewardsToDrop(IReadOnlyList<CouponReward?>? couponRewards);
}

public sealed class CouponRewardMapper(CurrenciesModel currencies, ItemsModel items) : ICouponRewardMapper
{
    public List<Drop> MapCouponRewardsToDrop(IReadOnlyList<CouponReward?>? couponRewards)
    {
        var drops = new List<Drop>();
        foreach (var reward in couponRewards ?? [])
        {
            // An invalid reward is left out and the others still count, unlike one of unknown type
            // below.
            if (reward is not { Quantity: > 0 } || string.IsNullOrWhiteSpace(reward.Type))
            {
                Log.Warning($"CouponRewardMapper: Invalid coupon reward: {reward?.Type} x{reward?.Quantity}");
                continue;
            }

            // Gives up the drops collected so far, so that a coupon isn't paid in part. A caller
            // gets the same empty list if there are no rewards or only invalid ones.
            if (Map(reward.Type.Trim(), reward) is not { } drop) return [];
            drops.Add(drop);
        }

        return drops;
    }

    /// <summary>
    /// Currencies are tried first, so a key that is also an item becomes a currency. UseGpsValue
    /// has an effect on currencies only.
    /// </summary>
    Drop? Map(string key, CouponReward reward)
    {
        // A float holds whole numbers exactly up to 16,777,216, so 16,777,217 loses its last one.
        // Items below use the long itself.
        BigDouble quantity = (float)reward.Quantity;
        if (currencies.TryGet(key, out _))
        {
            var def = new CurrencyDropDef { type = "currency", currency = key, amount = quantity, gpsCoefficient = reward.UseGpsValue ? quantity : null };
            return Drop.BigDouble("currency", key, reward.UseGpsValue ? def.TryGetAmountWithGps(currencies) : quantity);
        }

        if (key is "exp" or "experience" or "Experience") return Drop.BigDouble("exp", "experience", quantity);
        // An item count is an int, so 3,000,000,000 is cut to 2,147,483,647 and can't wrap into a
        // negative number.
        if (items.ItemDefs.Any(item => item.key == key)) return Drop.Int("item", key, (int)Math.Min(reward.Quantity, int.MaxValue));
        Log.Information($"CouponRewardMapper: Unknown reward type '{key}', its coupon waits for a newer version");
        return null;
    }
}
