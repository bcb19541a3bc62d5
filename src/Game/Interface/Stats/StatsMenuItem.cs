namespace Grellix.Game;

/// <summary>One value of the statistics. A tap tells what it is made of.</summary>
public interface IStatsMenuItemState : IViewState
{
    /// <summary>"Value" or "Percent".</summary>
    string StatOutputType { get; }

    string StatKey { get; }

    string? LocalizationKey { get; }

    /// <summary>Names its picture.</summary>
    string ParameterKey { get; }

    /// <summary>Names the text around the number: "3 a minute".</summary>
    string UnitKey { get; }

    BigDouble StatValue { get; }

    /// <summary>What comes on top of it for a while, or what is missing of it while the creature is tiny.</summary>
    BigDouble ForNow { get; }

    /// <summary>Whether there is anything to tell.</summary>
    bool HasDetails { get; }

    void ShowDetails();
}

public sealed class StatsMenuItemView : AutoView<IStatsMenuItemState>
{
    /// <summary>From here on one reads the factor. Of the pay one always does: that is what upgrades and medals raise.</summary>
    const int LargeShare = 10;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("stat_value_percent", () => State.StatValue * 100),
        this.Variable("is_factor", () => State.ParameterKey == nameof(HeroParameter.UnitCostPercent) || State.StatValue >= LargeShare),
        this.Variable("times", () => BigString.ToString(1 + State.StatValue)),
        this.Variable("for_now_percent", () => State.ForNow * 100),
        this.Variable("slows_down", () => State.StatKey == nameof(HeroParameter.UnitSlowdownPercent)),
        this.Variable("stat_localization_key", () => State.LocalizationKey),
    ];

    protected override AutoViewEventBinding[] Events => [this.Event("show_details", () => State.ShowDetails())];
}

/// <summary>What all rows have in common that show a value with its modifiers.</summary>
public abstract class StatsMenuBoostItemState<TWidget>(World world) : ViewState<TWidget>, IStatsMenuItemState where TWidget : Widget
{
    public override string View => UiConstants.Views.Stats.StatsMenuItemView;

    public virtual string StatOutputType => OutputType.ToString();

    public virtual string StatKey => ParameterKey;

    public virtual string? LocalizationKey => StatKey;

    public abstract string ParameterKey { get; }

    public virtual string UnitKey => ParameterKey;

    public abstract BigDouble StatValue { get; }

    public virtual BigDouble ForNow => BigDouble.Zero;

    public bool HasDetails => true;

    protected abstract BoostOutputType OutputType { get; }

    protected abstract BoostDetails Details { get; }

    public void ShowDetails() => world.InitiateFlowOfTap(new ShowBoostDetailsFlow($"STAT_{LocalizationKey}", Details, OutputType)).Forget();
}

/// <summary>A number without modifiers.</summary>
/// <param name="LocalizationKey">What it is called.</param>
/// <param name="ValueParameter">The number.</param>
/// <param name="StatKey">Its picture.</param>
public sealed record GenericStatsItemWidget(string LocalizationKey, BigDouble ValueParameter, string StatKey) : Widget;

public sealed class GenericStatsItemState : ViewState<GenericStatsItemWidget>, IStatsMenuItemState
{
    public override string View => UiConstants.Views.Stats.StatsMenuItemView;

    public string StatOutputType => nameof(BoostOutputType.Value);

    public string StatKey => Widget.StatKey;

    public string LocalizationKey => Widget.LocalizationKey;

    public string ParameterKey => Widget.StatKey;

    public string UnitKey => Widget.LocalizationKey;

    public BigDouble StatValue => Widget.ValueParameter;

    public BigDouble ForNow => BigDouble.Zero;

    public bool HasDetails => false;

    public void ShowDetails()
    {
    }
}

public sealed record StatsMenuHeroParameterItemWidget(string HeroGuid, HeroParameter HeroParameter, BoostTag Tag, string? LocalizationKey) : Widget;

public sealed class StatsMenuHeroParameterItemState(HeroesModel heroes, World world) : StatsMenuBoostItemState<StatsMenuHeroParameterItemWidget>(world)
{
    public override string StatKey => Widget.Tag.IsNone ? ParameterKey : $"{ParameterKey}_{Widget.Tag}";

    public override string LocalizationKey => Widget.LocalizationKey ?? StatKey;

    public override string StatOutputType => Widget.HeroParameter.IsShare() || Natural > BigDouble.Zero ? nameof(BoostOutputType.Percent) : base.StatOutputType;

    public override string ParameterKey => Widget.HeroParameter.ToString();

