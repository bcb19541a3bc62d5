namespace Grellix.Game;

/// <summary>Lets research consume its currency as time passes, also the time in which the game was closed.</summary>
public sealed class InvestigationSystem(
    World world, InvestigationsModel investigations, ConstructionsModel constructions, CurrenciesModel currencies, ItemsModel items, ITimeService time,
    MinesAutoCollectSystem automaticMines, Savings savings, TemplateCache templates, ISoundEffectService sounds) : GameSystem
{
    const double SecondsPerMinute = 60;

    /// <summary>What has waited for its currency goes on when there is enough for so long.</summary>
    const double SecondsToGoOn = 15;

    /// <summary>More than anybody researches in a night. What comes after them is worked out at once.</summary>
    const int MostLevels = 500;

    readonly List<InvestigationModel> done = [];

    /// <summary>What has ended while the game was closed is no news, and went on until he came.</summary>
    bool isPresent;

    bool isRestTold;

    /// <summary>It was the last to stop for something that he saves up for.</summary>
    InvestigationModel? held;

    readonly ItemDef? speedItem = items.ItemDefs.Find(static def => def.itemType == ItemType.InvestigationSpeed);

    public override void Update(float dt)
    {
        if (FindNext() is { } next) world.Execute(new StartInvestigationCommand(next.Key));
        var faster = speedItem is not null && items.Has(speedItem.key) ? speedItem.key : null;
        if (faster is not null && IsAnyActive) WatchFasterTime(faster);
        if (IsAnyActive) Advance(time.Now);
        if (isPresent)
            foreach (var research in done)
            {
                Celebrate(research);
                if (IsWaitedFor(research)) world.Execute(new HoldInvestigationCommand(research.Key)); // they take turns, level by level
            }

        done.Clear();
        isPresent = true;
        HoldWhatIsKept(time.Now);
        if (!isRestTold && held is not null && world.System<RightMomentSystem>() is { MayAppear: true }) TellOfRest(held);

        if (faster is null || !items.Has(faster)) return;
        if (IsAnyActive && items.MustKeepTime(faster)) world.Execute(new KeepItemTimeCommand(faster));
        else if (!IsAnyActive && !items.IsWaiting(faster)) world.Execute(new LetItemWaitCommand(faster, LastEnd));
    }

    public override void Dispose()
    {
        done.Clear();
        isPresent = false;
    }

    void Celebrate(InvestigationModel research)
    {
        sounds.PlayOneShot(SoundKeys.CardLevel);
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.RESEARCHED, LocalizationService.Localize(research.FirstUpgradeModel.Key), research.FirstUpgradeModel.Lvl));
        if (world.System<ConstructionGeneratorSystem>().TryFind(research.ConstructionKey, out var laboratory)) templates.ThrowConfetti(laboratory.Get<ConstructionComponent>().position);
    }

    /// <summary>Goals change all the time, and research rests and goes on with them. So he reads it once, when he is back from his hunt, if it still rests.</summary>
    void TellOfRest(InvestigationModel research)
    {
        held = null;
        if (!research.IsWaiting || !savings.KeepsFrom(research)) return;
        isRestTold = true;
        world.PublishNextFrame(new UINotificationMessageEventData(savings.Keeps(research.UpgradePriceKey) ? UiConstants.Messages.RESEARCH_HELD : UiConstants.Messages.RESEARCH_HELD_FOR_LABORATORY));
    }

    bool IsAnyActive => investigations.AllValues.Exists(static research => research.IsActive);

    /// <summary>Of those that wait the one that has rested longest.</summary>
    InvestigationModel? FindNext()
    {
        var next = default(InvestigationModel);
        foreach (var research in investigations.AllValues)
            if (research.IsWaiting && (next is null || research.StartTime < next.StartTime) && CanGoOn(research)) next = research;
        return next;
    }

    /// <summary>All places are taken, and another one could go on in its.</summary>
    bool IsWaitedFor(InvestigationModel research)
    {
        if (research.ConstructionModel is var building && building.ActiveInvestigationsCount < building.MaxActiveInvestigationsCount) return false;
        foreach (var other in investigations.AllValues)
            if (other.IsWaiting && other.ConstructionKey == research.ConstructionKey && !savings.KeepsFrom(other)) return true;
        return false;
    }

    bool CanGoOn(InvestigationModel research) =>
        research.ConstructionModel is { PrevInvestigationSpeed: var speed } building && speed >= 1 && building.ActiveInvestigationsCount < building.MaxActiveInvestigationsCount
        && !savings.KeepsFrom(research) && currencies.Get(research.UpgradePriceKey).IsEnoughWithAutoCollect(speed * SecondsToGoOn / SecondsPerMinute);

    /// <summary>Ends it to the second: what ran until then was fast, whenever the game comes to look. Its time passes only while something is researched.</summary>
    void WatchFasterTime(string item)
    {
        if (items.HasStoodStill(item)) world.Execute(new KeepItemTimeCommand(item));
        var end = items.GetEndTime(item);
        if (time.InFuture(end)) return;

        foreach (var construction in constructions.AllValues)
            if (construction.HasInvestigation && construction.PrevInvestigationSpeed < 1) construction.RecalculateInvestigationSpeed();
        Advance(end);
        if (!IsAnyActive && LastEnd < end) return;
        world.Execute(new RemoveItemCommand(item));
        foreach (var construction in constructions.AllValues)
            if (construction.HasInvestigation && construction.ShouldRecalculateInvestigationSpeed()) world.Execute(new UpdateConstructionInvestigationSpeedCommand(construction.Key));
        HoldWhatIsKept(end); // until then nothing was
    }

    GameTime LastEnd => investigations.AllValues.Max(static research => research.StartTime);

    /// <summary>Level by level: after each of them what is left may be kept for something else, also while he is away.</summary>
    void Advance(GameTime now)
    {
        for (var i = 0; i < MostLevels && FindEndOfLevel(now) is { } end; i++)
        {
            AdvanceAll(end);
            HoldWhatIsKept(end);
        }

        AdvanceAll(now);
    }

    /// <summary>Of all that runs the first one before that time.</summary>
    GameTime? FindEndOfLevel(GameTime now)
    {
        var first = default(GameTime?);
        foreach (var research in investigations.AllValues)
            if (CanAdvance(research) && EndOfLevel(research) is var end && end < (first ?? now)) first = end;
        return first;
    }

    void HoldWhatIsKept(GameTime now)
    {
        foreach (var research in investigations.AllValues)
        {
            if (!research.IsActive || !savings.KeepsFrom(research)) continue;
            world.Execute(new HoldInvestigationCommand(research.Key, now));
            held = research;
        }
    }

    static bool CanAdvance(InvestigationModel research) =>
        research.IsActive && research.ConstructionModel.PrevInvestigationSpeed >= 1 && research.FirstUpgradeModel.UpgradeAvailability.Type != UpgradeAvailabilityType.AtMaxLvl;

    void AdvanceAll(GameTime now)
    {
        automaticMines.Update(0); // what they have brought meanwhile can be consumed
        foreach (var research in investigations.AllValues)
            if (research.IsActive && currencies.Get(research.UpgradePriceKey) is var currency)
                currency.PrevAmount = currency.Amount;
        foreach (var research in investigations.AllValues)
            if (CanAdvance(research))
            {
                var level = research.FirstUpgradeModel.Lvl;
                Advance(research, now);
                if (research.FirstUpgradeModel.Lvl > level && !done.Contains(research)) done.Add(research);
            }
    }

    void Advance(InvestigationModel research, GameTime now)
    {
        if (research.StartTime > now)
        {
            if (time.InFuture(research.StartTime)) world.Execute(new UpdateTimeInvestigationCommand(now, research.Key)); // the clock was set back
            return;
        }

        if (research.GoesFirst && EndOfLevel(research) is var end && end < now) now = end; // what comes after it may be kept again

        var currency = currencies.Get(research.UpgradePriceKey);
        var owed = Owed(research, now);
        if (!CanTake(research, currency, owed - Reserved(research, currency), now))
        {
            world.Execute(new NotEnoughResourcesInvestigationCommand(research.Key, now));
            return;
        }

        research.CurrentProgress = (now - research.StartTime).TotalSeconds / research.Duration;
        currency.SetInvestigation(research.Key, research.GoesFirst ? BigDouble.Max(owed, BigDouble.Min(research.LeftAtStart, currency.Amount + Reserved(research, currency))) : owed); // what he has decided to spend is gone at once, and no goal runs backwards
        if (research.TotalProgress >= 1) world.Execute(new UpgradeInvestigationCommand(research.Key, owed, now));
    }

    /// <summary>A moment later, so that rounding doesn't keep it from its level.</summary>
    static GameTime EndOfLevel(InvestigationModel research) =>
        research.StartTime.Add(TimeSpan.FromSeconds(((1 - research.Data.CurrentProgress.Value) * research.Duration).ToDoubleUnsafe() + 0.001));

    /// <summary>Each takes at most its share, unless there is enough for all.</summary>
    bool CanTake(InvestigationModel research, CurrencyModel currency, BigDouble amount, GameTime now)
    {
        if (!currency.IsEnoughWithAutoCollect(amount)) return false;
        if (currency.PrevAmount / Math.Max(1, research.ConstructionModel.ActiveInvestigationsCount) >= amount) return true;

        var all = BigDouble.Zero;
        foreach (var other in investigations.AllValues)
            if (other.IsActive && other.UpgradePriceKey == currency.Key && other.StartTime < now)
                all += BigDouble.Max(BigDouble.Zero, Owed(other, now) - Reserved(other, currency));
        return currency.IsEnoughWithAutoCollect(all);
    }

    /// <summary>What the present run has consumed by then.</summary>
    static BigDouble Owed(InvestigationModel research, GameTime now) =>
        (now - research.StartTime).TotalSeconds * research.ConstructionModel.PrevInvestigationSpeed / SecondsPerMinute;

    static BigDouble Reserved(InvestigationModel research, CurrencyModel currency) => currency.Investigations.GetValueOrDefault(research.Key, BigDouble.Zero);
}
