namespace Grellix.Domain;

/// <summary>A leaderboard without other players: the rival at each place gathers more by the hour, and the player's own gathering says where he stands.</summary>
public sealed class TimedEventLeaderboardModel : Model<TimedEventLeaderboardDef, TimedEventLeaderboardData>
{
    /// <summary>As many have names.</summary>
    const int RivalCount = 24;

    /// <summary>What the first one of a race gathers in an hour, and by how much each distance is larger than the one behind it. The last one has nothing, so the first catch passes somebody.</summary>
    const float RaceSpeed = 6600, RaceDistance = 1.08f;

    /// <summary>So many hours the others are ahead of the player. If all began with nothing, they would double within minutes, and pass him by the dozen while he reads.</summary>
    const float RaceHeadStart = 24;

    readonly TimedEventsModel events;
    readonly CurrenciesModel currencies;
    readonly Computed<int> growthSteps, playerRatingPosition;

    public TimedEventLeaderboardModel(
        Lifetime lifetime, TimedEventLeaderboardDef def, TimedEventLeaderboardData data, LookupCollection<LeaderboardPositionDef> positions, TimedEventsModel events,
        CurrenciesModel currencies) : base(lifetime, def, data)
    {
        (this.events, this.currencies) = (events, currencies);
        Positions = [.. positions.Items.Where(position => position.group == Def.positionsGroup).OrderBy(static position => position.order)];
        growthSteps = new Computed<int>(lifetime, () => (int)Math.Max(0, (TimedEventModel.IsActive ? TimedEventModel.TimeFromStart : TimedEventModel.Length).TotalMinutes / Def.positionUpdateRate));
        playerRatingPosition = new Computed<int>(lifetime, CalculatePlayerPosition); // only after a catch, and when the rivals have grown
    }

    public string Key => Def.key;
    public string RatingCurrency => Def.ratingCurrency;
    public string? CustomMenuUi => Def.customMenuUi;
    public string? CustomPositionItemUi => Def.customItemUi;
    public string? CustomPositionPlayerItemUi => Def.customItemPlayerUi;
    public TimedEventModel TimedEventModel => events.Get(Def.eventKey);

    /// <summary>From the begin of its event until the prize is sent.</summary>
    public bool IsActive => Data.IsActive.Value;

    /// <summary>Places with the same prize, the best ones first.</summary>
    public List<LeaderboardPositionDef> Positions { get; }

    public BigDouble PlayerRating => currencies.Get(RatingCurrency).Amount;

    public int PlayerRatingPosition => playerRatingPosition.Value;

    /// <summary>Without a row for it the last one holds.</summary>
    public LeaderboardPositionDef PlayerPosition => GetPosition(PlayerRatingPosition) ?? Positions[^1];

    public string PlayerPositionFormatted => PlayerRating <= BigDouble.Zero ? "_" : PlayerRatingPosition.ToString(BigDouble.Culture);

    /// <summary>Due as soon as the event has ended, whatever its next date is.</summary>
    public bool RewardCanBeCollected => IsActive && !TimedEventModel.IsActive && PlayerRating > BigDouble.Zero;

    /// <summary>Which of all rivals has this place. It is the same one during the whole event. Those at the end of each row have names of their own: beside the player's next rival they all are seen at once.</summary>
    public int GetRival(int position)
    {
        var row = Positions.FindIndex(row => position >= row.to - 1 && position <= row.to);
        var own = 2 * Positions.Count;
        var rival = row >= 0 ? 2 * row + (Positions[row].to == position ? 1 : 0) : own + position % (RivalCount - own);
        return (rival + TimedEventModel.StartDate.ToDateTime().DayOfYear) % RivalCount;
    }

    /// <summary>What the rival at this place has gathered by now.</summary>
    public float GetPositionRating(int position)
    {
        float steps = growthSteps.Value;
        if (Def.ratingType == RatingType.Default) return MathF.Round(200 * MathF.Pow(steps, 1.3f) / Distance(4), MidpointRounding.ToEven);
        if (Def.ratingType == RatingType.Race) return MathF.Round(RaceSpeed * (RaceHeadStart + steps * Def.positionUpdateRate / 60) * (MathF.Pow(RaceDistance, -position) - MathF.Pow(RaceDistance, -Positions[^1].to.ToFloatUnsafe())), MidpointRounding.ToEven);
        var basis = 10000 * MathF.Pow(steps, 1.1f) / Distance(9);
        return basis * MathF.Pow(1e7f, MathF.Sqrt(basis / 40000));

        float Distance(float first) => MathF.Min(MathF.Pow(position, 1.5f) + first, position + 100);
    }

    public LeaderboardPositionDef? GetPosition(int position)
    {
        foreach (var row in Positions)
            if (row.from < position && position <= row.to)
                return row;
        return Positions.Find(static row => row.isLast);
    }

    /// <summary>The best place whose rival doesn't have more. One behind the last if the player has nothing.</summary>
    public int CalculatePlayerPosition()
    {
        var rating = PlayerRating;
        if (rating == BigDouble.Zero) return Positions[^1].to.RoundToIntUnsafe() + 1;
        var (best, worst) = (Positions[0].to.RoundToIntUnsafe(), (Positions[^1].to - 1).RoundToIntUnsafe());
        if (rating < GetPositionRating(worst)) return worst + 1;
        if (rating >= GetPositionRating(best)) return 1;
        var (low, high) = (best, worst);
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            if (rating >= GetPositionRating(middle)) high = middle;
            else low = middle;
        }

        return high;
    }
}

/// <summary>The leaderboards of all events.</summary>
public sealed class TimedEventLeaderboardsModel(
    Lifetime lifetime, Func<TimedEventLeaderboardDef, TimedEventLeaderboardData, TimedEventLeaderboardModel> factory, LookupCollection<TimedEventLeaderboardDef> defs,
    GameData gameData)
    : KeyedSingleInstanceModel<TimedEventLeaderboardDef, TimedEventLeaderboardData, TimedEventLeaderboardModel>(lifetime, factory, defs, gameData.TimedEventLeaderboards.Lookup)
{
    public new List<TimedEventLeaderboardModel> Values => base.Values;
}
