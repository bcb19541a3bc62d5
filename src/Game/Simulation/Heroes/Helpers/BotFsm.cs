/*
 * Defines the states a bot's machine can be in and the moves between them, which the bot systems
 * call on the machine kept in BotComponent. A bot without work waits in a sub-state of ReturnHome
 * chosen by its BotBehaviour. A hunt begins in Walk with its target and can pass on to Chase and
 * Attack, and those two moves hand over the Hunt data already stored on the owner entity.
 */
namespace Grellix.Game;

/// <summary>The states of bots, and all ways from one to another.</summary>
public static class BotFsm
{
    public static readonly State<BotFsmStates.Hunt> Hunt = new();
    public static readonly SubState<BotFsmStates.Hunt, BotFsmStates.Hunt.Walk> HuntWalk = new(Hunt);
    public static readonly SubState<BotFsmStates.Hunt, BotFsmStates.Hunt.Chase> HuntChase = new(Hunt);
    public static readonly SubState<BotFsmStates.Hunt, BotFsmStates.Hunt.Attack> HuntAttack = new(Hunt);
    public static readonly State<BotFsmStates.ReturnHome> Home = new();
    public static readonly SubState<BotFsmStates.ReturnHome, BotFsmStates.ReturnHome.WaitHunt> WaitHome = new(Home);
    public static readonly SubState<BotFsmStates.ReturnHome, BotFsmStates.ReturnHome.WaitCargo> WaitCargo = new(Home);
    public static readonly State<BotFsmStates.Delivery> Delivery = new();

    /// <summary>What the bot does when it has nothing to do.</summary>
    public static void StartWaitIdle(ref StateMachine machine)
    {
        // Any behaviour other than Catcher or Deliver matches neither branch, so the machine then
        // stays in the state it is in.
        var behaviour = HeroOf(machine).BotBehaviour;
        if (behaviour == BotBehaviour.Catcher) machine.GoTo(WaitHome, default);
        else if (behaviour == BotBehaviour.Deliver) machine.GoTo(WaitCargo, default);
    }

    public static void StartHunt(ref StateMachine machine, Entity target) => machine.GoTo(HuntWalk, new() { target = target });

    public static void StartDelivery(ref StateMachine machine, BigDouble cargoSize) => machine.GoTo(Delivery, new() { reservedCargo = cargoSize });

    /// <summary>
    /// Reads Hunt from the owner, so call it only during a hunt; passing default here would lose
    /// the target.
    /// </summary>
    public static void Chase(ref StateMachine machine) => machine.GoTo(HuntChase, machine.Owner.Get<BotFsmStates.Hunt>());

    public static void Attack(ref StateMachine machine) => machine.GoTo(HuntAttack, machine.Owner.Get<BotFsmStates.Hunt>());

    public static void HuntDone(ref StateMachine machine)
    {
        // Outside the three steps of a hunt the call is only logged, and the state stays as it
        // was.
        if (machine.Is(HuntAttack) || machine.Is(HuntChase) || machine.Is(HuntWalk)) StartWaitIdle(ref machine);
        else LogStateError(machine);
    }

    public static void LogStateError(in StateMachine machine) => Log.Error($"{HeroOf(machine).Guid} -> {machine.Current?.Name} is unexpected!");

    static HeroModel HeroOf(in StateMachine machine) => machine.Owner.Get<HeroComponent>().model;
}
