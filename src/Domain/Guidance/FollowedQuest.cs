namespace Grellix.Domain;

/// <summary>The quest that the line at the top is about, and who has chosen it. Only here it is written down.</summary>
public sealed class FollowedQuest(GameData gameData, QuestsModel quests)
{
    readonly Atom<string[]> refused = new([]);

    /// <summary>None: the player has let it go, or none is left.</summary>
    public QuestModel? Quest => gameData.IsAnyQuestTracked() && quests.TryGet(gameData.TrackedQuestKey.Value!, out var quest) && !quest.IsFinished ? quest : null;

    /// <summary>The player wants it. It stays until it is handed in, whatever happens meanwhile.</summary>
    public bool IsChosen => Quest is not null && !gameData.QuestTrackedIsAutoTracked();

    /// <summary>He doesn't want the last one now, and none has taken its place.</summary>
    public bool IsLetGo => !gameData.IsAnyQuestTracked() && gameData.IsAnyAutoQuestTracked();

    /// <summary>Which one that is. Empty: none.</summary>
    public string LetGoKey => IsLetGo ? gameData.AutoTrackedQuestKey.Value! : "";

    /// <summary>He has grown, and is led to what he can build now. Nothing calls him away before that stands. Empty: to nothing new.</summary>
    public string Gift { get; set; } = "";

    public bool IsGift => Quest?.QuestKey == Gift;

    /// <summary>"Not now": on this day he hears of it only if he asks for it, or nothing else is left.</summary>
    /// <param name="errand">A quest, or what would have paid for itself before it.</param>
    public bool IsRefused(string errand) => refused.Value.Contains(errand) || IsLetGo && LetGoKey == errand;

    public void Refuse(string errand) => refused.Value = [.. refused.Value, errand];

    /// <summary>A new day has begun.</summary>
    public void ForgetRefusals() => refused.Value = [];

    /// <summary>When he has last chosen one. What he has asked for since then goes before it.</summary>
    public double ChosenAt { get; private set; } = double.NegativeInfinity;

    /// <summary>The player wants this one.</summary>
    public void Choose(QuestModel quest)
    {
        ChosenAt = Clock.Time;
        refused.Value = [.. refused.Value.Where(errand => errand != quest.QuestKey)];
        (gameData.LastTrackedQuestKey.Value, gameData.TrackedQuestKey.Value, gameData.AutoTrackedQuestKey.Value) = (quest.QuestKey, quest.QuestKey, "");
    }

    /// <summary>The game takes this one for him. What the list doesn't offer won't do, but for the big aim above it.</summary>
    public void Suggest(QuestModel quest)
    {
        var key = quest.IsMainQuest || quests.GetAllAvailableQuests().Contains(quest) ? quest.QuestKey : "";
        (gameData.LastTrackedQuestKey.Value, gameData.TrackedQuestKey.Value, gameData.AutoTrackedQuestKey.Value) = (quest.QuestKey, key, key);
        if (key.Length > 0) quest.Data.SeenInUI.Value = true;
    }

    /// <summary>He goes to another land, and finds it here again.</summary>
    public void Leave(string land) => gameData.LeftQuestKeys[land] = gameData.TrackedQuestKey.Value!;

    /// <summary>For each land what he was out for when he left it. It may be done by now.</summary>
    public Dictionary<string, string> Left => gameData.LeftQuestKeys.AsDictionary();

    /// <summary>From now on the game may choose again.</summary>
    public void GiveBack() => gameData.AutoTrackedQuestKey.Value = gameData.TrackedQuestKey.Value;

    public void LetGo()
    {
        if (gameData.IsAnyQuestTracked())
        {
            Refuse(gameData.TrackedQuestKey.Value!);
            gameData.AutoTrackedQuestKey.Value = gameData.TrackedQuestKey.Value;
        }

        gameData.TrackedQuestKey.Value = "";
    }

    /// <summary>Nothing is left to be shown of the last one.</summary>
    public void Forget() => gameData.LastTrackedQuestKey.Value = "";

    /// <summary>Of quests that were finished without being played nothing is followed or shown any more.</summary>
    public void ForgetFinished()
    {
        foreach (var followed in new[] { gameData.TrackedQuestKey, gameData.AutoTrackedQuestKey, gameData.LastTrackedQuestKey })
            if (quests.TryGet(followed.Value, out var quest) && quest.IsFinished) followed.Value = "";
    }

    /// <summary>It was handed in.</summary>
    public void End(QuestModel quest)
    {
        if (gameData.TrackedQuestKey.Value == quest.QuestKey) gameData.TrackedQuestKey.Value = gameData.AutoTrackedQuestKey.Value = "";
        if (IsLetGo) gameData.AutoTrackedQuestKey.Value = "";
    }
}
