namespace Grellix.Game;

/// <summary>The player has bought a day of a pack that has made the creature grow or dressed it.</summary>
public readonly record struct DayBasedPackBoughtEvent;

/// <summary>The creature shines while it gains a level, and for what was bought for it.</summary>
public sealed class HeroLevelUpFeedbackSystem(World world, ISoundEffectService sounds) : GameSystem
{
    readonly Filter shining = world.Filter.With<GrellixLevelUpComponent>().Build();
    readonly EventStream<LevelUpEvent> starts = world.Events<LevelUpEvent>();
    readonly EventStream<StopLevelUpFeedbackEvent> ends = world.Events<StopLevelUpFeedbackEvent>();
    readonly EventStream<DayBasedPackBoughtEvent> packs = world.Events<DayBasedPackBoughtEvent>();

    public override void Update(float dt)
    {
        if (!starts.IsEmpty) HandleLevelUpParticle();
        if (!ends.IsEmpty) HandleLevelUpEndedParticle();
        if (!packs.IsEmpty) Sparkle().Forget();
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

    /// <summary>Once its page is gone.</summary>
    async Task Sparkle()
    {
        await Wait.Seconds(0.5f);
        foreach (var entity in shining) entity.Get<GrellixLevelUpComponent>().Sparkle();
    }
}

static partial class SoundKeys
{
    public const string LevelUp = "LevelUp";
}
