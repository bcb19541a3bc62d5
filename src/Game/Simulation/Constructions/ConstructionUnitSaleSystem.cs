using System.Numerics;

namespace Grellix.Game;

/// <summary>Sells what heroes bring to the buildings that buy it.</summary>
public sealed class ConstructionUnitSaleSystem(World world, CurrenciesModel currencies, UpgradeConstructionsModel levels, UiDynamicContext context) : GameSystem
{
    const int DelayedCurrencyScale = 50, MaxDelayedCurrencies = 20, IconsOfGain = 5;

    /// <summary>A coin that nobody has played by then is released all the same.</summary>
    const float LongestFlight = 5;

    /// <summary>The eye looks down from the south, so it sees the creature north of where it stands, and in the ring while it is still before it. By so much of the reach.</summary>
    const float SeenNorth = 0.2f;

    /// <summary>Behind a house a hedge keeps the creature off, so there it reaches farther. By so much of the reach.</summary>
    const float OverHedge = 0.3f;

    /// <summary>Whoever brings something stretches his arms out to the house: he sells half a body's length earlier than his middle is there. By so much of the reach.</summary>
    const float OfArms = 0.3f;

    /// <summary>Whoever stops right outside the ring is there, also among prey. By so much of the reach.</summary>
    const float AtItsEdge = 0.15f;

    /// <summary>Whoever runs from one animal to the next beside a house has nobody within reach for a moment, and still hunts.</summary>
    const double SecondsOfHunt = 2;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter bots = world.Filter.With<HeroComponent>().Without<PlayerHeroMarker>().Build();
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().Build();
    readonly Filter homes = world.Filter.With<ConstructionComponent>().With<UpgradesConstructionComponent>().Build();
    readonly Filter units = world.Filter.With<UnitComponent>().Without<UnitIsCatchedMarker>().Build();
    readonly BatchCommand batch = new();
    readonly List<(DelayedCurrencyUiDynamicData Data, double Until)> coins = [];
    readonly List<DelayedCurrencyVisualization> unseen = [];
    LifetimeController? lifetime;
    bool isAwaited;
    double huntedAt = double.NegativeInfinity;

    public override void Wake() => lifetime = new LifetimeController();

    public override void Update(float dt)
    {
        foreach (var player in players)
        {
            if (player.Has<HeroIsFishingMarker>()) huntedAt = Clock.Time;
            Sell(player, constructions);
        }

        foreach (var bot in bots) Sell(bot, homes, isThrown: isAwaited && bot.Get<HeroComponent>().model.BotBehaviour == BotBehaviour.Deliver);
        isAwaited = false;
        if (unseen.Count > 0) ShowUnseen();
        for (var i = coins.Count - 1; i >= 0; i--)
            if (coins[i].Data.IsPlayed || coins[i].Until < Clock.Time || IsCountedOnPage(coins[i].Data.Currency.Key)) Release(i);
    }

    public override void Dispose()
    {
        while (coins.Count > 0) Release(coins.Count - 1);
        foreach (var gain in unseen) gain.Dispose();
        unseen.Clear();
        isAwaited = false;
        lifetime?.End();
    }

    /// <summary>The player looks at a price that the load of carriers pays: they throw it home from where they are, and he needn't wait for them.</summary>
    public void CallForLoads() => isAwaited = true;

    /// <summary>Lets something that the player already has fly to its counter, in a few icons, also over a page. A film comes first. Until then it isn't counted, or the counter would rise and fall again.</summary>
    public void ShowGain(CurrencyModel currency, BigDouble gain) => unseen.Add(currency.AddDelayedCurrency(gain));

