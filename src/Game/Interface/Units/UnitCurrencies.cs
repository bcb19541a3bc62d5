using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a unit that is worth it, or a herd that is new: what it pays.</summary>
public sealed record UnitCurrencyIconWidget(UnitCurrencyIconUiDynamicData Data) : Widget;

public interface IUnitCurrencyIconState : IOverWorldState
{
    string CurrencyKey { get; }

    BigDouble Amount { get; }

    /// <summary>What it pays besides.</summary>
    BigDouble Coins { get; }

    /// <summary>The room that it takes in the load.</summary>
    BigDouble Room { get; }

    /// <summary>All this is said of each one of a herd.</summary>
    bool IsHerd { get; }

    /// <summary>Shows where the horn is for sale.</summary>
    void ShowHorn();
}

public sealed class UnitCurrencyIconState(World world) : ViewState<UnitCurrencyIconWidget>, IUnitCurrencyIconState
{
    public override string? View => Widget.Data.LacksHorn ? UiConstants.Views.World.NeededHorn : CurrencyKey.Length > 0 ? UiConstants.Views.World.UnitCurrencyIcon : null;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Widget.Data.Scale;

    public string CurrencyKey => Widget.Data.CurrencyKey;

    public BigDouble Amount => Amounts.RoundDown(Widget.Data.Amount);

    public BigDouble Coins => Amounts.RoundDown(Widget.Data.Coins);

    public BigDouble Room => Widget.Data.Room;

    public bool IsHerd => Widget.Data.IsHerd;

    public void ShowHorn() => world.OpenUpgrades(UpgradesMenuWidget.Horn);
}

public sealed class UnitCurrencyIconView : OverWorldView<IUnitCurrencyIconState>
{
    protected override bool IsForSale => true;
}

/// <summary>The same over those whom only the horn opens.</summary>
public sealed class NeededHornView : OverWorldView<IUnitCurrencyIconState>
{
    protected override bool IsInert => false;

    protected override SignRank Rank => SignRank.Herd;

    protected override bool IsForSale => true;

    protected override AutoViewEventBinding[] Events => [this.Event("show_clicked", () => State.ShowHorn())];
}

/// <summary>Over a unit: what it has just paid. Over the player's creature: what has gone into its load.</summary>
public sealed record UnitCurrencyEffectWidget(UnitCurrencyEffectUiDynamicData Data) : Widget;

public interface IUnitCurrencyEffectState : IOverWorldState
{
    string Currency { get; }

    BigDouble Amount { get; }

    /// <summary>It isn't earned before it is sold, and so it sinks into the basket.</summary>
    bool IsLoad { get; }
}

public sealed class UnitCurrencyEffectState : ViewState<UnitCurrencyEffectWidget>, IUnitCurrencyEffectState
{
    public override string View => UiConstants.Views.World.UnitCurrencyEffectView;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public string Currency => Widget.Data.CurrencyKey;

    public BigDouble Amount => Amounts.RoundDown(Widget.Data.Amount);

    public bool IsLoad => Widget.Data.IsLoad;
}

public sealed class UnitCurrencyEffectView : OverWorldView<IUnitCurrencyEffectState>;
