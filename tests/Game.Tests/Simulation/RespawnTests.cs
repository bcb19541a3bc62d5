/*
 * Knocks the hero out in many places and checks how he comes back: beside the home that belongs to
 * where he fell, healed, without what he carried for sale, and able to walk. Start lets the game
 * settle, Hurt waits and then asks for a deadly blow, and WakeUp taps the button and checks the
 * result. The blow comes only with later frames, so Turn must follow Hurt before anyone looks at
 * the hero. Other tests check where the arrows lead him afterwards, and how often he may free
 * himself.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

public class RespawnTests
{
    /// <summary>
    /// Far enough from the nest that waking beside it can't be mistaken for having stayed where he
    /// fell.
    /// </summary>
    static readonly Vector3 away = new(60, 0, -60);

    /// <summary>
    /// The first game ends either after he has woken or, with "restart", while he still lies there;
    /// then the second one has to show the button again before WakeUp can tap it.
    /// </summary>
    [Theory]
    [InlineData(1, "")]
    [InlineData(2, "")] // in haste
    [InlineData(1, "restart")] // the page waits
    public void Who_dies_wakes_beside_the_nest_without_the_load(int taps, string before) => WholeGame.Play([game =>
    {
        Start(game);
        Assert.Null(ScreenLayers.Find("Wake up at home"));
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // Something to lose: WakeUp checks that the Shell is gone from his load and wasn't paid
        // into his currencies.
        game.App.ExecuteWithTransaction(new PutCargoToHeroCommand(hero.Guid, "hopper", default, new() { ["Shell"] = 3 }));
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, away, ref hero.entity);
        Turn(3);
        Assert.Equal(away, hero.Position);
        Hurt(hero);
        Turn(60);
        Assert.True(hero.IsDead);
        Assert.NotNull(ScreenLayers.Find("You will soon have that again.")); // whole herds wait for him
        // Going back doesn't close the page, so he can't get round waking up.
        Assert.False(game.App.Navigator!.Back());
        if (before.Length == 0) WakeUp(game, taps);
    }, game =>
    {
        Start(game);
        if (before.Length > 0) WakeUp(game, taps);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        Assert.False(hero.IsDead);
        Assert.Null(ScreenLayers.Find("Wake up at home"));
        // A second death has to bring the page again: the first must leave nothing behind that
        // keeps it away.
        Hurt(hero);
        Turn(60);
        Assert.NotNull(ScreenLayers.Find("Wake up at home"));
    }]);

    /// <summary>Whoever meets them for the first time and stands still has time to read what happens to him.</summary>
    [Fact]
    public void Who_was_knocked_out_with_nuts_is_led_to_others_than_those_who_threw_them() => WholeGame.Play([static game =>
    {
        Turn(60);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, new Vector3(13, 0, -48), ref hero.entity);
        var seconds = 0;
        for (; seconds < 60 && !hero.IsDead; seconds++) Turn(60);
        // A turn of 60 frames is one second, so he falls after 14 to 22 seconds. If he never fell,
        // seconds would be 60 and fail here.
        Assert.InRange(seconds, 14, 22);
        Turn(5);
        Assert.Equal("nutter", game.Get<IWays>().Feared);
    }], content: "", beginning: new Beginning().With("burrow", 1));

    /// <summary>
    /// He is set down 12 from the middle of the ring and falls without a blow from Hurt, so that
    /// the game itself knows who did it.
    /// </summary>
    [Fact]
    public void Whom_Grumble_has_knocked_out_is_led_back_to_him() => WholeGame.Play([static game =>
    {
        Turn(60);
        var (hero, ring) = (game.Get<HeroesModel>().LocationPlayer, game.Get<UnitZonesModel>().Get("grumble"));
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, ring.Pos + new Vector3(0, 0, -12), ref hero.entity);
        Turn(30);
        // The ring is set waiting before the command updates its count, and only after he has
        // stood there for half a second.
        ring.WaitToSpawn = true;
        game.App.ExecuteWithTransaction(new UpdateUnitZoneRespawnCountCommand(ring.Key));
        for (var seconds = 0; seconds < 60 && !hero.IsDead; seconds++) Turn(60);
        Turn(60);
        TestInterface.Tap("Respawn");
        Turn(60);
        Assert.False(hero.IsDead);
        var arrows = World.Default.System<PlayerNavAidSystem>();
        Assert.True(arrows.IsLeading); // though a reward waits in the line at the top
        Assert.InRange(Vector3.Distance(arrows.ShownWayEnd ?? default, ring.Pos), 0, 20);
        Assert.Equal("level_boss", arrows.ShownBuilding); // so the line speaks of the same
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps().With("level_boss", 1));

    /// <summary>Each blow throws the creature back, but never out of his place: he would go home.</summary>
    [Fact]
    public void Whoever_stands_beside_the_den_is_knocked_out() => WholeGame.Play([static game =>
    {
        Turn(60);
        var (hero, ring) = (game.Get<HeroesModel>().LocationPlayer, game.Get<UnitZonesModel>().Get("grumble"));
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, ring.Pos + new Vector3(0, 0, -32), ref hero.entity);
        Turn(30);
        ring.WaitToSpawn = true;
        game.App.ExecuteWithTransaction(new UpdateUnitZoneRespawnCountCommand(ring.Key));
        for (var seconds = 0; seconds < 40 && !hero.IsDead; seconds++) Turn(60);
        Assert.True(hero.IsDead);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).KnowingSteps().With("level_boss", 1));

    /// <summary>
    /// The teleport picks the way there. Empty, he is put at x and z; a key of the teleports
    /// replaces these by its target, hence the zeros; "Lagoon" changes the location first and then
    /// uses x and z. The last two values are the home he must wake beside and the zone he must be
    /// in.
    /// </summary>
    [Theory]
    [InlineData("", -22, 40, "upgrades", "Default")] // beside the nest
    [InlineData("", 290, 0, "upgrades", "Default")] // in fog
    [InlineData("sledge", 0, 0, "upgrades", "Default")] // in Frostcap
    [InlineData("portal_door", 0, 0, "cocoon", "World3")] // in Underroot
    [InlineData("workshop_door", 0, 0, "cocoon", "World3")] // in a closed room
    [InlineData("Lagoon", 20, 20, "raft", "Default")]
    public void One_wakes_at_the_home_of_where_one_died(string teleport, float x, float z, string home, string zone) => WholeGame.Play([game =>
    {
        Start(game);
        var place = new Vector3(x, 0, z);
        if (teleport == "Lagoon")
        {
            World.Default.Execute(new RequestLocationChangeCommand(teleport));
            Turn(120);
        }

        var hero = game.Get<HeroesModel>().LocationPlayer;
        game.App.ExecuteWithTransaction(new PutCargoToHeroCommand(hero.Guid, "hopper", default, new() { ["RocketPart_1"] = 1 }));
        if (game.Get<TeleportsModel>().TryGet(teleport, out _))
        {
            game.App.ExecuteWithTransaction(new UseTeleportCommand(teleport, hero.Guid));
            place = game.Get<TeleportsModel>().Get(teleport).TargetPosition;
        }

        World.Default.System<TeleportSystem>().TeleportHero(teleport, hero.Guid, place, ref hero.entity);
        Turn(60);
        // He must really have arrived, else he would die elsewhere and the home would prove
        // nothing.
        Assert.InRange(Vector3.Distance(hero.Position, place), 0, 5);
        Turn(240); // who arrives may look around
        Hurt(hero);
        Turn(60);
        WakeUp(game, taps: 1, home, kept: "RocketPart_1"); // it isn't for sale
        Assert.Equal(zone, game.Data.CurrentLocationZone.Value);
    }], content: "");

    /// <summary>So the way back to the snow is short.</summary>
    [Fact]
    public void Who_fell_in_the_snow_wakes_on_the_side_of_the_sledge() => WholeGame.Play([static game =>
    {
        // The first place is sought on the way to somewhere ordinary and has to equal the usual
        // one. The second, on the way to the snow, must still lie within the nest's radius, but 12
        // to 40 nearer to the sledge.
        var (nest, sledge) = (game.Get<ConstructionsModel>().Get("upgrades"), game.Get<ConstructionsModel>().Get("sledge"));
        var (usual, woken) = (World.Default.FindBesideOnWayTo(nest, away), World.Default.FindBesideOnWayTo(nest, new Vector3(405, 0, 36)));
        Assert.Equal(World.Default.FindBeside(nest), usual);
        Assert.InRange(Vector3.Distance(woken, nest.Pos), 0, nest.Radius);
        Assert.InRange(Vector3.Distance(usual, sledge.Pos) - Vector3.Distance(woken, sledge.Pos), 12, 40);
    }], content: "", beginning: new Beginning().With("winter_base", 2));

    /// <summary>
    /// The seconds add up from one step to the next. At 0 he is freed, at 290 not yet, as five
    /// minutes are 300, and at 310 he is again. Then the clock goes back a day, and the later time
    /// remembered must not lock him out.
    /// </summary>
    [Fact]
    public void A_creature_is_freed_once_in_five_minutes() => WholeGame.Play([game =>
    {
        Start(game);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        foreach (var (seconds, dies) in new[] { (0, true), (290, false), (20, true), (-86_400, true) }) // at last the clock is put back
        {
            Clock.UtcNow = Clock.UtcNow.AddSeconds(seconds);
            game.App.FlowContext.InitiateFlow(new UnstuckPlayerFlow(), checkSingle: true).Done();
            Turn(60);
            Assert.Equal(dies, hero.IsDead);
            // Being freed means dying, so he has to wake before the next try; when refused he is
            // still on his feet.
            if (dies) WakeUp(game, taps: 1);
        }
    }]);

    /// <summary>
    /// Expects him dead with the button on screen. home is the building he must wake beside, kept
    /// the names of what may remain in his load, joined by commas.
    /// </summary>
    static void WakeUp(WholeGame game, int taps, string home = "upgrades", string kept = "")
    {
        // No frame turns between the taps, so two of them reach the same page before it can close.
        for (var i = 0; i < taps; i++) TestInterface.Tap("Respawn");
        Turn(30);
        var (hero, nest) = (game.Get<HeroesModel>().LocationPlayer, game.Get<ConstructionsModel>().Get(home));
        Assert.Equal((100, BigDouble.Zero, kept), (hero.CurrentHealth.RoundToIntUnsafe(), hero.CurrentCargo, string.Join(", ", hero.CurrentCurrencies.Keys))); // fog may hurt a moment longer
        Assert.DoesNotContain(game.Get<CurrenciesModel>().AllValues, static currency => currency.Key == "Shell" && currency.Amount > 0);
        var reach = World.Default.ReachOf(nest);
        // Beside it, neither in its middle nor out of reach: with a reach of 10, between 3.5 and
        // 10 away.
        Assert.InRange(Vector3.Distance(hero.Position, nest.Pos), 0.35f * reach, reach);

        // He walks for half a second. Too short a way means that he is stuck or the keys don't
        // reach him yet, too long a way that something else moved him.
        var woken = hero.Position;
        Input.KeyDown(KeyCode.S);
        Turn(30);
        Input.KeyUp(KeyCode.S);
        var (least, most) = home == "cocoon" ? (4, 8) : (5, 15); // in Underroot he is tiny, and slower
        Assert.InRange(Vector3.Distance(hero.Position, woken), least, most);
    }

    /// <summary>
    /// Two seconds for loading and first pages, then a failure in the game is shown here rather
    /// than as a puzzling one later.
    /// </summary>
    static void Start(WholeGame game)
    {
        Turn(120);
        Assert.Null(game.Failure);
    }

    /// <summary>After he could have got away: just after a page or a journey nobody is hurt.</summary>
    static void Hurt(HeroModel hero)
    {
        Turn(160);
        // 1000 is far more than his full health of 100, and resistance is ignored, so one blow is
        // enough.
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, default, 1000, ignoreResist: true, visualEffect: true));
    }

    /// <summary>
    /// Frames of a sixtieth of a second: 60 make one second of play.
    /// </summary>
    static void Turn(int frames)
    {
        for (var i = 0; i < frames; i++) Frame.Turn(1 / 60d);
    }
}
