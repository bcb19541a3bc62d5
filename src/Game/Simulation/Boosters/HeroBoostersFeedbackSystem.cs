/*
 * Switches effect objects on the player's creature to match the activated boosters. In each
 * Update, Show compares an object's Active flag with IsRunning for its effect; that flag is the
 * only memory of what was shown.
 */
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>Shows on the player's creature which boosters work.</summary>
public sealed class HeroBoostersFeedbackSystem(World world, TimedLimitedBoostersModel boosters) : GameSystem
{
    readonly Filter players = world.Filter.With<HeroBoosterEffectsComponent>().With<PlayerHeroMarker>().Without<MinigamePlayerHeroMarker>().Build();

    public override void Update(float dt)
    {
        foreach (var player in players)
        {
            var effects = player.Get<HeroBoosterEffectsComponent>();
            Show(effects.BoosterCargoFeedback, BoosterEffects.Cargo);
            Show(effects.BoosterCatchingSpeedFeedback, BoosterEffects.CatchingSpeed);
            Show(effects.BoosterMoveSpeedFeedback, BoosterEffects.MoveSpeed);
            Show(effects.BoosterMoveSpeedFeedbackLineRenderer?.Object, BoosterEffects.MoveSpeed);
            Show(effects.BoosterRadiusFeedback, BoosterEffects.CatchingRadius);
        }
    }

    void Show(SceneObject? feedback, string effect)
    {
        // Equal states end here, so the particles start on the switch from off to on, not in each
        // frame.
        if (feedback is null || feedback.Active == IsRunning(effect)) return;
        // Both differ here, so the flip yields what IsRunning said.
        feedback.Active = !feedback.Active;
        if (feedback.Active) feedback.Get<Particles>()?.Play();
    }

    bool IsRunning(string effect)
    {
        // One match is enough: if one of two activated boosters with the same effect ends, its
        // feedback stays on.
        foreach (var booster in boosters.Values)
            if (booster.IsActivated && booster.Effect == effect) return true;
        return false;
    }
}
