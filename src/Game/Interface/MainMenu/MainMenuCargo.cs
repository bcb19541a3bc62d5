using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>What the creature carries, and how much more it can.</summary>
public sealed record MainMenuCargoWidget : Widget
{
    public static readonly GlobalKey<MainMenuCargoState> GlobalKey = new();

    public MainMenuCargoWidget() => Key = GlobalKey;
}

public interface IMainMenuCargoState : IViewState
{
    BigDouble CurrentCargo { get; }

    BigDouble TotalCargo { get; }

    /// <summary>So much of it a booster adds for a while.</summary>
    BigDouble ExtraCargo { get; }

    /// <summary>Who comes and takes all home before it is full. Empty: he brings it home himself, or nobody comes to him on red ground.</summary>
    string Carrier { get; }

    /// <summary>With this share of it, or with what he has if that is enough for what he saves up for.</summary>
    float ShareForCarriers { get; }

    /// <summary>It is on its way to him.</summary>
    bool IsCarrierComing { get; }

    /// <summary>Somebody cheap has just made room for a better one, so it pays more though it was full. Not while the line sends him home with it.</summary>
    bool IsBettered { get; }

    WidgetState PlayerHeroCurrencies { get; }

    /// <summary>What he carries for a feast. It takes no room, and counts only at home.</summary>
    WidgetState FeastLoad { get; }

    bool HasFeastLoad { get; }

    /// <summary>Shows that nothing more fits. The view sets it.</summary>
    Action? AttackBlockedByCargo { get; set; }

    bool IsBoosterCargoInfiniteEnabled { get; }

    /// <summary>Tells where that is sold which is in it, and leads there. An empty one tells what its room is made of.</summary>
    void TellOfRoom();

    /// <summary>When the crab on the bar comes.</summary>
    void TellOfCarrier();
}

public sealed class MainMenuCargoState : ViewState<MainMenuCargoWidget>, IMainMenuCargoState
{
    const float SecondsBetweenWarnings = 1.5f, SecondsOfBettered = 2, SecondsUnfolded = 6;

    /// <summary>Below the hold there is one row, and room for two as long as he wants to see all.</summary>
    const int Rows = 2, UsualPerRow = 3;

    /// <summary>Nobody can carry that much.</summary>
    public const int Endless = HeroModel.EndlessLoad;

    readonly World world;
    readonly HeroesModel heroes;
    readonly ChildHolder carried, feast;
    readonly Computed<HeroModel?> heroModel;
    readonly Computed<bool> isInWinter;

    [Inject] readonly TimedLimitedBoostersModel boosters = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly GuidanceModel guidance = null!;
    [Inject] readonly StepFinder finder = null!;
    [Inject] readonly QuestsModel quests = null!;
    [Inject] readonly QuestGoalsModel goals = null!;

    readonly Atom<int> bettered = new(0), unfolded = new(0);
    double lastAttackBlockedByCargoTime;

    public MainMenuCargoState(World world, HeroesModel heroes, GameData gameData)
    {
        (this.world, this.heroes) = (world, heroes);
        heroModel = new Computed<HeroModel?>(Lifetime, () => heroes.LocationPlayerOrNone);
        isInWinter = new Computed<bool>(Lifetime, () => gameData.IsInWinter);
        carried = Child(BuildCarried);
        feast = Child(() => FeastKey is { } key ? BuildLoad(key, HeroModel!.CurrentCurrencies[key], isFollowed: false, UiConstants.Views.MainMenu.CargoFeastView) : new EmptyWidget());
    }

    public override string View => UiConstants.Views.MainMenu.CargoView;

    /// <summary>Where the icons of the load are, for what flies off them.</summary>
    public IViewPositionRegistry PlayerCargoCurrenciesRegistry { get; } = new ViewPositionRegistry();

    public HeroModel? HeroModel => heroModel.Value;

    public BigDouble CurrentCargo => HeroModel?.ShownCargo ?? BigDouble.Zero;

    public BigDouble TotalCargo => HeroParameter.CargoCapacity.Whole(HeroModel?.CargoSize ?? BigDouble.Zero);

    public BigDouble ExtraCargo => TotalCargo - HeroParameter.CargoCapacity.Whole(HeroModel?.LastingBoosts.Get(HeroParameter.CargoCapacity, BoostTag.None) ?? BigDouble.Zero);

    public string Carrier => IsBoosterCargoInfiniteEnabled || world.System<HeroRestSystem>() is { IsSafe: false } ? "" : heroes.Carrier?.Key ?? "";

    public float ShareForCarriers => Carrier.Length == 0 ? 0
        : ((IsCarrierComing ? BigDouble.Min(CurrentCargo, HeroModel!.LoadForCarriers) : HeroModel!.LoadForCarriers) / TotalCargo).ToFloatUnsafe();

    public bool IsCarrierComing => Carrier.Length > 0 && world.System<BotDeliveryStateSystem>() is { IsAnyComing: true };

