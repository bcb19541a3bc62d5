using System.Numerics;

namespace Grellix.Engine;

/// <summary>What was made from a blueprint in one go: a place, or an object with all below it.</summary>
sealed class Instantiation
{
    readonly Blueprint blueprint;

    // By the number of the element. Nothing where a class failed.
    readonly object?[] made;

    Instantiation(Blueprint blueprint, Template? template)
    {
        this.blueprint = blueprint;
        Template = template;
        made = new object?[blueprint.Elements.Length];
    }

    public Template? Template { get; }

    /// <summary>What the parts remember. Those of a scene are never put back, so they may forget each other.</summary>
    Instantiation? Whole => Template is null ? null : this;

    /// <summary>Fills a new scene.</summary>
    public static void Make(Blueprint blueprint, Scene scene)
    {
        var instance = new Instantiation(blueprint, null);
        instance.MakeAll(null, scene);
        var roots = new List<SceneObject>();
        for (var i = 0; i < instance.made.Length; i++)
            if (blueprint.Elements[i] is { IsObject: true, Parent: null }) roots.Add((SceneObject)instance.made[i]!);
        SceneObject.Wake([.. roots]);
    }

    /// <param name="blueprint">Of a template.</param>
    /// <param name="template">What the object will name as its template.</param>
    /// <param name="parent">What it hangs below, if anything.</param>
    /// <param name="place">Where it stands in the world. Otherwise it stands as the template says.</param>
    public static SceneObject Make(Blueprint blueprint, Template template, Transform? parent, (Vector3 Position, Quaternion Rotation)? place)
    {
        if (parent is { Object.IsAlive: false }) throw new InvalidOperationException($"'{parent.Object.Path}' is destroyed and takes no children");

        var instance = new Instantiation(blueprint, template);
        instance.MakeAll(parent, parent?.Object.Scene ?? Scenes.Current);
        var root = (SceneObject)instance.made[0]!;
        root.Instance = instance;
        if (place is var (position, rotation)) root.Transform.Place(position, rotation);
        SceneObject.Wake(root);
        if (blueprint.Fresh is null && root.IsActiveInScene) blueprint.Fresh = instance.Keep();
        return root;
    }

    /// <summary>Makes again what was destroyed, removes what was added, and sets all as it was at first.</summary>
    public void Restore()
    {
        var root = (SceneObject)made[0]!;
        if (!root.IsAlive) throw new InvalidOperationException($"'{root.Name}' is destroyed and can't be restored");

        var remade = new List<int>();
        for (var i = 0; i < made.Length; i++)
        {
            if (blueprint.Elements[i].IsObject) RestoreObject(i, remade);
            else if (made[i] is null or Script { IsAlive: false } || remade.Contains(blueprint.Elements[i].Parent!.Index)) MakePart(i, remade);
        }

        foreach (var i in remade) Fill(i);
        for (var i = made.Length - 1; i >= 0; i--) // scripts before their objects, which may switch them on
            if (blueprint.Fresh is { } fresh && made[i] is { } one)
                foreach (var setting in fresh[i])
                    if (i > 0 || setting.Field.Name is not ("name" or "at" or "turn" or "active")) setting.Apply(one, made);

        foreach (var i in remade)
            if (made[i] is SceneObject one && !remade.Contains(blueprint.Elements[i].Parent!.Index)) SceneObject.Wake(one);
            else if (made[i] is Script script) script.CreateAndRefresh();
        foreach (var one in made) (one as Script)?.Restored();
    }

    void MakeAll(Transform? parent, Scene scene)
    {
        for (var i = 0; i < made.Length; i++)
        {
            if (blueprint.Elements[i] is { IsObject: true } plan)
                made[i] = new SceneObject(plan.Parent is null ? parent : ((SceneObject)made[plan.Parent.Index]!).Transform, scene) { Whole = Whole };
            else MakePart(i, null);
        }

        for (var i = 0; i < made.Length; i++) Fill(i);
    }

    /// <summary>Makes a script or a record. One whose class fails is missing from then on, the rest lives.</summary>
    void MakePart(int i, List<int>? remade)
    {
        var plan = blueprint.Elements[i];
        remade?.Add(i);
        try
        {
            made[i] = plan.Class.Make();
            if (made[i] is not Script script) return;
            plan.Take(script);
            ((SceneObject)made[plan.Parent!.Index]!).Attach(script, Whole);
        }
        catch (Exception exception)
        {
            made[i] = null;
            Log.Exception(exception, $"{plan.Class.Type.Name} ({plan.Element.File}:{plan.Element.Line}) failed");
        }
    }

    /// <summary>Records are filled by what they belong to.</summary>
    void Fill(int i)
    {
        var plan = blueprint.Elements[i];
        if (made[i] is not (SceneObject or Script)) return;
        try
        {
            plan.Fill(made[i]!, made);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{plan.Element.Name} ({plan.Element.File}:{plan.Element.Line}) failed");
        }
    }

    void RestoreObject(int i, List<int> remade)
    {
        var plan = blueprint.Elements[i];
        var one = (SceneObject)made[i]!;
        if (plan.Parent is not null)
        {
            var parent = ((SceneObject)made[plan.Parent.Index]!).Transform;
            if (!one.IsAlive)
            {
                made[i] = one = new SceneObject(parent, parent.Object.Scene) { Whole = this };
                remade.Add(i);
            }

            one.Transform.SetParent(parent, keepPlace: false);
            one.Transform.SetAsLast(); // one after the other, so that all stand in order again
        }

        for (var child = one.Transform.Children.Count - 1; child >= 0; child--)
            if (one.Transform.Children[child].Object is var other && other.Whole != this) other.Destroy();
        for (var script = one.Scripts.Count - 1; script >= 0; script--)
            if (one.Scripts[script].Whole != this) one.Scripts[script].Remove();
    }

    Setting[][] Keep()
    {
        var kept = new Setting[made.Length][];
        for (var i = 0; i < made.Length; i++)
        {
            var plan = blueprint.Elements[i];
            var settings = new List<Setting>();
            if (made[i] is SceneObject or Script)
            {
                // Of a look all counts. Other scripts also keep what they found out when they were created.
                foreach (var field in plan.Class.Fields)
                    if (field.Kind is not null && (plan.IsObject || plan.Class.HasOwnObject || plan.Settings.Exists(setting => setting.Field == field)))
                        settings.Add(field.Keep(made[i]!));
                foreach (var setting in plan.Settings)
                    if (setting.Field is { Kind: null, RecordType: null }) settings.Add(setting);
                if (plan.IsScript) settings.Add(ContentClass.Enabled.Keep(made[i]!));
            }

            kept[i] = [.. settings];
        }

        return kept;
    }
}
