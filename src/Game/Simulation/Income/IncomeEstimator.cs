using System.Numerics;

namespace Grellix.Game;

/// <summary>Estimates what the player earns of each currency in a minute, a small step a frame. Rewards are priced by it.</summary>
/// <remarks>On another planet it rests: there another creature is steered, and what a planet has promised is what it pays.</remarks>
public abstract class IncomeEstimator(
    World world, GameData gameData, GamePropertiesModel properties, CurrenciesModel currencies, MinesModel mines, ConstructionsModel constructions, LocationsModel locations) : GameSystem
{
    const double SecondsAfterFailure = 10;

    static readonly (string Input, string Output)[] linkedBakeResources = [("NanoFiber", "Battery"), ("Gears", "Servos"), ("Wire", "Acid")];

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly GroundPath path = new();
    IEnumerator<bool>? steps;
    double nextRun;
    bool isRunning, hasFailed;

    protected CurrenciesModel Currencies => currencies;

    protected ConstructionsModel Constructions => constructions;

    /// <summary>Which of the two estimators this is.</summary>
    protected abstract bool IsOld { get; }

    /// <summary>The creature that is steered.</summary>
    protected HeroModel Hero { get; private set; } = null!;

    /// <summary>Where it sells.</summary>
    protected Vector3 Home { get; private set; }

    /// <summary>By currency, for those of the present location. The others keep the value that they have.</summary>
    protected Dictionary<string, BigDouble> Predicted { get; } = [];

    public override void Update(float dt)
    {
        if (gameData.IsPlayingGalaxySkirmora)
        {
            Dispose(); // what was begun at home would be ended with the planet's zones
            return;
        }

        if (!isRunning && !Begin()) return;
        try
        {
            steps ??= Estimate();
            steps.MoveNext();
            isRunning = steps.Current;
        }
        catch (Exception exception)
        {
            if (!hasFailed) Log.Exception(exception, "The income can't be estimated");
            (steps, isRunning, hasFailed, nextRun) = (null, false, true, Clock.Time + SecondsAfterFailure);
        }
    }

    public override void Dispose() => (steps, isRunning) = (null, false);

    /// <summary>One run after the other, without end. True after each step, false when a run is done.</summary>
    protected abstract IEnumerator<bool> Estimate();

    /// <summary>Nobody starts inside a building: the way begins at the open ground nearest to it.</summary>
    protected bool CanWalk(Vector3 from, Vector3 to)
    {
        const float Reach = 100;
        return world.Ground.Nearest(from, Reach, out var start) && world.Ground.Path(start, to, path) && path.Status == PathStatus.Complete;
    }

    protected void AddMines()
    {
        foreach (var mine in mines.Values)
        {
            if (mine.IsStartByInvestment || mine.ProductionRate is var rate && rate == BigDouble.Zero) continue;
            if (constructions.TryGet(mine.ConstructionKey, out var construction) && !construction.IsActive) continue;
            if (!currencies.TryGet(mine.MinesCurrencyKey, out var currency)) continue;
            var room = mine.AutoCollect ? currency.MaxAmount : mine.ProductionCapacity;
            Add(currency.Key, BigDouble.Max(BigDouble.Min(rate * 86400, room * 2) / 200, rate * 60));
        }
    }

    /// <summary>What is made out of something else comes as fast as both together allow.</summary>
    protected void AddBakes()
    {
        foreach (var (input, output) in linkedBakeResources)
            if (Predicted.GetValueOrDefault(input).ToDoubleUnsafe() is > 0 and var income && MineOf(output) is { } mine)
                Add(output, 1 / (1 / income + 18 / mine.MinesCapacity.ToDoubleUnsafe()));
    }

    protected void Add(string currency, BigDouble income)
    {
        if (Predicted.TryGetValue(currency, out var before)) Predicted[currency] = before + income;
    }

    protected MineModel? MineOf(string currency)
    {
        foreach (var mine in mines.Values)
            if (mine.MinesCurrencyKey == currency) return mine;
        return null;
    }

    /// <summary>All at once, at the end of a run. What was offered for a film stays as long as it lies between half of what he lately earned and all of it: so one worse hunt takes nothing away, and who earns much less than before isn't paid for minutes of it by a tap.</summary>
    protected void WriteResults()
    {
        const double UsualShare = 0.5;

        foreach (var (key, income) in Predicted)
        {
            if (!double.IsFinite(income.numerator) || income <= BigDouble.Zero) continue; // none of its herds is there now
            var currency = currencies.Get(key);
            if (currency.Gps < income * UsualShare) currency.Gps = income * UsualShare;
            else if (currency.Gps > income) currency.Gps = income;
        }
    }

    bool Begin()
    {
        if (properties.Get(GameProperties.Booleans.IsOldGPSSystem) != IsOld || Clock.Time < nextRun || !players.TryFirst(out var player)) return false;
        var hero = player.Get<HeroComponent>().model;
        if (hero.Guid == CoreConstants.Heroes.MINIGAME_PLAYER_GUID) return false; // just back, and still steered
        Hero = hero;
        Home = constructions.TryGet(locations.Current.HomeConstruction, out var home) ? home.Pos : Hero.Position;
        return true;
    }
}
