namespace Grellix.Engine.Templates;

/// <summary>A template of the interface, as a file describes it. Its address is "ui/" and the file's name.</summary>
public sealed class ViewTemplate
{
    Blueprint? blueprint;

    internal ViewTemplate(string address) => Address = address;

    public string Address { get; }

    // Read when it is first needed; its mistakes are logged then.
    Blueprint Blueprint => blueprint ??= ReadBlueprint(Address, typeof(Element), null);

    /// <summary>The template at an address, or none if there is no such file or it is broken. Its mistakes are logged once.</summary>
    public static ViewTemplate? Find(string address)
    {
        if (!Assets.Has(AssetKind.Interface, address)) return null;
        var template = Assets.Load<ViewTemplate>(address);
        return template.Blueprint.Elements.Length > 0 ? template : null;
    }

    /// <summary>Makes the elements of one view.</summary>
    public Element Make()
    {
        var root = Make<Element>(Blueprint);
        root.Adopt();
        return root;
    }

    internal static void Check(string address, List<Problem> problems) => ReadBlueprint(address, typeof(Element), problems);

    /// <summary>Reads a file that describes something else than elements.</summary>
    internal static T? ReadRecord<T>(string address, List<Problem>? problems) where T : class
    {
        var blueprint = ReadBlueprint(address, typeof(T), problems);
        return blueprint.Elements.Length > 0 ? Make<T>(blueprint) : null;
    }

    static Blueprint ReadBlueprint(string address, Type type, List<Problem>? problems)
    {
        var found = new List<Problem>();
        var blueprint = new ElementFiles(found).Read(AssetKind.Interface, address) is { } root
            ? new PlanReader(found).ReadRecords(root, type)
            : new Blueprint([], []);
        if (problems is not null) problems.AddRange(found);
        else
            foreach (var problem in found) Log.Error(problem.ToString());
        return blueprint;
    }

    static T Make<T>(Blueprint blueprint) where T : class
    {
        var made = new object?[blueprint.Elements.Length];
        for (var i = 0; i < made.Length; i++) made[i] = blueprint.Elements[i].Class.Make();
        blueprint.Elements[0].Fill(made[0]!, made);
        return (T)made[0]!;
    }
}

sealed class ViewTemplateReader() : AssetReader<ViewTemplate>(AssetKind.Interface)
{
    public override ViewTemplate Read(string address, string path) => new(address);
}

/// <summary>Reads the styles and every template.</summary>
sealed class ViewTemplateRule : ContentRule
{
    public override void Check(ContentCheck check)
    {
        var problems = new List<Problem>();
        foreach (var address in Assets.Find(AssetKind.Interface.Label))
        {
            if (Styles.IsAddress(address)) ViewTemplate.ReadRecord<Styles>(address, problems);
            else ViewTemplate.Check(address, problems);
        }

        foreach (var problem in problems) check.Report(problem);
    }
}
