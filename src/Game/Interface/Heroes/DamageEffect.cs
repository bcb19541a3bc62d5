using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The edges of the screen turn red when the creature is hurt, the more the worse it was. They beat like a heart as long as it is about to faint.</summary>
public sealed record DamageEffectWidget : Widget;

public interface IDamageEffectState : IViewState
{
    bool IsDamaged { get; }

    /// <summary>Of the last blows, from 0 to 1.</summary>
    float Strength { get; }

    bool IsDead { get; }

    bool IsInPeril { get; }
}

public sealed class DamageEffectState(HeroesModel heroesModel, MinigamesModel minigames) : ViewState<DamageEffectWidget>, IDamageEffectState
{
    public override string View => UiConstants.Views.Effects.DamageEffectView;

    public bool IsDamaged => heroesModel.LocationPlayerOrNone?.IsDamaged == true;

    /// <summary>Its root: one feels a small bite, too.</summary>
    public float Strength => MathF.Sqrt(Math.Clamp(heroesModel.LocationPlayerOrNone?.LastDamageShare ?? 0, 0, 1));

    public bool IsDead => heroesModel.LocationPlayerOrNone?.IsDead == true;

    /// <summary>On a planet nowhere is safe.</summary>
    public bool IsInPeril => heroesModel.LocationPlayerOrNone is { } hero && (hero.IsInPeril || hero is { IsMinigamePlayer: true, IsHurt: true } && minigames.CurrentModel is { IsOver: false });
}

public sealed class DamageEffectView : AutoView<IDamageEffectState>
{
    const float RiseSeconds = 0.1f, FadeSeconds = 0.6f, BeatSeconds = 0.3f, Faintest = 0.25f, Strongest = 0.8f;

    public Element damageEffect = null!, perilEffect = null!;

    protected override void Activate()
    {
        base.Activate();
        Stop();
        perilEffect.IsShown = false;
    }

    protected override void Render()
    {
        base.Render();
        if (State.IsDead) Stop();
        else if (State.IsDamaged && State.Strength > damageEffect.Opacity) Play();
        if (State.IsInPeril != perilEffect.IsShown) Beat(State.IsInPeril);
    }

    void Play()
    {
        Tween.StopAll(damageEffect);
        damageEffect.IsShown = true;
        damageEffect.FadeTo(State.Strength, RiseSeconds).OnCompleted(() => damageEffect.FadeTo(0, FadeSeconds).OnCompleted(Stop));
    }

    void Beat(bool isBeating)
    {
        Tween.StopAll(perilEffect);
        perilEffect.Opacity = Faintest;
        perilEffect.IsShown = isBeating;
        if (isBeating) perilEffect.FadeTo(Strongest, BeatSeconds).Loop(kind: LoopKind.Yoyo);
    }

    void Stop()
    {
        Tween.StopAll(damageEffect);
        damageEffect.Opacity = 0;
        damageEffect.IsShown = false;
    }
}
