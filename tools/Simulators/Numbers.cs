namespace Grellix.Simulators;

/// <summary>Numbers as they stand in tables and in the log, with the decimal separator of the machine.</summary>
static class Numbers
{
    public static string Text(float number) => number.ToString("G7");

    public static string Text(double number) => number.ToString("G15");

    public static string Text(object? value) => value switch
    {
        float number => Text(number),
        double number => Text(number),
        _ => $"{value}",
    };
}
