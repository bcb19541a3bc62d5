namespace Grellix.Tests;

/// <summary>Collects every reward that opens, and now and then what has gathered in a building beside him: there is always a little more.</summary>
sealed class CollectsRewards : PlayerHabit
{
    const double SecondsToGather = 20;

    double emptied = double.NegativeInfinity;

    public override bool Act()
    {
        var pages = World.Default.GetNavigatorState();
        if (pages.Count > 1 && !pages.Top.Name.StartsWith("construction_menu", StringComparison.Ordinal)) return Player.Tap("Collect") || Player.Tap("Collect rewards");
        if (Clock.Time < emptied + SecondsToGather || !Player.Tap("Collect")) return false;
        emptied = Clock.Time;
        return true;
    }
}
