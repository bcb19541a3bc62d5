using System.Xml;

namespace Grellix.Engine;

/// <summary>Something wrong in a content file.</summary>
public readonly record struct Problem(string File, int Line, string Message)
{
    public override string ToString() => $"{File}:{Line}: {Message}";
}

/// <summary>An attribute as it stands in a file.</summary>
public sealed record ContentAttribute(string Name, string Value, string File, int Line);

/// <summary>An element as it stands in a file.</summary>
public sealed class ContentElement(string name, string file, int line)
{
    static readonly XmlReaderSettings settings = new() { IgnoreComments = true, IgnoreWhitespace = true, IgnoreProcessingInstructions = true };

    public string Name { get; } = name;

    public string File { get; } = file;

    public int Line { get; } = line;

    public List<ContentAttribute> Attributes { get; } = [];

    public List<ContentElement> Children { get; } = [];

    /// <summary>What it takes over is missing, so it can't be used.</summary>
    internal bool IsBroken { get; set; }

    /// <summary>Its name where it has no attribute for it: that of its base.</summary>
    internal string? DefaultName { get; set; }

    public string? this[string attribute] => Find(attribute)?.Value;

    public ContentAttribute? Find(string attribute)
    {
        foreach (var one in Attributes)
            if (one.Name == attribute) return one;
        return null;
    }

    /// <summary>Reads a file as it stands. One that is no XML gives a problem and nothing else.</summary>
    /// <param name="path">Where it is.</param>
    /// <param name="file">How problems name it.</param>
    /// <param name="problems">Takes what is wrong.</param>
    public static ContentElement? Read(string path, string file, List<Problem> problems)
    {
        try
        {
            using var reader = XmlReader.Create(path, settings);
            var place = (IXmlLineInfo)reader;
            var open = new Stack<ContentElement>();
            ContentElement? root = null;
            while (reader.Read())
            {
                switch (reader.NodeType)
                {
                    case XmlNodeType.Element:
                        var element = new ContentElement(reader.Name, file, place.LineNumber);
                        root ??= element;
                        if (open.Count > 0) open.Peek().Children.Add(element);
                        if (!reader.IsEmptyElement) open.Push(element);
                        while (reader.MoveToNextAttribute())
                            element.Attributes.Add(new ContentAttribute(reader.Name, reader.Value, file, place.LineNumber));
                        break;
                    case XmlNodeType.EndElement:
                        open.Pop();
                        break;
                    case XmlNodeType.Text or XmlNodeType.CDATA:
                        problems.Add(new Problem(file, place.LineNumber, $"'{open.Peek().Name}' takes no text between its tags"));
                        break;
                }
            }

            return root;
        }
        catch (XmlException exception)
        {
            problems.Add(new Problem(file, exception.LineNumber, $"This is no XML: {exception.Message}"));
            return null;
        }
    }
}

/// <summary>What an element says beyond the public fields of its class.</summary>
public sealed class ElementReader
{
    readonly List<Problem> problems;

    internal ElementReader(IReadOnlyList<ContentAttribute> attributes, IReadOnlyList<ContentElement> children, List<Problem> problems)
    {
        Attributes = attributes;
        Children = children;
        this.problems = problems;
    }

    /// <summary>The attributes that set no field.</summary>
    public IReadOnlyList<ContentAttribute> Attributes { get; }

    /// <summary>The child elements that belong to no field.</summary>
    public IReadOnlyList<ContentElement> Children { get; }

    /// <summary>The value of an attribute. One that doesn't fit is reported.</summary>
    public T? Read<T>(ContentAttribute attribute)
    {
        if (Values.For(typeof(T)) is not ValueKind<T> kind) throw new InvalidOperationException($"{typeof(T).Name} can't be read from a text");
        try
        {
            return kind.Read(attribute.Value);
        }
        catch (FormatException exception)
        {
            Report(attribute, $"{attribute.Name}: {exception.Message}");
            return default;
        }
    }

    public void Report(ContentAttribute attribute, string message) => problems.Add(new Problem(attribute.File, attribute.Line, message));
}
