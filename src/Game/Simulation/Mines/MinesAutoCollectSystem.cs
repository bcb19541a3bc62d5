namespace Grellix.Game;

/// <summary>What automatic mines hold counts as the player's: tells it to their currencies.</summary>
public sealed class MinesAutoCollectSystem(MinesModel mines, CurrenciesModel currencies) : GameSystem
{
    public override void Update(float dt)
    {
        foreach (var mine in mines.Values)
            if (mine.AutoCollect && mine.ProductionRate > BigDouble.Zero)
                currencies.Get(mine.MinesCurrencyKey!).MineNotCollected = mine.CurrentProductionAmount;
    }
}
