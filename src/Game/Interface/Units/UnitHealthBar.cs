using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a unit that is being caught: how far it is, how hard it will be, and what it pays.</summary>
public sealed record UnitHealthBarWidget(UnitHealthBarUiDynamicData Data) : Widget;

public interface IUnitHealthBarState : IOverWorldState
{
    /// <summary>How high it flies.</summary>
    float Feet { get; }

    BigDouble Health { get; }

    BigDouble MaxHealth { get; }

    BigDouble Armor { get; }

    BigDouble MaxArmor { get; }

    WidgetState Cost { get; }

    float RemainingCatchTimeSeconds { get; }

    float MaxCatchTimeSeconds { get; }

    /// <summary>How hard it is to catch; -1 if nothing is said about that.</summary>
    int LabelIndex { get; }

    /// <summary>Why it has just got away.</summary>
    SlipReason Slip { get; }

    /// <summary>The longer one stays with it, the slower it flees.</summary>
    bool Tires { get; }

    /// <summary>How near the player is to catching a prize, which takes several tries. 0: it is fresh, or no prize; 2: as good as caught.</summary>
    int Weariness { get; }

    /// <summary>Seconds until it is gone.</summary>
    int Lifetime { get; }

    bool SlowCatching { get; }

    bool VerySlowCatching { get; }

    bool VeryFastCatching { get; }

    bool HasTimer { get; }

    bool HasDrop { get; }

    /// <summary>Its bar is larger, so one sees in the middle of the fight how far it is.</summary>
    bool IsGiant { get; }
}

public sealed class UnitHealthBarState : ViewState<UnitHealthBarWidget>, IUnitHealthBarState
{
    const float SLOW_CATCHING_SECONDS = 400, VERY_SLOW_CATCHING_SECONDS = 3000, VERY_FAST_CATCHING_SECONDS = 0.5f;

    /// <summary>What is left of its health then.</summary>
    const double TIRED = 0.8, NEARLY_CAUGHT = 0.35;

    static readonly BigDouble never = BigDouble.Create(1, 100);

    readonly ChildHolder costState;
    readonly Computed<UnitModel?> unitModel;
    readonly Computed<HeroModel?> heroModel;
    readonly Computed<BigDouble> currentCatchTime;

    public UnitHealthBarState(UnitsModel units, HeroesModel heroes)
    {
        costState = Child(() => new UnitWorldCostWidget(Widget.Data.UnitKey, Widget.Data.ExtraCurrency));
        unitModel = new Computed<UnitModel?>(Lifetime, () => units.TryGet(Widget.Data.UnitKey, out var found) ? found : null);
        heroModel = new Computed<HeroModel?>(Lifetime, () => heroes.LocationPlayerOrNone);
        currentCatchTime = new Computed<BigDouble>(Lifetime, FindCurrentCatchTime);
    }

    /// <summary>Nothing is said about obstacles, nor about a unit that isn't configured.</summary>
    public override string? View => unitModel.Value is { IsObstacle: false } unit ? unit.HealthBarUiTemplateOverride ?? UiConstants.Views.World.UnitHealthBar : null;

    /// <summary>There is one as long as there is a view.</summary>
    public UnitModel UnitModel => unitModel.Value!;

    public HeroModel? HeroModel => heroModel.Value;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Widget.Data.Scale;

    public float Feet => Widget.Data.Feet;

    public BigDouble Health => Widget.Data.Health;

    public BigDouble MaxHealth => Widget.Data.MaxHealth;

    public BigDouble Armor => Widget.Data.Armor;

    public BigDouble MaxArmor => Widget.Data.MaxArmor;

    public WidgetState Cost => costState.State;

    public float RemainingCatchTimeSeconds => Widget.Data.RemainingCatchTime;

    public float MaxCatchTimeSeconds => Widget.Data.MaxCatchTime;

    public SlipReason Slip => Widget.Data.Slip;

    public bool Tires => UnitModel.Tires;

    public int Weariness => !UnitModel.IsPrize || UnitModel.IsGiant || Slip != SlipReason.None ? 0 : Widget.Data.Health < UnitModel.MaxHealth * NEARLY_CAUGHT ? 2 : Widget.Data.Health < UnitModel.MaxHealth * TIRED ? 1 : 0;

