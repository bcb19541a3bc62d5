namespace Grellix.Tests;

/// <summary>Whoever plays a stretch takes a flight that the line at the top offers right where he is, as most people do.</summary>
public sealed class FliesToPlanets : PlayerHabit
{
    GuidanceModel guidance = null!;

    public override bool Act() => !Player.Obeys && Player.Stretch is not null && guidance.Next is { Task.Key: StepTexts.FLY, Place: null } && Player.Fly();

    protected override void Begin() => guidance = Game.Get<GuidanceModel>();
}
