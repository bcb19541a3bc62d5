namespace Grellix.Game.Tests;

public class ContentTests
{
    [Fact]
    public void The_content_of_the_game_is_sound() => OwnThread.Run(() =>
    {
        Assets.Open(Path.Combine(FindRepository(AppContext.BaseDirectory), "content"));
        Assert.Empty(ContentCheck.Run());
    });

    static string FindRepository(string folder) =>
        File.Exists(Path.Combine(folder, "Grellix.slnx")) ? folder : FindRepository(Path.GetDirectoryName(folder)!);
}
