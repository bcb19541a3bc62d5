namespace Grellix.Domain;

/// <summary>One item of a construction's computer, and the newly rolled one that waits beside it.</summary>
public sealed class ComputerItemData : UdObject
{
    public readonly UdValue<ProtectedInt> Lvl;
    public readonly UdValue<ProtectedInt> Rarity;
    public readonly UdValue<ProtectedInt> NewLvl;
    public readonly UdValue<ProtectedInt> NewRarity;

    /// <summary>When the rolls were last reset.</summary>
    public readonly UdValue<GameTime> TimePCSelected;

    /// <summary>Those of <see cref="RollCount"/> that count towards the limit.</summary>
    public readonly UdValue<ProtectedInt> RollCountAll;

    public readonly UdValue<ProtectedInt> RollCount;
    public readonly UdValue<bool> HasNew;

    public ComputerItemData(UdArgs args) : base(args)
    {
        Lvl = Child("lvl");
        Rarity = Child("rarity");
        NewLvl = Child("new_lvl");
        NewRarity = Child("new_rarity");
        TimePCSelected = Child("time_pc_selected");
        RollCountAll = Child("roll_count_all");
        RollCount = Child("roll_count");
        HasNew = Child("has_new");
    }
}
