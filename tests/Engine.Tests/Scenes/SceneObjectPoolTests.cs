/*
 * Checks that the pool hands a returned object out again in its template's state, and that hiding
 * an object keeps its entity's values. The tests share the content made by Content(), a Lamp with
 * a ChargeProvider of amount 7 and a child Flame. That 7 is the mark of freshly filled data: the
 * tests write 1 or 3 over it and then look at which number comes back.
 */
using System.Numerics;

namespace Grellix.Engine.Tests;

public class SceneObjectPoolTests
{
    public struct Charge
    {
        public int amount;
    }

    public sealed class ChargeProvider : EntityProvider<Charge>;

    [Fact]
    public void An_instance_is_taken_back_and_is_as_new_the_next_time() => OwnThread.Run(() =>
    {
        using var content = Content();
        var lamp = Template.At("Lamp");
        var one = SceneObjectPool.Instantiate(lamp, Vector3.UnitX, Quaternion.Identity);
        // Scale, child, a move under way and a component value are spoilt one after the other, so
        // that reuse has to undo each of these.
        one.Transform.LocalScale = new Vector3(3);
        one.Find("Flame")!.Destroy();
        one.Transform.MoveTo(new Vector3(9), 1);
        EntityProvider.TryGetEntity(one, out var entity);
        entity.Get<Charge>().amount = 1;

        SceneObjectPool.Destroy(one);
        // The second return must not put the lamp into the pool twice, or the last assertion would
        // get the same instance while it is still in use.
        SceneObjectPool.Destroy(one);
        Assert.False(one.IsActiveInScene);
        Frame.Turn(0.5);

        var again = SceneObjectPool.Instantiate(lamp, Vector3.UnitY, Quaternion.Identity);
        Assert.Same(one, again);
        // A frame passes before the position is read, so a move left over from the first use would
        // show here.
        Frame.Turn(0.5);
        Assert.Equal((Vector3.UnitY, Vector3.One), (again.Transform.Position, again.Transform.LocalScale));
        Assert.NotNull(again.Find("Flame"));
        // The object is the same but its entity is not, so a handle kept from the first use
        // doesn't match the new one.
        Assert.True(EntityProvider.TryGetEntity(again, out var next) && next != entity);
        Assert.Equal(7, next.Get<Charge>().amount);
        Assert.NotSame(one, SceneObjectPool.Instantiate(lamp, default, Quaternion.Identity));
    });

    [Fact]
    public void What_cannot_be_taken_back_does_no_harm() => OwnThread.Run(() =>
    {
        using var content = Content();
        using var log = new LogCapture();
        var stranger = Template.At("Lamp").Instantiate();
        SceneObjectPool.Destroy(stranger);
        SceneObjectPool.Destroy(null);
        Assert.False(stranger.IsAlive);
        Assert.Equal(["[SceneObjectPool] PoolID component not attached (Lamp)", "[SceneObjectPool] object is null"], log.Messages);
        Assert.Throws<ArgumentNullException>(() => SceneObjectPool.Instantiate(null!, default, Quaternion.Identity));

        var lamp = SceneObjectPool.Instantiate(Template.At("Lamp"), default, Quaternion.Identity);
        var pool = SceneObjectPool.GetPool(Template.At("Lamp"));
        // The pool was fetched before the scenes are left. After that a late return of the lamp
        // passes quietly and the old pool refuses Get, while Instantiate still works for the same
        // address.
        Scenes.LeaveAll();
        SceneObjectPool.Destroy(lamp);
        Assert.Throws<InvalidOperationException>(() => pool.Get(default, Quaternion.Identity, null));
        Assert.True(SceneObjectPool.Instantiate(Template.At("Lamp"), default, Quaternion.Identity).IsAlive);
    });

    [Fact]
    public void A_hidden_object_finds_its_entity_as_it_was() => OwnThread.Run(() =>
    {
        using var content = Content();
        var lamp = Template.At("Lamp").Instantiate();
        EntityProvider.TryGetEntity(lamp, out var entity);
        entity.Set(new Marker());
        entity.Get<Charge>().amount = 3;
        lamp.Active = false;
        Assert.False(entity.Has<Charge>());
        lamp.Active = true;
        Assert.Equal(3, entity.Get<Charge>().amount);

        lamp.Active = false;
        // With its entity gone, the lamp gets a new one when it is shown, and that starts from the
        // template's 7 instead of the 3 written above.
        entity.Destroy();
        lamp.Active = true;
        Assert.True(EntityProvider.TryGetEntity(lamp, out var next));
        Assert.Equal(7, next.Get<Charge>().amount);
    });

    struct Marker;

    static SomeContent Content() => new(("objects/Lamp.xml", """<Object name="Lamp"><ChargeProvider amount="7"/><Ball name="Flame"/></Object>"""));
}
