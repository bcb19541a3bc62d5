using System.Reflection;

namespace Grellix.Game.Tests;

public class StateMachineTests
{
    [Theory]
    [InlineData(UnitBehaviourType.normal, UnitAttackType.melee, "SpawnDone PatrolIdleDone PatrolWalkDone", "Patrol.Idle")]
    [InlineData(UnitBehaviourType.normal, UnitAttackType.melee, "SpawnDone BeginDanger", "Patrol.Idle")] // doesn't mind
    [InlineData(UnitBehaviourType.escaper, UnitAttackType.melee, "SpawnDone BeginDanger", "Escaping")]
    [InlineData(UnitBehaviourType.escaper, UnitAttackType.melee, "SpawnDone BeginDanger EscapingDone", "Patrol.Walk")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.melee, "SpawnDone BeginDanger", "Attacking.Melee")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.melee, "SpawnDone BeginDanger MeleeAttackOutOfRange", "Patrol.Walk")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.range, "SpawnDone BeginDanger ChaseDone", "Attacking.Range")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.range, "SpawnDone BeginDanger ChaseDone ContinueChase", "Attacking.Chase")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.range, "SpawnDone BeginDanger ChaseDone RangeAttackDone", "Patrol.Walk")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.range, "SpawnDone BeginDanger ChaseOutOfRange", "Patrol.Walk")]
    [InlineData(UnitBehaviourType.none, UnitAttackType.melee, "SpawnDone BeginScared", "Scared")]
    [InlineData(UnitBehaviourType.none, UnitAttackType.melee, "SpawnDone BeginScared ScaredDone", "Patrol.Idle")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.melee, "SpawnDone BeginDanger JumpToHero", "JumpingToHero")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.melee, "SpawnDone BeginDanger JumpToHero Die", "Dead")]
    [InlineData(UnitBehaviourType.attacker, UnitAttackType.range, "SpawnDone BeginDanger ChaseDone ChaseDone", "Attacking.Range", "Failed to ChaseDone at Attacking.Range")]
    [InlineData(UnitBehaviourType.normal, UnitAttackType.melee, "PatrolWalkDone", "Spawning", "Failed to PatrolWalkDone at Spawning")]
    public void Units_go_from_state_to_state(UnitBehaviourType behaviour, UnitAttackType attack, string steps, string state, params string[] errors) => Play((place, entity) =>
    {
        var unit = place.App.Get<UnitsModel>().Get("puffer"); // a timid one
        (unit.Def.unitBehaviourType, unit.Def.attackType) = (behaviour, attack);
        entity.Set(new UnitComponent { selfEntity = entity, model = unit });
        var machine = new StateMachine(entity);
        UnitFsm.Spawn(ref machine, 1);
        foreach (var step in steps.Split(' ')) Call(typeof(UnitFsm), step, ref machine);

        Assert.Equal(state, machine.Current!.Name);
        Assert.Equal(state.StartsWith("Patrol"), entity.Has<UnitFsmStates.Patrol>());
        Assert.Equal(state.StartsWith("Attacking"), entity.Has<UnitFsmStates.Attacking>());
        Assert.Equal(state == "Attacking.Melee", entity.Has<UnitFsmStates.Attacking.Melee>());
    }, errors);

    [Fact]
    public void After_its_hit_a_unit_stays_calm_through_its_strolls() => Play((place, entity) =>
    {
        var unit = place.App.Get<UnitsModel>().Get("puffer");
        (unit.Def.unitBehaviourType, unit.Def.calmTimeSeconds) = (UnitBehaviourType.attacker, 3);
        entity.Set(new UnitComponent { selfEntity = entity, model = unit });
        var machine = new StateMachine(entity);
        UnitFsm.BeginDanger(ref machine);
        UnitFsm.MeleeAttackDone(ref machine);
        UnitFsm.PatrolWalkDone(ref machine);
        UnitFsm.PatrolIdleDone(ref machine);
        Assert.Equal(3, entity.Get<UnitFsmStates.Patrol>().calmSecondsLeft);
    });

    [Theory]
    [InlineData(BotBehaviour.Catcher, "StartWaitIdle", "ReturnHome.WaitHunt")]
    [InlineData(BotBehaviour.Deliver, "StartHunt StartWaitIdle", "ReturnHome.WaitCargo")]
    [InlineData(BotBehaviour.Catcher, "StartHunt Chase Attack Chase", "Hunt.Chase")]
    [InlineData(BotBehaviour.Catcher, "StartHunt Chase Attack HuntDone", "ReturnHome.WaitHunt")]
    [InlineData(BotBehaviour.Deliver, "StartDelivery HuntDone", "Delivery", "player -> Delivery is unexpected!")]
    [InlineData(BotBehaviour.None, "StartDelivery StartWaitIdle", "Delivery")]
    public void Bots_go_from_state_to_state(BotBehaviour behaviour, string steps, string state, params string[] errors) => Play((place, entity) =>
    {
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        hero.Def.botBehaviour = behaviour;
        entity.Set(new HeroComponent { selfEntity = entity, model = hero });
        var machine = new StateMachine(entity);
        foreach (var step in steps.Split(' ')) Call(typeof(BotFsm), step, ref machine, entity);

        Assert.Equal(state, machine.Current!.Name);
        if (state.StartsWith("Hunt")) Assert.Equal(entity, entity.Get<BotFsmStates.Hunt>().target);
    }, errors);

    /// <param name="machines">The class that has the step.</param>
    /// <param name="step">Its name.</param>
    /// <param name="machine">Goes the step.</param>
    /// <param name="other">Whoever else takes part in it.</param>
    static void Call(Type machines, string step, ref StateMachine machine, Entity other = default)
    {
        var method = machines.GetMethod(step, BindingFlags.Public | BindingFlags.Static)!;
        object?[] arguments = [machine, .. method.GetParameters().Skip(1).Select(parameter => parameter.ParameterType == typeof(Entity) ? other : Activator.CreateInstance(parameter.ParameterType))];
        method.Invoke(null, arguments);
        machine = (StateMachine)arguments[0]!;
    }

    static void Play(Action<PlayedPlace, Entity> test, params string[] errors) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        using var log = new LogCapture();
        test(place, place.World.CreateEntity());
        Assert.Equal(errors, log.Messages);
    });
}
