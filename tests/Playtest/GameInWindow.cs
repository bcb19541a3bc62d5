using System.Diagnostics;
using System.Numerics;
using Grellix.Engine.Desktop;
using Grellix.Framework;
using Grellix.Game;

namespace Grellix.Playtest;

/// <summary>The game in its window, moved on in steps of 1/60 second and played by hand.</summary>
sealed class GameInWindow : IDisposable
{
    public const int StepsPerSecond = 60;

    const int MostLoadingSteps = 120 * StepsPerSecond;

    readonly GameWindow window;
    readonly GameBootLoader boot;
    readonly List<string> errors = [];
    readonly IDisposable errorListener;
    readonly bool isShown;
    long lastStep;
    SceneObject? outlines, view;

    /// <param name="script">Says how the game is to be started.</param>
    /// <param name="isShown">Draws each step, no faster than the clock.</param>
    public GameInWindow(ScriptFile script, bool isShown)
    {
        this.isShown = isShown;
        errorListener = Log.Listen(entry =>
        {
            if (entry.Level != LogLevel.Error) return;
            lock (errors) errors.Add($"{entry.Message}\n{entry.Exception}".TrimEnd());
        });
        window = new GameWindow(Host.Product, script.Size, isShown ? GraphicsCheck.Start().Result : Graphics.Software) { IsDrawing = isShown };
        if (script.HasSound) Recording = new Recording();
        window.Show(); // the hand looks for it
        Hand = new Hand(window);
        DebugConsole.IsEnabled = script.HasConsole;
        Chance.Seed(script.Seed);
        boot = new GameBootLoader { ContentFolders = script.Content is null ? [Assets.HomeFolder] : [Assets.HomeFolder, script.Content], LaunchAddress = script.Link };
        DebugConsole.AddButton(boot.Lifetime, "Fail half-way", FailHalfWay);
    }

    public Hand Hand { get; }

    /// <summary>None if the script doesn't listen.</summary>
    public Recording? Recording { get; }

    public int Steps { get; private set; }

    public event Action? Stepped;

    /// <summary>It has ended by itself.</summary>
    public bool IsClosing => window.IsClosing;

    public bool HasErrors
    {
        get
        {
            lock (errors) return errors.Count > 0;
        }
    }

    /// <summary>Waits until the place can be played, or until the game asks or tells something before.</summary>
    public void Start()
    {
        var isReady = boot.Boot();
        while (!isReady.IsCompleted && ProgramPanels.Open is null)
        {
            if (Steps > MostLoadingSteps) throw new PlaytestException("The game doesn't get ready");
            Step();
        }
    }

    /// <summary>The errors in the log since the last call.</summary>
    public List<string> TakeErrors()
    {
        lock (errors)
        {
            var taken = errors.ToList();
            errors.Clear();
            return taken;
        }
    }

    public void Step()
    {
        if (isShown)
        {
            var early = 1000.0 / StepsPerSecond - Stopwatch.GetElapsedTime(lastStep).TotalMilliseconds;
            if (early > 0) Thread.Sleep((int)early);
            lastStep = Stopwatch.GetTimestamp();
        }

        window.Turn(1.0 / StepsPerSecond);
        Recording?.Step();
        Steps++;
        Stepped?.Invoke();
    }

    public void Wait(double seconds)
    {
        for (var i = (int)Math.Ceiling(seconds * StepsPerSecond); i > 0; i--) Step();
    }

    public void Drag(Vector2 from, Vector2 to, double seconds)
    {
        Hand.MoveTo(from);
        Hand.Press();
        Step();
        var steps = Math.Max((int)(seconds * StepsPerSecond), 1);
        for (var i = 1; i <= steps; i++)
        {
            Hand.MoveTo(Vector2.Lerp(from, to, (float)i / steps));
            Step();
        }

        Hand.Release();
        Step();
    }

    /// <summary>A click that is over before the next frame.</summary>
    public void Click(Vector2 point)
    {
        Hand.MoveTo(point);
        Hand.Click();
        Wait(0.1);
    }

    public void Hold(KeyCode key, double seconds)
    {
        Hand.KeyDown(key);
        Wait(seconds);
        Hand.KeyUp(key);
        Step();
    }

    public void Save(string picture) => window.SavePicture(picture);

    public void SaveBuildings(string file) => Gallery.SaveBuildings(window, file);

    public void SaveLevels(string file) => Gallery.SaveLevels(window, file);

    public void SaveAnimals(string file) => Gallery.SaveAnimals(window, file);

    /// <summary>How much of the player's creature is seen behind what stands before it.</summary>
    public Sight.Seen SeeCreature() => Sight.Measure(window);

    /// <summary>Draws walkable ground, colliders and paths over the place.</summary>
    public void ShowOutlines(bool shown)
    {
        outlines?.Destroy();
        outlines = null;
        if (!shown) return;
        outlines = new SceneObject("Outlines");
        outlines.Add<WorldOutlines>();
    }

    /// <summary>Shows another part of the place as if the creature stood there. Nothing: back to the creature.</summary>
    public void LookAt(Vector3? place)
    {
        view?.Destroy();
        view = null;
        if (place is not { } middle || VirtualCamera.Current is not { } usual) return;
        view = new SceneObject("View") { Transform = { Rotation = usual.Transform.Rotation, Position = middle + usual.followOffset } };
        view.Add<VirtualCamera>();
    }

    /// <summary>Closes the window, as a player does, and lets the game end.</summary>
    public void Close()
    {
        Hand.Close();
        WindowEvents.Quit();
    }

    public void Dispose()
    {
        Hand.Dispose();
        boot.Dispose();
        window.Dispose();
        errorListener.Dispose();
    }

    /// <summary>What a handler with a mistake does: it writes, then it fails.</summary>
    static void FailHalfWay()
    {
        var batch = new BatchCommand();
        batch.Add(new SetIntGamePropertyCommand("Playtest", 1));
        batch.Add(new CommandWithoutHandler());
        World.Default.Execute(batch);
    }

    readonly record struct CommandWithoutHandler : ICommand;
}
