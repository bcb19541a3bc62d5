using System.Numerics;

namespace Grellix.Game;

/// <summary>In a film the player's creature holds something: what lies along the Z axis from 0 to 1 stretches from the creature to it.</summary>
public sealed class PlayerReach : Script
{
    const float Shoulder = 4, SecondsToGrasp = 0.5f;

    /// <summary>Whoever was taken elsewhere meanwhile has let go.</summary>
    const float Farthest = 40;

    public SceneObject held = null!;

    /// <summary>They are seen only as long as they hold it.</summary>
    public SceneObject arms = null!;

    /// <summary>In seconds after the film's begin.</summary>
    public float from, to;

    readonly Filter players = World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();
    double began;

    protected override void OnEnabled() => began = Clock.Time;

    protected override void OnFrame()
    {
        var time = (float)(Clock.Time - began);
        arms.Active = time > from && time < to && players.TryFirst(out var player) && Reach(player.Get<PositionComponent>().position + Shoulder * Vector3.UnitY, MathF.Min((time - from) / SecondsToGrasp, 1));
    }

    bool Reach(Vector3 shoulder, float share)
    {
        var way = held.Transform.Position - shoulder;
        Transform.Position = shoulder;
        Transform.Rotation = Maths.LookRotation(way);
        Transform.LocalScale = new Vector3(1, 1, way.Length() * share);
        return way.Length() < Farthest;
    }
}
