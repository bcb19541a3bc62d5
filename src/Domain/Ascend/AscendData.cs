/*
 * Keeps the saved progress and claimed flag of one ascension task, each bound to a named child
 * record in the constructor.
 */
namespace Grellix.Domain;

/// <summary>One task of the ascension track.</summary>
public sealed class AscendData : UdObject
{
    public readonly UdValue<BigDouble> Progress;
    public readonly UdValue<bool> Claimed;

    public AscendData(UdArgs args) : base(args)
    {
        Progress = Child("progress");
        Claimed = Child("claimed");
    }

    public void Reset() => (Progress.Value, Claimed.Value) = (BigDouble.Zero, false);
}
