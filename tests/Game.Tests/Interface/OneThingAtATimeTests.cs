namespace Grellix.Game.Tests;

/// <summary>What is new comes by itself, says what it is, and leads to its use.</summary>
public class OneThingAtATimeTests
{
    [Fact]
    public void Each_button_has_its_name_beside_it_while_the_menu_is_open() => WholeGame.Play([static _ =>
    {
        var hud = MainMenuWidget.GlobalKey.Current!.Context.Find<IMainMenuContainerState>()!;
        string[] names = ["Quests", "Mailbox", "The jam jar"];
        TestInterface.Turn(60);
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
        foreach (var mark in Enum.GetValues<HudMark>()) hud.Marks.Register(mark, static () => false);
        foreach (var mark in (HudMark[])[HudMark.Gift, HudMark.Cards, HudMark.Letters]) hud.Marks.Register(mark, static () => true);
        foreach (var marked in (HudMark[])[HudMark.Cards, HudMark.Letters, HudMark.Gift, HudMark.Cards])
        {
            hud.Fold(false);
            TestInterface.Turn(2);
            Assert.Equal([marked], Enum.GetValues<HudMark>().Where(hud.Marks.IsMarked));
            hud.Fold(true);
            TestInterface.Turn(2);
        }

        hud.Marks.Register(HudMark.Letters, static () => false); // he has taken that
        Assert.Equal([HudMark.Gift], Enum.GetValues<HudMark>().Where(hud.Marks.IsMarked));
    }], content: "", beginning: new Beginning(KeptGame.Read("Steps")).With(MeetAll));

    /// <summary>The first level costs four scraps and nothing else.</summary>
    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void A_reward_that_makes_a_card_whole_leads_to_it(int scraps, bool leads) => WholeGame.Play([game =>
    {
        World.Default.Execute(new QueueDropCommand(Drop.Int("card", "Card_Catching", scraps), DropSourceType.InGame, "test", "test", false, ScreenType.General));
        TestInterface.Await(leads ? "Use “Firm embrace”!" : "Collect");
        if (!leads) return;
        TestInterface.Tap("Use “Firm embrace”!");
        TestInterface.Turn(90);
        Assert.Equal(("cards_item_menu_Card_Catching", 4), (game.App.Navigator!.Top.Name, game.Get<CardsModel>().Get("Card_Catching").CurrentParts.RoundToIntUnsafe()));
        Assert.True(game.Get<NewButtons>().HasCome(HudButton.Cards));
    }], content: "", beginning: new Beginning().With(static data => data.Properties.SetBool(NewButtons.MarkOf(HudButton.Cards).Name, false)));

    static void MeetAll(GameData data)
    {
        foreach (var button in Enum.GetValues<HudButton>()) data.Properties.SetBool(NewButtons.MarkOf(button).Name, true);
    }
}
