/*
 * Tells whether the player could walk to a building by comparing the piece of ground beside it
 * with those of the player, the home building and two cave exits. Contains keeps one Computed
 * answer for each key, and these share the four starting pieces in ways. The cave exits count only
 * once their quest is completed or their gate unlocked.
 */
namespace Grellix.Domain;

/// <summary>Knows to which buildings of this place the player could walk. It compares pieces of ground and searches no way.</summary>
public sealed class ReachableConstructions
{
    /// <summary>So far from open ground the creature may stand.</summary>
    const float Aside = 10;

    readonly Lifetime lifetime;
    readonly ConstructionsModel constructions;
    readonly Dictionary<string, Computed<bool>> answers = [];
    readonly Computed<(int Player, int Home, int Caves, int CavesHub)> ways;

    public ReachableConstructions(Lifetime lifetime, ConstructionsModel constructions, HeroesModel heroes, LocationsModel locations, GameData gameData)
    {
        this.lifetime = lifetime;
        this.constructions = constructions;
        // A start that isn't there or isn't open yet is -1, which CanReach never accepts as a
        // match.
        ways = new(lifetime, () => (
            heroes.LocationPlayerOrNone is { } player ? World.Default.Ground.PieceAt(player.Position, Aside) : -1,
            PieceBeside(locations.Current.HomeConstruction),
            gameData.IsQuestCompleted("Quest_Zone3_1_1") ? PieceBeside("caves_terarrium_portal_exit") : -1,
            gameData.GateTimers.Lookup.TryGetValue("Zone3_Gate_1", out var gate) && gate.IsUnlocked.Value ? PieceBeside("caves_portal_HUB_exit") : -1));
    }

    public bool Contains(string? key)
    {
        if (string.IsNullOrEmpty(key)) return false;
        if (!answers.TryGetValue(key, out var answer)) answers[key] = answer = new Computed<bool>(lifetime, () => CanReach(key));
        return answer.Value;
    }

    bool CanReach(string key)
    {
        if (!constructions.TryGet(key, out var construction) || !construction.IsActive) return false;
        var piece = PieceBeside(key);
        var (player, home, caves, cavesHub) = ways.Value;
        // Without the first test, a building with no ground beside it would be -1 and equal any
        // missing start, and so seem reachable.
        return piece >= 0 && (piece == player || piece == home || piece == caves || piece == cavesHub);
    }

    /// <summary>A building's own middle is closed.</summary>
    int PieceBeside(string key) =>
        constructions.TryGet(key, out var construction) ? World.Default.Ground.PieceAt(construction.Pos, construction.Radius) : -1;
}
