/*
 * Checks what is left when scenes change: the objects of a left scene can be collected, and
 * survivors stay alive. Busybody ties itself to tweens, frame steps, reactions, tasks and a timed
 * destruction, so that one forgotten registration would keep it reachable. The first test enters
 * the same scene ten times, leaves it, and then counts weak references that still have a target.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Grellix.Engine.Tests;

public class SceneTests
{
    /// <summary>Holds on to the world in all ways that a script has.</summary>
    public sealed class Busybody : Script
    {
        /// <summary>
        /// Static, so it outlives the scenes. A reaction that stayed registered here would hold its
        /// script and object in memory.
        /// </summary>
        public static readonly Atom<int> News = new(0);

        protected override void OnEnabled()
        {
            Tween.Number(0, 1, 1, _ => Transform.LocalPosition = Vector3.One).Of(Object).Loop();
            Frame.On(FrameStep.Systems, EnabledLifetime, () => Transform.LocalPosition = Vector3.Zero);
            _ = new Reaction(Lifetime, () => Object.Name = $"{News.Value}");
            Walk().Forget();
            // Far longer than the test runs, so this destruction is still pending when the scene
            // is left.
            Object.Destroy(1000);
        }

        async Task Walk()
        {
            while (!WhileAlive.IsCancellationRequested) await Wait.Seconds(0.1f, WhileAlive);
            Object.Name = "over";
        }
    }

    /// <summary>
    /// One script sits on an object and one on the scene itself, so both kinds of owner are tried.
    /// </summary>
    const string place = """<Scene><Object name="House"><Busybody/><Ball/></Object><Busybody/></Scene>""";

    [Fact]
    public void Nothing_of_a_scene_is_left_after_it_was_entered_ten_times() => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        using var content = new SomeContent(("scenes/A.xml", place), ("scenes/B.xml", "<Scene/>"));
        var seen = new List<WeakReference>();
        for (var i = 0; i < 10; i++) Visit(seen);
        Scenes.Load("scenes/B");
        // Gives what was cancelled with the last scene, such as the waiting Walk, some frames to
        // run out before memory is collected.
        for (var i = 0; i < 3; i++) Frame.Turn(0.1);

        GC.Collect();
        GC.WaitForPendingFinalizers();
        // The second pass takes what became free only through the finalizers of the first.
        GC.Collect();
        // Ten visits, two scripts, and for each the script and its object: 10 × 2 × 2 = 40. The
        // count also guards the next line, which an empty list would pass.
        Assert.Equal(40, seen.Count);
        Assert.Equal(0, seen.Count(static one => one.IsAlive));
        Assert.Equal(0, TweenLoop.Current.Count);
        Assert.Empty(errors.All);
    });

    /// <summary>
    /// Must stay a method of its own: inlined, its local references could live on in the test's
    /// stack frame and keep the objects from being collected.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static void Visit(List<WeakReference> seen)
    {
        Scenes.Load("scenes/A");
        for (var i = 0; i < 3; i++) Frame.Turn(0.1);
        foreach (var script in Scenes.GetAll<Busybody>()) seen.AddRange([new WeakReference(script), new WeakReference(script.Object)]);
    }

    [Fact]
    public void Survivors_stay_and_all_others_go() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(("scenes/A.xml", """<Scene><Object name="House"/></Scene>"""), ("scenes/B.xml", "<Scene/>"));
        var a = Scenes.Load("scenes/A").Result;
        var (house, keeper) = (Scenes.Find("House")!, new SceneObject("Keeper", a.Children[0]));
        keeper.SurviveScenes();
        SceneObject? guest = null;
        var isAllThere = false;
        // The guest is made later; the lambda captures the variable, not its value, and reads it
        // when scene A ends. At that moment objects of both scenes must still be alive.
        a.Lifetime.Register(() => isAllThere = house.IsAlive && guest!.IsAlive);

        var b = Scenes.Add("scenes/B").Result;
        Assert.True(house.IsAlive && a.IsOpen && Scenes.Current == b);
        guest = new SceneObject("In the later scene");
        // The failed load must be noticed before anything is left, so the house is still there.
        Assert.IsType<KeyNotFoundException>(Scenes.Load("scenes/Atlantis").Exception!.InnerException);
        Assert.True(house.IsAlive);

        Scenes.Load("scenes/B");
        Assert.True(isAllThere);
        Assert.False(guest.IsAlive || house.IsAlive || a.IsOpen || b.IsOpen);
        Assert.True(keeper.IsAlive);
    });
}
