namespace Grellix.Domain;

/// <summary>One investigation that a construction runs over time to raise upgrades.</summary>
[DDEObject]
public sealed class InvestigationDef
{
    [DDE("key")] public string key;
    [DDE("upgrade_keys"), DDEExternalKey(typeof(UpgradeDef))] public List<string> upgradeKeys;
    [DDE("cost"), DDEFormula("n", IsShared = false)] public FormulaBigDouble cost;
    [DDE("required_construction_level", 0)] public int requiredConstructionLevel;
    [DDE("construction_key"), DDEExternalKey(typeof(ConstructionDef))] public string constructionKey;
    [DDE("drop_rewards", null)] public List<DropDef>? dropRewards;
    [DDE("template", null), DDEAsset(ContentKind.View)] public string? template;
    [DDE("pin_to_header", false)] public bool pinToHeader;
    [DDE("visual_group", "")] public string visualGroup;
    [DDE("visual_group_order", false)] public int visualGroupOrder;
}
