/*
 * Makes a Blueprint from a tree of elements in two passes. First AddObjectOrScript, AddScript,
 * AddRecord and AddChildren go down the tree and give each object, script and record a plan. Then
 * Finish collects the names, lets ReadAttributes turn texts and references into settings, and
 * numbers the plans that are good. The second pass has to wait for the first, since an attribute
 * may name an element further down. Mistakes are reported and marked through Break, and reading
 * goes on, so that one run can show many of them. The lists are never emptied, so a reader serves
 * for one file.
 */
namespace Grellix.Engine;

/// <summary>Turns the elements of a file into plans: finds their classes, reads their values and follows what they refer to.</summary>
sealed class PlanReader(List<Problem> problems)
{
    /// <summary>
    /// In the order of the file, a parent before what belongs to it. The position is the plan's
    /// Order.
    /// </summary>
    readonly List<ElementPlan> all = [];
    /// <summary>
    /// Each list is sorted by Order, as Finish fills it from the list of all plans; FirstFrom needs
    /// that.
    /// </summary>
    readonly Dictionary<string, List<ElementPlan>> byName = [];
    readonly Dictionary<ElementPlan, List<(ContentField Field, ElementPlan Record)>> records = [];
    /// <summary>
    /// Child elements that an owner's class didn't know, kept until ReadOwn hands them to its
    /// reader.
    /// </summary>
    readonly Dictionary<ElementPlan, List<ContentElement>> unknownChildren = [];
    readonly HashSet<ElementPlan> broken = [];
    /// <summary>
    /// Set when a mistake has no object around it that could be left out alone. The blueprint then
    /// has no elements.
    /// </summary>
    bool isWholeBroken;

    /// <summary>A place, or a template of an object.</summary>
    public Blueprint ReadObjects(ContentElement root, string name)
    {
        if (root.Name != "Scene") AddObjectOrScript(root, null, name);
        else
        {
            // A Scene gets no plan of its own; its children become plans without a parent.
            foreach (var attribute in root.Attributes) Report(attribute, $"A Scene has no '{attribute.Name}'");
            foreach (var child in root.Children) AddObjectOrScript(child, null);
        }

        return Finish();
    }

    /// <summary>Records only: an element of this type with all in it.</summary>
    public Blueprint ReadRecords(ContentElement root, Type type)
    {
        if (ContentClasses.Find(root.Name, type) is { } found) AddRecord(root, null, found);
        else Report(root, $"There is no element '{root.Name}'");
        return Finish();
    }

    Blueprint Finish()
    {
        foreach (var plan in all)
            if (plan.Name is { } name)
            {
                if (!byName.TryGetValue(name, out var same)) byName[name] = same = [];
                same.Add(plan);
            }

        // All names and the final value of each Last must be there before the first reference is
        // looked up.
        foreach (var plan in all) ReadAttributes(plan);

        var used = new List<ElementPlan>();
        // Only the outermost broken ones: what stands inside a plan that is left out isn't listed
        // again.
        var leftOut = new List<ElementPlan>();
        foreach (var plan in all)
        {
            // The parent comes earlier in the list, so its Index is settled by now, and a plan
            // whose parent was left out falls away with it.
            var isIn = !broken.Contains(plan) && !isWholeBroken && (plan.Parent is null || plan.Parent.Index >= 0);
            if (isIn)
            {
                // The number is the position in the blueprint's elements, by which settings later
                // find what was made.
                plan.Index = used.Count;
                used.Add(plan);
            }
            else if (broken.Contains(plan) && (plan.Parent is null || plan.Parent.Index >= 0)) leftOut.Add(plan);
        }

        return new Blueprint([.. used], leftOut);
    }

    void AddObjectOrScript(ContentElement element, ElementPlan? around, string? name = null)
    {
        var type = element.Name == "Object" ? null : ContentClasses.Find(element.Name, typeof(Script));
        if (type is null && element.Name != "Object")
        {
            Report(element, $"There is no element '{element.Name}'");
            // A name is given only for the root of a file. If that is unknown nothing remains,
            // while an unknown child of a Scene is merely passed over.
            if (around is null && name is not null) isWholeBroken = true;
            return;
        }

        var own = type is null ? null : ContentClass.Of(type);
        // A plain script joins the object around it. At the top there is none, so it gets an
        // object too, like a class that asks for its own.
        if (own is { HasOwnObject: false } && around is not null)
        {
            AddScript(element, own, around);
            return;
        }

        var plan = Add(new ElementPlan(element, ContentClass.Objects, around) { Name = element["name"] ?? name ?? element.DefaultName ?? element.Name });
        if (element.IsBroken) broken.Add(plan);
        // Object and script come from the same element here. The script takes over the children,
        // because some may belong to its fields.
        if (own is not null) AddScript(element, own, plan);
        else
            foreach (var child in element.Children) AddObjectOrScript(child, plan);
    }

