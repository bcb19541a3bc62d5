namespace Grellix.Engine.Templates;

/// <summary>A template of the interface, as a file describes it. Its address is "ui/" and the file's name.</summary>
public sealed class ViewTemplate
{
    static readonly Lazy<ViewCatalog?> catalog = new(static () => ContentClasses.MakeAll<ViewCatalog>().FirstOrDefault());

    [ThreadStatic] static DateTime lastSaved;

    [field: ThreadStatic]
    static Atom<int> Reloads => field ??= new Atom<int>(0);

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

    /// <summary>For whoever draws templates while the game runs: reads all anew if a file was saved since the last call. Views are made again then.</summary>
    public static bool ReloadChanged()
    {
        var newest = Assets.Find(AssetKind.Interface.Label).Select(static address => File.GetLastWriteTimeUtc(Assets.PathOf(AssetKind.Interface, address))).Max();
        var isNewer = lastSaved != default && newest > lastSaved;
        lastSaved = newest;
        if (!isNewer) return false;
        Assets.Reopen();
        Reloads.Value++;
        return true;
    }

    /// <summary>How often templates were read anew. Who reads it is asked again when they are.</summary>
    internal static int Version => Reloads.Value;

    internal static void Check(string address, List<Problem> problems)
    {
        var blueprint = ReadBlueprint(address, typeof(Element), problems);
        if (blueprint.Elements.Length == 0 || blueprint.Elements[0].Element.Find("for") is not { } views) return;
        if (blueprint.Elements[0].Element.Find("preview") is { } preview && catalog.Value?.Find(Values.Split(views.Value)[0]) is { } shown)
            foreach (var name in Values.Split(preview.Value).Select(static value => value.Split('=')[0].Trim()))
                if (!shown.Variables.Contains(name)) problems.Add(new Problem(preview.File, preview.Line, $"preview: there is no variable '{name}'"));

        foreach (var view in Values.Split(views.Value))
        {
            if (catalog.Value?.Find(view) is { } names)
            {
                CheckNames(blueprint, view, names.Variables, names.Events, problems);
                CheckFields(blueprint, view, names, problems);
            }
            else if (catalog.Value is not null) problems.Add(new Problem(views.File, views.Line, $"There is no view '{view}'"));
        }
    }

    /// <summary>Every name in braces must be a variable, every event one that the view has. Adapters add variables of their own.</summary>
    static void CheckNames(Blueprint blueprint, string view, IReadOnlySet<string> variables, IReadOnlySet<string> events, List<Problem> problems)
    {
        var own = blueprint.Elements.Where(static plan => typeof(ViewPart).IsAssignableFrom(plan.Class.Type)).Select(static plan => plan.Element["name"]).ToHashSet();
        foreach (var plan in blueprint.Elements)
        {
            if (IsInSlot(plan)) continue; // that is another view's template
            foreach (var attribute in plan.Element.Attributes)
            {
                var isEvent = attribute.Name is "click" or "change" or "submit" || (attribute.Name == "end" && plan.Class.Type == typeof(Clip));
                IEnumerable<string> names = isEvent ? [attribute.Value]
                    : !attribute.Value.Contains('{') ? []
                    : new ViewText(attribute.Value).Parts.Where(static part => part.Value is not null).SelectMany(part => part.Value!.Names(variables.Contains));
                foreach (var name in names)
                    if (!(isEvent ? events : variables).Contains(name) && !own.Contains(name))
                        problems.Add(new Problem(attribute.File, attribute.Line, $"{attribute.Name}: {view} has no {(isEvent ? "event" : "variable")} '{name}'"));
            }
        }
    }

    /// <summary>Every field that the template sets must be there. A slot of an unknown name is misspelt if the view lacks another one; else it is for children that come by name.</summary>
    static void CheckFields(Blueprint blueprint, string view, ViewNames names, List<Problem> problems)
    {
        var own = blueprint.Elements.Where(static plan => !IsInSlot(plan) && plan.Element.Find("name") is not null).ToLookup(static plan => plan.Class.Type);
        foreach (var field in own[typeof(Field)].Select(static plan => plan.Element.Find("name")!))
            if (!names.Fields.Contains(field.Value)) problems.Add(new Problem(field.File, field.Line, $"name: {view} has no field '{field.Value}'"));

        var slots = own[typeof(Slot)].Select(static plan => plan.Element.Find("name")!).ToList();
        if (names.Panels.Except(slots.Select(static slot => slot.Value)).FirstOrDefault() is not { } missing) return;
        foreach (var slot in slots)
            if (!names.Panels.Contains(slot.Value)) problems.Add(new Problem(slot.File, slot.Line, $"name: {view} has no panel '{slot.Value}', only '{missing}'"));
    }

    static bool IsInSlot(ElementPlan plan)
    {
        for (var around = plan.Parent; around is not null; around = around.Parent)
            if (around.Class.Type == typeof(Slot)) return true;
        return false;
    }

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
