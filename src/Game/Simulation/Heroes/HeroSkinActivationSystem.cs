/*
 * Keeps each hero in the body and trail skin that its model names, and lets the creature shine
 * when a skin changes. Each frame the wanted key and template path are compared with those
 * recorded in HeroSkinComponent; on a difference the old skin is destroyed and the new one is
 * built below the hero's object. The empty key structs only make separate component types, so that
 * body and trail are swapped independently. The shine runs apart from the dressing: events start
 * it, and a list of countdowns ends it.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Names the kind of skin for <see cref="HeroSkinComponent{TKey}"/>.</summary>
public struct HeroSkinBodyKey;

public struct HeroSkinTrailKey;

/// <summary>What a hero wears of one kind.</summary>
public struct HeroSkinComponent<TKey> where TKey : struct
{
    public string skinKey;
    public string skinTemplatePath;
    public SceneObject skinSceneObject;
    public List<Entity> skinElements;
}

/// <summary>On the creature: how it shines when it has grown or changed.</summary>
public struct GrellixLevelUpComponent
{
    public Particles startParticleFx;
    public Particles endParticleFx;
    public Particles? specialFx;

    public readonly void Begin() => Play(startParticleFx);

    public readonly void End()
    {
        startParticleFx.Stop();
        Play(endParticleFx);
    }

    public readonly void Sparkle()
    {
        if (specialFx is not null) Play(specialFx);
    }

    static void Play(Particles effect)
    {
        effect.Object.Active = true;
        effect.Play();
    }
}

public sealed class GrellixLevelUpProvider : EntityProvider<GrellixLevelUpComponent>;

/// <summary>Dresses the heroes.</summary>
public sealed class HeroSkinActivationSystem(World world, TemplateCache templates, HeroSkinsModel skins) : GameSystem
{
    const float ChangeSeconds = 1;

    readonly Filter heroes = world.Filter.With<HeroComponent>().With<SceneObjectComponent>().Build();
    readonly Filter shining = world.Filter.With<GrellixLevelUpComponent>().Build();
    readonly EventStream<SkinChangeEvent> changes = world.Events<SkinChangeEvent>();
    readonly List<float> changing = []; // seconds left of each

    public override void Update(float dt)
    {
        InstantiateSkins<HeroSkinBodyKey>(static hero => hero.ActiveBodySkin);
        InstantiateSkins<HeroSkinTrailKey>(static hero => hero.ActiveTrailSkin);
        HandleSkinChangeAnimation(dt);
    }

    public override void Dispose()
    {
        changing.Clear();
        TakeOffAll<HeroSkinBodyKey>();
        TakeOffAll<HeroSkinTrailKey>();
    }

    void InstantiateSkins<TKey>(Func<HeroModel, string?> skinSelector) where TKey : struct
    {
        foreach (var entity in heroes)
        {
            var key = skinSelector(entity.Get<HeroComponent>().model);
            var path = key is null ? null : skins.Get(key).Template;
            if (entity.TryGet<HeroSkinComponent<TKey>>(out var worn))
            {
                // Both must match, so the same key with another template, or another key with the
                // same template, leads to a change as well.
                if (worn.skinKey == key && worn.skinTemplatePath == path) continue;
                TakeOff<TKey>(entity);
            }
            else if (path is null)
            {
                continue;
            }

            // A hero whose skin was just taken off and who has no new one stays bare.
            if (key is not null && path is not null) entity.Set(PutOn<TKey>(entity, key, path));
            // Reached only after a body was put on, swapped or taken off, so the tentacles aren't
            // painted again each frame.
            if (typeof(TKey) == typeof(HeroSkinBodyKey) && entity.Has<PlayerHeroMarker>()) SkinColors.PaintTentacles(entity);
        }
    }

    void TakeOffAll<TKey>() where TKey : struct
    {
        foreach (var entity in heroes)
            if (entity.Has<HeroSkinComponent<TKey>>()) TakeOff<TKey>(entity);
    }

    static void TakeOff<TKey>(Entity hero) where TKey : struct
    {
        // This is a copy of the struct, so the elements and the object can still be reached once
        // the component is removed.
        var worn = hero.Get<HeroSkinComponent<TKey>>();
        hero.Remove<HeroSkinComponent<TKey>>();
        foreach (var element in worn.skinElements)
            if (element.IsAlive) element.Destroy();
        worn.skinSceneObject.Destroy();
    }

    HeroSkinComponent<TKey> PutOn<TKey>(Entity hero, string key, string path) where TKey : struct
    {
        var skin = templates.Get(path).Instantiate(hero.Get<SceneObjectComponent>().sceneObject.Transform);
        skin.Get<SkinColors>()?.Paint(skin);
        skin.Transform.LocalPosition = default;
        // The new skin starts with the turn that the hero's visual root has now.
        skin.Transform.LocalRotation = hero.TryGet<VisualRootComponent>(out var root) ? root.visualRoot.LocalRotation : Quaternion.Identity;

        var elements = new List<Entity>();
        foreach (var provider in skin.Get<HeroSkinConfig>()?.subProviders ?? [])
        {
            // Through this the systems that turn and animate looks find the hero to whom the part
            // belongs.
            provider.Entity.Set(new OwnerHeroComponent { ownerHeroEntity = hero });
            elements.Add(provider.Entity);
        }

        return new HeroSkinComponent<TKey> { skinKey = key, skinTemplatePath = path, skinSceneObject = skin, skinElements = elements };
    }

    void HandleSkinChangeAnimation(float dt)
    {
        // Runs backwards, because RemoveAt moves only later entries, and those have had their
        // turn.
        for (var i = changing.Count - 1; i >= 0; i--)
        {
            if ((changing[i] -= dt) > 0) continue;
            changing.RemoveAt(i);
            foreach (var entity in shining) entity.Get<GrellixLevelUpComponent>().End();
        }

        if (changes.IsEmpty) return;
        // One countdown is added for a frame, however many changes it brought, and it starts to
        // run in the next. With a dt of 0.25 it goes 0.75, 0.5, 0.25, 0 and ends on the fourth.
        changing.Add(ChangeSeconds);
        foreach (var entity in shining) entity.Get<GrellixLevelUpComponent>().Begin();
    }
}
