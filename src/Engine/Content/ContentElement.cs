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
    public string Name { get; } = name;

    public string File { get; } = file;

    public int Line { get; } = line;

    public List<ContentAttribute> Attributes { get; } = [];

    public List<ContentElement> Children { get; } = [];

    public string? this[string attribute] => Find(attribute)?.Value;

    public ContentAttribute? Find(string attribute)
    {
        foreach (var one in Attributes)
            if (one.Name == attribute) return one;
        return null;
    }
}

/// <summary>What an element says beyond the public fields of its class.</summary>
public sealed class ElementReader
{
    /// <summary>The attributes that set no field.</summary>
    public IReadOnlyList<ContentAttribute> Attributes => throw new NotImplementedException();

    /// <summary>The child elements that belong to no field.</summary>
    public IReadOnlyList<ContentElement> Children => throw new NotImplementedException();

    /// <summary>The value of an attribute. One that doesn't fit is reported.</summary>
    public T Read<T>(ContentAttribute attribute) => throw new NotImplementedException();

    public void Report(ContentAttribute attribute, string message) => throw new NotImplementedException();
}
