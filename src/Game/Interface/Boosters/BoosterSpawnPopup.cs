/*
 * Sells the booster that lies at a spawner, which the widget names only by key. The state looks
 * the spawner up in BoostersSpawnsModel, takes values and price from its booster, and derives the
 * room for reports from the key. Purchase, film and the order of closing and giving come from
 * BoosterSaleState; Give then activates the booster through its spawner. The view binds the values
 * and the taps to the state.
 */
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

public sealed class BoosterSpawnPopupState : BoosterSaleState<BoosterSpawnPopupWidget>, IBoosterSpawnPopupState
{
    [Inject] readonly BoostersSpawnsModel spawners = null!;

    public string EventKey => Spawner.Key;

    public int BoosterCatchingSpeed => Booster.CatchingSpeed;

    public int BoosterCargoCapacity => Booster.CargoCapacity;

    public int BoosterMoveSpeed => Booster.MoveSpeed;

    public int BoosterCatchingRadius => Booster.CatchingRadius;

    /// <summary>
    /// Looked up anew at each read, also when the base announces the booster after Give, so the
    /// spawner has to be found under its key even then. The sale itself keeps the booster that was
    /// there in InitState.
    /// </summary>
    protected override TimedLimitedBoosterModel Booster => Spawner.TimeLimitedBooster;

    protected override int Room => RoomOf(Spawner.Key);

    BoosterSpawnModel Spawner => spawners.Get(Widget.BoosterSpawnKey);

    public override void Close() => Widget.OnClose?.Invoke();

    /// <summary>
    /// The first part between underscores that is a whole number wins: "a_3_12" gives 3. Parts that
    /// aren't numbers, or don't fit an int, are passed over, and a key without any number gives 0.
    /// A sign counts as part of the number, so "a_-4" gives -4.
    /// </summary>
    internal static int RoomOf(string spawnerKey)
    {
        foreach (var part in spawnerKey.Split('_'))
            if (int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out var room)) return room;
        return 0;
    }

    protected override void Give(bool isAdvertWatched) =>
        world.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand(Spawner.Key, FromTheBeginning: true, RemoveCurrency: isAdvertWatched));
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
