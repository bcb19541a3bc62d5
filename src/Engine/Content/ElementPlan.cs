namespace Grellix.Engine;

/// <summary>What is made from one element: a scene object, a script on it, or a record that belongs to a script or another record.</summary>
/// <param name="element">As it stands in the file, with what it takes over.</param>
/// <param name="class">The class of what is made.</param>
/// <param name="parent">What it belongs to: an object for objects and scripts.</param>
sealed class ElementPlan(ContentElement element, ContentClass @class, ElementPlan? parent)
{
    public ContentElement Element { get; } = element;

    public ContentClass Class { get; } = @class;

    public ElementPlan? Parent { get; } = parent;

    public bool IsObject => Class == ContentClass.Objects;

    public bool IsScript { get; } = typeof(Script).IsAssignableFrom(@class.Type);

    /// <summary>The nearest object, which may be this one. Interface elements have none.</summary>
    public ElementPlan? Object => IsObject ? this : Parent?.Object;

    /// <summary>How others refer to it.</summary>
    public string? Name { get; init; }

    /// <summary>The scripts of an object.</summary>
    public List<ElementPlan> Scripts { get; } = [];

    public List<Setting> Settings { get; } = [];

    /// <summary>What a class of <see cref="IReadsElement"/> has read.</summary>
    public object? Read { get; set; }

    /// <summary>Its number in the blueprint, or -1 if it was left out.</summary>
    public int Index { get; set; } = -1;

    /// <summary>Its number in the file, left out or not. What belongs to it follows, up to <see cref="Last"/>.</summary>
    public int Order { get; set; }

    public int Last { get; set; }

    public void Fill(object target, object?[] made)
    {
        foreach (var setting in Settings) setting.Apply(target, made);
        if (!IsScript) Take(target);
    }

    /// <summary>Scripts take what they have read before anything is filled, as it may change what texts mean.</summary>
    public void Take(object target)
    {
        if (Class.ReadsElement) ((IReadsElement)target).Take(Read);
    }
}
