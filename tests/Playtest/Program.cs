using System.Collections.Concurrent;
using System.Diagnostics;
using System.Runtime.InteropServices;
using Grellix.Engine.Desktop;
using Grellix.Playtest;

const string Help = """
    Plays scripts in the real window, on a screen that nobody sees:
      FILE or FOLDER …              these scripts, side by side; pictures go to artifacts/playtests
      --show FILE                   this one, on the real screen
      --view                        lists all views; those without a template are drawn by the fallback
      --view NAME [--picture FILE]  shows one view alone, and draws it anew whenever its template is saved
    """;

switch (args)
{
    case [GraphicsCheck.Option]:
        return GraphicsCheck.Run();
    case ["--view", .. var rest]:
        return ViewViewer.Run(rest.FirstOrDefault(), rest is [_, "--picture", var file] ? file : null);
    case [ScriptRunner.PlayOption, var script, var folder, var progress, var show]:
        using (Log.ToConsole())
        using (Frame.TakeThread())
        {
            PlayerData.Open(Path.Combine(folder, "data"));
            var read = ScriptFile.Read(script);
            read.Beginning.SaveToFolder(hasTutorial: read.Content is null);
            return new ScriptPlayer(read, folder, show == "shown").Play(Progress.Read(progress));
        }
    case [] or ["--help"]:
        Console.WriteLine($"{Help}\nA script begins with what it needs:\n  {string.Join("\n  ", ScriptFile.Forms)}\nand goes on with what is done:\n  {string.Join("\n  ", ScriptPlayer.Forms)}");
        return 0;
}

var isShown = args[0] == "--show";
var files = args.Skip(isShown ? 1 : 0).SelectMany(static path => Directory.Exists(path) ? Directory.GetFiles(path, "*.txt").Order() : (IEnumerable<string>)[path]).ToArray();
var pictures = Path.GetFullPath(Path.Combine(Assets.HomeFolder, "..", "artifacts", "playtests"));
var failed = 0;
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, static _ => Environment.Exit(1)); // so that its games and screens end, too
// One after the other. Those that start the game again and again take longest, so they come first.
var line = Partitioner.Create(files.OrderByDescending(static file => File.ReadLines(file).Contains("kill")), EnumerablePartitionerOptions.NoBuffering);
Parallel.ForEach(line, new ParallelOptions { MaxDegreeOfParallelism = isShown ? 1 : Math.Max(Environment.ProcessorCount / 2, 1) }, file =>
{
    var watch = Stopwatch.StartNew();
    var script = ScriptFile.Read(file);
    var failure = new ScriptRunner(script, Path.Combine(pictures, script.Name), isShown).Run();
    if (failure is not null) Interlocked.Increment(ref failed);
    Console.WriteLine($"{(failure is null ? "ok     " : "FAILED ")} {script.Name} ({watch.Elapsed.TotalSeconds:0} s){(failure is null ? "" : $"\n{failure}")}");
});
Console.WriteLine($"{files.Length - failed} passed, {failed} failed");
return failed == 0 ? 0 : 1;
