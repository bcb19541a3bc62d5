/*
 * Checks the parts that stand over the game's picture: that they keep apart on screens of many
 * shapes, which currencies are counted where, and how the load, the button columns, the stick and
 * a new button's name behave. Most tests begin from a kept game, put the hero somewhere, let
 * frames pass and then read what is painted. Find and FindSlot get a part by its name, Seen
 * measures it, IconsIn lists its currencies, and AssertApart judges a whole set of boxes. A
 * changed size, place or amount is seen only after some frames, so these come before each look at
 * the screen.
 */
using System.Numerics;
using Grellix.Engine.Templates;
using SkiaSharp;

namespace Grellix.Game.Tests;

public class HudPlacesTests
{
    /// <summary>Every part that stands over the place, and how large it may become.</summary>
    static readonly (string Place, float Width, float Height)[] parts =
    [
        ("ExpState", 370, 110),
        ("HpState", 240, 82),
        ("TimedLimitedBoostersNotifier", 380, 80),
        ("QuestsPanel", 112, 112),
        ("TimedChest", 112, 112),
        ("LeftContainerState", 125, 470),
        ("StatsButton", 112, 112),
        ("SettingsButton", 112, 112),
        ("PrimaryCurrencies", 580, 104),
        ("SecondaryCurrencies", 112, 140),
        ("TemperaturePanel", 126, 190),
        ("TemperatureNotifier", 112, 90),
        ("RightContainerState", 125, 430),
        ("DazuvudOruzerContainer", 112, 112),
        ("ShopButton", 112, 112),
        ("CardsButton", 112, 112),
        ("UpgradesButtonState", 140, 140),
        ("QuestsToast", 640, 80),
        ("CargoState", 560, 236),
    ];

    /// <summary>What beats because it wants to be tapped may touch its neighbour.</summary>
    const float Beat = 4;

    [Theory]
    [InlineData(540, 960)]
    [InlineData(800, 600)]
    [InlineData(1920, 1080)]
    [InlineData(3440, 1440)]
    public void Every_part_has_a_place_of_its_own(int width, int height) => WholeGame.Play([_ =>
    {
        // The hero has to stand in place before the frames are turned, for the layout depends on
        // where he is.
        RoundWalk.Stand(new Vector3(400, 0, 10)); // only in the snow there is a thermometer
        ScreenLayers.Resize(width, height);
        FillAllParts();
        for (var i = 0; i < 5; i++) Frame.Turn(1 / 60d);
        // A part that isn't found becomes an empty box, which AssertApart reports by name instead
        // of passing over it.
        AssertApart(parts.Select(static part => (part.Place, ScreenLayers.Find($"part {part.Place}") ?? SKRect.Empty)));
    }]);

    /// <summary>
    /// Takes boxes in screen coordinates and fails if one is empty, leaves the screen or covers
    /// another. An overlap counts when it is more than Beat in both directions: 3 by 50 passes, 5
    /// by 5 fails.
    /// </summary>
    static void AssertApart(IEnumerable<(string Place, SKRect Box)> seen)
    {
        var places = seen.ToList();
        var screen = SKRect.Create(ScreenLayers.Size.X, ScreenLayers.Size.Y);
        Assert.All(places, place => Assert.True(!place.Box.IsEmpty && screen.Contains(place.Box), $"{place} leaves the screen"));
        // Comparing the names takes each pair once and keeps a box from being held against itself.
        // Two boxes of the same name wouldn't be compared at all.
        var covered = from one in places
                      from other in places
                      where string.CompareOrdinal(one.Place, other.Place) < 0 && SKRect.Intersect(one.Box, other.Box) is { Width: > Beat, Height: > Beat }
                      select $"{one} lies on {other}";
        Assert.False(covered.Any(), string.Join('\n', covered));
    }

