namespace Grellix.Engine;

/// <summary>A file of elements, ready to make any number of instances.</summary>
sealed class Blueprint(ElementPlan[] elements, IReadOnlyList<ElementPlan> leftOut)
{
    /// <summary>Parents stand before what belongs to them.</summary>
    public ElementPlan[] Elements { get; } = elements;

    /// <summary>Broken objects, without those below them.</summary>
    public IReadOnlyList<ElementPlan> LeftOut { get; } = leftOut;

    /// <summary>What <see cref="SceneObject.Restore"/> sets on each object and script: the values that the first instance had when it was handed out.</summary>
    public Setting[][]? Fresh { get; set; }

    /// <summary>Reads a place or the template of an object.</summary>
    public static Blueprint Read(AssetKind kind, string address, List<Problem> problems) =>
        new ElementFiles(problems).Read(kind, address) is { } root ? new PlanReader(problems).ReadObjects(root, ElementFiles.ShortName(address)) : new Blueprint([], []);

    /// <summary>For the game: mistakes are logged, and what they concern is left out.</summary>
    public static Blueprint Read(AssetKind kind, string address)
    {
        var problems = new List<Problem>();
        var blueprint = Read(kind, address, problems);
        foreach (var problem in problems) Log.Error(problem.ToString());
        foreach (var plan in blueprint.LeftOut) Log.Error($"'{plan.Name}' is left out of '{address}' ({plan.Element.File}:{plan.Element.Line})");
        return blueprint;
    }
}
