using System.Numerics;

namespace Grellix.Game;

/// <summary>Rises over a building with what was sold there.</summary>
public sealed record SaleSumWorldWidget(SaleSumUiDynamicData Data) : Widget;

public interface ISaleSumWorldState : IOverWorldState
{
    /// <summary>A line for each currency.</summary>
    string Sums { get; }

    bool IsHelpers { get; }

    void NotifyPlayed();
}

public sealed class SaleSumWorldState : ViewState<SaleSumWorldWidget>, ISaleSumWorldState
{
    public override string View => UiConstants.Views.World.SaleSumWorldView;

    public string Sums => string.Join('\n', Widget.Data.Sums.Select(static sum => $"+{BigString.ToString(Amounts.RoundDown(sum.Amount))} <sprite name={sum.Currency}>"));

    public bool IsHelpers => Widget.Data.IsHelpers;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => 1;

    public void NotifyPlayed() => Widget.Data.IsPlayed = true;
}

/// <summary>Its template plays the motion and calls the release at the end.</summary>
public sealed class SaleSumWorldView : OverWorldView<ISaleSumWorldState>
{
    /// <summary>Who sells from afar has the building at the edge of the picture.</summary>
    protected override bool IsSign => true;

    public void Release()
    {
        if (HasState) State.NotifyPlayed();
    }
}
