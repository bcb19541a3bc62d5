/*
 * Holds the button and the page of timed events against the state of the event behind them. Most
 * tests set up a PlayedPlace, change it with commands and Write, turn frames so that the widgets
 * catch up, and then find or tap texts on the screen. One plays the WholeGame, because there a tap
 * has to lead to another page. The last two need no screen: they drive commands and a system by
 * hand and read the models.
 */
using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game.Tests;

public class EventPageTests
{
    const string Feast = "Event_Lantern";

    [Fact]
    public void The_button_follows_the_event_and_costs_nothing_between_two_seconds() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        var feast = place.App.Get<TimedEventsModel>().Get(Feast);
        var list = screen.Show<MainMenuEventButtonState>(new MainMenuEventButtonWidget());
        // Zero before the start gives the later 1 its meaning: the button follows the event
        // without being shown anew.
        Assert.Equal(0, list.AvailableEvents);

        place.App.Execute(new StartEventCommand(Feast));
        place.App.Write(static data => data.Currencies.Get("Event_Light").Amount.Value = 12);
        TestInterface.Turn();
        Assert.Equal(1, list.AvailableEvents);
        Assert.All(["#98", "!"], static text => Assert.NotNull(ScreenLayers.Find(text)));
        // The remaining time is looked up in the element trees, since Texts also yields elements
        // that are hidden at the moment.
        Assert.Contains(ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Texts(layer.Root)), static text => text.Says("2d 11h")); // it is seen while the menu is open

        place.App.Execute(new FinishEventCommand(Feast));
        place.App.Write(data =>
        {
            data.ContextualEventsCompletedCount.Value = 1;
            // The new start lies five hours ahead, which is where "Soon" and the "5 h" in the
            // message below come from.
            feast.Data.StartDate.Value = new GameTime(Clock.UtcNow.AddHours(5));
        });
        TestInterface.Turn();
        Assert.NotNull(ScreenLayers.Find("Soon"));
        var told = new List<string>();
        // Subscribed before the tap, so that its message is caught. Key and arguments are joined
        // into one string, so that a single comparison covers their wording, their order and the
        // number of messages.
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages =>
        {
            foreach (var message in messages) told.Add(string.Join(' ', [message.messageKey, .. message.messageArgs!]));
        });
        TestInterface.Tap("Soon");
        TestInterface.Turn(60);
        // The tap only tells something: the route on top is still the one the button stands on.
        Assert.Equal("test", screen.Navigator.Top.Name);
        Assert.Equal([$"{UiConstants.Messages.EVENT_BEGINS} Lantern Feast 5 h Catch Lamplings in the glowing rings for their Lights. Last prize: 5% more Coins, for good"], told);

        // A hundred frames of 0.001 seconds make a tenth of a second, in which the countdown has
        // no new second to show. A text that is rebuilt each frame would show up here as allocated
        // memory.
        Assert.Equal(0, Allocated.By(static () => Frame.Turn(0.001), rounds: 100));
    });

    /// <summary>What it is about stands on the page.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(100_000, true)]
    public void The_first_tap_on_the_button_shows_rewards_that_wait_or_else_what_the_feast_is(int lights, bool isWaiting) => WholeGame.Play([game =>
    {
        TestInterface.Turn(60);
        World.Default.Execute(new StartEventCommand(Feast));
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Currencies.Get("Event_Light").Amount.Value = lights;
        // The button stands alone on a page named "test", so the name of the top route tells
        // afterwards where the tap has led.
        game.App.FlowContext.RootNavigator.Push(new PageRoute(new RouteSettings("test"), static _ => new TimedEventButtonWidget(Feast)));
        TestInterface.Turn(60);
        TestInterface.Tap("Event button");
        TestInterface.Turn(60);
        Assert.Equal(isWaiting, ScreenLayers.Find("Collect") is not null);
        // Both checks hang on the same flag. With 0 Lights there is no "Collect" and the top route
        // has "info" in its name; with 100,000 it is the other way round.
        Assert.Equal(isWaiting, !game.App.Navigator!.Top.Name.Contains("info", StringComparison.Ordinal));
    }], content: "", beginning: new Beginning(KeptGame.Read("Lagoon")));

    /// <summary>
    /// Goes through the tabs of one open page in turn and then ends the event beneath it. The page
    /// isn't shown a second time, so each change has to reach it while it is open.
    /// </summary>
    [Fact]
    public void The_page_has_a_tab_for_each_thing_and_turns_into_a_word_when_time_is_up() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        place.App.Write(static data => data.ContextualEventsCompletedCount.Value = 1);
        place.App.Execute(new StartEventCommand(Feast));
        place.App.Write(static data => (data.Currencies.Get("Event_Light").Amount.Value, data.Currencies.Get("Event_Wax").Amount.Value) = (35, 40));
        screen.Show<TimedEventMenuState>(new TimedEventMenuWidget(Feast));
        TestInterface.Turn(60);

        TestInterface.Tap("Collect");
        TestInterface.Turn();
        // 35 Lights reach two rewards. One tap must claim both, and the button must go with the
        // last of them.
        Assert.Equal(2, place.App.Get<TimedEventProgressionsModel>().Get("lanterns").ClaimedRewardsCount);
        Assert.Null(ScreenLayers.Find("Collect"));

        TestInterface.Tap("Places");
        TestInterface.Turn();
        // The player's own place, 95, lies outside both listed ranges and so needs a line of its
        // own.
        Assert.All(["Places 54–67", "Places 68–84", "You: place 95"], static text => Assert.NotNull(ScreenLayers.Find(text)));

        TestInterface.Tap("Tent");
        TestInterface.Turn();
        TestInterface.Tap("costButton");
        TestInterface.Turn();
        // The sum over all upgrades of the tent shows that exactly one level was bought, whichever
        // upgrade the tapped button belongs to.
        Assert.Equal(1, place.App.Get<UpgradesModel>().GetUpgradesByConstruction("event_tent").Sum(static upgrade => upgrade.Lvl));

        place.App.Execute(new FinishEventCommand(Feast));
        place.App.Execute(new TimedEventsFetchRemoteStatsDatesCommand());
        TestInterface.Turn();
        Assert.NotNull(ScreenLayers.Find("The feast is over. Your prize comes by letter."));
        Assert.Null(ScreenLayers.Find("Places"));
    });

    /// <summary>He has three of sixteen. The fourth asks for 50.</summary>
    [Fact]
    public void A_long_track_opens_at_the_next_reward() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        place.App.Execute(new StartEventCommand("Event_Housewarming"));
        place.App.Write(static data => data.Currencies.Get("Event_Ribbon").Amount.Value = 30);
        // The rewards are claimed before the page is shown, so the page has to find the right spot
        // on the track when it opens; nothing scrolls it afterwards.
        place.App.Execute(new CollectAllEventProgressRewardsCommand("housewarming"));
        screen.Show<TimedEventMenuState>(new TimedEventMenuWidget("Event_Housewarming"));
        TestInterface.Turn(60);
        // Compares the lower edges of the two texts. A difference outside 0 to 870 means that the
        // reward for 50 is beyond the visible part of the track.
        Assert.InRange(ScreenLayers.Find("50")!.Value.Bottom - ScreenLayers.Find("Show me")!.Value.Bottom, 0, 870); // so high is the track
    });

    /// <summary>It stands at the lower end of the track.</summary>
    [Fact]
    public void A_tap_on_the_first_prize_shows_what_it_is_for() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        place.App.Execute(new StartEventCommand(Feast));
        screen.Show<TimedEventMenuState>(new TimedEventMenuWidget(Feast));
        TestInterface.Turn(60);
        TestInterface.Tap("Tell beside");
        TestInterface.Turn(10);
        // Single also fails when two such texts are shown, so a tap may open only one explanation.
        var about = ScreenLayers.All.OfType<ElementLayer>().SelectMany(static layer => Texts(layer.Root)).Single(static text => text is { name: "About", IsShown: true });
        // Climbs from the text to the Scroll around it. Without one the climb runs past the root
        // and the test fails with an exception.
        var list = about.Parent;
        while (list is not Scroll) list = list!.Parent;
        // The lower edge of the text must lie below the top of the list and at least 60 above its
        // bottom.
        Assert.InRange(about.ToCanvas(new Vector2(0, about.Bounds.Height)).Y, list.ToCanvas(default).Y, list.ToCanvas(new Vector2(0, list.Bounds.Height)).Y - 60); // where its edge is soft, nobody reads
    });

    [Fact]
    public void Whoever_gathers_what_the_page_asks_for_passes_the_rival_that_it_names() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var screen = new TestInterface(place.App.App, place.App.Get);
        var (board, heard) = (place.App.Get<TimedEventLeaderboardsModel>().Get("lantern_board"), new List<string>());
        // Subscribed before the event starts, so that no message is missed. Only the keys are
        // kept, because the texts name a rival who isn't fixed here.
        place.World.Events<UINotificationMessageEventData>().Subscribe(place.App.Lifetime, messages => heard.AddRange(from message in messages.ToArray() select message.messageKey));
        place.App.Execute(new StartEventCommand(Feast));
        Clock.UtcNow = Clock.UtcNow.AddMinutes(100);
        place.App.Write(static data => data.Currencies.Get("Event_Light").Amount.Value = 35);
        screen.Show<TimedEventMenuState>(new TimedEventMenuWidget(Feast));
        TestInterface.Turn(60);
        TestInterface.Tap("Places");
        TestInterface.Turn();

        // A smaller position is a better one, so the rival to pass stands at position - 1. If he
        // has 47, 12 are missing to the player's 35, and the page must name that 12.
        var (before, missing) = (board.PlayerRatingPosition, (int)board.GetPositionRating(board.PlayerRatingPosition - 1) - 35);
        var rival = LocalizationService.Localize($"EVENT_RIVAL_{board.GetRival(before - 1)}");
        Assert.NotNull(ScreenLayers.Find($"{missing} more and you pass {rival}"));
        var news = place.System<MultiprogressHomecomingSystem>();
        // The system runs once before the gain and once after it, so that the change of place
        // falls between two updates.
        news.Update(0);
        place.App.Write(data => data.Currencies.Get("Event_Light").Amount.Value = 35 + missing);
        news.Update(0);
        TestInterface.Turn();
        Assert.True(board.PlayerRatingPosition < before); // perhaps others who had as many, too
        Assert.Contains(UiConstants.Messages.PASSED, heard);
        Assert.Null(ScreenLayers.Find($"{missing} more and you pass {rival}"));
    });

    /// <summary>
    /// Runs the same event twice. Each run leaves currencies and an upgrade behind, without which
    /// the zeros at the start of the second run would prove nothing.
    /// </summary>
    [Fact]
    public void The_second_feast_begins_with_nothing_but_its_spirit() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var (currencies, upgrades) = (place.App.Get<CurrenciesModel>(), place.App.Get<UpgradesModel>());
        foreach (var run in new[] { 1, 2 })
        {
            place.App.Execute(new StartEventCommand(Feast));
            Assert.All(["Event_Light", "Event_Wax"], key => Assert.Equal(BigDouble.Zero, currencies.Get(key).Amount));
            Assert.All(upgrades.GetUpgradesByConstruction("event_tent"), static upgrade => Assert.Equal(0, upgrade.Lvl));
            // No letter in the first run, one in the second: the prize of the first run is handed
            // over by the next start at the latest.
            Assert.Equal(run - 1, place.App.Data.MailBox.Lookup.Count()); // the prize that was still due

            place.App.Write(static data => (data.Currencies.Get("Event_Light").Amount.Value, data.Currencies.Get("Event_Wax").Amount.Value) = (50000, 100));
            place.App.Execute(new UpgradeCommand("Tent_Dusk", "event_tent", false));
            Assert.Equal(1, upgrades.Get("Tent_Dusk").Lvl);
            place.App.Execute(new FinishEventCommand(Feast));
            // Unlike the tent's upgrades this one outlives the event and gains a level with each
            // end: 1, then 2.
            Assert.Equal(run, upgrades.Get("Feast_Spirit").Lvl);
        }
    });

    /// <summary>
    /// Fulfils the two conditions one after the other and updates the system after each. The quest
    /// alone must not start the event; it takes 3600 seconds of playtime as well.
    /// </summary>
    [Fact]
    public void The_Housewarming_begins_after_its_quest_and_an_evening() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        var (housewarming, system) = (place.App.Get<TimedEventsModel>().Get("Event_Housewarming"), place.System<TimedEventsSystem>());
        system.Wake();
        system.Update(0);
        Assert.False(housewarming.IsActive);
        place.App.Execute(new FinishQuestCommand("Quest_22"));
        system.Update(0);
        Assert.False(housewarming.IsActive);
        place.App.Write(static data => data.Playtime.Seconds.Value = 3600);
        system.Update(0);
        Assert.True(housewarming.IsActive);
    });

    /// <summary>Also those that aren't seen now.</summary>
    static IEnumerable<Text> Texts(Element element) => element.children.SelectMany(Texts).Concat(element is Text text ? [text] : []);
}
