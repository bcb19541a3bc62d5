namespace Grellix.Framework;

[DDEObject]
public sealed class FeatureDef
{
    [DDE("key")] public string key;
    [DDE("default", null)] public FeatureValueDef? defaults;
    [DDE("platform", DDE.Empty)] public Dictionary<string, FeatureValueDef> platforms;
    [DDE("variant", DDE.Empty)] public Dictionary<string, FeatureValueDef> variants;
    [DDE("active_expression", null)] public FormulaPredicate? activeExpression;
}
