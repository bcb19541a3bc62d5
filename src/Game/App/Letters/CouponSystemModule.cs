using System.Security.Cryptography;

namespace Grellix.Game;

/// <summary>
/// Says who answers letters: a stand-in on this computer, or the service whose address stands in "services.json".
/// What the game shares with a stand-in is drawn anew for each run and written nowhere.
/// </summary>
sealed class PostOffice
{
    readonly LocalServices services;
    readonly LocalPost local;
    readonly string secret = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(32));

    public PostOffice(LocalServices services)
    {
        this.services = services;
        local = new LocalPost(secret);
    }

    public ApiConfiguration Coupons => Address("coupons", "baseUrl") is { } address
        ? new ApiConfiguration { BaseUrl = address, ApiSecret = services.Get("coupons", "apiSecret") }
        : new ApiConfiguration { BaseUrl = LocalPost.CouponsAddress, ApiSecret = secret };

    public IWebCarrier CouponsCarrier => CarrierTo(Address("coupons", "baseUrl"));

    public PartnerConfiguration Partner => Address("partner", "partnerUrl") is { } address
        ? new PartnerConfiguration { PartnerUrl = address.TrimEnd('/'), AppToken = services.Get("partner", "appToken") ?? "", PromoId = services.Get("partner", "promoId") ?? "" }
        : new PartnerConfiguration { PartnerUrl = LocalPost.FriendAddress, AppToken = secret, PromoId = secret, IsOutside = false };

    public IWebCarrier PartnerCarrier => CarrierTo(Address("partner", "partnerUrl"));

    IWebCarrier CarrierTo(string? address) => address is null ? local : new NetworkCarrier();

    string? Address(string service, string key) => services.Get(service, key) is { Length: > 0 } address ? address : null;
}

/// <summary>Coupons: the client of their service, and what turns them into rewards.</summary>
sealed class CouponSystemModule(ApiConfiguration config, IWebCarrier carrier) : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.Provides<IHttpApiService>();
        module.Provides<ICouponService>();
        module.Provides<ICouponRewardMapper>();
    }

    public override async Task Install(Resolver resolver)
    {
        var api = new HttpApiService(config, carrier);
        resolver.Register<IHttpApiService>().To(api);
        resolver.Register<ICouponService>().To(new CouponService(api));
        await resolver.Register<ICouponRewardMapper>().ToAsync<CouponRewardMapper>();
    }
}
