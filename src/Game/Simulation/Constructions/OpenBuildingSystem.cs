using System.Numerics;

namespace Grellix.Game;

/// <summary>Lights the foot of the building whose card is seen, so that one sees what it sells. A finished one stays as it is.</summary>
public sealed class OpenBuildingSystem(World world, TemplateCache templates) : GameSystem
{
    /// <summary>The light is so wide, and lies so high above ways and yards.</summary>
    const float Width = 25, Height = 0.12f;

    EntityStates<SceneObject?>? lights;

    public override void Wake() => lights = EntityStates(world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build(), Light, static (_, light) => Hide(light));

    public override void Update(float dt)
    {
        lights!.Process();
        foreach (var entry in lights) entry.Record?.Active = world.System<WorldViewUpdateSystem>().IsCardOpen;
    }

    SceneObject? Light(Entity building)
    {
        if (!world.System<ConstructionUiDynamicDataSystem>().HasToSay(building)) return null; // only a tag
        world.PublishNextFrame(new ConstructionOpenedEvent(building.Get<ConstructionComponent>().labelModel.Key));
        if (!templates.TryGet("Misc/Open building", out var template)) return null;
        var light = SceneObjectPool.Instantiate(template, building.Get<ConstructionComponent>().position + Height * Vector3.UnitY, Quaternion.Identity);
        light.Transform.LocalScale = new Vector3(Width * (building.TryGet<ScaleComponent>(out var own) ? own.scale : 1));
        return light;
    }

    static void Hide(SceneObject? light)
    {
        if (light is not null) SceneObjectPool.Destroy(light);
    }
}
