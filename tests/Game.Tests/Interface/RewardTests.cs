/*
 * Puts rewards into the queue and follows them until the player owns them, checking which pages
 * appear and that nothing is given twice or lost. Queue adds a drop, and Collect then turns the
 * game and taps until the queue is empty and only the place is open, returning the pages it saw.
 * Currencies are checked in two amounts: what is owned, which rises at once, and what the counter
 * shows, which may wait for flying icons. Two tests start DropOpeningFlow themselves while a key
 * is held, to see which rewards interrupt somebody who runs.
 */
namespace Grellix.Game.Tests;

public class RewardTests
{
    /// <summary>What is queued, on which pages it is seen, and what the player then owns.</summary>
    static readonly (Drop Drop, bool CollectsItself, ScreenType Screen, string Pages, string Money)[] rewards =
    [
        (Drop.LootBox("lootbox", "empty", []), false, ScreenType.General, "", "0"),
        (Drop.LootBox("lootbox", "nested", [Drop.LootBox("lootbox", "empty", [])]), false, ScreenType.General, "", "0"),
        (Money(5), false, ScreenType.NoScreen, "", "5"),
        (Drop.BigDouble("currency", "HardCurrency", 5), false, ScreenType.General, "", "0"),
        (Money(7), false, ScreenType.General, "drops_menu", "7"),
        (Box("box", Money(1.5), Drop.LootBox("lootbox", "inner", [Money(1)])), false, ScreenType.General, "drops_menu", "2.5"),
        (Box("first_catch", Money(100)), false, ScreenType.General, "drop_lootbox_menu", "100"),
        (Box("box", Money(7), Money(3)), true, ScreenType.General, "drops_menu collect_screen", "10"),
        (Box("box", Money(BigDouble.Parse("1e400"))), true, ScreenType.General, "drops_menu collect_screen", "1e400"),
        (Box("box", Drop.Int("gone", "thing", 3)), true, ScreenType.General, "drops_menu", "0"),
        (Drop.BigDouble("currency", "Gone", 4), false, ScreenType.General, "drops_menu", "0"),
        (Box("mission", Money(9)), true, ScreenType.DailyMissions, "drops_menu collect_screen", "9"),
        (Box("mission", Money(9)), false, ScreenType.DailyMissions, "", "9"),
    ];

