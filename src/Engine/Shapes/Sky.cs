using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>What is seen where there is nothing else: one colour, or two that blend, and stars.</summary>
[OwnObject]
public sealed class Sky : Script
{
    /// <summary>Overhead, and everywhere if there is no other.</summary>
    public Color color = new(0.56f, 0.82f, 0.86f);

    /// <summary>Straight below, as in space. At the horizon both meet.</summary>
    public Color? below;

    public int stars;
    public Color starColor = Color.White;

    Vector4[] directions = [];

    /// <summary>Whether a plain background isn't enough.</summary>
    internal bool HasPicture => below is not null || stars > 0;

    protected override void OnEnabled() => RenderWorld.Current.Skies.Add(this);

    protected override void OnDisabled() => RenderWorld.Current.Skies.Remove(this);

    /// <summary>Adds triangles around the eye, behind all things.</summary>
    internal void Draw(Mesh mesh, Camera camera)
    {
        var away = camera.far * 0.9f;
        for (var corner = 0; corner < 4; corner++)
        {
            var ray = camera.RayThrough(new Vector2(corner is 1 or 2 ? 1 : 0, corner > 1 ? 1 : 0));
            var shade = Color.Lerp(below ?? color, color, ray.Direction.Y * 0.5f + 0.5f);
            mesh.Add(ray.At(away), Vector3.UnitY, shade.Packed, WorldPictures.White);
        }

        mesh.AddTriangle(0, 3, 2);
        mesh.AddTriangle(0, 2, 1);

        if (directions.Length != stars) Scatter();
        var (eye, ahead) = (camera.Transform.Position, camera.Transform.Forward);
        foreach (var star in directions)
        {
            var way = new Vector3(star.X, star.Y, star.Z);
            if (Vector3.Dot(way, ahead) < 0.3f) continue;

            var size = star.W * away;
            WorldPictures.Dot.AddTo(mesh, eye + way * away * 0.98f, camera.Transform.Right * size, camera.Transform.Up * size, starColor.Packed);
        }
    }

    /// <summary>The same stars in each run.</summary>
    void Scatter()
    {
        var random = new Random(7);
        directions = new Vector4[stars];
        foreach (ref var star in directions.AsSpan())
        {
            var height = random.NextSingle() * 2 - 1;
            var (sin, cos) = MathF.SinCos(random.NextSingle() * MathF.Tau);
            var aside = MathF.Sqrt(1 - height * height);
            star = new Vector4(cos * aside, height, sin * aside, 0.001f + 0.003f * MathF.Pow(random.NextSingle(), 4));
        }
    }
}
