/*
 * Decides whether the player may or must update, and carries that decision to whoever shows it.
 * Check finds the service address through Configuration, starts Ask and waits for it or for the
 * timeout. Ask queries the service and, if the answer calls for it, a remote flag; isLate tells it
 * whether to return its decision or to store it in Preferences. Without a fresh decision Check
 * takes the stored one, and it clears the store each time it gets that far. ForceUpdateContext
 * holds the result and accepts only the choices that fit it.
 */
using System.Globalization;
using System.Text.Json;

namespace Grellix.Framework;

/// <summary>
/// Stored decisions hold these as numbers, JsonSerializer's default for enums, so a changed value
/// would give a kept answer another meaning.
/// </summary>
public enum UpdateRequirement
{
    None = 0,
    Optional = 1,
    Mandatory = 2,
}

/// <summary>Asks the publisher's service whether this version may still be played. The start waits six seconds at most; a later answer counts next time.</summary>
public sealed class ForceUpdate(IPylonKit kit, PylonAnalytics analytics, string appVersion)
{
    const float TIMEOUT = 6;
    const string PersistedDataKey = "pw_service_force_update_persisted_data";
    const string LastShowTimeKey = "pw_service_force_update_last_show_time";

    static readonly IReadOnlyDictionary<string, object> nothing = new Dictionary<string, object>();

    /// <summary>
    /// Set by Ask as it moves on and read by Check at the timeout, only to name the side that was
    /// slow.
    /// </summary>
    Phase phase;

    enum Phase
    {
        GameServer,
        Kestrol,
        Finished,
    }

    static DateTimeOffset Now => new DateTimeOffset(Clock.UtcNow).ToLocalTime();

    static DateTimeOffset LastShowTime
    {
        // If nothing readable is stored, MinValue puts the last offer centuries back, so no
        // ordinary cooldown holds back the first one.
        get => DateTimeOffset.TryParse(Preferences.Get(LastShowTimeKey, ""), CultureInfo.InvariantCulture, out var time) ? time : DateTimeOffset.MinValue;
        set => Preferences.Set(LastShowTimeKey, value.ToString("O", CultureInfo.InvariantCulture));
    }

    public async Task<ForceUpdateContext> Check()
    {
        if (Configuration.Find(kit) is not { } configuration)
        {
            analytics.LogEvent("noGameServicesUrl", nothing);
            return new ForceUpdateContext(analytics, UpdateRequirement.None, 0, null);
        }

        var isLate = false;
        // Find returns only configurations with a non-empty gameServicesUrl, hence the "!". The
        // lambda reads isLate when Ask has its decision, not now, so the change made after a
        // timeout reaches it.
        var check = Ask(configuration.gameServicesUrl!, () => isLate);
        await Task.WhenAny(check, Wait.UnscaledSeconds(TIMEOUT).AsTask());
        if (!check.IsCompleted)
        {
            isLate = true;
            analytics.LogEvent(phase == Phase.GameServer ? "gameServerTimeout" : "kestrolTimeout", nothing);
            check.Forget();
        }

        // Null after a timeout, but also when the service gave no usable answer; both lead to the
        // stored decision. An exception from Ask surfaces at this await, since WhenAny doesn't
        // throw it.
        var fresh = check.IsCompleted ? await check : null;
        var data = fresh ?? ReadPersisted();
        // A stored decision counts for one start only. An Ask that is still running can write a
        // new one after this.
        Preferences.Delete(PersistedDataKey);
        if (data is null) return new ForceUpdateContext(analytics, UpdateRequirement.None, 0, null);

        if (data.updateRequirement != UpdateRequirement.None) LastShowTime = Now;
        analytics.LogEvent("forceUpdateResponse", new Dictionary<string, object>
        {
            ["updateRequirement"] = data.updateRequirement.ToString(),
            ["updateType"] = data.updateType.ToString(),
            ["cooldownHours"] = data.cooldownHours,
            ["applySegmentation"] = data.applySegmentation,
            ["enableForceUpdate"] = data.isForceUpdateEnabled,
            ["cached"] = fresh is null,
        });
        return new ForceUpdateContext(analytics, data.updateRequirement, data.cooldownHours, configuration.storePageUrl);
    }

