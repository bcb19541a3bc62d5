namespace Grellix.Engine;

/// <summary>A name of the palette, or "#rrggbb". Names are looked up for each new object, as a place may replace some.</summary>
sealed class ColorKind : ValueKind<Color>
{
    public override Color Read(string text) => Palette.TryRead(text, out var color) ? color : throw new FormatException($"There is no colour '{text}'");

    public override bool IsLate(string text) => !text.StartsWith('#');

    public override Color Blend(Color from, Color to, float share) => from + (to - from) * share;
}

/// <summary>The content's file of colours. Each attribute in it is one, the elements only group them.</summary>
static class PaletteFile
{
    public static void Load(List<Problem> problems)
    {
        if (!Assets.Has(AssetKind.Common, "palette")) return;

        Palette.Clear();
        var file = Assets.FileOf(AssetKind.Common, "palette");
        if (ContentElement.Read(file.Path, file.Name, problems) is { } root) Define(root, problems);
    }

    static void Define(ContentElement group, List<Problem> problems)
    {
        foreach (var attribute in group.Attributes)
        {
            if (Color.TryParse(attribute.Value, out var color)) Palette.Define(attribute.Name, color);
            else problems.Add(new Problem(attribute.File, attribute.Line, $"{attribute.Name}: '{attribute.Value}' is no colour"));
        }

        foreach (var child in group.Children) Define(child, problems);
    }
}

/// <summary>Replaces colours of the palette while its place is open.</summary>
[OncePerObject]
public sealed class Colors : Script, IReadsElement
{
    public object Read(ElementReader element)
    {
        var colors = new List<(string, Color)>();
        foreach (var attribute in element.Attributes)
        {
            if (Palette.TryRead(attribute.Name, out _)) colors.Add((attribute.Name, element.Read<Color>(attribute)));
            else element.Report(attribute, $"There is no colour '{attribute.Name}' to replace");
        }

        return colors;
    }

    public void Take(object? read)
    {
        foreach (var (name, color) in (List<(string, Color)>)read!) Palette.Override(name, color);
    }

    protected override void OnDestroyed() => Palette.EndOverrides();
}
