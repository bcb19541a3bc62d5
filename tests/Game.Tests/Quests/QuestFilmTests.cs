/*
 * Plays the rocket film in a whole game, undisturbed or with one hindrance, and expects the same
 * end for both: the quest marked as shown, the camera back on the player and no flow left running.
 * The beginning takes a quest that is done and clears its QuestAnimationFinished, so the film
 * starts without a command. The word in film only selects branches, and "whole" matches none of
 * them.
 */
namespace Grellix.Game.Tests;

/// <summary>The film with which the rocket is mended. Whoever quit during it sees it at the next start.</summary>
public class QuestFilmTests
{
    [Theory]
    [InlineData("whole")]
    [InlineData("the traveller is stuck")]
    [InlineData("nothing plays")]
    [InlineData("he taps")]
    public void However_the_film_goes_it_ends_and_is_not_shown_again(string film) => WholeGame.Play([game =>
    {
        var quest = game.Get<QuestsModel>().Get("Quest_Rocket_Main");
        Turn(0.1);
        if (film == "the traveller is stuck") Scenes.Find("Way of the traveller")!.Get<NavAgent>()!.speed = 0;
        if (film == "nothing plays") Scenes.Find("Flight")!.Get<SequencePlayer>()!.Enabled = false;
        Turn(3);
        Assert.Equal("Film", VirtualCamera.Current!.Object.Name);
        Assert.False(quest.IsAnimationFinished);
        if (film == "he taps")
        {
            while (game.App.Navigator!.Count == 1) Frame.Turn(1 / 60d);
            game.App.Navigator.Pop();
            Turn(3);
            Assert.True(quest.IsAnimationFinished);
        }

        // With the 3 seconds above, a disabled player gets 41 seconds to end and the others 27.
        Turn(film == "nothing plays" ? 38 : 24);
        Assert.True(quest.IsAnimationFinished);
        Assert.Equal("PlayerView", VirtualCamera.Current!.Object.Name);
        Assert.Null(Scenes.Find("Traveller"));
        Assert.Empty(game.App.FlowRunners);
    }], content: "", beginning: new Beginning().After("Quest_Rocket_Main").With(static data => data.Quests.Lookup.GetOrCreate("Quest_Rocket_Main", out _).QuestAnimationFinished.Value = false));

    static void Turn(double seconds)
    {
        for (var i = 0; i < seconds * 60; i++) Frame.Turn(1 / 60d);
    }
}
