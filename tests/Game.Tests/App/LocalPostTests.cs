/*
 * Plays the bottle promotion of the local post through March into April and checks its counters,
 * its codes and its calendar. The test sets Clock.UtcNow by hand and asks through Status, Ask and
 * Apply. Each request builds a new LocalPost, so whatever carries over from one to the next has to
 * be kept outside that object.
 */
using System.Text.Json;

namespace Grellix.Game.Tests;

public sealed class LocalPostTests : IDisposable
{
    const string Secret = "secret";

    readonly string folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    /// <summary>The first bottle comes on the fourth day, and there are four a month. Each start is another program.</summary>
    [Fact]
    public void Four_bottles_a_month_fill_and_go() => OwnThread.Run(() =>
    {
        PlayerData.Open(folder);
        Clock.UtcNow = new DateTime(2026, 3, 1, 20, 0, 0, DateTimeKind.Utc);
        Assert.Equal("0 0 0 0 False", Status());
        Clock.UtcNow = new DateTime(2026, 3, 3, 23, 0, 0, DateTimeKind.Utc);
        Assert.Equal("0 0 0 0 False", Status());
        Clock.UtcNow = new DateTime(2026, 3, 4, 1, 0, 0, DateTimeKind.Utc);
        for (var bottle = 0; bottle < 4; bottle++)
        {
            // Events counted, events needed, codes counted, codes a month, and whether a bottle is
            // full: the first pass expects 0 100 0 4 False, one hour into 4 March.
            Assert.Equal($"0 100 {bottle} 4 False", Status());
            for (var fifth = 0; fifth < 6; fifth++) Ask("register-event");
            Assert.Equal($"100 100 {bottle} 4 True", Status());
            var code = Ask("create-code").GetProperty("promoCode").GetString()!;
            // Asking again before the code is used must give the same code, or a repeated request
            // would use up a second one.
            Assert.Equal(code, Ask("create-code").GetProperty("promoCode").GetString());
            Assert.True(Apply(code));
            Assert.False(Apply(code));
        }

        // With 4 of 4 codes gone nothing can be collected, so the needed events fall to 0 until
        // the month changes.
        Assert.Equal("0 0 4 4 False", Status());
        Clock.UtcNow = new DateTime(2026, 4, 1, 0, 0, 1, DateTimeKind.Utc);
        Assert.Equal("0 100 0 4 False", Status());
    });

    string Status()
    {
        var status = Ask("get-client");
        return string.Join(' ', new[] { "eventsCount", "eventsTotal", "promoCodesCount", "promoCodesTotal" }.Select(name => status.GetProperty(name).GetInt32())) + $" {status.GetProperty("hasCode").GetBoolean()}";
    }

    static JsonElement Ask(string call)
    {
        var post = new LocalPost(Secret);
        // Every call but the login needs the token from a login, so each question logs in first.
        var token = Send(post, "login-client", $"appToken={Secret}").GetProperty("clientToken").GetString()!;
        return Send(post, call, $"promoId={Secret}", ("Authorization", $"Bearer {token}"));
    }

    static bool Apply(string code) => new LocalPost(Secret).Send(new WebRequest("GET", $"{LocalPost.FriendAddress}/apply-promo?promoCode={code}")).Result.IsSuccess;

    static JsonElement Send(LocalPost post, string call, string body, params (string, string)[] headers) =>
        JsonDocument.Parse(post.Send(new WebRequest("POST", $"{LocalPost.FriendAddress}/{call}") { Body = body, Headers = headers }).Result.Body).RootElement;
}
