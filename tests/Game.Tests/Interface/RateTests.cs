/*
 * Starts the rating flow twice in one game: before a sale, when "5 stars" may not be found, and
 * after NoteSale, when it must be found exactly if services.json names a store page. The tapped
 * answer is then read back from the saved "store" entry, and no input block may be left behind.
 */
namespace Grellix.Game.Tests;

public class RateTests
{
    /// <summary>With a page that says who asks for what. Nobody is asked for something that leads nowhere.</summary>
    [Theory]
    [InlineData(false, "", 0, 0, false)]
    [InlineData(true, "×", 0, 1, false)]
    [InlineData(true, "3 stars", 3, 0, true)]
    [InlineData(true, "5 stars", 5, 0, true)]
    public void A_rating_is_asked_after_a_sale_and_frees_the_hand(bool hasPage, string answer, int stars, int showings, bool isRated) => WholeGame.Play([game =>
    {
        // With a page configured, the sale is the only thing that differs between the two flows,
        // so long playtime alone does not bring the question.
        using (game.App.UserDataService.Root.BeginTransactionScope()) game.Data.Playtime.Minutes.Value = 180;
        game.Get<World>().InitiateFlow(new RateFlow()).Forget();
        TestInterface.Turn(60);
        Assert.Null(ScreenLayers.Find("5 stars"));

        game.Get<RatesModel>().NoteSale();
        game.Get<World>().InitiateFlow(new RateFlow()).Forget();
        TestInterface.Turn(60);
        Assert.Equal(hasPage, ScreenLayers.Find("5 stars") is not null);
        if (!hasPage) return;

        TestInterface.Tap(answer);
        TestInterface.Turn(60);
        var saved = game.Data.Rates.Get("store");
        // "×" leaves the rate at 0 and counts one showing; stars are saved as tapped and count
        // none.
        Assert.Equal((stars, showings, isRated), (saved.Rate.Value, saved.ShowTimes.Value, saved.Rated.Value));
        Assert.Equal(0, game.Get<World>().Filter.With<BlockUserInputMarker>().Build().Count);
        Assert.False(game.Get<RatesModel>().Get("store").NeedToShow);
    }], prepare: folder =>
    {
        if (hasPage) File.WriteAllText(Path.Combine(folder, "services.json"), """{ "configuration": { "gameServices": { "storePageUrl": "http://not-opened" } } }""");
    }, content: "");
}
