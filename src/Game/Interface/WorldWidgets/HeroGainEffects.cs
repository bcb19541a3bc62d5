/*
 * Shows two popups over points of the world, one for a well-paid catch and one for gained
 * experience. Both states read their values straight from the published record, and a shared view
 * grows the element from nothing to full size. When the growth ends, Release marks the record as
 * played through NotifyPlayed, the one thing written back here. The widget isn't removed here:
 * that is up to whoever publishes the record.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Pops up over the herd when catches paid several times their price.</summary>
public sealed record HeroCargoEffectWidget(HeroCargoEffectDynamicData Data) : Widget;

public interface IHeroGainState : IOverWorldState
{
    BigDouble Multiplier { get; }

    void NotifyPlayed();
}

public sealed class HeroCargoEffectState : ViewState<HeroCargoEffectWidget>, IHeroGainState
{
    public override string View => UiConstants.Views.World.HeroCargoEffect;

    public BigDouble Multiplier => Widget.Data.Multiplier;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Widget.Data.Scale;

    public void NotifyPlayed() => Widget.Data.IsPlayed = true;
}

/// <summary>Pops up beside the creature with the experience that it has gained.</summary>
public sealed record HeroExperienceEffectWidget(HeroExperienceEffectDynamicData Data) : Widget;

public interface IHeroExperienceEffectState : IHeroGainState
{
    BigDouble Experience { get; }
}

public sealed class HeroExperienceEffectState : ViewState<HeroExperienceEffectWidget>, IHeroExperienceEffectState
{
    /// <summary>
    /// Only a multiplier above 1 takes the multiplied template; at exactly 1, as in the rehearsal,
    /// it is the plain one.
    /// </summary>
    public override string View => Multiplier > 1 ? UiConstants.Views.World.HeroExperienceEffectMultiplied : UiConstants.Views.World.HeroExperienceEffect;

    public BigDouble Experience => Widget.Data.Experience;

    public BigDouble Multiplier => Widget.Data.Multiplier;

    public Vector3 WorldPos => Widget.Data.WorldPos;

    public float Scale => Widget.Data.Scale;

    public void NotifyPlayed() => Widget.Data.IsPlayed = true;
}

/// <summary>Grows out of nothing, and is gone when it has its size.</summary>
public abstract class HeroGainView<TState> : OverWorldView<TState> where TState : class, IHeroGainState
{
    /// <summary>In seconds.</summary>
    public float duration = 0.8f;

    protected override bool SparesFace => true;

    public void Release()
    {
        // The end of the growth may find the view without a state, and then there is no record to
        // mark.
        if (HasState) State.NotifyPlayed();
    }

    protected override void Activate()
    {
        base.Activate();
        // This comes after the base call, which starts PopIn because the rank here is None, so
        // that the growth begins at zero.
        Element.Scale = Vector2.Zero;
        Element.ScaleTo(Vector2.One, duration).OnCompleted(Release);
    }

    protected override void Deactivate()
    {
        // A growth that is cut short must not run on into the next activation, where its Release
        // would mark a record that has only begun to show.
        Tween.StopAll(Element, andBelow: true);
        base.Deactivate();
    }
}

public sealed class HeroCargoEffectView : HeroGainView<IHeroGainState>;

public sealed class HeroExperienceEffectView : HeroGainView<IHeroExperienceEffectState>;
