using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a gate that opens for good: the level that opens it, or what must have been earned for it.</summary>
public sealed record GateWorldWidget(GateUiDynamicData Data) : Widget;

/// <summary>Each gate is called by its own name, if it has one.</summary>
static class GateTitles
{
    const string Any = "GATE_TITLE";

    /// <summary>The one that opens once enough quests are done.</summary>
    public const string Quests = "quests";

    public static string Of(string gate) => Known($"GATE_TITLE_{gate}") is { Length: > 0 } own ? own : Any;

    public static string Of(Entity gate)
    {
        var data = gate.Get<GateComponent>();
        return Of(data.isQuestGateUiResolved || data.isQuestCountGateUiResolved ? Quests : gate.TryGet<GateZoneComponent>(out var zone) ? zone.zoneKey : data.achieveKey ?? "");
    }

    /// <summary>The text of what it leads to. Empty: there is none.</summary>
    public static string BehindOf(string gate) => Known($"GATE_BEHIND_{gate}");

    static string Known(string text) => LocalizationService.HasKey(text, LocalizationService.LANG_EN) ? text : "";
}

public interface IGateWorldState : IOverWorldState
{
    string Title { get; }

    /// <summary>What lies behind it.</summary>
    string Behind { get; }

    /// <summary>A building's sign comes first.</summary>
    bool IsBesideSign { get; }

    /// <summary>It opens as soon as one may look. By then nothing is locked.</summary>
    bool IsReady { get; }

    /// <summary>The level that opens it. 0: something else does.</summary>
    int Level { get; }

    bool IsTutorial { get; }

    bool IsQuestGate { get; }

    WidgetState ConditionState { get; }

    /// <summary>How much of that the player has earned so far.</summary>
    BigDouble Earned { get; }

    BigDouble Needed { get; }

    /// <summary>What is missing, in the words of the line at the top.</summary>
    string ToEarn { get; }

    bool IsNewTutorialQuestComplete { get; }
}

public sealed class GateWorldState : ViewState<GateWorldWidget>, IGateWorldState
{
    const int LastStageBeforeGate = 4;

    readonly ChildHolder condition;

    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly ZoneLevelsModel zoneLevels = null!;
    [Inject] readonly CurrenciesModel currencies = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly StepFinder finder = null!;
    [Inject] readonly TutorialsModel tutorials = null!;
    [Inject] readonly LookupCollection<AchievementDef> achievements = null!;

    public GateWorldState() => condition = Child(BuildCondition);

    public override string View => UiConstants.Views.World.GateWorldView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public string Title => GateTitles.Of(Gate);

    public string Behind => GateTitles.BehindOf(Gate);

    public bool IsBesideSign => Context.IsBesideSign();

    public bool IsReady => Zone?.IsUnlocked == true;

    public int Level => Zone?.Level ?? (IsQuestGate ? 0 : locations.LevelOfAchievement(achievements, Widget.Data.AchieveKey) ?? 0);

    public bool IsTutorial => Widget.Data.IsTutorial;

    public bool IsQuestGate => Widget.Data.IsQuestGate;

    public WidgetState ConditionState => condition.State;

    public BigDouble Earned => Missing is { Key: { } key } ? Amounts.RoundDown(currencies.Get(key).TotalCollected) : BigDouble.Zero;

    public BigDouble Needed => Amounts.RoundUp(Missing.Value);

    /// <summary>Without what he carries, as in the line at the top. That is counted once it is sold.</summary>
    public string ToEarn => Missing is not { Key: { } key, Value: var total } ? "" : Amounts.MissingOf(total, key, currencies.Get(key).TotalCollected, heroes) is var missing && missing > BigDouble.Zero
        ? StepWording.SayToEarn(BigString.ToString(missing), key) : StepWording.SellAt(finder.Home);

    public bool IsNewTutorialQuestComplete => tutorials.CurrentTutorialModel?.CurrentStage > LastStageBeforeGate;

    string Gate => IsQuestGate ? GateTitles.Quests : Widget.Data.ZoneLevelKey ?? Widget.Data.AchieveKey;

    /// <summary>The first that isn't enough yet.</summary>
    KeyValuePair<string, BigDouble> Missing => Zone?.Cost.FirstOrDefault(cost => !currencies.Get(cost.Key).IsEnoughCollected(cost.Value)) ?? default;

