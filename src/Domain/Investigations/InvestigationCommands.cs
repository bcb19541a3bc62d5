namespace Grellix.Domain;

/// <summary>Lets research run, if its construction has a place left.</summary>
/// <param name="InvestigationKey">The research.</param>
/// <param name="GoesFirst">Whether its next level also takes what the player saves up for something else.</param>
public readonly record struct StartInvestigationCommand(string InvestigationKey, bool GoesFirst = false) : ICommand;

/// <summary>All places are taken: it begins by itself as soon as one of those that run has reached its level.</summary>
public readonly record struct LineUpInvestigationCommand(string InvestigationKey) : ICommand;

/// <summary>Pays for what research has consumed and stops it, also if it only waits.</summary>
public readonly record struct PauseInvestigationCommand(string InvestigationKey) : ICommand;

/// <summary>Turns what research has consumed into levels. After a long absence that may be several.</summary>
/// <param name="InvestigationKey">The research.</param>
/// <param name="ResourceAmount">What it has consumed since its start.</param>
/// <param name="TimeNow">When that was measured.</param>
public readonly record struct UpgradeInvestigationCommand(string InvestigationKey, BigDouble ResourceAmount, GameTime TimeNow) : ICommand;

/// <summary>The currency has run out: takes the research's share of what is there, and lets it wait for more.</summary>
public readonly record struct NotEnoughResourcesInvestigationCommand(string InvestigationKey, GameTime TimeNow) : ICommand;

/// <summary>Pays for what research has consumed and lets it wait: the player needs the currency for something else.</summary>
public readonly record struct HoldInvestigationCommand(string InvestigationKey, GameTime? Since = null) : ICommand;

/// <summary>Pays for what research has consumed and lets it run on.</summary>
public readonly record struct UpdateTimeInvestigationCommand(GameTime TimeNow, string InvestigationKey) : ICommand;

/// <summary>Goes on at the construction's new speed: until now, research ran at the old one.</summary>
public readonly record struct UpdateConstructionInvestigationSpeedCommand(string ConstructionKey) : ICommand;

/// <summary>Corrects the saved number of running investigations.</summary>
public readonly record struct UpdateConstructionActiveInvestigationCountCommand(string ConstructionKey, int ActiveInvestigationCount) : ICommand;

/// <summary>Creates the saved investigations.</summary>
public readonly record struct InitialConfigureInvestigationsCommand : ICommand;

