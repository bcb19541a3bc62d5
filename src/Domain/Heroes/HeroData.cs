using System.Numerics;

namespace Grellix.Domain;

/// <summary>One creature that acts for the player: the one that is steered, or a bot.</summary>
public sealed class HeroData : UdObject
{
    public readonly UdValue<string?> HeroKey;
    public readonly UdValue<BigDouble> Cargo;

    /// <summary>What the cargo consists of, by currency.</summary>
    public readonly UdDictValue<BigDouble> Currencies;

    public readonly UdValue<string?> ActiveBodySkin;
    public readonly UdValue<string?> ActiveTrailSkin;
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
        Health = Child("health");
        Position = Child("pos");
        HasWinterResist = Child("has_winter_resist");
        BiomKey = Child("biom_key");
    }

    public string Guid => MyKey;
}
