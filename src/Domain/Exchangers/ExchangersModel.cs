namespace Grellix.Domain;

/// <summary>One place where currencies are exchanged for each other.</summary>
public sealed class ExchangerModel(Lifetime lifetime, ExchangerDef def, ExchangerData data) : Model<ExchangerDef, ExchangerData>(lifetime, def, data)
{
    public string Key => Def.key;
}

/// <summary>All places where currencies are exchanged.</summary>
public sealed class ExchangersModel(Lifetime lifetime, Func<ExchangerDef, ExchangerData, ExchangerModel> factory, LookupCollection<ExchangerDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<ExchangerDef, ExchangerData, ExchangerModel>(lifetime, factory, defs, gameData.Exchangers.Lookup)
{
    public new List<ExchangerModel> Values => base.Values;
}

public sealed class ExchangersModule : KeyedModelModule<ExchangerDef, ExchangerData, ExchangerModel, ExchangersModel>;
