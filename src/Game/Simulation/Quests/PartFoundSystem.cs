namespace Grellix.Game;

/// <summary>Tells the player that he has all for a part of the big aim, whatever he was after, unless the line at the top already says so. Once he has brought it, it is built in.</summary>
public sealed class PartFoundSystem(World world, QuestsModel quests, QuestGoalsModel goals, GuidanceModel guidance) : GameSystem
{
    /// <summary>By then the line has chosen.</summary>
    const double SecondsToChoose = 1;

    /// <summary>By then all of it has flown there.</summary>
    const double SecondsToFly = 1.2;

    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();
    readonly HashSet<string> known = [];
    LifetimeController? listening;
    string found = "", giver = "";
    double foundAt, broughtAt;

    public override void Wake()
    {
        listening = new LifetimeController();
        foreach (var quest in quests.AllValues)
            if (IsFound(quest)) known.Add(quest.QuestKey);
        Reaction.On(listening.Lifetime, () => quests.AllValues.Count(IsFound), _ =>
        {
            foreach (var quest in quests.AllValues)
                if (IsFound(quest) && known.Add(quest.QuestKey)) (found, foundAt) = (quest.QuestKey, Clock.Time);
        }, skipFirst: true);
    }

    public override void Update(float dt)
    {
        foreach (var sale in sales)
            if (sale.isPlayer) (giver, broughtAt) = (sale.constructionKey, Clock.Time);
        if (giver.Length > 0 && Clock.Time >= broughtAt + SecondsToFly)
        {
            world.ClaimPieces(giver);
            giver = "";
        }

        if (found.Length == 0 || Clock.Time < foundAt + SecondsToChoose) return;
        if (guidance.Next?.Part != found && !quests.Get(found).IsFinished)
            world.PublishNextFrame(guidance.StepOf(found) is { Kind: StepKind.Sell, Place: { } home }
                ? new UINotificationMessageEventData(UiConstants.Messages.PART_TO_SELL, QuestGuide.NameOf(quests.Get(found)), LocalizationService.Localize(home.Building))
                : new UINotificationMessageEventData(UiConstants.Messages.PART_FOUND, QuestGuide.NameOf(quests.Get(found))));
        found = "";
    }

    public override void Dispose()
    {
        listening?.End();
        known.Clear();
        (found, giver) = ("", "");
    }

    bool IsFound(QuestModel quest) => quest is { IsStarted: true, IsFinished: false, QuestGoalKey.Length: > 0 } && goals.Get(quest.QuestKey) is { HasEnoughWithCargo: true, Goals: [{ Type: GoalType.Currency }, ..] };
}
