using System.Numerics;
using Grellix.Domain;
using Grellix.Framework;
using Grellix.Tests;

namespace Grellix.Playtest;

/// <summary>Plays the lines of a script from one start of the game to its end.</summary>
sealed class ScriptPlayer(ScriptFile script, string folder, bool isShown)
{
    const int Done = 0, Failed = 1;

    /// <summary>How long somebody may take for a way.</summary>
    const double LongestWalk = 90;

    /// <summary>From west and south to east and north.</summary>
    static readonly float[] everywhere = [float.MinValue, float.MinValue, float.MaxValue, float.MaxValue];

    static readonly (Words Words, Action<ScriptPlayer, string[]> Do)[] commands =
    [
        (new("wait SECONDS"), static (player, words) => player.game.Wait(Words.Number(words[0]))),
        (new("until CONDITION within SECONDS"), static (player, words) => player.Await(words[0], Words.Number(words[1]))),
        (new("expect CONDITION"), static (player, words) => player.Expect(words[0])),
        (new("tap TARGET"), static (player, words) => player.game.Drag(Targets.PointOf(words[0]), Targets.PointOf(words[0]), 0.1)),
        (new("click TARGET"), static (player, words) => player.game.Click(Targets.PointOf(words[0]))),
        (new("drag TARGET to TARGET for SECONDS"), static (player, words) => player.game.Drag(Targets.PointOf(words[0]), Targets.PointOf(words[1]), Words.Number(words[2]))),
        (new("scroll TARGET by NOTCHES"), static (player, words) => player.Scroll(words[0], (int)Words.Number(words[1]))),
        (new("hold KEY for SECONDS"), static (player, words) => player.game.Hold(Key(words[0]), Words.Number(words[1]))),
        (new("press all buttons over a page"), static (player, _) => ConsoleHand.PressAll(player.game, isOverPage: true)),
        (new("press all buttons"), static (player, _) => ConsoleHand.PressAll(player.game)),
        (new("press KEY"), static (player, words) => player.game.Hold(Key(words[0]), 0.1)),
        (new("enter TEXT in all variables"), static (player, words) => ConsoleHand.EnterInAll(player.game, words[0])),
        (new("type TEXT"), static (player, words) => player.Type(words[0])),
        (new("walk NAME to TARGET by pointer"), static (player, words) => player.Walk(words[0], words[1], byKeys: false)),
        (new("walk NAME to TARGET by keys"), static (player, words) => player.Walk(words[0], words[1], byKeys: true)),
        (new("stand at EAST NORTH"), static (_, words) => RoundWalk.Stand(new Vector3(Words.Number(words[0]), 0, Words.Number(words[1])))),
        (new("circle BUILDING"), static (player, words) => player.Circle(words[0])),
        (new("see the body from WEST SOUTH to EAST NORTH every METRES"), static (player, words) => player.SightWalk.Stand(Stops([.. words.Select(Words.Number)]))),
        (new("see the body at all buildings from WEST SOUTH to EAST NORTH"), static (player, words) => player.SightWalk.Stand(player.StopsAtBuildings([.. words.Select(Words.Number)]).SelectMany(static stretch => stretch.Stops))),
        (new("see the body at all buildings"), static (player, _) => player.SightWalk.Stand(player.StopsAtBuildings(everywhere).SelectMany(static stretch => stretch.Stops))),
        (new("run round all buildings from WEST SOUTH to EAST NORTH"), static (player, words) => player.SightWalk.Run(player.StopsAtBuildings([.. words.Select(Words.Number)]))),
        (new("run round all buildings"), static (player, _) => player.SightWalk.Run(player.StopsAtBuildings(everywhere))),
        (new("run in rows from WEST SOUTH to EAST NORTH every METRES"), static (player, words) => player.SightWalk.Run(Rows([.. words.Select(Words.Number)]))),
        (new("build all but BUILDING"), static (_, words) => BuildAllBut(words[0])),
        (new("play wildly for SECONDS opening TARGETS"), static (player, words) => player.PlayWildly(Words.Number(words[0]), words[1].Split("; "))),
        (new("play wildly for SECONDS"), static (player, words) => player.PlayWildly(Words.Number(words[0]), [])),
        (new("picture NAME"), static (player, words) => player.Save(words[0])),
        (new("gallery of buildings"), static (player, _) => player.game.SaveBuildings(player.PictureOf("buildings"))),
        (new("gallery of levels"), static (player, _) => player.game.SaveLevels(player.PictureOf("levels"))),
        (new("gallery of animals"), static (player, _) => player.game.SaveAnimals(player.PictureOf("animals"))),
        (new("sound NAME"), static (player, words) => player.SaveSound(words[0])),
        (new("look at EAST NORTH"), static (player, words) => player.game.LookAt(new Vector3(Words.Number(words[0]), 0, Words.Number(words[1])))),
        (new("look back"), static (player, _) => player.game.LookAt(null)),
        (new("outlines on"), static (player, _) => player.game.ShowOutlines(true)),
        (new("outlines off"), static (player, _) => player.game.ShowOutlines(false)),
        (new("size WIDTHxHEIGHT"), static (player, words) => player.game.Hand.Resize(Words.Size($"{words[0]}x{words[1]}"))),
        (new("minimise"), static (player, _) => player.game.Hand.Minimise()),
        (new("return"), static (player, _) => player.game.Hand.Return()),
        (new("clock TIME"), static (_, words) => Clock.UtcNow += Words.Time(words[0])),
        (new("restart"), static (player, _) => player.Restart()),
        (new("kill"), static (player, _) => player.Kill()),
    ];

