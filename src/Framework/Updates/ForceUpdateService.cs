/*
 * Asks a web service about one version of the application and turns the reply into a
 * ForceUpdateResponse. CheckForceUpdate builds the address, Get fetches it and turns the listed
 * network failures into code 0, and Read parses the payload. A failure handled here ends as null,
 * with one analytics event for no reply and another for an unusable one.
 */
using System.Text;
using System.Text.Json;

namespace Grellix.Framework;

/// <param name="ApplySegmentation">The update also depends on a remote value of the publisher's kit.</param>
/// <param name="UpdateType">What the service wants.</param>
/// <param name="CooldownHours">Hours before an optional update is offered again.</param>
public sealed record ForceUpdateResponse(bool ApplySegmentation, UpdateRequirement UpdateType, int CooldownHours);

/// <summary>The web service that knows which versions are out of date.</summary>
sealed class ForceUpdateService(string serviceUrl, string appVersion, PylonAnalytics analytics)
{
    const string Store = "google";

    /// <summary>
    /// One client serves all requests, so connections can be reused. A body over 1 &lt;&lt; 20 =
    /// 1,048,576 bytes makes GetAsync throw HttpRequestException, which Get turns into code 0.
    /// </summary>
    static readonly HttpClient client = new() { MaxResponseContentBufferSize = 1 << 20 };

    /// <summary>Nothing if there was no usable answer.</summary>
    public async Task<ForceUpdateResponse?> CheckForceUpdate()
    {
        var address = $"{serviceUrl.TrimEnd('/')}/v1/update/status?bundleId={Uri.EscapeDataString(Host.Identifier)}&version={Uri.EscapeDataString(appVersion)}&store={Store}";
        Log.Information($"ForceUpdate: Making request to {address}");
        var (code, payload) = await Get(address);
        if (code == 0)
        {
            analytics.LogEvent("failedToSendRequest", new Dictionary<string, object> { ["request"] = address });
            return null;
        }

        // Both must hold: a 200 with broken JSON or an unknown updateType is reported as invalid,
        // just like a 500.
        if (code == 200 && Read(payload) is { } response)
        {
            Log.Information($"ForceUpdate: segmentation={response.ApplySegmentation}; updateType={response.UpdateType}; cooldown={response.CooldownHours}");
            return response;
        }

        analytics.LogEvent("invalidForceUpdateResponse", new Dictionary<string, object> { ["request"] = address, ["response"] = payload, ["responseCode"] = code });
        Log.Error($"ForceUpdate: unexpected response in check-update; {code} {payload}");
        return null;
    }

    /// <summary>The code is 0 if there was no answer at all.</summary>
    static async Task<(int Code, string Payload)> Get(string address)
    {
        try
        {
            using var response = await client.GetAsync(address);
            return ((int)response.StatusCode, Encoding.UTF8.GetString(await response.Content.ReadAsByteArrayAsync()));
        }
        catch (Exception exception) when (exception is HttpRequestException or OperationCanceledException or InvalidOperationException or UriFormatException or NotSupportedException)
        {
            Log.Error($"ForceUpdate: no answer from {address}: {exception.Message}");
            return (0, "");
        }
    }

    static ForceUpdateResponse? Read(string payload)
    {
        try
        {
            // A missing useSegmentation is read as false and a missing cooldownHours as 0, with
            // which an optional update is offered at every start; a missing updateType makes the
            // whole answer void.
            return JsonSerializer.Deserialize<Answer>(payload) is { } answer && TypeOf(answer.updateType) is { } type
                ? new ForceUpdateResponse(answer.useSegmentation, type, answer.cooldownHours)
                : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    static UpdateRequirement? TypeOf(string? text) => text?.ToLowerInvariant() switch
    {
        "none" => UpdateRequirement.None,
        "optional" => UpdateRequirement.Optional,
        "mandatory" => UpdateRequirement.Mandatory,
        _ => null,
    };

    /// <summary>
    /// JsonSerializer matches names with their case by default, so these must be spelt as in the
    /// service's JSON.
    /// </summary>
    sealed record Answer(bool useSegmentation, string? updateType, int cooldownHours);
}
