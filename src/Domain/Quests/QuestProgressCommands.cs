namespace Grellix.Domain;

/// <summary>The camera shall show what has changed at the end of a quest.</summary>
public readonly record struct FocusConstructionOnFinishQuestCommand(string QuestKey) : ICommand;

/// <summary>The camera shall show the quest's units once more.</summary>
public readonly record struct FocusUnitOnStartQuestCommand(string QuestKey) : ICommand;

/// <summary>The camera has shown a quest's unit or construction, at its start or end.</summary>
public readonly record struct FinishQuestFocusCommand(string QuestKey, bool Unit, bool Start) : ICommand;

/// <summary>Something else asks the camera to show where a quest is taken.</summary>
public readonly record struct RequestQuestFocusCommand(string QuestKey) : ICommand;

public readonly record struct FinishQuestFocusRequestCommand(string QuestKey) : ICommand;

/// <summary>The quest's unit has arrived.</summary>
public readonly record struct FinishUnitQuestAnimationCommand(string QuestKey) : ICommand;

/// <summary>Nothing is left to be shown of a finished quest.</summary>
public readonly record struct FinishUnitQuestCommand(string QuestKey) : ICommand;

/// <summary>Makes room for a trigger area of a quest.</summary>
public readonly record struct AddQuestTriggerCommand(string QuestKey, int Index) : ICommand;

/// <summary>A trigger area has fired, once and for all.</summary>
public readonly record struct SetQuestTriggerCommand(string QuestKey, int Index) : ICommand;

/// <summary>The quest has stood in the quest list.</summary>
public readonly record struct QuestEnableSeenInUICommand(QuestModel? QuestModel) : ICommand;

/// <summary>Chooses the quest of the toast, or lets it go.</summary>
/// <param name="QuestKey">The quest, if one is chosen.</param>
/// <param name="Track">Whether one is.</param>
/// <param name="IsAutoTrack">The game has chosen, not the player. Only what the quest list offers will do.</param>
/// <param name="ResetLastTracked">Nothing is left to be shown.</param>
public readonly record struct QuestReworkTrackCommand(string QuestKey, bool Track, bool IsAutoTrack = false, bool ResetLastTracked = false) : ICommand;

public sealed class FocusConstructionOnFinishQuestCommandHandler(QuestsModel quests) : ICommandHandler<FocusConstructionOnFinishQuestCommand>
{
    public void Execute(CommandContext context, FocusConstructionOnFinishQuestCommand command)
    {
        var quest = quests.Get(command.QuestKey);
        if (quest.IsActive) quest.Data.QuestConstructionFocusedOnFinish.Value = false;
    }
}

public sealed class FocusUnitOnStartQuestCommandHandler(QuestsModel quests) : ICommandHandler<FocusUnitOnStartQuestCommand>
{
    public void Execute(CommandContext context, FocusUnitOnStartQuestCommand command)
    {
        var quest = quests.Get(command.QuestKey);
        if (quest.IsActive) quest.Data.QuestUnitFocusedOnStart.Value = false;
    }
}

public sealed class FinishQuestFocusCommandHandler(QuestsModel quests) : ICommandHandler<FinishQuestFocusCommand>
{
    public void Execute(CommandContext context, FinishQuestFocusCommand command)
    {
        var quest = quests.Get(command.QuestKey).Data;
        var flag = command switch
        {
            { Unit: true, Start: true } => quest.QuestUnitFocusedOnStart,
            { Unit: true } => quest.QuestUnitFocusedOnFinish,
            { Start: true } => quest.QuestConstructionFocusedOnStart,
            _ => quest.QuestConstructionFocusedOnFinish,
        };
        flag.Value = true;
    }
}

public sealed class RequestQuestFocusCommandHandler(QuestsModel quests) : ICommandHandler<RequestQuestFocusCommand>
{
    public void Execute(CommandContext context, RequestQuestFocusCommand command)
    {
        if (quests.TryGet(command.QuestKey, out var quest)) quest.Data.QuestConstructionFocusRequested.Value = true;
    }
}

public sealed class FinishQuestFocusRequestCommandHandler(QuestsModel quests) : ICommandHandler<FinishQuestFocusRequestCommand>
{
    public void Execute(CommandContext context, FinishQuestFocusRequestCommand command)
    {
        if (quests.TryGet(command.QuestKey, out var quest)) quest.Data.QuestConstructionFocusRequested.Value = false;
    }
}

public sealed class FinishUnitQuestAnimationCommandHandler(QuestsModel quests) : ICommandHandler<FinishUnitQuestAnimationCommand>
{
    public void Execute(CommandContext context, FinishUnitQuestAnimationCommand command) => quests.Get(command.QuestKey).Data.QuestAnimationFinished.Value = true;
}

public sealed class FinishUnitQuestCommandHandler(QuestsModel quests) : ICommandHandler<FinishUnitQuestCommand>
{
    public void Execute(CommandContext context, FinishUnitQuestCommand command) => quests.Get(command.QuestKey).Data.QuestAnimationFinished.Value = true;
}

public sealed class AddQuestTriggerCommandHandler(QuestsModel quests) : ICommandHandler<AddQuestTriggerCommand>
{
    public void Execute(CommandContext context, AddQuestTriggerCommand command)
    {
        var triggers = quests.Get(command.QuestKey).Data.QuestTriggers;
        while (triggers.Count <= command.Index) triggers.Add(false);
    }
}

public sealed class SetQuestTriggerCommandHandler(QuestsModel quests) : ICommandHandler<SetQuestTriggerCommand>
{
    public void Execute(CommandContext context, SetQuestTriggerCommand command)
    {
        var triggers = quests.Get(command.QuestKey).Data.QuestTriggers;
        if (command.Index < triggers.Count) triggers[command.Index] = true;
    }
}

public sealed class QuestEnableSeenInUICommandHandler : ICommandHandler<QuestEnableSeenInUICommand>
{
    public void Execute(CommandContext context, QuestEnableSeenInUICommand command)
    {
        if (command.QuestModel is { } quest) quest.Data.SeenInUI.Value = true;
    }
}

public sealed class QuestReworkTrackCommandHandler(FollowedQuest followed, QuestsModel quests) : ICommandHandler<QuestReworkTrackCommand>
{
    public void Execute(CommandContext context, QuestReworkTrackCommand command)
    {
        if (!command.Track)
        {
            followed.LetGo();
            if (command.ResetLastTracked) followed.Forget();
        }
        else if (quests.TryGet(command.QuestKey, out var quest) && quest is { IsMainQuest: false, ExcludeInNewUiWin: false })
        {
            if (command.IsAutoTrack) followed.Suggest(quest);
            else followed.Choose(quest);
        }
    }
}
