/*
 * Keeps a timer over each unlocked farm that has a price, both unit counts at zero and a running
 * cooldown. The dictionary tells which farms show one, so only a change of that state makes or
 * hides a timer.
 */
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
            if (isEmpty) timers.Add(farm.Key, WorldTimer.Show(templates, MiddleOf(farm), farm.NextSpawnDate, time));
            else if (timers.Remove(farm.Key, out var timer)) timer.Hide();
        }
    }

    public override void Dispose() => timers.Clear();

    /// <summary>
    /// A bed of 4 by 3 with a spawnRadius of 2 gives Pos + (3, 0, 2), and one of 1 by 1 gives Pos
    /// itself.
    /// </summary>
    static Vector3 MiddleOf(UnitFarmModel farm) => farm.Pos + farm.Def.spawnRadius / 2 * new Vector3(farm.SizeX - 1, 0, farm.SizeZ - 1);
}