    /// <summary>The same with what the parts really show: amounts as long as they get, and the quest with the longest name.</summary>
    [Theory]
    [InlineData("EN")]
    [InlineData("DE")]
    public void No_part_lies_on_another_one_however_much_it_shows(string language) => WholeGame.Play([game =>
    {
        LocalizationService.SelectedLang = language;
        using (game.App.UserDataService.Root.BeginTransactionScope())
        {
            // Six equal wide digits in every currency, in the stock here and for three of them in
            // the load below.
            foreach (var currency in game.Get<CurrenciesModel>().AllValues) currency.Data.Amount.Value = 888_888;
            var hero = game.Get<HeroesModel>().LocationPlayer.Data;
            (hero.Cargo.Value, hero.Health.Value) = (888, 88);
            foreach (var currency in (string[])["Money", "Caviar", "HardCurrency"]) hero.Currencies[currency] = 888_888;
        }

        foreach (var booster in (string[])["Boost_Move_Speed", "Boost_Cargo", "Boost_Catching_Radius", "Boost_Catching_Speed"])
            World.Default.Execute(new ActivateTimedLimitedBoosterCommand(game.Get<TimedLimitedBoostersModel>().Get(booster)));
        World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss(); // beside an open sign less is shown
        ScreenLayers.Resize(540, 960);
        // MaxBy follows every side quest in turn to measure its line, which leaves the last one
        // tracked. The outer call then follows the widest again. The widths are those of the
        // narrow screen set just before.
        Follow(game, game.Get<QuestsModel>().AllValues.Where(static quest => quest is { IsMainQuest: false, ExcludeInNewUiWin: false }).Select(static quest => quest.QuestKey).MaxBy(quest => Follow(game, quest).Width)!);
        TestInterface.Turn(120); // who follows a quest takes it, and the list's button jumps for it
        // A part that paints nothing at this moment gets a box of its largest size, so that its
        // place is tested as well.
        foreach (var (place, width, height) in parts)
            if (Seen(place).IsEmpty) Find(place).Add(new Box { name = $"part {place}", width = width, height = height, anchor = Find(place).anchor });
        foreach (var (width, height) in new[] { (540, 960), (800, 600), (1920, 1080), (3440, 1440) })
        {
            ScreenLayers.Resize(width, height);
            for (var i = 0; i < 5; i++) Frame.Turn(1 / 60d);
            // The right column is judged by its two lists instead of its whole area, and a list
            // that shows nothing is left out.
            AssertApart(parts.Where(static part => part.Place != "RightContainerState").Select(static part => (part.Place, Seen(part.Place)))
                .Concat(new[] { "stateTop", "stateBottom" }.Select(static list => (list, Seen(list))).Where(static list => !list.Item2.IsEmpty))); // its lists leave room between them
        }
    }], content: "", beginning: new Beginning().With("upgrades", 10).With("black_market", 8).With(static data => data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1)));

    /// <summary>A box far away doesn't hide it, nor does a card, which lies far below.</summary>
    [Theory]
    [InlineData(540, 960), InlineData(1920, 1080)]
    public void The_rocket_and_the_level_stay_while_a_card_is_open(int width, int height) => WholeGame.Play([game =>
    {
        ScreenLayers.Resize(width, height);
        World.Default.Execute(new QuestReworkTrackCommand("Quest_15", Track: true)); // the line would count the part itself
        // The second round comes from an open card, so it also shows that closing one brings
        // everything back.
        for (var i = 0; i < 2; i++)
        {
            StandAt(new Vector3(40, 0, 0));
            Assert.True(Card().IsEmpty);
            Assert.NotNull(ScreenLayers.Find("4/6"));
            Assert.NotNull(ScreenLayers.Find("9/10"));
            Assert.False(Seen("ExpState").IsEmpty);
            StandAt(game.Get<ConstructionsModel>().Get("winter_base").Pos - new Vector3(0, 0, 12));
            // Screen y grows downwards: the card's top edge must lie below the bottom of the
            // rocket's line.
            Assert.True(Card().Top > ScreenLayers.Find("4/6")!.Value.Bottom);
            Assert.False(Seen("ExpState").IsEmpty);
        }

        // The 240 turns give a card the time to open or to close.
        static void StandAt(Vector3 place)
        {
            RoundWalk.Stand(place);
            TestInterface.Turn(240);
        }

        // Knows the card by its width alone, between 600 and 700. Without a card the result is the
        // empty box, which the first check relies on.
        static SKRect Card() => TestInterface.Painted(Find("WorldUi")).Select(static one => one.Box).FirstOrDefault(static box => box.Width is > 600 and < 700);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With("winter_base", 2).Doing("Quest_Rocket_3").Doing("Quest_Rocket_3_1").Owning(9, "RocketPart_3"));

    /// <summary>The first Caviar brings its counter.</summary>
    [Fact]
    public void The_bar_counts_what_the_line_at_the_top_asks_for() => WholeGame.Play([static game =>
    {
        // Without Caviar there is a single counter, for whatever the quest needs: Money for
        // Quest_5, Caviar for Quest_3. With one Caviar in stock, Quest_3 shows two.
        foreach (var (quest, caviar, needed, counters) in new[] { ("Quest_5", 0, CurrencyKeys.Money, 1), ("Quest_3", 0, CurrencyKeys.Caviar, 1), ("Quest_3", 1, CurrencyKeys.Caviar, 2) })
        {
            using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get(CurrencyKeys.Caviar).Amount.Value = caviar;
            Follow(game, quest);
            Assert.Equal((needed, counters), (game.Get<GuidanceModel>().Needed, TestInterface.Painted(Find("PrimaryCurrencies")).Count(static one => one.Name.Contains("currencyIcon"))));
        }
    }], content: "", beginning: new Beginning().With("upgrades", 4).After("Quest_0_1").After("Quest_1").After("Quest_2"));

    [Fact]
    public void The_money_of_the_snow_keeps_the_corner_when_something_else_is_asked_for() => WholeGame.Play([static game =>
    {
        // Sets what he has collected in all, not what he owns, for that decides whether a currency
        // is known to him.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Caviar").TotalCollected.Value = 30;
        var counted = game.Get<CurrenciesModel>().CountedAtTop(game.Get<HeroesModel>().LocationPlayer, isInWinter: true, game.Get<BiomsModel>(), needed: "Caviar", building: "");
        // The order counts: what is asked for comes first, and SnowFlake keeps its place at the
        // end.
        Assert.Equal("Caviar SnowFlake", string.Join(' ', counted.Select(static currency => currency.Key)));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>Beside the money of the land and the Gems, which keep their places in the caves, there is room for one more.</summary>
    [Theory]
    [InlineData(CurrencyKeys.Money, "Money CaveMoney HardCurrency")]
    [InlineData("SnowFlake", "SnowFlake CaveMoney HardCurrency")]
    [InlineData("CaveMoney", "CaveBlackElixir CaveMoney HardCurrency")]
    public void In_the_laboratory_the_bar_counts_what_the_line_asks_for(string needed, string expected) => WholeGame.Play([game =>
    {
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get("laboratory").Pos);
        TestInterface.Turn(60);
        var counted = game.Get<CurrenciesModel>().CountedAtTop(game.Get<HeroesModel>().LocationPlayer, isInWinter: false, game.Get<BiomsModel>(), needed, building: "laboratory");
        // CaveMoney and HardCurrency fill the last two places in every case. If the line asks for
        // CaveMoney itself, the free place goes to CaveBlackElixir.
        Assert.Equal(expected, string.Join(' ', counted.Select(static currency => currency.Key)));
    }], content: "", beginning: new Beginning(KeptGame.Read("Evening 7")));

    /// <summary>The first of them goes, and another one comes: none of the others moves.</summary>
    [Fact]
    public void Counters_keep_their_places_while_others_come_and_go() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var (all, places) = (place.App.Get<CurrenciesModel>().AllValues, new CounterPlaces());
        // CounterPlaces remembers the last arrangement, so these calls depend on their order. When
        // two goes, its place stays empty as null; three then takes that place although it is
        // passed first. Once three is alone, no gap is kept before it.
        var (one, two, three) = (all[0], all[1], all[2]);
        Assert.Equal([one, two], places.Arrange([one, two]));
        Assert.Equal([one, null], places.Arrange([one]));
        Assert.Equal([one, three], places.Arrange([three, one]));
        Assert.Equal([three], places.Arrange([three]));
        Assert.Empty(places.Arrange([]));
    });

    /// <summary>He sees how much he has now, though he has gone on by then. In the snow nobody else counts Coins.</summary>
    [Theory]
    [InlineData(150, 0, ConstructionModel.HomeKey, "Caviar", "Money")]
    [InlineData(372, 10, "winter_base", "Money", "SnowFlake")]
    public void What_he_has_just_sold_is_counted_for_a_moment(int x, int z, string buyer, string sold, string always) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        RoundWalk.Stand(new Vector3(x, 0, z));
        TestInterface.Turn(250);
        // Tells of the sale without making one. In the first case SnowFlake is sold as well, yet
        // it gets no counter there: just Caviar joins Money.
        World.Default.PublishNextFrame(new HeroCargoSoldEventData(true, game.Get<HeroesModel>().LocationPlayer.Guid, buyer, true, new() { [sold] = 50, ["SnowFlake"] = 50 }));
        TestInterface.Turn(10);
        Assert.Equal($"{sold} {always}", string.Join(' ', IconsIn(Find("PrimaryCurrencies"))));
        // The counter is there after 10 turns and has to be gone after 420 more.
        TestInterface.Turn(420);
        Assert.Equal(always, string.Join(' ', IconsIn(Find("PrimaryCurrencies"))));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>The nest takes Caviar, nobody in the snow or on the Steps does. What he has never had is counted nowhere.</summary>
    [Theory]
    [InlineData(0, -22, 8, "Money")]
    [InlineData(30, -22, 8, "Caviar Money")]
    [InlineData(30, 150, 0, "Money")]
    [InlineData(30, 372, 10, "SnowFlake")]
    public void Counters_are_for_the_land_and_for_the_building_beside_him(int caviar, int x, int z, string counted) => WholeGame.Play([game =>
    {
        // The amount and the total are set together. With 0 in both he has never had Caviar, and
        // then even the nest doesn't bring its counter.
        using (game.App.UserDataService.Root.BeginTransactionScope()) (game.Data.Currencies.Get("Caviar").Amount.Value, game.Data.Currencies.Get("Caviar").TotalCollected.Value) = (caviar, caviar);
        RoundWalk.Stand(new Vector3(0, 0, 5));
        TestInterface.Turn(60);
        RoundWalk.Stand(new Vector3(x, 0, z));
        TestInterface.Turn(250); // whom he holds he catches first, and then he may still aim
        // The cases differ in one thing at a time: the same nest without and with Caviar, then the
        // same 30 Caviar in two other places.
        Assert.Equal(counted, string.Join(' ', IconsIn(Find("PrimaryCurrencies"))));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>First that of the land where he is, last what buys nothing there.</summary>
    [Theory]
    [InlineData(150, 0, "Money Caviar CaveMoney SnowFlake")]
    [InlineData(372, 10, "SnowFlake Money Caviar CaveMoney")]
    public void All_money_is_listed_by_where_it_is_of_use(int x, int z, string listed) => WholeGame.Play([game =>
    {
        string[] owned = ["CaveMoney", "Caviar", "Money", "SnowFlake"];
        // He gets the same amount of each currency, so the order can't come from how much he owns.
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var currency in owned) game.Data.Currencies.Get(currency).AddAmount(30);
        // He has to be there before the purse opens, since the place decides the order.
        RoundWalk.Stand(new Vector3(x, 0, z));
        TestInterface.Turn(150);
        NavigatorRoutes.PushPurse(game.App.Navigator!).Forget();
        TestInterface.Turn(60);
        // Sorts the currencies by how high their lines stand on the screen, and so reads the list
        // from top to bottom.
        Assert.Equal(listed, string.Join(' ', owned.OrderBy(static currency => TopOf($"FOR_{currency}"))));

        // Fails if the line isn't shown, so a currency missing from the list can't pass unnoticed.
        static float TopOf(string text) => ScreenLayers.Find(LocalizationService.Localize(text))!.Value.Top;
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")));

    /// <summary>Its levels cost Caviar. After the last one there is nothing to spend it on there.</summary>
    [Theory]
    [InlineData(3, true)]
    [InlineData(4, false)]
    public void A_building_counts_only_what_it_still_takes(int level, bool isCounted) => WholeGame.Play([game =>
        Assert.Equal(isCounted, game.Get<CurrenciesModel>().Get("Caviar").IsCountedFor("", "burrow"))], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("burrow", level));

    /// <summary>The line may ask for Bronze meanwhile.</summary>
    [Fact]
    public void Beside_the_pond_Caviar_is_counted() => WholeGame.Play([static game =>
    {
        var (caviar, bronze) = (game.Get<CurrenciesModel>().Get("Caviar"), game.Get<CurrenciesModel>().Get("Metall1"));
        // The building goes before the line: at the pond Bronze isn't counted even while the line
        // asks for it. With no building beside him it is.
        Assert.Equal((true, false), (caviar.IsCountedFor(bronze.Key, "pond"), bronze.IsCountedFor(bronze.Key, "pond")));
        Assert.True(bronze.IsCountedFor(bronze.Key, ""));
    }], content: "", beginning: new Beginning().Owning(5, "Caviar").Owning(5, "Metall1"));

    [Theory]
    [InlineData("Main")]
    [InlineData("Lagoon")]
    public void The_Gems_keep_their_counter_everywhere_and_when_none_are_left(string location) => WholeGame.Play([static game =>
    {
        TestInterface.Turn(60);
        // Checked before the amount is changed, so that the second look tells of the empty stock
        // and not of a counter that was missing from the start.
        Assert.True(HasGems());
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get(CurrencyKeys.HardCurrency).Amount.Value = 0;
        TestInterface.Turn(60);
        Assert.True(HasGems());

        static bool HasGems() => IconsIn(Find("SecondaryCurrencies")).Contains(CurrencyKeys.HardCurrency);
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With(data => data.CurrentLocation.Value = location));

    /// <summary>In Frostcap nobody pays Pearls or Glowdust.</summary>
    [Fact]
    public void The_load_has_one_row_until_he_asks_for_all_of_it() => WholeGame.Play([static game =>
    {
        // Five currencies, which is more than one row takes; Pearl and CaveMoney are among them so
        // that the choice for the row can be seen.
        string[] carried = ["Money", "Metall2", "SnowFlake", "Pearl", "CaveMoney"];
        RoundWalk.Stand(new Vector3(560, 0, 24)); // nobody buys it there
        TestInterface.Turn(60);
        using (game.App.UserDataService.Root.BeginTransactionScope())
            foreach (var key in carried) game.Get<HeroesModel>().LocationPlayer.Data.Currencies[key] = 1234;
        TestInterface.Turn(30);
        var first = IconsIn(Find("CargoState")).ToList();
        Save("load");
        // The row has three icons at most, with the money of the land among them.
        Assert.True(first.Count < 4 && first.Contains("SnowFlake") && !first.Contains("Pearl"), string.Join(' ', first));
        // The button tells how many are hidden: with three of the five in the row it reads +2.
        TestInterface.Tap($"+{carried.Length - first.Count}");
        TestInterface.Turn(30);
        Save("whole load");
        // Both sides are sorted, because here it matters which currencies are there and not in
        // which order.
        Assert.Equal(carried.Order(), IconsIn(Find("CargoState")).Order());
        TestInterface.Turn(60 * 6);
        // After 360 turns without a tap the load has folded itself up again, to the same icons in
        // the same order.
        Assert.Equal(first, IconsIn(Find("CargoState")));

        // Writes a picture when the environment variable PICTURES names a folder, and otherwise
        // does nothing.
        static void Save(string name)
        {
            if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, $"{name}.png"));
        }
    }], content: "", beginning: new Beginning(KeptGame.Read("Underroot")));

    /// <summary>Also where a second reward takes the first one along, and on a slow computer, where each frame is seen.</summary>
    [Theory]
    [InlineData("Lagoon", false), InlineData("Lagoon", true), InlineData("Underroot", false), InlineData("Frostcap", false)]
    public void No_counter_runs_backwards_while_a_reward_comes(string kept, bool isTakenAlong) => WholeGame.Play([game =>
    {
        TestInterface.Turn(120);
        // Comes before the first amounts are read, so that they don't include rewards that still
        // wait.
        TestInterface.CollectAll();
        var money = game.Get<CurrenciesModel>().AllValues.Where(static currency => currency.Key is "Pearl" or "SnowFlake" or CurrencyKeys.HardCurrency).ToList();
        // This is the number that a counter shows. It can lag behind the amount owned while a
        // reward is on its way.
        var shown = money.ConvertAll(static currency => currency.AmountWithDelayedVisualization);
        var first = shown.ToList();
        var falls = new List<string>();
        // Plays 400 frames of 0.1 seconds. In every round of 40 a reward is taken at the start, if
        // there is one, and Collect is tapped 20 frames later, if it is shown.
        for (var i = 0; i < 400; i++)
        {
            if (i % 40 == 0 && QuestReworkToastWidget.GlobalKey.Current is { CanTake: true } line)
            {
                line.TakeReward();
                // Gathers two more quests while the reward just taken is still coming, so that two
                // of them overlap.
                if (isTakenAlong) World.Default.Execute(new GatherRewardsCommand(DropSources.Quests, Quests: 2));
            }

            if (i % 40 == 20 && ScreenLayers.Find("Collect") is not null) TestInterface.Tap("Collect");
            Frame.Turn(0.1f);
            var now = money.ConvertAll(static currency => currency.AmountWithDelayedVisualization);
            // Compares with the frame before, not with the beginning; a number that drops and
            // recovers is caught too. The message names currency, amounts and frame.
            for (var c = 0; c < now.Count; c++)
                if (now[c] < shown[c]) falls.Add($"{money[c].Key} from {shown[c]} to {now[c]} in frame {i}");
            shown = now;
        }

        Assert.Empty(falls);
        // At least one counter must have risen. Without this the test would also pass if no reward
        // had come.
        Assert.Contains(shown.Zip(first), static pair => pair.First > pair.Second);
    }], content: "", beginning: new Beginning(KeptGame.Read(kept)).With("raft", 4));

    /// <summary>
    /// Lists the keys in the order of the tree, with repeats. An icon's own children aren't
    /// searched.
    /// </summary>
    static IEnumerable<string> IconsIn(Element element) => element is Picture { name: "currencyIcon" } icon ? [icon.Key] : element.children.SelectMany(IconsIn);

    /// <summary>A row is 125 high. Four are seen, five while a subscription leaves its place free. A button that is somewhat higher hides none.</summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(3, 375, 0)]
    [InlineData(6, 500, 250)]
    [InlineData(9, 500, 625)]
    [InlineData(9, 625, 500, true)]
    [InlineData(4, 500, 20, false, 130)]
    public void A_column_grows_with_its_buttons_and_then_shows_its_end(int buttons, int height, int scrolled, bool hasSubscription = false, int each = 125) => WholeGame.Play([game =>
    {
        // Lets this column use the place that a subscription leaves free: the limit is then 625
        // instead of 500.
        FindBackground(Find("RightContainerState"))!.changePositionWithSubscription = true;
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Properties.SetBool(AppGameProperties.HasSubscription.Name, hasSubscription);
        // Measured before the upper list is changed, to show at the end that the lower one hasn't
        // moved.
        var bottom = ScreenLayers.Find("stateBottom");
        var slot = Root.Select(static root => FindSlot(root, "stateTop")).OfType<Slot>().First();
        // Goes through a copy, because Remove changes the children while the loop runs.
        foreach (var child in slot.children.ToList()) slot.Remove(child);
        var list = new Scroll { width = Extent.Fill, height = Extent.Fill };
        var content = new Column { gap = 0 };
        list.Add(content);
        slot.Add(list);
        for (var i = 0; i < buttons; i++) content.Add(new Box { width = 112, height = each });
        Frame.Turn(1 / 60d);
        Frame.Turn(1 / 60d);
        // The height is that of all buttons up to the limit, and the offset is the rest: nine
        // buttons make 1125, so 500 are seen and 625 lie above. Under a subscription it is 625 and
        // 500.
        Assert.Equal((height, scrolled), ((int)slot.Parent!.Bounds.Height, (int)list.Scroller.Offset));
        // Four buttons of 130 make 520 and scroll by 20, but Above must stay away: no whole button
        // is hidden. Below isn't shown in any case, since the list stands at its end.
        Assert.Equal((buttons > 4, false), (ScreenLayers.Find("Above") is not null, ScreenLayers.Find("Below") is not null));
        Assert.Equal(bottom, ScreenLayers.Find("stateBottom"));
    }]);

    /// <summary>It is read most while one catches, and one runs there.</summary>
    [Fact]
    public void The_load_is_read_over_prey_and_a_tap_goes_through_it() => WholeGame.Play([static game =>
    {
        ScreenLayers.Resize(540, 960);
        RoundWalk.KnowAllUnits();
        var load = Find("CargoState").children[0];
        RoundWalk.Stand(new Vector3(40, 0, -66)); // before him is only the sea
        TestInterface.Turn(60);
        // Over the sea the load takes taps; over the meadow it becomes inert and lets them
        // through. Its opacity is 1 in both places, so it doesn't fade to make way.
        Assert.Equal((false, 1, 1), (load.IsInert, load.Opacity, load.OpacityBesideWords));
        RoundWalk.Stand(game.Get<UnitZonesModel>().Get("meadow").Pos + 48 * Vector3.UnitZ);
        TestInterface.Turn(120);
        Assert.Equal((true, 1, 1), (load.IsInert, load.Opacity, load.OpacityBesideWords));
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    /// <summary>It would lie over whom he fights.</summary>
    [Fact]
    public void The_stick_is_only_seen_below_a_finger() => WholeGame.Play([static _ =>
    {
        TestInterface.Turn(5);
        var stick = ((Joystick)Find("Joystick").children[0]).stickBgTransform!;
        Assert.Equal(0, stick.Opacity); // he comes back to his game
        // The finger stays down for 20 turns, in which the stick comes into sight; 15 turns after
        // it is lifted the stick must be gone again.
        Engine.Input.PointerDown(0, new Vector2(500, 900));
        TestInterface.Turn(20);
        Assert.Equal(1, stick.Opacity);
        Engine.Input.PointerUp(0, new Vector2(500, 900));
        TestInterface.Turn(15);
        Assert.Equal(0, stick.Opacity);
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    /// <summary>Its name stands above the load, and waits while a card is open.</summary>
    [Fact]
    public void A_new_button_stays_where_it_is_while_its_name_is_read() => WholeGame.Play([static game =>
    {
        ScreenLayers.Resize(540, 960);
        RoundWalk.KnowAllUnits();
        RoundWalk.Stand(new Vector3(45, 0, 60));
        TestInterface.Turn(240);
        // Closes pages and the card first, because the name would wait for them and the test would
        // measure nothing.
        game.App.FlowContext.RootNavigator.PopToFirst();
        World.Default.System<ConstructionUiDynamicDataSystem>().Dismiss();
        TestInterface.Turn(60);
        var (name, before) = (LocalizationService.Localize("NEW_NAME_Upgrades"), ScreenLayers.Find("Arrow")!.Value.MidX);
        HudNews.Name(HudButton.Upgrades);
        for (var i = 0; i < 60; i++)
        {
            TestInterface.Turn(1);
            // Compares exactly and after every single turn, so that a shift for one frame fails as
            // well.
            Assert.Equal(before, ScreenLayers.Find("Arrow")!.Value.MidX);
        }

        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, "name.png"));
        // The name has to end above the top of the load, whose word Hold serves as the mark.
        Assert.True(ScreenLayers.Find(name)!.Value.Bottom < ScreenLayers.Find("Hold")!.Value.Top);
        // Eighteen units before the home a card opens, and the name has to go while it is there.
        RoundWalk.Stand(game.Get<ConstructionsModel>().Get(ConstructionModel.HomeKey).Pos - 18 * Vector3.UnitZ);
        TestInterface.Turn(60);
        Assert.True(World.Default.System<WorldViewUpdateSystem>().IsCardOpen);
        Assert.Null(ScreenLayers.Find(name));
    }], content: "", beginning: new Beginning(KeptGame.Read("Minute 40")));

    /// <summary>With boxes as large as they may become.</summary>
    internal static void FillAllParts()
    {
        // Empties each slot and puts in a box of the largest size that keeps the slot's anchor, so
        // that it grows the way the real part would. It needs a game whose slots exist, and frames
        // afterwards before the boxes can be measured.
        foreach (var (place, partWidth, partHeight) in parts)
        {
            var slot = Find(place);
            foreach (var child in slot.children.ToList()) slot.Remove(child);
            slot.Add(new Box { name = $"part {place}", width = partWidth, height = partHeight, anchor = slot.anchor });
        }
    }

    /// <summary>
    /// Looks at the parts of the element first, then goes down into its children; null if there is
    /// none.
    /// </summary>
    static MainMenuStretchingColumnBackground? FindBackground(Element element) =>
        element.parts.OfType<MainMenuStretchingColumnBackground>().FirstOrDefault() ?? element.children.Select(FindBackground).FirstOrDefault(static found => found is not null);

    /// <summary>Where the quest's line is then.</summary>
    static SKRect Follow(WholeGame game, string quest)
    {
        // Changes the tracked quest for good; whoever calls this for measuring has to follow the
        // wanted quest again afterwards.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.TrackedQuestKey.Value = quest;
        for (var i = 0; i < 3; i++) Frame.Turn(1 / 60d);
        // If no line is painted the box is empty and its width 0, so such a quest can't win over
        // one that has a line.
        return Seen("QuestsToast");
    }

    /// <summary>Around all that is painted of a part.</summary>
    static SKRect Seen(string place) => TestInterface.Painted(Find(place)).Select(static one => one.Box).Aggregate(SKRect.Empty, static (all, one) => all.IsEmpty ? one : SKRect.Union(all, one));

    /// <summary>
    /// Searches all element layers and takes the first slot of that name; a name that isn't there
    /// throws.
    /// </summary>
    static Slot Find(string place) => Root.Select(root => FindSlot(root, place)).OfType<Slot>().First();

    static IEnumerable<Element> Root => ScreenLayers.All.OfType<ElementLayer>().Select(static layer => layer.Root);

    /// <summary>
    /// Passes over elements that bear the name but aren't slots, and goes on below them.
    /// </summary>
    static Slot? FindSlot(Element element, string name) =>
        element is Slot slot && slot.name == name ? slot : element.children.Select(child => FindSlot(child, name)).OfType<Slot>().FirstOrDefault();

    /// <summary>Below the purse the load stands only where a price is paid with it.</summary>
    [Fact]
    public void A_load_counts_where_something_costs_it() => WholeGame.Play([static game =>
    {
        var coins = game.Get<CurrenciesModel>().Get(CurrencyKeys.Money);
        // Each building goes along as the message, so a failure names the one that is wrong.
        Assert.All((string[])["spring", "upgrades", "hero_skins", "swap_stall"], building => Assert.True(coins.BuysAt(building), building));
        Assert.All((string[])["black_market", "sledge", "medal_shop", ""], building => Assert.False(coins.BuysAt(building), building)); // finished, a way, for medals, none
    }], content: "", beginning: new Beginning().With("upgrades", 9).With("black_market", 8).With("spring", 2).With("hero_skins", 1).With("medal_shop", 1).Owning(1, CurrencyKeys.Money).Owning(1, "Caviar")); // the stall swaps nothing that he has never had
}
