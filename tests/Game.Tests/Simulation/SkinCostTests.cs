/*
 * Measures what each body skin adds to the rendered picture and compares it with the default skin.
 * CostOf puts a skin on the player and calls Look twice, with the skin's scene object shown and
 * then hidden; the difference is the skin's own share. The test holds that share against the plain
 * creature's, in triangles and in calls.
 */
namespace Grellix.Game.Tests;

public class SkinCostTests
{
    /// <summary>A helmet of it is drawn by itself.</summary>
    const int Glass = 1;

    /// <summary>Everybody sees the creature all the time.</summary>
    [Fact]
    public void No_skin_is_dearer_to_draw_than_the_plain_creature() => WholeGame.Play(
        [
            static game =>
            {
                TestInterface.Turn(300); // what has come to rest is merged by now
                var skins = game.Get<HeroSkinsModel>();
                var plain = CostOf(skins.DefaultPlayerBodySkinKey);
                var all = skins.Values.Where(static skin => skin.Type == HeroSkinType.PlayerBody).Select(static skin => (skin.Key, Cost: CostOf(skin.Key))).ToArray();
                Assert.True(all.Length > 5);
                // Triangles get no allowance, but calls get one more: if the plain creature takes
                // 5, a skin may take 6.
                Assert.DoesNotContain(all, skin => skin.Cost.Triangles > plain.Triangles || skin.Cost.Calls > plain.Calls + Glass);
            },
        ],
        content: "");

    static (int Triangles, int Calls) CostOf(string skin)
    {
        World.Default.Execute(new HeroSkinActivationCommand(skin, CoreConstants.Heroes.PLAYER_GUID));
        TestInterface.Turn(90);
        Assert.True(World.Default.Filter.With<PlayerHeroMarker>().With<HeroSkinComponent<HeroSkinBodyKey>>().Build().TryFirst(out var player));
        var dress = player.Get<HeroSkinComponent<HeroSkinBodyKey>>().skinSceneObject;
        var (triangles, calls) = Look();
        dress.Active = false;
        var (others, otherCalls) = Look();
        dress.Active = true;
        return (triangles - others, calls - otherCalls);
    }

    static (int Triangles, int Calls) Look()
    {
        // Update comes first, so that the change of Active just made is in the count.
        RenderWorld.Current.Update();
        var seen = RenderWorld.Current.See(Camera.Main!);
        return (seen.TriangleCount, seen.CallCount);
    }
}
