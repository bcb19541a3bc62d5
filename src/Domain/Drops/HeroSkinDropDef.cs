/*
 * Names the skin that the hero skin commands build and open.
 */
namespace Grellix.Domain;

/// <summary>A skin.</summary>
[DDEObject, DDEImpl(typeof(DropDef), "hero_skin")]
public sealed class HeroSkinDropDef : DropDef
{
    [DDE("hero_skin"), DDEExternalKey(typeof(HeroSkinDef))] public string heroSkin;
}
