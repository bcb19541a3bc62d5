/*
 * Offers the main reactor's start at its building until it has been activated, and sends the
 * player after the units it releases. IsWanted governs both the offer and HasEverything, while
 * Goal looks only at the units. Begin finds the reactor first, because its key leads to the
 * building.
 */
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Tries the storm jar whenever it can be paid, until it has succeeded, and catches what it lets out.</summary>
public sealed class StartsReactor : PlayerHabit
{
    readonly Filter units = World.Default.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Build();

    ReactorModel reactor = null!;
    ConstructionModel building = null!;

    /// <summary>
    /// Nothing is offered while time is left or a start is pending. A price he can't pay is still
    /// shown, with CanStart as the flag.
    /// </summary>
    public override IEnumerable<SimulatedPlayer.Offer> Offers =>
        IsWanted && reactor.IsActive && reactor is { NeedStart: false, TimeLeft: 0 } ? [new(reactor.Key, building.Pos, building.Radius, reactor.Cost!, reactor.CanStart, Start)] : [];

    public override bool HasEverything => !IsWanted;

    public override Vector3? Goal
    {
        get
        {
            // Either outcome's unit is a goal, and IsWanted isn't asked: after a success it would
            // be false, though the unit is still to be caught.
            foreach (var unit in units)
                if (Player.Stretch is not null && unit.Get<UnitComponent>().model.Key is var key && (key == reactor.SpawnUnitOnSuccess || key == reactor.SpawnUnitOnFail)) return unit.Get<PositionComponent>().position;
            return null;
        }
    }

    bool IsWanted => !reactor.WasActivated && Player.Stretch?.Contains(building.Key) == true;

    protected override void Begin()
    {
        reactor = Game.Get<ReactorsModel>().MainReactor;
        building = Game.Get<ConstructionsModel>().Get(reactor.ConstructionKey);
    }

    /// <summary>As its page does.</summary>
    void Start()
    {
        World.Default.Execute(new StartReactorCommand(reactor.Key));
        Player.Note(reactor.Key, 1);
    }
}
