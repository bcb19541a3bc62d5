/*
 * Measures scene objects: making them from a template or by code, asking whether they moved, and
 * turning frames while many of them rest. Run writes its own template into a temporary folder and
 * opens that as the assets. MakeTree builds the same tree by hand for comparison, and Count is a
 * fixed piece of work to measure frames by.
 */
using System.Numerics;
using Ball = Grellix.Engine.Shapes.Ball;

namespace Grellix.Bench;

static class ScenesBench
{
    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("grellix-bench-").FullName;
        try
        {
            Directory.CreateDirectory(Path.Combine(folder, "objects"));
            File.WriteAllText(Path.Combine(folder, "objects", "Tree.xml"),
                """<Object><Ball name="Crown" at="0 3 0" radius="2" color="#00ff00"/><Ball name="Bush" radius="0.5"/></Object>""");
            Assets.Open(folder);
            var tree = Template.At("Tree");
            tree.Instantiate().Destroy();
            // The template has been used once and its file is gone, so the instances measured
            // below can't be read from disk.
            File.Delete(Path.Combine(folder, "objects", "Tree.xml"));

            Measure.Show(2, Measure.Ratio(() => tree.Instantiate().Destroy(), () => MakeTree().Destroy(), 100), "times as long to make a tree of its template as by code");
            Measure.AtMost(1.5, Measure.Bytes(() => tree.Instantiate().Destroy()) / Measure.Bytes(() => MakeTree().Destroy()), "times as much memory");

            var one = tree.Instantiate();
            Measure.AtMost(0, Measure.Bytes(() => _ = one.Transform.Version), "bytes to ask whether it moved");

            var crowd = new SceneObject("Crowd").Transform;
            var single = new SceneObject("Single").Transform;
            _ = new SceneObject("Child", single).Transform.Version;
            // Taken while the crowd is still empty. Dividing by it later cancels Count: if a frame
            // took 0.50 of Count before and 0.55 after, the result is 1.1.
            var before = Measure.Ratio(() => Frame.Turn(0.01), Count);
            for (var i = 0; i < 10_000; i++) _ = new SceneObject("", crowd).Transform.Version;
            Measure.Show(1.2, Measure.Ratio(() => Frame.Turn(0.01), Count) / before, "times as long a frame with 10,000 objects that rest");
            // Only the parent's position is set. Its children aren't asked for theirs, so this
            // shows whether moving a parent visits them.
            Measure.Show(1.5, Measure.Ratio(() => Move(crowd), () => Move(single)), "times as long to move 10,000 objects, while nobody asks where they are, as one");
            Measure.AtMost(0, Measure.Bytes(() => Frame.Turn(0.01)), "bytes a frame");
        }
        finally
        {
            // The other benches run in the same process, so the scenes are left and the usual
            // assets opened before the folder goes, even after a failure.
            Scenes.LeaveAll();
            Assets.Open();
            Directory.Delete(folder, true);
        }
    }

    static void Move(Transform one) => one.LocalPosition += Vector3.UnitX;

    /// <summary>Something that always takes the same time.</summary>
    static void Count()
    {
        var sum = 0f;
        for (var i = 0; i < 1000; i++) sum += MathF.Sqrt(i);
        // Using the sum keeps the loop from being optimized away. Passing a string or null instead
        // of the number avoids boxing, which would allocate.
        GC.KeepAlive(sum > 0 ? "" : null);
    }

    /// <summary>
    /// Has to match the template in Run in objects, shapes and values, or the comparison means
    /// nothing.
    /// </summary>
    static SceneObject MakeTree()
    {
        var tree = new SceneObject("Tree");
        var crown = new SceneObject("Crown", tree.Transform);
        crown.Transform.LocalPosition = new Vector3(0, 3, 0);
        crown.Add<Ball>(ball => (ball.radius, ball.color) = (2, new Color(0, 1, 0)));
        new SceneObject("Bush", tree.Transform).Add<Ball>(ball => ball.radius = 0.5f);
        return tree;
    }
}