    /// <summary>Each gives what is wrong, or nothing.</summary>
    static readonly (Words Words, Func<ScriptPlayer, string[], string?> Check)[] conditions =
    [
        (new("NAME FROM to TO dB over NAME"), static (player, words) => player.CheckRise(words[0], words[3], Words.Number(words[1]), Words.Number(words[2]))),
        (new("NAME undistorted"), static (player, words) => player.Recording.IsClean(words[0]) ? null : $"{words[0]} is too loud for the mixer"),
        (new("errors NUMBER"), static (player, words) => player.CheckErrors((int)Words.Number(words[0]))),
        (new("error TEXT"), static (player, words) => player.CheckError(words[0])),
        (new("closed"), static (player, _) => player.game.IsClosing ? null : "the game goes on"),
        (new("NAME moved DISTANCE"), static (player, words) => player.CheckMoved(words[0], Words.Number(words[1]))),
        (new("CURRENCY at least AMOUNT"), static (_, words) => CheckOwned(words[0], Words.Number(words[1]))),
        (new("BUILDING at level NUMBER"), static (_, words) => CheckLevel(words[0], (int)Words.Number(words[1]))),
        (new("at most NUMBER seconds played"), static (player, words) => player.game.Steps <= Words.Number(words[0]) * GameInWindow.StepsPerSecond ? null : $"{player.game.Steps / GameInWindow.StepsPerSecond} seconds were played"),
        (new("no TARGET"), static (_, words) => Targets.Find(words[0]) is null ? null : $"{words[0]} is there"),
        (new("TARGET"), static (_, words) => Targets.Find(words[0]) is null ? $"there is no {words[0]}" : null),
    ];

    readonly Dictionary<string, Vector3> marks = [];
    GameInWindow game = null!;
    byte[]? saved;
    int line;
    bool isOver;

    Recording Recording => game.Recording ?? throw new PlaytestException("The script doesn't begin with 'listen'");

    SightWalk SightWalk => new(game, PictureOf, System.IO.Path.Combine(folder, "seen.txt"));

    public static IEnumerable<string> Forms => [.. commands.Select(static command => command.Words.Form), "", "CONDITION is one of", .. conditions.Select(static condition => condition.Words.Form)];

    /// <summary>The first line that can't be understood, or nothing.</summary>
    public static int? FindMistake(ScriptFile script)
    {
        for (var i = script.Start; i < script.Lines.Length; i++)
            if (!ScriptFile.IsEmpty(script.Lines[i]) && !commands.Any(command => command.Words.Match(script.Lines[i]) is not null))
                return i;
        return null;
    }

