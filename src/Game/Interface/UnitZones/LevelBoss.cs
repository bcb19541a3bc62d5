namespace Grellix.Game;

/// <summary>Calls the giant of a construction. Each time he is stronger, and worth more.</summary>
public sealed record LevelBossWidget(string ConstructionKey) : Widget;

public interface ILevelBossState : IViewState
{
    /// <summary>How often he was caught.</summary>
    int Level { get; }

    /// <summary>He isn't there already.</summary>
    bool CanSpawn { get; }

    void SpawnBoss();
}

public sealed class LevelBossState(ConstructionsModel constructions, UnitZonesModel zones, UnitsModel units, World world) : ViewState<LevelBossWidget>, ILevelBossState
{
    public override string View => UiConstants.Views.LevelBosses.LevelBossView;

    public int Level => units.Get(Zone.UnitKey).CaughtCount;

    public bool CanSpawn => Zone.UnitCount < Zone.MaxUnitCount;

    UnitZoneModel Zone => zones.Get(constructions.Get(Widget.ConstructionKey).Def.spawnUnitZoneKey!);

    public void SpawnBoss()
    {
        if (CanSpawn) world.InitiateFlowOfTap(new SpawnBossFlow(Zone.Key)).Forget();
    }
}

public sealed class LevelBossView : AutoView<ILevelBossState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("spawn", () => State.SpawnBoss())];
}

/// <summary>What the next giant will be like. Nobody buys it: it grows with each that is caught.</summary>
public sealed record UpgradesLevelBossMenuItemWidget(string UpgradeKey) : Widget, IUpgradeRow;

public interface IUpgradesLevelBossMenuItemState : IUpgradeRowState
{
    string UpgradeDisplayKey { get; }

    string Style { get; }
}

public sealed class UpgradesLevelBossMenuItemState(UpgradesModel upgrades, UnitsModel units) : UpgradeRowState<UpgradesLevelBossMenuItemWidget>(upgrades), IUpgradesLevelBossMenuItemState
{
    public override string View => Model.UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl
        ? UiConstants.Views.Upgrades.UpgradesLevelBossMenuMaxedItem
        : UiConstants.Views.Upgrades.UpgradesLevelBossMenuItem;

    public string UpgradeDisplayKey => Model.UpgradeDisplayKey;

    public string Style => Model.Style;

    public override int Lvl => string.IsNullOrEmpty(Model.LevelingUnitKey) ? 0 : units.Get(Model.LevelingUnitKey).CaughtCount;
}

public sealed class UpgradesLevelBossMenuItemView : AutoView<IUpgradesLevelBossMenuItemState>;
