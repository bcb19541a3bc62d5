namespace Grellix.Domain;

/// <summary>One decoration variant of a decoration type.</summary>
[DDEObject]
public sealed class DecorationDef
{
    [DDE("key")] public string key;
    /// <summary>Of one type only the first is shown whose condition holds.</summary>
    [DDE("type")] public string type;
    [DDE("condition_expression", null)] public FormulaPredicate? conditionExpression;
    /// <summary>How it looks as a reward.</summary>
    [DDE("drop_ui"), DDEAsset(ContentKind.View)] public string dropUi;
    [DDE("template"), DDEAsset(ContentKind.WorldTemplate)] public string template;
}

/// <summary>Of two decorations that may always be shown, the second never is.</summary>
sealed class DecorationsRule : TablesRule
{
    protected override void Check(CheckedTables tables)
    {
        foreach (var type in tables.Def.Decorations.Items.Where(static def => def.conditionExpression is null).GroupBy(static def => def.type))
            foreach (var def in type.Skip(1))
                tables.Report(def, null, $"{def.key}: '{type.First().key}' is always shown instead");
    }
}