    void AddScript(ContentElement element, ContentClass own, ElementPlan around)
    {
        var isObject = around.Element == element;
        if (own.IsOncePerObject && around.Scripts.Exists(other => other.Class == own)) Break(around, element, $"{element.Name} stands twice on one object");

        // The name goes to the object alone. If both had it, a reference to it would find two
        // elements and fail.
        var plan = Add(new ElementPlan(element, own, around) { Name = isObject ? null : element["name"] });
        around.Scripts.Add(plan);
        // Only the script from the object's own element may have objects and scripts in it; for
        // others the null forbids that.
        AddChildren(plan, isObject ? around : null);
    }

    ElementPlan AddRecord(ContentElement element, ElementPlan? owner, Type type)
    {
        var plan = Add(new ElementPlan(element, ContentClass.Of(type), owner) { Name = element["name"] });
        if (element.IsBroken) Break(plan);
        AddChildren(plan, null);
        return plan;
    }

    /// <summary>Child elements belong to a field of their owner. If not, those of an object's own element are objects and scripts.</summary>
    void AddChildren(ElementPlan owner, ElementPlan? ownObject)
    {
        foreach (var child in owner.Element.Children)
        {
            // Fields come first, even if a script of the same name exists. A class that reads its
            // element itself gives up only objects and known scripts, and the rest waits for its
            // reader.
            if (owner.Class.SlotOf(child.Name) is { } slot)
            {
                if (!records.TryGetValue(owner, out var known)) records[owner] = known = [];
                known.Add((slot.Field, AddRecord(child, owner, slot.Type)));
            }
            else if (ownObject is not null && (!owner.Class.ReadsElement || child.Name == "Object" || ContentClasses.Find(child.Name, typeof(Script)) is not null))
                AddObjectOrScript(child, ownObject);
            else if (owner.Class.ReadsElement)
            {
                if (!unknownChildren.TryGetValue(owner, out var unknown)) unknownChildren[owner] = unknown = [];
                unknown.Add(child);
            }
            else Break(owner, child, $"{owner.Element.Name} has no element '{child.Name}' in it");
        }
    }

    ElementPlan Add(ElementPlan plan)
    {
        plan.Order = all.Count;
        all.Add(plan);
        // Stretches each element around to the newest plan, so Order to Last spans exactly what is
        // inside. An object with Order 3 and two scripts ends with Last 5.
        for (var around = plan; around is not null; around = around.Parent) around.Last = plan.Order;
        return plan;
    }

    void ReadAttributes(ElementPlan plan)
    {
        var isOwnScript = plan.IsScript && plan.Parent!.Element == plan.Element;
        var hasOwnScript = plan.IsObject && plan.Scripts.Exists(script => script.Element == plan.Element);
        var unknown = new List<ContentAttribute>();
        foreach (var attribute in plan.Element.Attributes)
        {
            if (attribute.Name == "base") continue; // only there if it couldn't be taken over
            // Object and script share the element's attributes: those of objects go to the object,
            // even where the script has a field of that name.
            if (isOwnScript && ContentClass.Objects.Find(attribute.Name) is not null) continue;

            var field = plan.Class.Find(attribute.Name) ?? (plan.IsScript && attribute.Name == "enabled" ? ContentClass.Enabled : null);
            if (field is not null) ReadAttribute(plan, field, attribute);
            else if (attribute.Name != "name" && !hasOwnScript) unknown.Add(attribute);
        }

        // A name that was worked out, say from the base, isn't among the attributes, so it is set
        // separately.
        if (plan.IsObject && plan.Element["name"] is null) plan.Settings.Add(ContentClass.Objects.Find("name")!.ToValue(plan.Name!));
        // One setting for each field, so that a list gets its child elements together. They come
        // after the attributes and so win over an attribute of the same field.
        if (records.TryGetValue(plan, out var children))
            foreach (var group in children.GroupBy(static child => child.Field))
                plan.Settings.Add(group.Key.ToMade(Collect(group.Key, [.. group.Select(static child => new RecordSource(child.Record))])));

        if (plan.Class.Held is { } held)
        {
            plan.Settings.Add(held.ToMade(new HeldSource(Hold(plan, unknown))));
            return;
        }

        if (plan.Class.ReadsElement)
        {
            ReadOwn(plan, unknown);
            return;
        }

        foreach (var attribute in unknown) Break(plan, attribute, $"{plan.Element.Name} has no '{attribute.Name}'");
    }

