namespace Grellix.Domain;

/// <summary>What a <see cref="NextStep"/> says: first the names of things, then numbers.</summary>
[TextsOf("{0}")]
public static class StepTexts
{
    // What to do. They also stand behind "First:".
    public const string BUILD = "GUIDE_BUILD";
    public const string LEVEL = "GUIDE_LEVEL";

    /// <summary>The same of a building whose levels one only sees by the creature's size.</summary>
    public const string SIZE = "GUIDE_SIZE";
    public const string GROW = "GUIDE_GROW";
    public const string GROWN = "GUIDE_GROWN";
    public const string STRONGER = "GUIDE_STRONGER";
    public const string STRIKE = "GUIDE_STRIKE";
    public const string FOG = "GUIDE_FOG";
    public const string SNOW = "GUIDE_SNOW";
    public const string RING = "GUIDE_RING";
    public const string SAVE = "GUIDE_SAVE";
    public const string HIRE = "GUIDE_HIRE";

    /// <summary>Nobody knows which upgrade it will be.</summary>
    public const string MEDAL = "GUIDE_MEDAL";
    public const string TRY = "GUIDE_TRY";
    public const string RESEARCH = "GUIDE_RESEARCH";
    public const string RUNS = "GUIDE_RUNS";

    /// <summary>A quest.</summary>
    public const string DONE = "GUIDE_DONE";
    public const string EARN = "GUIDE_EARN";
    public const string GATE = "GUIDE_FIRST_GATE";
    public const string HUNT = "GUIDE_HUNT";
    public const string MEET = "GUIDE_MEET";
    public const string FETCH = "GUIDE_FETCH";
    public const string CATCH_COMETS = "GUIDE_CATCH_COMETS";
    public const string COMET = "STARS_COMET_HERE";
    public const string COMETS = "GUIDE_COMETS";
    public const string NEXT_SKY = "GUIDE_NEXT_SKY";
    public const string AFTER_SKY = "GUIDE_AFTER_SKY";
    public const string SOON = "GUIDE_SOON";
    public const string TOMORROW = "GUIDE_TOMORROW";
    public const string LETTER = "GUIDE_TOMORROWS_LETTER";
    public const string IN_DAYS = "GUIDE_IN_DAYS";
    public const string SOON_AGAIN = "GUIDE_SOON_AGAIN";
    public const string TOMORROW_AGAIN = "GUIDE_TOMORROW_AGAIN";
    public const string IN_DAYS_AGAIN = "GUIDE_IN_DAYS_AGAIN";
    public const string FLY = "GUIDE_FLY";
    public const string LIFT = "GUIDE_LIFT";

    // What is special about it.
    public const string READY = "GUIDE_READY";
    public const string START = "GUIDE_START";
    public const string PUT_IN = "GUIDE_PUT_IN";
    public const string BAR_FULL = "GUIDE_BAR_FULL";
    public const string CARRIER = "GUIDE_CARRIER";

    /// <summary>He has enough, but it is a long way home.</summary>
    public const string CATCH_ON = "GUIDE_CATCH_ON";
    public const string BRING = "GUIDE_BRING";
    public const string TO = "GUIDE_TO";
    public const string FOR = "GUIDE_FOR";

    /// <summary>He has caught enough for a feast.</summary>
    public const string HOME = "GUIDE_HOME";
    public const string THEY_BRING = "GUIDE_THEY_BRING";
    public const string CALL = "GUIDE_CALL";
    public const string SWAP = "GUIDE_SWAP";
    public const string FULL = "QUEST_COLLECT";
    public const string WAITS = "GUIDE_WAITS";
    public const string TIME = "GUIDE_TIME";
    public const string TAKES = "GUIDE_TAKES";
    public const string MENDING = "GUIDE_MENDING";
    public const string CATCH_MORE = "GUIDE_CATCH_MORE";
    public const string CATCH_LAST = "GUIDE_CATCH_LAST";
    public const string STAR = "GUIDE_STAR";
    public const string TICKETS = "GUIDE_TICKETS";
    public const string HEALS = "GUIDE_HEALS";
    public const string STRONG = "GUIDE_STRONG";
    public const string WARM = "GUIDE_WARM";

    /// <summary>How one catches whoever hits those who stand.</summary>
    public const string ROUND = "GUIDE_ROUND";
    public const string UNTIL_THEN = "GUIDE_UNTIL_THEN";

    /// <summary>What it is good for.</summary>
    public const string UNTRIED = "GUIDE_UNTRIED";
    public const string FROM_HERE = "GUIDE_FROM_HERE";

    /// <summary>The same for whoever has never flown: his own rocket is still a wreck.</summary>
    public const string IN_CAPSULE = "GUIDE_IN_CAPSULE";
}
