/*
 * Measures what 40 signs over moving things cost in a frame: how often their positions are asked
 * for, how many bytes are taken, and how the time compares with the projections alone. The local
 * Turn moves the targets, runs the system that places the views, and then updates the layer.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Bench;

static class WorldUiBench
{
    const int Signs = 40;

    public static void Run()
    {
        using var place = new PlayedPlace("hamlet");
        place.Enter("scenes/Hamlet");
        var layer = new ElementLayer(0, Lifetime.Eternal);
        var asked = 0;
        var data = new List<UnitHealthBarUiDynamicData>();
        for (var i = 0; i < Signs; i++)
        {
            var sign = new Row();
            sign.Add(new Text { text = "Level 3" });
            sign.Add(new Bar { value = 0.5f, width = 40, height = 20 });
            layer.Root.Add(sign);
            var own = new UnitHealthBarUiDynamicData(Lifetime.Eternal) { WorldPos = new Vector3(i, 0, i) };
            data.Add(own);
            new WorldView(sign, Lifetime.Eternal).SetTarget(() =>
            {
                asked++;
                return own.WorldPos;
            });
        }

        place.Turn(10);
        var system = place.System<WorldViewUpdateSystem>();
        // Each target moves first, so that no sign can be left out for standing still.
        void Turn()
        {
            foreach (var one in data) one.WorldPos += new Vector3(0.01f, 0, 0);
            system.Update(1 / 60f);
            layer.Update();
        }

        // Forgets what the frames before have asked.
        asked = 0;
        Turn();
        // One question for each sign is the limit; a second one in the same frame would exceed it.
        Measure.AtMost(Signs, asked, "projections a frame with 40 signs over moving things");
        Measure.AtMost(0, Measure.Bytes(Turn), "bytes a frame for them");
        var camera = Camera.Main!;
        Measure.Show(6, Measure.Ratio(Turn, () =>
        {
            foreach (var one in data) camera.ToViewport(one.WorldPos);
        }), "times as long as their projections alone");
    }
}
