/*
 * Checks that in a new game the boat is still away after Quest_Rocket_2 and there after
 * Quest_Rocket_4, while a save with Quest_Rocket_2 finished has it at once.
 */
namespace Grellix.Domain.Tests;

/// <summary>In which order new lands open.</summary>
public sealed class OpeningTests
{
    [Fact]
    public void The_boat_comes_when_the_rocket_is_whole_but_who_had_it_keeps_it()
    {
        using (var game = new GuidedGame())
        {
            Finish(game, "Quest_Rocket_2");
            Assert.False(IsThere(game));
            Finish(game, "Quest_Rocket_4");
            Assert.True(IsThere(game));
        }

        using var older = new GuidedGame(Save(static data => data.Quests.Lookup.GetOrCreate("Quest_Rocket_2", out _).QuestFinished.Value = true));
        Assert.True(IsThere(older));
    }

    static bool IsThere(GuidedGame game) => game.Get<ConstructionsModel>().Get("boat").IsActive;

    static void Finish(GuidedGame game, string quest) => game.Write(data => data.Quests.Get(quest).QuestFinished.Value = true);

    /// <summary>
    /// The change is made in a transaction that has ended before the root is serialized, and the
    /// result is an array of its own, ready to be loaded by a GuidedGame.
    /// </summary>
    static byte[] Save(Action<GameData> change)
    {
        var saved = UdRoot.FromMemory(static args => new GameData(args), new byte[] { 0x80 });
        using (saved.BeginTransactionScope()) change(saved.Value);
        var bytes = new System.Buffers.ArrayBufferWriter<byte>();
        UdRoot.Serialize(saved, bytes);
        return bytes.WrittenSpan.ToArray();
    }
}
