using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What somebody's arms hold who runs somewhere: among many, past small change, behind a page, beside red ground.</summary>
public class CrowdTests
{
    /// <summary>He runs into the thickest of them without looking, stops there, and looks for so long that all know where he is.</summary>
    [Fact]
    public void Who_runs_into_a_herd_again_and_again_holds_some_each_time() => Play(new Beginning(KeptGame.Read("Frostcap")).With("campfire_1", 5), static (place, hero) => // nothing there asks him to stop
        Assert.InRange(Hunt(place, hero, place.App.Get<UnitZonesModel>().Get("skidders"), runs: 12, secondsOfLooking: 3.2, isKnown: true), 16, 200));

    /// <summary>His best prey pays forty times as much. Whoever stops among them wants them.</summary>
    [Fact]
    public void Small_change_is_left_by_who_runs_past_and_taken_by_who_stops() => Play(new Beginning(KeptGame.Read("Frostcap")), static (place, hero) =>
    {
        var ring = place.App.Get<UnitZonesModel>().Get("meadow");
        Go(place, hero, ring.Pos - 50 * Vector3.UnitX);
        place.Wait(3);
        place.App.Execute(new EmptyCargoHeroCommand(hero.Guid));
        var before = ring.Unit.CaughtCount;
        place.Hold(KeyCode.D);
        for (var i = 0; i < 300 && hero.Position.X < ring.Pos.X; i++) place.Turn();
        Assert.Equal(before, ring.Unit.CaughtCount);
        place.Hold();
        place.Wait(3);
        Assert.True(ring.Unit.CaughtCount > before + 3);
    });

    /// <summary>His basket is empty, and they are all around him.</summary>
    [Fact]
    public void Who_runs_about_among_small_change_catches_it() => Play(new Beginning(KeptGame.Read("Frostcap")), static (place, hero) =>
    {
        var ring = place.App.Get<UnitZonesModel>().Get("meadow");
        Go(place, hero, ring.Pos);
        place.App.Execute(new EmptyCargoHeroCommand(hero.Guid));
        var before = ring.Unit.CaughtCount;
        place.Turn(360, frame => place.Hold(frame / 15 % 2 == 0 ? KeyCode.W : KeyCode.S));
        Assert.True(ring.Unit.CaughtCount > before + 3);
    });

