namespace Grellix.Framework;

[DDEObject]
public sealed class FeatureDef
{
    [DDE("key")] public string key;
    /// <summary>What holds where no platform and no variant says otherwise.</summary>
    [DDE("default", null)] public FeatureValueDef? defaults;
    [DDE("platform", DDE.Empty)] public Dictionary<string, FeatureValueDef> platforms;
    [DDE("variant", DDE.Empty)] public Dictionary<string, FeatureValueDef> variants;
    [DDE("active_expression", null)] public FormulaPredicate? activeExpression;
}
