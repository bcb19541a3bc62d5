/*
 * Offers locked rings, fog cells and beds within the player's stretch, and notes what has been
 * opened. Offers joins the three kinds; for fog, Foggy finds the cells that hide a ring and
 * NextCell picks the one to clear towards them. Fog purchases carry their own callback, while
 * rings and beds have none and are noticed afterwards by Act. IsWanted limits everything to the
 * stretch, and Begin must have fetched the models.
 */
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Buys rings and beds that are for sale, and a way through the fog to those that live behind it.</summary>
public sealed class OpensLand : PlayerHabit
{
    /// <summary>
    /// Keys already noted, so that each ring or bed is noted once however often Act runs.
    /// </summary>
    readonly HashSet<string> open = [];

    UnitZonesModel zones = null!;
    FogAreasModel fog = null!;
    UnitFarmsModel farms = null!;
    ConstructionsModel constructions = null!;
    CurrenciesModel currencies = null!;

    /// <summary>
    /// Things he can't pay yet are listed too, with their price; the last flag tells whether they
    /// can be bought now.
    /// </summary>
    public override IEnumerable<SimulatedPlayer.Offer> Offers => zones.LocationValues.Where(zone => zone is { IsActive: true, IsUnlocked: false } && IsWanted(zone.Key))
        .Select(static zone => new SimulatedPlayer.Offer(zone.Key, zone.Pos, zone.Def.spawnRadius, zone.UnlockPrice!, zone.CanUnlock)).Concat(fog.LocationValues.Where(area => IsWanted(area.Key)).SelectMany(NextCell))
        .Concat(farms.Values.Where(farm => !farm.IsUnlocked && IsWanted(farm.ConstructionKey!)).Select(farm => constructions.Get(farm.ConstructionKey!))
            .Select(building => new SimulatedPlayer.Offer($"{building.Key} bed", building.Pos, building.Radius, farms.GetUnlockPrice(building.Key), currencies.CanPay(farms.GetUnlockPrice(building.Key)))));

    /// <summary>
    /// Without a stretch there is nothing to want. Otherwise rings and fog decide, and beds don't
    /// count.
    /// </summary>
    public override bool HasEverything => Player.Stretch is null
        || (zones.LocationValues.TrueForAll(zone => zone.IsUnlocked || !IsWanted(zone.Key)) && fog.LocationValues.TrueForAll(area => !IsWanted(area.Key) || !Foggy(area).Any()));

    /// <summary>Notes what he has bought by its price.</summary>
    public override bool Act()
    {
        foreach (var zone in zones.LocationValues.Where(zone => zone is { UnlockPrice: not null, IsUnlocked: true } && IsWanted(zone.Key)))
            if (open.Add(zone.Key)) Player.Note(zone.Key, 1);
        foreach (var farm in farms.Values.Where(farm => farm is { UnlockPrice: not null, IsUnlocked: true } && IsWanted(farm.ConstructionKey!)))
            if (open.Add($"{farm.Key} bed")) Player.Note($"{farm.Key} bed", 1);
        // Noting is no action, so Act reports none.
        return false;
    }

    protected override void Begin()
    {
        zones = Game.Get<UnitZonesModel>();
        fog = Game.Get<FogAreasModel>();
        farms = Game.Get<UnitFarmsModel>();
        constructions = Game.Get<ConstructionsModel>();
        currencies = Game.Get<CurrenciesModel>();
    }

    /// <summary>
    /// No stretch means that no key is wanted.
    /// </summary>
    bool IsWanted(string key) => Player.Stretch?.Contains(key) == true;

    /// <summary>Cells where somebody lives whom the fog protects.</summary>
    IEnumerable<int> Foggy(FogAreaModel area) => Enumerable.Range(0, area.CellCountX * area.CellCountZ).Where(cell => !area.IsCellEmpty(cell)
        && zones.LocationValues.Exists(zone => zone is { IsActive: true, Unit.IsHuntOnlyOnQuest: false } && area.Contains(zone.Pos) && Vector3.Distance(zone.Pos, CenterOf(area, cell)) < zone.Def.maxPatrolArea + area.CellSize.X / 2));

    /// <summary>Of those that can be cleared the one nearest to them.</summary>
    IEnumerable<SimulatedPlayer.Offer> NextCell(FogAreaModel area)
    {
        // Kept as a list because it is measured against every candidate cell below. An empty one
        // has to end here, as Min would throw.
        var goals = Foggy(area).ToList();
        if (goals.Count == 0) yield break;
        // Candidates may be empty cells on the way, not only the goals. Too dear ones stay in, so
        // the choice goes by distance and not by what he can pay.
        var next = Enumerable.Range(0, area.CellCountX * area.CellCountZ)
            .Where(cell => area.GetCellUnlockAvailability(cell) is FogAreaCellUnlockAvailabilityType.Available or FogAreaCellUnlockAvailabilityType.NotEnoughCurrency)
            .MinBy(cell => goals.Min(goal => Vector3.DistanceSquared(CenterOf(area, cell), CenterOf(area, goal))));
        yield return new(area.Key, CenterOf(area, next), area.CellSize.X, area.GetCellUnlockCost(next), area.GetCellUnlockAvailability(next) == FogAreaCellUnlockAvailabilityType.Available, () =>
        {
            World.Default.Execute(new FogAreaUnlockCellCommand(area.Key, next));
            // The number noted is the cell's index, where rings and beds note 1.
            Player.Note(area.Key, next);
        });
    }

    static Vector3 CenterOf(FogAreaModel area, int cell)
    {
        FogAreaModel.GetCellCoordsFromIdx(area.Def, cell, out var x, out var z);
        // Half a cell is added to reach the middle: with cells 10 wide, x = 2 lies 25 from the
        // corner. The height stays that of the corner.
        return area.CornerPosition + new Vector3((x + 0.5f) * area.CellSize.X, 0, (z + 0.5f) * area.CellSize.Z);
    }
}
