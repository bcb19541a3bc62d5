using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>The edges of the screen turn red while the creature is being hurt.</summary>
public sealed record DamageEffectWidget : Widget;

public interface IDamageEffectState : IViewState
{
    bool IsDamaged { get; }

    bool IsDead { get; }

    /// <summary>There it hurts more often, and shorter.</summary>
    bool IsInMinigame { get; }
}

public sealed class DamageEffectState(HeroesModel heroesModel, GameData gameData) : ViewState<DamageEffectWidget>, IDamageEffectState
{
    public override string View => UiConstants.Views.Effects.DamageEffectView;

    public bool IsDamaged => heroesModel.LocationPlayerOrNone?.IsDamaged == true;

    public bool IsDead => heroesModel.LocationPlayerOrNone?.IsDead == true;

    public bool IsInMinigame => gameData.IsPlayingGalaxySkirmora;
}

public sealed class DamageEffectView : AutoView<IDamageEffectState>
{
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
        else if (State.IsDamaged && !damageEffect.IsShown) Play();
    }

    void Play()
    {
        damageEffect.IsShown = true;
        damageEffect.Opacity = 0.5f;
        var pulse = State.IsInMinigame ? damageEffect.FadeTo(0, 0.5f) : damageEffect.FadeTo(1, 1).Loop(4, LoopKind.Yoyo);
        pulse.OnCompleted(() =>
        {
            if (!HasState) Stop();
            else if (State.IsDamaged) Play();
            else damageEffect.FadeTo(0, 0.5f).OnCompleted(() => damageEffect.IsShown = false);
        });
    }

    void Stop()
    {
        Tween.StopAll(damageEffect);
        damageEffect.IsShown = false;
    }
}
