/*
 * Talks to the coupon service: fetches the coupons of an installation and claims several at once.
 * Both public calls hand ExecuteWithRetry an operation, which runs on WebWork, builds its request
 * and passes it to Send. Send adds the headers and the signature and turns a failed answer into an
 * EngineWebRequestException, whose status decides about another attempt. When the attempts are
 * used up or an error isn't worth one, the caller gets a fallback value instead of an exception.
 * ApiConfiguration limits timeout, attempts and delay as they are set, so the rest relies on their
 * ranges.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Grellix.Domain;

/// <summary>Where the coupon service is, and how patient the game is with it.</summary>
public sealed record ApiConfiguration
{
    /// <summary>With or without a path, never with a slash at its end.</summary>
    public string? BaseUrl { get; init => field = value?.TrimEnd('/'); }

    /// <summary>Signs the requests, and stands in them: so it never stands in content, code or log.</summary>
    public string? ApiSecret { get; init; }

    public string? DevelopmentUrl { get; init => field = value?.TrimEnd('/'); } = "http://localhost:3001";

    public bool UseDevelopmentUrl { get; init; }

    /// <summary>
    /// What is outside is moved to the nearer end: 0 becomes 5 and 300 becomes 120.
    /// </summary>
    public int RequestTimeoutSeconds { get; init => field = Math.Clamp(value, 5, 120); } = 30;

    /// <summary>The first one counts.</summary>
    public int MaxRetryAttempts { get; init => field = Math.Clamp(value, 1, 10); } = 3;

    /// <summary>Before the second attempt. Each later wait is longer by the same.</summary>
    public float RetryDelaySeconds { get; init => field = Math.Clamp(value, 0.1f, 10); } = 1;

    /// <summary>
    /// If the chosen address isn't set, the result is empty and the other address doesn't step in.
    /// </summary>
    public string GetApiUrl() => (UseDevelopmentUrl ? DevelopmentUrl : BaseUrl) ?? "";
}

/// <summary>A request that failed.</summary>
public sealed class EngineWebRequestException : Exception
{
    /// <summary>
    /// Takes over the status of the answer, by which ShouldRetry decides.
    /// </summary>
    public EngineWebRequestException(WebAnswer answer) : base($"Request failed with status {answer.Status}: {answer.Error}") =>
        (ResponseCode, Error) = (answer.Status, answer.Error);

    public EngineWebRequestException(string message) : base(message)
    {
    }

    public EngineWebRequestException(string message, Exception inner) : base(message, inner)
    {
    }

    /// <summary>0 if there was no answer.</summary>
    public long ResponseCode { get; }

    public string? Error { get; }
}

/// <summary>The web service that keeps coupons for each installation of the game.</summary>
public interface IHttpApiService
{
    /// <summary>All of them, claimed and expired ones too. None if there is no answer.</summary>
    Task<List<CouponModel>> GetUserCoupons(string installationId);

    Task<BatchClaimResult> ClaimMultipleCoupons(string installationId, IReadOnlyList<string>? couponCodes);
}

/// <summary>Signs and sends the requests, and tries again what may pass. All of it happens beside the main thread: the first signature alone takes longer than a frame.</summary>
public sealed class HttpApiService : IHttpApiService
{
    /// <summary>
    /// Stands in the address of both requests and in the path that Send signs. A request to another
    /// endpoint needs its own path for the signature, too.
    /// </summary>
    const string USER_COUPONS_ENDPOINT = "/gameUserCoupons";

    readonly ApiConfiguration config;
    readonly IWebCarrier carrier;

    public HttpApiService(ApiConfiguration config, IWebCarrier carrier)
    {
        ArgumentNullException.ThrowIfNull(config);
        (this.config, this.carrier) = (config, carrier);
        Log.Information($"HttpApiService initialized with baseUrl: '{config.GetApiUrl()}'");
        if (string.IsNullOrEmpty(config.ApiSecret)) Log.Warning("HttpApiService: API Secret is not configured. Secure authentication will not work.");
    }

    public Task<List<CouponModel>> GetUserCoupons(string installationId)
    {
        Log.Information("HttpApiService: Fetching coupons");
        // The whole request is built inside the operation, so a later attempt gets a fresh
        // timestamp and signature, and an error while building it also ends in the fallback.
        return ExecuteWithRetry(async () =>
        {
            var address = $"{config.GetApiUrl()}{USER_COUPONS_ENDPOINT}?installationId={Uri.EscapeDataString(installationId)}";
            var coupons = ReadCoupons(await Send(new WebRequest("GET", address), installationId));
            Log.Information($"HttpApiService: Parsed {coupons.Count} coupons");
            return coupons;
        }, []);
    }

    public async Task<BatchClaimResult> ClaimMultipleCoupons(string installationId, IReadOnlyList<string>? couponCodes)
    {
        // Nothing to claim gives an empty result without a request.
        if (couponCodes is not { Count: > 0 }) return new BatchClaimResult();
        Log.Information($"HttpApiService: Batch claiming {couponCodes.Count} coupons");
        return await ExecuteWithRetry(async () =>
        {
            // The names of these members become the names in the JSON, so renaming the variable or
            // parameter changes what is sent.
            var body = JsonSerializer.Serialize(new { installationId, action = "batch-claim", couponCodes });
            var answer = await Send(new WebRequest("POST", config.GetApiUrl() + USER_COUPONS_ENDPOINT) { Body = body }, installationId);
            // A body of JSON null deserializes to null. The exception makes that a failure, which
            // ends in the fallback without another attempt.
            var result = JsonSerializer.Deserialize<BatchClaimResult>(answer) ?? throw new JsonException("The answer is empty");
            Log.Information($"HttpApiService: Successfully processed batch claim. Claimed: {result.TotalClaimed}/{result.TotalRequested}");
            return result;
        }, new BatchClaimResult { TotalRequested = couponCodes.Count });
    }

    /// <summary>What is signed: the address without its host and its question.</summary>
    internal string GetPathForSigning(string endpoint)
    {
        if (!Uri.TryCreate(config.GetApiUrl(), UriKind.Absolute, out var address))
        {
            Log.Error("HttpApiService: Error parsing URL for signing path. Using endpoint as fallback.");
            return endpoint;
        }

        // With a base path of /api the result is /api/gameUserCoupons. Without a path AbsolutePath
        // is a single slash, which has to go, or the endpoint would begin with two.
        return address.AbsolutePath.TrimEnd('/') + endpoint;
    }

    /// <summary>
    /// Joins the parts with bars, takes the HMAC-SHA256 of their UTF-8 bytes with the secret as
    /// key, and writes it as 64 lowercase hex digits. The order of the parts, the bars and the
    /// capitals of the method all change the result, so they are part of the protocol.
    /// </summary>
    internal string GenerateSignature(string method, string path, string timestamp, string installationId)
    {
        var message = Encoding.UTF8.GetBytes($"{method.ToUpperInvariant()}|{path}|{timestamp}|{installationId}");
        return Convert.ToHexStringLower(HMACSHA256.HashData(Encoding.UTF8.GetBytes(config.ApiSecret ?? ""), message));
    }

    async Task<string> Send(WebRequest request, string installationId)
    {
        // Taken once, because the header and the signature must have the same time. The invariant
        // culture keeps the digits independent of the player's language.
        var timestamp = new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds().ToString(CultureInfo.InvariantCulture);
        // The copy keeps method, address and body of the request and replaces its timeout and
        // headers.
        var answer = await carrier.Send(request with
        {
            TimeoutSeconds = config.RequestTimeoutSeconds,
            Headers =
            [
                ("X-Installation-ID", installationId),
                ("X-API-Key", config.ApiSecret ?? ""),
                ("X-Timestamp", timestamp),
                ("X-Signature", GenerateSignature(request.Method, GetPathForSigning(USER_COUPONS_ENDPOINT), timestamp, installationId)),
                ("X-Game-Version", Host.Version),
                ("X-Platform", Host.Platform),
            ],
        });
        // This type of exception is the one that ExecuteWithRetry may answer with another attempt.
        return answer.IsSuccess ? answer.Body : throw new EngineWebRequestException(answer);
    }

    /// <summary>One that can't be read costs itself, not the others.</summary>
    static List<CouponModel> ReadCoupons(string json)
    {
        using var document = JsonDocument.Parse(json);
        if (document.RootElement.ValueKind == JsonValueKind.Null) return [];
        // A readable answer of the wrong shape isn't tried again: the JsonException goes to the
        // general catch in ExecuteWithRetry.
        if (document.RootElement.ValueKind != JsonValueKind.Array) throw new JsonException("The answer isn't a list");

        var coupons = new List<CouponModel>();
        foreach (var element in document.RootElement.EnumerateArray())
        {
            try
            {
                // A null in the list is passed over without a warning.
                if (element.Deserialize<CouponModel>() is { } coupon) coupons.Add(coupon);
            }
            catch (JsonException)
            {
                Log.Warning("HttpApiService: A coupon can't be read and is left out");
            }
        }

        return coupons;
    }

    /// <summary>
    /// Gives the result of the first attempt that succeeds, or fallbackValue. MaxRetryAttempts is
    /// at least 1, so the operation runs at least once and lastError is set whenever the end is
    /// reached.
    /// </summary>
    async Task<T> ExecuteWithRetry<T>(Func<Task<T>> operation, T fallbackValue)
    {
        Exception? lastError = null;
        for (var attempt = 1; attempt <= config.MaxRetryAttempts; attempt++)
        {
            Log.Information($"HttpApiService: Attempt {attempt}/{config.MaxRetryAttempts}");
            try
            {
                // The await has to stay inside the try: returning the bare task would carry its
                // exceptions past both catches.
                return await WebWork.Run(operation);
            }
            catch (EngineWebRequestException exception)
            {
                lastError = exception;
                Log.Warning($"HttpApiService: Network error on attempt {attempt}/{config.MaxRetryAttempts}: {exception.Message}");
                // Leaving on the last attempt spares a wait that no attempt would follow.
                if (!ShouldRetry(exception) || attempt == config.MaxRetryAttempts) break;
            }
            catch (Exception exception)
            {
                lastError = exception;
                Log.Error($"HttpApiService: Non-retryable error on attempt {attempt}: {exception.Message}");
                break;
            }

            // With 3 attempts and a delay of 1 the waits are 1 and 2 seconds, 3 in all, besides
            // the time that the requests take.
            var wait = config.RetryDelaySeconds * attempt;
            Log.Information($"HttpApiService: Retrying in {wait} seconds...");
            await Wait.Seconds(wait);
        }

        Log.Error($"HttpApiService: All retry attempts failed. Last error: {lastError?.Message}");
        return fallbackValue;
    }

    /// <summary>
    /// Server errors from 500 up, a timeout (408) and too many requests (429) may pass with time. A
    /// refusal such as 400 or 404 would come back the same.
    /// </summary>
    static bool ShouldRetry(EngineWebRequestException error) => error.ResponseCode is > 499 or 408 or 429;
}
