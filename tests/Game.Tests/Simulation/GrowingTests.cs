/*
 * Checks what the size of the creature changes in the caves and how the cocoon makes it grow. Most
 * tests start a whole game with a given level of the cocoon, go through the portal and look at
 * harm, catches, legs or speed. The others play the growing itself: paying, waiting or skipping,
 * the film and the new size, in one case over three games that share a save. Put and Turn drive
 * the frames, and Evolve starts the film and checks whether it was due.
 */
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Underroot, where the creature is tiny and grows.</summary>
public class GrowingTests
{
    static readonly Vector3 hall = new(73, 0, -432);

    [Theory]
    [InlineData(2, true)] // grown to 40 %
    [InlineData(4, true)] // to 70 %
    [InlineData(5, false)] // to 85 %
    public void The_steps_of_giants_hurt_until_one_has_grown(int cocoon, bool hurts) => WholeGame.Play([game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", hero.Guid));
        Put(hero, hall);
        Turn(2);
        // Both the marker and the harm are checked, so that a giant which has lost its marker but
        // still hurts would be noticed.
        Assert.True(World.Default.Filter.With<UnitStepPositionsComponent>().With<BiomUnitComponent>().Build().TryFirst(out var giant));
        Assert.Equal(hurts, giant.Has<BiomUnitGiantMarker>());
        var (health, least, height) = (hero.CurrentHealth, hero.CurrentHealth, 0f);
        // Ends at the first loss of health. Put turns about six frames itself, so 240 rounds are
        // some 24 seconds.
        for (var i = 0; i < 240 && least == health && giant.IsAlive; i++) // the smaller ones are caught
        {
            var foot = giant.Get<UnitStepPositionsComponent>().stepRootLeft.Position;
            // A foot lower than in the last round is coming down, and he is put beneath it;
            // otherwise he waits in the hall. With heights of 3 and then 2 he goes under it at the
            // 2.
            Put(hero, foot.Y < height ? foot : hall); // below it wherever it comes down
            height = foot.Y;
            least = BigDouble.Min(least, hero.CurrentHealth);
        }

        Assert.Equal(hurts, least < health);
    }], content: "", beginning: new Beginning().With("cocoon", cocoon));

    /// <summary>The cocoon has promised him. His ring may lie in sight already.</summary>
    [Fact]
    public void Whoever_is_full_grown_sees_where_the_Moonbug_flies() => WholeGame.Play([game =>
    {
        game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", game.Get<HeroesModel>().LocationPlayer.Guid));
        World.Default.System<CalmSystem>().AwaitSteps(hasArrived: true);
        var ring = game.Get<UnitZonesModel>().Get("moonbug").Pos;
        RoundWalk.Stand(ring with { Z = ring.Z - 25 });
        TestInterface.Turn(300);
        World.Default.Execute(new UpgradeConstructionFreeCommand("cocoon", 1));
        TestInterface.Await(LocalizationService.Localize("ZONE_OPENED_moonbug"));
        var isSeen = false;
        for (var i = 0; i < 2400 && !isSeen; i++)
        {
            TestInterface.Turn();
            // The view has to have left the hero, and the ground in the middle of the screen has
            // to lie within 20 of the ring. Without the first condition, the hero standing near it
            // might be enough.
            isSeen = Showing.IsViewAway && Vector3.Distance(Camera.Main!.GroundAt(new Vector2(0.5f))!.Value, ring) < 20;
        }

        Assert.True(isSeen);
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 5));

    [Theory]
    [InlineData(2, false)] // grown to 40 %
    [InlineData(3, true)] // to 55 %
    public void Nobody_holds_a_Crumbler_before_he_has_grown(int cocoon, bool holds) => WholeGame.Play([game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", hero.Guid));
        Put(hero, new Vector3(75, 0, -391));
        Turn(2);
        // Looks for anything being caught at all, after two seconds beside them.
        Assert.Equal(holds, !World.Default.Filter.With<UnitCatchingMarker>().Build().IsEmpty);
    }], content: "", beginning: new Beginning().With("cocoon", cocoon));

    [Theory]
    [InlineData(1, 6)] // a quarter of its size
    [InlineData(2, 7)]
    [InlineData(3, 8)]
    public void Its_legs_come_while_it_grows_and_at_home_it_has_them_all(int cocoon, int legs) => WholeGame.Play([game =>
    {
        var hero = game.Get<HeroesModel>().LocationPlayer;
        var all = World.Default.Filter.With<HeroVisualComponent>().With<OwnerHeroComponent>().Build();
        Turn(0.2f);
        // At home all eight are there whatever the cocoon's level, so fewer of them later come
        // from the portal.
        Assert.Equal(8, Count());
        game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", hero.Guid));
        Turn(0.2f);
        Assert.Equal(legs, Count());

        int Count()
        {
            var count = 0;
            foreach (var leg in all)
                if (leg.Get<OwnerHeroComponent>().ownerHeroEntity == hero.entity && leg.Get<HeroVisualComponent>().root.Active) count++;
            return count;
        }
    }], content: "", beginning: new Beginning().With("cocoon", cocoon));

    /// <summary>What was paid for doesn't seem to shrink with the creature.</summary>
    [Fact]
    public void Upgrades_say_the_same_while_one_is_tiny() => WholeGame.Play([static game =>
    {
        var (hero, speed) = (game.Get<HeroesModel>().LocationPlayer, game.Get<UpgradesModel>().Get("Move_Speed"));
        // Taken before the portal, as the speed itself drops behind it. The card and the
        // statistics have to go on showing these values.
        var (atHome, said) = (hero.MovementSpeed, speed.PlayerChange);
        var inStatistics = $"{BigString.ToString(atHome)} m a second";
        game.App.ExecuteWithTransaction(new UseTeleportCommand("portal_door", hero.Guid));
        Turn(0.2f);
        Assert.True(hero.MovementSpeed < atHome);
        Assert.Equal(said, speed.PlayerChange);
        NavigatorRoutes.PushStatsMenu(game.App.Navigator!).Forget();
        Turn(1);
        Assert.NotNull(ScreenLayers.Find(inStatistics));
    }], content: "", beginning: new Beginning());

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_size_is_paid_once_takes_its_time_and_survives_restarts(bool skips)
    {
        // Kept outside the three games, so that the later ones can compare the money with what the
        // first worked out.
        var left = BigDouble.Zero;
        WholeGame.Play(
        [
            game =>
            {
                // Worked out before paying, from 5000 less the price. The same sum has to be found
                // in the second and the third game, or the size would have been charged twice.
                left = 5000 - game.Get<UpgradeConstructionsModel>().Get("cocoon").UpgradePrices["CaveMoney"];
                Assert.Equal(0.25f, game.Get<BiomsModel>().Get("caves_biom").AdaptationRatio, 0.001f);
                World.Default.Execute(new RestartConstructionProgressCommand("cocoon", "cocoon"));
                if (skips) World.Default.Execute(new SkipConstructionProgressCommand("cocoon"));
                // Saved right after paying, so the next game starts with the growth under way and
                // the film not yet seen.
                game.App.UserDataService.SaveUserData();
            },
            game =>
            {
                Assert.Equal(left, game.Get<CurrenciesModel>().Get("CaveMoney").Amount);
                // If skipped, the film is due at once and the level is 2; otherwise nothing
                // happens and it stays 1.
                Evolve(game, isSeen: skips);
                Assert.Equal(skips ? 2 : 1, game.Get<ConstructionsModel>().Get("cocoon").Lvl);
                // The growth takes 1800 seconds, that is 30 minutes, so 40 are enough to finish
                // it.
                Clock.UtcNow += TimeSpan.FromMinutes(40);
                Evolve(game, isSeen: !skips);
                // A third try must show nothing in either case: one payment gives one film and one
                // level.
                Evolve(game, isSeen: false);
            },
            game =>
            {
                Assert.Equal(2, game.Get<ConstructionsModel>().Get("cocoon").Lvl);
                // From 0.25 at level 1 to 0.4 at level 2, now read from the save.
                Assert.Equal(0.4f, game.Get<BiomsModel>().Get("caves_biom").AdaptationRatio, 0.001f);
                Assert.Equal(left, game.Get<CurrenciesModel>().Get("CaveMoney").Amount);
            },
        ], content: "", beginning: new Beginning().Owning(5000, "CaveMoney").Owning(100, "HardCurrency"), prepare: static folder => RemoteTables.Write(folder, ("constructions_progress$world.yaml", """
            ---
            key: "cocoon"
            progress_seconds: 1800
            skip_currency: "HardCurrency"

            """)));
    }

    /// <summary>Nobody has to come back for what he has paid.</summary>
    [Fact]
    public void Who_pays_for_a_size_grows_there_and_then() => WholeGame.Play([static game =>
    {
        var cocoon = game.Get<ConstructionsModel>().Get("cocoon");
        RoundWalk.Stand(cocoon.Pos + 14 * Vector3.UnitZ);
        Turn(2);
        TestInterface.CollectAll();
        TestInterface.Tap("600");
        Turn(8);
        Assert.Equal(2, cocoon.Lvl);
        TestInterface.Tap("continue");
        Turn(6);
        // The film has to end after one tap, with no second one behind it.
        Assert.Null(ScreenLayers.Find("continue"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).Owning(700, "CaveMoney"));

    /// <param name="game">Where.</param>
    /// <param name="isSeen">It is due. Otherwise nothing happens.</param>
    static void Evolve(WholeGame game, bool isSeen)
    {
        // The flow is started without waiting for it, since it only moves on while frames are
        // turned; 5.5 seconds bring it to its button if there is anything to show.
        game.App.FlowContext.InitiateFlow(new HeroEvolutionFlow("cocoon")).Forget();
        Turn(5.5f);
        Assert.Equal(isSeen, ScreenLayers.Find("continue") is not null);
        if (!isSeen) return;
        TestInterface.Tap("continue");
        Turn(6);
        Assert.Null(ScreenLayers.Find("continue")); // one film is enough: who is new there comes with a line of news
        Turn(4);
    }

    /// <summary>
    /// Teleports him within the place and turns about six frames, so that he has arrived before the
    /// caller looks at anything.
    /// </summary>
    static void Put(HeroModel hero, Vector3 place)
    {
        World.Default.System<TeleportSystem>().TeleportHero("", hero.Guid, place, ref hero.entity);
        Turn(0.1f);
    }

    /// <summary>
    /// Counts 60 frames to a second and rounds a part of a frame up: 5.5 seconds are 330 frames.
    /// </summary>
    static void Turn(float seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(PlayedPlace.Step);
    }
}
