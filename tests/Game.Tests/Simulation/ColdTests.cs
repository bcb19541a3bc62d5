/*
 * Plays the whole game and checks how cold builds up away from the camp, what it does to catching,
 * what the player is told and what warms him again. A test puts the hero somewhere with Put, lets
 * time pass with Turn, and reads the freeze state or searches the screen for texts. Turn moves the
 * wall clock and the frames together, because freezing follows that clock. Tests that read the
 * screen or open pages mostly call CloseNews first, and do so before Put, as it takes time itself.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>The cold of Frostcap, as it stands in the game.</summary>
[Trait("Pace", "long"), Trait("Minutes", "10")]
public class ColdTests
{
    /// <summary>
    /// Each row gives x and z, the seconds he stands there, and the level of cold he must have
    /// reached by then.
    /// </summary>
    [Theory]
    [InlineData(405, 34, 0, 0)] // at the camp
    [InlineData(455, 25, 240, 0)] // 60 m away nobody freezes
    [InlineData(522, 40, 45, 1)]
    [InlineData(640, 26, 15, 4)]
    [InlineData(640, 26, 240, 5)]
    public void The_farther_from_the_camp_the_sooner_one_freezes(float x, float z, int seconds, int level) => WholeGame.Play([game =>
    {
        var state = game.Get<FreezeStatesModel>().Get("freeze_grellix");
        Put(new Vector3(x, 0, z));
        Turn(seconds);
        // The row with level 4 looks after just 15 seconds, while the cold still rises, so
        // anything from 1 to 4 will do. The others must match exactly.
        Assert.InRange(state.CurrentFreezeLevel.level, level == 4 ? 1 : level, level);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // Each level takes a fifth of the speed of 10, but a fifth is left to him: level 1 gives
        // 8, level 4 gives 2, and level 5 gives 2 as well and not 0.
        Assert.Equal(10 * Math.Max(0.2, 1 - 0.2 * state.CurrentFreezeLevel.level), hero.CatchingSpeed.ToDoubleUnsafe(), 3);

        // Three ways to get warm: the row with level 5 goes back to the camp, the one with level 4
        // stays where it is and gets a camp there, and the others go home to the origin.
        if (level != 4) Put(level == 5 ? new Vector3(405, 0, 46) : default); // at the camp it is as warm as at home
        else
        {
            // It has no position, only the marks of a base and of being near the player. These
            // marks are what has to warm him.
            var camp = World.Default.CreateEntity(); // wherever it stands
            camp.Set<BasePointMarker>();
            camp.Set<PlayerNearbyMarker>();
        }

        Turn(12);
        Assert.Equal(0, state.CurrentFreezeLevel.level);
        Assert.True(state.Temperature > 10, $"It has {state.Temperature} degrees");
    }], content: "");

    /// <summary>Nobody thaws by walking along the water. At the camp it is mild.</summary>
    [Fact]
    public void No_shore_is_warmer_than_the_land_beside_it() => WholeGame.Play([static game =>
    {
        var map = game.Get<ITemperatureMapProvider>();
        var shores = World.Default.Ground.Edges().Select(static edge => edge.From).Where(static shore => shore.X > 420 && shore.Z > -150).ToList();
        // Without this, a filter that finds no shore would let the next check pass on an empty
        // list.
        Assert.True(shores.Count > 100);
        // Compares texts instead of counting, so that a failure names the shores that are too
        // warm.
        Assert.Equal("", string.Join(" ", shores.Where(shore => map.GetTemperature(shore) >= 0)));
    }], content: "");

    /// <summary>Of the coat only who can pay for it.</summary>
    [Theory]
    [InlineData(100, "Warm up at the snow base or a fire!")]
    [InlineData(5000, "Get a warm coat under <sprite name=upgrade> Upgrades!")]
    public void Who_walks_away_from_the_camp_is_warned_in_time_and_thaws_at_a_fire(int snowflakes, string help) => WholeGame.Play([game =>
    {
        string[] messages =
        [
            "Frostcap! Cold makes arms slow", $"Cold arms catch slowly. {help}", "Bitter cold! Arms get stiff",
        ];
        var said = new List<string>();
        var way = new GroundPath();
        var (perk, hero) = (game.Get<UpgradesModel>().Get("Perk_Catching_Common"), game.Get<HeroesModel>().LocationPlayer);
        // Both are read while he is warm, as the later checks compare them with what holds in the
        // cold.
        var (offered, warm) = (perk.PlayerChange, hero.CatchingSpeed);
        Assert.True(World.Default.Ground.Path(new Vector3(405, 0, 46), new Vector3(662, 0, 26), way));
        // Stops every 20 along each leg, for one second each. A leg of 50 has steps of 0.4 and so
        // stops at 0, 0.4 and 0.8; its end is the start of the next leg, and the last corner
        // follows below.
        for (var i = 1; i < way.Corners.Count; i++)
            for (var gone = 0f; gone < 1; gone += 20 / Vector3.Distance(way.Corners[i - 1], way.Corners[i])) Listen(Vector3.Lerp(way.Corners[i - 1], way.Corners[i], gone), 1);
        Listen(way.Corners[^1], 100);
        // The same order is demanded too: the mild warning first, the bitter cold last.
        Assert.Equal(messages, said);
        // Less than half takes at least level 3, since level 2 still leaves 0.6 of the speed.
        Assert.True(hero.CatchingSpeed < warm / 2);
        Assert.Equal(offered, perk.PlayerChange); // a card counts what he has when he is warm

        Put(new Vector3(565, 0, 68));
        Turn(45);
        Assert.Equal(0, game.Get<FreezeStatesModel>().Get("freeze_grellix").CurrentFreezeLevel.level);
        Listen(way.Corners[^1], 20);
        Assert.Single(said, "Bitter cold! Arms get stiff"); // he knows

        void Listen(Vector3 place, int seconds)
        {
            Put(place);
            // Looks ten times a second, so that a message which shows only briefly is not missed.
            for (var i = 0; i < 10 * seconds; i++)
            {
                Turn(0.1f);
                // A text is noted when it is first seen, so the list keeps the order of first
                // appearance.
                said.AddRange(messages.Where(message => !said.Contains(message) && ScreenLayers.Find(message) is not null));
            }
        }
    }], content: "", beginning: new Beginning().With("campfire_2", 1).Owning(snowflakes, "SnowFlake"));

    /// <summary>At 30 degrees below zero. The row in the menu says so before.</summary>
    [Theory]
    [InlineData(0, "", "+50%", 5)]
    [InlineData(1, "+50%", "+100%", 4)]
    [InlineData(2, "+100%", "+150%", 1)]
    [InlineData(3, "+150%", "+200%", 0)]
    public void Each_coat_keeps_arms_quicker_where_they_were_stiff(int coat, string now, string next, int level) => WholeGame.Play([game =>
    {
        CloseNews(game);
        Put(new Vector3(600, 0, 22));
        Turn(72);
        var state = game.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix);
        // The levels in the rows hold for this temperature only, so it is checked before them.
        Assert.InRange(state.Temperature, -31, -29);
        Assert.Equal(level, state.CurrentFreezeLevel.level);
        // Shows the row of the menu by itself. Its first number is what he owns, the second what
        // the next coat would bring: with one coat +50% and +100%.
        var row = new TestInterface(game.App, game.App.Container.Get).Show<UpgradesMenuItemState>(new UpgradesMenuItemWidget("Warm_Coat"));
        Assert.Equal((now, next), (row.Total, row.NextTotal));
    }], content: "", beginning: new Beginning().WithUpgrade("Warm_Coat", coat).Owning(1, "SnowFlake"));

    [Fact]
    public void Beside_a_fire_no_warning_stays() => WholeGame.Play([static game =>
    {
        const string warning = "Bitter cold! Arms get stiff";
        CloseNews(game);
        Put(new Vector3(662, 0, 26));
        // Waits for the warning for 20 seconds at most. The check after it makes sure that there
        // is something to vanish beside the fire.
        for (var i = 0; i < 200 && ScreenLayers.Find(warning) is null; i++) Turn(0.1f);
        Assert.NotNull(ScreenLayers.Find(warning));
        Put(new Vector3(565, 0, 68));
        Turn(1.5f);
        Assert.Null(ScreenLayers.Find(warning));
    }], content: "", beginning: new Beginning().With("campfire_2", 1));

    [Fact]
    public void A_tap_on_the_thermometer_says_what_helps_and_leads_there() => WholeGame.Play([static game =>
    {
        CloseNews(game);
        Put(new Vector3(640, 0, 26));
        Turn(6);
        TestInterface.Tap("Thermometer");
        Turn(0.5f);
        Assert.NotNull(ScreenLayers.Find(LocalizationService.Localize(UiConstants.Messages.COLD_ABOUT)));
        Assert.Equal("campfire_2", World.Default.System<PlayerNavAidSystem>().ShownBuilding);
    }], content: "", beginning: new Beginning().With("campfire_2", 1));

    /// <summary>He only warms himself on the way.</summary>
    [Fact]
    public void The_way_to_where_it_is_warm_leaves_the_goal_in_the_line() => WholeGame.Play([static game =>
    {
        var line = QuestReworkToastWidget.GlobalKey;
        RoundWalk.Stand(new Vector3(640, 0, 26));
        TestInterface.Turn(60);
        World.Default.System<PlayerNavAidSystem>().LeadToBuilding(game.Get<Warmth>().FindNearest()!);
        TestInterface.Turn(30);
        // The title stays with the goal, and only the detail names the way to the warm place.
        Assert.Equal(("Rocket: Snow base to level 2", "This way: Snow base"), (line.Current!.Title, line.Current.Detail));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>Degrees only as long as it freezes. Cold arms are named until they are warm again.</summary>
    [Fact]
    public void The_thermometer_says_why_he_catches_slower_and_goes_once_he_is_warm() => WholeGame.Play([static game =>
    {
        var state = game.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix);
        var arms = LocalizationService.Localize("TEMPERATURE_ARMS");
        CloseNews(game);
        Put(new Vector3(640, 0, 26));
        Turn(2);
        Assert.NotNull(ScreenLayers.Find($"{MathF.Round(state.Temperature)}°"));
        Turn(40);
        Assert.NotNull(ScreenLayers.Find(arms));
        Put(new Vector3(565, 0, 68));
        for (var i = 0; i < 300; i++)
        {
            Turn(0.1f);
            var isCold = state.CurrentFreezeLevel.level > 0;
            // Checked at each tenth of a second for 30 seconds while he thaws. At -0.5 degrees the
            // thermometer is still there if his arms are cold, and gone if they are not.
            Assert.Equal((isCold, isCold || state.Temperature < -1), (ScreenLayers.Find(arms) is not null, ScreenLayers.Find("Thermometer") is not null));
        }

        Assert.Null(ScreenLayers.Find("Thermometer"));
    }], content: "", beginning: new Beginning().With("campfire_2", 1));

    /// <summary>Whoever reads can't get away.</summary>
    [Fact]
    public void Behind_a_page_nobody_freezes_or_is_bitten() => WholeGame.Play([static game =>
    {
        var (cold, hero) = (game.Get<FreezeStatesModel>().Get(FreezeStateKeys.Grellix), game.Get<HeroesModel>().LocationPlayer);
        CloseNews(game);
        Put(new Vector3(640, 0, 26));
        Turn(3);
        // First with the page open, then after going back. The second round is the counter-proof:
        // the same blow and the same cold must then do harm, or the first would prove nothing.
        foreach (var isReading in new[] { true, false })
        {
            if (isReading) NavigatorRoutes.PushStatsMenu(game.App.Navigator!).Forget();
            else game.App.Navigator!.Back();
            Turn(isReading ? 3 : 7); // at first he looks around
            // Taken after the wait, so that only the blow and the next three seconds count.
            var (frozen, health) = (cold.ColdDamageAmount, hero.CurrentHealth);
            World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 60, ignoreResist: true, visualEffect: true));
            Turn(3);
            Assert.Equal(isReading ? 2 : 1, game.App.Navigator!.Count);
            Assert.Equal((isReading, isReading), (cold.ColdDamageAmount == frozen, hero.CurrentHealth == health));
        }
    }], content: "", beginning: new Beginning());

    /// <summary>Without the horn nothing at all happens among Woollies. With it one catches them from any side.</summary>
    [Theory]
    [InlineData(0, true, false)]
    [InlineData(2, false, true)]
    public void Woollies_take_a_horn_and_one_is_told_so(int horn, bool isTold, bool isCaught) => WholeGame.Play([game =>
    {
        CloseNews(game);
        game.App.ExecuteWithTransaction(new SetBoolGamePropertyCommand(GameProperties.Booleans.PlayerImmortality, true));
        Put(new Vector3(612, 0, 97)); // most are behind the creature
        var (heard, caught) = (false, false);
        for (var i = 0; i < 900 && !heard && !caught; i++) // they come one by one
        {
            Turn(0.1f);
            heard = IsRead(UiConstants.Messages.UNITS_ARMORED) || IsRead("NEEDED_HORN");
            caught = game.Get<HeroesModel>().LocationPlayer.Carried("SnowFlake") > BigDouble.Zero;
        }

        // The loop ends with whichever comes first. If neither comes within 90 seconds, both are
        // false, which fits no row.
        Assert.Equal((isTold, isCaught), (heard, caught));

        // A text counts only once its lower edge is on the screen, as it may exist before it has
        // slid in.
        static bool IsRead(string text) => ScreenLayers.Find(LocalizationService.Localize(text)) is { } place && place.Bottom < ScreenLayers.Size.Y;
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).WithUpgrade("Horn", horn).With("campfire_2", 5));

    [Fact]
    public void One_sees_what_is_earned_and_spent_there() => WholeGame.Play([static _ =>
    {
        // He goes there and comes back, so that the purse at home is also checked after the
        // change. Where nothing is named as unseen, that part is left out.
        foreach (var (place, seen, unseen) in new[] { (Vector3.Zero, "555", "777"), (new Vector3(431, 0, 58), "777", null), (Vector3.Zero, "555", "777") }) // the line at the top asks for Coins, there too
        {
            Put(place);
            Turn(1);
            Assert.True(ScreenLayers.Find(seen) is not null && (unseen is null || ScreenLayers.Find(unseen) is null), $"{place}");
        }
    }], content: "", beginning: new Beginning().Owning(555, "Money").Owning(777, "SnowFlake"));

    [Fact]
    public void A_night_in_the_cold_makes_nothing_worse() => WholeGame.Play(
        [
            static _ =>
            {
                Put(new Vector3(640, 0, 26));
                Turn(30);
            },
            static game =>
            {
                var state = game.Get<FreezeStatesModel>().Get("freeze_grellix");
                var before = state.ColdDamageAmount;
                // The eight hours pass in one leap, without frames between them.
                Clock.UtcNow += TimeSpan.FromHours(8);
                Turn(0.1f);
                // The damage may grow by 5 at most, far less than eight hours in the cold would
                // add up to. It may also have become less.
                Assert.InRange((state.ColdDamageAmount - before).ToDoubleUnsafe(), -100, 5);
            },
        ],
        content: "");

    /// <summary>A feast may begin, and something new may be shown.</summary>
    static void CloseNews(WholeGame game)
    {
        var pages = game.App.FlowContext.RootNavigator;
        for (var i = 0; i < 40; i++)
        {
            // The last page is the place itself and must stay, hence the look at the count.
            if (pages.Count > 1) pages.Back();
            Input.PointerDown(0, new Vector2(540, 1700)); // a flight waits for a tap
            // Down for 0.1 and up for 0.4 seconds makes a tap. Forty rounds take 20 seconds of the
            // game, which is why he should not stand in the cold meanwhile.
            Turn(0.1f);
            Input.PointerUp(0, new Vector2(540, 1700));
            Turn(0.4f);
        }
    }

    static void Put(Vector3 place)
    {
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        // The jump is only a request that a system carries out while frames run. The short turn
        // after it sees to it that he is there when Put returns.
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = place });
        Turn(0.2f);
    }

    /// <summary>The cold goes by the clock on the wall.</summary>
    static void Turn(float seconds)
    {
        // Sixty frames make a second, and a started frame counts as a whole one: 0.1 gives six.
        // The clock moves before the frame, so that the frame already sees the new time.
        for (var i = 0; i < seconds * 60; i++)
        {
            Clock.UtcNow += TimeSpan.FromSeconds(1 / 60.0);
            Frame.Turn(PlayedPlace.Step);
        }
    }
}
