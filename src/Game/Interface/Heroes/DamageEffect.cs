using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The edges of the screen turn red when the creature is hurt, the more the worse it was. They beat like a heart as long as it is about to faint, the faster the less it has left.</summary>
public sealed record DamageEffectWidget : Widget;

public interface IDamageEffectState : IViewState
{
    bool IsDamaged { get; }

    /// <summary>Of the last blows, from 0 to 1.</summary>
    float Strength { get; }

    bool IsDead { get; }

    /// <summary>None, or how urgent it is to get away, up to 3.</summary>
    int Peril { get; }
}

public sealed class DamageEffectState(HeroesModel heroesModel, MinigamesModel minigames) : ViewState<DamageEffectWidget>, IDamageEffectState
{
    public override string View => UiConstants.Views.Effects.DamageEffectView;

    public bool IsDamaged => heroesModel.LocationPlayerOrNone?.IsDamaged == true;

    /// <summary>Its root: one feels a small bite, too.</summary>
    public float Strength => MathF.Sqrt(Math.Clamp(heroesModel.LocationPlayerOrNone?.LastDamageShare ?? 0, 0, 1));

    public bool IsDead => heroesModel.LocationPlayerOrNone?.IsDead == true;

    /// <summary>On a planet nowhere is safe.</summary>
    public int Peril => heroesModel.LocationPlayerOrNone is { } hero && (hero.IsInPeril || hero is { IsMinigamePlayer: true, IsHurt: true } && minigames.CurrentModel is { IsOver: false })
        ? hero.CurrentHealth >= hero.Health * HeroModel.UrgentShare ? 1 : hero.CurrentHealth >= hero.Health * (HeroModel.UrgentShare / 2) ? 2 : 3 : 0;
}

public sealed class DamageEffectView : AutoView<IDamageEffectState>
{
    const float RiseSeconds = 0.1f, FadeSeconds = 0.6f, Faintest = 0.25f;

    /// <summary>For each degree of peril.</summary>
    static readonly (float Seconds, float Strongest, float Reach)[] beats = [default, (0.4f, 0.7f, 170), (0.28f, 0.9f, 230), (0.18f, 1, 310)];

    public Element damageEffect = null!;
    public Vignette perilEffect = null!;

    int peril;

    protected override void Activate()
    {
        base.Activate();
        Stop();
        perilEffect.IsShown = false;
        peril = 0;
    }

    protected override void Render()
    {
        base.Render();
        if (State.IsDead) Stop();
        else if (State.IsDamaged && State.Strength > damageEffect.Opacity) Play();
        if (State.Peril != peril) Beat(State.Peril);
    }

    void Play()
    {
        Tween.StopAll(damageEffect);
        damageEffect.IsShown = true;
        damageEffect.FadeTo(State.Strength, RiseSeconds).OnCompleted(() => damageEffect.FadeTo(0, FadeSeconds).OnCompleted(Stop));
    }

    void Beat(int degree)
    {
        peril = degree;
        Tween.StopAll(perilEffect);
        perilEffect.Opacity = Faintest;
        perilEffect.IsShown = degree > 0;
        perilEffect.reach = beats[degree].Reach;
        if (degree > 0) perilEffect.FadeTo(beats[degree].Strongest, beats[degree].Seconds).Loop(kind: LoopKind.Yoyo);
    }

    void Stop()
    {
        Tween.StopAll(damageEffect);
        damageEffect.Opacity = 0;
        damageEffect.IsShown = false;
    }
}
