namespace Grellix.Domain;

/// <summary>The rewards of one planet of a minigame event, each granted under its own condition.</summary>
[DDEObject]
public sealed class MinigameRewardSettingsDef
{
    [DDE("key")] public string key;
    [DDE("enabled_expression")] public List<FormulaPredicate>? enabledExpression;
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}