    void ReadAttribute(ElementPlan plan, ContentField field, ContentAttribute attribute)
    {
        try
        {
            // A field with a kind takes text, one without refers to elements. An empty text gives
            // an empty list, but leaves a single reference as the class has set it.
            if (field.Kind is not null) plan.Settings.Add(field.ToValue(attribute.Value));
            else if (field.IsList) plan.Settings.Add(field.ToMade(Collect(field, Array.ConvertAll(Values.Split(attribute.Value), path => Refer(plan, path, field.ItemType)))));
            else if (attribute.Value.Length > 0) plan.Settings.Add(field.ToMade(Refer(plan, attribute.Value, field.Type)));
        }
        catch (FormatException exception)
        {
            Break(plan, attribute, $"{attribute.Name}: {exception.Message}");
        }
    }

    /// <summary>
    /// A field that is no list takes the last item. The brackets around the items matter: a bare
    /// Source[] would pass as the argument list itself, one argument for each item.
    /// </summary>
    static Source Collect(ContentField field, Source[] items) =>
        !field.IsList ? items[^1]
        : (Source)Activator.CreateInstance((field.Type.IsArray ? typeof(ArraySource<>) : typeof(ListSource<>)).MakeGenericType(field.ItemType), [items])!;

    void ReadOwn(ElementPlan plan, List<ContentAttribute> attributes)
    {
        // The reader may add problems without throwing, so the count shows whether anything went
        // wrong.
        var before = problems.Count;
        try
        {
            var reader = new ElementReader(attributes, unknownChildren.GetValueOrDefault(plan) ?? [], problems);
            plan.Read = ((IReadsElement)plan.Class.Make()).Read(reader);
        }
        catch (FormatException exception)
        {
            Report(plan.Element, exception.Message);
        }

        if (problems.Count > before) Break(plan);
    }

    /// <summary>The attributes are those of another element, whose name stands in one of them.</summary>
    List<HeldValue> Hold(ElementPlan plan, List<ContentAttribute> attributes)
    {
        var held = new List<HeldValue>();
        var name = plan.Element.Find(plan.Class.HeldNameField);
        ElementPlan? target = null;
        try
        {
            // Without a name the nearest object is meant. Interface elements have none, so there
            // it is the element two levels up.
            target = string.IsNullOrEmpty(name?.Value) ? plan.Object ?? plan.Parent?.Parent : Find(plan, name.Value, null).Target;
        }
        catch (FormatException exception)
        {
            // Only Find throws here, and it is called only with a name that isn't empty, so name
            // can't be null.
            Break(plan, name!, $"{name!.Name}: {exception.Message}");
        }

        if (target is null) return held;
        foreach (var attribute in attributes)
        {
            // The element's own fields come before those of its scripts, and among scripts the
            // first that has the field is taken.
            var owner = target.Class.Find(attribute.Name) is not null ? target : target.Scripts.Find(script => script.Class.Find(attribute.Name) is not null);
            if (owner is null)
            {
                Break(plan, attribute, $"'{target.Name ?? target.Element.Name}' has no '{attribute.Name}'");
                continue;
            }

            try
            {
                // The last argument is what the file says for the same attribute. If it says
                // nothing, the value before is read from the finished object. A field without a
                // kind throws and is reported below.
                held.Add(owner.Class.Find(attribute.Name)!.Hold(owner, attribute.Value, owner.Element[attribute.Name]));
            }
            catch (FormatException exception)
            {
                Break(plan, attribute, $"{attribute.Name}: {exception.Message}");
            }
        }

        return held;
    }

