namespace Grellix.Domain;

/// <summary>One investigation that a construction runs over time to raise upgrades.</summary>
[DDEObject]
public sealed class InvestigationDef
{
    [DDE("key")] public string key;
    /// <summary>What it raises by a level each time.</summary>
    [DDE("upgrade_keys"), DDEExternalKey(typeof(UpgradeDef))] public List<string> upgradeKeys;
    /// <summary>What all levels up to "n" take together.</summary>
    [DDE("cost"), DDEFormula("n", IsShared = false)] public FormulaBigDouble cost;
    /// <summary>It can begin from this level of its building on.</summary>
    [DDE("required_construction_level", 0)] public int requiredConstructionLevel;
    /// <summary>The building that runs it.</summary>
    [DDE("construction_key"), DDEExternalKey(typeof(ConstructionDef))] public string constructionKey;
    [DDE("drop_rewards", null)] public List<DropDef>? dropRewards;
    [DDE("template", null), DDEAsset(ContentKind.View)] public string? template;
    [DDE("pin_to_header", false)] public bool pinToHeader;
    /// <summary>Those of a group stand together.</summary>
    [DDE("visual_group", "")] public string visualGroup;
    /// <summary>Its place among them.</summary>
    [DDE("visual_group_order", false)] public int visualGroupOrder;
}
