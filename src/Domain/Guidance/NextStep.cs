using System.Numerics;

namespace Grellix.Domain;

/// <summary>What can be done next. Of several the first one is said.</summary>
public enum StepKind
{
    /// <summary>The creature is hurt.</summary>
    Rest,

    /// <summary>Its arms are stiff with cold.</summary>
    Warm,

    /// <summary>It can carry no more.</summary>
    Unload,

    /// <summary>A ring to which something leads that the player has bought.</summary>
    Compass,

    /// <summary>Somebody new, of whom the player has just heard.</summary>
    Meet,

    /// <summary>The next flight to a planet, or a Comet that brings a Ticket for it.</summary>
    Sky,

    /// <summary>The load holds something that counts only at a building of its own.</summary>
    Deliver,

    HandIn,

    /// <summary>A new level waits at the star.</summary>
    Grow,

    /// <summary>At a building or a spot that he has to go to.</summary>
    Pay,

    /// <summary>In a menu.</summary>
    Buy,

    /// <summary>Somebody whom a quest wants.</summary>
    Hunt,

    /// <summary>The load brings what is missing.</summary>
    Sell,

    /// <summary>Something has filled up that brings it.</summary>
    Collect,

    /// <summary>A price is missing.</summary>
    Earn,

    /// <summary>It takes its time.</summary>
    Wait,

    /// <summary>Nothing. That is a gap in the tables.</summary>
    None,
}

/// <summary>A text, and what stands in it.</summary>
/// <param name="Key">Of the text.</param>
/// <param name="About">Whose name is its first argument.</param>
/// <param name="Number">The second.</param>
public readonly record struct StepWords(string Key, string About = "", double Number = 0);

/// <summary>Where something is done.</summary>
/// <param name="Position">Its middle.</param>
/// <param name="Radius">So near is near enough.</param>
/// <param name="Building">It stands there.</param>
/// <param name="Unit">Or they live there.</param>
/// <param name="Location">In which place of the game.</param>
public readonly record struct StepPlace(Vector3 Position, float Radius, string Building = "", string Unit = "", string Location = CoreConstants.Locations.MAIN)
{
    public string Key => Unit.Length > 0 ? Unit : Building;
}

/// <summary>One thing that can be done now, and for what.</summary>
/// <param name="Kind">In what way.</param>
/// <param name="Quest">For which quest.</param>
/// <param name="About">The building, unit, upgrade or currency. Of <see cref="StepKind.None"/> the reason.</param>
public sealed record NextStep(StepKind Kind, string Quest, string About)
{
    /// <summary>The quest that it brings forward, or hands in: the same, or one that must come before it.</summary>
    public string Part { get; init; } = Quest;

    /// <summary>What the quest itself waits for, if the step only says what to do until then.</summary>
    public StepWords Wait { get; init; }

    /// <summary>It is done for this one, and not for a quest.</summary>
    public DailyMissionTasksModel? Mission { get; init; }

    /// <summary>What to do, if the quest's own title doesn't say it.</summary>
    public StepWords Task { get; init; }

    /// <summary>Something special about it, instead of a price or a count.</summary>
    public StepWords Hint { get; init; }

    /// <summary>It is done, and its reward can be taken anywhere.</summary>
    public bool IsClaim => this is { Kind: StepKind.HandIn, Place: null };

    /// <summary>He can do it now, and it isn't only one more quest for a gate.</summary>
    public bool IsToDo => this is { Kind: not (StepKind.None or StepKind.Wait or StepKind.Sky), QuestsForGate: 0 };

    /// <summary>It isn't the quest's own goal, but comes before that.</summary>
    public bool IsFirst { get; init; }

    /// <summary>What is done with it then. None: that is no step of its own.</summary>
    public Deed? Before { get; init; }

    /// <summary>Which of all that come before the goal, and how many those are. Nothing if it is the only one.</summary>
    public (int Number, int All) Order { get; init; }

    /// <summary>He can do it only since he has grown, so the line speaks of something else than before.</summary>
    public bool IsNew { get; init; }

    /// <summary>It pays for itself before the price is saved up.</summary>
    public bool IsToEarnFaster { get; init; }

    /// <summary>What that is, for whoever doesn't want it.</summary>
    public string Errand => Before?.Key ?? About;

    /// <summary>What no quest asks for, and its level: whoever has begun to save up for it goes on.</summary>
    public (string Key, int Level)? Saving { get; init; }

    /// <summary>So many quests open the gate behind which it goes on.</summary>
    public int QuestsForGate { get; init; }

    /// <summary>How far a goal of several levels or pieces is.</summary>
    public (double Current, double Target) Count { get; init; }

    /// <summary>What is paid there now.</summary>
    public IReadOnlyDictionary<string, BigDouble>? Prices { get; init; }

    /// <summary>What the quest still costs after that, in the same currency.</summary>
    public double Later { get; init; }

    /// <summary>While he grows: so much is missing for the next size.</summary>
    public double ForNextSize { get; init; }

    /// <summary>What is missing.</summary>
    public string Currency { get; init; } = "";

    /// <summary>So much of it, besides what he has and carries.</summary>
    public double Missing { get; init; }

    /// <summary>The whole price.</summary>
    public double Target { get; init; }

    /// <summary>So much of it the player may catch in a minute.</summary>
    public double PerMinute { get; init; }

    /// <summary>None: a tap on the line does it.</summary>
    public StepPlace? Place { get; init; }

    /// <summary>Where it is paid in the end.</summary>
    public StepPlace? End { get; init; }

    /// <summary>A crab sells what he needs, and until then he would go anywhere in vain.</summary>
    public bool IsToWaitForCrab => Hint.Key == StepTexts.CARRIER && Place != End;

    /// <summary>Its picture.</summary>
    public string Icon { get; init; } = "";

    /// <summary>The pieces that are counted are bought one by one: their number says more than the next price.</summary>
    public bool IsPieceByPiece { get; init; }

    /// <summary>Of a mission the line shows the number of its card.</summary>
    bool IsCounted => IsPieceByPiece || Mission is not null && Missing > 0 && Count.Target > 0;

    /// <summary>What is missing is only for the next of several levels: so far he is on the way to the last one.</summary>
    public float? ShareOfWay { get; init; }

    /// <summary>From 0 to 1. None: nothing is missing, it only has to be done. So no bar is full before that.</summary>
    public float? Share => ShareOfWay ?? (IsCounted ? (float)(Count.Current / Count.Target) : Missing > 0 && Target > 0 ? (float)Math.Clamp(1 - Missing / Target, 0, 1) : null);

    /// <summary>The same thing to do, whatever its numbers are by now.</summary>
    public bool IsSameAs(NextStep? other) => other is not null && (Kind, Quest, Part, About, IsFirst, Place) == (other.Kind, other.Quest, other.Part, other.About, other.IsFirst, other.Place);

    public override string ToString() => $"{Quest}: {(IsFirst ? "first " : "")}{Kind} {About}{(Missing > 0 ? $", {Missing:0} {Currency}" : "")}{(Place is { } place ? $" at {place.Key}" : "")}";
}
