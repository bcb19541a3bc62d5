/*
 * Compares what the game tells the player with what is true in its models at that moment: marks on
 * buildings, rounded amounts, signs, quest lines and the page after a knockout. Most tests play a
 * whole game from a Beginning, bring about a situation by commands, events or direct writes, and
 * look for the exact words on the screen. The tests of Amounts need no game and check only how
 * numbers are rounded. Events are published for the next frame and flows are started without
 * waiting for them, so frames have to be turned before anything is looked up.
 */
using System.Globalization;
using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>What signs, marks and pages say is so at that moment.</summary>
public class TruthTests
{
    /// <summary>The next upgrade costs 630. The market's next level would cost less, but its rewards bring it.</summary>
    [Theory]
    [InlineData(625, false)]
    [InlineData(630, true)]
    public void A_market_is_marked_when_something_can_be_bought(double glowdust, bool isMarked) => WholeGame.Play([game =>
    {
        TestInterface.Turn(5);
        Assert.Equal(isMarked, World.Default.System<ConstructionUpgradesNotifierSystem>().HasSomethingToDo(game.Get<ConstructionsModel>().Get("cave_market")));
    }], content: "", beginning: new Beginning().With("cave_market", 1).WithUpgrade("Cave_Mites", 1).WithUpgrade("Cave_Moths", 1).Owning(glowdust, "CaveMoney")
        .With(static data => data.Units.Lookup.GetOrCreate("mite", out _).CaughtOnce.Value = true)
        .With(static data => data.ProgressUpgrades.Lookup.GetOrCreate("cave_market_track", out _).ClaimedRewards.GetOrCreate("cave_market_3", out _)));

    /// <summary>A level costs 4 Bronze. Before it stands, medals buy nothing.</summary>
    [Theory]
    [InlineData(1, 3, false)]
    [InlineData(1, 4, true)]
    [InlineData(0, 4, false)]
    public void The_medal_hall_is_marked_for_who_holds_enough_medals(int level, int bronze, bool isMarked) => WholeGame.Play([game =>
        Assert.Equal(isMarked, World.Default.System<ConstructionUpgradesNotifierSystem>().HasSomethingToDo(game.Get<ConstructionsModel>().Get("medal_shop")))
    ], content: "", beginning: new Beginning().With("upgrades", 6).With("medal_shop", level).Owning(bronze, "Metall1"));

    /// <summary>The first level of any research costs 30 Ink. The laboratory has a room of its own, so its door is marked, too.</summary>
    [Theory]
    [InlineData(1, 29, false)]
    [InlineData(1, 30, true)]
    [InlineData(0, 30, false)]
    public void The_laboratory_and_its_door_are_marked_when_research_can_begin(int level, int ink, bool isMarked) => WholeGame.Play([game =>
        Assert.All(["laboratory", "laboratory_door"], key => Assert.Equal(isMarked, World.Default.System<ConstructionUpgradesNotifierSystem>().HasSomethingToDo(game.Get<ConstructionsModel>().Get(key))))
    ], content: "", beginning: new Beginning().With("laboratory", level).Owning(ink, "CaveBlackElixir"));

    /// <summary>
    /// What he owns is rounded down and the price up, to what BigString shows: 3198 reads 3.19K
    /// beside 3.20K, and 3201 reads 3.20K beside 3.21K for 3204. Only an amount that suffices may
    /// read the same as its price.
    /// </summary>
    [Theory]
    [InlineData(3198, 3200, "3.19K", "3.20K")]
    [InlineData(3200, 3200, "3.20K", "3.20K")]
    [InlineData(3201, 3204, "3.20K", "3.21K")]
    [InlineData(99.7, 100, "99", "100")]
    [InlineData(3.2e20, 3.2e20, "320bb", "320bb")]
    public void Who_lacks_something_never_reads_that_he_has_it(double owned, double price, string has, string costs) =>
        Assert.Equal((has, costs), (BigString.ToString(Amounts.RoundDown((BigDouble)owned)), BigString.ToString(Amounts.RoundUp((BigDouble)price))));

