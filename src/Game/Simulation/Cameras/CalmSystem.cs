namespace Grellix.Game;

/// <summary>Knows the player's hand: whether it steers, whether it has just tapped for something, and whether he has taken his first steps.</summary>
public sealed class CalmSystem(World world) : GameSystem
{
    /// <summary>So long after a tap, or after its page has closed, something still counts as the answer. Far units need a while to wake.</summary>
    const float SecondsToAnswer = 4;

    /// <summary>Who only changes keys lets go for a moment, too.</summary>
    const float SecondsOfRest = 0.4f;

    /// <summary>Whoever comes back to his game first walks so long, and lets go. Who never does isn't waited for.</summary>
    const float SecondsToArrive = 2, Patience = 8;

    /// <summary>So long after his first steps he looks around, and nobody speaks to him.</summary>
    const float SecondsToSettle = 60;

    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<InputComponent>().Build();
    float answer, walked, untilSettled;
    long taps;

    /// <summary>Until then nothing shows itself: the first step is the player's.</summary>
    public bool HasArrived { get; private set; } = true;

    /// <summary>He was away from his game. Else he is in the middle of it.</summary>
    public bool WasAway { get; private set; }

    /// <summary>Until then only what answers him shows itself.</summary>
    public bool HasSettled => untilSettled <= 0;

    public bool IsHandFree => RestSeconds >= SecondsOfRest;

    /// <summary>How long the player has steered nowhere.</summary>
    public float RestSeconds { get; private set; } = SecondsOfRest;

    /// <summary>In this frame he begins to walk. What he has opened at the edge of the screen closes.</summary>
    public bool SetsOut { get; private set; }

    /// <summary>What shows itself now may be what he has tapped for. One flight is answer enough.</summary>
    public bool IsAnswering => answer > 0;

    /// <summary>When he last tapped such a thing.</summary>
    public double AnsweredAt { get; private set; }

    /// <summary>The player has tapped something that may be followed by a page or a flight.</summary>
    /// <param name="after">So long he reads something before that.</param>
    public void Answer(float after = 0) => (answer, taps, AnsweredAt) = (SecondsToAnswer + after, -1, Clock.Time);

    /// <summary>The player comes back to his game.</summary>
    /// <param name="hasArrived">Or he has taken them already.</param>
    public void AwaitSteps(bool hasArrived = false)
    {
        (HasArrived, WasAway, walked, taps, untilSettled) = (hasArrived, !hasArrived, 0, App.Current.Taps, hasArrived ? 0 : SecondsToSettle);
        world.RequestAppUpdateFlow();
    }

    public override void Update(float dt)
    {
        var hasRested = RestSeconds > 0;
        RestSeconds = !players.TryFirst(out var player) || player.Get<InputComponent>().input == default ? RestSeconds + dt : 0;
        SetsOut = hasRested && RestSeconds == 0;
        if (HasArrived) untilSettled -= dt;
        else Arrive(dt);
        if (Showing.IsViewAway) answer = 0;
        else if (App.Current.Navigator is not { Count: > 1 }) answer = MathF.Max(answer - dt, 0);
    }

    public override void Dispose() => (answer, RestSeconds, SetsOut, HasArrived, WasAway, untilSettled) = (0, SecondsOfRest, false, true, false, 0);

    /// <summary>Whoever taps something wants to see it at once.</summary>
    void Arrive(float dt)
    {
        if (RestSeconds == 0) walked += dt;
        HasArrived = App.Current.Taps > taps || (walked >= SecondsToArrive && (IsHandFree || walked >= Patience));
        if (HasArrived) world.RequestAppUpdateFlow();
    }
}
