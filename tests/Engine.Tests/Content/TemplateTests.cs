/*
 * Tests how XML templates become scene objects: how attributes and child elements fill the fields
 * of scripts, how a file changes its base, how keys blend attributes, and how an instance is
 * restored. The nested scripts exist to offer one field of each supported kind; the XML names them
 * and their fields literally. Most tests write files with SomeContent, instantiate a template or
 * load a scene, and compare the fields. The lantern text is shared by three tests, so a change to
 * it shows in all of them.
 */
using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Engine.Tests;

public class TemplateTests
{
    public enum Mood
    {
        Calm,
        Merry,
    }

    /// <summary>Takes every kind of field.</summary>
    public sealed class Lantern : Script
    {
        public float oil = 3;
        public Mood mood;
        public Vector3[] sparks = [];
        public Color? glow;
        public string text = "";
        public Ball? globe;
        public Transform? post;
        public SceneObject? self;
        public List<SceneObject> others = [];
        public Template? moth;
        public List<Wick> wicks = [];
        public Hook hook;
        /// <summary>
        /// Keeps how many wicks there were when OnCreated ran. The test expects 2, which proves
        /// that the child elements are read before the script is told of its creation.
        /// </summary>
        public int createdWith;

        protected override void OnCreated() => createdWith = wicks.Count;
    }

    public sealed class Wick
    {
        public string name = "";
        public float length;
        public Ball? flame;
    }

    /// <summary>
    /// The field initializers run only through the constructor; a plain default value would have
    /// strength 0. As the test expects 5 where the XML gives only a height, the reader has to
    /// construct the struct and not merely fill a zeroed one.
    /// </summary>
    public struct Hook()
    {
        public float strength = 5;
        public float height;
    }

    public abstract class Carrier<T> : Script where T : struct
    {
        /// <summary>
        /// PassOn lets the attributes of the script's element reach the fields of this struct:
        /// weight="12" on LoadCarrier ends up in carried.weight.
        /// </summary>
        [PassOn] public T carried;
    }

    public struct Load()
    {
        public float weight = 7;
        public SceneObject? box;
    }

    /// <summary>
    /// Because of OncePerObject, a LoadCarrier element in a derived file changes the inherited one
    /// instead of adding a second.
    /// </summary>
    [OncePerObject]
    public sealed class LoadCarrier : Carrier<Load>;

    public sealed class Flipbook : Script
    {
        public List<Page> pages = [];
    }

    public sealed class Page
    {
        public string of = "";
        public float time;

        /// <summary>
        /// Takes those attributes of the page that belong to the object named in 'of', in the order
        /// they are written; time stays a field of the page. Without an 'of', they belong to the
        /// object that carries the script.
        /// </summary>
        [AttributesOf("of")] public AttributeValue[] values = [];
    }

    /// <summary>
    /// References name an object, a path such as Globe/Flame, or 'this'. Wick elements are
    /// collected by the list of that type, whereas the single struct is addressed by its field
    /// name, hook. Semicolons separate the entries of arrays and lists but are plain text in a
    /// string field.
    /// </summary>
    const string lantern = """
        <Object tag="light">
          <Ball name="Globe" at="0 2 0" radius="0.5" color="#ff0000"><Ball name="Flame" radius="0.1"/></Ball>
          <Object name="Post" active="false"/>
          <Lantern oil="1.5" mood="Merry" sparks="1 0 0; 0 1 0" glow="#00ff00" text="so; so" globe="Globe" post="Post" self="this"
                   others="Post; Globe/Flame" moth="Insects/Moth">
            <Wick name="long" length="2" flame="Flame"/>
            <Wick name="short"/>
            <hook height="4"/>
          </Lantern>
          <LoadCarrier weight="12" box="Post"/>
        </Object>
        """;

    [Fact]
    public void Elements_set_every_kind_of_field() => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        using var content = new SomeContent(("objects/Lights/Lantern.xml", lantern), ("objects/Insects/Moth.xml", "<Object/>"));
        var one = Template.At("Lights/Lantern").Instantiate(new Vector3(5, 0, 0), Quaternion.Identity);
        var script = one.Get<Lantern>()!;

