/*
 * Plays the game by script and checks that what is new claims the player one thing after another:
 * names and marks on the menu's buttons, introductions, rewards that lead to their cards, and the
 * pauses kept by RightMomentSystem. The tests that need the interface hand their steps to
 * WholeGame.Play, some with a Beginning that sets what the saved game holds; the last two drive a
 * PlayedPlace within OwnThread.Run. What is tapped or queued shows on the screen some turns later,
 * so such steps are followed by turns before the next look.
 */
namespace Grellix.Game.Tests;

/// <summary>What is new comes by itself, says what it is, and leads to its use.</summary>
public class OneThingAtATimeTests
{
    [Fact]
    public void Each_button_has_its_name_beside_it_while_the_menu_is_open() => WholeGame.Play([static _ =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        string[] names = ["Mailbox", "Gem jar"]; // what always stands there has its word on it
        TestInterface.Turn(60);
        // While the menu is folded the names must be missing; without this half the check after
        // Fold(false) would also pass with names that stand there all the time.
        Assert.All(names, static name => Assert.Null(ScreenLayers.Find(name)));
        hud.Fold(false);
        TestInterface.Turn(60);
        Assert.All(names, static name => Assert.NotNull(ScreenLayers.Find(name)));
        TestInterface.Tap("Mailbox");
        TestInterface.Turn(60);
        Assert.StartsWith("mail_box", App.Current.Navigator!.Top.Name);
    }], content: "", beginning: new Beginning(KeptGame.Read("Frostcap")).With(MeetAll));

    [Fact]
    public void Of_all_that_waits_one_button_is_marked_and_the_next_one_once_he_has_passed_it() => WholeGame.Play([static _ =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        // All conditions start as false, so that nothing from the saved game takes part. That goes
        // for the calls as well: while one of them is true, no mark is given, as the next test
        // shows.
        foreach (var call in Enum.GetValues<HudCall>()) hud.Marks.Register(call, static () => false);
        foreach (var mark in Enum.GetValues<HudMark>()) hud.Marks.Register(mark, static () => false);
        foreach (var mark in (HudMark[])[HudMark.Gift, HudMark.Cards, HudMark.Letters]) hud.Marks.Register(mark, static () => true);
        // This is the order in which the marks are expected, not that of registering. Opening the
        // menu shows one mark and folding it counts that one as passed; the fourth round shows
        // that after Gift it begins again with Cards.
        foreach (var marked in (HudMark[])[HudMark.Cards, HudMark.Letters, HudMark.Gift, HudMark.Cards])
        {
            hud.Fold(false);
            TestInterface.Turn(2);
            Assert.Equal([marked], Enum.GetValues<HudMark>().Where(hud.Marks.IsMarked));
            hud.Fold(true);
            TestInterface.Turn(2);
        }

        // The last round ended on Cards, so Letters would be next. Registering again replaces its
        // condition, and the mark goes to Gift at once, without a turn or an opening between.
        hud.Marks.Register(HudMark.Letters, static () => false); // he has taken that
        Assert.Equal([HudMark.Gift], Enum.GetValues<HudMark>().Where(hud.Marks.IsMarked));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With("level_boss", 1).With(MeetAll));

    [Fact]
    public void Of_what_he_always_sees_one_thing_is_marked_and_the_menu_waits_for_it() => WholeGame.Play([static _ =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        foreach (var mark in Enum.GetValues<HudMark>()) hud.Marks.Register(mark, static () => true);
        foreach (var call in Enum.GetValues<HudCall>()) hud.Marks.Register(call, static () => true);
        foreach (var call in Enum.GetValues<HudCall>())
        {
            // The calls from this one to the end of the enum are still true, yet just the first of
            // them is called. Meanwhile IsAnyNew stays false and no mark shows, though the
            // condition of each mark is true.
            Assert.Equal((call, false, false), (hud.Marks.Called, hud.Marks.IsAnyNew, Array.Exists(Enum.GetValues<HudMark>(), hud.Marks.IsMarked)));
            hud.Marks.Register(call, static () => false); // he has taken that
        }

        Assert.Equal((null, true), (hud.Marks.Called, hud.Marks.IsAnyNew));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With(MeetAll));

    /// <summary>Also to somebody who can buy something all the time, and so has no time for a page.</summary>
    [Fact]
    public void Upgrades_and_quests_say_one_after_the_other_what_they_are() => WholeGame.Play([static game =>
    {
        // Holds for each button the first second in which its sentence was seen. A second is 60
        // turns, so the whole watch lasts 300.
        var came = new List<(HudButton Button, int Second)>();
        for (var second = 0; second < 300; second++)
        {
            TestInterface.Turn(60);
            foreach (var (button, use) in ((HudButton, string)[])[(HudButton.Upgrades, "Make Grellix stronger"), (HudButton.Quests, "All there is to do")])
                if (ScreenLayers.Find(use) is not null && !came.Exists(one => one.Button == button)) came.Add((button, second));
            Assert.Null(ScreenLayers.Find("Statistics")); // before there is a menu
        }

        Assert.Equal([HudButton.Upgrades, HudButton.Quests], came.Select(static one => one.Button));
        // Two entries are certain here, as the line above compares the whole list. Seconds run
        // from 0 to 299, so Upgrades must come by 120 for Quests to follow 179 later and still be
        // seen.
        Assert.True(came[1].Second - came[0].Second >= 179, string.Join(' ', came));
    }], content: "", beginning: new Beginning().With("upgrades", 2).Owning(500, "Money").With(static data =>
    {
        data.Properties.SetInt(GameProperties.Ints.CargoSold.Name, 1);
        foreach (var button in Enum.GetValues<HudButton>()) data.Properties.SetBool(NewButtons.MarkOf(button).Name, false);
    }));

    /// <summary>The first level costs four scraps and nothing else: the card has it as its page opens.</summary>
    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void A_reward_that_makes_a_card_whole_leads_to_it(int scraps, bool leads) => WholeGame.Play([game =>
    {
        World.Default.Execute(new QueueDropCommand(Drop.Int("card", "Card_Catching", scraps), DropSourceType.InGame, "test", "test", false, ScreenType.General));
        TestInterface.Await(leads ? "Use “Firm embrace” now" : "Collect");
        if (!leads) return;
        Assert.NotNull(ScreenLayers.Find("Cards make you stronger for good"));
        TestInterface.Tap("Use “Firm embrace” now");
        TestInterface.Turn(90);
        var card = game.Get<CardsModel>().Get("Card_Catching");
        // One tap has raised the card to level 1 and used up the four scraps, so 0 are left over.
        // The page on top is the card's own.
        Assert.Equal(("cards_item_menu_Card_Catching", 1, 0), (game.App.Navigator!.Top.Name, card.Level, card.CurrentParts.RoundToIntUnsafe()));
        Assert.True(game.Get<NewButtons>().HasCome(HudButton.Cards));
        Assert.Null(ScreenLayers.Find("Upgrade")); // he has no scraps for that
        TestInterface.Tap("OK");
        TestInterface.Turn(60);
        Assert.Equal(1, game.App.Navigator.Count);

        // scraps is 4 here, as the case with 3 has returned above. A second card gets its button
        // too, but not the sentence that explains cards.
        World.Default.Execute(new QueueDropCommand(Drop.Int("card", "Card_Speed", scraps), DropSourceType.InGame, "test", "test", false, ScreenType.General));
        TestInterface.Await("Use “Tailwind” now");
        Assert.Null(ScreenLayers.Find("Cards make you stronger for good")); // he has one
    }], content: "", beginning: new Beginning().With(static data => data.Properties.SetBool(NewButtons.MarkOf(HudButton.Cards).Name, false)));

    /// <summary>The first level is free, so there is nothing to decide. Also of one that he doesn't feel himself, as the pond makes more of it.</summary>
    [Theory]
    [InlineData("Card_Speed")]
    [InlineData("Card_Pond")]
    public void One_tap_uses_all_cards_that_a_reward_makes_whole(string other) => WholeGame.Play([game =>
    {
        string[] keys = ["Card_Catching", other];
        World.Default.Execute(new QueueDropCommand(Drop.LootBox("lootbox", "test", [.. keys.Select(static key => Drop.Int("card", key, 4))]), DropSourceType.InGame, "test", "test", false, ScreenType.General));
        TestInterface.Await("Later");
        TestInterface.Tap("Use the cards now"); // both come at once
        TestInterface.Turn(90);
        Assert.Equal("cards_menu", game.App.Navigator!.Top.Name);
        Assert.All(keys, key => Assert.Equal(1, game.Get<CardsModel>().Get(key).Level));
        Assert.Null(ScreenLayers.Find("Raise all"));
        Assert.NotNull(ScreenLayers.Find($"One level more: <sprite name=Card_Catching> <sprite name={other}>"));
        if (Environment.GetEnvironmentVariable("PICTURES") is { } folder) TestInterface.Save(Path.Combine(folder, "raised cards.png"));
    }], content: "");

    /// <summary>Its button has a mark and waits.</summary>
    [Fact]
    public void Whoever_comes_back_is_led_to_no_card() => WholeGame.Play([static game =>
    {
        World.Default.Execute(new QueueDropCommand(Drop.Int("card", "Card_Catching", 4), DropSourceType.InGame, DropSources.WhileAway, "test", false, ScreenType.General));
        TestInterface.Await("Collect");
        TestInterface.Turn(180); // the card lies face up
        Assert.Null(ScreenLayers.Find("Use “Firm embrace” now"));
        TestInterface.Tap("Collect");
        TestInterface.Turn(60);
        Assert.Equal((1, true), (game.App.Navigator!.Count, game.Get<CardsModel>().Get("Card_Catching").IsFree));
    }], content: "");

    /// <summary>Its counter would stand at 0, and its wishes lie behind a gate.</summary>
    [Fact]
    public void Nothing_speaks_of_the_snow_before_he_has_earned_a_Snowflake() => WholeGame.Play([static game =>
    {
        var (snow, wish) = (game.Get<CurrenciesModel>().Get(CurrencyKeys.SnowFlake), game.Get<QuestsModel>().Get("Quest_36"));
        // The quest is available from the start, so its absence from the guide's list can't come
        // from that but goes with the missing Snowflake.
        Assert.Contains(wish, game.Get<QuestsModel>().GetAllAvailableQuests());
        Assert.Equal((false, false), (snow.IsCountedFor(snow.Key, ""), QuestGuide.ListAll().Contains(wish)));
        using (game.App.UserDataService.Root.BeginTransactionScope()) snow.Data.AddAmount(1);
        Assert.Equal((true, true), (snow.IsCountedFor(snow.Key, ""), QuestGuide.ListAll().Contains(wish)));
    }], content: "", beginning: new Beginning().With("upgrades", 8).After("Quest_23").Doing("Quest_36"));

    [Fact]
    public void Who_has_opened_a_building_has_it_to_himself_before_the_next_new_thing_comes() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        place.Enter("scenes/Glade");
        var moment = place.System<RightMomentSystem>();
        Assert.True(moment.MayTeach("next"));
        place.World.PublishNextFrame(new ConstructionUpgradedEvent("mill"));
        // The two waits enclose the end of the pause: after 235 it still holds, after 235 + 10 =
        // 245 it is over.
        place.Wait(235);
        Assert.False(moment.MayTeach("next"));
        place.Wait(10);
        Assert.True(moment.MayTeach("next"));
    });

    /// <summary>A bubble, the button of a film or a new herd has no page, but he looks at it all the same.</summary>
    [Fact]
    public void What_comes_without_a_page_has_him_to_itself_too() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("glade");
        place.Enter("scenes/Glade");
        var moment = place.System<RightMomentSystem>();
        moment.Introduced();
        place.Wait(145);
        // isSoon shortens the pause: such a thing must wait at 145 but may come at 155, while
        // others are still refused then and let in at 145 + 10 + 90 = 245.
        Assert.False(moment.MayTeach("next", isSoon: true));
        place.Wait(10);
        Assert.Equal((false, true), (moment.MayTeach("next"), moment.MayTeach("small", isSoon: true)));
        place.Wait(90);
        Assert.True(moment.MayTeach("next"));

        // Taught begins a new and longer pause. Counted from here, a small thing may come at 155;
        // another one is still refused at 155 + 435 = 590 and let in at 605.
        moment.Taught("next");
        place.Wait(155);
        Assert.Equal((false, true), (moment.MayTeach("another"), moment.MayTeach("small", isSoon: true)));
        place.Wait(435);
        Assert.False(moment.MayTeach("another"));
        place.Wait(15);
        Assert.True(moment.MayTeach("another")); // or whoever plays an hour never meets the last ones
    });

    /// <summary>
    /// Sets the flag of each HudButton, as if he had met them, so that no introduction comes
    /// between the steps of a test. It has the shape that Beginning.With takes.
    /// </summary>
    static void MeetAll(GameData data)
    {
        foreach (var button in Enum.GetValues<HudButton>()) data.Properties.SetBool(NewButtons.MarkOf(button).Name, true);
    }
}