    ElementSource Refer(ElementPlan from, string path, Type type)
    {
        var (target, asTransform) = Find(from, path, type);
        return new ElementSource(target, asTransform);
    }

    /// <summary>The element of this name that is nearest: in the same object, else in the one around it, and so on.</summary>
    (ElementPlan Target, bool AsTransform) Find(ElementPlan from, string path, Type? type)
    {
        // "this" stops at the nearest object and never searches further out.
        if (path == "this")
            return from.Object is { } own && Fit(own, type) is { } self ? self : throw new FormatException($"This object has no {type?.Name}");

        var names = path.Split('/');
        // Only the last part of a path is looked up; IsAt checks the parts before it.
        var called = byName.GetValueOrDefault(names[^1]) ?? [];
        // Widens from the object to what is around it. A scope of null is the last round and
        // covers the whole file.
        for (var scope = from.Object ?? from.Parent; ; scope = scope.Parent)
        {
            (ElementPlan, bool)? found = null;
            var count = 0;
            // With a scope from 4 to 9 and elements of the name at 2, 6 and 12, FirstFrom starts
            // at the second and the loop ends before 12, so only 6 is looked at.
            for (var i = scope is null ? 0 : FirstFrom(called, scope.Order); i < called.Count && (scope is null || called[i].Order <= scope.Last); i++)
            {
                // What doesn't fit the type isn't counted, so an element of the same name but
                // another class does no harm.
                if (!IsAt(called[i], names) || Fit(called[i], type) is not { } fitting) continue;
                found = fitting;
                count++;
            }

            if (count == 1) return found!.Value;
            // Two in the same scope are an error at once; going further out would only find more.
            if (count > 1) throw new FormatException($"'{path}' occurs {count} times; name it by its path");
            // The type can't be null where it is named: without one any element at this path would
            // have fitted.
            if (scope is null) throw new FormatException(called.Exists(one => IsAt(one, names)) ? $"'{path}' has no {type!.Name}" : $"Nothing here is called '{path}'");
        }
    }

    /// <summary>Elements are called in the order of the file.</summary>
    static int FirstFrom(List<ElementPlan> called, int order)
    {
        // Binary search for the first element at or after the order; gives the count if all stand
        // before it.
        var (from, to) = (0, called.Count);
        while (from < to)
        {
            var middle = (from + to) / 2;
            if (called[middle].Order < order) from = middle + 1;
            else to = middle;
        }

        return from;
    }

    /// <summary>What of an element a field of this type can hold: the element itself, or a script of the object.</summary>
    static (ElementPlan Target, bool AsTransform)? Fit(ElementPlan plan, Type? type)
    {
        // Without a type, as in Hold, the element itself is wanted and not one of its scripts.
        if (type is null || type.IsAssignableFrom(plan.Class.Type)) return (plan, false);
        if (type == typeof(Transform)) return plan.IsObject ? (plan, true) : null;
        return plan.Scripts.Find(script => type.IsAssignableFrom(script.Class.Type)) is { } script ? (script, false) : null;
    }

    static bool IsAt(ElementPlan plan, ReadOnlySpan<string> path)
    {
        // Compares from the end upwards: for "Lamp/Bulb" the plan must be Bulb and its parent
        // Lamp. What lies above Lamp doesn't matter, so a path needn't start at the root.
        for (var at = plan; path.Length > 0; at = at.Parent, path = path[..^1])
            if (at is null || at.Name != path[^1]) return false;
        return true;
    }

    void Break(ElementPlan plan, ContentAttribute attribute, string message)
    {
        Report(attribute, message);
        Break(plan);
    }

    void Break(ElementPlan plan, ContentElement element, string message)
    {
        Report(element, message);
        Break(plan);
    }

    /// <summary>A mistake costs the whole object: half of it might do harm.</summary>
    void Break(ElementPlan plan)
    {
        // Scripts and records take their object with them. Where there is no object, everything is
        // left out.
        if (plan.Object is { } whole) broken.Add(whole);
        else isWholeBroken = true;
    }

    void Report(ContentElement element, string message) => problems.Add(new Problem(element.File, element.Line, message));

    void Report(ContentAttribute attribute, string message) => problems.Add(new Problem(attribute.File, attribute.Line, message));
}