        Assert.Empty(errors.All);
        Assert.Equal(("Lantern", "light", "Lights/Lantern"), (one.Name, one.Tag, one.Template!.Address));
        Assert.Equal((1.5f, Mood.Merry, "so; so", 2), (script.oil, script.mood, script.text, script.createdWith));
        Assert.Equal([Vector3.UnitX, Vector3.UnitY], script.sparks);
        Assert.Equal(new Color(0, 1, 0), script.glow);
        // The instance stands at (5, 0, 0) and the globe at (0, 2, 0) within it, which gives (5,
        // 2, 0).
        Assert.Equal(new Vector3(5, 2, 0), script.globe!.Transform.Position);
        Assert.Same(one, script.self);
        Assert.Equal(["Post", "Flame"], script.others.Select(static other => other.Name));
        Assert.False(script.post!.Object.IsActiveInScene);
        Assert.Equal([("long", 2f), ("short", 0f)], script.wicks.Select(static wick => (wick.name, wick.length)));
        Assert.Equal("Flame", script.wicks[0].flame!.Object.Name);
        Assert.Equal((5f, 4f), (script.hook.strength, script.hook.height));
        Assert.Equal((12f, script.post.Object), (one.Get<LoadCarrier>()!.carried.weight, one.Get<LoadCarrier>()!.carried.box));
        Assert.Equal("Moth", script.moth!.Instantiate(one.Transform).Name);

