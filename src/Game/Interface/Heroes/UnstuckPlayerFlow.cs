namespace Grellix.Game;

/// <summary>The player frees a creature that can't get away: it wakes at home, without its load. Once in five minutes.</summary>
public readonly record struct UnstuckPlayerFlow : IFlow
{
    public const double PauseSeconds = 300;
}

public sealed class UnstuckPlayerFlowRunner(HeroesModel heroes, GameData gameData, ITimeService time, HeroUnstuckSystem unstuck) : IFlowRunner<UnstuckPlayerFlow>
{
    public Task Execute(FlowContext context, UnstuckPlayerFlow flow)
    {
        var hero = heroes.LocationPlayer;
        if (hero.IsDead || time.SecondsLeft(gameData.LastUnstuck.Value, UnstuckPlayerFlow.PauseSeconds) > 0) return Task.CompletedTask;
        unstuck.UnstuckPlayer(hero.Guid);
        context.Execute(new UnstuckPlayerCommand());
        return Task.CompletedTask;
    }
}
