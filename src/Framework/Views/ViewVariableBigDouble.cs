namespace Grellix.Framework;

/// <summary>An amount on the screen: "999", "1.23K", "45.6M". Written without a string in between.</summary>
public sealed class ViewVariableBigDouble(string name) : ViewVariable<BigDouble>(name)
{
    static readonly int[] multipliers = [1, 10, 100];

    public override bool IsTrue => Value != BigDouble.Zero;

    public override float Number => Value.ToFloatUnsafe();

    public override bool Counts => true;

    public override BigDouble Between(BigDouble from, BigDouble to, float share)
    {
        var value = from + (to - from) * (double)share;
        return BigDouble.Round(from) == from && BigDouble.Round(to) == to ? BigDouble.Round(value) : value; // whole things are counted one by one
    }

    public override void Write(TextBuilder text, BigDouble value)
    {
        if (value == BigDouble.Zero)
        {
            text.Append('0');
            return;
        }

        if (value.numerator < 0)
        {
            text.Append('-');
            value = BigDouble.Abs(value);
        }

        if (value.exponent < 3)
        {
            // Digits that don't fit are cut, so that nobody seems to own more than he does. Binary fractions would cut 2.1 to 2.09.
            var scale = value.exponent switch { 2 => 1, 1 => 10, _ => 100 };
            text.Append(decimal.Floor((decimal)value.ToDoubleUnsafe() * scale) / scale, "0.##");
            return;
        }

        var offset = (int)(value.exponent % 3);
        var digits = (float)Math.Round(value.numerator * multipliers[offset], 2 - offset);
        text.Append(digits, offset switch { 0 => "F2", 1 => "F1", _ => "F0" });
        var thousands = value.exponent - offset;
        if (thousands < 3 * BigString.Names.Length)
        {
            text.Append(BigString.Names[thousands / 3]);
            return;
        }

        text.Append('e');
        text.Append(thousands);
    }
}
