using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Herds flee from who stands among them. Whoever runs in has his arms full.</summary>
public class HerdAdviceTests
{
    /// <summary>Three that get away in a row are bad luck enough, two in the same moment count as one. Who has just held some that bite would think that it is about those.</summary>
    [Theory]
    [InlineData(1.3, false, false, 1)]
    [InlineData(0.2, false, false, 0)]
    [InlineData(1.3, true, false, 0)]
    [InlineData(1.3, false, true, 0)]
    public void How_one_catches_several_is_said_once_to_who_loses_them(double pause, bool catchesOne, bool comesFromSnappers, int times) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        var heard = Listen(place);
        place.Enter("scenes/Main");
        place.Wait(1);
        if (comesFromSnappers)
        {
            RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("snappers").Pos);
            place.Wait(0.5);
        }

        var herd = new List<UnitComponent>();
        foreach (var one in place.World.Filter.With<UnitComponent>().Build())
            if (one.Get<UnitComponent>() is { model: { BehaviourType: UnitBehaviourType.escaper, IsHuntOnlyOnQuest: false, IsPrize: false } kind } unit && (herd.Count == 0 || herd[0].model == kind)) herd.Add(unit);
        Assert.InRange(herd.Count, 3, 100);
        RoundWalk.Stand(herd[0].position with { Y = 0 } + 12 * Vector3.UnitX);
        place.App.Write(data => data.Properties.SetBool(GameProperties.Booleans.CheatPlayerDisableCatching.Name, true)); // or chance would decide
        place.Hold(KeyCode.D);
        for (var i = 0; i < 8; i++)
        {
            place.System<ChaseAdviceSystem>().Miss(herd[0].model);
            if (catchesOne) place.App.Write(_ => herd[0].model.Data.CaughtCount.Value++);
            place.Hold(i % 2 == 0 ? KeyCode.A : KeyCode.D);
            place.Wait(pause);
        }

        Assert.Equal(times, heard());
    });

    /// <summary>Unless the line sends him home with his load. Then it can wait until he comes back.</summary>
    [Theory]
    [InlineData(false, 1), InlineData(true, 0)]
    public void Whoever_comes_to_the_first_herd_that_flees_hears_it_at_once(bool isFull, int times) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning().With("upgrades", 4).After("Quest_0_1").Save());
        var heard = Listen(place);
        place.Enter("scenes/Main");
        place.Wait(8);
        Assert.Equal(0, heard());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("blossoms").Pos + 20 * Vector3.UnitX);
        place.App.Write(data => data.Properties.SetBool(GameProperties.Booleans.CheatPlayerDisableCatching.Name, true));
        place.Wait(0.5); // the nest is out of reach
        while (isFull && !hero.IsFull) place.App.Execute(new PutCargoToHeroCommand(hero.Guid, "hopper", default, null));
        place.Hold(KeyCode.A);
        place.Wait(1);
        Assert.Equal(times, heard());
        if (!isFull) return;
        place.App.Execute(new EmptyCargoHeroCommand(hero.Guid));
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("blossoms").Pos + 10 * Vector3.UnitX);
        place.Wait(1);
        Assert.Equal(1, heard());
    });

    /// <summary>They come to nobody who stands. Who has come for them hears it once they keep away, not while he still catches some, and not if he only rests beside them.</summary>
    [Theory]
    [InlineData(true, 1), InlineData(false, 0)]
    public void Whoever_waits_for_a_herd_that_keeps_away_is_told_to_run(bool hunts, int times) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        place.Enter("scenes/Main");
        place.Wait(1);
        place.App.Write(_ => Forget(place.App.Get<UnitsModel>()));
        var heard = Read(place);
        if (!hunts) place.App.Write(data => data.Properties.SetBool(GameProperties.Booleans.CheatPlayerDisableCatching.Name, true));
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("thicket").Pos);
        var held = place.World.Filter.With<UnitComponent>().With<UnitCatchingMarker>().Build();
        for (var i = 0; i < 200; i++)
        {
            place.Wait(0.1);
            Assert.True(heard() == 0 || held.IsEmpty || i > 60, "He has his arms full");
        }

        Assert.Equal(times, heard());
    });

    /// <summary>Long arms reach to the edges of the screen, and calm herds keep away without running. Who has caught so many knows why, and a curious one comes now and then, but few of them.</summary>
    [Theory]
    [InlineData("Frostcap", "skidders"), InlineData("Frostcap", "flurries"), InlineData("Minute 40", "ridge"), InlineData("Underroot", "mites")]
    public void Nobody_stands_among_a_herd_in_vain(string kept, string ring) => WholeGame.Play([game =>
    {
        for (var i = 0; i < 90; i++) Frame.Turn(1 / 30d);
        var (world, caught, alone, longest, read) = (World.Default, 0, 0.0, 0.0, false);
        var held = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().With<UnitCatchingMarker>().Build();
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get(ring).Pos);
        for (var i = 0; i < 8 * 30; i++) Frame.Turn(1 / 30d); // those that were there
        ComeRunning();
        var own = game.Get<HeroesModel>().LocationPlayer.Guid;
        world.Events<UnitCatchEvent>().Subscribe(Lifetime.Eternal, catches =>
        {
            foreach (var one in catches)
                if (one.heroGuid == own) caught++;
        });
        for (var i = 0; i < 30 * 30; i++)
        {
            Frame.Turn(1 / 30d);
            read |= ScreenLayers.Find(LocalizationService.Localize("HERD_SHY")) is { Width: > 0 };
            alone = held.IsEmpty ? alone + 1 / 30d : 0;
            longest = Math.Max(longest, alone);
        }

        Assert.False(read, "He reads what he knows");
        Assert.InRange(longest, 0, 12);
        Assert.InRange(caught, 1, 12);
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)));

    /// <summary>Else they would hide those of whom they speak.</summary>
    [Theory]
    [InlineData(-1), InlineData(1)]
    public void The_words_for_a_herd_that_keeps_away_stand_on_the_other_side_of_the_creature(int side) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("ridge").Pos + side * 14 * Vector3.UnitZ);
        using (game.App.UserDataService.Root.BeginTransactionScope()) Forget(game.Get<UnitsModel>());
        ComeRunning();
        var held = World.Default.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().With<UnitCatchingMarker>().Build();
        for (var i = 0; i < 60 * 5 && held.IsEmpty; i++) TestInterface.Turn(1);
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true)); // or curious ones would fill his arms again and again
        var words = LocalizationService.Localize("HERD_SHY");
        for (var i = 0; i < 60 * 30 && ScreenLayers.Find(words) is not { Width: > 0 }; i++) TestInterface.Turn(1);
        TestInterface.Turn(20);
        var own = (1 - Camera.Main!.ToViewport(game.Get<HeroesModel>().LocationPlayer.Position).Y) * ScreenLayers.Size.Y;
        Assert.Equal(side, MathF.Sign(own - ScreenLayers.Find(words)!.Value.MidY));
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    /// <summary>As if he had caught none of them.</summary>
    static void Forget(UnitsModel kinds)
    {
        foreach (var kind in kinds.AllValues) kind.Data.CaughtCount.Value = 0;
    }

    /// <summary>Only who has just run there reads it, and only if he hasn't read it before.</summary>
    static void ComeRunning()
    {
        World.Default.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.ShynessExplained, 0));
        TestInterface.Turn(5);
        World.Default.System<JoystickInputSystem>().OnJoystickMove(Vector2.UnitX);
        TestInterface.Turn(8);
        World.Default.System<JoystickInputSystem>().OnJoystickDrop();
    }

    /// <summary>He reads it, runs, has an arm on somebody at once, and needn't read it again.</summary>
    [Fact]
    public void Whoever_runs_at_a_shy_herd_has_one_at_once_and_knows_it_from_then_on() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        place.Enter("scenes/Main");
        place.Wait(1);
        place.App.Write(_ => Forget(place.App.Get<UnitsModel>()));
        var read = Read(place);
        var (held, hero) = (place.World.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().With<UnitCatchingMarker>().Build(), place.App.Get<HeroesModel>().LocationPlayer);
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("thicket").Pos);
        for (var i = 0; i < 120 && read() == 0; i++) place.Wait(0.1);
        Assert.Equal(1, read());
        var seconds = 0.0;
        for (; held.IsEmpty && seconds < 3; seconds += 0.1)
        {
            var way = FindShy(place).MinBy(unit => Vector3.Distance(unit.position, hero.Position)).position - hero.Position;
            var (across, along) = (way.X > 0 ? KeyCode.D : KeyCode.A, way.Z > 0 ? KeyCode.W : KeyCode.S);
            place.Hold(MathF.Abs(way.X) > 2 * MathF.Abs(way.Z) ? [across] : MathF.Abs(way.Z) > 2 * MathF.Abs(way.X) ? [along] : [across, along]);
            place.Wait(0.1);
        }

        Assert.InRange(seconds, 0, 1.2);
        place.Wait(0.5);
        place.Hold();
        for (var i = 0; i < 90; i++, read()) place.Wait(0.5);
        Assert.Equal(1, read());
    });

    /// <summary>Once is enough, and who has caught some of them knows it.</summary>
    [Theory]
    [InlineData(0, 0, 1), InlineData(1, 0, 0), InlineData(0, 20, 0)]
    public void Only_who_is_new_to_herds_that_keep_away_reads_what_to_do(int timesRead, int caught, int times) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        place.Enter("scenes/Main");
        var ring = place.App.Get<UnitZonesModel>().Get("thicket");
        place.App.Write(data =>
        {
            data.Properties.SetBool(GameProperties.Booleans.CheatPlayerDisableCatching.Name, true);
            Forget(place.App.Get<UnitsModel>());
            (ring.Unit.Data.CaughtOnce.Value, ring.Unit.Data.CaughtCount.Value) = (false, caught); // he has come for them
        });
        place.World.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.ShynessExplained, timesRead));
        place.Wait(1);
        var read = Read(place);
        RoundWalk.Stand(ring.Pos);
        place.Hold(KeyCode.D);
        place.Wait(0.5);
        place.Hold();
        for (var i = 0; i < 100; i++, read()) place.Wait(0.1);
        Assert.Equal(times, read());
    });

    /// <summary>So nobody thinks that his arms are a step too short.</summary>
    [Fact]
    public void Those_that_keep_away_stay_clearly_beyond_his_reach_and_look_at_him() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        place.Enter("scenes/Main");
        place.Wait(1);
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("ridge").Pos);
        var (hero, startled, most) = (place.App.Get<HeroesModel>().LocationPlayer, new HashSet<Entity>(), 0);
        place.Turn(300, _ =>
        {
            startled.UnionWith(FindShy(place).Select(static unit => unit.selfEntity).Where(static unit => unit.Has<UnitWaryMarker>()));
            most = Math.Max(most, FindShy(place).Count(static unit => unit.selfEntity.TryGet<UnitSlippedMarker>(out var sign) && sign.reason == SlipReason.Startled && Clock.Time < sign.until));
        });
        Assert.InRange(startled.Count, 3, 100);
        Assert.InRange(most, 1, 2); // strokes at all their heads would pile up
        place.Wait(10);
        var reach = hero.CatchingRadius.ToFloatUnsafe();
        var watching = FindShy(place).FindAll(unit => unit.selfEntity.Has<UnitFsmStates.Patrol.Idle>() && Vector3.Distance(unit.position with { Y = 0 }, hero.Position with { Y = 0 }) < reach * 1.6f);
        Assert.NotEmpty(watching);
        Assert.All(watching, unit => Assert.InRange(Vector3.Distance(unit.position with { Y = 0 }, hero.Position with { Y = 0 }) / reach, 1.27f, 1.6f));
        var looks = watching.Count(unit => Vector3.Dot(Vector3.Transform(Vector3.UnitZ, unit.rotation), Maths.Direction((hero.Position - unit.position) with { Y = 0 })) > 0.8f);
        Assert.InRange(looks, watching.Count * 0.6, watching.Count); // the others have only just stopped
    });

    static List<UnitComponent> FindShy(PlayedPlace place)
    {
        var found = new List<UnitComponent>();
        foreach (var one in place.World.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Without<UnitCatchingMarker>().Without<UnitCuriousMarker>().Build())
            if (one.Get<UnitComponent>() is { model: { BehaviourType: UnitBehaviourType.escaper, IsHuntOnlyOnQuest: false, DetectionRadius: >= 8 } } unit) found.Add(unit);
        return found;
    }

    /// <summary>How often he has read that they keep away. To be asked while he does.</summary>
    static Func<int> Read(PlayedPlace place)
    {
        var (read, wasTelling) = (0, false);
        return () =>
        {
            var isTelling = place.System<WaryHerdSystem>().IsTelling;
            if (isTelling && !wasTelling) read++;
            wasTelling = isTelling;
            return read;
        };
    }

    static Func<int> Listen(PlayedPlace place, string words = UiConstants.Messages.UNITS_RUN_AWAY)
    {
        var heard = 0;
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages)
                if (message.messageKey == words) heard++;
        });
        return () => heard;
    }
}
