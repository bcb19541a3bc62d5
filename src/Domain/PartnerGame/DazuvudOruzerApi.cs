using System.Globalization;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Grellix.Domain;

/// <summary>What the partner's service knows of the player.</summary>
public sealed record DazuvudOruzerUser
{
    [JsonPropertyName("clientToken")] public string ClientToken { get; init => field = value ?? ""; } = "";

    /// <summary>A promo code can be had.</summary>
    [JsonPropertyName("hasCode")] public bool HasCode { get; init; }

    /// <summary>How far the player is, in the steps that the service counts in.</summary>
    [JsonPropertyName("eventsCount")] public int EventsCount { get; init; }

    [JsonPropertyName("eventsTotal")] public int EventsTotal { get; init; }

    /// <summary>Codes that were handed out.</summary>
    [JsonPropertyName("promoCodesCount")] public int PromoCodesCount { get; init; }

    [JsonPropertyName("promoCodesTotal")] public int PromoCodesTotal { get; init; }

    /// <summary>In hand until it is redeemed.</summary>
    [JsonPropertyName("promoCode")] public string PromoCode { get; init => field = value ?? ""; } = "";

    /// <summary>The last request was answered.</summary>
    [JsonIgnore] public bool HasInternet { get; init; }
}

/// <summary>Where the partner is, and how often he may be asked.</summary>
public sealed record PartnerConfiguration
{
    /// <summary>Of all calls.</summary>
    public string PartnerUrl { get; init; } = "";

    /// <summary>Tells him which game asks.</summary>
    public string AppToken { get; init; } = "";

    /// <summary>Names the promotion.</summary>
    public string PromoId { get; init; } = "";

    /// <summary>He is another game, where codes are redeemed. Otherwise he is acted on this computer.</summary>
    public bool IsOutside { get; init; } = true;

    /// <summary>An older login is made again.</summary>
    public int ExpireTimeInSeconds { get; init; } = 10;

    /// <summary>Seconds between two reports of progress, and after a login.</summary>
    public float RegisterEventTimeout { get; init; } = 30;
}

/// <summary>The client of the partner's service. Each call returns at once. When it is answered, what is known of the player has changed, and whoever asked is called.</summary>
public sealed class DazuvudOruzerApi(PartnerConfiguration config, IWebCarrier carrier)
{
    const string TokenFile = "partner-token";

    readonly PlayerPrefString tokenTime = new("timeStamp");

    string userID = "", clientOrigin = "";
    string? clientToken;
    double registerAgainAt;
    bool isLoggingIn, isCreating, isRedeeming;

    /// <summary>One request waits for the other. If an older answer came last, a fifth that was just counted would be forgotten.</summary>
    Task last = Task.CompletedTask;

    public DazuvudOruzerUser User { get; private set; } = new();

    public bool IsOutside => config.IsOutside;

    /// <summary>Until progress can be reported again.</summary>
    public float CurrentRegisterEventTimeout => (float)Math.Max(0, registerAgainAt - Clock.Time);

    bool IsLoggedIn => StoredToken.Length > 0;

    bool IsExpired => !DateTime.TryParse(tokenTime.Value, CultureInfo.InvariantCulture, DateTimeStyles.RoundtripKind, out var time)
        || (Clock.UtcNow - time).Duration() > TimeSpan.FromSeconds(config.ExpireTimeInSeconds);

    string StoredToken => clientToken ??= ReadToken();

    public void LoginClient(string userId, string origin, Action? responseCallback = null)
    {
        (userID, clientOrigin) = (userId, origin);
        if (isLoggingIn) return;
        if (IsLoggedIn && !IsExpired)
        {
            User = User with { ClientToken = StoredToken };
            Log.Information("Partner Login Skipped");
            GetClient(responseCallback);
            return;
        }

        isLoggingIn = true;
        registerAgainAt = Clock.Time + config.RegisterEventTimeout;
        Send("login-client", [("appToken", config.AppToken), ("clientOrigin", origin), ("clientId", userId), ("clientVersion", Host.Version)], answer =>
        {
            User = User with { ClientToken = answer.ClientToken };
            StoreToken(answer.ClientToken);
            tokenTime.Value = Clock.UtcNow.ToString("O", CultureInfo.InvariantCulture);
        }, responseCallback, () => isLoggingIn = false).Forget();
    }

    public void GetClient(Action? responseCallback = null) => SendAuthorised("get-client", [], UpdateUser, responseCallback);

    /// <summary>Reports progress. Too early it does nothing, and the caller tries again.</summary>
    public void RegisterEvent(Action? responseCallback = null)
    {
        if (CurrentRegisterEventTimeout > 0) return;
        registerAgainAt = Clock.Time + config.RegisterEventTimeout;
        SendAuthorised("register-event", [("eventId", "partner-game-1"), ("eventOrigin", "undefined")], UpdateUser, responseCallback);
    }

