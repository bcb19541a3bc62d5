/*
 * Checks how HttpApiService fetches coupons, signs its requests and reads the answers, and how
 * CouponRewardMapper turns rewards into drops. Most tests hand the service a scripted Answers
 * carrier, which records each request with its time; one uses NetworkCarrier against a local
 * TcpListener instead. Each test body runs inside OwnThread.Run, and there Await turns frames
 * until the task is done, so waits between tries pass on the frame clock.
 */
using System.Globalization;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using WebRequest = Grellix.Framework.WebRequest;

namespace Grellix.Domain.Tests;

public class CouponClientTests
{
    const string One = """{ "code": "A", "expires": "2999-01-01T00:00:00Z", "rewards": [{ "type": "Money", "quantity": 5 }] }""";

    /// <summary>What may pass is tried again, a little later each time.</summary>
    [Theory]
    [InlineData("503 503 503", "1 2", 0)]
    [InlineData("503 200", "1", 1)]
    [InlineData("429 408 200", "1 2", 1)]
    [InlineData("404 200", "", 0)]
    [InlineData("0 200", "", 0)]
    [InlineData("200", "", 1)]
    public void What_may_pass_is_tried_again(string answers, string waits, int coupons) => OwnThread.Run(() =>
    {
        // Each status carries the same readable coupon, so a count of 0 also shows that the body
        // of a failed answer isn't used.
        var carrier = new Answers([.. answers.Split(' ').Select(static status => new WebAnswer(int.Parse(status, CultureInfo.InvariantCulture), $"[{One}]"))]);
        Assert.Equal(coupons, Await(new HttpApiService(Config, carrier).GetUserCoupons("me")).Count);
        var times = carrier.Requests.ConvertAll(static request => request.Time);
        // Three requests leave two gaps, so "1 2" means a second try after about 1 and a third
        // about 2 after that. An empty text means there was one request only, as for 404 and 0.
        Assert.Equal(waits, string.Join(' ', times.Zip(times.Skip(1), static (before, after) => Math.Round(after - before))));
    });

    [Theory]
    [InlineData("null", "")]
    [InlineData("no JSON", "")]
    [InlineData("{}", "")]
    [InlineData($$"""[{ "code": 5 }, {{One}}, { "code": "B", "rewards": [{ "quantity": "much" }] }]""", "A")]
    [InlineData("""[{ "code": "old" }, { "code": "taken", "claimed": true, "claimedAt": null, "expires": "2999-01-01T00:00:00Z" }]""", "old- taken-")]
    public void A_coupon_that_cant_be_read_costs_only_itself(string json, string read) => OwnThread.Run(() =>
    {
        var coupons = Await(new HttpApiService(Config, new Answers(new WebAnswer(200, json))).GetUserCoupons("me"));
        // The minus marks a coupon that can be read but is neither claimable nor claimed. "old"
        // has no expiry and "taken" has a null claimedAt, so both get one, while a numeric code or
        // the quantity "much" drops the coupon from the list.
        Assert.Equal(read, string.Join(' ', coupons.Select(static coupon => coupon.Code + (coupon.CanBeClaimed || coupon.HasBeenClaimed ? "" : "-"))));
    });

    [Theory]
    [InlineData("https://example.org", "/gameUserCoupons")]
    [InlineData("https://example.org/api/v1//", "/api/v1/gameUserCoupons")]
    public void The_path_is_signed_without_the_question(string address, string path) => OwnThread.Run(() =>
    {
        var carrier = new Answers(new WebAnswer(200, "[]"));
        var api = new HttpApiService(Config with { BaseUrl = address }, carrier);
        Await(api.GetUserCoupons("a b&c"));
        var request = carrier.Requests[0].Request;
        string Header(string name) => request.Headers.Single(header => header.Name == name).Value;
        Assert.EndsWith("/gameUserCoupons?installationId=a%20b%26c", request.Address, StringComparison.Ordinal);
        // The id is escaped in the address but signed as it is, "a b&c". The path includes that of
        // BaseUrl, with its trailing slashes reduced to one.
        Assert.Equal(api.GenerateSignature("get", path, Header("X-Timestamp"), "a b&c"), Header("X-Signature"));

        // as another program has worked it out
        Assert.Equal("af93eb76cf99dea20e54d4a84012b8fd8d9300e5dec85682174ca0134df70f32", api.GenerateSignature("get", "/gameUserCoupons", "1700000000000", "me"));
    });

