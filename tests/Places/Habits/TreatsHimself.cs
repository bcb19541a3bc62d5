using System.Numerics;

namespace Grellix.Tests;

/// <summary>Buys what makes the creature better as soon as he can spare its price: rows of the menu in the corner and of the building beside him, and levels of cards. So nobody comes to the next day with an evening's upgrades unbought.</summary>
public sealed class TreatsHimself : PlayerHabit
{
    /// <summary>A person looks what else there is, and feels what the last one has brought.</summary>
    const double SecondsToNext = 20;

    UpgradesModel upgrades = null!;
    CardsModel cards = null!;
    double boughtAt = double.NegativeInfinity;

    protected override void Begin()
    {
        upgrades = Game.Get<UpgradesModel>();
        cards = Game.Get<CardsModel>();
    }

    public override bool Act()
    {
        if (!Player.TreatsHimself || Game.App.Navigator is not { Count: 1 } || Clock.Time < boughtAt + SecondsToNext) return false;
        var card = cards.AllValues.Find(card => card is { CanBeUpgraded: true, IsAvailable: true } && Player.CanSpare(card.Upgrade.UpgradePrices));
        var row = card?.Upgrade ?? upgrades.LocationValues.Where(row => IsAtHand(row) && Player.CanSpare(row.UpgradePrices)).MinBy(static row => row.UpgradePrices.Values.Max().ToDoubleUnsafe());
        if (row is null) return false;
        boughtAt = Clock.Time;
        if (card is not null) World.Default.Execute(new UpgradeCardCommand(card.Key));
        else
        {
            World.Default.PublishNextFrame(new SpendCurrenciesOnUpgradeEvent(row.Construction!, row.Key, row.UpgradePrices)); // as its menu reports it
            World.Default.Execute(new UpgradeCommand(row.Key, row.Construction!, false));
        }

        Player.Note(row.Key, row.Lvl);
        return true;
    }

    bool IsAtHand(UpgradeModel row) => row is { HasConstruction: true, IsForSale: true, IsLockedByConstructionLevel: false, ResetOnPrestige: false, UpgradePrices.Count: > 0, ConstructionModel.Lvl: > 0 }
        && (row.Construction == ConstructionModel.HomeKey || Vector3.Distance(row.ConstructionModel.Pos, Player.Hero.Position) < row.ConstructionModel.Radius);
}
