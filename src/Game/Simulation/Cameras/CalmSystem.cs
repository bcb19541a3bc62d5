namespace Grellix.Game;

/// <summary>Knows when something may show itself: the player's hand is free, and he has played a while since the last flight. What answers a tap needn't wait.</summary>
public sealed class CalmSystem(World world, GameData gameData) : GameSystem
{
    const float SecondsBetweenFlights = 20;

    /// <summary>So long after a tap, or after its page has closed, a flight still counts as the answer. Far units need a while to wake.</summary>
    const float SecondsToAnswer = 4;

    /// <summary>Who only changes keys lets go for a moment, too.</summary>
    const float SecondsOfRest = 0.4f;

    /// <summary>Whoever comes back to his game first walks so long, and lets go. Who never does isn't waited for.</summary>
    const float SecondsToArrive = 2, Patience = 8;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<InputComponent>().Build();
    float pause, answer, rest = SecondsOfRest, walked;
    long taps;

    /// <summary>Until then nothing shows itself: the first step is the player's.</summary>
    public bool HasArrived { get; private set; } = true;

    public bool IsHandFree => rest >= SecondsOfRest;

    /// <summary>How long the player has steered nowhere.</summary>
    public float RestSeconds => rest;

    /// <summary>What shows itself now may be what he has tapped for.</summary>
    public bool IsAnswering => answer > 0;

    /// <summary>The view has been his for a while, and he has asked for no flight.</summary>
    public bool HasSettled => HasArrived && pause == 0 && answer == 0;

    /// <summary>What is due but has to wait is asked again as soon as this is true. On a planet it waits until he is home.</summary>
    public bool IsCalm { get; private set; } = true;

    /// <summary>The player has tapped something that may be followed by a flight.</summary>
    public void Answer() => (answer, taps, IsCalm) = (SecondsToAnswer, -1, !gameData.IsPlayingGalaxySkirmora);

    /// <summary>Something has shown itself. The next one waits, unless the player has asked for it.</summary>
    public void HasShown() => pause = answer > 0 ? pause : SecondsBetweenFlights;

    /// <summary>The player comes back to his game.</summary>
    /// <param name="hasArrived">Or he has taken them already.</param>
    public void AwaitSteps(bool hasArrived = false)
    {
        (HasArrived, walked, taps, IsCalm) = (hasArrived, 0, App.Current.Taps, hasArrived && IsCalm);
        world.RequestAppUpdateFlow();
    }

    public override void Update(float dt)
    {
        rest = !players.TryFirst(out var player) || player.Get<InputComponent>().input == default ? rest + dt : 0;
        if (!HasArrived) Arrive(dt);
        if (Showing.IsViewAway) (pause, answer) = (SecondsBetweenFlights, 0);
        else if (App.Current.Navigator is not { Count: > 1 }) (pause, answer) = (MathF.Max(pause - dt, 0), MathF.Max(answer - dt, 0));
        var wasCalm = IsCalm;
        IsCalm = HasArrived && !gameData.IsPlayingGalaxySkirmora && (answer > 0 || pause == 0 && IsHandFree);
        if (IsCalm && !wasCalm) world.RequestAppUpdateFlow();
    }

    public override void Dispose() => (pause, answer, rest, HasArrived, IsCalm) = (0, 0, SecondsOfRest, true, true);

    /// <summary>Whoever taps something wants to see it at once.</summary>
    void Arrive(float dt)
    {
        if (rest == 0) walked += dt;
        HasArrived = App.Current.Taps > taps || (walked >= SecondsToArrive && (IsHandFree || walked >= Patience));
        if (!HasArrived) return;
        pause = SecondsBetweenFlights;
        world.RequestAppUpdateFlow();
    }
}
