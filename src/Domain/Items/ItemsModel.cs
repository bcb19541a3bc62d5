namespace Grellix.Domain;

/// <summary>The items that the player owns for ever or for a time. Conditions can ask for one by its key.</summary>
public sealed class ItemsModel(Lifetime lifetime, UdItemsData data, LookupCollection<ItemDef> defs, AppSharedFormulaContext formulas) : Model(lifetime)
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

    public GameTime GetEndTime(string key) => Data.GetEndTime(key);

    /// <summary>Some time has passed since the clock was looked at, or it was set back.</summary>
    public bool MustKeepTime(string key, ITimeService time) => Data.UnlockedItems[key].SeenAt.Value is var seen && (time.InFuture(seen) || time.SecondsSince(seen) > SecondsBetweenLooks);
}

public sealed class ItemsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<ItemsModel>();

    public override Task Install(Resolver resolver) => resolver.Register<ItemsModel>().ToAsync<ItemsModel>();
}
