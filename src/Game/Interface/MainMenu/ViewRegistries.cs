using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The animator of a view, for what plays it from elsewhere.</summary>
public interface IAnimatorRegistry
{
    Animator? Animator { get; set; }
}

public sealed class AnimatorViewRegistry : IAnimatorRegistry
{
    public Animator? Animator { get; set; }
}

/// <summary>An element of a view, for what moves or measures it from elsewhere.</summary>
public interface IRectTransformRegistry
{
    Element? RectTransform { get; set; }
}

public sealed class RectTransformViewRegistry : IRectTransformRegistry
{
    public Element? RectTransform { get; set; }
}
