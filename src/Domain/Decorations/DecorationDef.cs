namespace Grellix.Domain;

/// <summary>One decoration variant of a decoration type.</summary>
[DDEObject]
public sealed class DecorationDef
{
    [DDE("key")] public string key;
    [DDE("type")] public string type;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    [DDE("drop_ui"), DDEAsset(ContentKind.View)] public string dropUi;
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
}
