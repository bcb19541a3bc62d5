namespace Grellix.Domain;

/// <summary>One programme: a card of tasks, of which one more day opens at each midnight.</summary>
public sealed class DailyMissionsModel : Model<DailyMissionsDef, DailyMissionsData>
{
    const int SecondsOfDay = 24 * 60 * 60;

    readonly ITimeService time;
    readonly LookupCollection<StoreItemDef> storeItems;
    readonly Computed<bool> isEnabled;
    readonly Computed<int> remainingSeconds, passedDays;

    public DailyMissionsModel(
        Lifetime lifetime, DailyMissionsDef def, DailyMissionsData data, AppSharedFormulaContext formulas, ITimeService time, LookupCollection<StoreItemDef> storeItems)
        : base(lifetime, def, data)
    {
        (this.time, this.storeItems) = (time, storeItems);
        isEnabled = new(lifetime, () => Def.enabled && !IsFinished && (Def.abTestExpression?.Calc(formulas) ?? true)
            && (DidFeatureOpen || (Def.featureUnlockExpression?.Calc(formulas) ?? true)));
        passedDays = new(lifetime, () => DidFeatureOpen ? time.TotalDays(time.Now) - time.TotalDays(Data.LocalTimeStart.Value) : 0);
        remainingSeconds = new(lifetime, CountSeconds);
    }

    public string Key => Def.key;
    public List<string> DailyMissionTasksKeys => Def.dailyMissionTasksKeys;
    public int UnlockableDays => Def.unlockableDays;
    public int TotalMilestones => Def.milestoneRewardsStoreItems.Count;
    public bool IsFinished => Data.IsFinished.Value;
    public bool IsEnabled => isEnabled.Value;

    /// <summary>It was begun. From then on it goes on until its end, whatever its conditions say.</summary>
    public bool DidFeatureOpen => Data.IsLocalEventFirstOpen.Value;

    /// <summary>The player knows what it is.</summary>
    public bool IsIntroduced => Data.IsShownIntro.Value;

    /// <summary>The last day that is open. It never goes back, whatever the clock does.</summary>
    public int CurrentSavedDayIndex => Data.CurrentDayIndex.Value;

    public int CurrentDayIndex => Math.Clamp(passedDays.Value, CurrentSavedDayIndex, Math.Max(UnlockableDays - 1, CurrentSavedDayIndex));

    /// <summary>Another day has begun, or the clock was put back by more than the day that it may take to catch up.</summary>
    public bool DayIndexChanged => CurrentDayIndex != CurrentSavedDayIndex || IsClockBehind;

    public bool IsClockBehind => passedDays.Value < CurrentSavedDayIndex - 1;

    public bool ShouldFinish => DidFeatureOpen && !IsFinished && RemainingSeconds <= 0;
    public string LastFinishedTaskKey => Data.LastFinishedTaskKey.Value;
    public string LastFinishedTaskIconKey => Data.LastFinishedTaskIconKey.Value;

    /// <summary>Until the end, at a midnight. 0 before the beginning.</summary>
    public int RemainingSeconds => remainingSeconds.Value;

    public bool IsUnlockedByDayIndex(int day) => DidFeatureOpen && day <= CurrentSavedDayIndex;

    public string GetMilestoneDataKeyById(int id) => Key + Def.milestoneRewardsStoreItems[id];

    public bool GetIsMilestoneDataRewardedById(int id) => Data.Milestones.TryGetValue(GetMilestoneDataKeyById(id), out var state) && state == 1;

    /// <summary>The share of all Stamps that opens a chest.</summary>
    public float GetMilestoneProgressNeeded(int id) => Def.progressForMilestonesNormalized[id];

    public List<DropDef> GetMilestoneRewards(int id) => storeItems.Get(Def.milestoneRewardsStoreItems[id]).extraDrops;

    int CountSeconds()
    {
        if (!DidFeatureOpen) return 0;
        var daysLeft = Def.totalDays - 1 - Math.Max(passedDays.Value, CurrentSavedDayIndex);
        return Math.Max(0, (int)(time.Tomorrow - time.Now).TotalSeconds + daysLeft * SecondsOfDay);
    }
}

/// <summary>All programmes, of which one runs at a time.</summary>
public sealed class DailyMissionsModels : KeyedSingleInstanceModel<DailyMissionsDef, DailyMissionsData, DailyMissionsModel>
{
    readonly Computed<DailyMissionsModel?> active;

    public DailyMissionsModels(
        Lifetime lifetime, Func<DailyMissionsDef, DailyMissionsData, DailyMissionsModel> factory, LookupCollection<DailyMissionsDef> defs, GameData gameData)
        : base(lifetime, factory, defs, gameData.DailyMissionsData.Lookup)
    {
        active = new(lifetime, () =>
        {
            DailyMissionsModel? first = null;
            foreach (var def in defs.Items)
            {
                if (!TryGet(def.key, out var programme) || !programme.IsEnabled) continue;
                if (programme.DidFeatureOpen) return programme;
                first ??= programme;
            }

            return first;
        });
    }

    /// <summary>The one that has begun, else the first of the table that may begin.</summary>
    public DailyMissionsModel? GetFirstAvailable() => active.Value;

    public bool TryGet([System.Diagnostics.CodeAnalysis.NotNullWhen(true)] out DailyMissionsModel? programme) => (programme = active.Value) is not null;
}
