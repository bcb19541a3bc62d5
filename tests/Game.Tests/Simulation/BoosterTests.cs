/*
 * Plays the whole game from a prepared beginning and checks how boosters are offered, paid for,
 * timed and shown. The tests move the hero with Put and let time pass with Turn, then read the
 * models, the page stack or the screen. A page count of 1 means that just the root is open, and 2
 * that an offer lies over it. Tests with two sessions also check what is kept while the game is
 * closed. World, Clock, Input and the screen are static, so the order of moves, turns and checks
 * within a test matters.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Boosters as they lie on the island and work.</summary>
[Trait("Pace", "long"), Trait("Minutes", "10")]
public class BoosterTests
{
    /// <summary>Who could take a quest's reward isn't asked anything else meanwhile.</summary>
    const float SecondsToClaim = 21;

    /// <summary>
    /// Most tests here wake the bubble by standing near the first place; the second is far enough
    /// away for a return to the bubble to count as a new visit.
    /// </summary>
    static readonly Vector3 mussel = new(-6, 0, -17), far = new(60, 0, 2);

    [Fact]
    public void Who_stops_beside_a_bubble_is_asked_once_and_never_for_one_that_is_taken() => WholeGame.Play(
        [
            static game =>
            {
                Turn(SecondsToClaim);
                // The hero has to be near before there is a bubble, so SpawnedPosition is read
                // after this move and the wait that follows.
                Put(mussel + new Vector3(0, 0, 8));
                Turn(1.5f);
                var place = Spawner(game).SpawnedPosition;
                Assert.InRange(Vector3.Distance(place, mussel), 3, 12);
                Assert.True(World.Default.Ground.PieceAt(place, 0.1f) >= 0);
                Turn(60); // after the news that it is there

                // The held key keeps him running while he is put on the bubble, and nothing may
                // open. Once the key is up, the same place brings the page within four seconds.
                Input.KeyDown(KeyCode.A);
                Put(place);
                Assert.Equal(1, game.App.FlowContext.RootNavigator.Count); // in the middle of a run
                Input.KeyUp(KeyCode.A);
                Put(place);
                Turn(4);
                Assert.Equal("booster_spawner", game.App.FlowContext.RootNavigator.Top.Settings.Name);

                game.App.FlowContext.RootNavigator.Pop();
                Turn(1);
                Assert.Equal(1, game.App.FlowContext.RootNavigator.Count); // it doesn't insist
                // Going away for a minute and coming back makes the bubble ask again, whereas
                // staying beside it after closing the page did not.
                Put(far);
                Turn(60);
                Put(place);
                Turn(4);
                Assert.Equal(2, game.App.FlowContext.RootNavigator.Count);

                game.App.FlowContext.RootNavigator.Pop();
                World.Default.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand(Spawner(game).Key, FromTheBeginning: true, RemoveCurrency: false));
                // Ends the booster at once, so that the silence below comes from the bubble having
                // been taken and not from a booster that still works.
                World.Default.Execute(new DeActivateTimedLimitedBoosterCommand("Boost_Move_Speed"));
                Put(far);
                Put(place);
                Turn(1);
                Assert.Equal((1, 18), (game.App.FlowContext.RootNavigator.Count, game.Data.Currencies.Get("HardCurrency").Amount.Value));
            },
        ],
        content: "", beginning: Island());

    /// <summary>Its page would open under the finger that meant the parcel.</summary>
    [Fact]
    public void A_bubble_is_silent_to_who_stands_at_a_parcel() => WholeGame.Play([static game =>
    {
        Turn(SecondsToClaim);
        Put(mussel + new Vector3(0, 0, 8));
        Turn(1.5f);
        var place = Spawner(game).SpawnedPosition;
        Turn(60); // after the news that it is there
        // A bare entity with these two markers is enough to pass for a parcel with the player
        // beside it; no real parcel has to be found or built.
        var box = World.Default.CreateEntity();
        box.Set<UnitAdBlockedMarker>();
        box.Set<PlayerNearbyMarker>();
        Put(place);
        Turn(4);
        Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);
        // He hasn't moved, so the page that opens now shows that the parcel alone kept the bubble
        // silent, and that the offer was put off and not lost.
        box.Destroy();
        Turn(4);
        Assert.Equal("booster_spawner", game.App.FlowContext.RootNavigator.Top.Settings.Name);
    }], content: "", beginning: Island());

    [Theory]
    [InlineData("Bubble")]
    [InlineData("Price")]
    public void A_tap_on_a_bubble_offers_it_from_afar_but_a_drag_steers(string part) => WholeGame.Play(
        [
            game =>
            {
                Put(mussel + new Vector3(0, 0, 8));
                Turn(1.5f);
                // Far enough away that the bubble doesn't ask by itself, yet still on the screen,
                // where it can be tapped.
                Put(Spawner(game).SpawnedPosition + new Vector3(-16, 0, 4));
                Turn(2);
                Assert.True(World.Default.Filter.With<BoosterSpawnerItemComponent>().Build().TryFirst(out var bubble));
                var seen = Camera.Main!.ToViewport(bubble.Get<BoosterSpawnerItemComponent>().spawnItem.Find(part)!.Transform.Position);
                // The viewport counts its height from below and the pointer from above, hence 1 -
                // Y. A point at 0.25 of the viewport lies at 0.75 of the screen's height.
                var place = new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size;

                Input.PointerDown(0, place);
                Turn(0.1f);
                Input.PointerMoved(0, place + new Vector2(-100, 0));
                Turn(0.1f);
                Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<VelocityComponent>().Build().TryFirst(out var player));
                Assert.True(player.Get<VelocityComponent>().velocity.X < 0);
                // The finger returns to where it went down before it is lifted. Comparing just the
                // two ends would take this for a tap, so the way between them has to count.
                Input.PointerMoved(0, place);
                Input.PointerUp(0, place);
                Turn(0.5f);
                Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);

                Input.PointerDown(0, place);
                Turn(0.05f);
                Input.PointerUp(0, place);
                Turn(0.5f);
                Assert.Equal("booster_spawner", game.App.FlowContext.RootNavigator.Top.Settings.Name);
                game.App.FlowContext.RootNavigator.Pop();
                Turn(1);
                Assert.Equal(1, game.App.FlowContext.RootNavigator.Count);
            },
        ],
        content: "", beginning: Island());

    [Fact]
    public void The_price_of_a_bubble_lies_over_the_creature_from_no_side() => WholeGame.Play(
        [
            static game =>
            {
                Turn(SecondsToClaim);
                Put(mussel + new Vector3(0, 0, 8));
                Turn(1.5f);
                Assert.True(World.Default.Filter.With<BoosterSpawnerItemComponent>().Build().TryFirst(out var bubble));
                var price = bubble.Get<BoosterSpawnerItemComponent>().price.Transform;
                Cross(game, price);
                // Nine rows of seven places, 63 in all, around the bubble. The steps of 4 go on
                // further to one side, down to -20.
                for (var z = 12; z >= -20; z -= 4)
                    for (var x = -12; x <= 12; x += 4)
                    {
                        var place = Spawner(game).SpawnedPosition + new Vector3(x, 0, z);
                        Put(place);
                        Turn(0.6f);
                        var (foot, head, tag) = (Seen(place), Seen(place + new Vector3(0, 13, 0)), Seen(price.Position));
                        // Half the width of the tag on the screen, measured by projecting a point
                        // 5.5 units beside its middle. It is measured anew at each place because
                        // it depends on the view, and it serves as half the height below.
                        var halfOfTag = Seen(price.Position + new Vector3(5.5f, 0, 0)).X - tag.X;
                        var halfOfBody = Seen(place + new Vector3(5, 0, 0)).X - foot.X;
                        // One of three is enough: tag and body are apart sideways, the tag's upper
                        // edge is below the feet, or its lower edge is above the head. Y grows
                        // downwards here. With a tag at 300, feet at 200 and halves of 40 and 30,
                        // the gap of 100 exceeds 70 and passes.
                        Assert.True(MathF.Abs(tag.X - foot.X) > halfOfTag + halfOfBody || tag.Y - halfOfTag > foot.Y || tag.Y + halfOfTag < head.Y, $"It does from {x} {z}");
                    }
            },
        ],
        content: "", beginning: Island());

    [Fact]
    public void One_bubble_waits_at_a_time_and_tells_its_price_only_nearby() => WholeGame.Play(
        [
            static game =>
            {
                var (first, second) = (game.Get<BoostersSpawnsModel>().Get("Island_Cargo"), game.Get<BoostersSpawnsModel>().Get("Island_Catching_Radius"));
                var hero = game.Get<HeroesModel>().LocationPlayer;
                using (game.App.UserDataService.Root.BeginTransactionScope()) hero.Data.Cargo.Value = hero.CargoSize;
                World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, ConstructionModel.HomeKey)); // nobody else is offered more room
                Turn(1.5f);
                Put(first.WorldPosition - new Vector3(8, 0, 0));
                Turn(1.5f);
                Assert.Equal((true, 1), (first.IsSpawned, Prices()));
                // The hero stands by the second place, but the first bubble still waits untaken.
                // So the second must not appear, and the first hides its price because he has left
                // it.
                Put(second.WorldPosition + new Vector3(8, 0, 0));
                Turn(3);
                Assert.Equal((false, 0), (second.IsSpawned, Prices()));
                // Taking the first makes room for the second, which then appears where he already
                // stands.
                World.Default.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand(first.Key, FromTheBeginning: true, RemoveCurrency: false));
                Turn(3);
                Assert.Equal((true, 1), (second.IsSpawned, Prices()));

                // Counts bubbles whose item and price are both active, so one that exists but is
                // hidden isn't counted.
                static int Prices()
                {
                    var count = 0;
                    foreach (var bubble in World.Default.Filter.With<BoosterSpawnerItemComponent>().Build())
                        if (bubble.Get<BoosterSpawnerItemComponent>() is { spawnItem.Active: true, price.Active: true }) count++;
                    return count;
                }
            },
        ],
        content: "", beginning: new Beginning().With("black_market", 7).With("upgrades", 10).Owning(20, "HardCurrency"));

    [Theory]
    [InlineData(20, "2", false, 18, true)]
    [InlineData(1, "2", false, 1, false)]
    [InlineData(20, "Film", true, 20, true)]
    [InlineData(20, "Film", false, 20, false)] // closed before its end
    public void It_costs_gems_or_an_advert_and_who_gets_nothing_is_still_asked(int gems, string tapped, bool isAdvertWatched, int gemsLeft, bool isTaken) => WholeGame.Play(
        [
            game =>
            {
                // With this property set the reward is given without a film; unset, the film
                // counts as closed early. The rows that pay with gems leave it unset, as it plays
                // no part there.
                using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Properties.SetBool(AdGameProperties.NoRewarded.Name, isAdvertWatched);
                Turn(SecondsToClaim);
                Put(mussel + new Vector3(0, 0, 8));
                Turn(1.5f);
                Put(Spawner(game).SpawnedPosition);
                Turn(1);
                var button = ScreenLayers.Find(tapped)!.Value;
                // Two fingers press and lift together, and still the price may be taken just once:
                // 20 gems become 18, not 16.
                foreach (var pointer in (int[])[0, 1]) Input.PointerDown(pointer, new(button.MidX, button.MidY));
                foreach (var pointer in (int[])[0, 1]) Input.PointerUp(pointer, new(button.MidX, button.MidY));
                Turn(1);
                // A booster that was taken closes the page and leaves one; otherwise the offer
                // stays open as the second.
                Assert.Equal((gemsLeft, isTaken, isTaken ? 1 : 2), (game.Data.Currencies.Get("HardCurrency").Amount.Value, Spawner(game).IsActivated, game.App.FlowContext.RootNavigator.Count));
            },
        ],
        content: "", beginning: new Beginning().With("black_market", 3).Owning(gems, "HardCurrency"));

    /// <summary>He gets it on an islet where nobody lives.</summary>
    [Fact]
    public void The_time_of_a_reward_passes_only_while_he_catches() => WholeGame.Play(
        [
            static game =>
            {
                var reward = game.Get<TimedLimitedBoostersModel>().Get("Quest_Move_Speed");
                World.Default.Execute(new OpenBoosterDropCommand(Drop.Int("booster", reward.Key, 1)));
                Turn(20);
                // Twenty seconds have passed since he got it, and none of its 120 are used, as he
                // has caught nothing yet.
                Assert.Equal((true, 120), (reward.IsActivated, reward.RemainingTimeInSeconds));
            },
            static game =>
            {
                var reward = game.Get<TimedLimitedBoostersModel>().Get("Quest_Move_Speed");
                Turn(1);
                Assert.Equal(120, reward.RemainingTimeInSeconds); // the time while the game was closed doesn't count either
                // A catch is announced without a real creature. It goes out in the next frame, so
                // the clock starts after the turn below has begun.
                World.Default.PublishNextFrame(new UnitCatchEvent(default, default, default, "", "hopper", game.Get<HeroesModel>().LocationPlayer.Guid));
                Turn(4);
                Assert.InRange(reward.RemainingTimeInSeconds, 115, 117);
                Turn(30);
                // Of these 30 seconds hardly any count: 5 to 7 are used since the catch, over 34
                // seconds. So a catch keeps the time running for a few seconds and then it stops
                // again.
                Assert.InRange(reward.RemainingTimeInSeconds, 113, 115);
            },
        ],
        content: "", beginning: Island());

    /// <summary>He has 2:34 left as he claims three minutes more.</summary>
    [Fact]
    public void A_second_reward_adds_its_time_to_the_first() => WholeGame.Play(
        [
            static game =>
            {
                var reward = game.Get<TimedLimitedBoostersModel>().Get("Quest_Cargo");
                World.Default.Execute(new OpenBoosterDropCommand(Drop.Int("booster", reward.Key, 1)));
                // AddTime adds to the time that has been used, so it shortens what is left: 180 -
                // 26 = 154. The second reward then makes it 154 + 180 = 334.
                reward.AddTime(26);
                World.Default.Execute(new OpenBoosterDropCommand(Drop.Int("booster", reward.Key, 1)));
                Assert.Equal(334, reward.RemainingTimeInSeconds);
            },
            static game => Assert.Equal(334, game.Get<TimedLimitedBoostersModel>().Get("Quest_Cargo").RemainingTimeInSeconds),
        ],
        content: "", beginning: Island());

    [Fact]
    public void Its_clock_says_what_it_does_and_a_line_that_it_is_over() => WholeGame.Play(
        [
            static game =>
            {
                var booster = game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed");
                World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss(); // an open sign takes its place
                World.Default.Execute(new OpenBoosterDropCommand(Drop.Int("booster", booster.Key, 1)));
                Turn(1);
                Assert.NotNull(ScreenLayers.Find("Run faster"));
                TestInterface.Tap("Slot 1");
                Assert.True(IsSaid($"You run 50% faster. It ends in {StepWording.TimeOf(booster.Duration)}."));
                // Uses up the whole duration at once, which ends the booster without waiting for
                // it.
                booster.AddTime(booster.Duration);
                Assert.True(IsSaid("“Run faster” is over."));

                // Looks up to 50 times, a tenth of a second apart, because a line may have to wait
                // its turn. It gives up after about five seconds and returns false.
                static bool IsSaid(string line)
                {
                    for (var i = 0; i < 50 && ScreenLayers.Find(line) is null; i++) Turn(0.1f);
                    return ScreenLayers.Find(line) is not null;
                }
            },
        ],
        content: "", beginning: Island());

    [Theory]
    [InlineData(0, 0, 100)] // it has worked for 20 seconds
    [InlineData(30, 0, 70)] // the computer has slept
    [InlineData(0, 30, 70)] // the game was closed
    [InlineData(30, 30, 40)]
    [InlineData(-31_536_000, 0, 100)] // the clock was put back
    [InlineData(0, -31_536_000, 100)]
    public void Its_time_counts_once_wherever_it_passes(int secondsAsleep, int secondsClosed, int secondsLeft)
    {
        // Shared by both sessions: the first sets it to its own end plus the time closed, and
        // changeModules puts the clock there before the next one plays.
        var start = new DateTime(2026, 5, 4, 12, 0, 0, DateTimeKind.Utc);
        WholeGame.Play(
            [
                game =>
                {
                    // Has to be read before the booster starts, as the check below expects one and
                    // a half times this value.
                    var speed = game.Get<HeroesModel>().LocationPlayer.MovementSpeed;
                    World.Default.Execute(new ActivateTimedLimitedBoosterCommand(game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed")));
                    Turn(20);
                    Clock.UtcNow += TimeSpan.FromSeconds(secondsAsleep);
                    Turn(0.1f);
                    Assert.Equal(speed * 1.5, game.Get<HeroesModel>().LocationPlayer.MovementSpeed);
                    start = Clock.UtcNow.AddSeconds(secondsClosed);
                },
                game =>
                {
                    Turn(0.1f);
                    // The booster lasts 120 seconds. With 20 played, 30 asleep and 30 closed, 40
                    // are left; a clock that went back takes nothing off. The range allows for the
                    // short turns and for rounding.
                    Assert.InRange(game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed").RemainingTimeInSeconds, secondsLeft - 2, secondsLeft + 1);
                },
            ],
            content: "", beginning: Island(), changeModules: modules =>
            {
                Clock.UtcNow = start;
                return modules;
            });
    }

    /// <summary>It hides the clock.</summary>
    [Fact]
    public void Its_time_stands_still_while_a_sign_is_open() => WholeGame.Play(
        [
            static game =>
            {
                var booster = game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed");
                World.Default.Execute(new ActivateTimedLimitedBoosterCommand(booster));
                RoundWalk.Stand(game.Get<ConstructionsModel>().Get("upgrades").Pos - new Vector3(0, 0, 18));
                Turn(4);
                // Makes sure that the sign has really opened; without it the check of the time
                // would be about something else.
                Assert.False(World.Default.Filter.With<OpenSignMarker>().Build().IsEmpty);
                // Read after the sign has opened, since the seconds until then do count. One
                // second is allowed below for rounding.
                var left = booster.RemainingTimeInSeconds;
                Turn(10);
                Assert.InRange(booster.RemainingTimeInSeconds, left - 1, left);
            },
        ],
        content: "", beginning: new Beginning());

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Its_time_stands_still_behind_a_page_and_on_a_planet(bool isOnPlanet) => WholeGame.Play(
        [
            game =>
            {
                var booster = game.Get<TimedLimitedBoostersModel>().Get("Boost_Move_Speed");
                World.Default.Execute(new ActivateTimedLimitedBoosterCommand(booster));
                Turn(2);
                if (isOnPlanet) Play(true);
                else NavigatorRoutes.PushStatsMenu(game.App.FlowContext.RootNavigator).Forget();
                var left = booster.RemainingTimeInSeconds;
                Turn(20);
                Assert.InRange(booster.RemainingTimeInSeconds, left - 1, left);

                if (isOnPlanet) Play(false);
                else game.App.FlowContext.RootNavigator.Pop();
                Turn(0.1f);
                // The time that stood still must not be taken off in one go when the page closes
                // or he leaves the planet.
                Assert.InRange(booster.RemainingTimeInSeconds, left - 1, left); // nor is it made up for

                void Play(bool isPlaying)
                {
                    using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.IsPlayingGalaxySkirmora = isPlaying;
                }
            },
        ],
        content: "", beginning: Island());

    [Fact]
    public void The_bar_has_a_slot_for_each_that_works() => WholeGame.Play(
        [
            static game =>
            {
                var boosters = game.Get<TimedLimitedBoostersModel>().Values;
                World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss(); // an open sign takes the bar's place
                Assert.Equal("", Slots());
                Start(0, 2);
                Assert.Equal("12", Slots());
                Start(2, 4);
                Assert.Equal("1234", Slots());
                // Brings the used time to half a second before the end, whatever it was. With a
                // duration of 180 and 10 used, it adds 169.5 and so gives 179.5.
                foreach (var ending in boosters.Take(2)) ending.AddTime(ending.Duration - 0.5f - ending.ActiveTime);
                Assert.Equal("1234", Slots());
                World.Default.Execute(new ActivateTimedLimitedFromSpawnerBoosterCommand("Island_Move_Speed", FromTheBeginning: true, RemoveCurrency: true)); // anew in its last second
                // One of the two that were ending has been started anew, so three of four remain.
                // They must move up to the first three slots and leave no gap.
                for (var wait = 0; wait < 10 && Slots() != "123"; wait++) Turn(1); // first one reads what is over
                Assert.Equal("123", Slots());
                foreach (var ending in boosters) ending.AddTime(ending.Duration);
                Turn(0.05f);
                Assert.Equal("", Slots());

                void Start(int from, int to)
                {
                    for (var i = from; i < to; i++) World.Default.Execute(new ActivateTimedLimitedBoosterCommand(boosters[i]));
                }

                // Turns a few frames first, so that the bar can follow the latest change, then
                // joins the numbers of the slots on the screen. "12" means that the first two are
                // there and the others aren't.
                static string Slots()
                {
                    Turn(0.04f);
                    return string.Concat(Enumerable.Range(1, 4).Where(static slot => ScreenLayers.Find($"Slot {slot}") is not null));
                }
            },
        ],
        content: "", beginning: Island());

    static Beginning Island() => new Beginning().With("black_market", 3).Owning(20, "HardCurrency");

    static BoosterSpawnModel Spawner(WholeGame game) => game.Get<BoostersSpawnsModel>().Get("Island_Move_Speed");

    /// <summary>Runs through the bubble, by which the price has to come to his other side.</summary>
    static void Cross(WholeGame game, Transform price)
    {
        var middle = Spawner(game).SpawnedPosition;
        // With 0 as the first gap, the first product below is 0 and can't count as a change of
        // side.
        var (before, sides) = (0f, 0);
        for (var x = -10f; x <= 10; x += 0.5f)
        {
            Put(middle + new Vector3(x, 0, 2));
            var gap = price.Position.X - middle.X - x;
            Assert.True(MathF.Abs(gap) > 8, $"It passes over him at {x}, {gap} beside him");
            // The product is negative just when the price has come to his other side: 9 and then
            // -9 give -81. One change is expected, so it may neither stay on one side nor jump to
            // and fro.
            if (before * gap < 0) sides++;
            before = gap;
        }

        Assert.Equal(1, sides);
    }

    /// <summary>
    /// Gives the place on the screen, with Y from above as for the pointer. The pattern fits
    /// whatever comes and merely names the value, so the default is never returned.
    /// </summary>
    static Vector2 Seen(Vector3 place) => Camera.Main!.ToViewport(place) is var seen ? new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size : default;

    /// <summary>
    /// Asks for a teleport and turns a tenth of a second so that it is carried out before the
    /// caller goes on. The hero must already exist, or the check fails.
    /// </summary>
    static void Put(Vector3 place)
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = place });
        Turn(0.1f);
    }

    static void Turn(float seconds)
    {
        // Counts 60 steps to a second and rounds a part of a step up: 1.5 seconds are 90 frames,
        // and 0.04 seconds, or 2.4 steps, are 3.
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(PlayedPlace.Step);
    }
}
