// Lays out Frostcap's ground: each pixel of Frostcap.png is a cell of 12 metres, its colour a brush.
// To be run after each change of the picture or the rules: dotnet run --project tools/Tiles -c Release
using System.Runtime.CompilerServices;
using System.Text;
using Grellix.Domain;
using Grellix.Engine;
using Grellix.Game;
using SkiaSharp;

// Fixed, so that the generator handed to Choose starts alike in each run.
const int Seed = 856434;
// Stands for a cell without a template; the legend then names only the brush.
const string Bare = "-";

GC.KeepAlive(typeof(GameDef));
Assets.Open(Assets.HomeFolder);
var folder = Path.GetDirectoryName(ThisFile())!;
var (colors, sets) = ReadRules(File.ReadAllLines(Path.Combine(folder, "Frostcap.txt")));
using var picture = SKBitmap.Decode(Path.Combine(folder, "Frostcap.png"));

var size = picture.Width;
// Cells count from the south-west, pixels from the top left, so rows are flipped: with size 4,
// cell 5 is x 1, y 1 and reads pixel (1, 2). The width serves for both directions, so the picture
// must be square.
var painted = new Chunk(size, [.. Enumerable.Range(0, size * size).Select(cell => new GridNode(BrushOf(picture.GetPixel(cell % size, size - 1 - cell / size)), null, 0))]);
var (letters, rows, random) = (new Dictionary<(string Brush, string Template), char>(), new StringBuilder(), new Random(Seed));
// Rows are written north first; this order also decides which cell draws from the generator when.
for (var y = size - 1; y >= 0; y--)
{
    for (var x = 0; x < size; x++)
    {
        var brush = painted.GetBrushAtPosition(x, y)!;
        var (template, turn) = sets.Find(set => set.Brush == brush)?.Choose(painted, x, y, random) ?? (Bare, 0);
        // A new pair of brush and template gets the next letter: the first 'a', the second 'b'.
        if (!letters.TryGetValue((brush, template), out var letter)) letters[(brush, template)] = letter = (char)('a' + letters.Count);
        rows.Append(letter).Append(turn);
    }

    rows.Append('\n');
}

var file = Path.Combine(Assets.HomeFolder, "tiles", "Frostcap.txt");
Directory.CreateDirectory(Path.GetDirectoryName(file)!);
// The legend goes first, one line for each letter, then the rows.
File.WriteAllText(file, string.Concat(letters.Select(static kind => $"{kind.Value} {kind.Key.Brush}{(kind.Key.Template == Bare ? "" : $" {kind.Key.Template}")}\n")) + rows);
Console.WriteLine($"{size} × {size} cells, {letters.Count} kinds of tiles");

// The smallest sum of differences in red, green and blue wins, so a slightly different shade still
// finds its brush.
string BrushOf(SKColor pixel) =>
    colors.MinBy(brush => Math.Abs(brush.Value.Red - pixel.Red) + Math.Abs(brush.Value.Green - pixel.Green) + Math.Abs(brush.Value.Blue - pixel.Blue)).Key;

// "brush NAME COLOUR", or "tile BRUSH PRIORITY TEMPLATE" and below it three rows of neighbours, north first.
static (Dictionary<string, SKColor>, List<RuleSet>) ReadRules(string[] lines)
{
    var (colors, sets) = (new Dictionary<string, SKColor>(), new List<RuleSet>());
    for (var i = 0; i < lines.Length; i++)
    {
        // At most four parts, so a template's name may contain spaces. Lines of another form are
        // skipped.
        switch (lines[i].Split(' ', 4))
        {
            case ["brush", var name, var color]:
                colors[name] = SKColor.Parse(color);
                sets.Add(new RuleSet(name, []));
                break;
            case ["tile", var brush, var priority, var template]:
                var around = string.Join(' ', lines[(i + 1)..(i + 4)]).Split(' ', StringSplitOptions.RemoveEmptyEntries);
                // A brush's own line must come before its tiles, or Find returns null here.
                sets.Find(set => set.Brush == brush)!.Rules.Add((new RulePreset(int.Parse(priority), around), template));
                i += 3;
                break;
        }
    }

    return (colors, sets);
}

// The compiler fills in the path of this source, so the working directory doesn't matter.
static string ThisFile([CallerFilePath] string path = "") => path;