    public bool IsBettered => bettered.Value > 0 && guidance.Call == HomeCall.None;

    public WidgetState PlayerHeroCurrencies => carried.State;

    public WidgetState FeastLoad => feast.State;

    public bool HasFeastLoad => FeastKey is not null;

    /// <summary>The first of them.</summary>
    string? FeastKey => HeroModel?.CurrentCurrencies.Keys.FirstOrDefault(key => currencies.Get(key) is { IsEvent: true, Def.comesWith: null } && BuyerOf(key) is null);

    public Action? AttackBlockedByCargo { get; set; }

    public bool IsBoosterCargoInfiniteEnabled
    {
        get
        {
            foreach (var booster in boosters.Values)
                if (booster is { IsActivated: true, Effect: BoosterEffects.Cargo, CargoCapacity: > Endless })
                    return true;
            return false;
        }
    }

    public void TellOfRoom()
    {
        if (HeroModel is not { } hero) return;
        if (hero.CurrentCurrencies.Keys.Any(key => BuyerOf(key) is null))
        {
            world.System<PlayerNavAidSystem>().LeadHome();
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.CARGO_SELL, LocalizationService.Localize(finder.Home)));
            return;
        }

        if (IsBoosterCargoInfiniteEnabled) return;
        var parts = DescribeRoom();
        world.PublishNextFrame(parts.Contains('+', StringComparison.Ordinal) ? new UINotificationMessageEventData(UiConstants.Messages.CARGO_ABOUT, BigString.ToString(TotalCargo), parts)
            : new UINotificationMessageEventData(UiConstants.Messages.CARGO_ROOM, BigString.ToString(TotalCargo)));
    }

    public void TellOfCarrier() => world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.CARRIER_ABOUT));

    protected override void InitState()
    {
        world.Events<HeroAttackBlockedByCargoEvent>().Subscribe(Lifetime, Warn);
        world.Events<UnitLetGoEvent>().Subscribe(Lifetime, _ => SayBettered().Forget());
    }

    async Task SayBettered()
    {
        bettered.Value++;
        world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.CARGO_SWAPPED));
        await Wait.Seconds(SecondsOfBettered);
        if (!Lifetime.IsEnded) bettered.Value--;
    }

    void Warn(ReadOnlySpan<HeroAttackBlockedByCargoEvent> batch)
    {
        var now = Clock.UnscaledTime;
        if (now < lastAttackBlockedByCargoTime + SecondsBetweenWarnings) return;
        foreach (var blocked in batch)
        {
            if (blocked.heroKey != HeroModel?.Key) continue;
            lastAttackBlockedByCargoTime = now;
            AttackBlockedByCargo?.Invoke();
            return;
        }
    }

    /// <summary>As one would add it up: "10 + 24 Nest + 6 Costumes". What only multiplies stands last, with all that it brings.</summary>
    string DescribeRoom()
    {
        var (parts, rest, factors) = (new List<string>(), TotalCargo, new List<string>());
        foreach (var source in HeroModel!.TaggedBoosts.CreateDetails(HeroParameter.CargoCapacity, BoostTag.None).Enumerate().GroupBy(static part => (IsAdded: part.type == BoostType.Additive, Name: NameOf(part.info))))
        {
            if (!source.Key.IsAdded)
            {
                factors.Add(source.Key.Name);
                continue;
            }

            var room = HeroParameter.CargoCapacity.Whole(source.Aggregate(BigDouble.Zero, static (sum, part) => sum + part.value));
            rest -= room;
            if (room > BigDouble.Zero) parts.Add($"{BigString.ToString(room)} {source.Key.Name}".TrimEnd());
        }

        if (rest > BigDouble.Zero && factors.Count > 0) parts.Add($"{BigString.ToString(rest)} {string.Join(", ", factors)}");
        return string.Join(" + ", parts);

        static string NameOf(BoostInfo info) => info == BoostInfos.Initial ? "" : LocalizationService.Localize(info.localizationKey == BoostInfos.LEVEL_BONUS ? info.category![BoostInfos.CONSTRUCTION.Length..] : info.localizationKey ?? "", "");
    }

    Widget BuildCarried()
    {
        var carried = HeroModel?.CurrentCurrencies ?? [];
        var all = carried.Where(load => load.Key != FeastKey && !IsUnheard(load.Key) && (currencies.Get(load.Key).Def.comesWith is not { } other || !carried.ContainsKey(other))).ToList();
        var shown = all.Count <= UsualPerRow || unfolded.Value > 0 ? all : [.. all.Where(load => IsWanted(load.Key)).Take(UsualPerRow).DefaultIfEmpty(all[0])];
        var loads = shown.Select((load, i) => BuildLoad(load.Key, load.Value, i + 1 < shown.Count && BuyerOf(shown[i + 1].Key) == BuyerOf(load.Key))).ToList();
        if (shown.Count < all.Count)
        {
            var rest = new PopupButtonWidget("") { ViewReference = UiConstants.Views.MainMenu.CargoRestView, Amount = $"+{all.Count - shown.Count}", OnClick = () => Unfold().Forget() };
            return new RowWidget { Children = [.. loads, rest], MainAlignment = Alignment.Center, CrossAlignment = Alignment.Start, Gap = 12 };
        }

        return new GridFlowWidget
        {
            Children = loads,
            MostPerLine = Math.Max((shown.Count + Rows - 1) / Rows, UsualPerRow),
            CrossAlignment = Alignment.Center,
            MainSize = AxisSize.Greatest,
            CrossSize = AxisSize.Greatest,
            Gap = new(12, 8),
        };
    }

    async Task Unfold()
    {
        unfolded.Value++;
        await Wait.Seconds(SecondsUnfolded);
        if (!Lifetime.IsEnded) unfolded.Value--;
    }

    /// <summary>It is the money of this land, or his goal or a quest asks for it.</summary>
    bool IsWanted(string key) => key == guidance.Needed || currencies.Get(key).HasCounter(HeroModel, isInWinter.Value) || GoalOf(key) is not null;

    /// <summary>Who takes it. Null: home does.</summary>
    string? BuyerOf(string key) => currencies.Get(key).SaleConstruction is { } buyer && buyer != ConstructionModel.HomeKey ? buyer : null;

    /// <summary>The quest's goal to which it belongs. Null: it is money.</summary>
    QuestGoalModel.GoalModel? GoalOf(string key) => !currencies.Get(key).IsQuestCategory ? null
        : quests.AllValues.Where(static quest => !quest.IsFinished).SelectMany(quest => goals.Get(quest.QuestKey).Goals).FirstOrDefault(goal => goal.Type == GoalType.Currency && goal.Key == key);

    /// <summary>It is for a quest of which he has read nothing yet. Of the rocket he knows.</summary>
    bool IsUnheard(string key) => GoalOf(key) is { QuestKey: var quest } && quests.Get(quest) is { SeenInUI: false, IsPart: false };

    /// <summary>What isn't sold at home shows who takes it, the last one for all that go there.</summary>
    Widget BuildLoad(string key, BigDouble amount, bool isFollowed, string view = UiConstants.Views.MainMenu.CargoLoadView)
    {
        var goal = GoalOf(key);
        var load = new CurrencyCompactWidget(key, goal?.CurrentAmountWithCargo ?? amount, PlayerCargoCurrenciesRegistry)
        {
            Key = key,
            Wanted = goal?.TargetAmount ?? 0,
            ViewReference = view,
            OnTap = () => world.PublishNextFrame(new UINotificationMessageEventData(CurrencyState.About + (BuyerOf(key) is { } taker && goal is { HasEnoughWithCargo: true } ? taker : key))),
        };
        return BuyerOf(key) is { } buyer && !isFollowed
            ? new RowWidget { Children = [load, new IconWidget(buyer) { View = UiConstants.Views.MainMenu.CargoBuyerView, Size = WidgetSize.Fixed(110, 60) }], CrossAlignment = Alignment.Center, Gap = 10, Key = $"{key} for {buyer}" }
            : load;
    }
}

