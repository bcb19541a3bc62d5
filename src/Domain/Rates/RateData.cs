/*
 * Binds the values of one rating request to its saved record; RateModel uses ShowTimes as the
 * index of the next delay.
 */
namespace Grellix.Domain;

/// <summary>One request to rate the game.</summary>
public sealed class RateData : UdObject
{
    public readonly UdValue<int> Rate;
    public readonly UdValue<int> ShowTimes;
    public readonly UdValue<bool> Rated;

    public RateData(UdArgs args) : base(args)
    {
        Rate = Child("rate");
        ShowTimes = Child("show_times");
        Rated = Child("rated");
    }
}