    /// <summary>
    /// With the purse known, the price is rounded up unless that would make a payable price look
    /// too high. 1891 would read 1.90K beside a purse of 1895, shown as 1.89K, so it reads 1.89K.
    /// With 1890 he can't pay, and with 5000 nothing is misleading, so both keep 1.90K.
    /// </summary>
    [Theory]
    [InlineData(1895, 1891, "1.89K")] // he can pay it, and has 1.89K
    [InlineData(1890, 1891, "1.90K")]
    [InlineData(5000, 1891, "1.90K")]
    public void A_price_reads_as_more_than_the_purse_only_if_it_is(double owned, double price, string costs) =>
        Assert.Equal(costs, BigString.ToString(Amounts.RoundUp((BigDouble)price, (BigDouble)owned)));

    /// <summary>
    /// The difference is taken between the rounded numbers, so that it agrees with what stands on
    /// the screen: 15,500 less 8,120 is 7,380, though the exact difference is 7,353. In the same
    /// way 3,200 less 3,190 gives 10 and not 1.
    /// </summary>
    [Theory]
    [InlineData(8129, 15482, "7.38K")] // 15.5K without 8.12K
    [InlineData(812, 15482, "14.7K")]
    [InlineData(3199, 3200, "10")]
    [InlineData(99.7, 100, "1")]
    [InlineData(3200, 3200, "0")]
    public void What_is_missing_is_the_price_without_the_purse_as_one_reads_them(double owned, double price, string missing) =>
        Assert.Equal(missing, BigString.ToString(Amounts.LackingOf((BigDouble)price, (BigDouble)owned)));

    [Theory]
    [InlineData(1, "How?")]
    [InlineData(2, "You can open it now!")]
    public void The_giants_gate_says_when_it_can_be_opened(int market, string text) => WholeGame.Play([_ =>
    {
        RoundWalk.Stand(new Vector3(36, 0, -415));
        TestInterface.Await("Collect"); // no sign is read through what he has earned
        TestInterface.Tap("Collect");
        TestInterface.Turn(120);
        Assert.NotNull(ScreenLayers.Find(text));
    }], content: "", beginning: new Beginning().With("cocoon", 2).With("cave_market", market).Doing("Quest_Zone3_1_1"));

