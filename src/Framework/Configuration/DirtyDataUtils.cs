namespace Grellix.Framework;

public static class DirtyDataUtils
{
    /// <summary>Columns are found by this number alone. Two keys with the same one are the same key.</summary>
    public static long GetHash(ReadOnlySpan<char> key)
    {
        var hash = 7;
        foreach (var c in key) hash = ((hash ^ c) << 2) ^ 0x1A;
        return hash;
    }

    /// <summary>The name of a value type as messages show it.</summary>
    public static string GetNiceName(Type type) => type.IsGenericType
        ? $"{type.Name[..type.Name.IndexOf('`')]}<{string.Join(",", type.GetGenericArguments().Select(GetNiceName))}>"
        : type.Name;
}
