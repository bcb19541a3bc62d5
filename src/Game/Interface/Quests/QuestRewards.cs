namespace Grellix.Game;

static partial class SoundKeys
{
    public const string QuestDone = "Quest_Done";
}

/// <summary>Hands quests in. What they pay is said and flies to its counters, while the player walks on.</summary>
static class QuestRewards
{
    /// <summary>By then the reward is his, whatever came between.</summary>
    const float LongestWait = 5;

    /// <summary>So long he reads how far the big aim has come, before a page hides it.</summary>
    const float SecondsToRead = 2;

    /// <summary>With its last part the whole is handed in, too.</summary>
    public static void Claim(this World world, string questKey, bool isAdvertWatched = false) => Claim(world, [questKey], isAdvertWatched);

    /// <summary>Takes all that is done at a building, unless there is something to choose.</summary>
    /// <returns>Whether anything was.</returns>
    public static bool ClaimAll(this World world, string giverKey)
    {
        if (world.Get<QuestGiversModel>().Get(giverKey).Notice == QuestNotice.CanFinish) world.System<ConstructionUnitSaleSystem>().HandOver(giverKey);
        var done = world.ListDone(giverKey);
        if (done.Count == 0) return false;
        if (world.Get<ConstructionsProgressModel>().TryGet(giverKey, out var repair) && repair.IsReady) world.Execute(new FinishConstructionProgressCommand(repair.Key));
        Claim(world, done, isAdvertWatched: false);
        world.TakeQuests(giverKey);
        return true;
    }

    /// <summary>What he has just brought for the big aim is built in at once, so that nobody looks for it there in vain.</summary>
    public static void ClaimPieces(this World world, string giverKey)
    {
        var pieces = world.ListDone(giverKey).FindAll(key => IsPiece(world.Get<QuestsModel>().Get(key)));
        if (pieces.Count == 0) return;
        Claim(world, pieces, isAdvertWatched: false);
        world.TakeQuests(giverKey);
    }

    /// <summary>Of the big aim, or a part of one.</summary>
    public static bool IsPiece(QuestModel quest) => QuestGuide.CountPieces(quest.QuestKey).All > 0 || quest.QuestGoalKey is { Length: > 0 } whole && QuestGuide.CountPieces(whole).All > 0;

    static List<string> ListDone(this World world, string giverKey)
    {
        var goals = world.Get<QuestGoalsModel>();
        var isRepaired = world.Get<ConstructionsProgressModel>().TryGet(giverKey, out var repair) && (repair.IsReady || repair.IsFinished);
        return [.. world.Get<QuestGiversModel>().Get(giverKey).Quests.FindAll(quest => quest.ConstructionFinish == giverKey
            && quest is { IsFinished: false, AllowRv: false } && (isRepaired || !quest.IsMainQuestAtQuester) && (quest.IsStarted || quest.CanStart && quest.ConstructionStart == giverKey) && goals.Get(quest.QuestKey).CanFinish).Select(static quest => quest.QuestKey)];
    }

    static List<string> ListReady(string asked) => World.Default.Get<QuestGoalsModel>().TryGet(asked, out var goals) && goals.Given.Count > 0 ? [asked]
        : [.. QuestGuide.ListReady().Select(static quest => quest.QuestKey).Prepend(asked).Distinct()];

    /// <summary>All that one tap on this step takes.</summary>
    public static List<string> ListTaken(this World world, NextStep step) =>
        step.IsClaim ? ListReady(step.Part) : world.ListDone(step.Place!.Value.Building) is { Count: > 0 } done ? done : [step.Part];

    /// <summary>With one quest it takes all that needs neither a way nor a choice, so that one page shows all of it.</summary>
    public static void ClaimReady(this World world, string questKey)
    {
        var done = ListReady(questKey);
        Claim(world, done, isAdvertWatched: false);
        foreach (var giver in done.Select(key => world.Get<QuestsModel>().Get(key).ConstructionFinish).OfType<string>().Distinct()) world.TakeQuests(giver);
    }

    /// <summary>With one quest of the list it takes all that needs neither a way nor a choice. The list stays open.</summary>
    /// <returns>False: for this one he has to choose or to go somewhere.</returns>
    public static bool ClaimListed(this World world, QuestGoalModel asked)
    {
        if (asked.Model.AllowRv) return false;
        if (!asked.CanHandInAnywhere) return QuestGuide.IsWhereItIsHandedIn(world.Get<GuidanceModel>().StepOf(asked.Model.QuestKey)) && world.ClaimAll(asked.Model.ConstructionFinish!);
        world.ClaimReady(asked.Model.QuestKey);
        return true;
    }

