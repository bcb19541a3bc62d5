using System.Numerics;

namespace Grellix.Tests;

/// <summary>Opens buildings whose levels are sold in a popup, buys what can be paid there, takes what has been made, and closes it.</summary>
public sealed class BuysInPopups : PlayerHabit
{
    UpgradeConstructionsModel buildings = null!;
    MinesModel mines = null!;
    UpgradeConstructionModel? opened;

    public override bool Act()
    {
        if (Game.App.Navigator is not { Count: > 1 } pages)
        {
            opened = buildings.Values.Find(building => building.Model.WorldUIKey == CoreConstants.WorldUIKeys.MINE && IsNear(building) && CanBuy(building));
            if (opened is null || ScreenLayers.Find("openButton") is null) return false;
            World.Default.InitiateFlowOfTap(new OpenConstructionFlow(opened.Key)).Forget(); // in the middle of the card another button may lie, such as that of a film
            return true;
        }

        if (opened is null || !pages.Top.Name.EndsWith(opened.Key, StringComparison.Ordinal)) return false;
        return (CanBuy(opened) && Player.Tap("costButton"))
            || (mines.GetByConstruction(opened.Key).Any(static mine => mine.CanCollect && mine.CurrentAmount > 1 && mine.Progress > 0.02) && Player.Tap("Collect"))
            || Player.Tap("×");
    }

    protected override void Begin()
    {
        buildings = Game.Get<UpgradeConstructionsModel>();
        mines = Game.Get<MinesModel>();
    }

    static bool CanBuy(UpgradeConstructionModel building) => building.UpgradeAvailability.Type == UpgradeAvailabilityType.Available;

    bool IsNear(UpgradeConstructionModel building) => Vector3.Distance(building.Model.Pos, Player.Hero.Position) < building.Model.Radius;
}
