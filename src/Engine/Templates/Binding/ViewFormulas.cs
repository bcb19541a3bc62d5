namespace Grellix.Engine;

/// <summary>Works out the formulas in templates. The game's own language stands above this floor: the class that knows it is found by its base.</summary>
public abstract class ViewFormulas
{
    /// <summary>A value that follows the variables that the formula names.</summary>
    /// <exception cref="FormatException">The formula is wrong; the message says how.</exception>
    public abstract ViewVariable Compile(string formula, IReadOnlyList<ViewVariable> variables);

    /// <summary>The names that a formula uses, for the check of the content.</summary>
    public abstract IEnumerable<string> NamesIn(string formula);
}

/// <summary>Writes a number in a way of its own: <c>{ratio:percent}</c>. Found by its base, like <see cref="ViewFormulas"/>.</summary>
public abstract class ViewFormat(string name)
{
    public string Name { get; } = name;

    public abstract void Write(TextBuilder text, ViewVariable variable);
}

/// <summary>Knows the names that each view has, so that templates can be checked against them. Found by its base.</summary>
public abstract class ViewCatalog
{
    /// <summary>The names of a view, or nothing if there is no such view.</summary>
    public abstract ViewNames? Find(string view);
}

/// <summary>What a template can name of its view.</summary>
/// <param name="Variables">In braces.</param>
/// <param name="Events">What its buttons and clips raise.</param>
/// <param name="Fields">What it can set.</param>
/// <param name="Panels">Slots for the children.</param>
public sealed record ViewNames(IReadOnlySet<string> Variables, IReadOnlySet<string> Events, IReadOnlySet<string> Fields, IReadOnlySet<string> Panels);

/// <summary>Texts in the player's language.</summary>
public static class ViewTexts
{
    /// <summary>Gives the text of a key. What it reads wakes whoever shows the text, as when the language changes.</summary>
    [field: ThreadStatic]
    public static Func<ReadOnlySpan<char>, string>? Localize { get; set; }
}
