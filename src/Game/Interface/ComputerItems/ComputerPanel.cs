/*
 * Shows a computer's parts beside the ones a draw has brought, and lets the player draw, keep or
 * take. The states look the parts up in ComputerItemsModel or get their values from the widget,
 * and the views bind to the state interfaces. Taps only start flows; the runner of a draw writes
 * Step, Prev, Current, AnimationTime and the rolling flags into the items. From those flags
 * ComputerState picks a roulette or a comparison card for each part, and ComputerItemRouletteView
 * moves the two cards of a roulette in time with the runner.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>The parts of a computer as they are, and the new ones that chance has drawn.</summary>
public sealed record ComputerWidget(string ConstructionKey) : Widget;

public interface IComputerState : IViewState
{
    BigDouble PriceAmount { get; }

    string PriceCurrency { get; }

    bool CanRoll { get; }

    bool CanRollByTime { get; }

    /// <summary>New parts wait for the choice.</summary>
    bool HasNewPc { get; }

    bool IsRolling { get; }

    int CurrentLevel { get; }

    int NewLevel { get; }

    int ConstructionLevel { get; }

    int SecondsLeft { get; }

    /// <summary>No draw could bring better parts.</summary>
    bool IsBest { get; }

    WidgetState CurrentPCState { get; }

    WidgetState NewPcState { get; }

    /// <summary>What a new part of that rarity gives, whichever it is.</summary>
    BigDouble GainOf(ComputerItemRarity rarity);

    void OnReroll();

    void OnKeepOld();

    void OnTakeNew();
}

public sealed class ComputerState : ViewState<ComputerWidget>, IComputerState
{
    readonly ComputerItemsModel computerItems;
    readonly CurrenciesModel currencies;
    readonly ConstructionsModel constructions;
    readonly World world;
    readonly ChildHolder currentPC, newPC;

    public ComputerState(ComputerItemsModel computerItems, CurrenciesModel currencies, ConstructionsModel constructions, World world)
    {
        (this.computerItems, this.currencies, this.constructions, this.world) = (computerItems, currencies, constructions, world);
        (currentPC, newPC) = (Child(() => new ComputerItemsWidget(Widget.ConstructionKey)), Child(BuildNewPC));
    }

    public override string View => UiConstants.Views.Computer.ComputerView;

    public BigDouble PriceAmount => ConstructionModel.RollPrice;

    public string PriceCurrency => ConstructionModel.RollCurrency;

    public bool CanRoll => computerItems.CanRoll(ConstructionModel, currencies);

    /// <summary>
    /// Each part has to be ready, while for HasNewPc and IsRolling one part is enough.
    /// </summary>
    public bool CanRollByTime => Items.TrueForAll(static item => item.CanRollByTime);

    public bool HasNewPc => Items.Exists(static item => item.HasNew);

    /// <summary>
    /// Stays true until the whole draw is over: the runner clears IsRolling of its parts together
    /// at the end, though their reels stop one after another.
    /// </summary>
    public bool IsRolling => Items.Exists(static item => item.IsRolling);

    /// <summary>
    /// The first part speaks for the computer here, in NewLevel and in GainOf, so an empty list
    /// would throw.
    /// </summary>
    public int CurrentLevel => Items[0].Lvl;

    public int NewLevel => Items[0].NewLvl;

    public int ConstructionLevel => ConstructionModel.Lvl;

    /// <summary>
    /// The slowest part decides: with 30 and 90 seconds left it is 90. Max throws on an empty list.
    /// </summary>
    public int SecondsLeft => Items.Max(static item => item.SecondsLeft);

    /// <summary>
    /// Rarity alone isn't enough: a Legendary part of level 3 in a construction of level 4 still
    /// leaves something to draw for.
    /// </summary>
    public bool IsBest => Items.TrueForAll(item => item.Rarity == (int)ComputerItemRarity.Legendary && item.Lvl >= ConstructionLevel);

    public WidgetState CurrentPCState => currentPC.State;

    public WidgetState NewPcState => newPC.State;

    public BigDouble GainOf(ComputerItemRarity rarity) => Items[0].BoostValueOf(ConstructionLevel, rarity);

    ConstructionModel ConstructionModel => constructions.Get(Widget.ConstructionKey);

    List<ComputerItemModel> Items => computerItems.GetByConstruction(Widget.ConstructionKey);

    public void OnReroll()
    {
        // Two draws at once would write the same reel fields of the items. The runner starts the
        // reels in the order of these keys, on a first draw 0.7 seconds apart: at 0, 0.7 and 1.4
        // for three parts. It throws if a price can't be paid, so CanRoll is asked first.
        if (CanRoll && !IsRolling) world.InitiateFlowOfTap(new RollComputerItemsFlow([.. Items.Select(static item => item.Key)], PriceAmount, PriceCurrency)).Forget();
    }

    public void OnKeepOld() => world.InitiateFlowOfTap(new KeepOldComputerItemsFlow(Widget.ConstructionKey)).Forget();

    public void OnTakeNew() => world.InitiateFlowOfTap(new TakeNewComputerItemsFlow(Widget.ConstructionKey)).Forget();

    ColumnWidget BuildNewPC()
    {
        // Read once, so that the cards of one build agree. A part that has nothing drawn, or is
        // being drawn, gets the roulette. If only the second of three is drawn again, it alone
        // turns, and the other two cards learn from isRolling that a draw is running.
        var isRolling = IsRolling;
        return new ColumnWidget
        {
            Children = [.. Items.Select(item => (Widget)(!item.HasNew || item.IsRolling ? new ComputerRouletteWidget(item.Key) : new ComputerRerollItemWidget(item.Key, isRolling)))],
            CrossAlignment = Alignment.Center,
            MainAlignment = Alignment.Center,
            Gap = 14,
        };
    }
}

/// <summary>
/// Variable names are in lower case, as in chance_legendary and gain_legendary. The index in
/// Probabilities is cast to the rarity, so that table has to keep the order of the enum's numbers.
/// </summary>
public sealed class ComputerView : AutoView<IComputerState>
{
    public ViewPanel currentPCPanel = new(), newPCPanel = new();

    /// <summary>Beside the state's own values: how likely each rarity is, and what it gives.</summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        .. RollComputerItemsCommandHandler.Probabilities.Select((chance, rarity) => this.Variable($"chance_{(ComputerItemRarity)rarity}".ToLowerInvariant(), () => (int)chance, (int)chance)),
        .. Enum.GetValues<ComputerItemRarity>().Select(rarity => this.Variable($"gain_{rarity}".ToLowerInvariant(), () => State.GainOf(rarity), 10 + 4 * (int)rarity)),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("on_reroll", () => State.OnReroll()),
        this.Event("on_keep_old", () => State.OnKeepOld()),
        this.Event("on_take_new", () => State.OnTakeNew()),
    ];
}

/// <summary>All parts as they are.</summary>
public sealed record ComputerItemsWidget(string ConstructionKey) : Widget;

public sealed class ComputerItemsState(ComputerItemsModel computerItems) : BuildState<ComputerItemsWidget>
{
    /// <summary>
    /// Rarity and value are copied into the widget, and the card's state reads nothing else. So a
    /// changed part shows only when this builds again.
    /// </summary>
    protected override Widget Build(BuildContext context) => new GridFlowWidget
    {
        Children =
        [
            .. computerItems.GetByConstruction(Widget.ConstructionKey)
                .Select(static item => new ComputerItemStatWidget(item.Key, (ComputerItemRarity)item.Rarity, item.CurrentBoostValue) { Key = item.Key }),
        ],
        MostPerLine = 2,
        MainAlignment = Alignment.Center,
        Gap = new Vector2(16),
    };
}

/// <summary>A part as it is.</summary>
public sealed record ComputerItemStatWidget(string ItemKey, ComputerItemRarity ItemRarity, BigDouble CurrentValue) : Widget;

public interface IComputerItemStatState : IViewState
{
    string ItemKey { get; }

    string Rarity { get; }

    BigDouble CurrentValue { get; }
}

public sealed class ComputerItemStatState : ViewState<ComputerItemStatWidget>, IComputerItemStatState
{
    public override string View => UiConstants.Views.Computer.ComputerItemStatView;

    public string ItemKey => Widget.ItemKey;

    public string Rarity => Widget.ItemRarity.ToString();

    public BigDouble CurrentValue => Widget.CurrentValue;
}

public sealed class ComputerItemStatView : AutoView<IComputerItemStatState>;

/// <summary>A part alone, wherever one is shown.</summary>
public sealed record ComputerItemWidget(string ItemKey, ComputerItemRarity ItemRarity, BigDouble CurrentValue) : Widget;

public interface IComputerItemState : IViewState
{
    string ItemKey { get; }

    string Rarity { get; }
}

public sealed class ComputerItemState : ViewState<ComputerItemWidget>, IComputerItemState
{
    public override string View => UiConstants.Views.Computer.ComputerItemView;

    public string ItemKey => Widget.ItemKey;

    public string Rarity => Widget.ItemRarity.ToString();
}

public sealed class ComputerItemView : AutoView<IComputerItemState>;

/// <summary>A part that was drawn, beside what it would replace.</summary>
/// <param name="ItemKey">Its slot.</param>
/// <param name="IsRolling">Another part of the same computer is being drawn.</param>
public sealed record ComputerRerollItemWidget(string ItemKey, bool IsRolling) : Widget;

public interface IComputerRerollItemState : IViewState
{
    string ItemKey { get; }

    string Rarity { get; }

    /// <summary>No draw could bring a better one.</summary>
    bool IsBest { get; }

    /// <summary>"Better", "Worse" or "Same".</summary>
    string Style { get; }

    /// <summary>Of the part in the slot.</summary>
    BigDouble OldValue { get; }

    /// <summary>Of the part that was drawn.</summary>
    BigDouble CurrentValue { get; }

    /// <summary>It raises what each catch pays.</summary>
    bool IsForPay { get; }

    /// <summary>All that each catch pays with the part in the slot, and with the one that was drawn. Empty: they are about something else.</summary>
    string Pay { get; }

    string NewPay { get; }

    BigDouble PriceAmount { get; }

    string PriceCurrency { get; }

    /// <summary>The best of so many draws counts.</summary>
    int Draws { get; }

    bool CanReroll { get; }

    bool AnyItemRolling { get; }

    void OnReroll();
}

public sealed class ComputerRerollItemState(ComputerItemsModel computerItems, HeroesModel heroes, World world) : ViewState<ComputerRerollItemWidget>, IComputerRerollItemState
{
    public override string View => UiConstants.Views.Computer.ComputerRerollItemView;

    public string ItemKey => Model.Key;

    public string Rarity => ((ComputerItemRarity)Model.NewRarity).ToString();

    /// <summary>
    /// Looks at the drawn part's rarity alone; ComputerState.IsBest looks at the parts in the slots
    /// and asks for their level too.
    /// </summary>
    public bool IsBest => Model.NewRarity == (int)ComputerItemRarity.Legendary;

    /// <summary>
    /// The boost values decide, not the rarities: 12 in the slot against 15 drawn is Better, 15
    /// against 12 is Worse, equal values are Same.
    /// </summary>
    public string Style => Model.CurrentBoostValue > Model.NewBoostValue ? "Worse" : Model.CurrentBoostValue < Model.NewBoostValue ? "Better" : "Same";

    public BigDouble OldValue => Model.CurrentBoostValue;

    public BigDouble CurrentValue => Model.NewBoostValue;

    public bool IsForPay => PayChange is not null;

    public string Pay => PayChange is { } change ? GainTexts.PayOf(change).Now : "";

    public string NewPay => PayChange is { } change ? GainTexts.PayOf(change).Next : "";

    /// <summary>
    /// Null means that pay doesn't matter here: the part's upgrade has no unitCost, or the location
    /// has no player's hero. IsForPay, Pay and NewPay all rest on this, so they agree.
    /// </summary>
    HeroChange? PayChange
    {
        get
        {
            if (Model.Def.heroUpgrade?.unitCost is null || heroes.LocationPlayerOrNone is not { } hero) return null;
            var value = hero.ShownValue(HeroParameter.UnitCostPercent);
            // ValueAfter gets OldValue as what goes and CurrentValue, which is the drawn part's,
            // as what comes. RestOfPay goes along so that the texts can give the whole pay.
            return new HeroChange(HeroParameter.UnitCostPercent, value.Value, value.ValueAfter(Model.BoostInfo.BoostType, OldValue, CurrentValue)) { RestOfPay = hero.RestOfPay(HeroParameter.UnitCostPercent) };
        }
    }

    public BigDouble PriceAmount => Model.PriceAmount;

    public string PriceCurrency => Model.PriceCurrency;

    public int Draws => Model.RollProgress;

    public bool CanReroll => Model.CanRoll;

    /// <summary>
    /// Comes from the parent, because this card's own model can't tell: the parent shows the card
    /// only for a part that isn't rolling itself.
    /// </summary>
    public bool AnyItemRolling => Widget.IsRolling;

    ComputerItemModel Model => computerItems.Get(Widget.ItemKey);

    public void OnReroll()
    {
        // Only a drawn part that waits can be drawn again by itself. As the only key its reel
        // starts without delay, and since HasNew is true the runner shortens the spin from 2.2
        // seconds to 0.35 of that, 0.77.
        if (CanReroll && Model is { HasNew: true, IsRolling: false }) world.InitiateFlowOfTap(new RollComputerItemsFlow([ItemKey], PriceAmount, PriceCurrency)).Forget();
    }
}

public sealed class ComputerRerollItemView : AutoView<IComputerRerollItemState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("on_reroll", () => State.OnReroll())];
}

/// <summary>A part that is being drawn: its rarities pass by, and one stays.</summary>
public sealed record ComputerRouletteWidget(string ItemKey) : Widget;

public interface IComputerRouletteState : IViewState
{
    WidgetState RouletteState { get; }
}

public sealed class ComputerRouletteState : ViewState<ComputerRouletteWidget>, IComputerRouletteState
{
    readonly ComputerItemsModel computerItems;
    readonly ChildHolder roulette;

    public ComputerRouletteState(ComputerItemsModel computerItems)
    {
        this.computerItems = computerItems;
        // The cards swap roles whenever the runner flips Step. At Step 1 the first card comes with
        // rarity 1 while the second leaves with 0; then, at Step 0, the first leaves, still with
        // 1, and the second comes with 2. So a card keeps its face from coming to leaving.
        roulette = Child(() => new ZStackWidget { Children = [BuildCard(isPrev: Model.Step == 0), BuildCard(isPrev: Model.Step == 1)] });
    }

    public override string View => UiConstants.Views.Computer.ComputerRouletteView;

    public WidgetState RouletteState => roulette.State;

    ComputerItemModel Model => computerItems.Get(Widget.ItemKey);

    /// <summary>At each step one card leaves and the other one comes.</summary>
    ComputerItemRouletteWidget BuildCard(bool isPrev) => new(Model.Key, isPrev ? Model.Prev : Model.Current, Model.AnimationTime, isPrev, Model.IsRollingAnimation);
}

public sealed class ComputerRouletteView : AutoView<IComputerRouletteState>
{
    public ViewPanel roulettePanel = new();
}

/// <summary>One of the two cards that take turns.</summary>
public sealed record ComputerItemRouletteWidget(string ItemKey, ComputerItemRarity ItemRarity, float AnimationTime, bool IsPrev, bool IsRolling) : Widget;

public interface IComputerItemRouletteState : IViewState
{
    string ItemKey { get; }

    string Rarity { get; }

    float AnimationTime { get; }

    bool IsPrev { get; }

    bool IsRolling { get; }
}

public sealed class ComputerItemRouletteState : ViewState<ComputerItemRouletteWidget>, IComputerItemRouletteState
{
    public override string View => UiConstants.Views.Computer.ComputerItemRouletteView;

    public string ItemKey => Widget.ItemKey;

    public string Rarity => Widget.ItemRarity.ToString();

    public float AnimationTime => Widget.AnimationTime;

    public bool IsPrev => Widget.IsPrev;

    public bool IsRolling => Widget.IsRolling;
}

public sealed class ComputerItemRouletteView : AutoView<IComputerItemRouletteState>
{
    /// <summary>Where a card comes from, rests, and goes.</summary>
    public Vector2 startAnchoredPosition, midAnchoredPosition, endAnchoredPosition;

    protected override void Render()
    {
        base.Render();
        if (!State.IsRolling) return;
        // Without this the move of the step before could still be running and pull at the same
        // element.
        Tween.StopAll(Element);
        var (from, to) = State.IsPrev ? (midAnchoredPosition, endAnchoredPosition) : (startAnchoredPosition, midAnchoredPosition);
        // Sets the start before the tween's first step, or the card could be seen for a moment
        // where the last move left it.
        Move(from);
        // AnimationTime is what the runner waits after this step, so one move ends as the next
        // begins. If a tap cuts the wait short, the next Render stops this tween.
        Tween.Number(0, 1, State.AnimationTime, share => Move(Vector2.Lerp(from, to, share))).With(Curves.Linear).Of(Element);
    }

    void Move(Vector2 place)
    {
        Element.at = place;
        Element.ChangeLook();
    }
}
