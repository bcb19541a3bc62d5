namespace Grellix.Game;

/// <summary>Lets chains of exchanges begin anew at their time.</summary>
public sealed class ChainExchangerResetSystem(World world, ChainExchangersModel chainExchangers) : GameSystem
{
    public override void Update(float dt)
    {
        foreach (var exchanger in chainExchangers.Values)
            if (exchanger.CanBeReset) world.Execute(new ResetChainExchangerCommand(exchanger.Key));
    }
}
