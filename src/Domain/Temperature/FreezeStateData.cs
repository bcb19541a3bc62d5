namespace Grellix.Domain;

/// <summary>How cold the player's creature has become. Written all the time, so no value needs a transaction.</summary>
public sealed class FreezeStateData : UdObject
{
    public readonly UdLocalValue<GameTime> LastUpdateDate;
    public readonly UdLocalValue<BigDouble> ColdDamageAmount;
    public readonly UdLocalValue<float> Temperature;

    public FreezeStateData(UdArgs args) : base(args)
    {
        LastUpdateDate = Child("last_update_date");
        ColdDamageAmount = Child("cold_damage_amount");
        Temperature = Child("temperature");
    }
}
