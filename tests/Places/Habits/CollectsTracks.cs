/*
 * Sends the player to a building whose track holds uncollected rewards, and collects them there by
 * command instead of by a tap. Begin fetches the models that the rest reads. Goal and Act both go
 * by Ready, which searches the tracks again at each call, so nothing about the chosen one is
 * remembered. Gates are unlocked from wherever he stands.
 */
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Takes what the upgrades of a building have brought on its track, and opens the gates for which a quest was done.</summary>
public sealed class CollectsTracks : PlayerHabit
{
    ProgressUpgradesModel tracks = null!;
    GateTimersModel gates = null!;
    ConstructionsModel constructions = null!;
    HeroesModel heroes = null!;

    public override Vector3? Goal => Ready is { } track ? constructions.Get(track.ConstructionKey).Pos : null;

    /// <summary>
    /// Without a stretch he takes part only if he obeys; a track out of reach is passed over for
    /// the next.
    /// </summary>
    ProgressUpgradeModel? Ready => Player is { Stretch: null, Obeys: false } ? null : tracks.Values.Find(track => track.HasRewardsToCollect && Player.CanReach(constructions.Get(track.ConstructionKey).Pos));

    public override bool Act()
    {
        if (Player is { Stretch: null, Obeys: false }) return false;
        // One gate at most per call, and Act goes on to the tracks either way.
        if (gates.Values.FirstOrDefault(static gate => gate is { QuestKey: not null, CanUnlock: true, IsUnlocked: false }) is { } gate) World.Default.Execute(new UnlockGateTimerCommand(gate.Key));
        if (Ready is not { } track || constructions.Get(track.ConstructionKey) is not { } building || Vector3.Distance(building.Pos, heroes.LocationPlayer.Position) > building.Radius) return false;
        World.Default.System<CalmSystem>().Answer(); // as to a tap
        World.Default.Execute(new CollectAllProgressUpgradeRewardsCommand(track.Key));
        return true;
    }

    protected override void Begin()
    {
        tracks = Game.Get<ProgressUpgradesModel>();
        gates = Game.Get<GateTimersModel>();
        constructions = Game.Get<ConstructionsModel>();
        heroes = Game.Get<HeroesModel>();
    }
}
