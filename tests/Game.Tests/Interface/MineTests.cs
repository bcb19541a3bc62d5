/*
 * Checks mines from the load that is put in to the gems that are collected, and with them the
 * popups, offers and news of the buildings around. Some tests build a PlayedPlace and send
 * commands to its app; others play a whole game that begins at the ice works and tap on its page.
 * Hours pass by setting Clock.UtcNow forward, after which some frames must be turned before the
 * game has noticed and the result can be read.
 */
using Grellix.Framework.Tests;

namespace Grellix.Game.Tests;

public class MineTests
{
    /// <summary>The ice works take 3,000 Snowflakes.</summary>
    [Theory]
    [InlineData(1500, false, null, 1500)]
    [InlineData(1499, false, "Start with this little", 1499)]
    [InlineData(1499, false, "Back, I’ll bring more", 0)]
    [InlineData(1499, true, null, 750)]
    [InlineData(9000, true, null, 1500)]
    public void With_less_than_half_a_load_the_player_is_asked_unless_he_keeps_half(int held, bool takesHalf, string? answer, int invested) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("workshops");
        var app = place.App;
        var screen = new TestInterface(app.App, app.Get);
        app.Write(data => data.Currencies.Get("SnowFlake").Amount.Value = held);
        // Half means half of a full load, 1,500 of 3,000, or half of what he holds if that is less
        // than a load: 9,000 gives 1,500, while 1,499 gives 749.5, rounded up to 750.
        var flow = app.App.FlowContext.InitiateFlow(new StartMineFlow("ice_works", takesHalf));
        TestInterface.Turn(30);
        // The question lies as a second page on the first one.
        Assert.Equal(answer is null ? 1 : 2, screen.Navigator.Count);
        // Going back is refused with and without the question, so the question has to be answered
        // by one of its buttons.
        Assert.False(screen.Navigator.Back());
        if (answer is not null) TestInterface.Tap(answer);
        TestInterface.Turn(30);

