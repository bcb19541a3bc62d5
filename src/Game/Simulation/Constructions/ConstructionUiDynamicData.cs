using System.Numerics;

namespace Grellix.Game;

/// <summary>The signs and panels of a building.</summary>
public sealed class ConstructionUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> constructionKey = new(lifetime, "");
    readonly Atom<bool> isAsked = new(lifetime, false);

    public Lifetime Lifetime => lifetime;

    public string ConstructionKey { get => constructionKey.Value; set => constructionKey.Value = value; }

    /// <summary>The player has tapped it, and wants to read all of it.</summary>
    public bool IsAsked { get => isAsked.Value; set => isAsked.Value = value; }

    public Vector3 WorldPos { get; set; }

    public float Scale { get; set; }
}