    /// <summary>Over a real socket, checked as a stranger would check it.</summary>
    [Fact]
    public void A_service_outside_gets_all_headers_and_leads_nowhere_else() => OwnThread.Run(() =>
    {
        // Port 0 lets the system pick a free port, which can only be read from LocalEndpoint once
        // the listener has started.
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        var address = $"http://127.0.0.1:{((IPEndPoint)listener.LocalEndpoint).Port}";
        // The 2 counts the brackets around the coupon. One is plain ASCII, so its characters are
        // as many as its bytes.
        var asked = Serve(listener, $"HTTP/1.1 200 OK\r\nContent-Length: {One.Length + 2}\r\nConnection: close\r\n\r\n[{One}]");
        Assert.Single(Await(new HttpApiService(Config with { BaseUrl = $"{address}/v1" }, new NetworkCarrier()).GetUserCoupons("me")));

        var lines = asked.Result.Split("\r\n");
        string Header(string name) => lines.Single(line => line.StartsWith($"{name}: ", StringComparison.Ordinal))[(name.Length + 2)..];
        Assert.Equal("GET /v1/gameUserCoupons?installationId=me HTTP/1.1", lines[0]);
        // Works the signature out from the received headers alone: HMAC-SHA256 over method, path
        // without query, timestamp and installation id, joined by bars. The method is in capitals
        // here, though GenerateSignature is given "get" elsewhere.
        var signed = HMACSHA256.HashData(Encoding.UTF8.GetBytes(Header("X-API-Key")), Encoding.UTF8.GetBytes($"GET|/v1/gameUserCoupons|{Header("X-Timestamp")}|{Header("X-Installation-ID")}"));
        Assert.Equal(Convert.ToHexStringLower(signed), Header("X-Signature"));

        // The secret doesn't follow a redirection, and never travels in the clear.
        asked = Serve(listener, $"HTTP/1.1 302 Found\r\nLocation: {address}/elsewhere\r\nContent-Length: 0\r\nConnection: close\r\n\r\n");
        // Serve answers a single connection, so a carrier that followed the redirection would get
        // no second answer and Await would give up.
        Assert.Equal(302, Await(new NetworkCarrier().Send(new WebRequest("GET", address))).Status);
        // Plain HTTP to a host other than this machine ends with status 0, which the service
        // doesn't try again.
        Assert.Equal(0, Await(new NetworkCarrier().Send(new WebRequest("GET", "http://example.org"))).Status);
    });

    /// <summary>What this version doesn't know makes the whole coupon wait for a newer one.</summary>
    [Theory]
    [InlineData(" HardCurrency ", "20", "HardCurrency 20")]
    [InlineData("exp", "20", "experience 20")]
    [InlineData("HardCurrency", "1.5", "HardCurrency 1")]
    [InlineData("HardCurrency", "0", "")]
    [InlineData("HardCurrency", "-5", "")]
    [InlineData("Boost", "1000000000000000000", "Boost 2147483647")]
    [InlineData("EXP", "20", "nothing")]
    [InlineData("", "20", "")]
    public void Rewards_become_those_of_this_game(string type, string quantity, string given) => OwnThread.Run(() =>
    {
        using var game = new EconomyGame(("items", "---\nkey: \"Boost\"\n"));
        var json = $$"""[{ "code": "A", "rewards": [{ "type": "Money", "quantity": 1 }, { "type": "{{type}}", "quantity": {{quantity}} }] }]""";
        var coupon = Await(new HttpApiService(Config, new Answers(new WebAnswer(200, json))).GetUserCoupons("me")).Single();
        var drops = new CouponRewardMapper(game.Currencies, game.Get<ItemsModel>()).MapCouponRewardsToDrop(coupon.Rewards);
        // A reward with an empty type or a quantity below 1 is left out alone, and Money 1 stays.
        // The unknown "EXP" empties the whole list, Money included. Fractions are cut, 1.5 to 1,
        // and 10^18 is held at the largest int.
        Assert.Equal(given == "nothing" ? "" : $"Money 1 {given}".TrimEnd(), string.Join(' ', drops.Select(static drop => $"{drop.ItemKey} {drop.ReportedAmount()}")));
    });

    /// <summary>Answers one request, and tells what it said.</summary>
    static Task<string> Serve(TcpListener listener, string answer) => Task.Run(async () =>
    {
        using var client = await listener.AcceptTcpClientAsync();
        // The request may arrive in pieces, so text grows until the blank line that ends the
        // headers. A GET has no body after it.
        var (bytes, text) = (new byte[4096], "");
        while (!text.Contains("\r\n\r\n", StringComparison.Ordinal)) text += Encoding.UTF8.GetString(bytes, 0, await client.GetStream().ReadAsync(bytes));
        await client.GetStream().WriteAsync(Encoding.UTF8.GetBytes(answer));
        return text;
    });

    static ApiConfiguration Config => new() { BaseUrl = "https://example.org", ApiSecret = "secret" };

    static T Await<T>(Task<T> task)
    {
        for (var i = 0; !task.IsCompleted; i++)
        {
            // 5000 turns of 0.002 make 10 on the frame clock, well above the 1 + 2 of the longest
            // retry case. The sleep gives network threads real time to finish.
            if (i == 5000) throw new InvalidOperationException("There is no end of it");
            Thread.Sleep(1);
            Frame.Turn(0.002); // hardly faster than the threads that send
        }

        return task.Result;
    }

    sealed class Answers(params WebAnswer[] answers) : IWebCarrier
    {
        public List<(WebRequest Request, double Time)> Requests { get; } = [];

        public Task<WebAnswer> Send(WebRequest request)
        {
            Requests.Add((request, Clock.RealTime));
            // The request was added just before, so the first one gets answer 0. One request more
            // than there are answers throws.
            return Task.FromResult(answers[Requests.Count - 1]);
        }
    }
}
