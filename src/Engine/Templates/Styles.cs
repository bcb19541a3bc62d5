using System.Reflection;

namespace Grellix.Engine.Templates;

sealed class SidesKind : ValueKind<Sides>
{
    public override Sides Read(string text)
    {
        var numbers = Array.ConvertAll(text.Split(' ', StringSplitOptions.RemoveEmptyEntries), static part => Values.Number(part));
        return numbers switch
        {
            [var all] => new Sides(all, all, all, all),
            [var across, var along] => new Sides(across, along, across, along),
            [var left, var top, var right, var bottom] => new Sides(left, top, right, bottom),
            _ => throw new FormatException($"'{text}' isn't one, two or four numbers"),
        };
    }
}

/// <summary>A width or height: in units, as much as there is, or by content.</summary>
public readonly record struct Extent(float Units, bool Fills = false)
{
    public static readonly Extent Fill = new(0, true);

    public bool IsByContent => Units == 0 && !Fills;

    public static implicit operator Extent(float units) => new(units);
}

sealed class ExtentKind : ValueKind<Extent>
{
    public override Extent Read(string text) => text == "fill" ? Extent.Fill : new Extent(Values.Number(text));

    public override Extent Blend(Extent from, Extent to, float share) => from.Fills || to.Fills ? base.Blend(from, to, share) : new Extent(from.Units + (to.Units - from.Units) * share);
}

/// <summary>All that a style can say. What it leaves out stays as it was.</summary>
public abstract class StyleValues
{
    public Color? fill, edge, shadow;
    public float? edgeWidth, lip, corner, rim, drop, blur;

    public Color? color, outline;
    public float? size, outlineWidth, lineHeight, leastScale;
    public TextAlign? align;
    public bool? wraps;

    /// <summary>The colour of what moves in an element: a bar's content, a knob.</summary>
    public Color? accent;
    public Sides? padding;
    public float? gap;
    public Extent? width, height;

    /// <summary>What is as wide as its content is no wider than this.</summary>
    public float? mostWidth;
}

public sealed class Variant : StyleValues
{
    public string name = "";
}

/// <summary>The look of a kind of element, or a look with a name; its variants change it.</summary>
public sealed class Style : StyleValues
{
    public string name = "";

    /// <summary>The kind of element that always looks like this.</summary>
    public string of = "";
    public List<Variant> variants = [];
}

/// <summary>The file of styles.</summary>
public sealed class Styles
{
    const string Address = "ui/styles";

    static readonly FieldInfo[] all = typeof(StyleValues).GetFields();
    static readonly FieldInfo[] ofText =
        [.. all.Where(static field => field.Name is "color" or "outline" or "size" or "outlineWidth" or "lineHeight" or "leastScale" or "align" or "wraps")];

    [ThreadStatic] static Styles? current;
    [ThreadStatic] static int version;

    public List<Style> styles = [];

    readonly Dictionary<(Look? Around, string Kind, string Names, string Variant), Look> looks = [];

    /// <summary>The styles of the open content.</summary>
    public static Styles Current
    {
        get
        {
            if (current is not null && version == Assets.Version) return current;
            version = Assets.Version;
            return current = Assets.Has(AssetKind.Interface, Address) ? ViewTemplate.ReadRecord<Styles>(Address, null) ?? new Styles() : new Styles();
        }
    }

    public bool Has(string name) => styles.Exists(style => style.name == name);

    internal static bool IsAddress(string address) => address == Address;

    /// <summary>How an element looks: its kind, then what texts take over from around it, then its own styles in order, each with its variant.</summary>
    internal Look Resolve(Look? around, string kind, string names, string variant)
    {
        var key = (around, kind, names, variant);
        if (looks.TryGetValue(key, out var known)) return known;

        var look = new Look();
        var isText = kind == nameof(Text);
        var ofKind = styles.Find(style => style.of == kind);
        if (isText && ofKind is not null) Put(look, ofKind, all);
        if (around is not null) Put(look, around.ForTexts, ofText);
        if (!isText && ofKind is not null) Add(ofKind);
        foreach (var name in names.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (styles.Find(style => style.name == name) is { } style)
                Add(style);

        look.Finish();
        return looks[key] = look;

        void Add(Style style)
        {
            Put(look, style, all);
            if (variant.Length > 0 && style.variants.Find(one => one.name == variant) is { } own) Put(look, own, all);
        }
    }

    static void Put(StyleValues into, StyleValues from, FieldInfo[] fields)
    {
        foreach (var field in fields)
            if (field.GetValue(from) is { } value)
            {
                field.SetValue(into, value);
                if (into is Look look && from is not Look && Array.IndexOf(ofText, field) >= 0) field.SetValue(look.ForTexts, value);
            }
    }
}

/// <summary>A finished look, ready to paint with. Elements that look alike share it.</summary>
sealed class Look : StyleValues
{
    /// <summary>What texts within take over.</summary>
    public Inherited ForTexts { get; } = new();

    public PanelLook? Panel { get; private set; }

    /// <summary>The panel of what is switched on.</summary>
    public PanelLook? PanelOn { get; private set; }

    public TextLook Text { get; private set; } = null!;

    public TextLook Markup { get; private set; } = null!;

    public Sides Padding => padding ?? default;

    public float Gap => gap ?? 0;

    public void Finish()
    {
        if (fill is not null || edge is not null)
        {
            var basis = new PanelLook();
            var inner = fill ?? Color.Clear;
            Panel = new PanelLook
            {
                Fill = inner,
                Edge = edge ?? inner.Shaded(-0.28f),
                EdgeWidth = edgeWidth ?? basis.EdgeWidth,
                Lip = lip ?? basis.Lip,
                Corner = corner ?? basis.Corner,
                Rim = rim ?? basis.Rim,
                Shadow = shadow ?? basis.Shadow,
                ShadowDrop = drop ?? basis.ShadowDrop,
                ShadowBlur = blur ?? basis.ShadowBlur,
            };
        }

        if (Panel is not null && accent is { } on) PanelOn = Panel with { Fill = on, Edge = on.Shaded(-0.28f) };

        var text = new TextLook();
        Text = new TextLook
        {
            Size = size ?? text.Size,
            Color = color ?? text.Color,
            Outline = outline ?? text.Outline,
            OutlineWidth = outlineWidth ?? text.OutlineWidth,
            LineHeight = lineHeight ?? text.LineHeight,
            LeastScale = leastScale ?? text.LeastScale,
            Align = align ?? text.Align,
            Wraps = wraps ?? text.Wraps,
        };
        Markup = Text with { HasMarkup = true };
    }

    public sealed class Inherited : StyleValues;
}

/// <summary>Names of styles, with blanks between. One that doesn't exist is a mistake in the file.</summary>
public readonly record struct StyleNames(string Names)
{
    public override string ToString() => Names ?? "";
}

sealed class StyleNamesKind : ValueKind<StyleNames>
{
    public override StyleNames Read(string text)
    {
        foreach (var name in text.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            if (!Styles.Current.Has(name))
                throw new FormatException($"There is no style '{name}'");
        return new StyleNames(text);
    }
}