public sealed class MainMenuCargoView : AutoView<IMainMenuCargoState>
{
    public ViewPanel currencies = new(), feast = new();
    public Element bar = null!, carrier = null!, coming = null!;

    Element hold = null!;
    BigDouble shownCargo, shownRoom;
    SeenThrough seenThrough = null!;

    protected override AutoViewEventBinding[] Events => [this.EventInvoker("on_attack_blocked_by_cargo", warn => State.AttackBlockedByCargo = warn), this.Event("tell_of_room", () => State.TellOfRoom()), this.Event("tell_of_carrier", () => State.TellOfCarrier())];

    protected override void Awake()
    {
        base.Awake();
        hold = Element.Find("Hold")!;
        seenThrough = new(Element, isSolid: true);
    }

    protected override void Render()
    {
        base.Render();
        currencies.Render(State.PlayerHeroCurrencies);
        feast.Render(State.FeastLoad);
        carrier.at = carrier.at with { X = (State.ShareForCarriers - 0.5f) * bar.width!.Value.Units };
        carrier.ChangeLook();
        if (State.CurrentCargo > shownCargo) Element.SetTrigger("caught");
        if (State.TotalCargo > shownRoom && shownRoom > 0) Element.SetTrigger("enlarged");
        (shownCargo, shownRoom) = (State.CurrentCargo, State.TotalCargo);
    }

    protected override void Update()
    {
        coming.Opacity = UINotificationMessageView.Read is null || UINotificationMessageView.IsAtTop ? 1 : 0; // it would lie on the news
        seenThrough.Update(hold.ToCanvas(default), hold.ToCanvas(new(hold.Bounds.Width, hold.Bounds.Height)) with { Y = ScreenLayers.Size.Y });
    }
}