        var mine = app.Get<MinesModel>().Get("ice_works");
        // The flow ends normally also if he declines; only the investment tells the difference.
        Assert.True(flow.IsCompletedSuccessfully);
        // What wasn't invested must still be in the purse: 9,000 with half a load leaves 7,500,
        // and after "Back" all 1,499 are there and the mine stands still.
        Assert.Equal((invested > 0, invested, held - invested), (mine.IsStarted, mine.Data.Investment.Value, app.Data.Currencies.Get("SnowFlake").Amount.Value.Value));
    });

    /// <summary>Wherever the game is killed, the load is in the purse, in the mine, on the way as a reward, or with the player.</summary>
    [Fact]
    public void A_load_is_neither_lost_nor_paid_twice() => OwnThread.Run(() =>
    {
        byte[]? saved = null;
        // The steps follow the way of one load and depend on their order: fill the purse, start
        // the mine, wait, collect, open the reward.
        foreach (var step in new Action<PlayedPlace>[]
        {
            static place => place.App.Write(static data => data.Currencies.Get("SnowFlake").Amount.Value = 3000),
            static place => place.App.Execute(new StartMineCommand("ice_works")),
            static place => Clock.UtcNow = Clock.UtcNow.AddHours(3),
            static place => place.App.Execute(new CollectMinesCommand("ice_works")),
            static place => place.App.Execute(new OpenDropCommand(place.App.Data.Drops.First.Guid)),
        })
        {
            // A new place for each step, disposed at the end of the pass, so that nothing but the
            // saved bytes gets from one step to the next. The first pass has none and begins a new
            // game.
            using var place = new PlayedPlace("workshops", savedGame: saved);
            place.Turn(2);
            step(place);
            // What the step has set off must be through before the game is saved.
            place.Turn(2);
            saved = place.Save();
            var (data, mine) = (place.App.Data, place.App.Get<MinesModel>().Get("ice_works"));
            // First is only read if a drop is there; otherwise the reward counts as zero.
            var drops = data.Drops.IsEmpty ? BigDouble.Zero : data.Drops.First.Drop.BigDoubleAmount;
            // One Snowflake becomes one WinterGem_1, so the four places can be added up and must
            // give 3,000 after each step. The investment counts only while the mine is started, as
            // its number might otherwise be added to the reward that came from it.
            Assert.Equal(3000, data.Currencies.Get("SnowFlake").Amount.Value + (mine.IsStarted ? mine.Data.Investment.Value : 0) + drops + data.Currencies.Get("WinterGem_1").Amount.Value);
        }
    });

    /// <summary>He has just seen what it is, and how much.</summary>
    [Fact]
    public void What_a_mine_has_made_is_collected_with_one_tap() => WholeGame.Play([static game =>
    {
        Start(game);
        Clock.UtcNow = Clock.UtcNow.AddHours(3);
        Turn(1);
        TestInterface.Tap("Collect");
        Turn(3);
        Assert.Null(ScreenLayers.Find("Collect"));
        // 500 owned before and 3,000 made. The gems are in the purse without any reward having to
        // be opened.
        Assert.Equal(3500, game.Get<CurrenciesModel>().Get("WinterGem_1").Amount);
    }], content: "", beginning: AtTheIceWorks);

    /// <summary>The two hours cost 24 Gems. However many he has, one tap takes none.</summary>
    [Theory]
    [InlineData(100)]
    [InlineData(2000)]
    public void Gems_for_a_skip_are_asked_for(int gems) => WholeGame.Play([game =>
    {
        var owned = game.Get<CurrenciesModel>().Get("HardCurrency");
        // The scope covers just this one write and is closed before Start runs its own command in
        // a transaction.
        using (game.App.UserDataService.Root.BeginTransactionScope()) owned.Data.Amount.Value = gems;
        Start(game);
        TestInterface.Tap("Skip");
        Turn(1);
        // The first tap only asks: the sum is untouched, be it 100 or 2,000.
        Assert.Equal((true, gems), (ScreenLayers.Find("Spend Gems?") is not null, owned.Amount));
        TestInterface.Tap("Yes");
        Turn(1);
        // After "Yes" 100 become 76 and 2,000 become 1,976, and the mine is full at once.
        Assert.Equal((gems - 24, true), (owned.Amount, game.Get<MinesModel>().Get("ice_works").IsFull));
    }], content: "", beginning: AtTheIceWorks);

    /// <summary>A reward that waits would be offered before a skip.</summary>
    static Beginning AtTheIceWorks => new Beginning().After("Quest_23").With("ice_works", 1).Owning(500, "WinterGem_1").Owning(3000, "SnowFlake");

    /// <summary>
    /// Leaves the page of the ice works open with the mine running, which the taps on "Collect" and
    /// "Skip" need. The mine is started before the page is opened, and the second at the end lets
    /// the page appear.
    /// </summary>
    static void Start(WholeGame game)
    {
        Turn(1);
        game.App.ExecuteWithTransaction(new StartMineCommand("ice_works"));
        game.App.FlowContext.InitiateFlow(new OpenConstructionFlow("ice_works")).Forget();
        Turn(1);
    }

    /// <summary>
    /// Turns seconds into frames, 60 for each, and cuts off what is less than a frame.
    /// </summary>
    static void Turn(double seconds) => TestInterface.Turn((int)(seconds * 60));

    /// <summary>The pond has none, the ice works multiply a load, silver comes sooner or is doubled.</summary>
    [Theory]
    [InlineData("pond", 60, "")]
    [InlineData("ice_works", 60, "")]
    [InlineData("silver", 60, "ResourceType=time ResourceAmount=300")]
    [InlineData("silver", 600, "ResourceType=Metall2 ResourceAmount=100")]
    public void Only_videos_that_are_offered_are_reported(string mine, int seconds, string expected) => OwnThread.Run(() =>
    {
        var sent = new SentEvents();
        // The recorder is provided during set-up, so that the app has it before anything is
        // reported.
        using var place = new PlayedPlace("workshops", setUp: app => app.Provide<IAnalytics>(sent.Analytics));
        var screen = new TestInterface(place.App.App, place.App.Get);
        place.App.Execute(new UpgradeConstructionFreeCommand("ice_works", 1));
        // The time since the start decides which video silver offers: time after 60 seconds,
        // Metall2 after 600.
        Clock.UtcNow = Clock.UtcNow.AddSeconds(seconds);
        place.Turn(2);
        screen.Show<MinesState>(new MinesWidget(mine));
        TestInterface.Turn(2);
        // Keeps the lines of this one event without their name. An empty string means that none
        // was sent, and two would be joined by " | " and fail as well.
        Assert.Equal(expected, string.Join(" | ", sent.All.Where(static line => line.StartsWith("chest_appear")).Select(static line => line["chest_appear ".Length..])));
    });

    [Fact]
    public void A_row_that_appears_leaves_the_others_as_they_are() => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("workshops");
        var screen = new TestInterface(place.App.App, place.App.Get);
        var opened = 0;
        // Subscribed before the page is shown, or the first two events would be missed. They come
        // in batches, so their number is added, not one for each call.
        place.World.Events<ConstructionOpenedEvent>().Subscribe(place.App.Lifetime, events => opened += events.Length);
        screen.Show<ConstructionContentState>(new ConstructionContentWidget("black_market", null));
        TestInterface.Turn(2);
        Assert.Equal(2, opened); // by the body and by its level panel

        place.App.Execute(new UpgradeConstructionFreeCommand("black_market", 1)); // brings one more upgrade
        TestInterface.Turn(2);
        // Rows built anew would raise the event again, so an unchanged count shows that they were
        // left alone.
        Assert.Equal(2, opened);
    });

    /// <summary>A running mine changes every frame, but hardly anything of it can be seen.</summary>
    /// <summary>What ended while the game was closed is no news.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_level_of_research_is_told(bool wasClosed) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("workshops");
        var (app, told) = (place.App, new List<string>());
        // Entered before the research starts, the game sees it end; entered only after the four
        // minutes, it finds it finished.
        if (!wasClosed) place.Enter("scenes/Workshops");
        app.Execute(new UpgradeConstructionFreeCommand("laboratory", 1));
        app.Write(data => data.Currencies.Get("CaveBlackElixir").Amount.Value = 1000);
        // The laboratory has just got its level, so the speeds are worked out anew before research
        // is started.
        foreach (var construction in app.Get<ConstructionsModel>().AllValues) construction.RecalculateInvestigationSpeed();
        app.Execute(new StartInvestigationCommand("firm_grip", GoesFirst: true));
        World.Default.Events<UINotificationMessageEventData>().Subscribe(Lifetime.Eternal, lines =>
        {
            foreach (var line in lines) told.Add(line.messageKey);
        });
        if (!wasClosed) place.Turn(3);
        Clock.UtcNow = Clock.UtcNow.AddMinutes(4);
        if (wasClosed) place.Enter("scenes/Workshops");
        place.Turn(5);
        // The level is reached either way; only the message depends on whether the game was open.
        Assert.Equal(1, app.Get<InvestigationsModel>().Get("firm_grip").FirstUpgradeModel.Lvl);
        Assert.Equal(wasClosed ? 0 : 1, told.Count(static key => key == UiConstants.Messages.RESEARCHED));
    });

    [Theory]
    [InlineData("pond")]
    [InlineData("laboratory")]
    public void An_open_popup_builds_nothing_anew(string building) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("workshops");
        var app = place.App;
        var screen = new TestInterface(app.App, app.Get);
        place.Enter("scenes/Workshops");
        app.Execute(new UpgradeConstructionFreeCommand(building, 1));
        app.Write(data => data.Currencies.Get("CaveBlackElixir").Amount.Value = 1000);
        foreach (var construction in app.Get<ConstructionsModel>().AllValues) construction.RecalculateInvestigationSpeed();
        foreach (var research in new[] { "firm_grip", "quick_quill" }) app.Execute(new StartInvestigationCommand(research));
        screen.Show<ConstructionMenuState>(new ConstructionMenuWidget(building));
        // What is built once, on opening, must be over before the measurement begins.
        TestInterface.Turn(200);
        // These two checks make sure that the popup is really open and research goes on, or a low
        // number would prove nothing.
        Assert.NotNull(ScreenLayers.Find(building == "pond" ? "Collect" : "Stop"));
        Assert.True(app.Get<InvestigationsModel>().Get("firm_grip").TotalProgress > 0);
        // The limit is for the 60 frames together, so building something anew in each of them
        // would go beyond it.
        Assert.InRange(Allocated.By(static () => TestInterface.Turn(60)), 0, 1000); // a text a second
    });
}
