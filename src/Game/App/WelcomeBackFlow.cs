namespace Grellix.Game;

/// <summary>Greets whoever comes with a game of an earlier version or of years ago, once, and gives him together all that he has earned there.</summary>
public readonly record struct WelcomeBackFlow : IFlow;

public sealed class WelcomeBackFlowRunner(GameData gameData, GamePropertiesModel properties, QuestsModel quests, QuestGoalsModel goals, QuestGiversModel givers, NewButtons buttons)
    : IFlowRunner<WelcomeBackFlow>
{
    static readonly int version = Version.Parse(Host.Version) is var number ? number.Major * 1000 + number.Minor : 0;

    bool IsNewGame => gameData.Playtime.Seconds.Value == 0 && gameData.OldEntries.Count == 0;

    public Task Execute(FlowContext context, WelcomeBackFlow flow)
    {
        if (properties.Get(GameProperties.Ints.WelcomedIn) >= version) return Task.CompletedTask;

        var greeting = new BatchCommand();
        if (!IsNewGame)
        {
            context.Execute(new CatchUpOnLevelsCommand()); // quests ask for levels, too

            // Whoever is stopped in between finds the rest at the next start.
            while (quests.AllValues.Find(quest => goals.Get(quest.QuestKey).CanHandInAnywhere) is { } done) HandIn(context, done);
            greeting.Add(new InitialConfigureQuestsCommand()); // no film for each of them
            greeting.Add(new GatherRewardsCommand(DropSources.WelcomeBack));
            foreach (var known in buttons.FindKnown()) greeting.Add(new SetBoolGamePropertyCommand(NewButtons.MarkOf(known), true));
        }

        greeting.Add(new SetIntGamePropertyCommand(GameProperties.Ints.WelcomedIn, version));
        context.Execute(greeting);
        return Task.CompletedTask;
    }

    void HandIn(FlowContext context, QuestModel done)
    {
        context.Execute(new FinishQuestCommand(done.QuestKey));
        if (done.ConstructionFinish is not { } giver) return;
        foreach (var next in givers.Get(giver).Quests.ToList())
            if (next.ConstructionStart == giver) context.Execute(new StartQuestCommand(next.QuestKey));
    }
}
