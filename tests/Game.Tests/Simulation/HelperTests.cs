/*
 * Plays the game frame by frame and checks how helper bots hunt, carry loads home and stand about.
 * Most tests go through one of the two Play overloads: the one with counts asks for that many
 * catchers and carriers in an arena and passes on to the other, which makes the place on its own
 * thread, enters the scene, runs the test and then checks the log. Tests that look at the
 * interface use WholeGame.Play instead. Steps within a test depend on their order: CallHelpers has
 * to run before any bot is there to act, commands then put cargo on the player, and a bot reacts
 * only while frames are turned or waited.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Catchers and carriers at work.</summary>
[Trait("Pace", "long"), Trait("Minutes", "8")]
public class HelperTests
{
    /// <summary>The player wanders about and catches what he meets; a fence in the east opens and closes.</summary>
    [Theory]
    [InlineData(1, 3)]
    [InlineData(2, 3)]
    public void Helpers_always_find_work_and_never_jump(int seed, int minutes) => Play(6, 6, seed, (place, bots) =>
    {
        // It stands at x = 22 and is switched on and off below, so that paths which were open
        // close while bots are using them.
        var fence = PutFence();
        // Kept over all frames: the last position of each bot, how many frames it has now stood
        // idle, the longest such stretch of any bot, and a line of text for each jump, so that a
        // failure tells where it happened.
        var (last, idle, longest, jumps) = (new Dictionary<Entity, Vector3>(), new Dictionary<Entity, int>(), 0, new List<string>());
        var cameras = place.World.Filter.With<MainCameraComponent>().Build();
        place.Turn(60 * 60 * minutes, frame =>
        {
            // Once in 60 frames the player turns to one of four directions. The index must stay
            // within 0 to 3, as the array has four keys.
            if (frame % 60 == 0) place.Hold(new[] { KeyCode.W, KeyCode.A, KeyCode.S, KeyCode.D }[Chance.Whole(0, 4)]);
            // The fence changes every 1500 frames, which is 25 seconds at the 60 frames a second
            // that this test reckons with.
            if (frame % (60 * 25) == 0) fence.Active = !fence.Active;
            foreach (var bot in bots())
            {
                var position = bot.Get<PositionComponent>().position;
                // More than 3 units in a single frame would be over 180 a second, so it can't be
                // walking. It counts only if the camera sees the start or the end: a bot may be
                // moved where nobody looks. A bot met for the first time has no earlier position
                // and is passed over.
                if (last.TryGetValue(bot, out var then) && Vector3.Distance(position, then) > 3 && (IsSeen(position) || IsSeen(then))) jumps.Add($"{frame}: {State(bot)} from {then} to {position}");
                last[bot] = position;
                // Only frames in the waiting state and at exactly the same position add up. Any
                // step or other state sets the count back to 0, so this measures one unbroken wait
                // and not the sum of several.
                idle[bot] = State(bot) == "ReturnHome.WaitHunt" && then == position ? idle.GetValueOrDefault(bot) + 1 : 0;
                longest = Math.Max(longest, idle[bot]);
            }
        });
        Assert.Empty(jumps);
        // The division is between whole numbers, so the limit is a little above 20 seconds: 1259
        // idle frames give 20 and pass, 1260 give 21 and fail.
        Assert.InRange(longest / 60, 0, 20);

        // Without a camera no point counts as seen, and then no jump would be noted.
        bool IsSeen(Vector3 point) => cameras.TryFirst(out var camera) && GroundBox.SeenBy(camera.Get<MainCameraComponent>()).Contains(point);
    });

    /// <summary>
    /// Each case puts a single unit into a zone made by hand, changes it as the second argument
    /// says, and counts the bots that are in the Hunt state shortly after. With two catchers and
    /// one hopper the count must still be 1.
    /// </summary>
    [Theory]
    [InlineData("hopper", "", 1, 1)]
    [InlineData("hopper", "", 2, 1)] // two who ask at once never get the same one
    [InlineData("hopper", "held", 1, 0)]
    [InlineData("hopper", "quest", 1, 0)]
    [InlineData("hopper", "fog", 1, 0)]
    [InlineData("glimmer", "", 1, 1)] // 20 m up
    [InlineData("clam", "", 1, 0)]
    [InlineData("clam", "cracked", 1, 1)]
    [InlineData("parcel", "", 1, 0)]
    [InlineData("parcel", "opened", 1, 1)]
    [InlineData("snapper", "", 1, 0)]
    [InlineData("slick", "", 1, 0)]
    public void Catchers_hunt_only_what_they_can_catch(string kind, string how, int catchers, int hunters) => Play(catchers, 0, 1, (place, bots) =>
    {
        // This and the next line change the definition of the kind, not one unit, so they come
        // before the spawn and hold from the unit's first frame.
        if (how == "cracked") place.App.Get<UnitsModel>().Get(kind).Def.unitBehaviourType = UnitBehaviourType.normal; // once it is open it flees
        if (how == "quest") place.App.Get<UnitsModel>().Get(kind).Def.huntOnlyOnQuest = "some quest";
        // The fog case differs from the plain one only by this place. The unit itself stays as it
        // is.
        var home = how == "fog" ? new Vector3(150, 0, -110) : new Vector3(0, 0, -60);
        var zone = place.World.CreateEntity();
        // The component names its own entity and starts with an empty list of units. The spawned
        // unit is read from that list further down.
        zone.Set(new UnitSpawnerBaseComponent { selfEntity = zone, position = home, patrolBox = new Vector3(50), key = "meadow", units = [] });
        zone.Set<UnitZoneForBotMarker>();
        zone.Set<UnitZoneKeepVisibleMarker>();
        // The request is published for the next frame, so the zone is still empty here. Without
        // the turns that follow, Single would find nothing and throw.
        place.World.PublishNextFrame(new UnitSpawnRequestedEventData(zone, "meadow", kind, home, 0));
        place.Turn(2);
        var unit = zone.Get<UnitSpawnerBaseComponent>().units.Single();
        // The markers are set or taken away by hand, in place of a player who would hold the unit
        // or open it. It has to happen before the wait, in which the catchers choose.
        if (how == "held") unit.Set<UnitCatchingMarker>();
        if (how == "opened") unit.Remove<UnitAdBlockedMarker>();
        if (how == "cracked") (unit.Get<UnitComponent>().currentArmor, unit.Get<UnitComponent>().lastArmorDamageTime) = (0, (float)Clock.Time);
        place.Wait(2.5);
        Assert.Equal(hunters, bots().Count(static bot => bot.Has<BotFsmStates.Hunt>()));
        // The mark on the unit must agree with the states of the bots: it is there if one hunts
        // it, and missing if none does. A mark left without a hunter fails here.
        Assert.Equal(hunters > 0, unit.Has<BotHuntTargetMarker>());
    });

    /// <summary>On the second Step, two bridges from home. In the middle the game is ended by force, with carriers on their way.</summary>
    [Fact]
    public void Carriers_bring_home_all_that_the_player_catches_far_away()
    {
        // Both values outlive a session. The first session starts from the save built here and the
        // second from what the first one has left in the variable, while the number of caught
        // units goes on growing through both.
        var (caught, saved) = (0, new Beginning().BehindEastGate().With("bot_shop", 1).With(static data =>
        {
            data.Upgrades.Lookup.GetOrCreate("Bot_Delivers", out _).Lvl.Value = 4;
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            data.UnitZones.Lookup.GetOrCreate("bubbles", out _).IsUnlocked.Value = true;
        }).Save());
        for (var session = 0; session < 2; session++)
            Play(() => new PlayedPlace(savedGame: saved), "scenes/Main", (place, bots) =>
            {
                CallHelpers(place);
                var player = place.App.Get<HeroesModel>().LocationPlayer;
                // Events come in batches, so the length is added and not 1.
                place.World.Events<UnitCatchEvent>().Subscribe(Lifetime.Eternal, batch => caught += batch.Length);
                player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CatchingSpeed, 500, BoostInfos.Initial);
                var bubble = place.App.Get<UnitsModel>().Get("bubble").Def;
                (bubble.unitBehaviourType, bubble.minCatchTimeSeconds) = (UnitBehaviourType.normal, 0); // or who stands there catches none
                place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(237, 0, -20), ref player.entity);
                // 3600 frames for catching. The loop after it goes on until some bot has cargo,
                // for 18000 frames at most, so that the session ends with a load on its way.
                place.Turn(60 * 60);
                for (var frame = 0; frame < 60 * 300 && !bots().Exists(static bot => bot.Get<HeroComponent>().model.CurrentCargo > 0); frame++) place.Turn();
                // From here on he catches nothing new, so the count and the money can be compared.
                player.entity.Set<BlockFishingForHeroMarker>();
                place.Turn(60); // the last catches are booked
                // Saved while bots still hold cargo. If a load on its way were missing from the
                // save, the sum of the second session would come out too small.
                saved = place.Save();

                // Money that isn't home yet: what the bots carry and, appended to them, what the
                // player still has on him. Who has none counts as zero.
                var underway = bots().Select(static bot => bot.Get<HeroComponent>().model).Append(player).Aggregate(BigDouble.Zero, static (sum, hero) => sum + hero.CurrentCurrencies.GetValueOrDefault("Money"));
                // Nothing may vanish or be paid twice. If a bubble cost 1 and 30 were caught, 18
                // at home would have to leave 12 underway. The tolerance of 1 is for the whole
                // sum.
                Assert.Equal(caught * place.App.Get<UnitsModel>().Get("bubble").Def.cost["Money"].ToDoubleUnsafe(), (place.App.Data.Currencies.Get("Money").Amount.Value.Value + underway).ToDoubleUnsafe(), 1.0);
            });
        Assert.True(caught >= 5 * 5, $"Only {caught} caught, of which five fill the load");
    }

    /// <summary>All of them come home to the same door.</summary>
    [Fact]
    public void Crabs_that_rest_at_home_stand_beside_each_other_and_not_before_its_door() => Play(() => new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 4).Save()), "scenes/Main", (place, bots) =>
    {
        CallHelpers(place);
        var home = place.App.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey);
        // All are sent to the very same point beside the door, the worst start for standing apart.
        // They have 15 seconds to spread out.
        foreach (var bot in bots()) bot.Set(new TeleportRequestComponent { targetPoint = place.World.FindBeside(home) });
        place.Wait(15);
        var places = bots().ConvertAll(static bot => bot.Get<PositionComponent>().position);
        // With fewer bots the comparisons below would say little. Four places make six pairs.
        Assert.True(places.Count >= 4);
        Assert.All(places, one => Assert.True(Vector3.Distance(one, place.World.FindBeside(home)) > 6, string.Join(' ', places)));
        // The inner loop stops before i, so each pair is compared once and no bot with itself.
        for (var i = 0; i < places.Count; i++)
            for (var other = 0; other < i; other++)
                Assert.True(Vector3.Distance(places[i], places[other]) > 3.5f, string.Join(' ', places));
    });

    /// <summary>Quests give them. In Underroot their home is as small as the creature.</summary>
    [Theory]
    [InlineData("bot_deliver", "", "hopper", "Money")]
    [InlineData("bot_cave_deliver", "portal_door", "mite", "CaveMoney")]
    [InlineData("bot_catcher_winter", "", "", "SnowFlake")]
    public void Helpers_that_are_given_work_at_once(string key, string teleport, string load, string currency) => Play(() => new PlayedPlace(savedGame: SavingUp().Save()), "scenes/Main", (place, _) =>
    {
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        // Only the case with a teleport key leaves the first place. The command uses the teleport,
        // and the system then puts the hero at its target position.
        if (teleport.Length > 0)
        {
            place.App.Execute(new UseTeleportCommand(teleport, player.Guid));
            place.System<TeleportSystem>().TeleportHero(teleport, player.Guid, place.App.Get<TeleportsModel>().Get(teleport).TargetPosition, ref player.entity);
        }

        // The upgrade comes from a drop, as a quest would give it. CallHelpers has to follow,
        // since it brings the number of bots up to date with the upgrades.
        place.App.Execute(new OpenUpgradeDropCommand(Drop.Int("upgrade", key, 1)));
        CallHelpers(place);
        place.Wait(2);
        // A case without a load goes straight to the wait below: there the helper has to earn the
        // currency by itself.
        if (load.Length > 0)
        {
            place.App.Execute(new PutCargoToHeroCommand(player.Guid, load, default, null));
            place.Wait(20);
            Assert.Equal(BigDouble.Zero, place.App.Data.Currencies.Get(currency).Amount.Value.Value); // so little he brings home himself
            Fill(place, player, load);
        }

        // Looks once a second and ends with the first income, or after 90 seconds. The check after
        // it then tells which of the two it was.
        var end = Clock.Time + 90;
        while (place.App.Data.Currencies.Get(currency).Amount.Value.Value == BigDouble.Zero && Clock.Time < end) place.Wait(1);
        Assert.True(place.App.Data.Currencies.Get(currency).Amount.Value.Value >= 1);
    });

    /// <summary>What is caught on red ground can be lost there.</summary>
    [Fact]
    public void Carriers_keep_away_from_fights() => Play(() => new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1).Save()), "scenes/Main", (place, _) =>
    {
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        // He stands among enemies for the whole first half. If he died there, the load would be
        // gone for another reason than the one tested.
        place.App.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.PlayerImmortality, true));
        CallHelpers(place);
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(118, 0, -62), ref player.entity);
        place.Wait(2);
        Fill(place, player, "hopper");
        // Counts the messages that a carrier waits. In 25 seconds there must be exactly one: none
        // would leave the player puzzled, and a second would nag him.
        var told = 0;
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, batch =>
        {
            foreach (var message in batch)
                if (message.messageKey == UiConstants.Messages.CARRIER_WAITS) told++;
        });
        place.Wait(25);
        Assert.Equal(1, told);
        Assert.Equal((0, false), (place.App.Data.Currencies.Get("Money").Amount.Value.Value.ToDoubleUnsafe(), place.App.Get<IWays>().AreCarriersComing)); // nobody is told to wait for them

        // The same load is now taken to another place, with nothing added. That money comes in
        // after this shows that only the place had kept the carrier away.
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(128, 0, -8), ref player.entity);
        place.Wait(30);
        Assert.True(place.App.Data.Currencies.Get("Money").Amount.Value.Value > 0);
    });

    /// <summary>It comes again for the rest.</summary>
    [Fact]
    public void While_a_carrier_brings_a_part_home_nobody_is_sent_there_with_the_rest() => Play(() => new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1).Save()), "scenes/Main", (place, bots) =>
    {
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        CallHelpers(place);
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(128, 0, -8), ref player.entity);
        place.Wait(2);
        Fill(place, player, "hopper");
        // One level of the upgrade gives one carrier, and Single fails if there are more or none.
        // With others about, the check below could hold because of them.
        var carrier = Assert.Single(bots()).Get<HeroComponent>().model;
        for (var i = 0; i < 60 && carrier.CurrentCargo == BigDouble.Zero; i++) place.Wait(0.5);
        Assert.True(carrier.CurrentCargo > BigDouble.Zero);
        // The check runs at once and then every half second, for as long as the carrier has
        // anything in its basket. It ends when the load is delivered.
        for (; carrier.CurrentCargo > BigDouble.Zero; place.Wait(0.5)) Assert.True(place.App.Get<IWays>().AreCarriersComing);
    });

    /// <summary>Nothing stays for which none would come again, also if he has caught more by then than its basket holds.</summary>
    [Fact]
    public void A_carrier_takes_all_there_is() => Play(() => new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1).Save()), "scenes/Main", (place, _) =>
    {
        // The added capacity of 300 lets him hold all 180 units, so none is turned away for want
        // of room.
        const int Hunt = 180, Load = 300;
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CargoCapacity, Load, BoostInfos.Initial);
        player.Position = new Vector3(128, 0, -8);
        player.entity.Set<BlockFishingForHeroMarker>();
        CallHelpers(place);
        for (var i = 0; i < Hunt; i++) place.App.Execute(new PutCargoToHeroCommand(player.Guid, "hopper", default, null));
        // Ends at the first change of his cargo, not when it reaches zero. The next line therefore
        // demands that everything went in one go: a carrier that took only a part would leave a
        // rest and fail.
        for (var end = Clock.Time + 30; player.CurrentCargo == Hunt && Clock.Time < end;) place.Turn();
        Assert.Equal(0, player.CurrentCargo);
        place.Wait(30);
        // A hopper brings one Money, so 180 of them must end up as 180 at home.
        Assert.Equal((0, Hunt), (player.CurrentCargo.ToDoubleUnsafe(), place.App.Data.Currencies.Get("Money").Amount.Value.Value.ToDoubleUnsafe()));
    });

    /// <summary>The crab that waits there would meet him on his way. It comes if he stops.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_is_nearly_home_sells_his_load_himself(bool runs) => Play(() => new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1).Save()), "scenes/Main", (place, _) =>
    {
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(-22, 0, -40), ref player.entity);
        player.entity.Set<BlockFishingForHeroMarker>();
        CallHelpers(place);
        place.Wait(3);
        // He is already running when the load is put on him, so that at no moment does he stand
        // still with a full load.
        if (runs) place.Hold(KeyCode.W);
        Fill(place, player, "hopper");
        for (var end = Clock.Time + 20; player.CurrentCargo > 0 && Clock.Time < end;) place.Turn();
        // The cargo must be gone in both cases, and the flag tells by whom: it is set only if a
        // carrier took the load, which must be so for who stands and not for who runs.
        Assert.Equal((0, !runs), (player.CurrentCargo.ToDoubleUnsafe(), place.App.Get<GamePropertiesModel>().Get(GameProperties.Booleans.LoadTakenSeen)));
    });

    /// <summary>It has named a load, so it comes at that one, however dear it is. It shows him what it takes, and isn't hidden behind him.</summary>
    [Fact]
    public void A_carrier_comes_no_earlier_for_what_is_dear() => Play(() => new PlayedPlace(savedGame: SavingUp().WithUpgrade("Bot_Delivers", 1).With(static data =>
    {
        // A record of 550 caught in 300 seconds of hunting, about 1.8 a second. It belongs to the
        // save, so it is there before the place is made.
        var coins = data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _);
        (coins.HuntSeconds.Value, coins.Caught.Value) = (300, 550);
    }).Save()), "scenes/Main", (place, bots) =>
    {
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CargoCapacity, 300, BoostInfos.Initial);
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(128, 0, -8), ref player.entity);
        player.entity.Set<BlockFishingForHeroMarker>();
        CallHelpers(place);
        // Twelve are dear but too few for the named load. The cargo must be unchanged after 15
        // seconds, and only what Fill adds may bring the carrier.
        for (var i = 0; i < 12; i++) place.App.Execute(new PutCargoToHeroCommand(player.Guid, "glimmer", default, null));
        var load = player.CurrentCargo;
        place.Wait(15);
        Assert.Equal(load, player.CurrentCargo);
        Fill(place, player, "glimmer");
        for (var end = Clock.Time + 15; player.CurrentCargo > 0 && Clock.Time < end;) place.Turn();
        Assert.Equal(0, player.CurrentCargo);
        // A moment for the carrier to take its place after the handover. It must still have the
        // load then, as it is found by its cargo.
        place.Wait(0.8);
        var carrier = bots().Single(static bot => bot.Get<HeroComponent>().model.CurrentCargo > 0).Get<PositionComponent>().position;
        // A smaller Z is nearer to the viewer, so the carrier is drawn before the player.
        Assert.True(carrier.Z < player.Position.Z, $"The carrier stands at {carrier}, the player at {player.Position}");
    });

    /// <summary>With a large basket. He catches nobody, and his helpers are there.</summary>
    static HeroModel StandFarAway(PlayedPlace place, Vector3 stop)
    {
        // The order matters: the teleport takes the entity by reference, so the marker is set on
        // whatever the field holds afterwards. The helpers are called last, when he already stands
        // at the stop.
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CargoCapacity, 300, BoostInfos.Initial);
        place.System<TeleportSystem>().TeleportHero("", player.Guid, stop, ref player.entity);
        player.entity.Set<BlockFishingForHeroMarker>();
        CallHelpers(place);
        return player;
    }

    /// <summary>Blubs come one by one, so it may take minutes until he has caught as much as the crab names. What is much beside all that he owns mustn't get lost either.</summary>
    [Theory]
    [InlineData(0.6, 1_000_000, true)]
    [InlineData(0.4, 1_000_000, false)]
    [InlineData(0.4, 1, true)]
    [InlineData(0.3, 1, false)]
    public void For_a_load_that_has_lain_a_carrier_comes_sooner(double share, double owned, bool comes) => Play(() => new PlayedPlace(savedGame: SavingUp().WithUpgrade("Bot_Delivers", 1)
        .With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true).Save()), "scenes/Main", (place, _) =>
    {
        var player = StandFarAway(place, new(238, 0, 0));
        // What he owns decides how much a small load matters. With a million, 0.4 of the named
        // load is left lying and 0.6 is fetched. With 1, already 0.4 is fetched, but 0.3 is not.
        place.App.Write(data => data.Currencies.Get(CurrencyKeys.Money).Amount.Value = (BigDouble)owned);
        while (player.CurrentCargo < player.LoadForCarriers * share) place.App.Execute(new PutCargoToHeroCommand(player.Guid, "hopper", default, null));
        place.Wait(20);
        // Even where the carrier comes, it mustn't come within the first 20 seconds. The wait
        // after this makes it 60 in all.
        Assert.True(player.CurrentCargo > 0);
        place.Wait(40);
        Assert.Equal(comes, player.CurrentCargo == 0);
    });

    /// <summary>Over two bridges, and whatever was caught. What fits into a larger load goes home in one trip.</summary>
    [Fact]
    public void A_carrier_is_there_soon_after_the_load_that_it_names() => Play(() => new PlayedPlace(savedGame: SavingUp().WithUpgrade("Bot_Delivers", 1)
        .With(static data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true).Save()), "scenes/Main", (place, _) =>
    {
        var player = StandFarAway(place, new(238, 0, 47));
        // Kept to compare with later: the named load must not move while he catches, or he would
        // run after it.
        var named = player.LoadForCarriers;
        Assert.InRange(named.ToDoubleUnsafe(), 100, 120);
        while (player.CurrentCargo + 3 < named) Catch(1);
        // The loop has stopped within 3 of the named load. For 110 that is 107 or more, and for 20
        // seconds nobody may come for it.
        var before = player.CurrentCargo;
        place.Wait(20);
        Assert.Equal(before, player.CurrentCargo);
        Catch(1);
        Assert.Equal(named, player.LoadForCarriers);
        place.Wait(3);
        // Caught while the carrier is already on its way. These ten have to go along in the same
        // trip.
        Catch(10);
        var load = player.CurrentCargo;
        // Ends when the cargo first changes. Zero right after it means that the larger load was
        // taken whole.
        for (var end = Clock.Time + 12; player.CurrentCargo == load && Clock.Time < end;) place.Turn();
        Assert.Equal(0, player.CurrentCargo);

        void Catch(int clams)
        {
            for (var i = 0; i < clams; i++) place.App.Execute(new PutCargoToHeroCommand(player.Guid, "clam", default, null));
        }
    });

    /// <summary>However small the load is: nobody walks home for the last few Coins, whether he pays them or a gate opens once he has earned them.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_carrier_comes_for_any_load_that_pays_what_the_line_asks_for(bool isSecondGateOpen) => Play(() => new PlayedPlace(savedGame: new Beginning().BehindEastGate().With("bot_shop", 1).WithUpgrade("Bot_Delivers", 1)
        .With(data => data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = isSecondGateOpen).Save()), "scenes/Main", (place, _) =>
    {
        var (player, guidance) = (place.App.Get<HeroesModel>().LocationPlayer, place.App.Get<GuidanceModel>());
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(128, 0, -8), ref player.entity);
        player.entity.Set<BlockFishingForHeroMarker>();
        CallHelpers(place);
        // Finishes quests as long as the line asks him to hand something in, 30 at most, because
        // such a step would stand before the earning that is tested.
        for (var i = 0; i < 30 && guidance.Own is { Kind: StepKind.HandIn, Part: var ready }; i++) place.App.Write(data => data.Quests.Get(ready).QuestFinished.Value = true);
        // Needs a quest that can start and lacks more than 100 Coins, so that there is something
        // left to pay in below.
        var wish = place.App.Get<QuestsModel>().AllValues.First(quest => quest.CanStart && guidance.StepOf(quest.QuestKey) is { Kind: StepKind.Earn, Currency: CurrencyKeys.Money, Missing: > 100 });
        place.App.Write(data => data.TrackedQuestKey.Value = wish.QuestKey);
        Assert.Equal((StepKind.Earn, CurrencyKeys.Money), (guidance.Own!.Kind, guidance.Own.Currency));
        // Leaves just 3 missing: of 500 he is given 497. The one glimmer that he then gets has to
        // cover the rest.
        place.App.Write(data => data.Currencies.Get(CurrencyKeys.Money).AddAmount(guidance.Own.Missing - 3));
        place.App.Execute(new PutCargoToHeroCommand(player.Guid, "glimmer", default, null));
        // Makes sure that the load is too small for the usual rule, so that only what it pays can
        // bring the carrier.
        Assert.False(player.WantsCarriers);
        for (var end = Clock.Time + 20; player.CurrentCargo > 0 && Clock.Time < end;) place.Turn();
        Assert.Equal(0, player.CurrentCargo);
    });

    /// <summary>They take no room in it, and nobody waits until something else has filled it.</summary>
    [Theory]
    [InlineData(29, false)]
    [InlineData(40, true)]
    public void A_carrier_comes_for_many_lights_though_the_basket_is_empty(int lights, bool comes) => Play(() => new PlayedPlace(savedGame: SavingUp().WithUpgrade("Bot_Delivers", 1).Save()), "scenes/Main", (place, _) =>
    {
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(128, 0, -8), ref player.entity);
        player.entity.Set<BlockFishingForHeroMarker>();
        CallHelpers(place);
        // Written straight into what he carries, without any cargo, so that his basket stays
        // empty.
        place.App.Write(_ => player.Data.Currencies["Event_Light"] = lights);
        for (var end = Clock.Time + 20; player.Carried("Event_Light") > 0 && Clock.Time < end;) place.Turn();
        Assert.Equal(comes ? 0 : lights, player.Carried("Event_Light"));
        // None may be lost, whoever has them. With 29 he still holds them all, so CarriedHome has
        // to count what is underway and not only what has arrived.
        Assert.Equal(lights, place.App.Get<HeroesModel>().CarriedHome("Event_Light") + place.App.Get<CurrenciesModel>().Get("Event_Light").Amount);
    });

    /// <summary>Its card says that he only has to sell, whatever the line leads to, and nobody stands there for long.</summary>
    [Fact]
    public void A_carrier_comes_for_a_load_that_pays_the_building_before_him() => Play(() => new PlayedPlace(savedGame: SavingUp().WithUpgrade("Bot_Delivers", 1).Owning(4900, "Money")
        .With(static data => (data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value, data.TrackedQuestKey.Value) = (true, "Quest_9")).Save()), "scenes/Main", (place, _) =>
    {
        var player = place.App.Get<HeroesModel>().LocationPlayer;
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(205, 0, -54), ref player.entity);
        player.entity.Set<BlockFishingForHeroMarker>();
        CallHelpers(place);
        // One clam is far from a load, as the next check shows, but together with the 4900 he owns
        // it pays the building.
        place.App.Execute(new PutCargoToHeroCommand(player.Guid, "clam", default, null));
        Assert.False(player.WantsCarriers);
        for (var end = Clock.Time + 5; player.CurrentCargo > 0 && Clock.Time < end;)
        {
            place.Turn();
            // Checked in every frame until the load is gone, as the line must not send him off to
            // sell even for a moment.
            Assert.NotEqual(StepKind.Sell, place.App.Get<GuidanceModel>().Own?.Kind);
        }

        Assert.Equal(0, player.CurrentCargo);
    });

    /// <summary>Nobody waits before a grey price for a crab that is on its way. For what its load can't pay it runs home.</summary>
    [Theory]
    [InlineData(250, 0, 0)]
    [InlineData(200, 0, 200)]
    [InlineData(200, 1, 200)]
    public void A_carrier_throws_its_load_home_to_whoever_looks_at_what_it_pays(int price, int own, int sold) => WholeGame.Play([game =>
    {
        World.Default.Execute(new CreateConfiguredBotCommand("crab", "bot_deliver"));
        var crab = game.Get<HeroesModel>().GetByGuid("crab");
        // The position is set before the spawn and far from the home, so that the crab is still
        // underway when the price is shown.
        crab.Position = new Vector3(60, 0, -60);
        World.Default.System<BotHeroSpawnSystem>().SpawnBot(crab.Key, crab.Guid);
        TestInterface.Turn(5);
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            crab.Data.Currencies[CurrencyKeys.Money] = 200;
            if (own > 0) game.Get<HeroesModel>().LocationPlayer.Data.Currencies[CurrencyKeys.Money] = own;
        }

        TestInterface.Turn(5);
        // Nothing has come home by itself yet. What is there after the button appears was
        // therefore brought by the button.
        Assert.Equal(0, game.Data.Currencies.Get(CurrencyKeys.Money).Amount.Value.Value);
        // Only a button with a price is shown, without a building. Looking at it has to be enough.
        game.App.FlowContext.RootNavigator.Push(new PageRoute(new RouteSettings("test"), _ => new CostButtonWidget(new Dictionary<string, BigDouble> { [CurrencyKeys.Money] = price }, "test")));
        TestInterface.Turn(5);
        // All or nothing: at a price of 250 the crab keeps its 200, at 200 it gives them all and
        // keeps 0. The 1 that the player carries in the last case is not sold along with them.
        Assert.Equal((sold, 200 - sold), (game.Data.Currencies.Get(CurrencyKeys.Money).Amount.Value.Value.ToDoubleUnsafe(), crab.Carried(CurrencyKeys.Money).ToDoubleUnsafe()));
        Assert.Null(ScreenLayers.Find("Crab brings it"));
    }], content: "", beginning: new Beginning().With("upgrades", 3));

    /// <summary>Because the load is worth the way, be it in the snow, or pays what he saves up for.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_crab_sits_on_the_bar_where_it_comes_for_the_load(bool isSaving) => WholeGame.Play([game =>
    {
        // With catching switched off, his load is only what Carry sets.
        World.Default.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.CheatPlayerDisableCatching, true));
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("winter_base").Pos - new Vector3(0, 0, 60));
        TestInterface.Turn(60);
        var player = game.Get<HeroesModel>().LocationPlayer;
        // Half of the named load is the case in between: too little by itself, but enough once it
        // pays for what he saves up for.
        var (named, less) = (player.LoadForCarriers, player.LoadForCarriers / 2);
        Carry(less, 10);
        TestInterface.Turn(300);
        AssertPlace(named, isComing: false);
        // Two ways to the same result: half the cargo with a million flakes, or the full named
        // cargo with only 10.
        if (isSaving) Carry(less, 1_000_000);
        else Carry(named, 10);
        TestInterface.Turn(60);
        AssertPlace(isSaving ? less : named, isComing: true);
        for (var i = 0; i < 20 && player.CurrentCargo > 0; i++) TestInterface.Turn(60);
        TestInterface.Turn(10);
        // Once the load is gone the crab goes back to the mark of the usual load, also if it had
        // sat lower before.
        AssertPlace(named, isComing: false);

        void Carry(BigDouble load, int flakes)
        {
            // Both values change in one transaction, so no rule sees the new flakes beside the old
            // cargo.
            using (game.App.UserDataService.Root.BeginTransactionScope()) (player.Data.Currencies["SnowFlake"], player.Data.Cargo.Value) = (flakes, load);
        }

        void AssertPlace(BigDouble load, bool isComing)
        {
            var (crab, bar) = (ScreenLayers.Find("carrier")!.Value, ScreenLayers.Find("Load")!.Value);
            // The middle of the crab must lie at the load's share of the basket. A load of 50 in a
            // basket of 200 is 0.25, so on a bar that starts at 100 and is 400 wide the crab sits
            // at 200. It may be off by 0.02 of the width.
            Assert.Equal((load / player.CargoSize).ToFloatUnsafe(), (crab.MidX - bar.Left) / bar.Width, 0.02f);
            Assert.Equal(isComing, ScreenLayers.Find("The crab is coming") is not null);
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>For something that costs far more than he carries, so no crab comes for a small load that would pay it.</summary>
    static Beginning SavingUp() => new Beginning().BehindEastGate().With("bot_shop", 1).With(static data => data.TrackedQuestKey.Value = "Quest_16");

    /// <summary>
    /// Adds units until the player's own rule asks for a carrier, so tests needn't know the number.
    /// It turns no frames, so nobody fetches anything meanwhile. Call it only where such a load can
    /// be reached, since the loop has no other end.
    /// </summary>
    static void Fill(PlayedPlace place, HeroModel player, string unit)
    {
        while (!player.WantsCarriers) place.App.Execute(new PutCargoToHeroCommand(player.Guid, unit, default, null));
    }

    /// <summary>Also for those who built the hut before it brought one. Who had one already gets another. The first one is shown, once.</summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 0)]
    [InlineData(1, 1)]
    public void The_crabs_hut_brings_one_that_is_free(int hutLevel, int given) => WholeGame.Play(
        [
            game =>
            {
                // Without a hut he buys it first: he is put 16 before it and taps the price of
                // 400, which leaves 500 of his 900.
                if (hutLevel == 0)
                {
                    World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player);
                    player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = game.Get<ConstructionsModel>().Get("bot_shop").Pos - new Vector3(0, 0, 16) });
                    TestInterface.Turn(120);
                    TestInterface.Tap(BigString.ToString(400));
                    TestInterface.Turn(90);
                    Assert.Equal(500, game.Data.Currencies.Get(CurrencyKeys.Money).Amount.Value.Value);
                }

                TestInterface.TakeFirstCrab();
                Assert.Equal("main_menu", World.Default.GetNavigatorState().Top?.Name); // nothing is for sale by itself
                Assert.Equal(1 + given, CountCarriers(game));
            },
            game =>
            {
                TestInterface.Turn(90);
                // In the second play no drop may be left over and the count must be the same, so
                // the free crab isn't given again.
                Assert.Equal((0, 1 + given), (game.Data.Drops.Dict.Count(), CountCarriers(game)));
            },
        ],
        content: "", beginning: new Beginning().BehindEastGate().With("bot_shop", hutLevel).WithUpgrade("bot_deliver", given).Owning(900, CurrencyKeys.Money));

    /// <summary>
    /// Counts hero models by their key, whether or not a bot for them is in the world at the time.
    /// </summary>
    static int CountCarriers(WholeGame game) => game.Get<HeroesModel>().AllValues.Count(static hero => hero.Key == "bot_deliver");

    static SceneObject PutFence()
    {
        var fence = new SceneObject("Fence") { Transform = { Position = new Vector3(22, 0, 0) } };
        // Only 2 wide but 298 deep, so going round it is a long way.
        fence.Add<BoxCollider>(static box => (box.width, box.depth) = (2, 298));
        fence.Add<GroundBlocker>();
        return fence;
    }

    /// <summary>
    /// Nested states have dotted names such as ReturnHome.WaitHunt. The machine must already have a
    /// current state, which it has once the bots are spawned.
    /// </summary>
    static string State(Entity bot) => bot.Get<BotComponent>().stateMachine.Current!.Name;

    static void Play(int catchers, int carriers, int seed, Action<PlayedPlace, Func<List<Entity>>> test) => Play(() => new PlayedPlace("arena", seed), "scenes/Arena", (place, bots) =>
    {
        // The counts are registered as boosts before CallHelpers, because that is what turns them
        // into bots.
        place.App.Get<BotsModel>().RegisterBoosts(place.App.Lifetime, new() { catchersCount = Add(catchers), deliversCount = Add(carriers) }, new(), BoostInfos.Initial);
        CallHelpers(place);
        test(place, bots);
    });

    /// <summary>
    /// Makes the place inside the new thread, through a function, so that nothing of it is created
    /// on the thread of the test runner. At the end the log is released before the place.
    /// </summary>
    static void Play(Func<PlayedPlace> make, string scene, Action<PlayedPlace, Func<List<Entity>>> test) => OwnThread.Run(() =>
    {
        using var place = make();
        using var log = new LogCapture();
        place.Enter(scene);
        place.Turn(3);
        var filter = place.World.Filter.With<BotComponent>().Build();
        // Tests get a function and not a list, because bots come and go. Each call walks the
        // filter anew and copies it, so a test can change entities while it goes through the
        // result.
        test(place, () =>
        {
            var bots = new List<Entity>();
            foreach (var bot in filter) bots.Add(bot);
            return bots;
        });
        // Checked after the test itself, so any other message fails even a test whose own checks
        // all passed.
        Assert.DoesNotContain(log.Messages, static message => !message.EndsWith("not exists", StringComparison.Ordinal)); // of words and of variables that only the whole game has
    });

    /// <summary>All that the player has earned.</summary>
    static void CallHelpers(PlayedPlace place)
    {
        // Brings the number of bots in line with upgrades and boosts. The turns after it let them
        // appear, so call it after whatever changes that number.
        place.App.App.InitiateFlow(new UpdateBotsCountFlow(), checkSingle: false).Done();
        place.Turn(3);
    }

    /// <summary>
    /// An additive boost, so a count of 6 is added to what is there and doesn't replace it.
    /// </summary>
    static BigDoubleBoostDef Add(int count) => new() { additive = new(count.ToString()) };
}
