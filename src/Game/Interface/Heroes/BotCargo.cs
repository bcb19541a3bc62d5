using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a helper: what it carries.</summary>
public sealed record BotCargoWorldWidgetWidget(BotCargoUiDynamicData Data) : Widget;

public interface IBotCargoWorldViewState : IOverWorldState
{
    BigDouble CurrentCargo { get; }

    BigDouble CargoSize { get; }

    string HeroKey { get; }

    /// <summary>What that pays.</summary>
    string Worth { get; }

    /// <summary>The player has caught what it carries.</summary>
    bool IsOwnCatch { get; }

    /// <summary>A carrier without work, to which the player has come. It has nothing to say while nobody fills his load.</summary>
    bool IsResting { get; }

    /// <summary>It comes as soon as the player carries so much.</summary>
    BigDouble ComesAt { get; }
}

public sealed class BotCargoWorldWidgetState(HeroesModel heroes) : ViewState<BotCargoWorldWidgetWidget>, IBotCargoWorldViewState
{
    public override string View => UiConstants.Views.World.BotCargoView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Hero.entity.IsAlive && Hero.entity.TryGet<ScaleComponent>(out var size) ? size.scale : 1;

    public BigDouble CurrentCargo => Hero.CurrentCargo;

    public BigDouble CargoSize => HeroParameter.CargoCapacity.Whole(Hero.CargoSize);

    public string HeroKey => Hero.Key;

    public string Worth => string.Join(' ', Hero.CurrentCurrencies.Where(static carried => carried.Value >= 1).Select(static carried => $"<sprite name={carried.Key}>{BigString.ToString(Amounts.RoundDown(carried.Value))}"));

    public bool IsOwnCatch => Hero.BotBehaviour == BotBehaviour.Deliver;

    public bool IsResting => Widget.Data.IsResting && CurrentCargo <= BigDouble.Zero && ComesAt < MainMenuCargoState.Endless;

    public BigDouble ComesAt => heroes.LocationPlayer.LoadForCarriers;

    HeroModel Hero => heroes.GetByGuid(Widget.Data.BotHeroGuid);
}

public sealed class BotCargoWorldView : OverWorldView<IBotCargoWorldViewState>
{
    protected override bool SparesFace => true;

    protected override bool IsForSale => true;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("max_cargo", () => State.CargoSize, 10)];
}
