using System.Numerics;
using Grellix.Game;
using Grellix.Tests;

namespace Grellix.Playtest;

/// <summary>Brings the creature past everything, and ends the script if something hides it.</summary>
/// <param name="game">Played by hand.</param>
/// <param name="pictureOf">The file for a picture of that name.</param>
/// <param name="report">What was seen on each stretch is written there.</param>
sealed class SightWalk(GameInWindow game, Func<string, string> pictureOf, string report)
{
    /// <summary>A house fades only once it hides most of the body, or a part of the face.</summary>
    const float EnoughBody = 0.5f, EnoughEyes = 0.9f;

    /// <summary>Share of the body that the eyes take, seen from before. A smaller one is the rim of an eye that looks away.</summary>
    const float LeastFace = 0.05f;

    const int StepsPerLook = 4, MostPictures = 40, LongestFilm = 15;

    /// <summary>So long a thing needs until one sees through it. Nobody can know before where somebody runs who has only just started or turned.</summary>
    const int StepsOfSurprise = 8;

    /// <summary>Stops that are farther from each other lie in two places.</summary>
    const float Apart = 90;

    readonly List<string> hidden = [], pictures = [];
    readonly Queue<Vector3> way = [];
    int looks, surprises;
    string stretch = "";

    /// <summary>Stands at all these places.</summary>
    public void Stand(IEnumerable<Vector3> stops)
    {
        RoundWalk.KnowAllUnits();
        foreach (var stop in stops)
        {
            RoundWalk.Stand(stop);
            game.Wait(0.5);
            var seen = game.SeeCreature();
            for (var i = 0; i < LongestFilm && (seen.Body == 0 || World.Default.System<StepAsideSystem>() is { IsPosing: true }); i++) // the view is with something else
            {
                game.Wait(1);
                seen = game.SeeCreature();
            }

            looks++;
            if (IsHidden(seen)) Note(seen, stop);
        }

        End();
    }

    /// <summary>Runs by keys from stop to stop of each stretch.</summary>
    public void Run(IEnumerable<(string Name, List<Vector3> Stops)> stretches)
    {
        RoundWalk.KnowAllUnits();
        foreach (var (name, stops) in stretches)
        {
            var (looksBefore, hiddenBefore, surprisesBefore) = (looks, hidden.Count, surprises);
            stretch = $"{name}, ";
            Vector3? last = null;
            foreach (var stop in stops)
            {
                if (last is not { } from || Vector3.Distance(from, stop) > Apart)
                {
                    RoundWalk.Stand(stop);
                    game.Wait(1.2);
                    way.Clear();
                }

                game.Stepped += Look;
                new Walk(game, byKeys: true).Lead(Targets.ObjectOf("Player").Transform, () => stop, 8);
                game.Stepped -= Look;
                last = Targets.ObjectOf("Player").Transform.Position;
            }

            File.AppendAllText(report, $"{name}: {looks - looksBefore} looks, hidden in {hidden.Count - hiddenBefore}, and in {surprises - surprisesBefore} as he had just started or turned\n");
        }

        End();
    }

    void Look()
    {
        RenderWorld.Current.Update(); // as each frame that is drawn does
        var place = Targets.ObjectOf("Player").Transform.Position;
        way.Enqueue(place);
        if (way.Count > StepsOfSurprise + 2) way.Dequeue();
        if (game.Steps % StepsPerLook > 0) return;

        var seen = game.SeeCreature();
        if (seen.Body == 0) return; // the view is with something else
        looks++;
        if (!IsHidden(seen)) return;
        if (IsSurprise()) surprises++;
        else Note(seen, place);
    }

    /// <summary>Whether he ran elsewhere a moment ago, or stood. Who stops isn't excused.</summary>
    bool IsSurprise()
    {
        if (way.Count < StepsOfSurprise + 2) return true;
        var places = way.ToArray();
        var (before, now) = (places[1] - places[0], places[^1] - places[^2]);
        return now.Length() > before.Length() / 2 && Vector3.Distance(before, now) > now.Length() / 3;
    }

    static bool IsHidden(Sight.Seen seen) => seen.Body < EnoughBody || (seen.Eyes < EnoughEyes && seen.Face > LeastFace);

    void Note(Sight.Seen seen, Vector3 place)
    {
        hidden.Add($"{stretch}at {place.X:0} {place.Z:0}: {seen.Body:0%} of the body, {seen.Eyes:0%} of the eyes");
        if (pictures.Count == MostPictures) return;
        pictures.Add(pictureOf($"hidden {pictures.Count}"));
        game.Save(pictures[^1]);
    }

    void End()
    {
        ContactSheet.Join(pictures, pictureOf("hidden"));
        if (looks == 0 || hidden.Count > 0) throw new PlaytestException($"In {hidden.Count} of {looks} looks the creature is hidden:\n{string.Join('\n', hidden)}");
    }
}
