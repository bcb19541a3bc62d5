using System.Numerics;

namespace Grellix.Domain;

/// <summary>Takes the creature from a construction to a place far away.</summary>
public sealed class TeleportModel : Model<TeleportDef, TeleportData>
{
    readonly ConstructionsModel buildings;
    readonly Computed<bool> canShowVideo, isOpen;

    public TeleportModel(Lifetime lifetime, TeleportDef def, TeleportData data, AppSharedFormulaContext formulas, ConstructionsModel buildings) : base(lifetime, def, data)
    {
        this.buildings = buildings;
        canShowVideo = new Computed<bool>(lifetime, () => Def.videoShowCondition?.Calc(formulas) ?? true);
        isOpen = new Computed<bool>(lifetime, () => Def.condition?.Calc(formulas) ?? true);
    }

    public string Key => Def.key;
    public string Construction => Def.construction;
    public Vector3 TargetPosition => new(Def.targetPosX, 0, Def.targetPosZ);
    public string? LocationZone => Def.locationZone;
    public string? BiomKey => Def.biomKey;
    public int UsedCount => Data.UsedCount.Value;

    /// <summary>Its door offers it, if that stands open.</summary>
    public bool IsOpen => isOpen.Value;

    /// <summary>The only building at the other end, if it can't be built yet.</summary>
    public string? LockedConstruction => Def.notifyConstructions is [var only] && !buildings.Get(only).CanBuild ? only : null;

    public string? VideoTemplate => Def.videoTemplate;
    public bool CanShowVideo => canShowVideo.Value;

    /// <summary>A window for the first use.</summary>
    public string? CustomUI => Def.customUI;

    public float LoadingScreenDuration => Def.loadingScreenDuration;
    public string? GrellixEffectWhenTeleport => Def.grellixEffectWhenTeleport;
    public string? TeleportEffectWhenTeleport => Def.teleportEffectWhenTeleport;
    public float TeleportEffectDurationWhenTeleport => Def.teleportEffectDurationWhenTeleport;
    public bool HasHealthRestoreEffect => Def.hasHealthRestoreEffect;
}
