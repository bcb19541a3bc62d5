namespace Grellix.Domain;

/// <summary>A chest that gains a reward every so many seconds until it is opened.</summary>
public sealed class TimedChestModel : Model<TimedChestDef, TimedChestData>
{
    readonly LocationsModel locations;
    readonly Computed<float> secondsSinceCollect;
    readonly Computed<int> stackCount;

    public TimedChestModel(Lifetime lifetime, TimedChestDef def, TimedChestData data, ITimeService time, LocationsModel locations) : base(lifetime, def, data)
    {
        this.locations = locations;
        secondsSinceCollect = new Computed<float>(lifetime, () => (float)time.SecondsSince(Data.LastCollectTime.Value));
        stackCount = new Computed<int>(lifetime, () => Math.Min(MaxStack, (int)(SecondsSinceCollect / WaitSeconds)));
    }

    public string Key => Def.key;
    public int MaxStack => Def.maxStack;
    public int WaitSeconds => Def.waitSeconds;
    public float SecondsSinceCollect => secondsSinceCollect.Value;

    /// <summary>Also goes round when nothing more fits.</summary>
    public float SecondsUntilNext => WaitSeconds - SecondsSinceCollect % WaitSeconds;

    /// <summary>How many rewards wait in it.</summary>
    public int StackCount => stackCount.Value;

    public bool HasRewards => StackCount > 0;

    /// <summary>It stands in the place where the player is.</summary>
    public bool IsAvailable => Def.location == locations.Current.Key;
}

/// <summary>The timed chests of all places.</summary>
public sealed class TimedChestsModel(Lifetime lifetime, Func<TimedChestDef, TimedChestData, TimedChestModel> factory, LookupCollection<TimedChestDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<TimedChestDef, TimedChestData, TimedChestModel>(lifetime, factory, defs, gameData.TimedChests.Lookup)
{
    public IReadOnlyList<TimedChestModel> AllValues => Values;

    /// <summary>Those of the place where the player is.</summary>
    public List<TimedChestModel> LocationValues => Values.FindAll(static chest => chest.IsAvailable);
}

public sealed class TimedChestsModule : KeyedModelModule<TimedChestDef, TimedChestData, TimedChestModel, TimedChestsModel>;
