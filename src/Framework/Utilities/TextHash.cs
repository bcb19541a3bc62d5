namespace Grellix.Framework;

/// <summary>A number for a text that is the same on every machine and in every session. Ids of reminders are made so.</summary>
public static class TextHash
{
    public static int Of(string text)
    {
        var (even, odd) = (5381, 5381);
        unchecked
        {
            for (var i = 0; i < text.Length; i++)
            {
                if (i % 2 == 0) even = even * 33 ^ text[i];
                else odd = odd * 33 ^ text[i];
            }

            return even + odd * 1566083941;
        }
    }
}
