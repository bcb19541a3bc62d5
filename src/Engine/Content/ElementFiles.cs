/*
 * Reads files of elements and works their 'base' attributes in, so that the tree that comes out no
 * longer depends on its bases. Read parses a file and hands the root to Complete, which goes down
 * the tree; where an element has a base, ReadBase fetches it, mostly by way of Read again. Change
 * and Put then lay the element and its children over a copy of that base. The list of open files
 * and circleFrom are shared by these nested calls and uncover circles. Finished roots stay in
 * Assets.Elements for later readers, so they must not be changed afterwards.
 */
namespace Grellix.Engine;

/// <summary>Reads files of elements, and puts in what they take over from their bases.</summary>
sealed class ElementFiles(List<Problem> problems)
{
    static readonly AssetKind[] kinds = [AssetKind.Templates, AssetKind.Scenes, AssetKind.Interface];

    /// <summary>
    /// The files being completed at this moment, outermost first. A base that is in here already
    /// leads back to itself.
    /// </summary>
    readonly List<(AssetKind Kind, string Address)> open = [];
    /// <summary>
    /// The lowest position in the open files that a circle has led back to, or int.MaxValue while
    /// there is none.
    /// </summary>
    int circleFrom = int.MaxValue;

    /// <summary>
    /// "props/lamp" gives "lamp". Without a slash LastIndexOf is -1, so the whole address stays.
    /// </summary>
    public static string ShortName(string address) => address[(address.LastIndexOf('/') + 1)..];

    /// <summary>The root of a file, or nothing if it can't be used.</summary>
    public ContentElement? Read(AssetKind kind, string address)
    {
        if (Assets.Elements.TryGetValue((kind, address), out var known)) return known;

        var file = Assets.FileOf(kind, address);
        var root = ContentElement.Read(file.Path, file.Name, problems);
        if (root is not null)
        {
            open.Add((kind, address));
            root = Complete(root);
            open.RemoveAt(open.Count - 1);
        }

        // Inside a circle the result depends on where it was entered, so it isn't kept.
        if (open.Count <= circleFrom) circleFrom = int.MaxValue;
        else return root;

        // With A based on B and B on A, reading A sets circleFrom to 0. B ends while one file is
        // open, and 1 > 0, so it isn't kept; A ends with none open and is. A null is kept too, so
        // a file that gave no root isn't parsed again.
        Assets.Elements[(kind, address)] = root;
        return root;
    }

    ContentElement Complete(ContentElement element)
    {
        if (element.Find("base") is not { } address)
        {
            for (var i = 0; i < element.Children.Count; i++) element.Children[i] = Complete(element.Children[i]);
            return element;
        }

        if (ReadBase(address) is not { } taken)
        {
            element.IsBroken = true;
            element.Children.Clear(); // nobody can say whether they are right
            return element;
        }

        // The base's root is shared through the cache, so its children are copied deep before Put
        // changes any of them.
        var result = Change(taken, element, taken.Children.ConvertAll(Copy));
        result.DefaultName = ShortName(address.Value);
        if (element.Name != "Object" && element.Name != taken.Name) Fail(result, address, $"'{address.Value}' is of the kind {taken.Name}, not {element.Name}");
        // Goes in the order of the file: a later child can find and change one that an earlier
        // child has added.
        foreach (var child in element.Children) Put(child, result, address.Value);
        return result;
    }

    ContentElement? ReadBase(ContentAttribute address)
    {
        // Where several kinds have the address, the order of the kinds decides.
        var kind = Array.Find(kinds, kind => Assets.Has(kind, address.Value));
        if (kind is null)
        {
            Report(address, $"There is no '{address.Value}' to take over");
            return null;
        }

        var place = open.IndexOf((kind, address.Value));
        if (place < 0) return Read(kind, address.Value);

        // The smallest position wins, because what was opened after it has seen an incomplete
        // base.
        circleFrom = Math.Min(circleFrom, place);
        Report(address, $"The bases go in a circle: {string.Join(" > ", open.Skip(place).Select(static one => one.Address))} > {address.Value}");
        return null;
    }

