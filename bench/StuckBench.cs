/*
 * Steers the hero from a kept game in random directions and prints how often he stands still
 * although the ground goes on ahead. Each of 1,200 tries holds one direction for 90 frames.
 * Nothing is held to a limit here.
 */
using System.Numerics;
namespace Grellix.Bench;
static class StuckBench
{
    public static void Run()
    {
        using var place = new PlayedPlace(savedGame: new Beginning(KeptGame.Read("Steps")).Save());
        var hero = place.App.Get<HeroesModel>().LocationPlayer;
        place.Enter("scenes/Main");
        place.Turn(3);
        // A fixed seed gives the same directions in each run, so that two runs can be compared.
        var random = new Random(5);
        var (tries, stuck, lost, moves) = (0, 0, 0.0, 0.0);
        // The order has to match dir below, in steps of 45 degrees: 0 is Right and (1, 0, 0), 2 is
        // Up and (0, 0, 1).
        var keys = new KeyCode[][] { [KeyCode.Right], [KeyCode.Right, KeyCode.Up], [KeyCode.Up], [KeyCode.Up, KeyCode.Left], [KeyCode.Left], [KeyCode.Left, KeyCode.Down], [KeyCode.Down], [KeyCode.Down, KeyCode.Right] };
        var path = new GroundPath();
        var frames = 0;
        var spots = new List<string>();
        while (tries < 1200)
        {
            var way = random.Next(8);
            var dir = new Vector3(MathF.Cos(way * MathF.PI / 4), 0, MathF.Sin(way * MathF.PI / 4));
            place.Hold(keys[way]);
            tries++;
            // 0 until he first stands still, then 1 if he is stuck, or -1 if the way is really
            // closed, which ends the judging of this try. So a try counts as stuck once at most,
            // and its further frames without a step go to lost.
            var still = 0;
            for (var i = 0; i < 90; i++)
            {
                var from = hero.Position;
                place.Turn();
                frames++;
                var gone = Vector3.Distance(from, hero.Position);
                moves += gone;
                if (gone > 0.1f || still < 0) continue;
                if (still == 0)
                {
                    still = -1;
                    // Looks 3 to 12 ahead for open ground. The path there must be shorter than 1.6
                    // times the straight line, 4.8 for 3, so a long way round an obstacle doesn't
                    // count.
                    for (var far = 3f; far <= 12; far += 1.5f)
                        if (place.World.Ground.Nearest(hero.Position + dir * far, 0.5f, out var open) && place.World.Ground.Path(hero.Position, open, path) && path.Length < far * 1.6f)
                        {
                            still = 1;
                            stuck++;
                            spots.Add($"{hero.Position.X:0},{hero.Position.Z:0}");
                            break;
                        }
                }
                else lost++;
            }
        }

        Console.WriteLine(string.Join(" ", spots.Take(30)));
        Console.WriteLine($"lost frames {lost} of {frames}");
        Console.WriteLine($"{tries} half seconds: {stuck} without a step, though a few steps ahead the ground goes on; {moves / tries:0.0} steps each");
    }
}