    /// <summary>Whether it went well. If the game is to be started once more, <see cref="Progress"/> says so.</summary>
    public int Play(Progress from)
    {
        Clock.UtcNow = from.Clock;
        line = from.Line;
        try
        {
            using (game = new GameInWindow(script, isShown))
            {
                try
                {
                    saved = File.Exists(UserDataStatics.UserDataTempFilePath) ? null : PlayerData.Read(UserDataStatics.UserDataFilePath);
                    game.Start();
                    Check(line);
                    for (; !isOver && line < script.Lines.Length; line++)
                        if (!ScriptFile.IsEmpty(script.Lines[line]))
                            Do(script.Lines[line]);
                    if (!isOver) game.Close();
                    Check(line);
                    return Done;
                }
                catch
                {
                    Save("failed");
                    throw;
                }
            }
        }
        catch (Exception exception)
        {
            var where = line < script.Lines.Length ? $"{script.File}:{line + 1}: {script.Lines[line]}" : $"{script.File}, at the end";
            Console.WriteLine($"{where}\n  {(exception is PlaytestException ? exception.Message : exception)}\n  The picture is {PictureOf("failed")}");
            return Failed;
        }
    }

    void Do(string text)
    {
        foreach (var (words, action) in commands)
        {
            if (words.Match(text) is not { } found) continue;
            if (words.Form is not ("expect CONDITION" or "until CONDITION within SECONDS" or "picture NAME")) Mark();
            action(this, found);
            Check(line + 1);
            return;
        }
    }

    /// <summary>An error in the log ends the script, unless the next line expects some.</summary>
    void Check(int nextLine)
    {
        var next = script.Lines.Skip(nextLine).FirstOrDefault(static line => !ScriptFile.IsEmpty(line));
        if (game.HasErrors && next?.StartsWith("expect error") != true)
            throw new PlaytestException($"The log has errors:\n{string.Join('\n', game.TakeErrors())}");
    }

    void Expect(string condition)
    {
        if (CheckCondition(condition) is { } wrong) throw new PlaytestException($"It isn't so: {wrong}");
    }

    void Await(string condition, double seconds)
    {
        for (var i = seconds * GameInWindow.StepsPerSecond; ; i--)
        {
            if (game.HasErrors || CheckCondition(condition) is not { } wrong) return;
            if (i <= 0) throw new PlaytestException($"It isn't so after {seconds} seconds: {wrong}");
            game.Step();
        }
    }

    string? CheckCondition(string text)
    {
        foreach (var (words, check) in conditions)
            if (words.Match(text) is { } found)
                return check(this, found);
        return null; // the last form takes any text
    }

    string? CheckErrors(int count)
    {
        var errors = game.TakeErrors();
        return errors.Count == count ? null : $"there are {errors.Count}\n{string.Join('\n', errors)}";
    }

    string? CheckError(string text)
    {
        var errors = game.TakeErrors();
        return errors.Any(error => error.Contains(text)) ? null : $"the log says\n{string.Join('\n', errors)}";
    }

    string? CheckMoved(string name, float distance)
    {
        var way = Vector3.Distance(marks[name], Targets.ObjectOf(name, marks[name]).Transform.Position);
        return way >= distance ? null : $"{name} moved {way:0.#}";
    }

    static string? CheckOwned(string key, float least)
    {
        var amount = App.Current!.Container.Get<CurrenciesModel>().Get(key).Amount;
        return amount >= least ? null : $"the player has {amount}";
    }

    static string? CheckLevel(string key, int level)
    {
        var now = App.Current!.Container.Get<ConstructionsModel>().Get(key).Lvl;
        return now == level ? null : $"it is at level {now}";
    }

    string? CheckRise(string sounds, string music, float least, float most)
    {
        var rise = Recording.Rise(sounds, music);
        return rise >= least && rise <= most ? null : $"{sounds} rise {rise:0.0} dB over {music}";
    }

    /// <summary>Notes where those stand whose movement a later line asks for.</summary>
    void Mark()
    {
        foreach (var later in script.Lines.Skip(line))
            if (later.Split(' ') is [_, var name, "moved", ..] && Targets.FindObject(name) is { } one)
                marks[name] = one.Transform.Position;
    }

