namespace Grellix.Game;

/// <summary>The creature shines while it gains a level.</summary>
public sealed class HeroLevelUpFeedbackSystem(World world, ISoundEffectService sounds) : GameSystem
{
    readonly Filter shining = world.Filter.With<GrellixLevelUpComponent>().Build();
    readonly EventStream<LevelUpEvent> starts = world.Events<LevelUpEvent>();
    readonly EventStream<StopLevelUpFeedbackEvent> ends = world.Events<StopLevelUpFeedbackEvent>();

    public override void Update(float dt)
    {
        if (!starts.IsEmpty) HandleLevelUpParticle();
        if (!ends.IsEmpty) HandleLevelUpEndedParticle();
    }

    public void HandleLevelUpParticle()
    {
        sounds.PlayOneShot(SoundKeys.LevelUp);
        foreach (var entity in shining) entity.Get<GrellixLevelUpComponent>().Begin();
    }

    public void HandleLevelUpEndedParticle()
    {
        foreach (var entity in shining) entity.Get<GrellixLevelUpComponent>().End();
    }
}

static partial class SoundKeys
{
    public const string LevelUp = "LevelUp";
}
