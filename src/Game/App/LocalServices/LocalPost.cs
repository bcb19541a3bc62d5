/*
 * Answers web requests from a file in the player's data instead of a network. Send takes each
 * request under one lock, loads the memory if need be, and hands it to AnswerCoupons or
 * AnswerFriend by its address. The two meet in that memory: events fill a bottle, a full one gets
 * a code, and sending the code off turns it into a coupon that the other service lists and lets
 * the player claim. Each of these changes is written before the answer is given, so a success is
 * on the disk when the client hears of it.
 */
using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Web;

namespace Grellix.Game;

/// <summary>
/// Acts two services on this computer: the one that keeps coupons, and the pen friend beyond the sea, whose bottles come back as coupons.
/// It is as strict as a stranger, so a mistake of the clients shows in play.
/// </summary>
/// <param name="secret">Signs what asks for coupons, and tells the pen friend which game writes.</param>
sealed class LocalPost(string secret) : IWebCarrier
{
    /// <summary>
    /// The ending is reserved and leads to no host, so a request that misses this carrier reaches
    /// nobody. Send tells the services apart by the first address.
    /// </summary>
    public const string CouponsAddress = "https://coupons.invalid", FriendAddress = "https://friend.invalid/promo/1";

    /// <summary>The code of the first coupon. Those of the months follow theirs, so who takes his game to another computer isn't paid twice.</summary>
    const string Welcome = "WELCOME", Month = "MONTH-";

    const string FileName = "post.json";
    /// <summary>
    /// Five events of 20 fill a bottle to 100. The days and months are those of UTC.
    /// </summary>
    const int DaysToFriend = 3, Fifth = 20, Full = 100, BottlesOfMonth = 4;

    /// <summary>
    /// Holds in both directions: a request may be almost five minutes old or as far ahead.
    /// </summary>
    static readonly TimeSpan oldest = TimeSpan.FromMinutes(5);
    static readonly JsonSerializerOptions options = new() { WriteIndented = true };

    /// <summary>
    /// Guards the memory and the tokens. The methods below rely on Send holding it.
    /// </summary>
    readonly Lock gate = new();
    readonly HashSet<string> tokens = [];
    /// <summary>
    /// Null means that it must be read first. Send sees to that, which is why the others may use it
    /// without a check.
    /// </summary>
    Memory? memory;

    static DateTime Now => Clock.UtcNow;

    /// <summary>
    /// All work is done before it returns, so the task is complete already.
    /// </summary>
    public Task<WebAnswer> Send(WebRequest request)
    {
        lock (gate)
        {
            try
            {
                var address = new Uri(request.Address);
                memory ??= Read();
                // Otherwise the coupons and the pen friend would wait until the clock had caught
                // up with a first visit in the future.
                if (memory.FirstVisit > Now) memory.FirstVisit = Now; // the clock was ahead
                return Task.FromResult(request.Address.StartsWith(CouponsAddress, StringComparison.Ordinal) ? AnswerCoupons(request, address) : AnswerFriend(request, address));
            }
            catch (IOException exception)
            {
                // Drops the change that couldn't be stored; the next request reads the last
                // written state. Otherwise a coupon could count as claimed until the game ends and
                // be open again afterwards.
                memory = null; // what isn't written hasn't happened
                return Task.FromResult(new WebAnswer(500, "", exception.Message));
            }
        }
    }

