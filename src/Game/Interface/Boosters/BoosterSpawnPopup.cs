using System.Globalization;

namespace Grellix.Game;

/// <summary>Offers the booster that lies in the place, for Gems or an advert.</summary>
public sealed record BoosterSpawnPopupWidget(string BoosterSpawnKey) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IBoosterSpawnPopupState : IViewState
{
    string EventKey { get; }

    int Duration { get; }

    float Price { get; }

    bool CanPay { get; }

    bool IsRewardVideoAvailable { get; }

    int BoosterCatchingSpeed { get; }

    int BoosterCargoCapacity { get; }

    int BoosterMoveSpeed { get; }

    int BoosterCatchingRadius { get; }

    /// <summary>The key of its name and description.</summary>
    string BoosterKey { get; }

    string Icon { get; }

    void Close();

    void StartPurchase();

    void WatchVideo();
}

public sealed class BoosterSpawnPopupState : ViewState<BoosterSpawnPopupWidget>, IBoosterSpawnPopupState
{
    [Inject] readonly BoostersSpawnsModel spawners = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly IAdvertising advertising = null!;
    [Inject] readonly IAnalytics analytics = null!;

    BoosterSale? sale;

    public override string View => BoosterSale.TemplateOf(Booster);

    public string EventKey => Spawner.Key;

    public int Duration => Booster.Duration;

    public float Price => Booster.HardCurrencyPrice;

    public bool CanPay => currencies.Get(CurrencyKeys.HardCurrency).Amount >= Price;

    public bool IsRewardVideoAvailable => advertising.IsRewardedAvailable;

    public int BoosterCatchingSpeed => Booster.CatchingSpeed;

    public int BoosterCargoCapacity => Booster.CargoCapacity;

    public int BoosterMoveSpeed => Booster.MoveSpeed;

    public int BoosterCatchingRadius => Booster.CatchingRadius;

    public string BoosterKey => Booster.Key;

    public string Icon => Booster.Icon;

    BoosterSpawnModel Spawner => spawners.Get(Widget.BoosterSpawnKey);

    TimedLimitedBoosterModel Booster => Spawner.TimeLimitedBooster;

    public void Close() => Widget.OnClose?.Invoke();

    public void StartPurchase() => sale?.StartPurchase();

    public void WatchVideo() => sale?.WatchVideo();

    protected override void InitState()
    {
        Context.Route?.OnBack(Lifetime, Close);
        sale = new BoosterSale(world, Booster, Take);
        analytics.Send(new BoosterAnalyticsEvent("booster_popup", RoomOf(Spawner.Key), advertising.IsRewardedAvailable));
    }

    internal static int RoomOf(string spawnerKey)
    {
        foreach (var part in spawnerKey.Split('_'))
            if (int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out var room)) return room;
        return 0;
    }

    void Take(bool isAdvertWatched)
    {
        var (spawner, booster, isAvailable) = (Spawner, Booster, IsRewardVideoAvailable);
        Close();
        world.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand(spawner.Key, FromTheBeginning: true, RemoveCurrency: isAdvertWatched));
        analytics.Send(new BoosterAnalyticsEvent("booster_activated", RoomOf(spawner.Key), isAvailable, booster.Key, BoosterSale.TypeOf(isAdvertWatched)));
    }
}

public sealed class BoosterSpawnPopupView : AutoView<IBoosterSpawnPopupState>
{
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("cost", () => State.Price, 5),
        this.Variable("catching_speed", () => State.BoosterCatchingSpeed),
        this.Variable("cargo_capacity", () => State.BoosterCargoCapacity),
        this.Variable("move_speed", () => State.BoosterMoveSpeed),
        this.Variable("catching_radius", () => State.BoosterCatchingRadius),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("purchase", () => State.StartPurchase()),
        this.Event("watch", () => State.WatchVideo()),
    ];
}
