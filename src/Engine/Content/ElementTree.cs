namespace Grellix.Engine;

/// <summary>A file whose elements are no scene objects but classes of their own, all derived from T: a template of the interface.</summary>
/// <remarks>Child elements belong to the fields that take them, as in all content files. So T has a list of T for what stands in it.</remarks>
public sealed class ElementTree<T> where T : class
{
    readonly Blueprint blueprint;

    ElementTree(Blueprint blueprint, ContentElement source) => (this.blueprint, Source) = (blueprint, source);

    /// <summary>The file's elements with all that they take over, for rules of the content check.</summary>
    public ContentElement Source { get; }

    /// <summary>Reads a file. One with mistakes gives none.</summary>
    /// <param name="kind">Where the file belongs.</param>
    /// <param name="address">Its address.</param>
    /// <param name="problems">Takes the mistakes.</param>
    public static ElementTree<T>? Read(AssetKind kind, string address, List<Problem> problems)
    {
        var before = problems.Count;
        if (new ElementFiles(problems).Read(kind, address) is not { } source) return null;

        var blueprint = new PlanReader(problems).ReadRecords(source, typeof(T));
        return problems.Count > before || blueprint.Elements.Length == 0 ? null : new ElementTree<T>(blueprint, source);
    }

    /// <summary>Makes new objects of all elements and returns the root.</summary>
    public T Make()
    {
        var made = Array.ConvertAll(blueprint.Elements, static element => element.Class.Make());
        blueprint.Elements[0].Fill(made[0], made);
        return (T)made[0];
    }
}
