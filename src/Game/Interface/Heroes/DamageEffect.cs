using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The edges of the screen turn red when the creature is hurt, the more the worse it was.</summary>
public sealed record DamageEffectWidget : Widget;

public interface IDamageEffectState : IViewState
{
    bool IsDamaged { get; }

    /// <summary>Of the last blow, from 0 to 1.</summary>
    float Strength { get; }

    bool IsDead { get; }
}

public sealed class DamageEffectState(HeroesModel heroesModel) : ViewState<DamageEffectWidget>, IDamageEffectState
{
    public override string View => UiConstants.Views.Effects.DamageEffectView;

    public bool IsDamaged => heroesModel.LocationPlayerOrNone?.IsDamaged == true;

    /// <summary>Its root: one feels a small bite, too.</summary>
    public float Strength => MathF.Sqrt(Math.Clamp(heroesModel.LocationPlayerOrNone?.LastDamageShare ?? 0, 0, 1));

    public bool IsDead => heroesModel.LocationPlayerOrNone?.IsDead == true;
}

public sealed class DamageEffectView : AutoView<IDamageEffectState>
{
    const float RiseSeconds = 0.1f, FadeSeconds = 0.6f;

    public Element damageEffect = null!;

    protected override void Activate()
    {
        base.Activate();
        Stop();
    }

    protected override void Render()
    {
        base.Render();
        if (State.IsDead) Stop();
        else if (State.IsDamaged && State.Strength > damageEffect.Opacity) Play();
    }

    void Play()
    {
        Tween.StopAll(damageEffect);
        damageEffect.IsShown = true;
        damageEffect.FadeTo(State.Strength, RiseSeconds).OnCompleted(() => damageEffect.FadeTo(0, FadeSeconds).OnCompleted(Stop));
    }

    void Stop()
    {
        Tween.StopAll(damageEffect);
        damageEffect.Opacity = 0;
        damageEffect.IsShown = false;
    }
}
