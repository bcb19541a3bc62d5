using System.Numerics;

namespace Grellix.Domain;

/// <summary>One creature that acts for the player: the one that is steered, or a bot.</summary>
public sealed class HeroData : UdObject
{
    public readonly UdValue<string?> HeroKey;
    public readonly UdValue<BigDouble> Cargo;

    /// <summary>What the cargo consists of, by currency.</summary>
    public readonly UdDictValue<BigDouble> Currencies;

    /// <summary>How much room each kind of unit takes in it. Only of the player's creature, and its parts are right, not their sum: <see cref="LoadModel"/> settles that.</summary>
    public readonly UdDictValue<BigDouble> Load;

    public readonly UdValue<string?> ActiveBodySkin;
    public readonly UdValue<string?> ActiveTrailSkin;

    /// <summary>The costume in which the player came to its place. Empty: he has chosen one there himself.</summary>
    public readonly UdValue<string?> BroughtSkin;

    public readonly UdLocalValue<BigDouble> Health;
    public readonly UdLocalValue<Vector3> Position;
    public readonly UdValue<bool> HasWinterResist;
    public readonly UdValue<string?> BiomKey;

    public HeroData(UdArgs args) : base(args)
    {
        HeroKey = Child("key");
        Cargo = Child("cargo");
        Currencies = Child("currencies");
        ActiveBodySkin = Child("active_body");
        ActiveTrailSkin = Child("active_trail");
        BroughtSkin = Child("brought_skin");
        Health = Child("health");
        Position = Child("pos");
        HasWinterResist = Child("has_winter_resist");
        BiomKey = Child("biom_key");
        Load = Child("load");
    }

    public string Guid => MyKey;
}
