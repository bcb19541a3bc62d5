/*
 * Stores ints, flags and floats in three separate dictionaries, with one small record per name.
 * Setting or incrementing creates a missing record, but reading doesn't, so a record's presence
 * shows that the name was written. GamePropertiesModel relies on this to choose between saved
 * value and default, and to decide which names formulas may use.
 */
namespace Grellix.Framework;

/// <summary>Named properties of the game, by type. Only those that were ever written have a record.</summary>
public sealed class UdGamePropertiesData : UdObject
{
    /// <summary>
    /// The three dictionaries don't check each other: one name can stand in several of them with
    /// unrelated values.
    /// </summary>
    public readonly UdDict<UdGamePropertyData<int>> Ints;
    public readonly UdDict<UdGamePropertyData<bool>> Booleans;
    public readonly UdDict<UdGamePropertyData<float>> Floats;

    public UdGamePropertiesData(UdArgs args) : base(args)
    {
        Ints = new(Child("ints"), static args => new UdGamePropertyData<int>(args));
        Booleans = new(Child("booleans"), static args => new UdGamePropertyData<bool>(args));
        Floats = new(Child("floats"), static args => new UdGamePropertyData<float>(args));
    }

    public bool TryGetBool(string name, out bool value) => TryGet(Booleans, name, out value);

    public bool TryGetInt(string name, out int value) => TryGet(Ints, name, out value);

    public bool TryGetFloat(string name, out float value) => TryGet(Floats, name, out value);

    public void SetBool(string name, bool value) => Booleans.GetOrCreate(name, out _).Value.Value = value;

    public void SetInt(string name, int value) => Ints.GetOrCreate(name, out _).Value.Value = value;

    public void SetFloat(string name, float value) => Floats.GetOrCreate(name, out _).Value.Value = value;

    public void IncrementInt(string name, int valueToAdd) => Ints.GetOrCreate(name, out _).Value.Value += valueToAdd;

    /// <summary>
    /// For a missing name the value is 0 or false, just as a saved one might be, so callers must
    /// look at the result to tell the two apart.
    /// </summary>
    static bool TryGet<T>(UdDict<UdGamePropertyData<T>> properties, string name, out T value) where T : struct
    {
        var exists = properties.TryGetValue(name, out var property);
        value = exists ? property!.Value.Value : default;
        return exists;
    }
}

public sealed class UdGamePropertyData<T> : UdObject
{
    public readonly UdValue<T> Value;

    public UdGamePropertyData(UdArgs args) : base(args) => Value = Child("value");
}
