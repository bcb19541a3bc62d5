using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a helper: what it carries.</summary>
public sealed record BotCargoWorldWidgetWidget(BotCargoUiDynamicData Data) : Widget;

public interface IBotCargoWorldViewState : IOverWorldState
{
    BigDouble CurrentCargo { get; }

    BigDouble CargoSize { get; }

    string HeroKey { get; }

    WidgetState CargoCurrency { get; }

    /// <summary>The player has caught what it carries.</summary>
    bool IsOwnCatch { get; }

    /// <summary>A carrier without work, to which the player has come. It has nothing to say while nobody fills his load.</summary>
    bool IsResting { get; }

    /// <summary>It comes as soon as the player carries so much.</summary>
    BigDouble ComesAt { get; }
}

public sealed class BotCargoWorldWidgetState : ViewState<BotCargoWorldWidgetWidget>, IBotCargoWorldViewState
{
    readonly HeroesModel heroes;
    readonly ChildHolder currencyState;

    public BotCargoWorldWidgetState(HeroesModel heroes)
    {
        this.heroes = heroes;
        currencyState = Child(() => new GridFlowWidget
        {
            Children = [.. Hero.CurrentCurrencies.Select(static carried => new CurrencyCompactWidget(carried.Key, carried.Value, null))],
            MostPerLine = 2,
            MainAlignment = Alignment.End,
            MainSize = AxisSize.Greatest,
            CrossSize = AxisSize.Greatest,
        });
    }

    public override string View => UiConstants.Views.World.BotCargoView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Hero.entity.IsAlive && Hero.entity.TryGet<ScaleComponent>(out var size) ? size.scale : 1;

    public BigDouble CurrentCargo => Hero.CurrentCargo;

    public BigDouble CargoSize => HeroParameter.CargoCapacity.Whole(Hero.CargoSize);

    public string HeroKey => Hero.Key;

    public WidgetState CargoCurrency => currencyState.State;

    public bool IsOwnCatch => Hero.BotBehaviour == BotBehaviour.Deliver;

    public bool IsResting => Widget.Data.IsResting && CurrentCargo <= BigDouble.Zero && ComesAt < MainMenuCargoState.Endless;

    public BigDouble ComesAt => heroes.LocationPlayer.LoadForCarriers;

    HeroModel Hero => heroes.GetByGuid(Widget.Data.BotHeroGuid);
}

public sealed class BotCargoWorldView : OverWorldView<IBotCargoWorldViewState>
{
    public ViewPanel currencyPanel = new();

    protected override bool SparesFace => true;

    protected override bool IsForSale => true;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("max_cargo", () => State.CargoSize, 10)];

    protected override void Render()
    {
        base.Render();
        currencyPanel.Render(State.CargoCurrency);
    }
}
