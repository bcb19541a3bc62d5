namespace Grellix.Game;

/// <summary>Greets whoever comes with a game of an earlier version or of years ago, once, and whoever comes on another day or whose crabs have earned something meanwhile. He is given together all that lies ready for him.</summary>
public readonly record struct WelcomeBackFlow : IFlow;

public sealed class WelcomeBackFlowRunner(
    GameData gameData, GamePropertiesModel properties, QuestsModel quests, QuestGoalsModel goals, QuestGiversModel givers, NewButtons buttons, WaitingRewards waiting, NightWork night, ITimeService time)
    : IFlowRunner<WelcomeBackFlow>
{
    static readonly int version = Version.Parse(Host.Version) is var number ? number.Major * 1000 + number.Minor : 0;

    bool IsNewGame => gameData.Playtime.Seconds.Value == 0 && gameData.OldEntries.Count == 0;

    bool IsNewVersion => properties.Get(GameProperties.Ints.WelcomedIn) < version;

    bool IsNewDay => time.TotalDays(gameData.LastLoginDate.Value) < time.TotalDays(time.Now);

    public Task Execute(FlowContext context, WelcomeBackFlow flow)
    {
        night.Pay(context);
        var hasNews = night.Earned > BigDouble.Zero;
        if (!IsNewVersion && ((!IsNewDay && !hasNews) || IsNewGame)) return Task.CompletedTask;

        var greeting = new BatchCommand();
        if (!IsNewGame)
        {
            // Whoever is stopped in between finds the rest at the next start.
            while (quests.AllValues.Find(quest => goals.Get(quest.QuestKey).CanHandInAnywhere) is { } done) HandIn(context, done);
            waiting.Take(context);
            greeting.Add(new InitialConfigureQuestsCommand()); // no film for each of them
            greeting.Add(new GatherRewardsCommand(IsNewVersion ? DropSources.WelcomeBack : DropSources.WhileAway, hasNews || night.IsMissed));
            if (IsNewVersion)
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