    async Task<Decision?> Ask(string serviceUrl, Func<bool> isLate)
    {
        phase = Phase.GameServer;
        if (await new ForceUpdateService(serviceUrl, appVersion, analytics).CheckForceUpdate() is not { } response) return null;

        phase = Phase.Kestrol;
        var isEnabled = !response.ApplySegmentation || await IsEnabledRemotely();
        // With a cooldown of 24 hours, an optional update last offered 5 hours ago becomes None
        // and one offered 30 hours ago stays Optional; a mandatory one ignores the cooldown. A
        // stored decision keeps this result and isn't weighed again when it is read.
        var requirement = isEnabled ? DetermineUpdateType(response) : UpdateRequirement.None;
        phase = Phase.Finished;
        var decision = new Decision(appVersion, requirement, response.UpdateType, response.CooldownHours, response.ApplySegmentation, isEnabled);
        if (!isLate()) return decision;
        Preferences.Set(PersistedDataKey, JsonSerializer.Serialize(decision));
        return null;
    }

    async Task<bool> IsEnabledRemotely()
    {
        // This limit counts from here, not from the start of Check: if the service answers after 4
        // seconds, the flag may be awaited until second 10, while Check has gone on at 6. At the
        // limit the value is read as it then stands.
        var deadline = Clock.UnscaledTime + TIMEOUT;
        await Wait.Until(() => kit.IsRemoteFetchComplete || Clock.UnscaledTime >= deadline);
        return analytics.GetStringValue("enableForceUpdate") is var value && (value == "1" || value.Equals("true", StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>An optional update is offered again only after a while.</summary>
    static UpdateRequirement DetermineUpdateType(ForceUpdateResponse response) =>
        response.UpdateType == UpdateRequirement.Optional && (Now - LastShowTime).TotalHours < response.CooldownHours ? UpdateRequirement.None : response.UpdateType;

    /// <summary>A late answer to the last start, if that was of this version.</summary>
    Decision? ReadPersisted()
    {
        try
        {
            return Preferences.Get(PersistedDataKey, "") is { Length: > 0 } text && JsonSerializer.Deserialize<Decision>(text) is { } data && data.appVersion == appVersion ? data : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>What was decided, also as it is kept for the next start.</summary>
    sealed record Decision(
        string appVersion, UpdateRequirement updateRequirement, UpdateRequirement updateType, int cooldownHours, bool applySegmentation, bool isForceUpdateEnabled);

    /// <param name="gameServicesUrl">The service that knows the newest version.</param>
    /// <param name="storePageUrl">Where the player gets it.</param>
    sealed record Configuration(string? gameServicesUrl, string? storePageUrl)
    {
        /// <summary>
        /// Tried in this order; an entry that is absent, unreadable or without gameServicesUrl
        /// gives way to the next.
        /// </summary>
        static readonly string[] services = ["global", "gameServices", "additionalConfig"];

        /// <summary>The first configuration that names the service.</summary>
        public static Configuration? Find(IPylonKit kit)
        {
            foreach (var service in services)
            {
                try
                {
                    if (kit.GetConfiguration(service) is not { } text || JsonSerializer.Deserialize<Configuration>(text) is not { gameServicesUrl.Length: > 0 } found) continue;
                    Log.Information($"ForceUpdate: using configuration from '{service}'");
                    return found;
                }
                catch (JsonException exception)
                {
                    Log.Error($"ForceUpdate: the configuration '{service}' can't be read: {exception.Message}");
                }
            }

            return null;
        }
    }
}

/// <summary>What the player has to be told about updates.</summary>
/// <param name="analytics">Hears what he chooses.</param>
/// <param name="updateRequirement">Whether he may or must update.</param>
/// <param name="cooldownHours">How long an optional update then rests.</param>
/// <param name="storePage">Where he gets it.</param>
public sealed class ForceUpdateContext(PylonAnalytics analytics, UpdateRequirement updateRequirement, int cooldownHours, string? storePage)
{
    public UpdateRequirement UpdateRequirement => updateRequirement;

    public string? StorePage => storePage;

    public void ReportUpdateSelected() => Report("Update", updateRequirement != UpdateRequirement.None);

    public void ReportLaterSelected() => Report("Later", updateRequirement == UpdateRequirement.Optional);

    public void ReportExitSelected() => Report("Exit", updateRequirement != UpdateRequirement.None);

    /// <summary>
    /// Update and Exit need a requirement other than None, Later needs Optional; a choice that
    /// doesn't fit throws before anything is logged.
    /// </summary>
    void Report(string choice, bool isPossible)
    {
        if (!isPossible) throw new InvalidOperationException($"Unexpected selection \"{choice.ToLowerInvariant()}\" for update type \"{updateRequirement}\"");
        analytics.LogEvent("forceUpdatePopup", new Dictionary<string, object>
        {
            ["updateType"] = updateRequirement.ToString(),
            ["cooldownHours"] = cooldownHours,
            ["userChoice"] = choice,
        });
    }
}