    void Walk(string name, string target, bool byKeys)
    {
        var walker = Targets.ObjectOf(name).Transform;
        var place = Targets.PlaceOf(target, walker.Position);
        if (!new Walk(game, byKeys).Lead(walker, place, LongestWalk))
            throw new PlaytestException($"{name} stands at {walker.Position:0.#} and hasn't reached {target} at {place():0.#}");
    }

    /// <summary>Shows the creature on all sides of a building, in one picture.</summary>
    void Circle(string building)
    {
        var pictures = new List<string>();
        RoundWalk.KnowAllUnits();
        var place = App.Current!.Container.Get<ConstructionsModel>().Get(building);
        foreach (var stop in StopsRound(place))
        {
            RoundWalk.Stand(stop);
            game.Wait(1.5);
            pictures.Add(PictureOf($"{building} {pictures.Count}"));
            game.Save(pictures[^1]);
        }

        ContactSheet.Join(pictures, PictureOf(building));
    }

    static IEnumerable<Vector3> Stops(float[] area)
    {
        for (var north = area[1]; north <= area[3]; north += area[4])
            for (var east = area[0]; east <= area[2]; east += area[4])
                if (World.Default.Ground.Nearest(new Vector3(east, 0, north), 0.5f, out var stop))
                    yield return stop;
    }

    /// <summary>To and fro.</summary>
    static IEnumerable<(string Name, List<Vector3> Stops)> Rows(float[] area)
    {
        const float step = 20, room = 3;
        var isBack = false;
        for (var north = area[1]; north <= area[3]; north += area[4], isBack = !isBack)
        {
            var row = new List<Vector3>();
            for (var east = area[0]; east <= area[2]; east += step)
                if (World.Default.Ground.Nearest(new Vector3(east, 0, north), room, out var stop)) row.Add(stop);
            if (isBack) row.Reverse();
            if (row.Count > 0) yield return ($"row {north}", row);
        }
    }

    IEnumerable<(string Name, List<Vector3> Stops)> StopsAtBuildings(float[] area)
    {
        var services = App.Current!.Container;
        var place = services.Get<LocationsModel>().Current.Key;
        return services.Get<ConstructionsModel>().AllValues.Where(building => building.IsActive && building.Location == place
            && building.Pos.X >= area[0] && building.Pos.Z >= area[1] && building.Pos.X <= area[2] && building.Pos.Z <= area[3]).Select(building => (building.Key, StopsRound(building)));
    }

    List<Vector3> StopsRound(ConstructionModel building)
    {
        RoundWalk.Stand(building.Pos);
        game.Wait(0.5); // what stands there closes its ground
        return [.. RoundWalk.Stops(building)];
    }

    /// <summary>To their last levels.</summary>
    static void BuildAllBut(string other)
    {
        using (App.Current!.UserDataService.Root.BeginTransactionScope())
            foreach (var building in App.Current.Container.Get<ConstructionsModel>().AllValues)
                if (building.Key != other) building.Data.Lvl.Value = building.MaxLvl;
    }

    void Scroll(string target, int notches)
    {
        game.Hand.MoveTo(Targets.PointOf(target));
        game.Hand.Scroll(notches);
        game.Step();
    }

    void Type(string text)
    {
        game.Hand.Type(text);
        game.Step();
    }

    void Save(string picture) => game.Save(PictureOf(picture));

    void SaveSound(string name) => Recording.Save(name, System.IO.Path.Combine(folder, $"{name}.wav"));

    string PictureOf(string name) => System.IO.Path.Combine(folder, $"{name}.png");

    void PlayWildly(double seconds, string[] opened)
    {
        var end = new WildPlay(game, script.Seed, folder, saved, opened).Play(seconds);
        if (end == WildPlay.End.Over) return;
        line--; // the next start goes on with it
        if (end == WildPlay.End.Kill) Kill();
        else Restart();
    }

    void Restart()
    {
        game.Close();
        GoOnLater();
        isOver = true;
    }

    void Kill()
    {
        GoOnLater();
        System.Diagnostics.Process.GetCurrentProcess().Kill();
    }

    void GoOnLater() => new Progress(line + 1, Clock.UtcNow).Save(folder);

    static KeyCode Key(string name) => Enum.TryParse<KeyCode>(name, out var key) ? key : throw new PlaytestException($"There is no key '{name}'");
}
