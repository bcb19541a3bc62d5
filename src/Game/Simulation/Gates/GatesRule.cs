/*
 * Loads the scene of each location and checks the tables against its walkable ground, where two
 * places belong together if they lie on the same piece. Doors decide how the ground is divided, so
 * they are set before anything is measured: only the quest-counting gate stays shut while the
 * quests on the near side are counted. Then each timed gate is checked for land outside its zone,
 * and the scene is left before the next one loads.
 */
using System.Numerics;
using System.Text.RegularExpressions;

namespace Grellix.Game;

/// <summary>No gate asks for more quests than can be done before it, and none that closes again locks anybody in.</summary>
sealed partial class GatesRule : TablesRule
{
    /// <summary>So far from its middle one stands before a gate, or behind it.</summary>
    const float BesideGate = 9, FarthestGround = 4;

    protected override void Check(CheckedTables tables)
    {
        foreach (var location in tables.Def.Locations.Items)
        {
            // Without a scene there is no ground to measure, so such a location is passed over.
            if (!Assets.Has(AssetKind.Scenes, location.locationScene)) continue;
            var scene = Scenes.Add(location.locationScene).Result;
            foreach (var later in Scenes.GetAll<ConditionActivator>(inactive: true)) later.target.Active = true; // as piers
            // Only the first such gate found stays shut; the others are opened like the rest.
            var counting = Scenes.GetAll<GateProvider>().Find(static gate => !string.IsNullOrEmpty(gate.component.isQuestCountGateCondition));
            foreach (var gate in Scenes.GetAll<GateProvider>())
                if (gate != counting) gate.component.door.Object.Active = false;
            if (counting is not null) CheckQuests(location, tables);
            foreach (var gate in Scenes.GetAll<GateTimerProvider>())
                if (tables.Def.GateTimers.TryGet(gate.component.key, out var row) && row.timer > 0 && !HoldsItsLand(gate))
                    tables.Report(row, null, $"{row.key}: Behind it lies land outside its zone, where the player would be locked in");
            Scenes.Leave(scene);
        }
    }

    /// <summary>
    /// One side is enough: it holds if the whole piece of ground before or behind the gate lies in
    /// the zone. Rows whose timer is 0 don't get here.
    /// </summary>
    static bool HoldsItsLand(GateTimerProvider gate)
    {
        // The way through runs along the gate's own X axis, so its rotation is applied before
        // stepping 9 to either side.
        var (ground, place, way) = (World.Default.Ground, gate.Transform.Position, Vector3.Transform(Vector3.UnitX, gate.Transform.Rotation) * BesideGate);
        var (middle, half) = (place + gate.component.centerOfZone, gate.component.zoneSize / 2);
        return IsInZone(ground.PieceAt(place - way, FarthestGround)) || IsInZone(ground.PieceAt(place + way, FarthestGround));

        // A piece is judged by the starting points of its edges. In a zone 40 wide, one at 20 from
        // the middle still passes, one at 21 fails the piece. Height is ignored.
        bool IsInZone(int piece) => ground.Edges().Where(edge => ground.PieceAt(edge.From, 0.1f) == piece).All(edge =>
            MathF.Abs(edge.From.X - middle.X) <= half.X && MathF.Abs(edge.From.Z - middle.Z) <= half.Z);
    }

    /// <summary>Counts the quests that are given, done and handed in on this side of the gate.</summary>
    static void CheckQuests(LocationDef location, CheckedTables tables)
    {
        var (def, ground) = (tables.Def, World.Default.Ground);
        // The world's origin stands for the near side; whatever lies on another piece counts as
        // behind the gate.
        var start = ground.PieceAt(default, FarthestGround);
        var buildings = def.Constructions.Items.Where(building => building.location == location.key && IsHere(building.posX, building.posZ, building.radius)).Select(static building => building.key).ToHashSet();
        // A currency can be earned if a unit in a reachable zone lists it in its fixed or dynamic
        // cost, or if a mine at a reachable building yields it.
        var currencies = def.UnitZones.Items.Where(zone => zone.location == location.key && IsHere(zone.posX, zone.posZ, zone.spawnRadius))
            .SelectMany(zone => def.Units.Items.Where(unit => unit.key == zone.unitKey)).SelectMany(static unit => unit.cost.Keys.Concat(unit.costDynamic.Keys))
            .Concat(def.Mines.Items.Where(mine => buildings.Contains(mine.constructionKey ?? "")).Select(static mine => mine.minesCurrencyKey!)).ToHashSet();
        // Grows until a pass finds nothing new. If B needs A, the first pass adds A, the second B,
        // the third ends the loop. Quests that need each other never get in. ToList matters, as
        // the query reads the very set that is then enlarged.
        var doable = new HashSet<string>();
        while (def.Quests.Items.Where(quest => !doable.Contains(quest.key) && IsDoable(quest)).ToList() is { Count: > 0 } more) doable.UnionWith(more.Select(static quest => quest.key));

        // Asking for 12 with 10 doable is reported; asking for exactly 10 passes.
        foreach (var gate in def.Quests.Items)
            if (gate.gateUnlockRequiredQuestCount > doable.Count)
                tables.Report(gate, "gate_unlock_required_quest_count", $"{gate.key}: Only {doable.Count} quests can be done before the gate");

        bool IsHere(float x, float z, float within) => ground.PieceAt(new Vector3(x, 0, z), within) == start;

        // Quests that themselves wait for a count, or have a biomGoal, are not counted. An empty
        // goal list demands nothing and passes.
        bool IsDoable(QuestDef quest) => quest.location == location.key && quest is { gateUnlockRequiredQuestCount: 0, biomGoal.Count: 0 }
            && IsThere(quest.constructionStart) && IsThere(quest.constructionFinish)
            && quest.constructionGoal.Keys.All(IsThere) && quest.currencyGoal.Keys.All(currencies.Contains) && quest.questGoal.All(doable.Contains)
            && Holds(quest.enabledCondition) && Holds(quest.activePredicate);

        bool IsThere(string? building) => building is null || buildings.Contains(building);

        // The formula isn't evaluated: each name found in it must be fulfilled, whatever operators
        // join them, so "A_Finished || B_Finished" needs both. No condition, or one without such
        // names, holds.
        bool Holds(FormulaPredicate? condition) => Name().Matches(condition?.Expression ?? "").All(name => name.Groups[2].Value switch
        {
            "Finished" or "Started" => doable.Contains(name.Groups[1].Value),
            "Level" or "Built" => buildings.Contains(name.Groups[1].Value),
            _ => false, // the gate's own count
        });
    }

    /// <summary>
    /// The first group takes all up to the last matching ending: "Old_Mill_Built" gives "Old_Mill"
    /// and "Built".
    /// </summary>
    [GeneratedRegex(@"\b(\w+)_(Finished|Started|Level|Built|Required_Count)\b")]
    private static partial Regex Name();
}
