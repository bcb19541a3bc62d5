namespace Grellix.Domain;

/// <summary>One position band of a timed event leaderboard with its rewards.</summary>
[DDEObject]
public sealed class LeaderboardPositionDef
{
    [DDE("key")] public string key;
    [DDE("group")] public string group;
    [DDE("order")] public int order;
    [DDE("from")] public BigDouble from;
    [DDE("to")] public BigDouble to;
    [DDE("is_last", false)] public bool isLast;
    [DDE("reward_drops", DDE.Empty)] public List<DropDef> rewardDrops;
}