    /// <summary>What has a page brings all the rest along, and so do several that are claimed on a page.</summary>
    static void Claim(World world, List<string> questKeys, bool isAdvertWatched)
    {
        var (quests, goals, claimed) = (world.Get<QuestsModel>(), world.Get<QuestGoalsModel>(), questKeys.Count);
        world.System<CalmSystem>().Answer();
        for (var i = 0; i < questKeys.Count; i++)
        {
            if (quests.Get(questKeys[i]).IsFinished) continue; // with a part of it
            world.Execute(new FinishQuestCommand(questKeys[i], isAdvertWatched));
            if (quests.Get(questKeys[i]).QuestGoalKey is { Length: > 0 } whole && !questKeys.Contains(whole) && goals.Get(whole).CanHandInAnywhere) questKeys.Add(whole);
        }

        var isOnePage = claimed > 1 && App.Current.Navigator is { Count: > 1 };

        foreach (var gate in world.Get<GateTimersModel>().Values)
            if (gate is { IsUnlocked: false, CanUnlock: true, QuestKey: { } opener } && questKeys.Contains(opener)) world.Execute(new UnlockGateTimerCommand(gate.Key)); // nobody has to go there first

        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.QuestDone);
        var piece = questKeys.Find(key => string.IsNullOrEmpty(quests.Get(key).SpawnQuestUnitOnFinish) && QuestGuide.CountPieces(key).All > 0);
        var isBuiltIn = questKeys.Exists(key => quests.Get(key).SpawnQuestUnitOnFinish is { Length: > 0 }); // by somebody who sets out now
        world.System<RightMomentSystem>().Rewarded(questKeys, piece is null && !isBuiltIn ? 0 : SecondsToRead);
        var scene = piece is not null ? ShowPiece(world, piece)
            : isBuiltIn ? world.InitiateFlowOfTap(new QuestUnitAnimationFlow())
            : questKeys.Exists(key => quests.Get(key).IsMainQuest) ? world.InitiateFlowOfTap(new QuestCinematicFlow()) // what he has worked for comes before its reward
            : Task.CompletedTask;
        TellBoosts(world, questKeys, scene).Forget();
        if (isOnePage || world.Get<GameData>().Drops.Dict.Any(queued => queued.ScreenType == ScreenType.General && questKeys.Contains(queued.SourceKey ?? "")))
        {
            world.Execute(new GatherRewardsCommand(DropSources.Quests, Quests: claimed));
            var hasCard = world.Get<GameData>().Drops.Dict.Any(static queued => DropUtils.GetAllDrops(queued.Drop).Exists(static part => part.ItemTypeIs("card")));
            if (hasCard && piece is null && !questKeys.Exists(HasFilm)) world.InitiateFlowOfTap(new DropOpeningFlow()).Forget(); // also if he walks on, or fights: it may help him
        }

        TellRewards(world, questKeys);

        bool HasFilm(string key) => quests.Get(key) is { IsMainQuest: true } or { SpawnQuestUnitOnFinish.Length: > 0 };
    }

    /// <summary>Its page follows at once: whoever goes on would see it much later, and wonder where his costume is.</summary>
    static async Task ShowPiece(World world, string quest)
    {
        var end = Clock.Time + SecondsToRead;
        await world.InitiateFlowOfTap(new QuestPieceFlow(quest));
        await Wait.Until(() => Clock.Time >= end);
        if (world.Get<GameData>().Drops.Dict.Any(static queued => queued is { SourceName: DropSources.Quests, ScreenType: ScreenType.General })) await world.InitiateFlowOfTap(new DropOpeningFlow());
    }

    /// <summary>A scene would cut it short.</summary>
    static async Task TellBoosts(World world, List<string> questKeys, Task scene)
    {
        await scene;
        foreach (var key in questKeys)
            foreach (var reward in world.Get<QuestsModel>().Get(key).Def.dropRewards)
                if (reward is BoosterDropDef booster) world.PublishNextFrame(new UINotificationMessageEventData($"BOOSTER_ABOUT_{booster.key}"));
    }

    /// <summary>One message says all that this tap brings.</summary>
    static void TellRewards(World world, List<string> questKeys)
    {
        var gains = new OrderedDictionary<string, BigDouble>();
        foreach (var queued in world.Get<GameData>().Drops.Dict)
        {
            if (!questKeys.Contains(queued.SourceKey ?? "") || queued.Drop is not { ItemKey: { } currency } drop || !drop.ItemTypeIs("currency")) continue;
            Show(world, queued.Guid, currency, drop.BigDoubleAmount);
            gains[currency] = gains.GetValueOrDefault(currency) + drop.BigDoubleAmount;
        }

        if (gains.Count == 0) return;
        var said = gains.Count == 1 ? $"+{Amounts.Say(BigString.ToString(gains.GetAt(0).Value), gains.GetAt(0).Key)}" : string.Join(", ", gains.Select(static gain => $"+{BigString.ToString(gain.Value)} <sprite name={gain.Key}>")); // several names would be too long
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.REWARD, said));
    }

    /// <summary>Who watches a short film to its end is paid more.</summary>
    /// <returns>Whether he did.</returns>
    public static async Task<bool> ClaimForFilm(this World world, string questKey, string currency)
    {
        var isWatched = false;
        var film = new RvAnalyticData("quest_reward_rv", AnalyticConstants.RvTypes.Currency, currency, timeLimited: false);
        await world.InitiateFlowOfTap(new ShowRewardedAdWithCallbackFlow(film, watched => isWatched = watched));
        if (!isWatched || !world.Get<QuestGoalsModel>().Get(questKey).CanFinish) return false;
        world.Claim(questKey, isAdvertWatched: true);
        return true;
    }

    /// <summary>Takes all that a building has now, also what a claim has just opened.</summary>
    public static void TakeQuests(this World world, string giverKey)
    {
        world.System<CalmSystem>().Answer();
        foreach (var quest in world.Get<QuestGiversModel>().Get(giverKey).Quests.ToList())
            if (quest.ConstructionStart == giverKey) world.Execute(new StartQuestCommand(quest.QuestKey));
    }

    /// <summary>It sets out as soon as it is his: the counter has no time to rise before that.</summary>
    static void Show(World world, string guid, string currency, BigDouble amount)
    {
        var (drops, end, waiting) = (world.Get<GameData>().Drops, Clock.Time + LongestWait, new LifetimeController());
        var money = world.Get<CurrenciesModel>().Get(currency);
        var before = money.TotalCollected;
        Reaction.On(waiting.Lifetime, () => drops.Contains(guid), isWaiting =>
        {
            if (isWaiting) return;
            waiting.End();
            var isPaid = money.TotalCollected >= before + amount; // else the next reward's page has taken it along, and the counter would fall
            if (isPaid && Clock.Time <= end) world.System<ConstructionUnitSaleSystem>().ShowGain(money, amount);
        });
    }
}
