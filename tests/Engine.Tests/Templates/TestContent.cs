/*
 * Provides what the template tests stand on: content files in a temporary folder, a view made of
 * named values and events, and small replacements for the formula language and the catalog of
 * views. A test writes its files through TestContent, fills a TestView with With and Hears, and
 * lets Show build the template, bind it and lay it out. What the controls raise ends up in
 * TestView.Heard, in the order in which it happened.
 */
using Grellix.Engine.Templates;

namespace Grellix.Engine.Tests;

/// <summary>Content files that a test writes itself, opened over the game's own styles and colours.</summary>
sealed class TestContent : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("grellix").FullName;

    /// <param name="files">Names below the content folder, and what stands in them.</param>
    public TestContent(params ReadOnlySpan<(string Name, string Text)> files)
    {
        // The files are written before the folder is opened, so that opening already finds them.
        foreach (var (name, text) in files) Write(name, text);
        Assets.Open(Assets.HomeFolder, folder);
    }

    /// <summary>
    /// Creates the folders in between, since names such as "interface/One.xml" have several parts.
    /// An existing file is replaced.
    /// </summary>
    public void Write(string name, string text)
    {
        var path = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    public void Dispose() => Directory.Delete(folder, true);

    /// <summary>A layer that shows one template, laid out on a canvas of 1080 × 1920.</summary>
    public static (ElementLayer Layer, Element Root) Show(string address, IViewSource view)
    {
        var layer = new ElementLayer(0, Lifetime.Eternal);
        var root = ViewTemplate.Find(address)!.Make();
        layer.Root.Add(root);
        root.Bind(view, Lifetime.Eternal);
        // Layout happens as frames turn; without this one the bounds that tests read right
        // afterwards would not be worked out yet.
        Frame.Turn(0.02);
        return (layer, root);
    }
}

/// <summary>A view with whatever a test needs.</summary>
sealed class TestView : IViewSource
{
    readonly List<ViewVariable> variables = [];
    readonly List<ViewEvent> events = [];

    /// <summary>
    /// One entry for each raised event: its name, followed by the value if it carries one, as in
    /// "flag False".
    /// </summary>
    public List<string> Heard { get; } = [];

    public IReadOnlyList<ViewVariable> Variables => variables;

    public IReadOnlyList<ViewEvent> Events => events;

    /// <summary>
    /// The type of the reactive value picks the overload and with it the kind of variable. These
    /// return the view itself so that calls can be chained.
    /// </summary>
    public TestView With(string name, IReactive<string?> value) => With(new ViewVariableText(name) { Source = value });

    public TestView With(string name, IReactive<bool> value) => With(new ViewVariableFlag(name) { Source = value });

    public TestView With(string name, IReactive<int> value) => With(new ViewVariableInteger(name) { Source = value });

    public TestView With(string name, IReactive<float> value) => With(new ViewVariableFloat(name) { Source = value });

    public TestView Hears(params ReadOnlySpan<string> names)
    {
        foreach (var name in names)
        {
            var heard = new ViewEvent(name);
            // The handler just writes the name down. Nothing is changed in the view's values, so a
            // test has to do that itself if a click is meant to have an effect.
            heard.Add(() => Heard.Add(name));
            events.Add(heard);
        }

        return this;
    }

    public TestView Hears<T>(string name)
    {
        var heard = new ViewEvent<T>(name);
        heard.Add(value => Heard.Add($"{name} {value}"));
        events.Add(heard);
        return this;
    }

    TestView With(ViewVariable variable)
    {
        variables.Add(variable);
        return this;
    }
}

/// <summary>Stands in for the game's own language: "NOT(name)" and "name * name".</summary>
sealed class TestFormulas : ViewFormulas
{
    public override ViewVariable Compile(string formula, IReadOnlyList<ViewVariable> variables)
    {
        // An unknown name is a FormatException, raised while compiling and not when the value is
        // first read.
        ViewVariable Find(string name) => variables.FirstOrDefault(variable => variable.Name == name) ?? throw new FormatException($"There is no '{name}'");
        if (formula.StartsWith("NOT("))
        {
            // Cuts off the four characters of "NOT(" and the closing bracket, so "NOT(open)" gives
            // "open".
            var flag = Find(formula[4..^1]);
            return new ViewVariableFlag(formula) { Source = new Computed<bool>(Lifetime.Eternal, () => !flag.IsTrue) };
        }

        // A name may come up repeatedly: "share * share" with 0.25 gives 1 × 0.25 × 0.25 = 0.0625.
        // A name on its own is a single factor.
        var factors = formula.Split('*', StringSplitOptions.TrimEntries).Select(Find).ToArray();
        return new ViewVariableFloat(formula) { Source = new Computed<float>(Lifetime.Eternal, () => factors.Aggregate(1f, static (product, factor) => product * factor.Number)) };
    }

    /// <summary>
    /// Has to cover the same two forms as Compile. Names that occur twice are returned twice.
    /// </summary>
    public override IEnumerable<string> NamesIn(string formula) => formula.Replace("NOT(", "").TrimEnd(')').Split('*', StringSplitOptions.TrimEntries);
}

sealed class TestCatalog : ViewCatalog
{
    /// <summary>
    /// Knows one view; for another name the result is null, which the content check reports as a
    /// mistake.
    /// </summary>
    public override ViewNames? Find(string view) =>
        view == "ShopView" ? new(new HashSet<string> { "price", "open" }, new HashSet<string> { "buy" }, new HashSet<string> { "speed" }, new HashSet<string> { "goods" }) : null;
}
