namespace Grellix.Domain;

/// <summary>How boosters to pick up show themselves in the world.</summary>
public sealed class BoosterConfigModel(Lifetime lifetime, BoostersConfigDef def, BoostersConfigData data) : Model<BoostersConfigDef, BoostersConfigData>(lifetime, def, data)
{
    public string Key => Def.key;
    public float MinSpawnDistance => Def.minSpawnDistance;
    public float MaxSpawnDistance => Def.maximumSpawnDistance;
    public float PopupDelay => Def.popupDelay;
    public float ExpireDuration => Def.expireDuration;
}

/// <summary>The settings of boosters to pick up. Only the first ones count.</summary>
public sealed class BoostersConfigsModel(
    Lifetime lifetime, Func<BoostersConfigDef, BoostersConfigData, BoosterConfigModel> factory, LookupCollection<BoostersConfigDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<BoostersConfigDef, BoostersConfigData, BoosterConfigModel>(lifetime, factory, defs, gameData.BoosterConfigs.Lookup)
{
    public BoosterConfigModel? GetCurrentConfig() => Values.FirstOrDefault();
}

public sealed class BoosterConfigsModule : KeyedModelModule<BoostersConfigDef, BoostersConfigData, BoosterConfigModel, BoostersConfigsModel>;