    /// <summary>Its list of upgrades is closed until then.</summary>
    [Fact]
    public void Whoever_asks_how_to_open_the_giants_gate_is_led_to_the_site_of_the_market() => WholeGame.Play([static game =>
    {
        var line = QuestReworkToastWidget.GlobalKey.Current!;
        RoundWalk.Stand(new Vector3(36, 0, -415));
        // Each round turns at least 360 frames, 60 here and five times 60 in CollectAll, so
        // rewards that come one after another are taken before the gate is asked about.
        for (var i = 0; i < 10; i++)
        {
            TestInterface.Turn(60);
            if (line.CanTake) line.TakeReward(); // they come first
            TestInterface.CollectAll();
        }

        game.App.FlowContext.InitiateFlow(new OpenGateQuestFlow("Zone3_Gate_1")).Forget();
        TestInterface.Turn(60);
        TestInterface.Tap("Expand");
        TestInterface.Turn(30);
        // One page is left, so the answer stands in the quest line and not on a page of its own.
        Assert.Equal((1, "Build the root market", "420 Glowdust to go"), (game.App.FlowContext.RootNavigator.Count, line.Title, line.Detail));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")).With("cocoon", 2));

    /// <summary>
    /// A null stands for no advice at all: something is for sale, but he can pay nothing.
    /// </summary>
    [Theory]
    [InlineData(false, 0, "stay away")]
    [InlineData(true, 0, null)]
    [InlineData(true, 1000, "makes you stronger")]
    public void Who_was_knocked_out_hears_only_of_what_he_can_buy(bool isForSale, int owned, string? advice) => WholeGame.Play([game =>
    {
        TestInterface.Turn(5);
        if (isForSale) World.Default.Execute(new SetIntGamePropertyCommand(GameProperties.Ints.CargoSold, 1));
        NavigatorRoutes.PushPlayerRespawnMenuAndWait(game.App.FlowContext.RootNavigator, static () => { }).Forget();
        TestInterface.Turn(60);
        var gain = GainTexts.Describe(game.Get<NextPurchase>().Health!.PlayerChange!.Value);
        // Fills both texts with the same gain that the page should show and keeps the one that is
        // seen. Neither gives null, and both at once would throw.
        var shown = new[] { "PLAYER_DEAD_ADVICE", "PLAYER_DEAD_EARLY_ADVICE" }.Select(key => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(key), gain)).SingleOrDefault(static text => ScreenLayers.Find(text) is not null);
        if (advice is null) Assert.Null(shown);
        else Assert.Contains(advice, shown, StringComparison.OrdinalIgnoreCase);
    }], content: "", beginning: isForSale ? new Beginning().With("upgrades", 6).With("burrow", 1).Owning(owned, "Money").Owning(owned, "Caviar") : new Beginning());

    /// <summary>More health is no advice to who stood in the fog.</summary>
    [Theory]
    [InlineData(true, "The fog did this.", "Fog hurts as long as you are in it. Walk round it, or clear it from its edge for 12.0K Coins.")]
    [InlineData(false, "Knocked out by: <sprite name=hopper> Hopper", "Too strong? Stay away from it for now. Once your castle has grown, you can buy more health.")]
    public void Who_was_knocked_out_reads_by_whom_and_what_helps(bool isInFog, string cause, string advice) => WholeGame.Play([_ =>
    {
        TestInterface.Turn(5);
        if (isInFog) RoundWalk.Stand(new Vector3(303, 0, 0));
        TestInterface.Turn(10);
        var world = World.Default;
        Assert.True(world.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        // In the fog this stays default, so nobody is named as the attacker and the page has to
        // find the cause in the place.
        Entity attacker = default;
        foreach (var unit in world.Filter.With<UnitComponent>().Build())
            if (!isInFog && unit.Get<UnitComponent>().model.Key == "hopper") attacker = unit;
        // The damage is far beyond his health and ignores resistance, so one event is enough. It
        // arrives in a frame that Await turns.
        world.PublishNextFrame(new HeroDamageRequestedEvent(player, attacker, 1e9, ignoreResist: true, visualEffect: true, isOwnDoing: true));
        TestInterface.Await(cause);
        Assert.NotNull(ScreenLayers.Find(advice));
    }], content: "");

    [Theory]
    [InlineData("stomper_king")]
    [InlineData("stomper")]
    public void Who_was_knocked_out_beside_the_King_reads_whom_to_catch_first_and_how_far_he_was(string killer) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        TestInterface.CollectAll();
        var (world, hero, zones) = (World.Default, game.Get<HeroesModel>().LocationPlayer, game.Get<UnitZonesModel>());
        world.System<TeleportSystem>().TeleportHero("", hero.Guid, zones.Get("stomper_king").Pos - 14 * Vector3.UnitX, ref hero.entity);
        TestInterface.Turn(60);
        Entity attacker = default;
        foreach (var entity in world.Filter.With<UnitComponent>().With<GiantMarker>().Build())
        {
            // Taken by ref, because the health set below has to land in the component itself and
            // not in a copy.
            ref var unit = ref entity.Get<UnitComponent>();
            if (unit.model.Key == killer) attacker = entity;
            // Set for both killers: the page speaks of the King's 40% also when a Stomper beside
            // him strikes the last blow.
            if (unit.model.Key == "stomper_king") unit.currentHealth = unit.model.MaxHealth * 0.4;
        }

        // Had no giant with this key been found, attacker would still be default, and the text
        // below would fail for a reason hard to see.
        Assert.True(attacker.IsAlive);
        // Five blows, matching the advice that each stamp takes a fifth of his health.
        for (var i = 0; i < 5; i++) world.PublishNextFrame(new HeroDamageRequestedEvent(hero.entity, attacker, 1, ignoreResist: true, visualEffect: true, isOwnDoing: true));
        TestInterface.Await("Ouch!");
        // Writes a picture only if the variable names a folder. Save also resizes the screen to
        // 540 by 960, so the text is looked up after that in such a run.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, $"{killer}.png"));
        Assert.NotNull(ScreenLayers.Find("Each stamp takes a fifth of your health: step out of the ring! Catch the Stompers beside him first. He has 40% of his health left, and won’t recover."));
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")).With("cocoon", 6));

    /// <summary>He has filled it within moments, though few of them come after those who stand there.</summary>
    [Fact]
    public void Who_loses_what_he_has_just_caught_reads_that_he_soon_has_it_again() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // Puts in 600 catches but turns ten frames only at each tenth, so they all fall into about
        // ten seconds. Full loads are sold until round 500. The last hundred rounds sell nothing,
        // which leaves him a load to lose.
        for (var i = 0; i < 600; i++)
        {
            World.Default.Execute(new PutCargoToHeroCommand(hero.Guid, "lobber", default, null));
            if (i % 10 == 0) TestInterface.Turn(10);
            if (hero.IsFull && i < 500) World.Default.Execute(new SaleCargoHeroCommand(hero.Guid, "upgrades"));
        }

        NavigatorRoutes.PushPlayerRespawnMenuAndWait(game.App.FlowContext.RootNavigator, static () => { }).Forget();
        TestInterface.Await(LocalizationService.Localize("PLAYER_DEAD_REGAIN_SOON"));
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")));

    /// <summary>His load is gone, and nobody else would tell him that this isn't.</summary>
    [Fact]
    public void Who_is_knocked_out_with_parts_of_the_rocket_reads_that_they_are_safe() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(5);
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Get<HeroesModel>().LocationPlayer.Data.Currencies["RocketPart_1"] = 3;
        NavigatorRoutes.PushPlayerRespawnMenuAndWait(game.App.FlowContext.RootNavigator, static () => { }).Forget();
        TestInterface.Await("Safe, and still yours: <sprite name=RocketPart_1> 3 Engine parts");
    }], content: "", beginning: new Beginning().After("Quest_5").Doing("Quest_Rocket_1_1"));