    ZoneLevelModel? Zone => Widget.Data.ZoneLevelKey is { } key && zoneLevels.TryGet(key, out var zone) ? zone : null;

    Widget BuildCondition() => Zone is not { } zone ? new EmptyWidget() : new GridFlowWidget
    {
        Children = [.. zone.Cost.Select(static cost => new CurrencyCompactWidget(cost.Key, cost.Value, null) { IsPrice = true })],
        MostPerLine = 3,
    };
}

public sealed class GateWorldView : OverWorldView<IGateWorldState>
{
    /// <summary>Whoever has gone farther from the gate looks at something else, which its sign would cover.</summary>
    const float Beside = 22;

    public ViewPanel conditionPanel = new();

    protected override bool IsSign => true;

    protected override SignRank Rank => SignRank.Gate;

    protected override bool GoesWithThing => true;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("is_new_tutorial_complete", () => State.IsNewTutorialQuestComplete)];

    protected override void Update()
    {
        base.Update();
        if (HasState && !Showing.IsViewAway && Vector3.Distance(World.Default.Get<HeroesModel>().LocationPlayer.Position, State.WorldPos) > Beside) Element.Opacity = 0;
    }
}

/// <summary>Over a gate that is opened for a while: its price and its time.</summary>
public sealed record GateTimerWorldWidget(GateTimerUiDynamicData Data) : Widget;

public interface IGateTimerWorldState : IOverWorldState
{
    string Title { get; }

    /// <summary>What lies behind it.</summary>
    string Behind { get; }

    /// <summary>So many of them live there.</summary>
    int Prey { get; }

    /// <summary>What all of them bring, so that one knows whether it is worth the price. With luck some pay double, and that counts, too.</summary>
    BigDouble Pay { get; }

    /// <summary>Seconds until it closes, or how long it will stay open.</summary>
    int Timer { get; }

    /// <summary>-1: no level is asked for.</summary>
    int Level { get; }

    bool IsUnlocked { get; }

    bool CanUnlock { get; }

    bool HasRequiredLevel { get; }

    bool IsVisible { get; }

    /// <summary>A building's sign comes first.</summary>
    bool IsBesideSign { get; }

    WidgetState Prices { get; }

    /// <summary>What it is paid with.</summary>
    string PriceKey { get; }

    /// <summary>How much of that he has, with his load.</summary>
    BigDouble Earned { get; }

    BigDouble Needed { get; }

    /// <summary>What is missing, with its name. Empty: nothing, or his load brings it.</summary>
    string ToGo { get; }

    /// <summary>He only has to sell his load.</summary>
    bool IsCarried { get; }

    /// <summary>Where he sells it.</summary>
    string Home { get; }

    void Open();

    /// <summary>Says who brings what is missing, as any grey price does.</summary>
    void SayMissing();
}

public sealed class GateTimerWorldState : ViewState<GateTimerWorldWidget>, IGateTimerWorldState
{
    const int NoLevel = -1;

    readonly ChildHolder prices;

    [Inject] readonly World world = null!;
    [Inject] readonly GateTimersModel gates = null!;
    [Inject] readonly LocationsModel locations = null!;
    [Inject] readonly LookupCollection<AchievementDef> achievements = null!;
    [Inject] readonly UnitZonesModel rings = null!;
    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly StepFinder finder = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    public GateTimerWorldState() => prices = Child(BuildPrices);

    public override string View => Model.WorldUiTemplate;

    public GateTimerModel Model => gates.Get(Widget.Data.GateKey);

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public string Title => GateTitles.Of(Model.Key);

    public string Behind => GateTitles.BehindOf(Model.Key);

    public int Prey => rings.AllValues.Where(ring => ring.UnitKey == Model.Def.prey).Sum(static ring => ring.Def.unitCount);

    public BigDouble Pay => Model.Def.prey is { } prey && units.Get(prey).PrimaryCurrency is { } pay ? Prey * pay.Amount * heroes.LocationPlayer.GetExtraCurrencyPercent(pay.Key) * (1 + BigDouble.Min(heroes.LocationPlayer.DoubleResourceChance, 1)) : BigDouble.Zero;

    public int Timer => (int)(Model.IsOpened ? Model.Timer : Model.BaseTimer);

