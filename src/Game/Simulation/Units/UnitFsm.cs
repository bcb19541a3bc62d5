/*
 * Holds the unit states as shared objects, with the methods that move a unit's state machine
 * between them. Most methods ending in Done or OutOfRange first ask IsIn whether the machine is in
 * the state they leave. If not, an error is logged and nothing changes, so a late or doubled call
 * does no harm to the state. Spawn, BeginDanger, BeginScared, JumpToHero and Die don't ask and
 * interrupt whatever the unit is doing. Idle and Walk are the two ways into patrol, and both carry
 * its Patrol data along.
 */
namespace Grellix.Game;

/// <summary>The states of units, and all ways from one to another. Who decides when to go one calls it here.</summary>
public static class UnitFsm
{
    /// <summary>
    /// One object per state serves all units. What belongs to a single unit is passed to GoTo and
    /// read back from the machine's owner, so nothing about a unit may be kept here.
    /// </summary>
    public static readonly State<UnitFsmStates.Spawning> Spawning = new();
    public static readonly State<UnitFsmStates.Patrol> Patrol = new();
    public static readonly SubState<UnitFsmStates.Patrol, UnitFsmStates.Patrol.Idle> Patrol_Idle = new(Patrol);
    public static readonly SubState<UnitFsmStates.Patrol, UnitFsmStates.Patrol.Walk> Patrol_Walk = new(Patrol);
    public static readonly State<UnitFsmStates.Attacking> Attacking = new();
    public static readonly SubState<UnitFsmStates.Attacking, UnitFsmStates.Attacking.Melee> Attacking_Melee = new(Attacking);
    public static readonly SubState<UnitFsmStates.Attacking, UnitFsmStates.Attacking.Range> Attacking_Range = new(Attacking);
    public static readonly SubState<UnitFsmStates.Attacking, UnitFsmStates.Attacking.Chase> Attacking_Chase = new(Attacking);
    public static readonly State<UnitFsmStates.Escaping> Escaping = new();
    public static readonly State<UnitFsmStates.Scared> Scared = new();
    public static readonly State<UnitFsmStates.JumpingToHero> JumpingToHero = new();
    public static readonly State<UnitFsmStates.Dead> Dead = new();

    public static void Spawn(ref StateMachine machine, float spawningTime) => machine.GoTo(Spawning, new() { spawningTime = spawningTime });

    public static void SpawnDone(ref StateMachine machine)
    {
        if (IsIn(machine, Spawning, nameof(SpawnDone))) Idle(ref machine, default);
    }

    public static void PatrolIdleDone(ref StateMachine machine)
    {
        // The current Patrol data is handed on, here and in PatrolWalkDone, so calm seconds still
        // left outlast the change between idling and walking. Passing default would set them to 0.
        if (IsIn(machine, Patrol_Idle, nameof(PatrolIdleDone))) Walk(ref machine, machine.Owner.Get<UnitFsmStates.Patrol>());
    }

    public static void PatrolWalkDone(ref StateMachine machine)
    {
        if (IsIn(machine, Patrol_Walk, nameof(PatrolWalkDone))) Idle(ref machine, machine.Owner.Get<UnitFsmStates.Patrol>());
    }

    /// <summary>Only some kinds of units mind danger.</summary>
    public static void BeginDanger(ref StateMachine machine)
    {
        // The owner needs a UnitComponent, since its model decides everything here. A unit that is
        // neither escaper nor attacker stays in its state.
        var unit = ModelOf(machine);
        if (unit.BehaviourType == UnitBehaviourType.attacker && !(unit.AttackType == UnitAttackType.melee && machine.Owner.Has<GiantMarker>())) UnitAttacks.Warn(machine.Owner); // a giant's blow is seen coming by itself
        // A ranged attacker starts with the chase and gets to its attack through ChaseDone, while
        // a melee attacker goes straight to its attack.
        if (unit.BehaviourType == UnitBehaviourType.escaper) machine.GoTo(Escaping);
        else if (unit.BehaviourType == UnitBehaviourType.attacker && unit.AttackType == UnitAttackType.range) machine.GoTo(Attacking_Chase, default);
        else if (unit.BehaviourType == UnitBehaviourType.attacker && unit.AttackType == UnitAttackType.melee) machine.GoTo(Attacking_Melee, default);
    }