    /// <summary>Whoever taps the sign of a building hands over what he brings, though he stands a step too far from it.</summary>
    public void HandOver(string building)
    {
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>() is not { model.IsDead: false } hero) return;
        foreach (var buyer in constructions)
        {
            if (buyer.Get<ConstructionComponent>().model is not { } construction || construction.Key != building || !CanSale(construction, hero.model.Data.Currencies)) continue;
            batch.Clear();
            SellAt(construction, hero);
            world.Execute(batch);
            return;
        }
    }

    /// <summary>What he has for a building flies there, wherever he is.</summary>
    /// <returns>Whether he had anything.</returns>
    public bool SendTo(ConstructionModel building)
    {
        if (!players.TryFirst(out var player) || player.Get<HeroComponent>().model is not { IsDead: false } hero || !CanSale(building, hero.Data.Currencies)) return false;
        CreateDelayedCurrencies(building, new(hero.CurrentCurrencies));
        world.Execute(new SaleCargoHeroCommand(hero.Guid, building.SaleConstructionKey));
        return true;
    }

    /// <summary>There nobody sees it fly, and prices stand beside what he has.</summary>
    static bool IsCountedOnPage(string currency) => App.Current.Navigator is { Count: > 1 } && CurrencyView.Counters.TryGet(currency, out _);

    void ShowUnseen()
    {
        if (Showing.IsViewAway) return;
        foreach (var same in unseen.GroupBy(static gain => gain.Key).ToList())
        {
            var (currency, gained) = (currencies.Get(same.Key), same.Select(static gain => gain.Amount).Sum());
            foreach (var gain in same) gain.Dispose();
            if (App.Current.Navigator is not { Count: > 1 }) Show(currency, gained);
            else if (!IsCountedOnPage(same.Key)) FlightHome.Start(world, currency, gained, from: null); // else it rises on the page
        }

        unseen.RemoveAll(static gain => gain.IsDisposed);
    }

    void Show(CurrencyModel currency, BigDouble gain)
    {
        foreach (var piece in gain.CutForIcons(Math.Max((gain / IconsOfGain).RoundToIntUnsafe(), 1), IconsOfGain)) Fly(currency, piece);
    }

    void Sell(Entity entity, Filter buyers, bool isThrown = false)
    {
        var hero = entity.Get<HeroComponent>();
        var cargo = hero.model.Data.Currencies;
        if (cargo.Count == 0)
        {
            if (hero.model.CurrentCargo > BigDouble.Zero) world.Execute(new EmptyCargoHeroCommand(hero.model.Guid));
            if (hero.model is { IsPlayer: true, IsDead: false } && hero.model.CurrentHealth < hero.model.Health && IsAtHome(hero)) world.Execute(new SetHeroHealthCommand(hero.model.Guid));
            return;
        }

        batch.Clear();
        foreach (var buyer in buyers)
        {
            var construction = buyer.Get<ConstructionComponent>().model;
            if (!(isThrown ? construction.Key == hero.model.DeliveryConstruction : Reaches(hero, buyer)) || !CanSale(construction, cargo)) continue;
            if (isThrown) Throw(construction, hero);
            SellAt(construction, hero);
        }

        world.Execute(batch);
    }

    /// <summary>From the edge of the picture, if the carrier is beyond it.</summary>
    void Throw(ConstructionModel construction, in HeroComponent carrier)
    {
        var seen = Camera.Main?.ToViewport(carrier.position) ?? default;
        Vector2? from = seen.Z > 0 ? Vector2.Clamp(new Vector2(seen.X, 1 - seen.Y), Vector2.Zero, Vector2.One) * ScreenLayers.Size : null;
        foreach (var (key, load) in carrier.model.CurrentCurrencies)
            if (currencies.TryGet(key, out var currency) && currency.SaleConstruction == construction.SaleConstructionKey) FlightHome.Start(world, currency, load, from);
    }

    /// <summary>There it gets well, also without a load.</summary>
    bool IsAtHome(in HeroComponent hero)
    {
        foreach (var construction in constructions)
            if (construction.Get<ConstructionComponent>().model is { IsHomeBuilding: true, Lvl: > 0 } && Reaches(hero, construction)) return true;
        return false;
    }

    /// <summary>From where he could hunt, neither an open card nor his arms count at a home: else nobody would have to walk there. A load that pays the price on that card is taken, or its button would be grey with all of it.</summary>
    bool Reaches(in HeroComponent hero, Entity construction) => IsWithinReach(construction, hero.position, hero.model.IsPlayer ? AtItsEdge : 0)
        || hero.model.IsPlayer && Serves(construction, hero.position) && !(construction.Get<ConstructionComponent>().model.IsHomeBuilding && IsPlayerHunting(hero) && !PaysForCard(construction, hero.model));

    bool PaysForCard(Entity construction, HeroModel player) =>
        construction.Has<OpenSignMarker>() && levels.TryGet(construction.Get<ConstructionComponent>().model.Key, out var level) && level.IsPaidWithLoadOf(player);

    /// <summary>Somebody is within his reach, or was just now.</summary>
    public bool IsPlayerAmongPrey => players.TryFirst(out var player) && IsPlayerHunting(player.Get<HeroComponent>());

    /// <summary>Some steps bring somebody within his reach.</summary>
    public bool IsPreyAround => players.TryFirst(out var player) && IsPreyNear(player.Get<HeroComponent>(), 1.5f);

    bool IsPlayerHunting(in HeroComponent player) => Clock.Time <= huntedAt + SecondsOfHunt || IsPreyNear(player);

    bool IsPreyNear(in HeroComponent hero, float reaches = 1)
    {
        var reach = hero.model.CatchingRadius.ToFloatUnsafe() * reaches;
        foreach (var unit in units)
            if (unit.Get<UnitComponent>() is var near && Vector3.DistanceSquared(near.position, hero.position) < reach * reach && !IsOutOfHisPower(near.model)) return true;
        return false;
    }

    /// <summary>Whoever stands among those hunts nobody.</summary>
    public bool IsOutOfHisPower(UnitModel unit) => unit.IsTooLarge || world.System<UnitZoneHeroEnterSystem>()?.LacksHorn(unit) == true;

    /// <summary>There he hands over what he brings, and takes what he gets for it: where its card is open, or as far as his arms reach.</summary>
    public static bool Serves(Entity construction, Vector3 place) => construction.Has<OpenSignMarker>() || IsWithinArms(construction, place);

    public static bool IsWithinArms(Entity construction, Vector3 place) => IsWithinReach(construction, place, OfArms);

    /// <summary>Whoever stands there sells to the building.</summary>
    /// <param name="construction">The building.</param>
    /// <param name="place">Where he stands.</param>
    /// <param name="more">By so much of its reach he may be farther away.</param>
    public static bool IsWithinReach(Entity construction, Vector3 place, float more = 0)
    {
        var reach = GroundBeside.ReachOf(construction);
        var way = construction.Get<ConstructionComponent>().position - place;
        way.Z = way.Z > 0 ? MathF.Max(way.Z - SeenNorth * reach, 0) : MathF.Min(way.Z + OverHedge * reach, 0);
        reach *= 1 + more;
        return way.LengthSquared() < reach * reach;
    }

    bool CanSale(ConstructionModel construction, UdDictValue<BigDouble> cargo)
    {
        if (construction.Lvl < 1) return false;
        foreach (var key in cargo.Keys)
            if (currencies.TryGet(key, out var currency) && currency.SaleConstruction == construction.SaleConstructionKey) return true;
        return false;
    }

    void SellAt(ConstructionModel construction, in HeroComponent hero)
    {
        var model = hero.model;
        var cargo = new Dictionary<string, BigDouble>(model.CurrentCurrencies);
        if (model.IsPlayer) CreateDelayedCurrencies(construction, cargo);
        world.PublishNextFrame(new HeroCargoSoldEventData(model.IsPlayer, model.Guid, construction.Key, construction.IsHomeBuilding, cargo));
        batch.Add(new SaleCargoHeroCommand(model.Guid, construction.SaleConstructionKey));
        if (model.IsPlayer)
        {
            batch.Add(new SetHeroHealthCommand(model.Guid));
            world.System<PartFoundSystem>().Brought(construction.Key);
        }

        hero.selfEntity.Set<UpdateBotUiMarker>();
    }

    /// <summary>Many coins of the same worth, and one for what is left. A trifle is a single coin.</summary>
    void CreateDelayedCurrencies(ConstructionModel construction, Dictionary<string, BigDouble> cargo)
    {
        foreach (var (key, sold) in cargo)
        {
            if (!currencies.TryGet(key, out var currency) || currency.SaleConstruction != construction.SaleConstructionKey) continue;
            if (!string.IsNullOrEmpty(currency.WorldEffectTemplate)) world.PublishNextFrame(new SpawnWorldCurrencyEffectRequestedEvent(currency.AddDelayedCurrency(sold)));
            else foreach (var piece in sold.CutForIcons(DelayedCurrencyScale, currency.IsTrifle(sold) ? 0 : MaxDelayedCurrencies)) Fly(currency, piece);
        }
    }

    void Fly(CurrencyModel currency, BigDouble amount)
    {
        var coin = new DelayedCurrencyUiDynamicData(currency.AddDelayedCurrency(amount), lifetime!.Lifetime);
        context.Add(coin);
        coins.Add((coin, Clock.Time + LongestFlight));
    }

    void Release(int index)
    {
        var coin = coins[index].Data;
        coins.RemoveAt(index);
        context.Remove(coin);
        coin.Currency.Dispose();
    }
}