    /// <summary>He stands before the market, hides a part of it, and some come just within his reach and hold out for ever.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void Whoever_stands_before_a_house_stays_there(int north) => Play(new Beginning(KeptGame.Read("Frostcap")).With("black_market", 3), (place, hero) =>
    {
        Assert.True(place.System<ConstructionGeneratorSystem>().TryFind("black_market", out var market));
        Go(place, hero, market.Get<ConstructionComponent>().position - 13 * Vector3.UnitZ);
        var stop = hero.Position;
        place.Turn(360, _ =>
        {
            if (!market.Has<OpenSignMarker>()) return;
            foreach (var entity in place.World.Filter.With<UnitComponent>().Build())
            {
                if (entity.Get<UnitComponent>() is not { model: { Key: "glimmer" } kind }) continue;
                entity.Get<UnitComponent>().currentHealth = kind.MaxHealth;
                entity.Get<PositionComponent>().position = stop + new Vector3(0, 0, north * (hero.CatchingRadius.ToFloatUnsafe() - 1));
            }
        });
        Assert.True(market.Has<OpenSignMarker>());
        Assert.False(place.World.Filter.With<UnitCatchingMarker>().Build().IsEmpty);
        Assert.Equal(stop, hero.Position, static (one, other) => Vector3.Distance(one, other) < 0.1f);
    });

    /// <summary>Whoever he holds already is his.</summary>
    [Fact]
    public void Who_reads_a_page_catches_nobody_else() => WholeGame.Play([static game =>
    {
        var (ring, hero) = (game.Get<UnitZonesModel>().Get("meadow"), game.Get<HeroesModel>().LocationPlayer);
        RoundWalk.Stand(ring.Pos);
        Turn(3);
        NavigatorRoutes.PushStatsMenu(game.App.Navigator!).Forget();
        Turn(3);
        Assert.Equal(2, game.App.Navigator!.Count);
        game.App.ExecuteWithTransaction(new EmptyCargoHeroCommand(hero.Guid));
        var before = ring.Unit.CaughtCount;
        Turn(5);
        Assert.Equal(before, ring.Unit.CaughtCount);
        game.App.Navigator.Back();
        Turn(5);
        Assert.True(ring.Unit.CaughtCount > before);

        static void Turn(double seconds)
        {
            for (var i = 0; i < seconds * 60; i++) Frame.Turn(1 / 60d);
        }
    }], content: "", beginning: new Beginning());

    /// <summary>Nor does he feel those who fight back, whom he doesn't see.</summary>
    [Fact]
    public void Nobody_is_hurt_behind_the_opened_menu() => WholeGame.Play([static game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        TestInterface.Turn(300); // who has just come is spared
        Assert.True(Hit(hero));
        World.Default.Execute(new SetHeroHealthCommand(hero.Guid));
        MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!.Fold(false);
        TestInterface.Turn(5);
        Assert.False(Hit(hero));

        static bool Hit(HeroModel hero)
        {
            var health = hero.CurrentHealth;
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 10, ignoreResist: true, visualEffect: false));
            TestInterface.Turn(2);
            return hero.CurrentHealth < health;
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>With arms that are longer than the red ground is wide: he rests, and nobody throws at him.</summary>
    [Fact]
    public void Arms_start_no_fight_from_beyond_the_red_line() => Play(new Beginning(KeptGame.Read("Steps")).WithUpgrade("Card_Reach", 5), static (place, hero) =>
    {
        var ring = place.App.Get<UnitZonesModel>().Get("nut_grove");
        Go(place, hero, ring.Pos + (ring.Def.maxPatrolArea + ring.Unit.DetectionRadius + 1.5f) * Vector3.UnitX);
        place.App.Execute(new SetHeroHealthCommand(hero.Guid));
        var before = ring.Unit.CaughtCount;
        place.Turn(600, frame => place.Hold(frame / 6 % 2 == 0 ? KeyCode.W : KeyCode.S));
        Assert.Equal((before, hero.Health), (ring.Unit.CaughtCount, hero.CurrentHealth));
    });

    [Theory]
    [InlineData(1.5f, 1000, true)]
    [InlineData(1.5f, 0, false)] // they are too strong for him, and he reads that
    [InlineData(-8, 1000, false)]
    public void Who_rests_outside_red_ground_reads_that_he_has_to_go_closer(float beyond, int health, bool isTold) => Play(new Beginning(KeptGame.Read("Steps")).WithUpgrade("Card_Reach", 5), (place, hero) =>
    {
        var ring = place.App.Get<UnitZonesModel>().Get("nut_grove");
        Go(place, hero, ring.Pos + (ring.Def.maxPatrolArea + ring.Unit.DetectionRadius + beyond) * Vector3.UnitX);
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.Health, health, BoostInfos.Initial);
        var (told, idle) = (false, 0);
        place.Turn(300, _ =>
        {
            if (place.System<FishingRodsHuntSystem>().AreIdle) idle++;
            foreach (var unit in place.World.Filter.With<UnitComponent>().With<UnitSlippedMarker>().Build()) told |= unit.Get<UnitSlippedMarker>().reason == SlipReason.OutsideRed && unit.Get<UnitComponent>().model == ring.Unit;
        });
        Assert.Equal(isTold, told);
        Assert.Equal(beyond > 0, idle > 200); // his ring is faint meanwhile
    });

    /// <summary>The high way passes the Moths, and ends at the sign that he reads then. Those that he has woken on their ground turn back.</summary>
    [Fact]
    public void On_the_way_to_the_gate_of_giants_and_before_it_nobody_is_hit() => Play(new Beginning(KeptGame.Read("Underroot")).With("cocoon", 3), static (place, hero) =>
    {
        Go(place, hero, place.App.Get<UnitZonesModel>().Get("moths").Pos + 15 * Vector3.UnitX);
        for (var i = 0; i < 600 && hero.CurrentHealth >= hero.Health; i++) place.Turn();
        Assert.True(hero.CurrentHealth < hero.Health);
        foreach (var (x, z) in new[] { (-20f, -420f), (10, -416), (39, -415) })
        {
            Go(place, hero, new Vector3(x, 0, z));
            place.Wait(2); // what was thrown before lands
            var health = hero.CurrentHealth;
            place.Wait(6);
            Assert.True(hero.CurrentHealth >= health && hero.CurrentHealth > BigDouble.Zero, $"{health} → {hero.CurrentHealth} at {x}, {z}");
        }
    });

    /// <summary>He stands among those that bite, and each bite empties his arms. Nobody is too strong of whom he has just caught one.</summary>
    [Theory]
    [InlineData(8, UiConstants.Messages.TOO_STRONG)]
    [InlineData(8, UiConstants.Messages.LURE_ONE, true)]
    [InlineData(1000, UiConstants.Messages.LURE_ONE)]
    public void Who_is_shaken_off_twice_without_a_catch_hears_what_else_he_can_do(int health, string advice, bool hasCaught = false) => Play(new Beginning().With("upgrades", 6).BehindEastGate(), (place, hero) =>
    {
        var heard = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        hero.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.Health, health - hero.Health, BoostInfos.Initial);
        var ring = place.App.Get<UnitZonesModel>().Get("snappers");
        if (hasCaught) place.App.Execute(new PutCargoToHeroCommand(hero.Guid, ring.UnitKey, default, null));
        for (var i = 0; i < 2; i++)
        {
            if (advice != UiConstants.Messages.TOO_STRONG) Assert.DoesNotContain(advice, heard); // that comes first
            Go(place, hero, ring.Pos);
            for (var second = 0; second < 7; second++)
            {
                place.Wait(1);
                place.App.Execute(new SetHeroHealthCommand(hero.Guid, 1)); // who stands there doesn't live for long
            }

            Go(place, hero, ring.Pos + 60 * Vector3.UnitX);
            place.Wait(10);
        }

        Assert.Single(heard, advice);
        Assert.Equal(advice != UiConstants.Messages.TOO_STRONG, heard.Exists(static key => key is UiConstants.Messages.LOAD_AT_STAKE or UiConstants.Messages.UNITS_ATTACK)); // both say to keep circling
    });

    /// <summary>A slow player has just come to them: his grip is weak, he steers in short runs, and stands most of the time.</summary>
    [Fact]
    public void Who_has_just_met_Blubs_catches_some() => Play(new Beginning().With("upgrades", 8).With("black_market", 3).With("spring", 4).With("burrow", 4).BehindEastGate().With(OpenSecondGate), static (place, hero) =>
    {
        var ring = place.App.Get<UnitZonesModel>().Get("bubbles");
        place.App.Write(static data => data.Currencies.Get(CurrencyKeys.Money).BestHunt.Value = 3000);
        Assert.InRange(Hunt(place, hero, ring, runs: 10, secondsOfLooking: 2, isKnown: false), 7, 100);
    });

    /// <summary>Of twelve, with as weak a grip. The others are still in the picture.</summary>
    [Fact]
    public void Three_small_loops_among_Blubs_bring_a_good_part_of_them() => Play(new Beginning().With("upgrades", 8).With("black_market", 3).With("spring", 4).With("burrow", 4).BehindEastGate().With(OpenSecondGate), static (place, hero) =>
    {
        var ring = place.App.Get<UnitZonesModel>().Get("bubbles");
        place.App.Write(data => data.CurrentLocationZone.Value = CoreConstants.LocationZones.At(ring.Pos));
        Go(place, hero, ring.Pos - 30 * Vector3.UnitX);
        place.Wait(4);
        place.Hold(KeyCode.D);
        for (var i = 0; i < 300 && hero.Position.X < ring.Pos.X - 5; i++) place.Turn();
        KeyCode[][] round = [[KeyCode.D], [KeyCode.D, KeyCode.S], [KeyCode.S], [KeyCode.S, KeyCode.A], [KeyCode.A], [KeyCode.A, KeyCode.W], [KeyCode.W], [KeyCode.W, KeyCode.D]];
        place.Turn(3 * 96, frame => place.Hold(round[frame / 12 % round.Length]));
        Assert.InRange(ring.Unit.CaughtCount, 5, 12);
        foreach (var unit in place.World.Filter.With<UnitComponent>().With<PositionComponent>().Build())
            if (unit.Get<UnitComponent>().model == ring.Unit) Assert.InRange(Vector3.Distance(unit.Get<PositionComponent>().position, ring.Pos), 0, 32);
    });

    /// <summary>Runs towards the nearest for a moment, looks, and so on.</summary>
    /// <returns>How many he has caught.</returns>
    static int Hunt(PlayedPlace place, HeroModel hero, UnitZoneModel ring, int runs, double secondsOfLooking, bool isKnown)
    {
        const int Known = 1000;
        var before = isKnown ? Known : 0;
        place.App.Write(data => (data.Units.Get(ring.UnitKey).CaughtCount.Value, data.CurrentLocationZone.Value) = (before, CoreConstants.LocationZones.At(ring.Pos)));
        Go(place, hero, ring.Pos - 30 * Vector3.UnitX);
        place.Wait(4);
        var units = place.World.Filter.With<UnitComponent>().With<PositionComponent>().Build();
        for (var i = 0; i < runs; i++)
        {
            var (nearest, least) = (ring.Pos, float.MaxValue);
            foreach (var unit in units)
                if (unit.Get<UnitComponent>().model == ring.Unit && unit.Get<PositionComponent>().position is var one && Vector3.Distance(one, hero.Position) is var way && way < least) (nearest, least) = (one, way);
            var to = nearest - hero.Position;
            place.Hold(MathF.Abs(to.X) > MathF.Abs(to.Z) ? to.X > 0 ? KeyCode.D : KeyCode.A : to.Z > 0 ? KeyCode.W : KeyCode.S);
            place.Wait(0.7);
            place.Hold();
            place.Wait(secondsOfLooking);
            place.App.Execute(new EmptyCargoHeroCommand(hero.Guid));
        }

        return ring.Unit.CaughtCount - before;
    }

    static void OpenSecondGate(GameData data) => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;

    static void Go(PlayedPlace place, HeroModel hero, Vector3 spot)
    {
        place.World.Ground.Nearest(spot, 30, out var dry);
        RoundWalk.Stand(dry);
        place.Turn(3);
    }

    static void Play(Beginning beginning, Action<PlayedPlace, HeroModel> play) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: beginning.Save());
        place.Enter("scenes/Main");
        place.Turn(3);
        play(place, place.App.Get<HeroesModel>().LocationPlayer);
    });
}
