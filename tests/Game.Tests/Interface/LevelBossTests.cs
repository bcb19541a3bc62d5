/*
 * Checks the drum, the construction "level_boss", and the creature "grumble" that it calls. The
 * first test opens single widgets in a PlayedPlace, writes data through App.Write and expects the
 * models and widget states it already holds to follow. The other three play the whole game: they
 * put the player near Grumble's place, give commands or taps, let turns pass and then read the
 * zone's UnitCount or the quest line. The flows there are started with Forget and not awaited, so
 * the turns in between give them time to run.
 */
namespace Grellix.Game.Tests;

public class LevelBossTests
{
    [Fact]
    public void Each_Grumble_is_what_the_den_said_and_the_wall_weakens_him() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        var grumble = place.App.Get<UnitsModel>().Get("grumble");
        // Read before anything is built or caught, as the plain values that the factors further
        // down are measured against.
        var (health, bronze) = (grumble.MaxHealth, grumble.CurrentCost["Metall1"]);
        var row = screen.Show<UpgradesLevelBossMenuItemState>(new UpgradesLevelBossMenuItemWidget("Grumble_Health"));
        var size = screen.Show<UpgradesLevelBossMenuItemState>(new UpgradesLevelBossMenuItemWidget("Grumble_Size"));
        // At level 0 the health bonus goes from 0 to 10, but the size from 1 to 2: size starts at
        // 1, not at nothing.
        Assert.Equal((0, 0, 10, 1, 2), (row.Lvl, row.CurrentValue, row.NextValue, size.CurrentValue, size.NextValue));

        place.App.Write(static data =>
        {
            // Neither of these writes touches an upgrade, yet the row's Lvl becomes 1. Grumble's
            // rows take their level from this data.
            data.Constructions.Lookup["level_boss"].Lvl.Value = 1;
            data.Units.Lookup["grumble"].CaughtCount.Value = 1;
        });
        Assert.Equal((1, 10, 2), (row.Lvl, row.CurrentValue, size.CurrentValue));
        Assert.False(place.App.Get<NextPurchase>().CallsTo("level_boss")); // nobody can buy it
        // The 10 in the row is a percentage: health is multiplied by 1.1, the price in Metall1 by
        // 1.2.
        Assert.Equal((health * 1.1, bronze * 1.2), (grumble.MaxHealth, grumble.CurrentCost["Metall1"]));
        // The sign is the real minus character and not a hyphen, so a text with "-" would not be
        // equal.
        Assert.Equal("−20%", place.App.Get<UpgradesModel>().Get("Grumble_Weakness").DisplayDeltaText);
        // At level 10 the weakness outweighs the 10% gained above, so he has less health than at
        // the start.
        place.App.Write(static data => data.Upgrades.Lookup["Grumble_Weakness"].Lvl.Value = 10);
        Assert.True(grumble.MaxHealth < health);

        // An empty zone lets the drum call him and lights the notifier; one Grumble in it turns
        // both off. The two states are opened once and must follow the second write.
        place.App.Write(static data => data.UnitZones.Lookup["grumble"].UnitCount.Value = 0);
        var drum = screen.Show<LevelBossState>(new LevelBossWidget("level_boss"));
        var sign = screen.Show<MarketWorldState>(new MarketWorldWidget(new ConstructionUiDynamicData(Lifetime.Eternal) { ConstructionKey = "level_boss", Scale = 1 }));
        Assert.Equal((1, true, true), (drum.Level, drum.CanSpawn, sign.HasNotifier));
        place.App.Write(static data => data.UnitZones.Lookup["grumble"].UnitCount.Value = 1);
        Assert.Equal((false, false), (drum.CanSpawn, sign.HasNotifier));
    });

    /// <summary>Whoever has paid for the drum may get ready first.</summary>
    [Fact]
    public void The_first_Grumble_waits_for_the_drum() => WholeGame.Play([static game =>
    {
        var zone = game.Get<UnitZonesModel>().Get("grumble");
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = new(205, 0, -50) });
        TestInterface.Turn(120);
        // The upgrade is carried out first, then the flow shows it. After 300 turns the zone must
        // still be empty, for building the drum calls nobody.
        World.Default.Execute(new UpgradeConstructionCommand("level_boss", 1));
        World.Default.InitiateFlow(new UpgradeConstructionFocusFlow("level_boss")).Forget();
        TestInterface.Turn(300);
        Assert.Equal(0, zone.UnitCount);
    }], content: "", beginning: new Beginning().BehindEastGate().Owning(5000, CurrencyKeys.Money));

    /// <summary>Nobody has called him yet, so he isn't there.</summary>
    [Fact]
    public void The_first_beat_of_the_drum_brings_the_first_Grumble() => WholeGame.Play([static game =>
    {
        var zone = game.Get<UnitZonesModel>().Get("grumble");
        Assert.Equal(0, zone.UnitCount);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build().TryFirst(out var player));
        player.Set(new TeleportRequestComponent { teleportKey = "", targetPoint = new(205, 0, -50) });
        TestInterface.Turn(120);
        // Coming near isn't enough either. Only the tap on the drum below may raise the count to
        // 1.
        Assert.Equal(0, zone.UnitCount);
        game.App.FlowContext.InitiateFlow(new OpenConstructionFlow("level_boss")).Forget();
        TestInterface.Turn();
        TestInterface.Tap("Drum");
        TestInterface.Turn(120);
        Assert.Equal(1, zone.UnitCount);

        TestInterface.Turn(120);
        TestInterface.Tap("continue"); // he has been shown
        TestInterface.Turn(180);
        // Reports him as eaten, so that no fight has to be played. The event comes a frame later,
        // hence the wait for the text.
        World.Default.PublishNextFrame(new UnitEatenEvent("grumble", player, default, false));
        TestInterface.Await("Grumble bows to you. The next one will be bigger!");
        Assert.Equal(1, game.App.Navigator!.Count); // he steers on
    }], content: "", beginning: new Beginning().With("level_boss", 1));

    /// <summary>Its pages would cover him. Nor does a pointer lead away from him.</summary>
    [Fact]
    public void A_reward_waits_as_long_as_Grumble_is_near() => WholeGame.Play([static game =>
    {
        var (zone, line, pointers) = (game.Get<UnitZonesModel>().Get("grumble"), QuestReworkToastWidget.GlobalKey.Current!, World.Default.Filter.With<QuestPointerTargetMarker>().Build());
        RoundWalk.Stand(new(205, 0, -52));
        World.Default.Execute(new QuestReworkTrackCommand(QuestGuide.ListReady().First().QuestKey, Track: true)); // or it would wait for his goal
        TestInterface.Turn(120);
        // The reward can be taken and a pointer stands. Without this start, the opposite found
        // below would prove nothing.
        Assert.Equal((true, false), (line.CanTake, pointers.IsEmpty));
        zone.WaitToSpawn = true;
        World.Default.Execute(new UpdateUnitZoneRespawnCountCommand(zone.Key));
        // Looks again after every 60 turns and stops once the reward is held back, after 600 turns
        // at the latest. If it never is, the next check fails.
        for (var i = 0; i < 10 && line.CanTake; i++) TestInterface.Turn(60);
        Assert.Equal(("grumble", false, false, true), (line.Icon, line.CanTake, World.Default.System<RightMomentSystem>().MayReward, pointers.IsEmpty));
        // Nothing is changed in the zone here: going away is enough to free the reward.
        RoundWalk.Stand(new(0, 0, 0));
        TestInterface.Turn(120);
        Assert.True(line.CanTake);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));
}
