namespace Grellix.Framework;

/// <summary>Keeps the place of what isn't built yet. <c>./check</c> lists these names and fails as soon as a class of such a name exists.</summary>
public static class Planned
{
    /// <summary>A call that belongs here once the class exists. In play it does nothing.</summary>
    public static void Later(string className)
    {
    }
}

/// <summary>On a class: the scans leave it alone, because what it needs isn't built yet, or it is itself only a shell.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct, Inherited = false)]
public sealed class LaterAttribute(params string[] classNames) : Attribute
{
    public IReadOnlyList<string> ClassNames { get; } = classNames;
}