    WebAnswer AnswerCoupons(WebRequest request, Uri address)
    {
        string Header(string name) => request.Headers.FirstOrDefault(header => header.Name == name).Value ?? "";
        var (id, time) = (Header("X-Installation-ID"), Header("X-Timestamp"));
        // The client has to sign exactly this text, in this order and with these bars, and send
        // the result as lower-case hex digits.
        var signed = HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes($"{request.Method}|{address.AbsolutePath}|{time}|{id}"));
        var isOwn = CryptographicOperations.FixedTimeEquals(Encoding.ASCII.GetBytes(Convert.ToHexStringLower(signed)), Encoding.ASCII.GetBytes(Header("X-Signature")))
            && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(Header("X-API-Key")));
        // The time is in Unix milliseconds. A missing header is an empty text, fails to parse and
        // so isn't fresh.
        var isFresh = long.TryParse(time, CultureInfo.InvariantCulture, out var sent) && (Now - DateTimeOffset.FromUnixTimeMilliseconds(sent).UtcDateTime).Duration() < oldest;
        if (!isOwn || !isFresh || id.Length == 0 || Header("X-Game-Version").Length == 0 || Header("X-Platform").Length == 0) return new WebAnswer(401, "", "Unauthorized");
        if (address.AbsolutePath != "/gameUserCoupons") return new WebAnswer(404, "", "Not found");
        // The id in the query has to be the one in the signed header.
        if (request.Method == "GET") return HttpUtility.ParseQueryString(address.Query)["installationId"] == id ? Say(Coupons()) : new WebAnswer(403, "", "Forbidden");

        using var body = JsonDocument.Parse(request.Body ?? "{}");
        if (body.RootElement.GetProperty("installationId").GetString() != id || body.RootElement.GetProperty("action").GetString() != "batch-claim") return new WebAnswer(400, "", "Bad request");
        var codes = body.RootElement.GetProperty("couponCodes").EnumerateArray().Select(static code => code.GetString() ?? "").ToList();
        // Taken once before anything is claimed. Whatever isn't in it, be it unknown or claimed,
        // fails alike.
        var open = Coupons().Where(static coupon => !coupon.claimed).Select(static coupon => coupon.code).ToHashSet();
        // Remove succeeds once per code, so a batch that names WELCOME twice claims it once and
        // fails once. ConvertAll runs at once; a lazy Select would remove again with each of the
        // later passes over the results.
        var results = codes.ConvertAll(code => open.Remove(code)
            ? new { couponCode = code, success = true, error = (string?)null, code = "CLAIMED" }
            : new { couponCode = code, success = false, error = (string?)"The coupon is unknown or claimed already", code = "NOT_CLAIMED" });
        foreach (var result in results.Where(static result => result.success)) memory!.Claimed[result.couponCode] = Now;
        Write();
        return Say(new { totalRequested = codes.Count, totalClaimed = results.Count(static result => result.success), totalFailed = results.Count(static result => !result.success), results });
    }

    /// <summary>
    /// Who first comes at noon on the 15th sees the welcome from the 16th and the first coupon of a
    /// month from the 1st. An unclaimed one of a month is gone when the next month begins, while
    /// claimed ones stay listed through their keys. Distinct is needed, since a claimed code can
    /// come from several of these sources.
    /// </summary>
    List<Coupon> Coupons()
    {
        var month = new DateTime(Now.Year, Now.Month, 1, 0, 0, 0, DateTimeKind.Utc);
        var codes = new List<string>();
        if (Now.Date > memory!.FirstVisit.Date) codes.Add(Welcome);
        if (month > memory.FirstVisit) codes.Add(Month + month.ToString("yyyy-MM", CultureInfo.InvariantCulture));
        return [.. codes.Concat(memory.Claimed.Keys).Concat(memory.Sent.Keys).Distinct().Select(Describe)];

        // The last case takes the pen friend's codes. They have a hyphen after four characters, so
        // they can't be mistaken for the other two kinds.
        Coupon Describe(string code) => code switch
        {
            Welcome => Make(code, PenFriendStory.Introduction, DateTime.MaxValue, new Reward("HardCurrency", 20)),
            _ when code.StartsWith(Month, StringComparison.Ordinal) => Make(code, "PEN_FRIEND_MONTH", month.AddMonths(1), new Reward("HardCurrency", 40)),
            _ => Make(code, "PEN_FRIEND_ANSWER", DateTime.MaxValue, new Reward("HardCurrency", 25)),
        };
    }

    /// <summary>
    /// The kind matters: DateTime.MaxValue has none, and without it the JSON would lack the mark of
    /// UTC.
    /// </summary>
    Coupon Make(string code, string message, DateTime expires, params Reward[] rewards) =>
        new(code, message, memory!.Claimed.ContainsKey(code), memory.Claimed.TryGetValue(code, out var time) ? time : null, DateTime.SpecifyKind(expires, DateTimeKind.Utc), rewards);

    WebAnswer AnswerFriend(WebRequest request, Uri address)
    {
        var call = address.Segments[^1];
        // Comes before the login, as this call brings only the code, in its query.
        if (call == "apply-promo") return SendOff(HttpUtility.ParseQueryString(address.Query)["promoCode"]);
        var fields = HttpUtility.ParseQueryString(request.Body ?? "");
        if (call == "login-client")
        {
            if (fields["appToken"] != secret) return Refuse("Unauthorized");
            var token = Guid.NewGuid().ToString();
            tokens.Add(token);
            return Say(new { clientToken = token });
        }

        var bearer = request.Headers.FirstOrDefault(static header => header.Name == "Authorization").Value ?? "";
        if (!bearer.StartsWith("Bearer ", StringComparison.Ordinal) || !tokens.Contains(bearer["Bearer ".Length..])) return Refuse("Unauthorized");
        if (fields["promoId"] != secret) return Refuse("UnknownPromotion");
        // Taken before any change; the cases below test it. Calls that don't fit the state, and
        // unknown ones, end at NotNow.
        var status = Status();
        switch (call)
        {
            case "get-client":
                return Say(status);
            case "register-event" when status.eventsTotal > 0:
                memory!.Events = Math.Min(memory.Events + Fifth, Full);
                // Keeps a code that is there, so further events at a full bottle don't replace one
                // that the client may have fetched.
                if (memory.Events == Full) memory.Code ??= MakeCode();
                Write();
                // Computed again, as the earlier status doesn't know of this event.
                return Say(Status());
            case "create-code" when status.hasCode:
                // The only answer that holds the code itself; the others just say that there is
                // one.
                return Say(status with { promoCode = memory!.Code });
            default:
                return Refuse("NotNow");
        }
    }

    /// <summary>The code and the coupon that answers it are one write.</summary>
    WebAnswer SendOff(string? code)
    {
        // The test for null is needed: while the bottle isn't full, the stored code is null too,
        // and the two would match.
        if (code is null || code != memory!.Code) return Refuse("UnknownCode");
        memory.Sent[code] = Now;
        (memory.Code, memory.Events) = (null, 0);
        Write();
        return Say(new { success = true });
    }

    FriendStatus Status()
    {
        // With a first visit on the 10th, the pen friend is there from the 13th. A total of 0 says
        // that there is no bottle, and makes register-event refuse.
        if (Now.Date < memory!.FirstVisit.Date.AddDays(DaysToFriend)) return new(false, 0, 0, 0, 0);
        var sent = memory.Sent.Values.Count(static time => (time.Year, time.Month) == (Now.Year, Now.Month));
        return sent >= BottlesOfMonth ? new(false, 0, 0, sent, BottlesOfMonth) : new(memory.Code is not null, memory.Events, Full, sent, BottlesOfMonth);
    }

    /// <summary>
    /// Three groups of four, such as ABCD-EFGH-2345. I, O, 0 and 1 are left out, as they look
    /// alike.
    /// </summary>
    static string MakeCode() => string.Join('-', Enumerable.Range(0, 3).Select(static _ => RandomNumberGenerator.GetString("ABCDEFGHJKLMNPQRSTUVWXYZ23456789", 4)));

    static WebAnswer Refuse(string error) => new(error == "Unauthorized" ? 401 : 400, JsonSerializer.Serialize(new { error_code = error, error_message = "" }), error);

    static WebAnswer Say<T>(T answer) => new(200, JsonSerializer.Serialize(answer));

    /// <summary>
    /// An IOException from here goes up to Send, which then forgets the memory.
    /// </summary>
    void Write() => PlayerData.Replace(PlayerData.PathOf(FileName), JsonSerializer.SerializeToUtf8Bytes(memory, options), forceToDisk: true);

    /// <summary>A damaged file is kept aside, and a new one begins.</summary>
    Memory Read()
    {
        var path = PlayerData.PathOf(FileName);
        try
        {
            // A missing file, or one that holds only a JSON null, falls through to a new memory.
            if (PlayerData.Read(path) is { } bytes && JsonSerializer.Deserialize<Memory>(bytes) is { } known) return known;
        }
        catch (JsonException exception)
        {
            Log.Error($"'{path}' can't be read: {exception.Message}");
            PlayerData.SetAside(path);
        }

        // Set before Write, which stores the field and not an argument.
        memory = new Memory { FirstVisit = Now };
        Write();
        return memory;
    }

    /// <summary>What both services know of the player.</summary>
    sealed class Memory
    {
        public DateTime FirstVisit { get; set; }

        /// <summary>
        /// By code, with the time of the claim. Entries are never removed, so no code pays twice.
        /// </summary>
        public Dictionary<string, DateTime> Claimed { get; set; } = [];

        /// <summary>How full the bottle is, in percent.</summary>
        public int Events { get; set; }

        /// <summary>In the full bottle, until it is sent off.</summary>
        public string? Code { get; set; }

        /// <summary>
        /// By code, with the time of sending. It supplies the pen friend's coupons and also the
        /// count of bottles in a month.
        /// </summary>
        public Dictionary<string, DateTime> Sent { get; set; } = [];
    }

    /// <summary>
    /// The names of these records are the names in the JSON, as the serializer keeps them. Renaming
    /// one changes what the clients receive.
    /// </summary>
    sealed record Coupon(string code, string message, bool claimed, DateTime? claimedAt, DateTime expires, Reward[] rewards);

    sealed record Reward(string type, long quantity);

    sealed record FriendStatus(bool hasCode, int eventsCount, int eventsTotal, int promoCodesCount, int promoCodesTotal, string? promoCode = null);
}