/// <summary>Runs research. What it consumes is paid in the end, never more than there is, and each run ends once.</summary>
public sealed class RunInvestigationCommandHandler(
    InvestigationsModel investigations, ConstructionsModel constructions, CurrenciesModel currencies, ItemsModel items, ITimeService time, IAnalytics analytics)
    : ICommandHandler<StartInvestigationCommand>, ICommandHandler<LineUpInvestigationCommand>, ICommandHandler<PauseInvestigationCommand>, ICommandHandler<HoldInvestigationCommand>, ICommandHandler<UpgradeInvestigationCommand>,
        ICommandHandler<NotEnoughResourcesInvestigationCommand>, ICommandHandler<UpdateTimeInvestigationCommand>, ICommandHandler<UpdateConstructionInvestigationSpeedCommand>
{
    public void Execute(CommandContext context, StartInvestigationCommand command)
    {
        var research = investigations.Get(command.InvestigationKey);
        if (research.IsActive || !research.HasCost) return;

        var construction = research.ConstructionModel;
        if (construction.ActiveInvestigationsCount >= construction.MaxActiveInvestigationsCount)
            throw new InvalidOperationException("Can't start investigation. Investigations Limit.");

        construction.Data.ActiveInvestigationsCount.Value += 1;
        research.Data.IsActive.Value = true;
        research.Data.IsWaiting.Value = false;
        if (command.GoesFirst) research.Data.GoesFirst.Value = true;
        research.Data.StartTime.Value = time.Now;
        analytics.Send(new StartInvestigationAnalyticsEvent(research.Key));
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, LineUpInvestigationCommand command)
    {
        var research = investigations.Get(command.InvestigationKey);
        if (!research.CanBeLinedUp) return;
        research.Data.IsWaiting.Value = true;
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, PauseInvestigationCommand command)
    {
        var research = investigations.Get(command.InvestigationKey);
        if (research.IsWaiting) research.Data.IsWaiting.Value = false;
        if (research.GoesFirst) research.Data.GoesFirst.Value = false;
        if (!research.IsActive) return;
        Bank(context, research, time.Now);
        End(research);
        analytics.Send(new PauseInvestigationAnalyticsEvent(research.Key));
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, HoldInvestigationCommand command)
    {
        var research = investigations.Get(command.InvestigationKey);
        if (!research.IsActive) return;
        Bank(context, research, command.Since ?? time.Now);
        Wait(research);
        analytics.Send(new PauseInvestigationAnalyticsEvent(research.Key));
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, UpdateTimeInvestigationCommand command)
    {
        var research = investigations.Get(command.InvestigationKey);
        if (!research.IsActive) return;
        if (!Bank(context, research, command.TimeNow)) Wait(research);
        analytics.Send(new PauseInvestigationAnalyticsEvent(research.Key));
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, UpdateConstructionInvestigationSpeedCommand command)
    {
        var construction = constructions.Get(command.ConstructionKey);
        var previous = construction.PrevInvestigationSpeed;
        construction.RecalculateInvestigationSpeed();
        if (previous < 1) return; // at a start there is nothing to settle yet

        // A faster time that has ended meanwhile counts only until its end.
        var boost = items.ItemDefs.Find(def => def.itemType == ItemType.InvestigationSpeed);
        var boostEnd = boost is null ? default : items.GetEndTime(boost.key);
        foreach (var key in construction.InvestigationKeys)
        {
            var research = investigations.Get(key);
            if (research.IsActive && !Bank(context, research, time.InPast(boostEnd) && boostEnd >= research.StartTime ? boostEnd : time.Now)) Wait(research);
        }
    }

    public void Execute(CommandContext context, NotEnoughResourcesInvestigationCommand command)
    {
        var research = investigations.Get(command.InvestigationKey);
        if (!research.IsActive) return;

        var currency = currencies.Get(research.UpgradePriceKey);
        var share = Cover(context, research, currency, currency.Data.Amount.Value + currency.MineNotCollected) / Math.Max(1, research.ConstructionModel.ActiveInvestigationsCount);
        var reached = research.Data.CurrentProgress.Value + share / research.UpgradePrice;
        var seconds = (share / BigDouble.Max(1, research.ConstructionModel.PrevInvestigationSpeed) * 60).ToDoubleUnsafe();
        var end = research.StartTime.Add(TimeSpan.FromSeconds(Math.Min(seconds, (command.TimeNow - research.StartTime).TotalSeconds)));
        if (reached >= 1) context.Execute(new UpgradeInvestigationCommand(research.Key, share, command.TimeNow));
        else
        {
            currency.Data.RemoveAmount(share);
            Restart(research, reached, command.TimeNow);
        }

        Wait(research);
        research.Data.StartTime.Value = end;
        context.RequestUserDataSave();
    }

    public void Execute(CommandContext context, UpgradeInvestigationCommand command)
    {
        var research = investigations.Get(command.InvestigationKey);
        if (!research.IsActive) throw new InvalidOperationException("Investigate not available");

        var (first, data) = (research.FirstUpgradeModel, research.Data);
        var currency = currencies.Get(research.UpgradePriceKey);
        var levelBefore = first.Lvl;
        if (research.GoesFirst) data.GoesFirst.Value = false;
        var covered = Cover(context, research, currency, command.ResourceAmount);
        var paidBefore = data.TotalSpentResourcesAmount.Value + data.CurrentProgress.Value * research.UpgradePrice;
        var paid = paidBefore + covered;

        var target = research.GetLevel(paid);
        while (first.Lvl < target && first.UpgradeAvailability.Type != UpgradeAvailabilityType.AtMaxLvl)
            foreach (var upgrade in research.UpgradeModels)
                context.Execute(new FreeUpgradeCommand(upgrade.Key));

        // At the maximum nothing is paid in advance.
        var isMaxed = first.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl;
        var cost = research.GetCost(first.Lvl);
        if (isMaxed) paid = BigDouble.Max(paidBefore, BigDouble.Min(paid, cost));
        currency.Data.RemoveAmount(paid - paidBefore);

        // Levels that came from elsewhere may not be paid yet.
        if (paid >= cost) data.TotalSpentResourcesAmount.Value = cost;
        var start = data.TotalSpentResourcesAmount.Value;
        Restart(research, BigDouble.Max(BigDouble.Zero, paid - start) / (research.GetCost(first.Lvl + 1) - start), command.TimeNow);

        if (isMaxed) context.Execute(new PauseInvestigationCommand(research.Key));
        else if (covered < command.ResourceAmount || currency.Data.Amount.Value <= BigDouble.Zero) Wait(research);
        QueueRewards(context, research, first.Lvl - levelBefore);
        analytics.Send(new UpgradeInvestigationAnalyticsEvent(research.Key, first.Lvl));
        context.RequestUserDataSave();
    }

    /// <summary>Pays for what the present run has consumed, and begins the next one.</summary>
    /// <returns>Whether there was enough for it.</returns>
    bool Bank(CommandContext context, InvestigationModel research, GameTime start)
    {
        var (price, progress) = (research.UpgradePrice, research.TotalProgress);
        var consumed = price * research.CurrentProgress;
        var currency = currencies.Get(research.UpgradePriceKey);
        var covered = Cover(context, research, currency, consumed);
        currency.Data.RemoveAmount(covered);

        var isCovered = covered >= consumed;
        Restart(research, isCovered ? progress : research.Data.CurrentProgress.Value + covered / price, start);
        return isCovered;
    }

    /// <summary>As much of the amount as the currency has, when other research keeps what it has reserved.</summary>
    static BigDouble Cover(CommandContext context, InvestigationModel research, CurrencyModel currency, BigDouble amount)
    {
        currency.ResetInvestigationByKey(research.Key);
        if (amount <= BigDouble.Zero) return BigDouble.Zero;
        context.Execute(new CollectAutomaticMinesCommand(currency.Key));
        return BigDouble.Max(BigDouble.Zero, BigDouble.Min(amount, BigDouble.Min(currency.Amount, currency.Data.Amount.Value)));
    }

    static void Restart(InvestigationModel research, BigDouble progress, GameTime start)
    {
        research.Data.CurrentProgress.Value = progress;
        research.Data.StartTime.Value = start;
        research.CurrentProgress = BigDouble.Zero;
    }

    static void Wait(InvestigationModel research)
    {
        End(research);
        if (research.GoesFirst) research.Data.GoesFirst.Value = false;
        if (research.FirstUpgradeModel.UpgradeAvailability.Type != UpgradeAvailabilityType.AtMaxLvl) research.Data.IsWaiting.Value = true;
    }

    static void End(InvestigationModel research)
    {
        if (!research.IsActive) return;
        research.Data.IsActive.Value = false;
        var count = research.ConstructionModel.Data.ActiveInvestigationsCount;
        count.Value = Math.Max(0, count.Value - 1);
    }

    /// <summary>Levels of the construction come as one reward, all others in one box.</summary>
    static void QueueRewards(CommandContext context, InvestigationModel research, int levels)
    {
        if (research.DropRewards is not { } rewards || levels <= 0) return;
        var constructionLevels = levels * rewards.Count(def => def is ConstructionUpgradeDropDef);
        var drops = new List<Drop>();
        for (var i = 0; i < levels; i++)
            foreach (var def in rewards)
                if (def is not ConstructionUpgradeDropDef)
                    drops.Add(context.Execute(new BuildDropCommand(def), default(Drop)));

        if (constructionLevels > 0) Queue(Drop.Int("construction_upgrade", research.ConstructionKey, constructionLevels));
        if (drops.Count > 0) Queue(Drop.LootBox("lootbox", research.Key, [.. drops]));

        void Queue(Drop drop) => context.Execute(new QueueDropCommand(drop, DropSourceType.InGame, research.Key, research.Key, false, ScreenType.General));
    }
}

public sealed class UpdateConstructionActiveInvestigationCountCommandHandler(ConstructionsModel constructions)
    : ICommandHandler<UpdateConstructionActiveInvestigationCountCommand>
{
    public void Execute(CommandContext context, UpdateConstructionActiveInvestigationCountCommand command) =>
        constructions.Get(command.ConstructionKey).Data.ActiveInvestigationsCount.Value = command.ActiveInvestigationCount;
}

public sealed class InitialConfigureInvestigationsCommandHandler(LookupCollection<InvestigationDef> defs, GameData gameData)
    : CreateRecordsHandler<InitialConfigureInvestigationsCommand, InvestigationDef, InvestigationData>(defs, gameData.Investigations);
