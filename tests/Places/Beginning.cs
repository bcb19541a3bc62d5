using System.Buffers;
using Grellix.Domain;
using Grellix.Engine;
using Grellix.Framework;
using Grellix.Game;

namespace Grellix.Tests;

/// <summary>
/// The saved game with which a test or a script begins. By itself: a new game, behind the intro and the tutorial. Whoever
/// tests something that comes later says what the player has by then, instead of playing up to it.
/// </summary>
/// <param name="kept">A game that goes on instead of a new one.</param>
public sealed class Beginning(KeptGame? kept = null)
{
    readonly List<Action<GameData>> steps = [];

    /// <summary>When it goes on. A new game begins today, unless something else is said.</summary>
    public DateTime? Time { get; init; } = kept?.Time;

    /// <summary>As the player finds it: with the jar, and with the tutorial.</summary>
    public bool IsFirstStart { get; set; }

    /// <summary>The preferences are those of a game of years ago.</summary>
    public bool IsOldGame { get; set; }

    /// <summary>A level of a building.</summary>
    public Beginning With(string construction, int level) => With(data => data.Constructions.Lookup.GetOrCreate(construction, out _).Lvl.Value = level);

    /// <summary>Levels of an upgrade, or what else has them: the helpers that quests give.</summary>
    public Beginning WithUpgrade(string upgrade, int level) => With(data => data.Upgrades.Lookup.GetOrCreate(upgrade, out _).Lvl.Value = level);

    /// <summary>An amount of a currency.</summary>
    public Beginning Owning(BigDouble amount, string currency) => With(data => data.Currencies.Lookup.GetOrCreate(currency, out _).AddAmount(amount));

    /// <summary>A quest whose reward was taken.</summary>
    public Beginning After(string quest) => With(data =>
    {
        var record = data.Quests.Lookup.GetOrCreate(quest, out _);
        record.QuestStarted.Value = record.QuestFinished.Value = record.QuestAnimationFinished.Value = record.SeenInUI.Value = true;
    });

    /// <summary>So long he plays already, without having been away.</summary>
    public Beginning Played(int minutes) => With(data => data.Playtime.Seconds.Value = minutes * 60);

    /// <summary>Enough quests are done for the gate to the Steps.</summary>
    public Beginning BehindEastGate()
    {
        foreach (var quest in new[] { 1, 2, 3, 4, 5, 6, 7, 8, 9, 12, 13, 14 }) After($"Quest_{quest}");
        return this;
    }

    /// <summary>A quest that the player has taken.</summary>
    public Beginning Doing(string quest) => With(data => data.Quests.Lookup.GetOrCreate(quest, out _).QuestStarted.Value = true);

    /// <summary>Whoever has caught a Slinger needn't be led to the Steps.</summary>
    public Beginning KnowingSteps() => With(static data => data.Units.Lookup.GetOrCreate("slinger", out _).CaughtOnce.Value = true);

    public Beginning With(Action<GameData> step)
    {
        steps.Add(step);
        return this;
    }

    /// <param name="hasTutorial">Whether the content has one. Its record would be reported as unknown otherwise.</param>
    public byte[] Save(bool hasTutorial = true)
    {
        var saved = UdRoot.FromMemory(static args => new GameData(args), kept?.Save ?? [0x80]);
        using (saved.BeginTransactionScope())
        {
            if (kept is null) saved.Value.HasSeenIntroCinematic.Value = !IsFirstStart;
            if (kept is null && !IsFirstStart && hasTutorial)
            {
                saved.Value.Locations.Lookup.GetOrCreate(CoreConstants.Locations.MAIN, out _);
                saved.Value.TutorialsData.Lookup.GetOrCreate(TutorialsModel.MAIN_TUTORIAL_KEY, out _).CurrentStage.Value = int.MaxValue;
            }

            if (kept is not null)
            {
                TakePresents(saved.Value);
                saved.Value.TimedEvents.Lookup.GetOrCreate("Event_Housewarming", out _).DidShowIntroductoryScreen.Value = true; // or its page opens in the first second
            }

            if (kept is null ? !IsFirstStart : !kept.IsOfEarlierVersion) KnowAll(saved.Value);
            foreach (var step in steps) step(saved.Value);
        }

        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(saved, bytes);
        return bytes.WrittenSpan.ToArray();
    }

    /// <summary>Nothing greets the player, no button is new to him, and he has seen a giant.</summary>
    static void KnowAll(GameData data)
    {
        data.Properties.SetInt(GameProperties.Ints.WelcomedIn.Name, int.MaxValue);
        data.Properties.SetBool(GameProperties.Booleans.GiantsExplained.Name, true);
        foreach (var button in Enum.GetValues<HudButton>()) data.Properties.SetBool(NewButtons.MarkOf(button).Name, true);
    }

    /// <summary>Buildings have brought them since some games were kept. Whoever goes on with those is given them at the start, and the game waits until he takes them.</summary>
    static void TakePresents(GameData data)
    {
        foreach (var (building, upgrade) in new[] { ("bot_shop", "Bot_Delivers"), ("weakness_boss", "Grumble_Weakness"), ("cave_market", "Cave_Mites") })
            if (data.Constructions.Lookup.TryGetValue(building, out var built) && built.Lvl.Value > 0 && data.Upgrades.Lookup.GetOrCreate(upgrade, out _) is var present && present.Lvl.Value == 0)
                present.Lvl.Value = 1;
    }

    /// <summary>Puts it into the player's data folder, unless a game is there.</summary>
    public void SaveToFolder(bool hasTutorial = true)
    {
        if (Directory.Exists(UserDataStatics.UserDataFolder)) return;
        Directory.CreateDirectory(UserDataStatics.UserDataFolder);
        if (IsOldGame) File.Copy(Path.Combine(SourceFolder.Root, "tests", "content", "oldgame", "preferences.json"), PlayerData.PathOf("preferences.json"));
        File.WriteAllBytes(UserDataStatics.UserDataLegacyFilePath, Save(hasTutorial)); // the other names depend on the platform
    }
}
