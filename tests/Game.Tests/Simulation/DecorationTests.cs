namespace Grellix.Game.Tests;

public class DecorationTests
{
    [Fact]
    public void A_decoration_hangs_where_its_type_belongs_while_it_is_chosen() => OwnThread.Run(static () =>
    {
        using var place = new PlayedPlace();
        place.Enter("scenes/Main");
        place.Turn(3);
        Assert.Null(Scenes.Find("Weathercock"));

        place.App.Execute(new OpenDecorationDropCommand(Drop.Int("decor", "weathercock", 1)));
        place.Turn(3);
        Assert.Equal("Top", Scenes.Find("Weathercock")?.Transform.Parent?.Object.Name);

        place.App.Write(static data => data.Decorations.Lookup["weathercock"].IsSelected.Value = false);
        place.Turn(3);
        Assert.Null(Scenes.Find("Weathercock"));
    });
}
