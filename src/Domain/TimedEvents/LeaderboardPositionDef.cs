namespace Grellix.Domain;

/// <summary>One position band of a timed event leaderboard with its rewards.</summary>
[DDEObject]
public sealed class LeaderboardPositionDef
{
    [DDE("key")] public string key;
    /// <summary>The leaderboards that have this row.</summary>
    [DDE("group")] public string group;
    /// <summary>The first row is the best.</summary>
    [DDE("order")] public int order;
    /// <summary>The place before its first one.</summary>
    [DDE("from")] public BigDouble from;
    /// <summary>Its last place.</summary>
    [DDE("to")] public BigDouble to;
    /// <summary>It also stands for all places that no row names.</summary>
    [DDE("is_last", false)] public bool isLast;
    /// <summary>The prize, by letter.</summary>
    [DDE("reward_drops", DDE.Empty)] public List<DropDef> rewardDrops;
}
