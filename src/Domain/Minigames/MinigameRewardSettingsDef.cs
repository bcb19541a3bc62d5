namespace Grellix.Domain;

/// <summary>The rewards of one planet of a minigame event, each granted under its own condition.</summary>
[DDEObject]
public sealed class MinigameRewardSettingsDef
{
    [DDE("key")] public string key;
    /// <summary>One for each drop: it is paid while this holds.</summary>
    [DDE("enabled_expression")] public List<FormulaPredicate>? enabledExpression;
    /// <summary>In the order of their conditions.</summary>
    [DDE("drops", DDE.Empty)] public List<DropDef> drops;
}