    public int LabelIndex => Slip != SlipReason.None ? -1 : UnitModel.ComplexityLabels?.FindIndex(label => label > CurrentCatchTime) ?? -1;

    int IUnitHealthBarState.Lifetime => (int)UnitModel.CurrentLifetime;

    public bool SlowCatching => CatchTime > SLOW_CATCHING_SECONDS;

    public bool VerySlowCatching => CatchTime > VERY_SLOW_CATCHING_SECONDS;

    public bool VeryFastCatching => CatchTime <= VERY_FAST_CATCHING_SECONDS;

    public bool HasTimer => UnitModel.HasLifetime;

    public bool HasDrop => UnitModel.HasDrop;

    public bool IsGiant => UnitModel.IsGiant;

    /// <summary>How many seconds the creature needs for one that is unhurt.</summary>
    public BigDouble CatchTime
    {
        get
        {
            if (HeroModel is not { } hero) return never;
            var speed = hero.CatchingSpeed * (1 + hero.GetExtraCatchingSpeedPercent(UnitModel.BoostTag)) * hero.MaxRods;
            return speed > BigDouble.Zero ? UnitModel.MaxHealth / speed : never;
        }
    }

    public BigDouble CurrentCatchTime => currentCatchTime.Value;

    BigDouble FindCurrentCatchTime()
    {
        var time = BigDouble.Max(CatchTime, UnitModel.MinCatchTimeSeconds);
        if (!UnitModel.HasMinCatchTimeDivider || HeroModel is not { } hero) return time;
        var divider = hero.GetMinCatchTimeDividerByUnitTag(UnitModel.BoostTag);
        return divider == BigDouble.Zero ? time : BigDouble.Max(UnitModel.MinTimeAfterDivider, time / divider);
    }
}

public sealed class UnitHealthBarView : OverWorldView<IUnitHealthBarState>
{
    public ViewPanel constPanel = new();

    protected override bool SparesFace => true;

    protected override float Feet => State.Feet;

    protected override bool KeepsApart => true;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("current_value", () => State.Armor > BigDouble.Zero ? State.Armor : State.Health, 10),
        this.Variable("max_value", () => State.Armor > BigDouble.Zero ? State.MaxArmor : State.MaxHealth, 100),
        this.Variable("slow_percent", () => SlowPercent),
        this.Variable("slip", () => (int)State.Slip),
        this.Variable("tires", () => State.Tires),
        this.Variable("weariness", () => State.Weariness),
    ];

    /// <summary>A bar that hardly moves says more in digits.</summary>
    string SlowPercent
    {
        get
        {
            if (!State.SlowCatching) return "";
            if (State.MaxHealth <= BigDouble.Zero) return "0";
            var share = BigDouble.Min(State.Health / State.MaxHealth, 1).ToFloatUnsafe();
            return (share * 100).ToString(State.VerySlowCatching ? "N2" : "N1", CultureInfo.InvariantCulture);
        }
    }

    protected override void Render()
    {
        base.Render();
        if (constPanel.Slot is not null) constPanel.Render(State.Cost); // a slim bar has no place for it
    }
}

/// <summary>What a catch pays the creature.</summary>
public sealed record UnitWorldCostWidget(string UnitKey, IReadOnlyDictionary<string, BigDouble>? ExtraCurrency) : Widget;

public sealed class UnitWorldCostState(UnitsModel units, HeroesModel heroes) : BuildState<UnitWorldCostWidget>
{
    protected override Widget Build(BuildContext context)
    {
        var hero = heroes.LocationPlayerOrNone;
        return new GridFlowWidget
        {
            Children =
            [
                .. units.Get(Widget.UnitKey).CurrentCost.Concat(Widget.ExtraCurrency ?? new Dictionary<string, BigDouble>()).Select(cost =>
                    new CurrencyCompactWidget(cost.Key, cost.Value * (hero?.GetExtraCurrencyPercent(cost.Key) ?? 1), null) { Alignment = CurrencyCompactWidget.Align.Left }),
            ],
            MostPerLine = 2,
            MainAlignment = Alignment.End,
            MainSize = AxisSize.Greatest,
            CrossSize = AxisSize.Greatest,
        };
    }
}
