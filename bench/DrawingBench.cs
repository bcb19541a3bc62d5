/*
 * Sets limits on draw calls, triangles and memory for one scene, first with 40 units and then with
 * 360 more. Look must follow AddUnits, since it updates the render world and gathers what the
 * camera sees at that moment. The draw calls of the first round are the limit for the second.
 */
namespace Grellix.Bench;

/// <summary>What the first place costs on a screen of 1080 × 1920.</summary>
static class DrawingBench
{
    public static void Run()
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Wait(1);
        // Tops up to 40, whatever the scene has brought along; with more than 40 the count is
        // negative and nothing is added.
        AddUnits(40 - place.World.Filter.With<UnitComponent>().Build().Count);
        var list = Look();
        var calls = list.CallCount;
        Measure.AtMost(60, calls, "draw calls for the place with creature and 40 units");
        Measure.AtMost(40_000, list.TriangleCount, "triangles for it");

        AddUnits(360);
        Measure.AtMost(calls, Look().CallCount, "draw calls with ten times as many units");
        Measure.AtMost(0, Measure.Bytes(() => Look()), "bytes to gather what is seen");
        Measure.AtMost(0, Measure.UsualBytes(() => Turn(1), 600), "bytes for a steady frame of the place");
    }

    static DrawList Look()
    {
        RenderWorld.Current.Update();
        return RenderWorld.Current.See(Camera.Main!);
    }

    static void Turn(int frames)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(1 / 60.0);
    }

    /// <summary>All of them in sight.</summary>
    static void AddUnits(int count)
    {
        var hopper = Template.At("Units/Hopper");
        // Rows of 20, two apart: i = 45 stands at x = 5 * 2 - 20 = -10 and z = 2 * 2 - 20 = -16.
        for (var i = 0; i < count; i++)
            hopper.Instantiate(new System.Numerics.Vector3(i % 20 * 2 - 20, 0, i / 20 * 2 - 20), System.Numerics.Quaternion.Identity);
        Turn(2);
    }
}
