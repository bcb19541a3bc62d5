/*
 * Pins the exact MessagePack bytes that SavedForms.Options gives to amounts, protected numbers,
 * times and rewards, because saves depend on them. Forms pairs each value with its hex text, and
 * the theory writes the value, compares and reads it back. The two facts cover foreign forms that
 * must still be readable, and the arithmetic and text of GameTime.
 */
using MessagePack;

namespace Grellix.Framework.Tests;

public class SavedNumbersTests
{
    static readonly GameTime newYear = new(new DateTime(2024, 1, 1));

    /// <summary>
    /// 1500 fits a float and becomes ca and four bytes, while 5E+40 is beyond the float range and
    /// becomes text of five characters, hence a5. A whole second fits the 32-bit timestamp d6ff;
    /// half a second needs the 64-bit one, d7ff.
    /// </summary>
    public static TheoryData<object, string> Forms => new()
    {
        { (BigDouble)1500, "ca44bb8000" },
        { BigDouble.Zero, "ca00000000" },
        { new BigDouble(5, 40), "a5" + Text("5E+40") },
        { new BigDouble(-5, 40), "a6" + Text("-5E+40") },
        { new BigDouble[] { 1500, 0 }, "92ca44bb8000ca00000000" },
        { (ProtectedBigDouble)1500, "ca44bb8000" },
        { (ProtectedInt)7, "07" },
        { (ProtectedInt)(-200), "d1ff38" },
        { newYear, "d6ff65920080" },
        { newYear.AddSeconds(0.5f), "d7ff7735940065920080" },
        { Drop.Int("card", "k", 5), "9401a4" + Text("card") + "a1" + Text("k") + "05" },
        { new RewardSlot(RewardType.Upgrade, "Speed", null, 0.25, true), "9402a5" + Text("Speed") + "ca3e800000c3" },
    };

    [Theory]
    [MemberData(nameof(Forms))]
    public void Values_are_written_in_their_form_and_read_again(object value, string bytes)
    {
        // The runtime type is passed because the parameter is only an object, and the type decides
        // which form is written.
        var written = MessagePackSerializer.Serialize(value.GetType(), value, SavedForms.Options);

        Assert.Equal(bytes, Convert.ToHexStringLower(written));
        Assert.Equal(value, MessagePackSerializer.Deserialize(value.GetType(), written, SavedForms.Options));
    }

    [Fact]
    public void Amounts_are_read_from_any_number_and_text()
    {
        Assert.Equal(7, Read<BigDouble>(MessagePackSerializer.Serialize(7)));
        Assert.Equal((BigDouble)0.1f, Read<BigDouble>(MessagePackSerializer.Serialize(0.1)));
        Assert.Equal(1500, Read<BigDouble>(MessagePackSerializer.Serialize("1,5E+3")));
        // 0xc0 is MessagePack's nil: a single amount refuses it, an array of amounts becomes null.
        Assert.Throws<MessagePackSerializationException>(() => Read<BigDouble>([0xc0]));
        Assert.Null(Read<BigDouble[]>([0xc0]));
        Assert.Equal(newYear, Read<GameTime>(MessagePackSerializer.Serialize("2024-01-01T02:00:00.0000000+02:00")));
    }

    [Fact]
    public void Times()
    {
        Assert.Equal("01/01/2024 00:00:01", newYear.AddSeconds(1.0004f).ToString());
        Assert.Equal(TimeSpan.FromMilliseconds(1500), newYear.AddSeconds(1.5f) - newYear);
        Assert.Equal(DateTimeKind.Utc, newYear.ToDateTime().Kind);
        Assert.True(GameTime.TryParse("2024-03-05 14:30", out var time));
        Assert.Equal(new GameTime(new DateTime(2024, 3, 5, 14, 30, 0)), time);
        // Month and day need two digits, and a failed parse overwrites the earlier time with the
        // default.
        Assert.False(GameTime.TryParse("2024-3-5 14:30", out time));
        Assert.Equal(default, time);
    }

    static T Read<T>(byte[] bytes) => MessagePackSerializer.Deserialize<T>(bytes, SavedForms.Options);

    static string Text(string text) => Convert.ToHexStringLower(System.Text.Encoding.ASCII.GetBytes(text));
}