    /// <summary>Without boosters and cold, and as if the creature were nowhere tiny, as upgrades count it: both say the same number.</summary>
    public override BigDouble StatValue => Natural > BigDouble.Zero ? Hero.LastingBoosts.Get(Widget.HeroParameter, Widget.Tag) / Natural - 1 : OutputType == BoostOutputType.Value
        ? Widget.HeroParameter.Whole(Hero.LastingBoosts.Get(Widget.HeroParameter, Widget.Tag)) : Whole;

    /// <summary>What the cold takes is said by the thermometer.</summary>
    public override BigDouble ForNow => string.IsNullOrEmpty(Hero.BiomKey) ? BigDouble.Max(Whole - StatValue, BigDouble.Zero) : Whole - StatValue;

    protected override BoostOutputType OutputType => Hero.Boosts.GetOutputType(Widget.HeroParameter);

    protected override BoostDetails Details => Hero.TaggedBoosts.CreateDetails(Widget.HeroParameter, Widget.Tag) is var own && Coins == BigDouble.Zero ? own
        : new BoostDetails(own.Lifetime, () => own.Enumerate().Append(new(BoostType.MultiplicativePercent, Coins, new BoostInfo(null, $"STAT_{HeroParameter.BonusMoneyPercent}", null))));

    /// <summary>Of what upgrades count in per cent: what the creature has of it without any. Else nothing.</summary>
    BigDouble Natural => Widget.HeroParameter == HeroParameter.CatchingSpeed ? Hero.Def.baseCatchingSpeed : BigDouble.Zero;

    BigDouble Whole => Natural > BigDouble.Zero ? Hero.GetParameterValue(Widget.HeroParameter, Widget.Tag) / Natural - 1 : Widget.HeroParameter.Whole(Hero.GetParameterValue(Widget.HeroParameter, Widget.Tag)) is var own && Coins == BigDouble.Zero ? own : (1 + own) * (1 + Coins) - 1;

    /// <summary>What Coins add to the line for pay.</summary>
    BigDouble Coins => Widget.HeroParameter == HeroParameter.UnitCostPercent && Widget.Tag.IsNone ? Hero.CoinsOnPay : BigDouble.Zero;

    HeroModel Hero => heroes.GetByGuid(Widget.HeroGuid);
}

public sealed record StatsMenuMineParameterItemWidget(string MineKey, MineParameter MineParameter) : Widget;

public sealed class StatsMenuMineParameterItemState(MinesModel mines, World world) : StatsMenuBoostItemState<StatsMenuMineParameterItemWidget>(world)
{
    public override string ParameterKey => Widget.MineParameter.ToString();

    public override string UnitKey => Widget.MineParameter == MineParameter.Rate ? $"{ParameterKey}_{Mine.Def.rateType}" : ParameterKey;

    public override BigDouble StatValue => Boosts.GetValue(Widget.MineParameter);

    protected override BoostOutputType OutputType => Boosts.GetOutputType(Widget.MineParameter);

    protected override BoostDetails Details => Boosts.CreateDetails(Widget.MineParameter);

    BoostCollection<MineParameter> Boosts => Mine.Boosts;

    MineModel Mine => mines.Get(Widget.MineKey);
}

public sealed record StatsMenuFreezeParameterItemWidget(string FreezeKey, FreezeStateParameter FreezeParameter) : Widget;

public sealed class StatsMenuFreezeParameterItemState(FreezeStatesModel states, World world) : StatsMenuBoostItemState<StatsMenuFreezeParameterItemWidget>(world)
{
    public override string ParameterKey => Widget.FreezeParameter.ToString();

    public override BigDouble StatValue => Freeze.GetParameterValue(Widget.FreezeParameter);

    protected override BoostOutputType OutputType => Freeze.Boosts.GetOutputType(Widget.FreezeParameter);

    protected override BoostDetails Details => Freeze.Boosts.CreateDetails(Widget.FreezeParameter);

    FreezeStateModel Freeze => states.Get(Widget.FreezeKey);
}

/// <summary>The same for the values of animals. No list holds it.</summary>
public sealed record StatsMenuUnitParameterItemWidget(string UnitKey, UnitParameter UnitParameter) : Widget;

public sealed class StatsMenuUnitParameterItemState(World world, UnitsModel units) : StatsMenuBoostItemState<StatsMenuUnitParameterItemWidget>(world)
{
    public override string ParameterKey => Widget.UnitParameter.ToString();

    public override BigDouble StatValue => Boosts.GetValue(Widget.UnitParameter);

    protected override BoostOutputType OutputType => Boosts.GetOutputType(Widget.UnitParameter);

    protected override BoostDetails Details => Boosts.CreateDetails(Widget.UnitParameter);

    BoostCollection<UnitParameter> Boosts => units.Get(Widget.UnitKey).Boosts;
}
