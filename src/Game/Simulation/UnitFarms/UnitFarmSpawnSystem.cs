namespace Grellix.Game;

/// <summary>Puts the crops of farms into their cells, wherever the camera is. A cell holds one unit, and a unit without a cell isn't booked.</summary>
public sealed class UnitFarmSpawnSystem(World world) : GameSystem
{
    /// <summary>A unit that was asked for stands in its cell after so many runs.</summary>
    const int RunsUntilThere = 2;

    readonly Filter unlocked = world.Filter.With<UnitFarmComponent>().With<UnitFarmUnlockedMarker>().Build();
    EntityStates<Cells>? farms;

    /// <summary>For each cell the runs that it stays taken without a unit in it.</summary>
    readonly record struct Cells(int[] Awaited);

    public override void Wake() => farms = EntityStates(unlocked, RestoreUnits);

    public override void Update(float dt)
    {
        farms!.Process();
        foreach (var entry in farms)
        {
            var awaited = entry.Record.Awaited;
            for (var i = 0; i < awaited.Length; i++)
                if (awaited[i] > 0) awaited[i]--;

            var farm = entry.Entity.Get<UnitFarmComponent>().model;
            while (farm.CheckShouldSpawnUnit() && TryFindCell(entry.Entity, awaited, out var cell))
                Spawn(entry.Entity, awaited, cell, world.Execute(new SpawnFarmUnitCommand(farm.Key), ""));
        }
    }

    /// <summary>Those that grew there when the place was left.</summary>
    Cells RestoreUnits(Entity entity)
    {
        var farm = entity.Get<UnitFarmComponent>().model;
        var awaited = new int[farm.SizeX * farm.SizeZ];
        foreach (var crop in farm.Crops)
            for (var i = 0; i < crop.UnitCount && TryFindCell(entity, awaited, out var cell); i++) Spawn(entity, awaited, cell, crop.UnitKey);
        return new Cells(awaited);
    }

    static bool TryFindCell(Entity farm, int[] awaited, out int cell)
    {
        for (cell = 0; cell < awaited.Length; cell++)
            if (awaited[cell] == 0 && !IsTaken(farm, cell)) return true;
        return false;
    }

    static bool IsTaken(Entity farm, int cell)
    {
        foreach (var unit in farm.Get<UnitSpawnerBaseComponent>().units)
            if (unit.IsAlive && unit.Get<UnitComponent>().spawnIndex == cell && !unit.Has<UnitFsmStates.Dead>()) return true;
        return false;
    }

    void Spawn(Entity farm, int[] awaited, int cell, string unitKey)
    {
        awaited[cell] = RunsUntilThere;
        var model = farm.Get<UnitFarmComponent>().model;
        world.PublishNextFrame(new UnitSpawnRequestedEventData(farm, model.Key, unitKey, model.IndexToPosition(cell), cell));
    }
}
