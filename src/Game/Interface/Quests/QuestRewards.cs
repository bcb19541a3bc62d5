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

    /// <summary>With its last part the whole is handed in, too.</summary>
    public static void Claim(this World world, string questKey, bool isAdvertWatched = false)
    {
        world.System<CalmSystem>().Answer();
        world.Execute(new FinishQuestCommand(questKey, isAdvertWatched));
        world.Get<ISoundEffectService>().PlayOneShot(SoundKeys.QuestDone);
        TellPieces(world, questKey);
        foreach (var reward in world.Get<QuestsModel>().Get(questKey).Def.dropRewards)
            if (reward is BoosterDropDef booster) world.PublishNextFrame(new UINotificationMessageEventData($"BOOSTER_ABOUT_{booster.key}"));

        var gains = new List<string>();
        foreach (var queued in world.Get<GameData>().Drops.Dict)
        {
            if (queued.SourceKey != questKey || queued.Drop is not { ItemKey: { } currency } drop || !drop.ItemTypeIs("currency")) continue;
            Show(world, queued.Guid, currency, drop.BigDoubleAmount).Forget();
            gains.Add(Amounts.Say(BigString.ToString(drop.BigDoubleAmount), currency));
        }

        if (gains.Count > 0) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.REWARD, string.Join(", ", gains)));
        if (world.Get<QuestsModel>().Get(questKey).QuestGoalKey is { Length: > 0 } whole && world.Get<QuestGoalsModel>().Get(whole).CanHandInAnywhere) world.Claim(whole);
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

    /// <summary>How far the big aim has come with it.</summary>
    static void TellPieces(World world, string questKey)
    {
        if (world.Get<QuestsModel>().AllValues.Find(static quest => quest is { IsMainQuest: true, IsMainQuestAtQuester: true, IsFinished: false }) is not { } aim) return;
        var pieces = QuestGuide.PiecesOf(world.Get<QuestGoalsModel>().Get(aim.QuestKey)).ToList();
        if (pieces.Exists(piece => piece.Goal.Key == questKey))
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.PIECES, pieces.Count(static piece => piece.IsDone), pieces.Count));
    }

    /// <summary>Takes all that a building has now, also what a claim has just opened.</summary>
    public static void TakeQuests(this World world, string giverKey)
    {
        world.System<CalmSystem>().Answer();
        foreach (var quest in world.Get<QuestGiversModel>().Get(giverKey).Quests.ToList())
            if (quest.ConstructionStart == giverKey) world.Execute(new StartQuestCommand(quest.QuestKey));
    }

    static async Task Show(World world, string guid, string currency, BigDouble amount)
    {
        var drops = world.Get<GameData>().Drops;
        var end = Clock.Time + LongestWait;
        await Wait.Until(() => !drops.Contains(guid) || Clock.Time > end);
        if (!drops.Contains(guid)) world.System<ConstructionUnitSaleSystem>().ShowGain(world.Get<CurrenciesModel>().Get(currency), amount);
    }
}
