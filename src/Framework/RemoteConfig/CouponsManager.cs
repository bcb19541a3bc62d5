using System.Globalization;
using System.Text.Json;

namespace Grellix.Framework;

/// <summary>Knows the installation id, which is also the player's id, and reads coupons out of remote values.</summary>
public sealed class CouponsManager
{
    /// <summary>Stands for an id that hasn't arrived yet.</summary>
    public const string DefaultInstallationId = "None...";

    const string InstallationIdSaveKey = "InstallationIdSaveKey";
    const string UsedCouponsIdSaveKey = "UsedCouponsIdSaveKey";
    const string CouponsConfigsKey = "Coupon_all_param";

    [ThreadStatic] static CouponsManager? instance;

    readonly List<int> alreadyUsedCoupons = [];
    Action<string>? firebaseIdCallback;

    public static CouponsManager Instance => instance ??= new();

    /// <summary>The coupons of the last reading that can still be redeemed.</summary>
    public List<RemoteConfigCouponsRoot> CouponDatas { get; } = [];

    public string GetInstallationId() => Preferences.Get(InstallationIdSaveKey, DefaultInstallationId);

    public void SetInstallationId(string id)
    {
        Preferences.Set(InstallationIdSaveKey, id);
        Preferences.Save();
        var callback = firebaseIdCallback;
        firebaseIdCallback = null;
        callback?.Invoke(id);
    }

    /// <summary>Hands out the id now or as soon as it arrives. Only the last who waits gets it then.</summary>
    public void RegisterFirebaseIdCallback(Action<string> callback)
    {
        if (GetInstallationId() is not DefaultInstallationId and var id) callback(id);
        else firebaseIdCallback = callback;
    }

    public void CopyInstallationId() => Host.Clipboard = GetInstallationId();

    public void SetCouponsConfigData(Func<string, string?> getRemoteConfigValue)
    {
        CouponDatas.Clear();
        LoadUsedCouponsId();
        if (!TryRead<RemoteConfigCouponsAll>(CouponsConfigsKey, getRemoteConfigValue(CouponsConfigsKey), out var all)) return;
        foreach (var name in all.param_names ?? []) SetCoupons(name, getRemoteConfigValue(name));
    }

    public void SetUsedCouponsId(int id)
    {
        LoadUsedCouponsId(); // those of earlier starts must not get lost
        if (alreadyUsedCoupons.Contains(id)) return;
        alreadyUsedCoupons.Add(id);
        Preferences.Set(UsedCouponsIdSaveKey, string.Join(',', alreadyUsedCoupons));
        Preferences.Save();
    }

    void LoadUsedCouponsId()
    {
        alreadyUsedCoupons.Clear();
        foreach (var part in Preferences.Get(UsedCouponsIdSaveKey, "").Split(','))
            if (int.TryParse(part, CultureInfo.InvariantCulture, out var id))
                alreadyUsedCoupons.Add(id);
    }

    void SetCoupons(string name, string? text)
    {
        if (!TryRead<RemoteConfigCouponsRoot>(name, text, out var coupon)) return;
        if (alreadyUsedCoupons.Contains(coupon.couponID)) Log.Error($"Coupon {coupon.couponID} has been used");
        else if (!DateTime.TryParse(coupon.expiryDate, CultureInfo.CurrentCulture, DateTimeStyles.AssumeLocal, out var expiry))
            Log.Error($"Coupon {coupon.couponID} has no valid expiry date");
        else if (expiry < Clock.UtcNow.ToLocalTime()) Log.Error($"Coupon {coupon.couponID} has expired");
        else CouponDatas.Add(coupon);
    }

    /// <summary>Logs no content: who reads the log must not redeem coupons.</summary>
    static bool TryRead<T>(string key, string? text, [System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out T? value) where T : class
    {
        value = null;
        if (string.IsNullOrEmpty(text)) return false;
        try
        {
            value = JsonSerializer.Deserialize<T>(text);
        }
        catch (JsonException exception)
        {
            Log.Error($"The remote value '{key}' is damaged at {exception.Path}");
        }

        return value is not null;
    }
}

/// <summary>Names the remote values that hold a coupon each.</summary>
public sealed record RemoteConfigCouponsAll(List<string>? param_names);

public sealed record RemoteConfigCouponsRoot(string? couponType, string? expiryDate, int couponID, List<RemoteConfigCouponsReward>? rewards, string? deepLinkKey);

public sealed record RemoteConfigCouponsReward(string? rewardType, int rewardValue);
