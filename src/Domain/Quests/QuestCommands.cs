namespace Grellix.Domain;

/// <summary>The player takes a quest.</summary>
public readonly record struct StartQuestCommand(string QuestKey) : ICommand;

/// <summary>Notes which goals of a quest have been reached. They stay so, whatever is spent later.</summary>
public readonly record struct CheckGoalAchievedCommand(string QuestKey) : ICommand;

/// <summary>The player reads what a quest pays. From now on that is what he gets, whatever he earns meanwhile; until it is done it may become more each time that he looks.</summary>
public readonly record struct PromiseQuestRewardsCommand(string QuestKey) : ICommand;

/// <summary>Pays for a quest's goals and queues its rewards. Whoever offers it has looked whether it can be finished.</summary>
public readonly record struct FinishQuestCommand(string QuestKey, bool RewardRvWatched = false) : ICommand;

/// <summary>Creates the records of new quests. What waited to be shown and was passed long ago isn't shown any more.</summary>
public readonly record struct InitialConfigureQuestsCommand : ICommand;

/// <summary>Gives helpers and other levels that quests and buildings have come to give since they were handed in or built. Amounts aren't made up for.</summary>
public readonly record struct MakeUpForLevelsCommand : ICommand;

/// <summary>A quest has begun, at this construction.</summary>
public readonly record struct QuestStartedEvent(string questKey, string? questerKey);

/// <summary>A goal was reached. Each construction of the quest hears of it.</summary>
public readonly record struct QuestGoalAchievedEvent(string? questerKey, string questKey);

/// <summary>A quest was handed in, at this construction.</summary>
public readonly record struct QuestFinishedEvent(string questKey, string? constructionKey);

public sealed class StartQuestCommandHandler(QuestsModel quests, ContextualOffersModel offers, IAnalytics analytics) : ICommandHandler<StartQuestCommand>
{
    public void Execute(CommandContext context, StartQuestCommand command)
    {
        var quest = quests.Get(command.QuestKey);
        if (!quest.IsActive || quest.IsStarted || quest.IsFinished) return;

        quest.Data.QuestStarted.Value = true;

        analytics.Send(new QuestAnalyticsEvent(quest.QuestKey, QuestAnalyticsEvent.Action.started, 0));
        context.PublishEvent(new QuestStartedEvent(quest.QuestKey, quest.ConstructionStart));
        offers.TriggerOnQuestStarted(quest.QuestKey);
        context.RequestUserDataSave();
    }
}

public sealed class CheckGoalAchievedCommandHandler(QuestsModel quests, QuestGoalsModel goals) : ICommandHandler<CheckGoalAchievedCommand>
{
    public void Execute(CommandContext context, CheckGoalAchievedCommand command)
    {
        if (!quests.TryGet(command.QuestKey, out var quest))
        {
            Log.Error($"{command.QuestKey} - quest goal not found");
            return;
        }

        var achieved = quest.Data.GoalsAchieved;
        var before = achieved.Count;
        foreach (var goal in goals.Get(command.QuestKey).Goals)
            if (goal.HasEnoughWithoutCargo && !achieved.Contains(goal.Key)) achieved.Add(goal.Key);
        if (achieved.Count == before) return;

        context.PublishEvent(new QuestGoalAchievedEvent(quest.ConstructionStart, quest.QuestKey));
        if (quest.ConstructionFinish != quest.ConstructionStart) context.PublishEvent(new QuestGoalAchievedEvent(quest.ConstructionFinish, quest.QuestKey));
    }
}

public sealed class PromiseQuestRewardsCommandHandler(QuestsModel quests, QuestGoalsModel goals, CurrenciesModel currencies) : ICommandHandler<PromiseQuestRewardsCommand>
{
    public void Execute(CommandContext context, PromiseQuestRewardsCommand command)
    {
        var (quest, isDone) = (quests.Get(command.QuestKey), goals.Get(command.QuestKey).CanFinish);
        foreach (var drop in quest.Def.dropRewards.OfType<CurrencyDropDef>())
            if (drop.gpsCoefficient is not null && currencies.Get(drop.currency).Gps is var income && (!quest.Data.Promised.TryGetValue(drop.currency, out var before) || (!isDone && income > before)))
                quest.Data.Promised[drop.currency] = income;
        if (quests.TryGet(quest.QuestGoalKey, out _)) context.Execute(new PromiseQuestRewardsCommand(quest.QuestGoalKey!)); // its last part brings that as well
    }
}

