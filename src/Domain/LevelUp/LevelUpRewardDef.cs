namespace Grellix.Domain;

/// <summary>Rewards of reaching player levels: two reward lists for the listed levels.</summary>
[DDEObject]
public sealed class LevelUpRewardDef
{
    [DDE("key")] public string Key;
    [DDE("level", DDE.Empty)] public List<int> Level;
    [DDE("drop_rewards_1", DDE.Empty)] public List<DropDef> Reward1;
    [DDE("drop_rewards_2", DDE.Empty)] public List<DropDef> Reward2;
}
