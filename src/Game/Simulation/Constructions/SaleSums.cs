using System.Numerics;

namespace Grellix.Game;

/// <summary>What somebody has just sold at a building.</summary>
public sealed class SaleSumUiDynamicData(Lifetime lifetime) : IPlayedUiDynamicData
{
    readonly Atom<bool> isPlayed = new(lifetime, default), isHelpers = new(lifetime, default);
    readonly Atom<IReadOnlyList<(string Currency, BigDouble Amount)>> sums = new(lifetime, []);

    public Lifetime Lifetime => lifetime;

    public Vector3 WorldPos { get; set; }

    public bool IsPlayed { get => isPlayed.Value; set => isPlayed.Value = value; }

    /// <summary>The player hasn't brought it himself.</summary>
    public bool IsHelpers { get => isHelpers.Value; set => isHelpers.Value = value; }

    public IReadOnlyList<(string Currency, BigDouble Amount)> Sums { get => sums.Value; set => sums.Value = value; }
}

/// <summary>Says over a building what has just been sold there. Who sells again at once adds to the next sum, so that each can be read. That of the player takes the place of what a helper has brought. Trifles aren't worth a word, but for the first that a helper brings before the player's eyes.</summary>
public sealed class SaleSumsSystem(World world, UiDynamicContext context, CurrenciesModel currencies) : GameSystem
{
    /// <summary>The last sum has faded by then.</summary>
    const double SecondsBetween = 1.6;

    /// <summary>Who stands behind it doesn't lift it above all roofs.</summary>
    const float LeastHeight = 8, MostHeight = 18;

    /// <summary>Nobody reads more lines at once.</summary>
    const int MostLines = 3;

    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();
    readonly Dictionary<(string Building, bool IsPlayer), Dictionary<string, BigDouble>> unsaid = [];
    readonly Dictionary<string, (SaleSumUiDynamicData Sum, double At)> said = [];
    PlayedUiData<SaleSumUiDynamicData>? shown;
    bool isHelpKnown;

    public override void Wake() => shown = new(context, static lifetime => new(lifetime));

    public override void Update(float dt)
    {
        shown!.RemovePlayed();
        foreach (var sale in sales) Add(sale);
        if (unsaid.Count == 0) return;
        foreach (var (place, sums) in unsaid)
        {
            if (said.TryGetValue(place.Building, out var last) && Clock.Time < last.At + SecondsBetween)
            {
                if (!place.IsPlayer || !last.Sum.IsHelpers) continue;
                last.Sum.IsPlayed = true;
            }

            unsaid.Remove(place);
            Say(place.Building, place.IsPlayer, sums);
        }
    }

    public override void Dispose()
    {
        unsaid.Clear();
        said.Clear();
        shown?.Dispose();
        isHelpKnown = false;
    }

    void Add(in HeroCargoSoldEventData sale)
    {
        if (!world.System<ConstructionGeneratorSystem>().TryFind(sale.constructionKey, out var building)) return;
        var buys = building.Get<ConstructionComponent>().model.SaleConstructionKey;
        foreach (var (key, amount) in sale.cargo)
        {
            if (amount < 1 || !currencies.TryGet(key, out var currency) || currency.SaleConstruction != buys || (sale.isPlayer || isHelpKnown) && currency.IsTrifle(amount)) continue;
            var place = (sale.constructionKey, sale.isPlayer);
            if (!unsaid.TryGetValue(place, out var sums)) unsaid.Add(place, sums = []);
            sums[key] = sums.GetValueOrDefault(key) + amount;
        }
    }

    void Say(string key, bool isPlayer, Dictionary<string, BigDouble> sums)
    {
        if (!world.System<ConstructionGeneratorSystem>().TryFind(key, out var building)) return;
        var place = building.Get<ConstructionComponent>().position;
        if (!isPlayer && Camera.Main?.Shows(place) != true) return;
        isHelpKnown |= !isPlayer;
        var top = building.TryGet<ConstructionVisualLevelComponent>(out var look) ? look.top : 0;
        var data = shown!.Take();
        data.WorldPos = place + Math.Clamp(top, LeastHeight, MostHeight) * Vector3.UnitY;
        data.IsHelpers = !isPlayer;
        data.Sums = [.. sums.OrderByDescending(sum => currencies.Get(sum.Key) is var sold && (sold.IsMoney || sold.IsEvent)).Take(MostLines).Select(static sum => (sum.Key, sum.Value))];
        shown.Play(data);
        said[key] = (data, Clock.Time);
    }
}
