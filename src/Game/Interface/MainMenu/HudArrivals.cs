namespace Grellix.Game;

/// <summary>Lets buttons that come and go by themselves come one after another, however many are due. When the player comes, from another place as well, what he knows and what is soon over is there at once, and of all else that is new to him one at most, which says later what it is. What he has just met comes with its page.</summary>
public sealed class HudArrivals
{
    const double SecondsOfBeginning = 2;

    /// <summary>By then nobody thinks any more of what has just happened to him.</summary>
    const double SecondsOfMoment = 120;

    readonly Lifetime lifetime;
    readonly Func<Dictionary<string, bool>> met;
    readonly double began = Clock.Time;
    readonly Dictionary<string, Arrival> all = [];

    /// <param name="met">What has come since the game was started, and whether a line has said what it is. Each place has an edge of its own.</param>
    public HudArrivals(Lifetime lifetime, Func<Dictionary<string, bool>> met)
    {
        (this.lifetime, this.met) = (lifetime, met);
        Frame.On(FrameStep.Interface, lifetime, LetCome);
    }

    /// <summary>Says when a button wants to be there.</summary>
    /// <param name="key">Its own.</param>
    /// <param name="isDue">Whether there is something behind it.</param>
    /// <param name="isKnown">Whether the player has met that.</param>
    /// <param name="news">The line that says what has come.</param>
    /// <param name="leaveOut">For what fits only the moment: called if its turn hasn't come by then.</param>
    /// <param name="isElsewhere">Whether the player is where he can do nothing with it. Then it isn't said.</param>
    /// <param name="passes">Whether it ends too soon to wait for its turn, such as a feast or a sky. Whoever comes finds it there.</param>
    public void Register(string key, Func<bool> isDue, Func<bool> isKnown, Func<UINotificationMessageEventData>? news, Action? leaveOut, Func<bool>? isElsewhere, Func<bool>? passes)
    {
        if (!all.TryGetValue(key, out var one)) all[key] = one = new(new(lifetime, false));
        one.Watching?.End(); // its column is built anew in each place
        one.Watching = lifetime.CreateNested();
        (one.IsDue, one.IsKnown, one.News, one.LeaveOut, one.IsElsewhere, one.Passes) = (new(one.Watching.Lifetime, isDue), new(one.Watching.Lifetime, isKnown), news, leaveOut, isElsewhere, passes);
    }

    public bool HasCome(string key) => all.TryGetValue(key, out var one) && one.HasCome.Value;

    void LetCome()
    {
        var isBeginning = Clock.Time < began + SecondsOfBeginning;
        foreach (var (key, one) in all)
        {
            var (isKnown, wasKnown) = (one.IsKnown.Value, one.WasKnown);
            one.WasKnown = isKnown;
            if (!one.IsDue.Value) (one.HasCome.Value, one.IsSaid, one.Since) = (false, false, Clock.Time);
            else if (one is { HasCome.Value: true, IsSaid: false } && (isKnown || one.News is null || Announce(key, one))) one.IsSaid = met()[key] = true;
            else if (one.HasCome.Value) continue;
            else if (one.Passes?.Invoke() == true && World.Default.System<CalmSystem>() is { WasAway: true, HasArrived: false }) Await(key, one);
            else if (isKnown && (isBeginning || !wasKnown) || isBeginning && (met().ContainsKey(key) || one.Passes?.Invoke() == true || MayAwaitHim(key))) Come(key, one, isSaid: isKnown || met().GetValueOrDefault(key));
            else if (Announce(key, one)) Come(key, one, isSaid: true);
            else if (Clock.Time > one.Since + SecondsOfMoment) one.LeaveOut?.Invoke();
        }
    }

    void Come(string key, Arrival one, bool isSaid)
    {
        (one.HasCome.Value, one.IsSaid) = (true, isSaid);
        met()[key] = isSaid;
    }

    /// <summary>It stands there without a word. Until its page has said what it is, nothing else comes that is new.</summary>
    void Await(string key, Arrival one)
    {
        Come(key, one, isSaid: true);
        if (!one.IsKnown.Value) World.Default.System<RightMomentSystem>()?.Taught(key);
    }

    /// <summary>None is there yet that he doesn't know. Without a word it keeps nothing else waiting.</summary>
    bool MayAwaitHim(string key)
    {
        foreach (var other in all.Values)
            if (other.HasCome.Value && !other.IsKnown.Value) return false;
        return World.Default.System<RightMomentSystem>() is { } moment && moment.MayTeach(key);
    }

    bool Announce(string key, Arrival one)
    {
        if (one.IsElsewhere?.Invoke() == true) return false;
        var canWait = one.LeaveOut is null; // what fits only the moment can't
        var isLesson = canWait && (!one.IsKnown.Value || one.News is not null); // also what he knows asks for him
        if (World.Default.System<RightMomentSystem>() is not { MayAppear: true } moment || canWait && one.Passes?.Invoke() != true && !moment.MayTeach(key, isSoon: !isLesson)) return false; // a film's button says nothing, but one right after the other does
        if (isLesson) moment.Taught(key);
        moment.Introduced();
        if (one.News is null) return true;
        World.Default.PublishNextFrame(one.News());
        HudNews.Tell(key);
        return true;
    }

    sealed class Arrival(Atom<bool> hasCome)
    {
        public Atom<bool> HasCome => hasCome;

        public Computed<bool> IsDue { get; set; } = null!;

        public Computed<bool> IsKnown { get; set; } = null!;

        public Func<UINotificationMessageEventData>? News { get; set; }

        public Action? LeaveOut { get; set; }

        public Func<bool>? IsElsewhere { get; set; }

        public Func<bool>? Passes { get; set; }

        /// <summary>Since then it has been due.</summary>
        public double Since { get; set; } = Clock.Time;

        public LifetimeController? Watching { get; set; }

        public bool WasKnown { get; set; }

        /// <summary>The player has read what it is, or knows it.</summary>
        public bool IsSaid { get; set; }
    }
}

static class HudArrivalExtensions
{
    public static void Register(this BuildContext context, string key, Func<bool> isDue, Func<bool>? isKnown = null, Func<UINotificationMessageEventData>? news = null, Action? leaveOut = null, Func<bool>? isElsewhere = null, Func<bool>? passes = null) =>
        context.Find<IMainMenuContainerState>()?.Arrivals.Register(key, isDue, isKnown ?? (static () => true), news, leaveOut, isElsewhere, passes);

    /// <summary>What stands alone, as in tests, needn't wait.</summary>
    public static bool HasCome(this BuildContext context, string key) => context.Find<IMainMenuContainerState>()?.Arrivals.HasCome(key) != false;
}