    public static void ChaseDone(ref StateMachine machine)
    {
        if (IsIn(machine, Attacking_Chase, nameof(ChaseDone))) machine.GoTo(Attacking_Range, default);
    }

    public static void ContinueChase(ref StateMachine machine)
    {
        // Together with ChaseDone this forms a loop: chase, attack, chase again. It ends in
        // ChaseOutOfRange or RangeAttackDone, which both lead to a walk without calm time.
        if (IsIn(machine, Attacking_Range, nameof(ContinueChase))) machine.GoTo(Attacking_Chase, default);
    }

    public static void ChaseOutOfRange(ref StateMachine machine)
    {
        if (IsIn(machine, Attacking_Chase, nameof(ChaseOutOfRange))) Walk(ref machine, default);
    }

    public static void RangeAttackDone(ref StateMachine machine)
    {
        if (IsIn(machine, Attacking_Range, nameof(RangeAttackDone))) Walk(ref machine, default);
    }

    public static void MeleeAttackOutOfRange(ref StateMachine machine)
    {
        if (IsIn(machine, Attacking_Melee, nameof(MeleeAttackOutOfRange))) Walk(ref machine, default);
    }

    /// <summary>After its hit it leaves the hero alone for a while.</summary>
    public static void MeleeAttackDone(ref StateMachine machine)
    {
        if (IsIn(machine, Attacking_Melee, nameof(MeleeAttackDone))) Walk(ref machine, Rest(machine));
    }

    /// <summary>After his blow a giant is dazed for a while, on the ground or in the air.</summary>
    public static void BlowDone(ref StateMachine machine)
    {
        // IsIn must come last, because it logs an error when it fails. Asked first, it would
        // report a giant that rightly ends its blow while in range or chasing.
        if (machine.Is(Attacking_Range) || machine.Is(Attacking_Chase) || IsIn(machine, Attacking_Melee, nameof(BlowDone))) Idle(ref machine, Rest(machine));
    }

    public static void EscapingDone(ref StateMachine machine)
    {
        // Nobody else sets escapingDone, so this walk can be told from an ordinary one.
        if (IsIn(machine, Escaping, nameof(EscapingDone))) Walk(ref machine, default, escapingDone: true);
    }

    /// <summary>Only timid units freeze.</summary>
    public static void BeginScared(ref StateMachine machine)
    {
        var unit = ModelOf(machine);
        if (unit.isScared == true) machine.GoTo(Scared, new() { remainingTime = unit.ScaredDuration });
    }

    public static void ScaredDone(ref StateMachine machine)
    {
        if (IsIn(machine, Scared, nameof(ScaredDone))) Idle(ref machine, default);
    }

    /// <summary>
    /// The hero travels in the state's data, from where UnitJumpingToHeroStateSystem takes it when
    /// the flight begins.
    /// </summary>
    public static void JumpToHero(ref StateMachine machine, Entity targetHero) => machine.GoTo(JumpingToHero, new() { targetHero = targetHero });

    public static void Die(ref StateMachine machine) => machine.GoTo(Dead);

    public static bool IsJumpingToHero(in StateMachine machine) => machine.Is(JumpingToHero);

    public static void LogUnexpectedState(in StateMachine machine, string caller) => Log.Error($"Failed to {caller} at {machine.Current?.Name}");

    /// <summary>
    /// Idling begins at a random share of its progress, so units that go idle together don't move
    /// in step.
    /// </summary>
    static void Idle(ref StateMachine machine, UnitFsmStates.Patrol patrol) => machine.GoTo(Patrol_Idle, patrol, new() { progress01 = Chance.Share() });

    static void Walk(ref StateMachine machine, UnitFsmStates.Patrol patrol, bool escapingDone = false) =>
        machine.GoTo(Patrol_Walk, patrol, new() { escapingDone = escapingDone });

    /// <summary>
    /// With a CalmTimeSeconds of 5 the patrol starts with 5 calm seconds left. Every other way into
    /// patrol from another state starts with 0.
    /// </summary>
    static UnitFsmStates.Patrol Rest(in StateMachine machine) => new() { calmSecondsLeft = ModelOf(machine).CalmTimeSeconds };

    static UnitModel ModelOf(in StateMachine machine) => machine.Owner.Get<UnitComponent>().model;

    static bool IsIn(in StateMachine machine, State state, string caller)
    {
        if (machine.Is(state)) return true;
        LogUnexpectedState(machine, caller);
        return false;
    }
}