    public int Level => locations.LevelOfAchievement(achievements, Model.Condition) ?? NoLevel;

    public bool IsUnlocked => Model.IsUnlocked;

    public bool CanUnlock => Model.CanUnlock;

    public bool HasRequiredLevel => Model.HasRequiredLevel;

    public bool IsVisible => !Model.IsOpened || !Model.IsInfinity;

    public bool IsBesideSign => Context.IsBesideSign();

    public WidgetState Prices => prices.State;

    public bool IsCarried => !Model.CanPay && ToGo.Length == 0;

    public string Home => LocalizationService.Localize(finder.Home);

    public string PriceKey => Model.Cost.Keys.FirstOrDefault() ?? "";

    public BigDouble Earned => Amounts.RoundDown(Needed - heroes.MissingOf(Needed, PriceKey, currencies.Get(PriceKey).Amount));

    public BigDouble Needed => Model.Cost.Values.FirstOrDefault();

    public string ToGo
    {
        get
        {
            foreach (var (key, price) in Model.Cost)
                if (Amounts.MissingOf(price, key, currencies.Get(key).Amount, heroes) is var missing && missing > BigDouble.Zero) return Amounts.Say(BigString.ToString(missing), key);
            return "";
        }
    }

    public void Open()
    {
        if (Model is { CanUnlock: true, IsUnlocked: false }) world.Execute(new UnlockGateTimerCommand(Model.Key));
    }

    public void SayMissing() => CostPrices.Buy(world, Model.Key, Model.Cost, null, withTopUp: true, saysMissing: true);

    Widget BuildPrices() => new GridFlowWidget
    {
        Children = [.. Model.Cost.Select(static cost => new CurrencyCompactWidget(cost.Key, cost.Value, null) { IsPrice = true })],
        MostPerLine = 2,
        CrossAlignment = Alignment.Start,
    };
}

public sealed class GateTimerWorldView : OverWorldView<IGateTimerWorldState>
{
    public ViewPanel pricesPanel = new();

    protected override bool IsInert => false;

    protected override SignRank Rank => SignRank.Gate;

    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", Open)];

    void Open()
    {
        if (State is { CanUnlock: false, IsUnlocked: false }) State.SayMissing();
        else State.Open();
    }
}

/// <summary>Over a gate that is opened for a while: its quest, if it has one, or else its price.</summary>
public sealed record GateConditionWorldWidget(GateTimerUiDynamicData Data) : Widget;

public sealed class GateConditionWorldState(GateTimersModel gates) : BuildState<GateConditionWorldWidget>
{
    protected override Widget Build(BuildContext place) =>
        gates.Get(Widget.Data.GateKey).QuestKey is null ? new GateTimerWorldWidget(Widget.Data) : new GateQuestWorldWidget(Widget.Data);
}

/// <summary>Says something about a gate.</summary>
public sealed record GateDescriptionWorldWidget(GateDescriptionUiDynamicData Data) : Widget;

public interface IGateDescriptionWorldState : IOverWorldState
{
    bool IsBesideSign { get; }

    string GateKey { get; }
}

public sealed class GateDescriptionWorldState : ViewState<GateDescriptionWorldWidget>, IGateDescriptionWorldState
{
    public override string View => UiConstants.Views.World.GateDescriptionWorldView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public bool IsBesideSign => Context.IsBesideSign();

    public string GateKey => Widget.Data.GateKey;
}

public sealed class GateDescriptionWorldView : OverWorldView<IGateDescriptionWorldState>
{
    protected override bool IsSign => true;

    protected override SignRank Rank => SignRank.Board;

    protected override bool GoesWithThing => true;

    /// <summary>A film speaks for itself.</summary>
    protected override void Update()
    {
        base.Update();
        if (Showing.IsFilm) Element.Opacity = 0;
    }
}

static class GateLevels
{
    /// <summary>The level that an achievement asks for, as the player counts. None if there is no such achievement.</summary>
    public static int? LevelOfAchievement(this LocationsModel locations, LookupCollection<AchievementDef> achievements, string key)
    {
        if (achievements.Items.Find(def => def.key == key) is not { } achievement) return null;
        return locations.Main.HasNewLevelSystem ? locations.Main.GetNewLevelForOldLevel(achievement.value) : achievement.value;
    }
}
