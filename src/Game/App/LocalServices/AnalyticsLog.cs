using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Threading.Channels;

namespace Grellix.Game;

/// <summary>All reports of the game, a JSON line each, in the player's data folder. Any thread may write; another one touches the file.</summary>
sealed class AnalyticsLog : IDisposable
{
    const long MostBytes = 10 << 20;

    static readonly JsonSerializerOptions options = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
    };

    readonly Channel<Line> lines = Channel.CreateUnbounded<Line>(new UnboundedChannelOptions { SingleReader = true });
    readonly string path;
    readonly Task writing;
    bool hasFailed;

    /// <param name="path">The file. Beside it stands an older one at times.</param>
    public AnalyticsLog(string path)
    {
        this.path = path;
        writing = Task.Run(Write);
    }

    /// <param name="kind">Which service hears it.</param>
    /// <param name="name">What is reported.</param>
    /// <param name="content">Must not change any more.</param>
    public void Add(string kind, string name, object? content = null) => lines.Writer.TryWrite(new Line(Clock.UtcNow, kind, name, content));

    /// <summary>Returns when all is written, or after two seconds.</summary>
    public void Dispose()
    {
        lines.Writer.TryComplete();
        writing.Wait(TimeSpan.FromSeconds(2));
    }

    async Task Write()
    {
        var text = new StringBuilder();
        while (await lines.Reader.WaitToReadAsync())
        {
            while (text.Length < 1 << 16 && lines.Reader.TryRead(out var line)) text.Append(JsonSerializer.Serialize(line, options)).Append('\n');
            try
            {
                PlayerData.Guard(() =>
                {
                    File.AppendAllText(path, text.ToString());
                    if (new FileInfo(path).Length > MostBytes) File.Move(path, Path.ChangeExtension(path, ".old.log"), overwrite: true);
                });
            }
            catch (IOException exception)
            {
                // Once: this error is a line itself.
                if (!hasFailed) Log.Error($"'{path}' can't be written: {exception.Message}");
                hasFailed = true;
            }

            text.Clear();
        }
    }

    sealed record Line(DateTime Time, string Kind, string Name, object? Content);
}
