namespace Grellix.Game;

/// <summary>The sign of a building as long as nobody has asked for all that it says: its picture, its level and the price of the next one.</summary>
public sealed record SmallSignWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public interface ISmallSignState : IViewState
{
    string ConstructionKey { get; }

    int Lvl { get; }

    int MaxLvl { get; }

    /// <summary>Then the price is a button.</summary>
    bool CanPay { get; }

    /// <summary>Something else is missing than money.</summary>
    bool IsLocked { get; }

    /// <summary>The text that says what opens it. Empty: it can be built.</summary>
    string Needs { get; }

    /// <summary>The text that says what he would build it for. Empty: it stands.</summary>
    string Gift { get; }

    string CurrencyKey { get; }

    BigDouble Price { get; }

    /// <summary>What the player has of that, with his load.</summary>
    BigDouble Owned { get; }

    WidgetState CostButton { get; }

    /// <summary>Shows the whole sign.</summary>
    void Open();
}

public sealed class SmallSignState(ConstructionsModel constructions, UpgradeConstructionsModel upgrades, World world) : LevelUpWorldState<SmallSignWidget>(constructions, upgrades, world), ISmallSignState
{
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    public string ConstructionKey => Key;

    public bool CanPay => UpgradeModel is { UpgradeAvailability.Type: UpgradeAvailabilityType.Available };

    public bool IsLocked => !CanPay && UpgradeModel is not { UpgradeAvailability.Type: UpgradeAvailabilityType.NoEnoughCurrency };

    public string Needs => Construction is { CanBuild: false } && LocalizationService.HasKey($"SIGN_OPENS_{Key}", LocalizationService.LANG_EN) ? $"SIGN_OPENS_{Key}" : "";

    public string Gift => Lvl == 0 ? Brings : "";

    public string CurrencyKey => UpgradeModel is { } next ? next.UpgradeAvailability.Currency ?? next.WholePrices.Keys.FirstOrDefault() ?? "" : "";

    public BigDouble Price => Amounts.RoundUp(UpgradeModel?.WholePrices.GetValueOrDefault(CurrencyKey, BigDouble.Zero) ?? BigDouble.Zero);

    public BigDouble Owned => CurrencyKey.Length > 0 ? currencies.Get(CurrencyKey).Amount + heroes.CarriedHome(CurrencyKey) : BigDouble.Zero;

    public void Open() => World.Default.System<ConstructionUiDynamicDataSystem>().Ask();

    protected override string LevelView => UiConstants.Views.World.SmallSign;

    protected override string MaxedView => UiConstants.Views.World.SmallSign;

    protected override string ShopName => "SmallSign";
}

public sealed class SmallSignView : AutoView<ISmallSignState>
{
    public ViewPanel costButton = new();

    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", () => State.Open())];
}
