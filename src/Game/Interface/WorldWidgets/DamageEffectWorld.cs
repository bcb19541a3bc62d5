using System.Numerics;

namespace Grellix.Game;

/// <summary>A number that flies off a hero who was hurt.</summary>
public sealed record DamageEffectWorldWidget(DamageEffectDynamicData Data) : Widget;

public interface IDamageEffectWorldState : IOverWorldState
{
    BigDouble Damage { get; }

    void NotifyPlayed();
}

public sealed class DamageEffectWorldState : ViewState<DamageEffectWorldWidget>, IDamageEffectWorldState
{
    public override string View => UiConstants.Views.World.DamageEffectWorldView;

    public BigDouble Damage => Widget.Data.Damage;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Widget.Data.Scale;

    public void NotifyPlayed() => Widget.Data.IsPlayed = true;
}

/// <summary>Its template plays the motion and calls the release at the end.</summary>
public sealed class DamageEffectWorldView : OverWorldView<IDamageEffectWorldState>
{
    public void Release()
    {
        if (HasState) State.NotifyPlayed();
    }
}
