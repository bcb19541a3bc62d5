/*
 * Enters a scene that lacks what a place needs and checks that each gap is named in some message
 * of the log, which is captured from before the entry.
 */
namespace Grellix.Game.Tests;

public class PlaceErrorTests
{
    [Fact]
    public void A_place_says_what_it_lacks() => OwnThread.Run(() =>
    {
        using var log = new LogCapture();
        using var place = new PlayedPlace("lacking");
        place.Enter("scenes/Lacking");
        string[] parts = ["Lacking.xml:3: There is no element 'WalkerProvider'", "no ground", "no main camera", "no view of the player"];
        Assert.All(parts, part => Assert.Contains(log.Messages, message => message.Contains(part)));
    });
}
