/*
 * Checks Drop values, their MessagePack form and the queue of drops kept in the saved game. The
 * first tests write drops with SavedForms.Options, read them back, and feed damaged or endlessly
 * nested input to the same reader. The queue test fills UdDropRepo through commands, serializes
 * the saved root and rebuilds a second repository from those bytes, as a restart would. Drops are
 * compared by their ToString text.
 */
using MessagePack;

namespace Grellix.Framework.Tests;

public class DropTests
{
    static readonly Drop card = Drop.Int("card", "k", 5), coins = Drop.BigDouble("currency", "coin", 1500);

    [Fact]
    public void Drops_survive_the_saved_game()
    {
        // Covers the awkward contents together: a null key, a null type with an empty key,
        // Drop.None inside a nested box, and an amount of 2E50.
        var box = Drop.LootBox("lootbox", null, [card, Drop.LootBox("lootbox", "inner", [coins, Drop.None]), Drop.BigDouble(null, "", new BigDouble(2, 50))]);

        var read = MessagePackSerializer.Deserialize<Drop>(MessagePackSerializer.Serialize(box, SavedForms.Options), SavedForms.Options);

        Assert.Equal(box.ToString(), read.ToString());
        // GetAllDrops goes into nested boxes in order, so coins from the inner box come right
        // after card.
        Assert.Equal([card.ToString(), coins.ToString()], DropUtils.GetAllDrops(read).Take(2).Select(drop => drop.ToString()));
    }

    /// <summary>
    /// A drop is an array of four items: amount type, two texts, amount. Three or five items are
    /// refused, also for a drop inside a box. The empty message in the last case matches whatever
    /// error is raised.
    /// </summary>
    [Theory]
    [InlineData("[1,\"a\",\"b\"]", "invalid serialized drop")]
    [InlineData("[1,\"a\",\"b\",5,6]", "invalid serialized drop")]
    [InlineData("[4,\"a\",\"b\",5]", "Unknown amount type")]
    [InlineData("[3,\"a\",\"b\",[[1,\"a\"]]]", "invalid serialized drop")]
    [InlineData("[1,\"a\",\"b\",\"many\"]", "")]
    public void Damaged_drops_are_an_error(string json, string message)
    {
        var bytes = MessagePackSerializer.ConvertFromJson(json);

        var error = Assert.ThrowsAny<Exception>(() => MessagePackSerializer.Deserialize<Drop>(bytes, SavedForms.Options));

        Assert.Contains(message, error.ToString());
    }

    [Fact]
    public void Endless_nesting_is_an_error()
    {
        // The input nests 100,000 levels deep. The reader has to stop with an exception, because a
        // stack overflow cannot be caught and would end the test process.
        byte[] bytes = [.. Enumerable.Repeat<byte[]>([0x94, 3, 0xc0, 0xc0, 0x91], 100_000).SelectMany(level => level)];

        Assert.Throws<MessagePackSerializationException>(() => MessagePackSerializer.Deserialize<Drop>(bytes, SavedForms.Options));
    }

    [Fact]
    public void An_amount_is_read_as_what_it_is()
    {
        Assert.Equal("Cannot get IntAmount for BigDouble drop", Assert.Throws<InvalidOperationException>(() => coins.IntAmount).Message);
        Assert.Equal(("5", "1.50K", "0", ""), (card.GetStringAmount(), coins.GetStringAmount(), Drop.None.GetStringAmount(), default(Drop).GetStringAmount()));
        Assert.Equal(3000, Drop.MergedAmount(coins, coins).BigDoubleAmount);
        Assert.True(Drop.LootBox("none", "none", null).IsNone());
        Assert.False(Drop.LootBox("None", "none", []).IsNone());
        // A single drop comes back as it is, without a box around it; no drops give an empty box.
        Assert.Equal("k", DropUtils.Combine([card], "lootbox", "box").ItemKey);
        Assert.Empty(DropUtils.Combine([], "lootbox", "box").LootBoxDrops);
    }

    [Fact]
    public void The_queue_comes_back_after_a_restart_and_opens_the_oldest_first()
    {
        using var app = new TestApp<UdDropRepo>(args => new UdDropRepo(args));
        app.App.RegisterCommandHandler(typeof(QueueDropCommand), new QueueDropCommandHandler(app.Data));
        app.Execute(new AddDropCheatCommand(card));
        app.Execute(new QueueDropCommand(coins, DropSourceType.Iap, "shop", "offer", true, ScreenType.DailyMissions));
        // Removes the first card, index 0. The coins keep index 1 and the card added next gets 2,
        // so positions are not renumbered.
        app.Write(drops => drops.Dequeue(drops.First.Guid));
        app.Execute(new AddDropCheatCommand(card));
        var buffer = new System.Buffers.ArrayBufferWriter<byte>();
        UdRoot.Serialize(app.Saved, buffer);

        var restarted = UdRoot.FromMemory(args => new UdDropRepo(args), buffer.WrittenMemory);

        var first = restarted.Value.First;
        Assert.Equal((1, DropSourceType.Iap, "shop", "offer", true, ScreenType.DailyMissions, coins.ToString()),
            (first.Index, first.SourceType, first.SourceName, first.SourceKey, first.NewCollectScreen, first.ScreenType, first.Drop.ToString()));
        using (restarted.BeginTransactionScope())
        {
            restarted.Value.Dequeue(first.Guid);
            Assert.Equal((2, "cheat", "cheat_console"), (restarted.Value.First.Index, restarted.Value.First.SourceName, restarted.Value.First.SourceKey));
            restarted.Value.Dequeue(restarted.Value.First.Guid);
            // Once the queue is empty, numbering starts again at 0.
            Assert.Equal(0, restarted.Value.CreateInternal(card, DropSourceType.InGame, "", "", false, ScreenType.General).Index);
        }

        Assert.Equal(3, app.Saves);
    }
}
