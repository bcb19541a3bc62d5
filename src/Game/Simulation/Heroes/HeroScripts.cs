namespace Grellix.Game;

/// <summary>On a hero: how caught units fly into it.</summary>
public sealed class HeroConfig : Script
{
    /// <summary>Where they go, above the hero's feet.</summary>
    public float unitJumpAnimationEndOffsetY;
    public float unitJumpAnimationHeight = 10;
}

/// <summary>On a skin: those of its parts that systems know.</summary>
public sealed class HeroSkinConfig : Script
{
    public List<EntityProvider> subProviders = [];
}