public sealed class FinishQuestCommandHandler(QuestsModel quests, QuestGoalsModel goals, FollowedQuest followed, CurrenciesModel currencies, IAnalytics analytics)
    : ICommandHandler<FinishQuestCommand>
{
    public void Execute(CommandContext context, FinishQuestCommand command)
    {
        var quest = quests.Get(command.QuestKey);
        if (quest.IsFinished) return;

        var transaction = TransactionEvent.NewId();
        Pay(context, quest, transaction);
        quest.Data.QuestFinished.Value = true;
        foreach (var reward in quest.DropRewards)
            QueueReward(context, quest, command.RewardRvWatched && reward is CurrencyDropDef currency ? Replaced(currency, quest.RvReward) : reward, transaction);

        analytics.Send(new QuestAnalyticsEvent(quest.QuestKey, QuestAnalyticsEvent.Action.completed, 0));
        context.Execute(new FocusConstructionOnFinishQuestCommand(quest.QuestKey));
        if (!string.IsNullOrEmpty(quest.QuestGoalKey))
        {
            context.Execute(new CheckGoalAchievedCommand(quest.QuestGoalKey));
            if (goals.Get(quest.QuestGoalKey) is { CanFinish: true, Model.IsMainQuestAtQuester: true }) context.Execute(new RequestQuestFocusCommand(quest.QuestGoalKey));
        }

        context.PublishEvent(new QuestFinishedEvent(quest.QuestKey, quest.ConstructionFinish));

        followed.End(quest);
        context.RequestUserDataSave();
    }

    void Pay(CommandContext context, QuestModel quest, string transaction)
    {
        var price = goals.Get(quest.QuestKey).Price;
        foreach (var (key, amount) in price) analytics.Send(new TransactionEvent(transaction, quest.QuestKey, -amount.RoundToIntUnsafe(), currencies.Get(key), "Quest", quest.QuestKey));

        context.Execute(new SubCurrenciesCommand(price));
    }

    void QueueReward(CommandContext context, QuestModel quest, DropDef reward, string transaction)
    {
        var drop = context.Execute(new BuildDropCommand(reward), default(Drop));

        // Amounts go to the counters while the player walks on. Only a thing is worth a page.
        var screen = reward is CurrencyDropDef or ExpDropDef or BoosterDropDef ? ScreenType.NoScreen : ScreenType.General;
        context.Execute(new QueueDropCommand(drop, DropSourceType.InGame, DropSources.Quests, quest.QuestKey, false, screen));
        if (reward is CurrencyDropDef && drop.ReportedAmount() is var amount and > 0 && currencies.TryGet(drop.ItemKey, out var currency))
            analytics.Send(new TransactionEvent(transaction, "Quest", amount, currency, $"Quest reward: {currency.Key}", quest.QuestKey));
    }

    static CurrencyDropDef Replaced(CurrencyDropDef reward, int amount) => new() { type = reward.type, currency = reward.currency, amount = amount };
}

public sealed class InitialConfigureQuestsCommandHandler(LookupCollection<QuestDef> defs, GameData gameData) : ICommandHandler<InitialConfigureQuestsCommand>
{
    public void Execute(CommandContext context, InitialConfigureQuestsCommand command)
    {
        foreach (var def in defs.Items)
        {
            var quest = gameData.Quests.Lookup.GetOrCreate(def.key, out var created);
            if (created) quest.QuestAnimationFinished.Value = string.IsNullOrEmpty(def.spawnQuestUnitOnFinish) && !def.isMainQuest;
            quest.QuestUnitFocusedOnStart.Value = quest.QuestStarted.Value || string.IsNullOrEmpty(def.focusUnitOnStart);
            quest.QuestUnitFocusedOnFinish.Value = quest.QuestFinished.Value || string.IsNullOrEmpty(def.focusUnitOnFinish);
            quest.QuestConstructionFocusedOnStart.Value = quest.QuestStarted.Value || string.IsNullOrEmpty(def.focusConstructionOnStart);
            quest.QuestConstructionFocusedOnFinish.Value = quest.QuestFinished.Value || string.IsNullOrEmpty(def.focusConstructionOnFinish);
        }
    }
}

public sealed class MakeUpForLevelsCommandHandler(LookupCollection<QuestDef> defs, ConstructionsModel constructions, GameData gameData) : ICommandHandler<MakeUpForLevelsCommand>
{
    public void Execute(CommandContext context, MakeUpForLevelsCommand command)
    {
        var given = defs.Items.Where(def => gameData.Quests.Get(def.key).QuestFinished.Value).SelectMany(static def => def.dropRewards)
            .Concat(constructions.AllValues.SelectMany(static construction => construction.Def.dropRewards.Take(construction.Lvl))).OfType<UpgradeDropDef>();
        foreach (var upgrade in given.GroupBy(static reward => reward.key))
        {
            var waiting = gameData.Drops.Dict.Where(queued => queued.Drop.ItemTypeIs("upgrade") && queued.Drop.ItemKey == upgrade.Key).Sum(static queued => queued.Drop.IntAmount);
            var missing = upgrade.Sum(static reward => reward.levels) - gameData.Upgrades.Get(upgrade.Key).Lvl.Value - waiting;
            if (missing > 0) context.Execute(new QueueDropCommand(Drop.Int("upgrade", upgrade.Key, missing), DropSourceType.InGame, DropSources.Quests, upgrade.Key, false, ScreenType.General));
        }
    }
}
