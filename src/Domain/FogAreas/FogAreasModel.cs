using System.Diagnostics.CodeAnalysis;
using System.Numerics;

namespace Grellix.Domain;

/// <summary>All areas under fog. Whoever hunts asks here, for each unit.</summary>
public sealed class FogAreasModel : KeyedSingleInstanceModel<FogAreaDef, FogAreaData, FogAreaModel>
{
    readonly Computed<List<FogAreaModel>> locationValues;

    public FogAreasModel(Lifetime lifetime, Func<FogAreaDef, FogAreaData, FogAreaModel> factory, LookupCollection<FogAreaDef> defs, GameData gameData)
        : base(lifetime, factory, defs, gameData.FogAreas.Lookup) =>
        locationValues = new(lifetime, () => Values.FindAll(area => area.Location == gameData.CurrentLocation.Value));

    /// <summary>Those of the location where the player is.</summary>
    public List<FogAreaModel> LocationValues => locationValues.Value;

    public bool TryGetAtPosition(Vector3 pos, [NotNullWhen(true)] out FogAreaModel? model)
    {
        foreach (var area in LocationValues)
        {
            if (!area.IsActive || !area.Contains(pos)) continue;
            model = area;
            return true;
        }

        model = null;
        return false;
    }

    /// <summary>Nothing can be caught there.</summary>
    public bool IsCatchingLockedAtPosition(Vector3 pos) => TryGetAtPosition(pos, out var area) && !area.IsEmptyAtPosition(pos);

    /// <summary>The fog hurts the creature there.</summary>
    public bool ShouldDamagePlayerHeroAtPosition(Vector3 pos) => IsCatchingLockedAtPosition(pos);
}

public sealed class FogAreasModule : KeyedModelModule<FogAreaDef, FogAreaData, FogAreaModel, FogAreasModel>;
