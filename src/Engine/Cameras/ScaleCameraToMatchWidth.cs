namespace Grellix.Engine;

/// <summary>Shows the same width of a flat picture in windows of any shape.</summary>
public sealed class ScaleCameraToMatchWidth : Script
{
    public Camera? cam;

    /// <summary>Half the height of what a square window shows.</summary>
    public float baseSize = 10;
    public float minSize;
    public float maxSize = 6;

    protected override void OnFrame()
    {
        if (cam is null) return;
        var height = 2 * Math.Clamp(baseSize / cam.Aspect, minSize, maxSize);
        if (!Maths.IsNearly(cam.height, height)) cam.height = height;
    }
}
