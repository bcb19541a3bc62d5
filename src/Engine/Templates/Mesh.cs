using System.Numerics;
using SkiaSharp;

namespace Grellix.Engine.Templates;

/// <summary>A thing of the world, shown in the interface.</summary>
public sealed class Mesh : Element
{
    /// <summary>The address of the object's template.</summary>
    public ViewText model = ViewText.Empty;

    /// <summary>How it is turned about its middle, in degrees. Without a turn it shows its back.</summary>
    public Vector3 rotationAngles = new(15, 200, 0);

    Engine.Mesh[] meshes = [];
    SKImage? image;
    (Vector3 Turn, int Width, int Height) drawn;

    /// <summary>Shows these meshes from code; without any, nothing.</summary>
    public void SetMesh(params Engine.Mesh[] shown)
    {
        meshes = shown;
        drawn = default;
        ChangeLook();
    }

    protected override Vector2 MeasureContent(Vector2 room) => new(200, 200);

    protected override void OnPaint(Painter painter, SKRect box)
    {
        base.OnPaint(painter, box);
        if (meshes.Length == 0) return;

        // Twice as fine as the screen, so that its edges are smooth.
        var pixels = ScreenLayers.Scale * 2;
        var wanted = (rotationAngles, Math.Max((int)(box.Width * pixels), 1), Math.Max((int)(box.Height * pixels), 1));
        if (drawn != wanted)
        {
            image?.Dispose();
            image = ModelImage.Draw(meshes, Turns.ToRotation(rotationAngles), wanted.Item2, wanted.Item3);
            drawn = wanted;
        }

        painter.Image(image!, box);
    }

    protected override void OnBind(ViewBinder binder) => binder.Follow(this, model, address =>
    {
        try
        {
            SetMesh(address.Length == 0 ? [] : ModelImage.MeshesOf(address.ToString()));
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"The Mesh '{name}' stays empty");
            SetMesh();
        }
    });
}
