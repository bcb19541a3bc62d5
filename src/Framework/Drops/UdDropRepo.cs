namespace Grellix.Framework;

/// <summary>Rewards that the player has earned but not received yet, the oldest first.</summary>
public sealed class UdDropRepo : UdObject
{
    public readonly UdDict<UdDrop> Dict;

    public UdDropRepo(UdArgs args) : base(args) => Dict = new(Child("list"), static args => new UdDrop(args));

    public bool IsEmpty => Dict.Count == 0;

    public UdDrop First => Dict.MinBy(drop => drop.Index) ?? throw new InvalidOperationException("No drop is queued");

    public UdDrop Get(string guid) => Dict.Get(guid);

    public bool Contains(string guid) => Dict.ContainsKey(guid);

    /// <summary>The record stays readable for the rest of the command.</summary>
    public UdDrop Dequeue(string guid)
    {
        var drop = Dict.Get(guid);
        Dict.Remove(guid);
        return drop;
    }

    public UdDrop CreateInternal(Drop drop, DropSourceType sourceType, string? sourceName, string? sourceKey, bool newCollectScreen, ScreenType screenType)
    {
        var index = IsEmpty ? 0 : Dict.Max(queued => queued.Index) + 1;
        var record = Dict.Create(Guid.NewGuid().ToString());
        record.Set(drop, index, sourceType, sourceName, sourceKey, newCollectScreen, screenType);
        return record;
    }
}

/// <summary>One waiting reward: what it is, where it came from and how it is shown.</summary>
public sealed class UdDrop : UdObject
{
    readonly UdValue<Drop> drop;
    readonly UdValue<int> index;
    readonly UdValue<int> sourceType;
    readonly UdValue<string?> sourceName;
    readonly UdValue<string?> sourceKey;
    readonly UdValue<bool> newCollectScreen;
    readonly UdValue<int> screenType;

    public UdDrop(UdArgs args) : base(args)
    {
        drop = new(Child("drop"), Drop.None);
        index = Child("ind");
        sourceType = Child("src_type");
        sourceName = Child("src_name");
        sourceKey = Child("src_key");
        newCollectScreen = Child("new_collect_screen");
        screenType = Child("screen_type");
    }

    public string Guid => MyKey;

    /// <summary>When it came, or the game was loaded with it.</summary>
    public double Since { get; } = Clock.Time;

    public Drop Drop => drop.Value;

    public int Index => index.Value;

    public DropSourceType SourceType => (DropSourceType)sourceType.Value;

    public string? SourceName => sourceName.Value;

    public string? SourceKey => sourceKey.Value;

    public bool NewCollectScreen => newCollectScreen.Value;

    public ScreenType ScreenType => (ScreenType)screenType.Value;

    /// <summary>Its page collects it at once. Otherwise the player does, with a button.</summary>
    public bool OpensByItself => NewCollectScreen && !string.IsNullOrEmpty(Drop.ItemKey);

    public void Set(Drop drop, int index, DropSourceType sourceType, string? sourceName, string? sourceKey, bool newCollectScreen, ScreenType screenType)
    {
        this.drop.Value = drop;
        this.index.Value = index;
        this.sourceType.Value = (int)sourceType;
        this.sourceName.Value = sourceName;
        this.sourceKey.Value = sourceKey;
        this.newCollectScreen.Value = newCollectScreen;
        this.screenType.Value = (int)screenType;
    }
}
