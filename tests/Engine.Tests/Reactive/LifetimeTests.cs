/*
 * Checks that LifetimeController.End runs what was registered on its Lifetime in reverse order and
 * just once, takes nested lifetimes along, and leaves no trace of nested ones that ended earlier.
 */
namespace Grellix.Engine.Tests;

public class LifetimeTests
{
    [Fact]
    public void The_end_comes_once_the_last_first_and_for_all_that_is_nested()
    {
        var order = "";
        var controller = new LifetimeController();
        var lifetime = controller.Lifetime;
        lifetime.Register(() => order += "1");
        var gone = lifetime.CreateNested();
        gone.Lifetime.Register(() => order += "gone ");
        lifetime.CreateNested().Lifetime.Register(() => order += "2");
        lifetime.Register(() => throw new InvalidOperationException("stuck"));
        lifetime.Register(() => lifetime.Register(() => order += "never"));
        lifetime.Register(() => order += "3");

        // The nested one ends first and adds "gone ". Then the end goes backwards through 3, 2 and
        // 1: the callback that throws does not stop the rest, and what is registered during or
        // after the end does not run.
        gone.End();
        controller.End();
        controller.End();
        lifetime.Register(() => order += "never");
        Assert.Equal("gone 321", order);
        Assert.True(lifetime.IsEnded && lifetime.CreateNested().Lifetime.IsEnded);
    }

    [Fact]
    public void Nested_lifetimes_come_and_go_without_leaving_anything()
    {
        var controller = new LifetimeController();
        var ended = 0;
        var kept = Enumerable.Range(0, 100).Select(_ => controller.Lifetime.CreateNested()).ToList();
        kept.ForEach(one => one.Lifetime.Register(() => ended++));
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100_000; i++) controller.Lifetime.CreateNested().End();
        // Allows 200 bytes for each nested lifetime.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100_000 * 200);

        kept[50].End();
        controller.End();
        // The one ended early is counted once and not again with its parent, so the sum is 100 and
        // not 101.
        Assert.Equal(100, ended);
    }
}
