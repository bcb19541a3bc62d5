/*
 * Tests how the hunt, the arrow, the view and the messages treat Magpies while a quest wants them.
 * Most tests go through Play, which builds a saved game with that quest under way, opens it and
 * hands over the place and the hero. The usual order is to set the hero's position, enter the
 * scene, let some frames pass so that creatures appear, then arrange them and look at the result.
 * Creatures move by themselves, so tests that need them at a certain spot put them back in each
 * frame. Run walks the hero in a circle and counts what his tentacles hold.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The quest wants Magpies. One of them sits in the meadow, among Hoppers that everybody has caught before.</summary>
public class ThiefTests
{
    /// <summary>
    /// The order closes the loop: each key undoes the one two steps before, so he ends up about
    /// where he began.
    /// </summary>
    static readonly KeyCode[] round = [KeyCode.Right, KeyCode.Up, KeyCode.Left, KeyCode.Down];

    /// <summary>
    /// With 0 parts carried the quest still lacks some and the thief has to be held. With 100 it
    /// has enough, and the same walk must leave the thief alone.
    /// </summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(100, false)] // the quest has enough, and waits until he brings them home
    public void Tentacles_that_hold_others_leave_them_for_a_thief_as_long_as_the_quest_needs_it(int carried, bool isNeeded) => Play((place, hero) =>
    {
        hero.Position = new Vector3(27, 0, 8);
        place.Enter("scenes/Main");
        place.App.Write(_ => hero.Data.Currencies["RocketPart_1"] = carried);
        var (hoppers, hasHeldThief) = Run(place, 6);
        // Shows that tentacles were at work at all. Without it, the case that expects no held
        // thief would also pass if nothing had been caught.
        Assert.True(hoppers > 0);
        Assert.Equal(isNeeded, hasHeldThief);
    });

    /// <summary>
    /// The counterpart of the test above: with 100 parts carried, a creature that slips away has to
    /// give Enough as its reason, and with 0 none may.
    /// </summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(100, true)]
    public void One_beside_him_says_that_the_quest_has_enough(int carried, bool isTold) => Play((place, hero) =>
    {
        hero.Position = new Vector3(27, 0, 8);
        place.Enter("scenes/Main");
        place.App.Write(_ => hero.Data.Currencies["RocketPart_1"] = carried);
        // Gathered over all 300 frames, since a marker may be gone again by the last one.
        var told = false;
        place.Turn(300, _ =>
        {
            foreach (var unit in place.World.Filter.With<UnitComponent>().With<UnitSlippedMarker>().Build()) told |= unit.Get<UnitSlippedMarker>().reason == SlipReason.Enough;
        });
        Assert.Equal(isTold, told);
    });

    /// <summary>They had run out of their ring when he left. Whoever comes back would wonder why no tentacle wants them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Once_their_quest_is_over_none_is_left(bool isOver) => Play((place, hero) =>
    {
        hero.Position = new Vector3(27, 0, 8);
        place.Enter("scenes/Main");
        place.Wait(1);
        // Asks for the quest's marker too, so that the list holds those which the quest has
        // brought and not a creature that is there anyway.
        var all = place.World.Filter.With<UnitComponent>().With<QuestUnitMarker>().Build();
        var thieves = new List<Entity>();
        foreach (var unit in all)
            if (unit.Get<UnitComponent>().model.Key == "magpie") thieves.Add(unit);
        Assert.NotEmpty(thieves);
        RoundWalk.Stand(new Vector3(-60, 0, -30));
        // Put back in each frame, because they would otherwise walk off by themselves. The hero
        // stands far away at the other side meanwhile.
        place.Turn(120, _ =>
        {
            foreach (var thief in thieves)
                if (thief.IsAlive) thief.Get<PositionComponent>().position = new Vector3(60, 0, 60);
        });
        // Being far from him must not remove them all. This makes sure that the end of the quest
        // is what clears them below.
        Assert.Contains(thieves, static thief => thief.IsAlive);
        if (isOver) place.App.Write(static data => data.Quests.Lookup.GetOrCreate("Quest_Rocket_1_1", out _).QuestFinished.Value = true);
        place.Turn(10);
        // True on the right means that none is alive. In the case where the quest goes on, at
        // least one has to be left.
        Assert.Equal(isOver, !thieves.Exists(static thief => thief.IsAlive));
    });

    /// <summary>He stands among them, and all that he has room for is cheap.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(1.3)] // what made it larger has ended
    public void A_thief_beside_him_is_held_before_all_others_however_full_his_basket_is(double load) => Play((place, hero) =>
    {
        hero.Position = new Vector3(27, 0, 8);
        place.Enter("scenes/Main");
        place.Wait(1);
        // Cargo and the load of Hoppers get the same amount, so the whole basket is Hoppers. At
        // 1.3 he carries 130 where 100 fit.
        place.App.Write(_ => (hero.Data.Cargo.Value, hero.Data.Load["hopper"]) = (hero.CargoSize * load, hero.CargoSize * load));
        // Moves him onto a Magpie less than 30 away. Y is set to 0 to keep him on the ground
        // whatever height the creature has.
        foreach (var unit in place.World.Filter.With<UnitComponent>().Build())
            if (unit.Get<UnitComponent>().model.Key == "magpie" && Vector3.Distance(unit.Get<UnitComponent>().position, hero.Position) < 30) RoundWalk.Stand(unit.Get<UnitComponent>().position with { Y = 0 });
        place.Turn(5);
        var thieves = 0;
        foreach (var unit in place.World.Filter.With<UnitComponent>().With<UnitCatchingMarker>().Build())
            if (unit.Get<UnitComponent>() is { model.Key: "magpie" } thief) thieves += thief.targetedRods.Count;
        // A thief takes no more than FirmHold tentacles, and he may own fewer, so the smaller
        // number is expected. With 3 tentacles and a hold of 5 it would be 3.
        Assert.Equal(Math.Min(hero.RodsCount.ToDoubleUnsafe(), FishingRodsHuntSystem.FirmHold), thieves);
    });

    /// <summary>More on it wouldn't make it quicker.</summary>
    [Fact]
    public void Tentacles_that_a_thief_does_not_take_catch_others_meanwhile() => Play(static (place, hero) =>
    {
        hero.Position = new Vector3(27, 0, 8);
        place.Enter("scenes/Main");
        // Built once and gone through anew in each frame, where it yields whatever is held at that
        // time.
        var held = place.World.Filter.With<UnitComponent>().With<UnitCatchingMarker>().Build();
        var together = 0;
        place.Turn(20 * 60, _ =>
        {
            // A set, so that two Magpies held at once count as one kind and do not pass for a
            // thief and another creature.
            var kinds = new HashSet<string>();
            foreach (var unit in held) kinds.Add(unit.Get<UnitComponent>().model.Key);
            if (kinds.Count > 1 && kinds.Contains("magpie")) together++;
        });
        // Out of 1200 frames, at least 30, half a second in all, must show a Magpie and another
        // kind held together.
        Assert.InRange(together, 30, 20 * 60);
    }, spring: 8);

    /// <summary>All are farther away than he sees.</summary>
    [Fact]
    public void The_arrow_leads_to_the_nearest_thief() => Play(static (place, hero) =>
    {
        hero.Position = new Vector3(-30, 0, 45);
        place.Enter("scenes/Main");
        place.Wait(2);
        var thieves = new List<Vector3>();
        foreach (var unit in place.World.Filter.With<UnitComponent>().Build())
            if (unit.Get<UnitComponent>() is { model.Key: "magpie" } thief) thieves.Add(thief.position);
        // With a single thief, "nearest" would prove nothing.
        Assert.True(thieves.Count > 1);
        var nearest = thieves.MinBy(thief => Vector3.Distance(thief, hero.Position));
        // Guards the setting: were one nearer than this, the test would no longer be about thieves
        // out of his sight.
        Assert.True(Vector3.Distance(nearest, hero.Position) > 45);
        Assert.InRange(Vector3.Distance(nearest, place.App.Get<IWays>().Prey!.Value.Position), 0, 10); // it looks twice a second
    });

    /// <summary>Both are in sight, and each runs its own way.</summary>
    [Fact]
    public void The_pointer_stays_with_one_until_another_is_a_third_as_far() => Play(static (place, hero) =>
    {
        hero.Position = new Vector3(-10, 0, -5);
        place.Enter("scenes/Main");
        // Set before the scene runs on, so that no tentacle takes a thief while the test moves
        // them about.
        place.App.Write(data => data.Properties.SetBool(GameProperties.Booleans.CheatPlayerDisableCatching.Name, true));
        place.Wait(2);
        var thieves = new List<Entity>();
        foreach (var unit in place.World.Filter.With<UnitComponent>().Build())
            if (unit.Get<UnitComponent>().model.Key == "magpie") thieves.Add(unit);
        // The four calls build on each other, since the pointer remembers whom it led to. At 7
        // against 24 it takes the first. At 24 against 10 it stays, as 10 is more than a third of
        // 24, which is 8. At 24 against 7 it changes, and at 10 against 24 it stays with the
        // second for the same reason as before.
        Assert.Equal(thieves[0], FindLed(-7, -24));
        Assert.Equal(thieves[0], FindLed(-24, -10));
        Assert.Equal(thieves[1], FindLed(-24, -7));
        Assert.Equal(thieves[1], FindLed(-10, -24));

        // Holds both at the given distances south of him for 60 frames, then asks whom the pointer
        // has chosen.
        Entity FindLed(float first, float second)
        {
            place.Turn(60, _ =>
            {
                thieves[0].Get<PositionComponent>().position = hero.Position + first * Vector3.UnitZ;
                thieves[1].Get<PositionComponent>().position = hero.Position + second * Vector3.UnitZ;
                // Full health for both in each frame, so that distance alone tells them apart.
                foreach (var thief in thieves) thief.Get<UnitComponent>().currentHealth = thief.Get<UnitComponent>().model.MaxHealth;
            });
            return place.System<GuidanceSystem>().Prey;
        }
    });

    /// <summary>The one that he was after has got out of his sight, though not far.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)] // he had nearly caught it
    public void A_thief_in_sight_comes_before_one_that_is_not(bool isTired) => Play((place, hero) =>
    {
        hero.Position = new Vector3(-10, 0, -5);
        place.Enter("scenes/Main");
        place.Wait(2);
        var thieves = new List<Entity>();
        foreach (var unit in place.World.Filter.With<UnitComponent>().Build())
            if (unit.Get<UnitComponent>().model.Key == "magpie") thieves.Add(unit);
        Assert.True(thieves.Count > 1);
        // Relative to the hero: 26 along Z is still in view, 38 along X is not.
        var (seen, aside) = (new Vector3(0, 0, -26), new Vector3(38, 0, 0)); // the view is higher than wide
        place.Turn(60, _ => Put(seen, aside));
        Assert.Equal(thieves[0], place.System<GuidanceSystem>().Prey);
        // The same two places, swapped. The pointer has to leave the first one, though it led
        // there until now.
        place.Turn(60, _ => Put(aside, seen));
        Assert.Equal(thieves[1], place.System<GuidanceSystem>().Prey);

        void Put(Vector3 first, Vector3 second)
        {
            thieves[0].Get<PositionComponent>().position = hero.Position + first;
            thieves[1].Get<PositionComponent>().position = hero.Position + second;
            // Half the health gone gives the pointer a reason to stay with the first. Sight has to
            // outweigh it.
            if (isTired) thieves[0].Get<UnitComponent>().currentHealth = thieves[0].Get<UnitComponent>().model.MaxHealth / 2;
        }
    });

    /// <summary>
    /// The thief is put just inside the part of the screen that a bar covers, once at the top and
    /// once at the bottom, and the view has to shift until it is clear.
    /// </summary>
    [Theory]
    [InlineData(1)] // up to the line that names it
    [InlineData(-1)] // down to the hold
    public void The_view_makes_room_for_a_thief_that_a_bar_would_hide(int way) => Play((place, hero) =>
    {
        hero.Position = new Vector3(-10, 0, -5);
        place.Enter("scenes/Main");
        place.Wait(2);
        var signs = place.System<WorldViewUpdateSystem>();
        // Place reads this variable at each call, so raising it moves the spot outward by one
        // until it is no longer clearly seen. Three more bring it well under the bar, while IsSeen
        // must still hold.
        var aside = 0;
        while (signs.IsClearlySeen(Place(), wasHidden: false)) aside++;
        aside += 3;
        Assert.True(signs.IsSeen(Place(), wasHidden: false));
        place.Turn(4 * 60, _ =>
        {
            foreach (var unit in place.World.Filter.With<UnitComponent>().Build())
                if (unit.Get<UnitComponent>().model.Key == "magpie") unit.Get<PositionComponent>().position = Place();
        });
        // The distance from the hero is the same as before, so a different answer can come only
        // from a view that has moved.
        Assert.True(signs.IsClearlySeen(Place(), wasHidden: false));

        // Follows the hero, so the thief keeps its distance even if he moves. The sign of way
        // chooses up or down.
        Vector3 Place() => hero.Position + new Vector3(0, 0, way * aside);
    });

    /// <summary>
    /// After 50 seconds no advice may have come. After 80 more, 130 in all, there must be exactly
    /// one, so a second one after the second minute would fail the test.
    /// </summary>
    [Fact]
    public void Who_catches_none_for_a_minute_is_told_once_what_helps() => Play(static (place, hero) =>
    {
        var heard = new List<UINotificationMessageEventData>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages => heard.AddRange(messages));
        hero.Position = new Vector3(55, 0, 8);
        place.Enter("scenes/Main");
        Run(place, 50);
        Assert.DoesNotContain(heard, IsAdvice);
        Run(place, 80);
        Assert.Equal(LocalizationService.Localize("spring"), Assert.Single(heard, IsAdvice).messageArgs[0]); // it is slower than the creature
    });

    /// <summary>No quest wants them, and he has caught all of these before.</summary>
    [Fact]
    public void Who_holds_those_that_flee_with_cold_arms_is_told_to_warm_up() => OwnThread.Run(static () =>
    {
        string[] kinds = ["skidder", "flurry"];
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Frostcap")).With(data => Array.ForEach(kinds, kind => data.Units.Lookup.GetOrCreate(kind, out _).CaughtOnce.Value = true)).Save());
        var heard = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        place.Enter("scenes/Main");
        place.Wait(2);
        // He goes to their zone first and waits, so that the herd is awake before the loop looks
        // for its creatures.
        RoundWalk.Stand(place.App.Get<UnitZonesModel>().Get("skidders").Pos); // herds far away sleep
        place.Wait(2);
        // Ends as soon as the message is heard, and gives up after 50 rounds of one second each.
        for (var second = 0; second < 50 && !heard.Contains(UiConstants.Messages.COLD_ARMS); second++)
        {
            foreach (var unit in place.World.Filter.With<UnitComponent>().Build())
                if (kinds.Contains(unit.Get<UnitComponent>().model.Key)) RoundWalk.Stand(unit.Get<UnitComponent>().position + 6 * Vector3.UnitX);
            // Set anew in each round, so that his arms stay cold even if he warms up while
            // running.
            place.App.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix).ColdDamageAmount = 90;
            Run(place, 1);
        }

        // Fails when the message never came as well as when it came twice.
        Assert.Single(heard, UiConstants.Messages.COLD_ARMS);
    });

    /// <summary>He runs after the first one.</summary>
    [Theory]
    [InlineData(1.6f, false)]
    [InlineData(0.7f, true)]
    public void How_a_thief_tires_is_said_while_tentacles_hold_it(float reaches, bool isSaid) => Play((place, hero) =>
    {
        var heard = new List<string>();
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        hero.Position = new Vector3(-30, 0, 45);
        place.Enter("scenes/Main");
        place.Wait(1);
        Entity thief = default;
        foreach (var unit in place.World.Filter.With<UnitComponent>().Build())
            if (unit.Get<UnitComponent>().model.Key == "magpie") thief = unit;
        // Stands him at a multiple of his own reach from the thief: with a radius of 10, 1.6 puts
        // him 16 away, where no tentacle gets to it, and 0.7 puts him 7 away.
        RoundWalk.Stand(thief.Get<UnitComponent>().position - hero.CatchingRadius.ToFloatUnsafe() * reaches * Vector3.UnitX);
        place.Turn(2);
        // Right leads him towards the thief, which stands on that side of him. The wait is short,
        // so that he cannot close the gap in the case of 1.6.
        place.Hold(KeyCode.Right);
        place.Wait(0.2f);
        Assert.Equal(isSaid, heard.Contains(UiConstants.Messages.TIRES));
    });

    /// <summary>
    /// Either of the two messages counts as advice, so whoever asks for exactly one also rules out
    /// that both come.
    /// </summary>
    static bool IsAdvice(UINotificationMessageEventData message) => message.messageKey is UiConstants.Messages.OUTRUN or UiConstants.Messages.TOO_WEAK;

    /// <summary>Runs in a small circle.</summary>
    /// <returns>How often a tentacle held a Hopper then, and whether one held the thief.</returns>
    static (int Hoppers, bool HasHeldThief) Run(PlayedPlace place, int seconds)
    {
        // Both results are gathered per frame: a Hopper held for 10 frames adds 10 to the count,
        // so it tells whether some were held, not how many were caught.
        var held = place.World.Filter.With<UnitComponent>().With<UnitCatchingMarker>().Build();
        var (hoppers, hasHeldThief) = (0, false);
        place.Turn(seconds * 60, frame =>
        {
            // Each key is held for 20 frames: 0 to 19 go right, 20 to 39 up, and at frame 80 the
            // circle begins again.
            place.Hold(round[frame / 20 % round.Length]);
            foreach (var unit in held)
            {
                if (unit.Get<UnitComponent>().model.Key == "magpie") hasHeldThief = true;
                else if (frame > 60) hoppers++;
            }
        });
        return (hoppers, hasHeldThief);
    }

    /// <summary>
    /// Sets up the state that these tests share: the quests before it are done, the one for Magpies
    /// is under way, and Hoppers count as caught before. The level of the spring can be chosen. The
    /// place is disposed of when the test's action returns, so nothing from it may be kept longer.
    /// </summary>
    static void Play(Action<PlayedPlace, HeroModel> play, int spring = 1) => OwnThread.Run(() =>
    {
        var beginning = new Beginning().With("upgrades", 6).With("black_market", 1).With("spring", spring).After("Quest_0_1").After("Quest_1").After("Quest_2").After("Quest_5")
            .Doing("Quest_Rocket_Main").Doing("Quest_Rocket_1").Doing("Quest_Rocket_1_1").With(static data => data.Units.Lookup.GetOrCreate("hopper", out _).CaughtOnce.Value = true);
        using var place = new PlayedPlace(savedGame: beginning.Save());
        play(place, place.App.Get<HeroesModel>().LocationPlayer);
    });
}
