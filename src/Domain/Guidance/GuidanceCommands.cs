namespace Grellix.Domain;

/// <summary>Follows for the player what is done soonest, unless he has chosen a quest himself, and takes it.</summary>
public readonly record struct ThinkCommand : ICommand;

public sealed class ThinkCommandHandler(GuidanceModel guidance, GoalChoice choice, Investments investments, FollowedQuest followed) : ICommandHandler<ThinkCommand>
{
    public void Execute(CommandContext context, ThinkCommand command)
    {
        if (choice.Choose(guidance) is { } quest)
        {
            if (quest is { IsStarted: false, CanStart: true, IsEnabled: true }) context.Execute(new StartQuestCommand(quest.QuestKey)); // the list offers what was begun, wherever it lies
            followed.Suggest(quest);
        }

        investments.Begin(guidance.Own);
        if (guidance.FindUntaken() is { } untaken) context.Execute(new StartQuestCommand(untaken.QuestKey));
    }
}

/// <summary>The player has tapped the big aim: if it goes on there now, he follows it.</summary>
public readonly record struct FollowAimCommand : ICommand;

public sealed class FollowAimCommandHandler(GuidanceModel guidance, FollowedQuest followed) : ICommandHandler<FollowAimCommand>
{
    public void Execute(CommandContext context, FollowAimCommand command)
    {
        if (guidance is { IsAimReady: true, Aim: { } aim }) followed.Suggest(aim);
    }
}

/// <summary>"Not now" to what the line says. Whoever is told that something else is worth it first means only that, and keeps his goal.</summary>
public readonly record struct NotNowCommand : ICommand;

public sealed class NotNowCommandHandler(GuidanceModel guidance, FollowedQuest followed) : ICommandHandler<NotNowCommand>
{
    public void Execute(CommandContext context, NotNowCommand command)
    {
        if (guidance.Own is { IsToEarnFaster: true } aside) followed.Refuse(aside.Errand);
        else followed.LetGo();
    }
}

/// <summary>The player reads how many steps lead to the size that a quest wants. What he does of them counts from now on, also after a restart.</summary>
public readonly record struct RememberStepsCommand(string QuestKey) : ICommand;

public sealed class RememberStepsCommandHandler(QuestSteps steps, QuestsModel quests) : ICommandHandler<RememberStepsCommand>
{
    public void Execute(CommandContext context, RememberStepsCommand command)
    {
        if (steps.ToSize(command.QuestKey) is var (_, _, before)) quests.Get(command.QuestKey).Data.StepsBefore.Value = before;
        else if (steps.ListTo(command.QuestKey) is var (done, left)) quests.Get(command.QuestKey).Data.StepsBefore.Value = done + left.Count - 1;
    }
}
