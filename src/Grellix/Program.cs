using System.Runtime.InteropServices;
using Grellix;

if (args is [GraphicsCheck.Option]) return GraphicsCheck.Run();
if (OperatingSystem.IsWindows()) AttachConsole(uint.MaxValue); // a program with a window has none, but can write into the one that it was started from
if (args.Contains("--help") || args.Contains("-h"))
{
    Console.WriteLine(LaunchOptions.Help);
    return 0;
}

[DllImport("kernel32")]
static extern bool AttachConsole(uint process);

const int BadContent = 1, BadOptions = 2, NoWindow = 3, NoData = 4;
int Fail(int code, string message)
{
    Console.Error.WriteLine(message);
    return code;
}

LaunchOptions options;
try
{
    options = LaunchOptions.Read(args);
}
catch (FormatException exception)
{
    return Fail(BadOptions, $"{exception.Message}\n{LaunchOptions.Help}");
}

string[] content = options.Content is null ? [Assets.HomeFolder] : [Assets.HomeFolder, options.Content];
if (options.IsCheck)
{
    Assets.Open(content);
    var mistakes = ContentCheck.Run();
    foreach (var mistake in mistakes)
    {
        var folder = content.LastOrDefault(folder => File.Exists(Path.Combine(folder, mistake.File))) ?? content[0];
        Console.WriteLine($"{Path.GetRelativePath(Environment.CurrentDirectory, folder)}/{mistake}");
    }

    Console.WriteLine(mistakes.Count == 0 ? "The content is sound." : $"Mistakes: {mistakes.Count}");
    return mistakes.Count == 0 ? 0 : BadContent;
}

using var console = Log.ToConsole();
if (!options.HasLog) Log.Level = LogLevel.Error; // the rehearsal below begins before the game could say so
using var main = Frame.TakeThread();
if (options.Scene is null) GameBootLoader.Rehearse(content);
try
{
    PlayerData.Open(options.Data);
}
catch (IOException exception)
{
    return Fail(NoData, $"The player's data can't be kept in '{options.Data}': {exception.Message}\nChoose another folder with --data.");
}

var finding = GraphicsCheck.Find();
if (options.Scene is not null)
{
    Assets.Open(content);
    if (!Assets.Has(AssetKind.Scenes, options.Scene)) return Fail(BadOptions, $"--scene: there is no place '{options.Scene}'");
}

#if DEVELOPERS
DebugConsole.IsEnabled = options.HasConsole;
#endif
var painting = Task.Run(static () => GameIcon.Paint(64)); // while the window opens
var game = new GameBootLoader { ContentFolders = content, LaunchAddress = options.Link, IsDebugLogsEnabled = options.HasLog };
if (options.Scene is null) game.Boot().Forget();
while (!finding.IsCompleted && !BootLoader.SuccessLaunch) Frame.Turn(); // most of the start needs no window
var graphics = finding.Result;
if (graphics == Graphics.None) return Fail(NoWindow, "The game needs a screen and OpenGL 3.3 or newer, and finds none here.");

using var window = new GameWindow(Host.Product, options.Size, graphics);
using var running = game; // ends before the window
GraphicsCheck.Remember();
using (var icon = painting.Result) GameWindow.SetIcon(icon);
if (options.Scene is not null) Scenes.Load(options.Scene).Forget();

if (options.Picture is null)
{
    // Whoever ends the program from outside, a terminal or the system, loses nothing either.
    using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, EndGame);
    using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, EndGame);
    using var hungUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, EndGame);
    window.Run();
    return 0;
}

for (var frame = 0; frame < options.Frames; frame++)
{
    window.IsDrawing = frame == options.Frames - 1;
    window.Turn(1 / 60.0);
}

window.SavePicture(options.Picture);
return 0;

static void EndGame(PosixSignalContext signal)
{
    signal.Cancel = true;
    Frame.Post(WindowEvents.RequestQuit);
}