    /// <summary>Asks for a code, unless one is in hand or on its way.</summary>
    public void CreateCode(Action? responseCallback = null)
    {
        if (isCreating || User.PromoCode.Length > 0) return;
        isCreating = true;
        SendAuthorised("create-code", [], answer => User = User with
        {
            PromoCode = answer.PromoCode,
            EventsCount = answer.EventsCount,
            EventsTotal = answer.EventsTotal,
            PromoCodesCount = answer.PromoCodesCount,
            PromoCodesTotal = answer.PromoCodesTotal,
        }, responseCallback, () => isCreating = false);
    }

    /// <summary>Redeems the code in hand, once.</summary>
    public void RedeemCode(Action? responseCallback = null)
    {
        if (isRedeeming || User.PromoCode.Length == 0) return;
        isRedeeming = true;
        Redeem().Forget();

        async Task Redeem()
        {
            var request = new WebRequest("GET", $"{config.PartnerUrl}/apply-promo?promoCode={Uri.EscapeDataString(User.PromoCode)}");
            var answer = await WebWork.Run(() => carrier.Send(request));
            isRedeeming = false;
            Log.Information($"Partner: apply-promo answered {answer.Status}");
            // A code that he doesn't know was redeemed before, and only his answer got lost. Kept, it would be in the way of the next one.
            if (answer.IsSuccess || answer.Status is 400 or 404 or 410) User = User with { PromoCode = "", HasCode = false };
            responseCallback?.Invoke();
        }
    }

    /// <summary>The next login is a new one.</summary>
    public void ClearClientTokenCache() => tokenTime.Value = "";

    void UpdateUser(DazuvudOruzerUser answer) => User = answer with { ClientToken = User.ClientToken, PromoCode = User.PromoCode };

    void SendAuthorised(string call, List<(string Name, string Value)> fields, Action<DazuvudOruzerUser> take, Action? responseCallback, Action? end = null)
    {
        if (User.ClientToken.Length == 0)
        {
            end?.Invoke();
            LoginClient(userID, clientOrigin);
            return;
        }

        Send(call, [("promoId", config.PromoId), .. fields], take, responseCallback, end, User.ClientToken).Forget();
    }

    async Task Send(string call, List<(string Name, string Value)> fields, Action<DazuvudOruzerUser> take, Action? responseCallback, Action? end, string? token = null)
    {
        var before = last;
        var sending = WebWork.Run(async () =>
        {
            await before.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            var answer = await carrier.Send(new WebRequest("POST", $"{config.PartnerUrl}/{call}")
            {
                Headers = token is null ? [] : [("Authorization", $"Bearer {token}")],
                ContentType = "application/x-www-form-urlencoded",
                Body = string.Join('&', fields.Select(static field => $"{field.Name}={Uri.EscapeDataString(field.Value)}")),
            });
            return (answer, answer.IsSuccess ? Read<DazuvudOruzerUser>(answer.Body) : null, answer.IsSuccess ? null : Read<DazuvudOruzerErrors>(answer.Body));
        });
        last = sending;
        var (answer, user, error) = await sending;
        end?.Invoke();
        if (user is not null)
        {
            take(user);
            User = User with { HasInternet = true };
            responseCallback?.Invoke();
        }
        else if (answer.Status == 0)
        {
            User = User with { HasInternet = false };
            responseCallback?.Invoke();
        }
        else
        {
            if (error?.error_code?.Trim() != "Unauthorized" || token is null || token != User.ClientToken) // a refused login isn't tried again
            {
                Log.Warning($"Partner: {call} answered {answer.Status} {error?.error_code}");
                return;
            }

            Log.Information("Logging again");
            User = User with { ClientToken = "" };
            StoreToken("");
            LoginClient(userID, clientOrigin, responseCallback);
        }
    }

    static T? Read<T>(string json) where T : class
    {
        try
        {
            return JsonSerializer.Deserialize<T>(json);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    static string ReadToken()
    {
        try
        {
            return PlayerData.IsOpen && PlayerData.Read(PlayerData.PathOf(TokenFile)) is { } bytes ? Encoding.UTF8.GetString(bytes) : "";
        }
        catch (IOException exception)
        {
            Log.Exception(exception, "The partner's token can't be read");
            return "";
        }
    }

    /// <summary>Only the player can read the file. Half a token is refused, and a new one comes.</summary>
    void StoreToken(string token)
    {
        clientToken = token;
        if (!PlayerData.IsOpen) return;
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            PlayerData.Guard(() =>
            {
                using var file = new FileStream(PlayerData.PathOf(TokenFile), options);
                file.Write(Encoding.UTF8.GetBytes(token));
            });
        }
        catch (IOException exception)
        {
            Log.Exception(exception, "The partner's token can't be written");
        }
    }

    sealed record DazuvudOruzerErrors(string? error_code, string? error_message);
}
