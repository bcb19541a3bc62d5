namespace Grellix.Game;

/// <summary>
/// Tells the player that he has all for a part of the big aim, whatever he was after, unless the line at the top already says so. Once he has brought it, it is built in.
/// Whoever has been there with another part needn't go that way again: it flies there by itself.
/// </summary>
public sealed class PartFoundSystem(World world, QuestsModel quests, QuestGoalsModel goals, GuidanceModel guidance, HeroesModel heroes, CurrenciesModel currencies, ConstructionsModel constructions) : GameSystem
{
    /// <summary>By then the line has chosen.</summary>
    const double SecondsToChoose = 1;

    /// <summary>By then all of it has flown there.</summary>
    const double SecondsToFly = 1.2;

    readonly HashSet<string> known = [];

    /// <summary>Where he has just brought something. Empty: nowhere.</summary>
    readonly Atom<string> giver = new("");

    LifetimeController? listening;
    Computed<string>? carried;
    string found = "";
    double foundAt, broughtAt;

    /// <summary>He has just brought it. It needs no tap, and a button would be gone before he reaches it.</summary>
    public bool IsBuiltInByItself(string quest) => quests.TryGet(quest, out var part) && part.ConstructionFinish == giver.Value && QuestRewards.IsPiece(part);

    /// <summary>The player has sold his load there.</summary>
    public void Brought(string building) => (giver.Value, broughtAt) = (building, Clock.Time);

    public override void Wake()
    {
        listening = new LifetimeController();
        carried = new(listening.Lifetime, () => quests.AllValues.Find(quest => IsFound(quest) && FliesHome(quest) && heroes.LocationPlayerOrNone?.Carried(PieceOf(quest)) >= 1)?.QuestKey ?? "");
        foreach (var quest in quests.AllValues)
            if (IsFound(quest)) known.Add(quest.QuestKey);
        Reaction.On(listening.Lifetime, () => quests.AllValues.Count(IsFound), _ =>
        {
            foreach (var quest in quests.AllValues)
                if (IsFound(quest) && known.Add(quest.QuestKey) && !FliesHome(quest)) (found, foundAt) = (quest.QuestKey, Clock.Time);
        }, skipFirst: true);
    }

    public override void Update(float dt)
    {
        if (giver.Value.Length > 0 && Clock.Time >= broughtAt + SecondsToFly)
        {
            world.ClaimPieces(giver.Value);
            giver.Value = "";
        }

        if (carried!.Value is { Length: > 0 } part && quests.Get(part) is var flying && world.System<ConstructionUnitSaleSystem>().SendTo(constructions.Get(flying.ConstructionFinish!))) TellOfFlight(flying);
        if (found.Length == 0 || Clock.Time < foundAt + SecondsToChoose) return;
        if (guidance.Next?.Part != found && !quests.Get(found).IsFinished) Tell(quests.Get(found));
        found = "";
    }

    void TellOfFlight(QuestModel part) => world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.PART_FLIES, QuestGuide.NameOf(part)) { isOver = () => part.IsFinished });

    void Tell(QuestModel part) => world.PublishNextFrame(guidance.StepOf(part.QuestKey) is { Kind: StepKind.Sell, Place: { } home }
        ? new UINotificationMessageEventData(UiConstants.Messages.PART_TO_SELL, QuestGuide.NameOf(part), LocalizationService.Localize(home.Building)) { isOver = () => guidance.StepOf(part.QuestKey).Kind != StepKind.Sell }
        : new UINotificationMessageEventData(UiConstants.Messages.PART_FOUND, QuestGuide.NameOf(part)) { isOver = () => part.IsFinished });

    public override void Dispose()
    {
        listening?.End();
        known.Clear();
        (found, giver.Value) = ("", "");
    }

    string PieceOf(QuestModel part) => goals.Get(part.QuestKey).Goals[0].Key;

    /// <summary>He has handed in another part there, so he knows the way.</summary>
    bool FliesHome(QuestModel part) => currencies.Get(PieceOf(part)).SaleConstruction == part.ConstructionFinish && quests.AllValues.Exists(other => other.IsFinished && other.ConstructionFinish == part.ConstructionFinish);

    bool IsFound(QuestModel quest) => quest is { IsStarted: true, IsFinished: false, QuestGoalKey.Length: > 0 } && goals.Get(quest.QuestKey) is { HasEnoughWithCargo: true, Goals: [{ Type: GoalType.Currency }, ..] };
}
