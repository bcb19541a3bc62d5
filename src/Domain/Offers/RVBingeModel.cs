namespace Grellix.Domain;

/// <summary>Several short films in a row, with a present after some of them. Each counts from the one before.</summary>
public sealed class RVBingeModel : Model<RVBingeDef, RVBingeData>
{
    const string DefaultPlacement = "rv_binge";

    readonly ITimeService time;
    readonly AppSharedFormulaContext formulas;
    readonly IAdvertising advertising;
    readonly LocationsModel locations;
    readonly Atom<bool> shouldPopUp;
    readonly Computed<bool> adAvailable;
    readonly Computed<int> secondsBeforeEnd;

    public RVBingeModel(
        Lifetime lifetime, RVBingeDef def, RVBingeData data, ITimeService time, AppSharedFormulaContext formulas, IAdvertising advertising, LocationsModel locations) : base(lifetime, def, data)
    {
        this.time = time;
        this.formulas = formulas;
        this.advertising = advertising;
        this.locations = locations;
        shouldPopUp = new Atom<bool>(lifetime, false);
        adAvailable = new Computed<bool>(lifetime, () => advertising.IsRewardedAdReady(Placement));
        secondsBeforeEnd = new Computed<int>(lifetime, () => (int)Math.Clamp(TimeBeforeEnd.TotalSeconds, 0, int.MaxValue));
    }

    public string Key => Def.key;
    public string? ButtonTemplate => Def.buttonTemplate;
    public string? PopupTemplate => Def.popupTemplate;
    public bool PopupOnStart => Def.showOnSessionStart;
    public float DurationHours => Def.durationHours;
    public float DelayBeforeClaim => Def.delayBeforeClaim;
    public string Placement => Def.adPlacementOverride ?? DefaultPlacement;
    public string AdUnitId => Def.androidAdUnit;

    public bool IsActive => Data.IsActive.Value;
    public bool IsExpired => Data.IsExpired.Value;
    public int AdsWatched => Data.AdsWatched.Value;

    /// <summary>The player knows of it, so it doesn't open by itself any more.</summary>
    public bool WasSeen => Data.WasSeen.Value || AdsWatched > 0;

    /// <summary>It wants to open its page by itself.</summary>
    public bool ShouldPopUp { get => shouldPopUp.Value; set => shouldPopUp.Value = value; }

    /// <summary>A film of its own is being fetched.</summary>
    public bool AdCaching { get; set; }

    /// <summary>The player looks at it. Meanwhile it doesn't end.</summary>
    public bool IsPageOpen { get; set; }

    public int MilestoneReached => CountMilestones(AdsWatched);

    public bool LastMilestoneReached => MilestoneReached == Def.milestoneAds.Count;

    /// <summary>The player can go on with it now.</summary>
    public bool IsAvailable => IsActive && !IsExpired && !LastMilestoneReached;

    public bool AdAvailable => adAvailable.Value;

    public GameTime StartTime => IsDated ? Def.startTime : Data.StartTime.Value;

    public GameTime EndTime => StartTime.Add(TimeSpan.FromHours(DurationHours));

    public TimeSpan TimeBeforeEnd => EndTime - time.Now;

    public int SecondsBeforeEnd => secondsBeforeEnd.Value;

    public bool ShouldExpire => TimeBeforeEnd <= TimeSpan.Zero;

    /// <summary>It began in the future: the clock was put back.</summary>
    public bool HasWrongTime => IsActive && !IsDated && StartTime > time.Now;

    public bool IsSegmentConditionMet => Def.userSegmentationPredicate?.Calc(formulas) != false;

    public bool IsTriggerConditionMet => IsLevelConditionMet && Def.conditionPredicate?.Calc(formulas) != false;

    public bool IsLevelConditionMet => locations.Main.Level is var level && !(level < Def.minLevel) && !(level > Def.maxLevel);

    /// <summary>One with a date has to wait for it.</summary>
    public bool IsValid => !IsDated || time.InPast(StartTime) && !ShouldExpire;

    public bool CanBeStarted => !IsActive && !IsExpired && IsValid && IsSegmentConditionMet && IsTriggerConditionMet;

    bool IsDated => Def.triggerPoint == TriggerCategory.DateTime;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable($"RVBinge_{Key}_active", () => IsActive ? 1 : 0);
        if (IsActive) CacheRewardedAd();
    }

    public void Start()
    {
        Data.StartTime.Value = time.Now;
        (Data.IsActive.Value, Data.WasSeen.Value) = (true, false);
        ShouldPopUp = true;
    }

    /// <param name="milestone">From 1.</param>
    public List<DropDef> GetMilestoneReward(int milestone) => Def.milestoneDrops[milestone - 1];

    public void CacheRewardedAd()
    {
        AdCaching = true;
        advertising.CacheAdditionalRewarded(AdUnitId);
        if (!advertising.AdditionalRewardedToCache.Contains(AdUnitId)) advertising.AdditionalRewardedToCache.Add(AdUnitId);
    }

    /// <summary>How many milestones so many films reach.</summary>
    int CountMilestones(int films)
    {
        var (needed, count) = (0, 0);
        foreach (var step in Def.milestoneAds)
        {
            needed += step;
            if (needed > films) break;
            count++;
        }

        return count;
    }
}

/// <summary>All binges. Only one at a time can be played.</summary>
public sealed class RVBingesModel(
    Lifetime lifetime, Func<RVBingeDef, RVBingeData, RVBingeModel> factory, LookupCollection<RVBingeDef> defs, GameData gameData, GamePropertiesModel properties,
    IAnalytics analytics, AppSharedFormulaContext formulas, LiveOpsAnalytics liveOps) : KeyedSingleInstanceModel<RVBingeDef, RVBingeData, RVBingeModel>(lifetime, factory, defs, gameData.RVBinges.Lookup)
{
    public new List<RVBingeModel> Values => base.Values;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable("RVs_per_day", GetRVsWatchedPerDay);
    }

    /// <summary>Starts a binge if it may begin now.</summary>
    public void Trigger(string key)
    {
        if (!TryGet(key, out var binge))
        {
            Log.Error($"RV binge {key} can't be found");
            return;
        }

        if (!binge.IsSegmentConditionMet || !binge.IsTriggerConditionMet || Values.Exists(other => other != binge && other.IsAvailable)) return;
        binge.Start();
        SendEvent(binge, "automatic", "opened");
        liveOps.SendUserLiveOps();
    }

    public void SendEvent(RVBingeModel rvBinge, string source, string action) =>
        analytics.Send(new UIInteractionAnalyticsEvent("popUp", rvBinge.Key, source, action, rvBinge.AdAvailable, rvBinge.AdsWatched));

    /// <summary>How many films he has watched on a day, on average.</summary>
    public BigDouble GetRVsWatchedPerDay()
    {
        int days = gameData.UserStats.DaysCount.Value;
        return days == 0 ? BigDouble.Zero : (float)properties.Get(AdGameProperties.RewardedSucceed) / days;
    }
}

public sealed class RVBingesModule : KeyedModelModule<RVBingeDef, RVBingeData, RVBingeModel, RVBingesModel>;
