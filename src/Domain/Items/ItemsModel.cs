namespace Grellix.Domain;

/// <summary>The items that the player owns for ever or for a time. Conditions can ask for one by its key.</summary>
public sealed class ItemsModel(Lifetime lifetime, UdItemsData data, LookupCollection<ItemDef> defs, AppSharedFormulaContext formulas, ITimeService time) : Model(lifetime)
{
    const double SecondsBetweenLooks = 30;

    public UdItemsData Data { get; } = data;

    public List<ItemDef> ItemDefs => defs.Items;

    public override void Initialize()
    {
        base.Initialize();
        formulas.RegisterVariable(name => Data.UnlockedItems.ContainsKey(name) ? () => Has(name) ? 1 : 0 : null);
    }

    public bool Has(string itemKey) => Data.HasItem(itemKey);

    public void Add(string itemKey) => Data.AddItem(itemKey);

    public void Remove(string itemKey) => Data.RemoveItem(itemKey);

    public void SetEndTime(string key, GameTime time) => Data.SetEndTime(key, time);

    /// <summary>As long as it waits, its end moves on with the clock.</summary>
    public GameTime GetEndTime(string key) => IsWaiting(key) ? Data.GetEndTime(key).Add(time.Now - Data.UnlockedItems[key].SeenAt.Value) : Data.GetEndTime(key);

    public bool IsWaiting(string key) => Data.UnlockedItems.TryGetValue(key, out var item) && item.IsWaiting.Value;

    /// <summary>Its end must move before its time runs on: it has waited, or the clock was set back.</summary>
    public bool HasStoodStill(string key) => IsWaiting(key) || time.InFuture(Data.UnlockedItems[key].SeenAt.Value);

    /// <summary>Some time has passed since the clock was looked at.</summary>
    public bool MustKeepTime(string key) => time.SecondsSince(Data.UnlockedItems[key].SeenAt.Value) > SecondsBetweenLooks;
}

public sealed class ItemsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<ItemsModel>();

    public override Task Install(Resolver resolver) => resolver.Register<ItemsModel>().ToAsync<ItemsModel>();
}
