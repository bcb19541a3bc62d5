using System.Globalization;
using System.Numerics;
using Grellix.Domain;
using Grellix.Engine.Templates;
using Grellix.Framework;
using Grellix.Game;
using Grellix.Tests;

namespace Grellix.Playtest;

/// <summary>
/// Taps, drags, steers, closes, resizes and waits by chance, and now and then the game ends or the clock jumps. After each
/// stretch there must be no error, nothing lost, and a way on for the player.
/// </summary>
/// <param name="game">The game.</param>
/// <param name="seed">Of all that is done.</param>
/// <param name="folder">Keeps from one start to the next how long was played.</param>
/// <param name="saved">The game that this start has found.</param>
/// <param name="opened">What leads to the page with which each stretch begins: a "place 20,190" where he stands for it, and what is tapped, the page's own button last.</param>
sealed class WildPlay(GameInWindow game, int seed, string folder, byte[]? saved, string[] opened)
{
    const double SecondsOfStretch = 15, SecondsToGetFree = 60;

    /// <summary>The last things that were done stand in a failure's text.</summary>
    const int Told = 25;

    const string GettingFree = "(get free)";

    /// <summary>Opens what is behind it.</summary>
    const string Menu = "More";

    /// <summary>What a developers' button answers on some planets.</summary>
    const string NoBossFight = "THIS WAVE DOES NOT HAVE A FINAL BOSS FIGHT";

    static readonly KeyCode[] steering = [KeyCode.W, KeyCode.D, KeyCode.S, KeyCode.A, KeyCode.Up, KeyCode.Right, KeyCode.Down, KeyCode.Left];
    static readonly KeyCode[] others = [KeyCode.Space, KeyCode.Enter, KeyCode.Tab, KeyCode.Backspace, KeyCode.E, KeyCode.Q, KeyCode.Digit1, KeyCode.PageDown, KeyCode.Home];
    static readonly string[] jumps = ["1h", "1h", "7h", "1d", "3d", "-1h", "-2d"];

    readonly List<string> done = [];
    Random chance = new(seed);
    Dictionary<string, double> had = [];
    int opens;

    public enum End { Over, Restart, Kill }

    string Notes => Path.Combine(folder, "wild");

    /// <summary>How it ends. After <see cref="End.Restart"/> and <see cref="End.Kill"/> it wants to go on in the next start.</summary>
    public End Play(double seconds)
    {
        var played = 0.0;
        if (File.Exists(Notes))
        {
            var notes = File.ReadAllLines(Notes);
            (played, opens) = (double.Parse(notes[0], CultureInfo.InvariantCulture), int.Parse(notes[1], CultureInfo.InvariantCulture));
            chance = new Random(seed + (int)(played * 1000));
            done.Add($"(started again after {played:0} seconds)");
            if (saved is not null) had = Possessions.In(saved);
            Look(mayBeSpent: false);
        }

        var begin = game.Steps;
        while (Seconds() < seconds)
        {
            Open();
            var stretch = Seconds() + SecondsOfStretch * (0.5 + chance.NextDouble());
            while (Seconds() < stretch && !game.IsClosing) Do(Act);
            if (game.IsClosing) return Leave(End.Restart);
            if (Seconds() > played + SecondsOfStretch && chance.Next(4) == 0) return Leave(chance.Next(3) == 0 ? End.Restart : End.Kill);
            GetFree();
            Look(mayBeSpent: true);
        }

        File.Delete(Notes);
        if (opens == 0 && opened.Count(static target => !IsPlace(target) && target != Menu) == 1) throw Failure($"{opened[^1]} was never there"); // of several that come by chance, none may have come
        return End.Over;

        double Seconds() => played + (double)(game.Steps - begin) / GameInWindow.StepsPerSecond;

        End Leave(End end)
        {
            File.WriteAllLines(Notes, [Seconds().ToString(CultureInfo.InvariantCulture), opens.ToString(CultureInfo.InvariantCulture)]);
            return end;
        }
    }

    void Do(Func<string> act)
    {
        try
        {
            done.Add(act());
        }
        catch (PlaytestException exception)
        {
            throw Failure(exception.Message);
        }

        var errors = game.TakeErrors().Where(static error => error != NoBossFight).ToList();
        if (errors.Count > 0) throw Failure($"The log has errors:\n{string.Join('\n', errors)}");
    }

    /// <summary>What he did to get free says little, so as much stands there of what came before.</summary>
    PlaytestException Failure(string text)
    {
        var before = done.LastIndexOf(GettingFree) is var at and > 0 ? at : done.Count;
        return new($"{text}\nBefore that, one after the other:\n  {string.Join("\n  ", [.. done.Take(before).TakeLast(Told), .. done.Skip(before).TakeLast(Told)])}");
    }

    string Act()
    {
        switch (chance.Next(100))
        {
            case < 45: return Tap(chance.Next(2) == 0 ? RandomControl() : null);
            case < 52:
                var (from, to) = (RandomPoint(), RandomPoint());
                game.Drag(from, to, chance.NextDouble() * 2);
                return $"drag {Text(from)} to {Text(to)}";
            case < 74: return Hold(steering[chance.Next(steering.Length)], 0.2 + chance.NextDouble() * 3);
            case < 81: return Hold(KeyCode.Escape, 0.1);
            case < 84: return Hold(others[chance.Next(others.Length)], 0.1);
            case < 89:
                game.Hand.MoveTo(RandomPoint());
                game.Hand.Scroll(chance.Next(2) == 0 ? 5 : -5);
                game.Step();
                return "scroll";
            case < 90:
                var size = new Vector2(chance.Next(360, 1100), chance.Next(640, 1100));
                game.Hand.Resize(size);
                game.Step();
                return $"size {size.X}x{size.Y}";
            case < 91:
                game.Hand.Minimise();
                game.Wait(chance.Next(3));
                game.Hand.Return();
                return "minimise, return";
            case < 92:
                var jump = jumps[chance.Next(jumps.Length)];
                Clock.UtcNow += Words.Time(jump);
                game.Wait(0.5);
                return $"clock {jump}";
            default:
                var seconds = chance.NextDouble() * 3;
                game.Wait(seconds);
                return $"wait {seconds:0.0}";
        }
    }

