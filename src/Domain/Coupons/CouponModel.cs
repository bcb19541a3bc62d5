using System.Text.Json;
using System.Text.Json.Serialization;

namespace Grellix.Domain;

/// <summary>One coupon, as the service sends it.</summary>
public sealed class CouponModel
{
    [JsonPropertyName("id")] public string? DocumentId { get; set; }

    /// <summary>Claims it.</summary>
    [JsonPropertyName("code")] public string? Code { get; set; }

    [JsonPropertyName("name")] public string? Name { get; set; }

    [JsonPropertyName("claimed")] public bool Claimed { get; set; }

    [JsonPropertyName("claimedAt"), JsonConverter(typeof(ClaimTime))] public DateTime ClaimedAt { get; set; } = DateTime.UnixEpoch;

    [JsonPropertyName("expires")] public DateTime Expires { get; set; }

    [JsonPropertyName("rewards")] public List<CouponReward?>? Rewards { get; set; } = [];

    /// <summary>A key of the texts, or what somebody has written.</summary>
    [JsonPropertyName("message")] public string? Message { get; set; }

    [JsonPropertyName("deeplink")] public string? Deeplink { get; set; }

    [JsonPropertyName("createdAt")] public DateTime CreatedAt { get; set; }

    [JsonPropertyName("couponSetupId")] public string? CouponSetupId { get; set; }

    /// <summary>A time without a zone is one of UTC, wherever the player lives.</summary>
    [JsonIgnore] public bool IsExpired => (Expires.Kind == DateTimeKind.Local ? Expires.ToUniversalTime() : Expires) < Clock.UtcNow;

    [JsonIgnore] public bool CanBeClaimed => !Claimed && !IsExpired;

    [JsonIgnore] public bool HasBeenClaimed => Claimed && ClaimedAt > DateTime.UnixEpoch;

    /// <summary>What wasn't claimed has no time.</summary>
    sealed class ClaimTime : JsonConverter<DateTime>
    {
        public override bool HandleNull => true;

        public override DateTime Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.TokenType == JsonTokenType.Null ? DateTime.UnixEpoch : reader.GetDateTime().ToUniversalTime();

        public override void Write(Utf8JsonWriter writer, DateTime value, JsonSerializerOptions options) => writer.WriteStringValue(value);
    }
}

/// <summary>So much of something.</summary>
public sealed class CouponReward
{
    public CouponReward()
    {
    }

    public CouponReward(string type, long quantity, bool useGpsValue = false) => (Type, Quantity, UseGpsValue) = (type, quantity, useGpsValue);

    /// <summary>A currency, an item, or a word for experience.</summary>
    [JsonPropertyName("type")] public string? Type { get; set; }

    [JsonPropertyName("quantity"), JsonConverter(typeof(WholeNumber))] public long Quantity { get; set; }

    /// <summary>The quantity counts minutes of income.</summary>
    [JsonPropertyName("useGpsValue")] public bool UseGpsValue { get; set; }

    /// <summary>What is too large is cut, and so is what stands behind the point.</summary>
    sealed class WholeNumber : JsonConverter<long>
    {
        public override long Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.TryGetInt64(out var whole) ? whole : (long)Math.Clamp(reader.GetDouble(), long.MinValue, long.MaxValue);

        public override void Write(Utf8JsonWriter writer, long value, JsonSerializerOptions options) => writer.WriteNumberValue(value);
    }
}

/// <summary>What became of several claims.</summary>
public sealed class BatchClaimResult
{
    [JsonPropertyName("totalRequested")] public int TotalRequested { get; set; }

    [JsonPropertyName("totalClaimed")] public int TotalClaimed { get; set; }

    [JsonPropertyName("totalFailed")] public int TotalFailed { get; set; }

    [JsonPropertyName("results")] public List<CouponClaimResult> Results { get; set => field = value ?? []; } = [];
}

public sealed class CouponClaimResult
{
    [JsonPropertyName("couponCode")] public string? CouponCode { get; set; }

    [JsonPropertyName("success")] public bool Success { get; set; }

    [JsonPropertyName("coupon")] public CouponModel? Coupon { get; set; }

    [JsonPropertyName("error")] public string? Error { get; set; }

    /// <summary>Of the result.</summary>
    [JsonPropertyName("code")] public string? Code { get; set; }
}