        // A second instance must have its own array and its own ball, or a change to one lantern
        // would show in the other.
        var other = one.Template.Instantiate().Get<Lantern>()!;
        Assert.NotSame(script.sparks, other.sparks);
        Assert.NotSame(script.globe, other.globe);
    });

    [Fact]
    public void A_base_is_taken_over_and_changed() => OwnThread.Run(() =>
    {
        using var errors = new LoggedErrors();
        using var content = new SomeContent(
            ("objects/Lights/Lantern.xml", lantern), ("objects/Insects/Moth.xml", "<Object/>"),
            ("objects/Red.xml", """
                <Object base="Lights/Lantern" tag="red">
                  <Ball name="Globe" radius="2"/>
                  <Object name="Globe/Flame" at="0 1 0"/>
                  <Wick name="long" length="9"/>
                  <LoadCarrier weight="1"/>
                  <Object name="Sign"/>
                </Object>
                """),
            ("scenes/Place.xml", """<Scene><Object name="A" base="Red" at="1 0 0"/><Object base="Red"><Object name="Post"><Ball name="Knob"/></Object></Object></Scene>"""));
        Scenes.Load("scenes/Place");
        var scene = Scenes.Current;
        Assert.Empty(errors.All);
        // The second object has no name of its own and takes that of its template, Red.
        Assert.Equal(["A", "Red"], new[] { scene.Children[0].Object.Name, scene.Children[1].Object.Name });

        var one = scene.Children[0].Object;
        var globe = one.Find("Globe")!;
        // Only the tag and the radius are overridden; colour and place still come from the base.
        Assert.Equal(("red", 2f, new Color(1, 0, 0), new Vector3(0, 2, 0)), (one.Tag, globe.Get<Ball>()!.radius, globe.Get<Ball>()!.color, globe.Transform.LocalPosition));
        Assert.Equal((0.1f, Vector3.UnitY), (globe.Find("Flame")!.Get<Ball>()!.radius, globe.Find("Flame")!.Transform.LocalPosition));
        // The Wick named 'long' is matched by its name and gets 9, and 'short' keeps the default
        // length 0. Had it been added instead, there would be three.
        Assert.Equal([9f, 0f], one.Get<Lantern>()!.wicks.Select(static wick => wick.length));
        Assert.Equal(1, one.GetAllBelow<LoadCarrier>().Single().carried.weight);
        Assert.Equal(["Globe", "Post", "Sign"], Enumerable.Range(0, 3).Select(i => one.Transform.Children[i].Object.Name));
        // Post is inactive in the base and stays so when a child is added, hence the search among
        // inactive objects.
        Assert.NotNull(Scenes.Find("Post/Knob", inactive: true));
    });

    [Fact]
    public void Keys_hold_attributes_of_others() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(("objects/Lamp.xml", """
            <Object>
              <Ball name="Globe" at="0 2 0" radius="1"/>
              <Flipbook>
                <Page of="Globe" time="0.2" at="0 3 0" radius="2" color="#000000"/>
                <Page of="Globe" time="0.4" at="0 4 0"/>
                <Page turn="0 720 0"/>
              </Flipbook>
            </Object>
            """));
        var lamp = Template.At("Lamp").Instantiate();
        var globe = lamp.Find("Globe")!;
        var pages = lamp.Get<Flipbook>()!.pages;
        var (first, second) = (pages[0].values[0], pages[1].values[0]);
        Assert.Equal(["at", "radius", "color"], pages[0].values.Select(static value => value.Name));
        // Both are the 'at' of the same globe and so can be blended with each other; 'radius' of
        // that globe is another attribute.
        Assert.True(first.IsSameAttribute(second) && !first.IsSameAttribute(pages[0].values[1]));

        // Halfway from height 3 to height 4.
        first.Apply(second, 0.5f);
        Assert.Equal(new Vector3(0, 3.5f, 0), globe.Transform.LocalPosition);
        // The second number takes the blend from the original to the key, here 0 and thus height
        // 2. The third says how far the present value moves there: half of the way from 3.5 to 2
        // is 2.75.
        first.Original.Apply(first, 0, 0.5f);
        Assert.Equal(new Vector3(0, 2.75f, 0), globe.Transform.LocalPosition);
        pages[0].values[2].Original.Apply(pages[0].values[2], 0.5f);
        Assert.Equal(new Color(0.5f, 0.5f, 0.5f), globe.Get<Ball>()!.color);
        // An eighth of 720 degrees is 90, which turns forward to +X. As a rotation, 720 degrees
        // equals no turn at all, so the angles themselves have to be blended.
        pages[2].values[0].Original.Apply(pages[2].values[0], 0.125f);
        Assert.True(Vector3.Distance(Vector3.UnitX, lamp.Transform.Forward) < 0.001f);
    });

    [Fact]
    public void An_instance_is_put_back_to_its_state() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(("objects/Lights/Lantern.xml", lantern), ("objects/Insects/Moth.xml", "<Object/>"));
        var lamp = Template.At("Lights/Lantern").Instantiate(Vector3.One, Quaternion.Identity);
        lamp.Get<Lantern>()!.oil = 0;
        lamp.Transform.LocalScale = new Vector3(3);
        var globe = lamp.Find("Globe")!;
        globe.Get<Ball>()!.color = Color.Black;
        globe.Active = false;
        globe.Transform.SetAsLast();
        // Restore has to make this object anew, and both references to it, the lantern's post and
        // the carrier's box, must then lead to the new one.
        lamp.Find("Post", inactive: true)!.Destroy();
        new SceneObject("Rubbish", globe.Transform);
        lamp.Get<LoadCarrier>()!.Remove();

        lamp.Restore();
        Assert.Equal(1.5f, lamp.Get<Lantern>()!.oil);
        // Scale returns to the template's, but the instance stays where it was placed.
        Assert.Equal((Vector3.One, Vector3.One), (lamp.Transform.LocalScale, lamp.Transform.Position));
        Assert.Equal((new Color(1, 0, 0), true), (globe.Get<Ball>()!.color, globe.Active));
        // The globe was moved to the end and Post destroyed, so this checks that the order of the
        // children is restored, not merely their presence.
        Assert.Equal(["Globe", "Post"], Enumerable.Range(0, lamp.Transform.Children.Count).Select(i => lamp.Transform.Children[i].Object.Name));
        Assert.Null(lamp.Find("Rubbish"));
        Assert.Equal((12f, lamp.Get<Lantern>()!.post!.Object), (lamp.Get<LoadCarrier>()!.carried.weight, lamp.Get<LoadCarrier>()!.carried.box));
        Assert.False(lamp.Get<Lantern>()!.post!.Object.Active);
    });

    [Fact]
    public void A_place_replaces_colours_while_it_is_open() => OwnThread.Run(() =>
    {
        using var content = new SomeContent(
            ("palette.xml", """<Palette><Ground meadow="#00ff00"/></Palette>"""),
            ("objects/Hill.xml", """<Ball color="meadow"/>"""),
            ("scenes/Summer.xml", """<Scene><Object base="Hill"/></Scene>"""),
            ("scenes/Winter.xml", """<Scene base="scenes/Summer"><Colors meadow="#ffffff"/></Scene>"""));
        // Winter takes its hill from Summer and changes only the meaning of 'meadow'. Loading
        // Summer afterwards must give green again, so the replacement may not outlast its scene.
        Scenes.Load("scenes/Winter");
        Assert.Equal(Color.White, Scenes.Get<Ball>()!.color);
        Scenes.Load("scenes/Summer");
        Assert.Equal(new Color(0, 1, 0), Scenes.Get<Ball>()!.color);
    });
}
