/*
 * Checks how things in the world become widgets. A source puts data objects into a
 * UiDynamicContext, and the factories registered there with Get turn them into reactive lists of
 * widgets. Three sources are tried: one that follows entities, one with a time limit, and one
 * whose effects say themselves when they have played. They use the small world and context of the
 * test class, which are new for each test. Two tests stand apart: one plays the whole game to
 * compare the creature's prey with where units are seen, the other gathers small gains into whole
 * numbers.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class WorldWidgetTests
{
    readonly World world = new();
    readonly UiDynamicContext context = new();

    struct Lamp
    {
        public string Key;
    }

    /// <summary>
    /// KeyWhenMade is fixed when the widget is made. It shows that the data was filled before the
    /// factory saw it, and later which widget was kept.
    /// </summary>
    sealed record LampWidget(GateTimerUiDynamicData Data, string KeyWhenMade) : Widget;

    sealed record DataWidget<T>(T Data) : Widget;

    sealed class LampSystem(World world, UiDynamicContext context)
        : TrackedUiDataSystem<GateTimerUiDynamicData>(context, world.Filter.With<Lamp>().Build(), lifetime => new(lifetime))
    {
        protected override void Fill(Entity entity, GateTimerUiDynamicData data) => data.GateKey = entity.Get<Lamp>().Key;
    }

    [Fact]
    public void Nothing_hides_whom_he_hunts() => WholeGame.Play([static game =>
    {
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("west_meadow").Pos);
        var creature = RenderWorld.Current.KeptInSight!;
        for (var i = 0; i < 300 && creature.Prey.Count == 0; i++) TestInterface.Turn(1);
        Assert.NotEmpty(creature.Prey);
        Assert.All(creature.Prey, prey => Assert.True(prey.W is > 0.5f and < 5 && Vector3.Distance(prey.AsVector3(), creature.Transform.Position) < 40, $"{prey}"));

        var held = World.Default.Filter.With<UnitCatchingMarker>().With<UnitAsideComponent>().With<PlayerNearbyMarker>().Without<UnitFsmStates.JumpingToHero>().Build();
        var aside = 0;
        for (var i = 0; i < 1200 && aside < 10; i++)
        {
            TestInterface.Turn(1);
            foreach (var unit in held)
            {
                // With a tolerance of 0.5 below, only an offset of at least 1 can tell the shifted
                // place of a unit from its real one.
                if (unit.Get<UnitAsideComponent>().offset.Length() < 1) continue;
                // Counts sightings and not units: the same unit counts again in the next turn.
                aside++;
                var seen = UnitAsideComponent.PositionOf(unit);
                Assert.Contains(creature.Prey, prey => Vector2.Distance(new(prey.X, prey.Z), new(seen.X, seen.Z)) < 0.5f);
            }
        }

        Assert.True(aside >= 10, $"{aside}");
    }], content: "");

    [Fact]
    public void Many_small_gains_are_told_in_whole_numbers_now_and_then()
    {
        var gathered = new GatheredNumber();
        var told = new List<float>();
        for (var frame = 0; frame < 90; frame++)
        {
            // Thirty times 0.25 makes 7.5. The first 1 is told as soon as it is whole, in the
            // fourth frame; the remaining 6.5 are told as 6 after a pause that outlasts the gains.
            if (frame < 30) gathered.Add(0.25);
            if (gathered.Take(1 / 60f) is var whole && whole > 0) told.Add(whole.ToFloatUnsafe());
        }

        Assert.Equal(new[] { 1f, 6 }, told); // the half that is left comes with the next one
    }

    [Fact]
    public void Widgets_come_and_go_with_their_entities()
    {
        var early = context.Get(Lifetime.Eternal, (GateTimerUiDynamicData data) => new LampWidget(data, data.GateKey));
        var group = new SystemGroup();
        group.Add(new LampSystem(world, context));
        world.AddGroup(0, group);
        var (a, b) = (Make("a"), Make("b"));
        world.Update(0.1f);
        // Registered when the data is already there, unlike the early one, and must still receive
        // it. For b the factory returns null, which makes no widget, so only a is left.
        var late = context.Get(Lifetime.Eternal, (GateTimerUiDynamicData data) => data.GateKey == "b" ? null : new LampWidget(data, data.GateKey));
        Assert.Equal(["a", "b"], Keys(early));
        Assert.Single(late.Value);

        var used = ((LampWidget)early.Value[0]).Data;
        var reads = 0;
        var key = new Computed<string>(Lifetime.Eternal, () =>
        {
            reads++;
            return used.GateKey;
        });
        _ = key.Value;
        world.Update(0.1f);
        _ = key.Value;
        Assert.Equal(1, reads); // written again, but not different

        a.Destroy();
        // This update gives back the data of a before c is made. So c gets the same object, and
        // the computed key that read it changes to "c".
        world.Update(0.1f);
        Make("c");
        world.Update(0.1f);
        Assert.Equal(["b", "c"], Keys(early));
        Assert.Same(used, ((LampWidget)early.Value[1]).Data);
        Assert.Equal("c", key.Value);

        b.Set(new Lamp { Key = "d" });
        world.Update(0.1f);
        // Still the widget that was made for b; only its data has changed.
        Assert.Equal("d", ((LampWidget)early.Value[0]).Data.GateKey);

        // Without its group the system withdraws its widgets and disposes their data. The entities
        // b and c live on, so adding the group again brings two widgets back.
        world.RemoveGroup(group);
        Assert.Empty(early.Value);
        Assert.Empty(late.Value);
        Assert.Throws<ObjectDisposedException>(() => used.GateKey);
        world.AddGroup(0, group);
        world.Update(0.1f);
        Assert.Equal(2, early.Value.Count);
    }

    [Fact]
    public void Timed_widgets_linger_and_go_with_their_entity()
    {
        var shown = context.Get(Lifetime.Eternal, (UnitHealthBarUiDynamicData data) => new DataWidget<UnitHealthBarUiDynamicData>(data));
        using var bars = new TimedUiData<UnitHealthBarUiDynamicData>(world, context, lifetime => new(lifetime));
        var (a, b) = (Make("a"), Make("b"));
        foreach (var entity in new[] { a, b }) bars.Show(entity, 1, static (entity, data) => data.UnitKey = entity.Get<Lamp>().Key);
        Pass(0.9f);
        // Renewed with 0.1 seconds left. The callback throws to prove that a bar already shown is
        // not filled again. After the next 0.9 seconds a has 0.1 left, while the time of b is
        // over.
        bars.Show(a, 1, static (_, _) => throw new InvalidOperationException("It is shown already"));
        Pass(0.9f);
        Assert.Equal("a", ((DataWidget<UnitHealthBarUiDynamicData>)Assert.Single(shown.Value)).Data.UnitKey);
        a.Destroy();
        // No time passes in between: the end of the entity alone takes the bar away.
        Assert.Empty(shown.Value);

        void Pass(float seconds)
        {
            world.Commit();
            bars.Update(seconds, static (_, _) => true);
        }
    }

    [Fact]
    public void Effects_are_withdrawn_when_they_have_played()
    {
        var shown = context.Get(Lifetime.Eternal, (DamageEffectDynamicData data) => new DataWidget<DamageEffectDynamicData>(data));
        using var effects = new PlayedUiData<DamageEffectDynamicData>(context, lifetime => new(lifetime));
        var first = Play(1);
        Play(2);
        first.IsPlayed = true;
        effects.RemovePlayed();
        Assert.Equal(2, ((DataWidget<DamageEffectDynamicData>)Assert.Single(shown.Value)).Data.Damage);
        // The withdrawn object is used again, with its mark of having played taken back. Otherwise
        // the next RemovePlayed would withdraw the new effect at once.
        Assert.Same(first, Play(3));
        Assert.False(first.IsPlayed);
        // The object is on show again, and the context refuses to hold it twice.
        Assert.Throws<InvalidOperationException>(() => context.Add(first));

        DamageEffectDynamicData Play(int damage)
        {
            var data = effects.Take();
            data.Damage = damage;
            effects.Play(data);
            return data;
        }
    }

    static IEnumerable<string> Keys(IReactive<IReadOnlyList<Widget>> widgets) => widgets.Value.Select(widget => ((LampWidget)widget).KeyWhenMade);

    Entity Make(string key)
    {
        var entity = world.CreateEntity();
        entity.Set(new Lamp { Key = key });
        entity.Set(new PositionComponent { position = Vector3.One });
        return entity;
    }
}
