/*
 * Checks how a GardenData tree is written as MessagePack and JSON, and what reading accepts, keeps
 * or refuses. Filled builds a tree with values of many kinds and Write turns a tree into bytes;
 * the tests compare these with copies that were read back, or damage them first. Other tests feed
 * hand-written JSON or MessagePack to the readers, to fix the rules for unknown keys, null, wrong
 * kinds and deep nesting.
 */
using System.Buffers;
using System.Numerics;
using System.Text.Json;
using MessagePack;

namespace Grellix.Framework.Tests;

public class SaveFormatTests
{
    static byte[] Write(UdRoot root)
    {
        var bytes = new ArrayBufferWriter<byte>();
        UdRoot.Serialize(root, bytes);
        return bytes.WrittenSpan.ToArray();
    }

    static UdRoot<GardenData> Filled()
    {
        var root = GardenData.New();
        // The scope closes as the method returns, so callers get a tree without an open
        // transaction.
        using var scope = root.BeginTransactionScope();
        var garden = root.Value;
        garden.IsOpen.Value = true;
        garden.Visitors.Value = -70_000;
        garden.Seeds.Value = long.MaxValue;
        garden.Slope.Value = 0.1f;
        garden.Area.Value = 1e300;
        garden.Name.Value = "Brünnhilde 🌻";
        // Seven ticks are 700 nanoseconds, which a form that rounds to microseconds would lose.
        garden.Founded.Value = new DateTime(1999, 12, 31, 23, 59, 59, DateTimeKind.Utc).AddTicks(7);
        garden.Watered.Value = new GameTime(new DateTime(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc));
        garden.Gate.Value = new Vector3(1, -2.5f, 3);
        garden.Price.Value = BigDouble.Parse("5E+40");
        garden.Debt.Value = 0.25f;
        garden.Level.Value = 12;
        garden.Warmth.Value = -3;
        garden.Steps.AsList().AddRange([1, 200, 70_000]);
        // AddRange worked directly on the list, so the change has to be reported by hand.
        garden.Steps.Dirty();
        garden.Stock["hay"] = 12;
        // An entry of zero must be saved like others; the JSON expected below contains it.
        garden.Stock["old hay"] = 0;
        foreach (var key in new[] { "c", "a", "b" }) garden.Beds.Lookup.Create(key).Marks.Create($"{key}!");
        garden.Beds.Get("a").Plant.Value = "oak";
        garden.Beds.Lookup.Remove("c");
        return root;
    }

    [Fact]
    public void A_filled_tree_comes_back_equal_from_bytes_and_from_JSON()
    {
        var root = Filled();
        var json = UdRoot.SerializeToJson(root);
        Assert.Contains("\"warmth\":-3,\"steps\":[1,200,70000],\"stock\":{\"hay\":12,\"old hay\":0},\"beds\":{\"list\":{\"a\":{\"plant\":\"oak\",\"height\":3,\"marks\":{\"a!\":{}}}", json);

        var bytes = Write(root);
        var copy = GardenData.Read(bytes);
        // Writing the copy again compares the whole tree at once. It can't show what both writings
        // leave out, so some values are compared directly below.
        Assert.Equal(bytes, Write(copy));
        Assert.Equal(json, UdRoot.SerializeToJson(copy));
        Assert.Equal(json, UdRoot.SerializeToJson(UdRoot.DeserializeFromJson(json, static args => new GardenData(args))));
        // The expected 0 means that reading a tree doesn't count as a transaction.
        Assert.Equal((root.Value.Founded.Value, root.Value.Gate.Value, 0), (copy.Value.Founded.Value, copy.Value.Gate.Value, copy.TransactionVersion));
    }

    [Fact]
    public void The_forms_of_values_are_these()
    {
        var root = GardenData.New();
        using (root.BeginTransactionScope())
        {
            root.Value.Price.Value = 1500;
            root.Value.Watered.Value = new GameTime(new DateTime(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc));
            root.Value.Level.Value = 300;
            root.Value.Slope.Value = 0.5f;
        }

        var hex = Convert.ToHexString(Write(root)).ToLowerInvariant();
        // The short MessagePack header for maps ends at 15 entries, so 16 need the de form with a
        // two-byte count.
        Assert.StartsWith("de0010a46f70656ec2a8", hex); // a map of 16 entries: "open" is false, "vi…
        Assert.Contains($"{Key("price")}ca44bb8000", hex);
        Assert.Contains($"{Key("watered")}d6ff65920080", hex);
        Assert.Contains($"{Key("level")}cd012c", hex);
        Assert.Contains($"{Key("slope")}ca3f000000", hex);
        // A name that was never set is written as nil, not left out.
        Assert.Contains($"{Key("name")}c0", hex);

        // Puts the one-byte string header before the key, so "price" with its 5 letters begins
        // with a5. This form holds for keys of up to 31 bytes.
        static string Key(string key) => (0xa0 + key.Length).ToString("x2") + Convert.ToHexString(System.Text.Encoding.UTF8.GetBytes(key)).ToLowerInvariant();
    }

