/*
 * Carries what ConstructionUiDynamicDataSystem.Fill writes for one open sign; only the key sits in
 * an Atom bound to the lifetime.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The signs and panels of a building.</summary>
public sealed class ConstructionUiDynamicData(Lifetime lifetime) : IUiDynamicData
{
    readonly Atom<string> constructionKey = new(lifetime, "");

    public Lifetime Lifetime => lifetime;

    public string ConstructionKey { get => constructionKey.Value; set => constructionKey.Value = value; }

    public Vector3 WorldPos { get; set; }

    public float Scale { get; set; }
}