    /// <summary>In Underroot he wakes where he is, and to the Steps he walks.</summary>
    [Theory]
    [InlineData(500, 20, true)]
    [InlineData(150, 0, false)]
    [InlineData(-98, -369, false)]
    public void Who_would_wake_up_far_away_is_brought_back_by_one_tap(float x, float z, bool isFar) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(new Vector3(x, 0, z));
        TestInterface.Turn(120);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
        World.Default.PublishNextFrame(new HeroDamageRequestedEvent(player, default, 1e9, ignoreResist: true, visualEffect: true, isOwnDoing: true));
        TestInterface.Await("Ouch!");
        // Checked in both directions: the button has to be missing where he wakes near enough.
        Assert.Equal(isFar, ScreenLayers.Find("Back to Frostcap") is not null);
        if (!isFar) return;
        TestInterface.Tap("Back to Frostcap");
        TestInterface.Turn(600);
        var hero = game.Get<HeroesModel>().LocationPlayer;
        // Compares lands and not points, since he need not return to the exact spot. He must also
        // have full health and no page open.
        Assert.Equal((1, hero.Health, Lands.At(new Vector3(x, 0, z), "Main")), (game.App.Navigator!.Count, hero.CurrentHealth, Lands.At(hero.Position, "Main")));
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>The nose lies in Underroot, which is closed, and its quest alone doesn't say so. It names the step and how many there are. While two parts are missing, each says what comes first.</summary>
    [Theory]
    [InlineData(true), InlineData(false)]
    public void The_rocket_says_what_opens_the_land_of_its_next_part_and_leads_there(bool hasFins) => WholeGame.Play([game =>
    {
        // With the fins there is one part left to name, and the line counts its steps. Without
        // them two are missing, and it says what comes first.
        var said = hasFins ? "Step 1 of 13: Go to Frostcap" : "First: Go to Frostcap";
        TestInterface.Turn(5);
        game.App.FlowContext.InitiateFlow(new OpenQuestFlow("Quester_Rocket_Main")).Forget();
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find(said));
        TestInterface.Tap("Show me");
        TestInterface.Turn(120);
        // The tap has closed the page, so its words are gone, and the guidance now points to the
        // building that opens the land.
        Assert.Equal((null, "winter_base"), (ScreenLayers.Find(said), game.Get<GuidanceModel>().Own?.About));
        if (hasFins) TestInterface.Await("This helps you grow. Its sign says what it costs.");
    }], content: "", beginning: hasFins ? new Beginning(KeptGame.Read("Frostcap")).After("Quest_Rocket_3_1").After("Quest_Rocket_3") : new Beginning(KeptGame.Read("Frostcap")));
}
