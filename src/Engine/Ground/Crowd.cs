using System.Numerics;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>Moves walkers that come too close aside. Only who walks gives way, and slower than it walks, so that nobody is held up for good.</summary>
sealed class Crowd
{
    const float Giving = 0.7f;

    /// <summary>No more have room around one. Where more stand in each other, all of them would cost their number squared.</summary>
    const int MostNeighbours = 8;

    /// <summary>Its own cell, then those around it.</summary>
    static readonly (int X, int Y)[] near = [(0, 0), (-1, 0), (1, 0), (0, -1), (0, 1), (-1, -1), (1, 1), (-1, 1), (1, -1)];

    readonly Dictionary<(int, int), int> firsts = [];
    readonly List<(NavAgent Agent, int Next)> members = [];

    public void KeepApart(List<NavAgent> agents, GroundMesh mesh, float dt)
    {
        members.Clear();
        var widest = 0f;
        foreach (var agent in agents)
        {
            if (agent.radius <= 0 || !agent.IsOnGround) continue;
            widest = Math.Max(widest, agent.radius);
            members.Add((agent, -1));
        }

        if (members.Count < 2) return;
        firsts.Clear();
        var cell = widest * 2;
        for (var i = 0; i < members.Count; i++)
        {
            ref var first = ref CollectionsMarshal.GetValueRefOrAddDefault(firsts, CellOf(members[i].Agent.Place, cell), out var isKnown);
            members[i] = (members[i].Agent, isKnown ? first : -1);
            first = i;
        }

        foreach (var (agent, _) in members)
        {
            if (!agent.IsWalking) continue;
            var aside = PushOn(agent, cell);
            var most = agent.Velocity.Length() * Giving * dt;
            if (aside.Length() > most) aside *= most / aside.Length();
            if (aside.LengthSquared() > 1e-8f) agent.Shift(mesh, aside);
        }
    }

    Vector2 PushOn(NavAgent agent, float cell)
    {
        var (column, row) = CellOf(agent.Place, cell);
        var push = Vector2.Zero;
        var count = 0;
        foreach (var (x, y) in near)
        {
            if (!firsts.TryGetValue((column + x, row + y), out var at)) continue;
            for (; at >= 0; at = members[at].Next)
            {
                var other = members[at].Agent;
                var apart = agent.Place - other.Place;
                var distance = apart.Length();
                var overlap = agent.radius + other.radius - distance;
                if (other == agent || overlap <= 0) continue;

                // Two in the same place part to their own right hand.
                var away = distance > 1e-3f ? apart / distance : Vector2.Normalize(new Vector2(agent.Velocity.Z, -agent.Velocity.X));
                push += away * (other.IsWalking ? overlap / 2 : overlap);
                if (++count == MostNeighbours) return push;
            }
        }

        return push;
    }

    static (int, int) CellOf(Vector2 place, float cell) => ((int)MathF.Floor(place.X / cell), (int)MathF.Floor(place.Y / cell));
}