    /// <summary>
    /// Unknown keys are passed over, null stands for an empty tree or collection, and of a repeated
    /// key the last value counts. A bed that is null is still created with its defaults, hence
    /// "a3": key a, height 3, no plant.
    /// </summary>
    [Theory]
    [InlineData("null", "", 0)]
    [InlineData("{}", "", 0)]
    [InlineData("""{"visitors":5,"sunk":[{"deep":[1,2]},null],"beds":{"shape":1,"list":{"a":null,"b":{"plant":"fern","smell":2}}}}""", "a3 b3fern", 5)]
    [InlineData("""{"steps":null,"stock":null,"visitors":1,"visitors":2}""", "", 2)]
    public void Files_of_other_versions_load(string json, string beds, int visitors)
    {
        var garden = UdRoot.DeserializeFromJson(json, static args => new GardenData(args)).Value;
        Assert.Equal((beds, visitors), (string.Join(' ', garden.Beds.Lookup.Select(bed => $"{bed.MyKey}{bed.Height.Value}{bed.Plant.Value}")), garden.Visitors.Value));
        Assert.Equal((0, 0), (garden.Steps.Count, garden.Stock.Count));
    }

    /// <summary>
    /// Keys that GardenData doesn't know must be written back unchanged, whether they stand in the
    /// root, beside the list of beds or in a single bed. GetRawText compares the exact text, spaces
    /// included.
    /// </summary>
    [Fact]
    public void What_a_newer_version_has_saved_outlasts_an_older_one()
    {
        const string saved = """{"visitors":5,"sunk":[{"deep":[1,2]},null],"beds":{"shape":1,"list":{"b":{"plant":"fern","smell":{"of":2}}}}}""";
        using var before = JsonDocument.Parse(saved);
        using var after = JsonDocument.Parse(UdRoot.SerializeToJson(UdRoot.DeserializeFromJson(saved, static args => new GardenData(args))));
        Assert.Equal(before.RootElement.GetProperty("sunk").GetRawText(), after.RootElement.GetProperty("sunk").GetRawText());
        Assert.Equal(1, after.RootElement.GetProperty("beds").GetProperty("shape").GetInt32());
        Assert.Equal("""{"of":2}""", after.RootElement.GetProperty("beds").GetProperty("list").GetProperty("b").GetProperty("smell").GetRawText());
    }

    /// <summary>
    /// Null is refused here for beds and price, though steps, stock and a single bed accept it. A
    /// gate needs all three numbers.
    /// </summary>
    [Theory]
    [InlineData("[]")]
    [InlineData("""{"visitors":"many"}""")]
    [InlineData("""{"beds":null}""")]
    [InlineData("""{"price":null}""")]
    [InlineData("""{"gate":[1,2]}""")]
    public void A_value_of_another_kind_is_an_error(string json) =>
        Assert.ThrowsAny<Exception>(() => UdRoot.DeserializeFromJson(json, static args => new GardenData(args)));

    [Fact]
    public void Damaged_files_give_a_tree_or_an_error_and_cost_little()
    {
        var whole = Write(Filled());
        // The fixed seed makes a failure repeatable.
        var random = new Random(5);
        // A file that ends early must be refused at every length, from no bytes to one short of
        // the whole.
        for (var length = 0; length < whole.Length; length++)
            Assert.ThrowsAny<Exception>(() => GardenData.Read(whole.AsMemory(0, length)));

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 10_000; i++)
        {
            var damaged = whole.ToArray();
            // Overwrites one to five bytes, as the upper bound of Next is exclusive. A hit may
            // repeat a place or put the same value back, so reading may also succeed.
            for (var hits = random.Next(1, 6); hits > 0; hits--) damaged[random.Next(damaged.Length)] = (byte)random.Next(256);
            try
            {
                GardenData.Read(damaged);
            }
            catch (Exception exception) when (exception is not (OutOfMemoryException or NullReferenceException or IndexOutOfRangeException))
            {
            }
        }

        // A damaged length could make the reader reserve memory for entries that don't exist. The
        // average per round includes the copy of the bytes and the exceptions.
        Assert.InRange((GC.GetAllocatedBytesForCurrentThread() - before) / 10_000, 0, 100_000);
    }

    /// <summary>
    /// Each of the 100,000 arrays holds the next one. A reader that calls itself for each level
    /// could overflow the stack, which ends the process and can't be caught. Under an unknown key
    /// the value is valid and must load; under known keys it is of the wrong kind.
    /// </summary>
    [Theory]
    [InlineData("unknown", false)]
    [InlineData("steps", true)]
    [InlineData("stock", true)]
    [InlineData("beds", true)]
    public void Endless_nesting_does_no_harm(string key, bool isError)
    {
        var bytes = new ArrayBufferWriter<byte>();
        var writer = new MessagePackWriter(bytes);
        writer.WriteMapHeader(1);
        writer.Write(key);
        for (var i = 0; i < 100_000; i++) writer.WriteArrayHeader(1);
        writer.WriteNil();
        // Until then the last bytes may still be in the writer and not in the buffer.
        writer.Flush();
        Assert.Equal(isError, Record.Exception(() => GardenData.Read(bytes.WrittenMemory)) is not null);
    }
}
