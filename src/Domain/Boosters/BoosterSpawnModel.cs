/*
 * Runs each place through a repeating round: StartBoosterSpawner opens it, SpawnBoosterSpawn gives
 * it a position and starts its lifetime, Claim marks it taken, and FinishBoosterSpawner closes it
 * and starts the cooldown. The flags and dates of the round live in Data, while the build and
 * popup flags live only on the model. BoostersSpawnsModel calls none of these steps; its
 * predicates only sort the places by which step is due.
 */
using System.Numerics;

namespace Grellix.Domain;

/// <summary>A place where a booster shows up to be picked up, as long as its condition holds.</summary>
public sealed class BoosterSpawnModel(
    Lifetime lifetime, BoostersSpawnsDef def, BoostersSpawnsData data, AppSharedFormulaContext formulas, TimedLimitedBoostersModel boosters, ITimeService time)
    : Model<BoostersSpawnsDef, BoostersSpawnsData>(lifetime, def, data)
{
    public string Key => Def.key;
    public string BoosterKey => Def.boosterKey;
    public float LifetimeSeconds => Def.lifetime;
    public float Cooldown => Def.cooldown;
    public float PositionX => Def.positionX;
    public float PositionZ => Def.positionZ;
    public Vector3 WorldPosition => new(PositionX, 0, PositionZ);
    public float Radius => Def.radius;

    public bool IsActive => Data.IsActive.Value;
    public bool IsExpired => Data.IsExpired.Value;
    public bool IsSpawned => Data.IsSpawned.Value;
    public bool IsClaimed => Data.IsClaimed.Value;
    public Vector3 SpawnedPosition => Data.SpawnedPosition.Value;
    public GameTime StartDate => Data.StartDate.Value;
    public GameTime LastFinishDate => Data.LastFinishDate.Value;
    public bool ShowDebugRadius => Data.ShowDebugRadius.Value;

    /// <summary>It has its object in the world. Not saved, as are the next two.</summary>
    public bool IsBuilt { get; set; }

    /// <summary>The offer is due.</summary>
    public bool ShouldShowPopup { get; private set; }

    /// <summary>The offer was made, and the creature is still near.</summary>
    public bool WasPopupShown { get; private set; }

    /// <summary>
    /// A place without a trigger counts as met.
    /// </summary>
    public bool IsTriggerConditionMet => Def.trigger?.Calc(formulas) ?? true;
    public bool IsExpiredByTime => time.SecondsLeft(StartDate, LifetimeSeconds) == 0;
    /// <summary>
    /// Counts from the end of the last round, not from when the booster appeared.
    /// </summary>
    public bool IsInCooldown => time.SecondsLeft(LastFinishDate, Cooldown) > 0;
    public TimedLimitedBoosterModel TimeLimitedBooster => boosters.Get(BoosterKey);
    /// <summary>
    /// Asks the booster itself, so places that share a BoosterKey are blocked together, wherever it
    /// was activated from.
    /// </summary>
    public bool IsActivated => TimeLimitedBooster.IsActivated;

    /// <summary>It lies there, and none of its kind works yet.</summary>
    public bool CanBeTaken => IsActive && IsSpawned && !IsClaimed && !IsActivated;

    public void StartBoosterSpawner()
    {
        Data.IsActive.Value = true;
        // IsExpired stays true from the last finish until here.
        Data.IsSpawned.Value = Data.IsClaimed.Value = Data.IsExpired.Value = false;
        // With IsBuilt false and IsActive true, the place turns up in GetPendingToBuildSpawns once
        // its condition holds.
        WasPopupShown = IsBuilt = ShouldShowPopup = false;
    }

    public void SpawnBoosterSpawn(Vector3 spawnPosition)
    {
        Data.IsSpawned.Value = true;
        Data.SpawnedPosition.Value = spawnPosition;
        // The lifetime runs from here, not from StartBoosterSpawner.
        Data.StartDate.Value = time.Now;
    }

    /// <summary>
    /// Leaves IsActive set, so the place can't start again until FinishBoosterSpawner runs.
    /// </summary>
    public void Claim() => Data.IsClaimed.Value = true;

    public void FinishBoosterSpawner()
    {
        Data.IsActive.Value = Data.IsSpawned.Value = Data.IsClaimed.Value = false;
        Data.IsExpired.Value = true;
        // Starts the cooldown: with 30 seconds of it, CanBeStarted refuses the place for the next
        // 30.
        Data.LastFinishDate.Value = time.Now;
        IsBuilt = false;
    }

    public void SetShouldShowPopup(bool shouldShowPopup) => ShouldShowPopup = shouldShowPopup;

    public void SetPopupAShown(bool wasPopupShown)
    {
        WasPopupShown = wasPopupShown;
        // The offer stops being due whichever value is passed.
        ShouldShowPopup = false;
    }
}

/// <summary>All places where boosters show up.</summary>
public sealed class BoostersSpawnsModel(
    Lifetime lifetime, Func<BoostersSpawnsDef, BoostersSpawnsData, BoosterSpawnModel> factory, LookupCollection<BoostersSpawnsDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<BoostersSpawnsDef, BoostersSpawnsData, BoosterSpawnModel>(lifetime, factory, defs, gameData.BoostersSpawns.Lookup)
{
    public new List<BoosterSpawnModel> Values => base.Values;

    /// <summary>
    /// Like the queries below, it filters while it is enumerated, so a place is judged by its state
    /// when its turn comes.
    /// </summary>
    public IEnumerable<BoosterSpawnModel> GetActiveSpawns() => Values.Where(IsAvailable);

    public IEnumerable<BoosterSpawnModel> GetCanBeStartedSpawns() => Values.Where(CanBeStarted);

    public IEnumerable<BoosterSpawnModel> GetPendingToBuildSpawns() => Values.Where(IsPendingToBuild);

    public IEnumerable<BoosterSpawnModel> GetExpiredSpawns() => Values.Where(IsExpired);

    public bool IsAvailable(BoosterSpawnModel boosterSpawn) => boosterSpawn.IsActive;

    public bool CanBeStarted(BoosterSpawnModel boosterSpawn) => boosterSpawn is { IsActive: false, IsInCooldown: false, IsTriggerConditionMet: true };

    public bool IsPendingToBuild(BoosterSpawnModel boosterSpawn) => boosterSpawn is { IsActive: true, IsBuilt: false, IsTriggerConditionMet: true };

    /// <summary>
    /// Needs IsSpawned, because until then StartDate still belongs to the round before. A condition
    /// that no longer holds ends the round early, even with lifetime left.
    /// </summary>
    public bool IsExpired(BoosterSpawnModel boosterSpawn) =>
        boosterSpawn is { IsActive: true, IsSpawned: true } && (boosterSpawn.IsExpiredByTime || !boosterSpawn.IsTriggerConditionMet);

    public bool IsActiveOneBoosterSameType(BoosterSpawnModel boosterSpawnModel) => boosterSpawnModel.IsActivated;
}

public sealed class BoosterSpawnsModule : KeyedModelModule<BoostersSpawnsDef, BoostersSpawnsData, BoosterSpawnModel, BoostersSpawnsModel>;