    string Tap(Element? control)
    {
        var point = control is null ? RandomPoint() : MiddleOf(control);
        game.Drag(point, point, 0.05 + chance.NextDouble() * 0.2);
        return $"tap {Text(point)}{(control is null ? "" : $" ({control.name})")}";
    }

    string Hold(KeyCode key, double seconds)
    {
        game.Hold(key, seconds);
        return string.Create(CultureInfo.InvariantCulture, $"hold {key} for {seconds:0.0}");
    }

    Vector2 RandomPoint() => new Vector2(chance.NextSingle(), chance.NextSingle()) * ScreenLayers.Size;

    static string Text(Vector2 point) => string.Create(CultureInfo.InvariantCulture, $"{point.X:0},{point.Y:0}");

    /// <summary>Something that takes taps. What stands above the rest is chosen more often.</summary>
    Element? RandomControl()
    {
        var controls = new List<Element>();
        foreach (var layer in ScreenLayers.All.OfType<ElementLayer>()) Gather(layer.Root, controls);
        var place = chance.NextDouble();
        return controls.Count == 0 ? null : controls[^(1 + (int)(controls.Count * place * place))];
    }

    static void Gather(Element element, List<Element> controls)
    {
        if (!element.IsShown || element.Opacity <= 0) return;
        if (element is { IsControl: true, TakesHeldPointer: false } && MiddleOf(element) is var middle && Vector2.Clamp(middle, Vector2.Zero, ScreenLayers.Size) == middle) controls.Add(element);
        foreach (var child in element.children) Gather(child, controls);
    }

    static Vector2 MiddleOf(Element element) => element.ToCanvas(new Vector2(element.Bounds.Width, element.Bounds.Height) / 2);

    /// <summary>Taps the last one that is there, until nothing new is.</summary>
    void Open()
    {
        var data = App.Current!.Container.Get<GameData>();
        if (data is { IsPlayingGalaxySkirmora: false, CurrentLocation.Value: CoreConstants.Locations.MAIN } && Array.Find(opened, IsPlace) is { } place) RoundWalk.Stand(Targets.PlaceOf(place, default)());
        if (opened.Length == 0) return;
        for (var next = 0; next < opened.Length; next++)
        {
            game.Wait(0.5);
            var last = Array.FindLastIndex(opened, static target => !IsPlace(target) && Targets.Find(target) is { } point && Vector2.Clamp(point, Vector2.Zero, ScreenLayers.Size) == point);
            if (last < next) break;
            next = last;
            Do(() =>
            {
                var point = Targets.PointOf(opened[last]);
                game.Drag(point, point, 0.1);
                return $"open {opened[last]}";
            });
        }

        game.Wait(0.5);
        if (App.Current!.Navigator is { Count: > 1 } || data.IsPlayingGalaxySkirmora) opens++;
    }

    static bool IsPlace(string target) => target.StartsWith("place ", StringComparison.Ordinal);

    /// <summary>The creature must be steered again, as soon as somebody wants it: by Escape, or by what the page offers instead.</summary>
    void GetFree()
    {
        done.Add(GettingFree);
        var limit = game.Steps + SecondsToGetFree * GameInWindow.StepsPerSecond;
        while (!CanWalk())
        {
            if (game.IsClosing) return;
            if (game.Steps > limit) throw Failure($"He can't walk, and finds no way out within {SecondsToGetFree} seconds. Open is {App.Current!.Navigator?.Top.Name}");
            var open = App.Current!.Navigator?.Count;
            Do(() => Hold(KeyCode.Escape, 0.1));
            game.Wait(0.5);
            if (App.Current!.Navigator?.Count == open || chance.Next(3) == 0) Do(() => Tap(RandomControl()));
            game.Wait(0.5);
        }
    }

    bool CanWalk()
    {
        if (App.Current!.Navigator is { Count: > 1 } || ProgramPanels.Open is not null) return false;
        for (var i = 0; i < 4; i++)
        {
            var before = Place();
            game.Hold(steering[i], 0.6);
            if (Vector3.Distance(before, Place()) > 1) return true;
        }

        return false;
    }

    static Vector3 Place()
    {
        foreach (var player in World.Default.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build()) return player.Get<PositionComponent>().position;
        return default;
    }

    void Look(bool mayBeSpent)
    {
        var now = Possessions.In(App.Current!.Container.Get<GameData>());
        if (now.FirstOrDefault(static one => !(one.Value >= 0)) is { Key: { } wrong }) throw Failure($"{wrong} is {now[wrong]}");
        var lost = Possessions.Lost(had.Where(one => !mayBeSpent || !Possessions.CanBeSpent(one.Key)).ToDictionary(), now).ToList();
        if (lost.Count > 0) throw Failure($"Something is lost:\n{string.Join('\n', lost)}");
        had = now;
    }
}