    /// <summary>He still runs when its chest comes.</summary>
    [Fact]
    public void A_giants_treasure_waits_for_a_tap() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new QueueDropCommand(Box("first_catch", Drop.Int("timed_card", "Full_Moon", 1)), DropSourceType.InGame, DropSources.FirstCatch, "grumble", false, ScreenType.General));
        World.Default.InitiateFlow(new DropOpeningFlow()).Forget();
        // The key stays down for 600 turns, and in all that time the chest may not be opened for
        // him. A plain currency reward from a first catch is handed over while he runs, as a later
        // test shows.
        Input.KeyDown(KeyCode.D);
        TestInterface.Turn(600);
        Assert.False(game.Data.Drops.IsEmpty);
        Input.KeyUp(KeyCode.D);
        TestInterface.Tap("Collect");
        TestInterface.Turn(60);
        Assert.True(game.Data.Drops.IsEmpty);
    }], content: "");

    /// <summary>His is the hardest fight at home.</summary>
    [Fact]
    public void The_king_is_more_than_a_rare_animal() => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // Both are filled by the subscriptions below, which must stand before the catch, or its
        // events would be missed.
        var (heard, pay) = (new List<string>(), BigDouble.Zero);
        World.Default.Events<UINotificationMessageEventData>().Subscribe(game.Lifetime, messages =>
        {
            foreach (var message in messages) heard.Add(message.messageKey);
        });
        World.Default.Events<HeroCollectCurrencyEventData>().Subscribe(game.Lifetime, catches =>
        {
            foreach (var caught in catches)
                if (caught is { unit: "stomper_king", key: "CaveMoney" }) pay = caught.amount;
        });
        // The kept game may know him already; cleared, this catch counts as the first one and
        // brings the treasure.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Units.Lookup.GetOrCreate("stomper_king", out _).CaughtOnce.Value = false;
        World.Default.Execute(new CatchMultipleUnitsByHeroCommand(game.Get<HeroesModel>().LocationPlayer.Guid, ["stomper_king"], [default], [null]));
        World.Default.PublishNextFrame(new UnitEatenEvent("stomper_king", game.Get<HeroesModel>().LocationPlayer.entity, default, disableEffects: true));
        TestInterface.Turn(60);
        // A picture is saved only if PICTURES names a folder; the checks are the same without it.
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, "king.png"));
        // The king has his own message, and the one for rare animals may not come as well.
        Assert.Contains(UiConstants.Messages.KING_BOWS, heard);
        Assert.DoesNotContain(UiConstants.Messages.RARE_CATCH, heard);
        TestInterface.Turn(600);
        if (Environment.GetEnvironmentVariable("PICTURES") is { } pages) TestInterface.Save(Path.Combine(pages, "treasure.png"));
        Assert.NotNull(ScreenLayers.Find($"+{BigString.ToString(pay)}")); // as the news has said, also if it was double
        TestInterface.Tap("Collect");
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")));

    /// <summary>Else nobody knows where his Gems come from.</summary>
    [Fact]
    public void Whoever_hunts_on_reads_for_whom_he_got_a_present() => WholeGame.Play([static game =>
    {
        // The source key "puffer" is what gives the message its name, "First Puffer!".
        World.Default.Execute(new QueueDropCommand(Box("first_catch", Drop.BigDouble("currency", "HardCurrency", 5)), DropSourceType.InGame, DropSources.FirstCatch, "puffer", false, ScreenType.General));
        World.Default.InitiateFlow(new DropOpeningFlow()).Forget();
        Input.KeyDown(KeyCode.D);
        TestInterface.Turn(60);
        Assert.NotNull(ScreenLayers.Find("First Puffer!\n+5 <sprite name=HardCurrency>"));
        Input.KeyUp(KeyCode.D);
        // The queue is empty without any tap, so the gems came with the message alone and no page
        // stopped him.
        Assert.True(game.Data.Drops.IsEmpty);
    }], content: "", beginning: new Beginning().With("upgrades", 4));

    [Fact]
    public void Each_reward_is_seen_and_given_once() => WholeGame.Play([game =>
    {
        // This lets the row with 5 HardCurrency pass without a page; the currency "Gone" has no
        // such mark and still opens one.
        game.Get<CurrenciesModel>().Get("HardCurrency").Def.instantDrop = true;
        foreach (var (drop, collectsItself, screen, pages, money) in rewards)
        {
            // All rows share one game, so the money goes back to 0 and each row is measured by
            // itself.
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Lookup["Money"].Amount.Value = 0;
            Queue(game, drop, collectsItself, screen);
            var seen = Collect(game);

            var model = game.Get<CurrenciesModel>().Get("Money");
            // Amounts are compared as text because 1e400 is beyond a double. The nested box gives
            // 1.5 + 1 = 2.5, and the pages must come in the order in which they were first seen.
            Assert.Equal((pages, BigDouble.Parse(money).ToString()), (string.Join(' ', seen), model.Amount.ToString()));
            // Once Collect is through, the counter may not lag behind what is owned.
            Assert.Equal(model.Amount, model.AmountWithDelayedVisualization);
        }
    }]);

    [Fact]
    public void Two_quick_taps_and_a_closed_collect_screen_give_everything_once() => WholeGame.Play([game =>
    {
        var money = game.Get<CurrenciesModel>().Get("Money");
        Queue(game, Box("box", Money(5)));
        TestInterface.Turn(90);
        var button = ScreenLayers.Find("Collect")!.Value;
        // Both pointers go down before either goes up, so two taps meet the same button before the
        // game turns once. The 5 must be given once, not twice.
        foreach (var pointer in (int[])[0, 1]) Input.PointerDown(pointer, new(button.MidX, button.MidY));
        foreach (var pointer in (int[])[0, 1]) Input.PointerUp(pointer, new(button.MidX, button.MidY));
        TestInterface.Turn();
        Assert.Equal((5, 1), ((int)money.Amount.ToDoubleUnsafe(), Open(game)));

        Queue(game, Box("box", Money(70)), collectsItself: true);
        TestInterface.Turn(20);
        // After 20 turns the 70 are already owned and three pages are open: the place, the drops
        // page and the collect screen. The counter is still below 75 because its icons are on
        // their way.
        Assert.Equal((75, 3), ((int)money.Amount.ToDoubleUnsafe(), Open(game)));
        Assert.True(money.AmountWithDelayedVisualization < 75);
        // This closes the collect screen early; the counter must still reach the full amount.
        TestInterface.Tap("Counters");
        TestInterface.Turn(60);
        Assert.Equal((75, 1), ((int)money.AmountWithDelayedVisualization.ToDoubleUnsafe(), Open(game)));
    }]);

    [Fact]
    public void A_reward_whose_opening_fails_waits_for_the_next_start() => WholeGame.Play([
        static game =>
        {
            Assert.True(game.Get<World>().Filter.With<PlayerHeroMarker>().Build().TryFirst(out var player));
            // From here on each opening in this run throws. The next start builds its own
            // handlers, so the reward can be opened there.
            game.App.RegisterCommandHandler(typeof(OpenDropCommand), new Broken());
            Queue(game, Box("box", Money(5)), collectsItself: true);
            TestInterface.Turn(120);
            // After the failure no page stays open and the player can move, but the reward is
            // still in the queue, which is what saves it for the next start.
            Assert.Equal((1, false, false), (Open(game), game.Data.Drops.IsEmpty, player.Has<BlockUserInputMarker>()));
        },
        static game =>
        {
            Assert.Equal(["drops_menu", "collect_screen"], Collect(game));
            Assert.Equal("5", game.Get<CurrenciesModel>().Get("Money").Amount.ToString());
        },
    ]);

    /// <summary>Tokens jump into the building that takes them. Without one the counter rises at once.</summary>
    [Theory]
    [InlineData(true, 0)]
    [InlineData(false, 3)]
    public void A_counter_waits_for_the_last_token(bool hasPlace, int meanwhile) => WholeGame.Play([game =>
    {
        var shells = game.Get<CurrenciesModel>().Get("Shell");
        shells.Def.worldEffectTemplate = "Nature/Mushroom";
        Assert.True(game.Get<ConstructionGeneratorSystem>().TryFind("upgrades", out var nest));
        // Only with this target do the tokens have a building to jump into; without it the counter
        // has nothing to wait for.
        if (hasPlace) nest.Set(new WorldCurrencyEffectTargetComponent { target = nest.Get<SceneObjectComponent>().sceneObject.Transform });

        Queue(game, Drop.BigDouble("currency", "Shell", 3), collectsItself: true);
        TestInterface.Turn(45);
        // All 3 are owned after 45 turns in both cases. The counter shows 0 while tokens are under
        // way and 3 if there is no place for them.
        Assert.Equal((3, meanwhile), ((int)shells.Amount.ToDoubleUnsafe(), (int)shells.AmountWithDelayedVisualization.ToDoubleUnsafe()));
        Collect(game);
        Assert.Equal("3", shells.AmountWithDelayedVisualization.ToString());
    }]);

    /// <summary>What is granted, what belongs to it, and whether the caller hears that something was.</summary>
    [Fact]
    public void What_belongs_to_a_reward_happens_with_it_or_not_at_all() => WholeGame.Play([game =>
    {
        var money = game.Get<CurrenciesModel>().Get("Money");
        List<bool> heard = [];
        var price = new BatchCommand();
        price.Add(new SpendCurrenciesCommand(new() { ["Money"] = 10 }));

        Claim(null, []);
        Claim(price, [new("Money", 25), new("Money", 5)]);
        Claim(null, [new("Money", 4), new("Money", 8)]);
        Claim(price, [new("Money", 3)]);
        // The first claim holds nothing. The second fails because the price of 10 cannot be paid
        // from 0, and its own 30 do not help. The third gives 4 + 8 = 12, and the fourth takes 10
        // and gives 3, which leaves 5. Each claim is heard exactly once.
        Assert.Equal([false, false, true, true], heard);
        Assert.Equal("5", money.Amount.ToString());

        void Claim(BatchCommand? with, List<GeneralCurrency> currencies)
        {
            _ = game.App.FlowContext.InitiateFlow(new GeneralDropFlow("claim", "shop", null, currencies, false, ScreenType.General, heard.Add) { CommitWith = with });
            Collect(game);
            TestInterface.Turn();
        }
    }]);

    /// <summary>
    /// Only puts the drop into the queue; the turns that follow are enough for its pages to open.
    /// </summary>
    static void Queue(WholeGame game, Drop drop, bool collectsItself = false, ScreenType screen = ScreenType.General) =>
        game.Get<World>().Execute(new QueueDropCommand(drop, DropSourceType.InGame, "test", "test", collectsItself, screen));

    /// <summary>How many pages are open, the place included.</summary>
    static int Open(WholeGame game) => game.App.FlowContext.RootNavigator.Count;

    static Drop Money(BigDouble amount) => Drop.BigDouble("currency", "Money", amount);

    /// <summary>
    /// The key decides the page: "first_catch" opens drop_lootbox_menu, "box" opens drops_menu.
    /// </summary>
    static Drop Box(string key, params Drop[] drops) => Drop.LootBox("lootbox", key, drops);

    /// <summary>Taps until nothing is open any more.</summary>
    static List<string> Collect(WholeGame game)
    {
        var navigator = game.App.FlowContext.RootNavigator;
        List<string> seen = [];
        // Either an unopened reward or an open page keeps the loop going. The limit of 40 ends it
        // if something is stuck, and the check after it then fails instead of the test hanging.
        for (var i = 0; i < 40 && (!game.Data.Drops.IsEmpty || navigator.Count > 1); i++)
        {
            TestInterface.Turn();
            // The place itself is left out, and a page that stays open over several rounds is
            // noted once.
            foreach (var route in navigator.Routes)
                if (route.Name != "main_menu" && !seen.Contains(route.Name)) seen.Add(route.Name);
            if (ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect");
        }

        TestInterface.Turn(90); // icons fly to the counters
        Assert.Equal((1, true), (navigator.Count, game.Data.Drops.IsEmpty));
        return seen;
    }

    /// <summary>
    /// Stands in for the real handler so that opening a drop fails after it was queued.
    /// </summary>
    sealed class Broken : ICommandHandler<OpenDropCommand>
    {
        public void Execute(CommandContext context, OpenDropCommand command) => throw new IOException("The test wants it so");
    }
}
