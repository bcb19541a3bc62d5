/*
 * Ties the signs at an event's building to the progression model in its TimedEventBaseComponent.
 * For each entity with both components Show starts a reaction, which calls Refresh when the
 * claimed count or the currency amount changes. The lifetime that Show returns holds that
 * reaction, and the second callback given to EntityStates ends it. Wake must come before Update,
 * which processes what Wake has built.
 */
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>The building of an event shows how far its track is.</summary>
public struct TimedEventBaseComponent
{
    public TimedEventProgressionModel model;
}

/// <summary>What shows it.</summary>
public struct TimedEventBaseProgressComponent
{
    /// <summary>Gone when all is claimed.</summary>
    public SceneObject progressBarParent;
    public Label baseLevelText, nextLevelText;
    public Picture nextLevelProgress;
}

public sealed class TimedEventBaseProgressProvider : EntityProvider<TimedEventBaseProgressComponent>;

/// <summary>Keeps that up to date.</summary>
public sealed class TimedEventBaseProgressSystem(World world) : GameSystem
{
    readonly Filter bases = world.Filter.With<TimedEventBaseComponent>().With<TimedEventBaseProgressComponent>().Build();
    EntityStates<LifetimeController>? shown;

    public override void Wake() => shown = EntityStates(bases, Show, static (_, lifetime) => lifetime.End());

    public override void Update(float dt) => shown!.Process();

    static LifetimeController Show(Entity entity)
    {
        var (track, signs, lifetime) = (entity.Get<TimedEventBaseComponent>().model, entity.Get<TimedEventBaseProgressComponent>(), new LifetimeController());
        Reaction.On(lifetime.Lifetime, () => (track.ClaimedRewardsCount, track.TargetCurrencyAmount), _ => Refresh(track, signs));
        return lifetime;
    }

    static void Refresh(TimedEventProgressionModel track, TimedEventBaseProgressComponent signs)
    {
        signs.baseLevelText.text = string.Create(BigDouble.Culture, $"Lvl {track.ClaimedRewardsCount}/{track.TotalRewardsCount}");
        signs.progressBarParent.Active = !track.AllCollected;
        // Text and visibility are set before this, so they still change once no next reward is
        // left; bar and number then keep their last values.
        if (track.NextReward is not { } next) return;
        signs.nextLevelProgress.fill = track.Progress01ToNextReward;
        signs.nextLevelText.text = BigString.ToString(next.progress);
    }
}
