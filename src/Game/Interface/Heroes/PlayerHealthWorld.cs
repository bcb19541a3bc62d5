using System.Numerics;

namespace Grellix.Game;

/// <summary>Over the player's creature while it is hurt: how much it has left.</summary>
public sealed record PlayerHealthWorldWidget(PlayerHealthUiDynamicData Data) : Widget;

public interface IPlayerHealthWorldState : IOverWorldState
{
    bool IsBesideSign { get; }

    /// <summary>He stood, and a blow has shaken off all that he held. It isn't said beside other words: nobody reads two at once.</summary>
    bool IsShaken { get; }

    /// <summary>He stands, and those for whom he has come keep away.</summary>
    bool IsAvoided { get; }

    /// <summary>It stands at his feet.</summary>
    bool IsBelow { get; }

    BigDouble Health { get; }

    BigDouble MaxHealth { get; }
}

public sealed class PlayerHealthWorldState(World world) : ViewState<PlayerHealthWorldWidget>, IPlayerHealthWorldState
{
    public override string View => UiConstants.Views.World.PlayerHealthView;

    public bool IsBesideSign => Context.IsBesideSign();

    public bool IsShaken => Widget.Data.IsShaken && world.System<RightMomentSystem>().MayHint;

    public bool IsAvoided => Widget.Data.IsAvoided;

    public bool IsBelow => Widget.Data.IsBelow;

    public BigDouble Health => Widget.Data.Health;

    public BigDouble MaxHealth => Widget.Data.MaxHealth;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Widget.Data.Scale;
}

public sealed class PlayerHealthWorldView : OverWorldView<IPlayerHealthWorldState>
{
    const float BelowFeet = 3;

    /// <summary>So much larger it is for who is about to faint. It grows from where it beats.</summary>
    const float LargestAlarm = 0.9f;

    protected override Vector3 Target => State.IsBelow ? State.WorldPos - State.Scale * BelowFeet * Vector3.UnitZ : base.Target;

    protected override void Update()
    {
        base.Update();
        if (!HasState) return;
        Element.pivot.Y = State.IsBelow ? 0 : 1;
        var share = (State.Health / State.MaxHealth).ToFloatUnsafe();
        Element.Scale = new Vector2(1 + LargestAlarm * Math.Clamp(1 - share / HeroModel.UrgentShare, 0, 1));
    }
}
