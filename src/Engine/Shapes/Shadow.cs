using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>The soft shadow that a thing throws on the ground, away from the sun.</summary>
public sealed class Shadow : GroundMark
{
    /// <summary>Of this radius on things are wide rather than high, and their shadows reach no farther.</summary>
    const float Widest = 6;

    public float radius = 1;

    /// <summary>1 is as dark as shadows of this world are.</summary>
    public float strength = 1;

    /// <summary>How far it reaches in the world.</summary>
    public float Reach => radius * MathF.Max(Transform.Scale.X, Transform.Scale.Z);

    public override Bounds Bounds => Around(radius * 2, radius * 2);

    private protected override bool IsListed => Object.IsStill || IsScenery;

    protected internal override void Draw(DrawList list)
    {
        var values = RenderWorld.Current.Values;
        var shade = color * values.GetColor("_ShadowColor");
        shade = shade.WithAlpha(shade.A * strength);
        var offset = values.GetVector("_Shadow");
        var matrix = Transform.Matrix;

        // On the ground, however high the thing jumps, and weaker then.
        var height = MathF.Max(matrix.M42, 0);
        var reach = radius * new Vector3(matrix.M11, matrix.M12, matrix.M13).Length() * (1 + height * 0.02f);
        var away = new Vector3(offset.X, 0, offset.Z) * MathF.Min(reach, Widest);
        var center = new Vector3(matrix.M41, 0.02f, matrix.M43) + away;
        var share = 1 / (1 + height * 0.12f);
        shade = shade.WithAlpha(shade.A * share * list.FindLight(new Vector2(center.X, center.Z), reach, strength * share));
        var along = Maths.Direction(away) * reach + away * 0.5f;
        var across = Maths.Direction(new Vector3(-away.Z, 0, away.X)) * reach * 0.85f;

        var mesh = list.Ground;
        var first = mesh.VertexCount;
        for (var corner = 0; corner < 4; corner++)
        {
            var at = new Vector2(corner is 1 or 2 ? 1 : -1, corner > 1 ? 1 : -1);
            mesh.Add(center + along * at.X + across * at.Y, Vector3.UnitY, shade.Packed, at);
        }

        mesh.AddTriangle(first, first + 3, first + 2);
        mesh.AddTriangle(first, first + 2, first + 1);
    }
}
