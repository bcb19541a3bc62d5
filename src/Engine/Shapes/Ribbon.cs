using System.Numerics;

namespace Grellix.Engine.Shapes;

/// <summary>A band with soft edges that is turned towards the camera.</summary>
static class Ribbon
{
    /// <param name="list">Takes it.</param>
    /// <param name="count">Of its points.</param>
    /// <param name="owner">Handed to <paramref name="pointAt"/>.</param>
    /// <param name="pointAt">Place, width and colour of a point.</param>
    public static void Add<T>(DrawList list, int count, T owner, Func<T, int, (Vector3 Place, float Width, Color Color)> pointAt)
    {
        var mesh = list.Overlay;
        var piece = WorldPictures.Dot;
        var first = mesh.VertexCount;
        for (var i = 0; i < count; i++)
        {
            var (place, width, color) = pointAt(owner, i);
            var way = pointAt(owner, Math.Min(i + 1, count - 1)).Place - pointAt(owner, Math.Max(i - 1, 0)).Place;
            var side = Maths.Direction(Vector3.Cross(way, list.Eye - place)) * width / 2;
            mesh.Add(place - side, Vector3.UnitY, color.Packed, piece.At(0.5f, 0));
            mesh.Add(place + side, Vector3.UnitY, color.Packed, piece.At(0.5f, 1));
        }

        for (var i = 0; i < count - 1; i++)
        {
            var corner = first + 2 * i;
            mesh.AddTriangle(corner, corner + 2, corner + 3);
            mesh.AddTriangle(corner, corner + 3, corner + 1);
        }
    }
}
