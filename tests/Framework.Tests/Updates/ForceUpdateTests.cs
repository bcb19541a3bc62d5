/*
 * Runs the update check against a small HTTP server on the loopback address and compares the
 * requirement, the reports to analytics and the stored preferences. Service plays the server on a
 * thread of its own and hands out a configuration with its address, which a test puts into the kit
 * before the check starts. WaitFor then turns frames until the answer has come through.
 * Preferences carry state from one check to the next: when the player was last asked, and an
 * answer that came too late.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Grellix.Framework.Tests;

public class ForceUpdateTests
{
    /// <summary>
    /// Must match the key that the check itself uses, or the cooldown cases would test nothing.
    /// </summary>
    const string LastShown = "pw_service_force_update_last_show_time";

    // The answer's code and content, how many hours ago the player was asked, what he is told now, and what is reported.
    [Theory]
    [InlineData(200, """{ "updateType": "OPTIONAL", "cooldownHours": 24 }""", 25, UpdateRequirement.Optional, "forceUpdateResponse updateRequirement=Optional")]
    [InlineData(200, """{ "updateType": "optional", "cooldownHours": 24 }""", 2, UpdateRequirement.None, "forceUpdateResponse updateRequirement=None")]
    [InlineData(200, """{ "updateType": "mandatory", "cooldownHours": 24 }""", 1, UpdateRequirement.Mandatory, "forceUpdateResponse updateRequirement=Mandatory")]
    [InlineData(200, """{ "updateType": "mandatory", "useSegmentation": true }""", 1, UpdateRequirement.None, "forceUpdateResponse updateRequirement=None")]
    [InlineData(500, """{ "updateType": "mandatory" }""", 1, UpdateRequirement.None, "invalidForceUpdateResponse")]
    [InlineData(200, "<html>", 1, UpdateRequirement.None, "invalidForceUpdateResponse")]
    [InlineData(200, """{ "updateType": "perhaps" }""", 1, UpdateRequirement.None, "invalidForceUpdateResponse")]
    [InlineData(0, "", 1, UpdateRequirement.None, "failedToSendRequest")]
    public void The_player_is_told_what_the_service_wants(int code, string content, int hoursSinceAsked, UpdateRequirement requirement, string report) => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        using var service = new Service(code, content);
        var kit = new TestPylonKit { Configuration = { ["gameServices"] = service.Configuration }, Values = { ["enableForceUpdate"] = "yes" } };
        var lastShown = $"{Clock.UtcNow.AddHours(-hoursSinceAsked):O}";
        Preferences.Set(LastShown, lastShown);

        var check = new ForceUpdate(kit, new PylonAnalytics(kit), "1.0 beta").Check();
        WaitFor(() => check.IsCompleted);

        Assert.Equal(requirement, check.Done().UpdateRequirement);
        Assert.StartsWith(report, Assert.Single(kit.Reports));
        // The time is written anew only if the player is told something; otherwise the old text
        // has to stay as it was.
        Assert.Equal(requirement != UpdateRequirement.None, Preferences.Get(LastShown, "") != lastShown);
        // The space in "1.0 beta" has to arrive escaped. With code 0 there was nobody to note a
        // request.
        if (code > 0) Assert.Equal("/v1/update/status?bundleId=grellix&version=1.0%20beta&store=google", service.Request);
    });

    [Theory]
    [InlineData("1.0", UpdateRequirement.Mandatory)]
    [InlineData("1.1", UpdateRequirement.None)]
    public void A_late_answer_counts_at_the_next_start_of_the_same_version(string nextVersion, UpdateRequirement requirement) => OwnThread.Run(() =>
    {
        using var service = new Service(200, """{ "updateType": "mandatory" }""", isSlow: true);
        // The first place holds no address, so it has to be found in the second. The other tests
        // use "gameServices" or "global" alone.
        var kit = new TestPylonKit { Configuration = { ["global"] = "{}", ["additionalConfig"] = service.Configuration } };
        var first = new ForceUpdate(kit, new PylonAnalytics(kit), "1.0").Check();
        // The service holds its answer back, so the check gives up after about 6 seconds of game
        // time: some 60 frames of 0.1.
        Assert.InRange(first.TurnFrames(seconds: 0.1), 60, 62);
        Assert.Equal(UpdateRequirement.None, first.Done().UpdateRequirement);

        service.Answer();
        // The first check is long over, but its request still runs and stores the answer when it
        // arrives. The second check may start only after that.
        WaitFor(static () => Preferences.Has("pw_service_force_update_persisted_data"));
        // Another address, so that a mandatory update can only come from the stored answer.
        kit.Configuration["additionalConfig"] = """{ "gameServicesUrl": "http://127.0.0.1:9" }""";
        using var log = new LogCapture();
        var second = new ForceUpdate(kit, new PylonAnalytics(kit), nextVersion).Check();
        WaitFor(() => second.IsCompleted);

        Assert.Equal(requirement, second.Done().UpdateRequirement);
        Assert.Equal("gameServerTimeout", kit.Reports[0]);
        Assert.Equal(requirement != UpdateRequirement.None, kit.Reports[^1].EndsWith("cached=True"));
        // The stored answer is gone after one start, whether its version matched or not.
        Assert.False(Preferences.Has("pw_service_force_update_persisted_data"));
    });

    [Theory]
    [InlineData(null, "noGameServicesUrl")]
    [InlineData("""{ "gameServicesUrl": """, "noGameServicesUrl")]
    public void Without_an_address_there_is_no_update(string? configuration, string report)
    {
        using var log = new LogCapture();
        var kit = new TestPylonKit();
        if (configuration is not null) kit.Configuration["global"] = configuration;
        // The result is taken without turning a frame: with no address, or with one in broken
        // JSON, there is nothing to wait for.
        Assert.Equal(UpdateRequirement.None, new ForceUpdate(kit, new PylonAnalytics(kit), "1.0").Check().Done().UpdateRequirement);
        Assert.Equal([report], kit.Reports);
    }

    [Theory]
    [InlineData("optional", PanelAnswer.No, "Later", true)]
    [InlineData("optional", PanelAnswer.Yes, "Update", false)]
    [InlineData("mandatory", PanelAnswer.No, "Exit", false)]
    public void Only_later_lets_the_start_go_on(string type, PanelAnswer answer, string choice, bool goesOn) => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        using var service = new Service(200, $$"""{ "updateType": "{{type}}" }""");
        var kit = new TestPylonKit { Configuration = { ["global"] = service.Configuration } };
        ProgramPanels.AnswerInAdvance = _ => answer;
        var handled = new ForceUpdateController(kit, new PylonAnalytics(kit)).HandleForceUpdateCheck();
        // A choice that leads out of the game never completes the handling, so waiting for
        // completion alone would fail.
        WaitFor(() => handled.IsCompleted || WindowEvents.IsQuitRequested);
        // One more second, in which the other outcome could still show up. Exactly one of the two
        // is allowed.
        Frame.Turn(1);

        Assert.Equal((goesOn, !goesOn), (handled.IsCompleted, WindowEvents.IsQuitRequested));
        Assert.EndsWith($"userChoice={choice}", kit.Reports[^1]);
    });

    /// <summary>Time of the game stands still while the service works.</summary>
    static void WaitFor(Func<bool> condition)
    {
        for (var i = 0; i < 5000 && !condition(); i++)
        {
            Frame.Turn(0);
            Thread.Sleep(1);
        }

        Assert.True(condition());
    }

    /// <summary>Answers one request. Without a code nobody is there.</summary>
    sealed class Service : IDisposable
    {
        readonly TcpListener listener = new(IPAddress.Loopback, 0);
        readonly ManualResetEventSlim mayAnswer;

        public Service(int code, string content, bool isSlow = false)
        {
            mayAnswer = new ManualResetEventSlim(!isSlow);
            // Port 0 lets the system choose a free port, which is known only after the start. So
            // the configuration is built after it, and for code 0 the listener is stopped last:
            // the address is real, but connections are refused.
            listener.Start();
            Configuration = $$"""{ "gameServicesUrl": "http://{{listener.LocalEndpoint}}/" }""";
            if (code == 0) listener.Stop();
            else new Thread(() => Serve(code, content)) { IsBackground = true }.Start();
        }

        public string Configuration { get; }

        public string? Request { get; private set; }

        public void Answer() => mayAnswer.Set();

        public void Dispose() => listener.Stop();

        void Serve(int code, string content)
        {
            using var client = listener.AcceptTcpClient();
            using var stream = client.GetStream();
            using var reader = new StreamReader(stream);
            // The request line reads method, path, version; the path with its query is kept.
            Request = reader.ReadLine()!.Split(' ')[1];
            // Skips the headers up to the empty line that ends them.
            while (reader.ReadLine() is { Length: > 0 })
            {
            }

            mayAnswer.Wait();
            // The length is counted in bytes, as HTTP wants it, not in characters.
            stream.Write(Encoding.UTF8.GetBytes($"HTTP/1.1 {code} Answer\r\nContent-Length: {Encoding.UTF8.GetByteCount(content)}\r\nConnection: close\r\n\r\n{content}"));
        }
    }
}