    /// <summary>Changes the element that the base has already, or adds a new one.</summary>
    void Put(ContentElement child, ContentElement whole, string baseAddress)
    {
        var done = Complete(child);
        if (child.Find("name") is not { } name)
        {
            // Without a name only the class can tell which element is meant, and that is clear
            // just for scripts that an object has once.
            var own = IsOncePerObject(child.Name) ? whole.Children.FindIndex(one => one.Name == child.Name) : -1;
            if (own < 0) whole.Children.Add(done);
            else whole.Children[own] = Change(whole.Children[own], done);
            return;
        }

        // A path may begin at any depth, so "Bulb" is also found inside Room/Lamp. Of these hits
        // those of the same class count, and for an Object those that stand for an object.
        var found = new List<(ContentElement Parent, int Place)>();
        FindNamed(whole, name.Value.Split('/'), found);
        var fitting = found.FindAll(one => one.Parent.Children[one.Place] is var old && (old.Name == child.Name || (child.Name == "Object" && IsObject(old.Name))));
        if (fitting is [var (parent, place)])
        {
            // The changed element keeps its place among its siblings.
            parent.Children[place] = Change(parent.Children[place], done);
            return;
        }

        if (fitting.Count > 1) Fail(done, name, $"'{name.Value}' occurs {fitting.Count} times in '{baseAddress}'; name it by its path");
        else if (name.Value.Contains('/')) Fail(done, name, $"There is no '{name.Value}' in '{baseAddress}'");
        else if (IsObject(child.Name) && found.Find(one => IsObject(one.Parent.Children[one.Place].Name)).Parent is not null)
            Fail(done, name, $"'{name.Value}' is of another kind in '{baseAddress}'");
        // A plain name that the base doesn't have makes a new element. One that failed is added as
        // well, but marked as broken.
        whole.Children.Add(done);
    }

    /// <summary>The old element with the attributes of a new one, and with its children if it has any.</summary>
    static ContentElement Change(ContentElement old, ContentElement change, List<ContentElement>? children = null)
    {
        // "Object" leaves the class as it was. File and line are those of the change, so that
        // reports point there.
        var result = new ContentElement(change.Name == "Object" ? old.Name : change.Name, change.File, change.Line)
        {
            IsBroken = old.IsBroken || change.IsBroken,
            DefaultName = change.DefaultName ?? old.DefaultName,
        };
        // In a child the old name stays, as the new one may be a path that only served to find it.
        // Where children are given, for an element with a base, its own name wins.
        foreach (var attribute in old.Attributes)
            result.Attributes.Add(attribute.Name != "name" || children is not null ? change.Find(attribute.Name) ?? attribute : attribute);
        foreach (var attribute in change.Attributes)
            if (attribute.Name != "base" && old.Find(attribute.Name) is null) result.Attributes.Add(attribute);
        result.Children.AddRange(children ?? (change.Children.Count > 0 ? change.Children : old.Children));
        return result;
    }

    /// <summary>
    /// Attributes are shared between the copies; only elements and their lists are new.
    /// </summary>
    static ContentElement Copy(ContentElement element)
    {
        var copy = new ContentElement(element.Name, element.File, element.Line) { IsBroken = element.IsBroken, DefaultName = element.DefaultName };
        copy.Attributes.AddRange(element.Attributes);
        foreach (var child in element.Children) copy.Children.Add(Copy(child));
        return copy;
    }

    /// <summary>
    /// Tries each element below as the start of the path, also inside one that has matched.
    /// </summary>
    static void FindNamed(ContentElement within, ReadOnlySpan<string> path, List<(ContentElement, int)> found)
    {
        for (var i = 0; i < within.Children.Count; i++)
        {
            if (IsAt(within.Children[i], path)) Follow(within, i, path, found);
            FindNamed(within.Children[i], path, found);
        }
    }

    /// <summary>
    /// Follows the rest of the path through direct children only, one name for each level, and
    /// notes the parent and place so that Put can replace the element.
    /// </summary>
    static void Follow(ContentElement parent, int place, ReadOnlySpan<string> path, List<(ContentElement, int)> found)
    {
        if (path.Length == 1)
        {
            found.Add((parent, place));
            return;
        }

        var element = parent.Children[place];
        for (var i = 0; i < element.Children.Count; i++)
            if (IsAt(element.Children[i], path[1..])) Follow(element, i, path[1..], found);
    }

    static bool IsAt(ContentElement element, ReadOnlySpan<string> path) => element["name"] == path[0];

    static bool IsObject(string element) => element == "Object" || (ContentClasses.Find(element, typeof(Script)) is { } type && ContentClass.Of(type).HasOwnObject);

    static bool IsOncePerObject(string element) => ContentClasses.Find(element, typeof(Script)) is { } type && ContentClass.Of(type).IsOncePerObject;

    void Fail(ContentElement element, ContentAttribute attribute, string message)
    {
        element.IsBroken = true;
        Report(attribute, message);
    }

    void Report(ContentAttribute attribute, string message) => problems.Add(new Problem(attribute.File, attribute.Line, message));
}
