using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows over an empty bed when its next crop comes.</summary>
public sealed class UnitFarmTimerSystem(World world, TemplateCache templates, ITimeService time) : GameSystem
{
    readonly Filter farms = world.Filter.With<UnitFarmComponent>().With<UnitFarmUnlockedMarker>().Build();
    readonly Dictionary<string, WorldTimer> timers = [];

    public override void Update(float dt)
    {
        foreach (var entity in farms)
        {
            var farm = entity.Get<UnitFarmComponent>().model;
            var isEmpty = farm is { UnlockPrice: not null, UnitCount: 0, RespawnUnitCount: 0, IsCooldownActive: true };
            if (isEmpty == timers.ContainsKey(farm.Key)) continue;
            if (isEmpty) timers.Add(farm.Key, Show(farm));
            else if (timers.Remove(farm.Key, out var timer)) timer.Hide();
        }
    }

    public override void Dispose() => timers.Clear();

    WorldTimer Show(UnitFarmModel farm)
    {
        var middle = farm.Pos + farm.Def.spawnRadius / 2 * new Vector3(farm.SizeX - 1, 0, farm.SizeZ - 1);
        var timer = SceneObjectPool.Instantiate(templates.Get("Misc/WorldTimer"), middle, Quaternion.Identity).Get<WorldTimer>() ?? throw new InvalidOperationException("'Misc/WorldTimer' has no WorldTimer");
        timer.Play(farm.NextSpawnDate, time);
        return timer;
    }
}
