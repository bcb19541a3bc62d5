/*
 * Looks up saved items by key and reads or changes them without creating any, so an unknown key
 * counts as not owned and writes to it do nothing.
 */
namespace Grellix.Domain;

/// <summary>The items that the player owns.</summary>
public sealed class UdItemsData : UdObject
{
    public readonly UdDict<ItemData> UnlockedItems;

    public UdItemsData(UdArgs args) : base(args)
    {
        UnlockedItems = new(Child("unlocked_items"), static args => new ItemData(args));
    }

    public bool HasItem(string key) => UnlockedItems.TryGetValue(key, out var item) && item.IsCollected.Value;

    public void AddItem(string key)
    {
        if (UnlockedItems.TryGetValue(key, out var item)) item.IsCollected.Value = true;
    }

    /// <summary>
    /// Only the ownership goes: the entry and its end time stay, so the same key can be given again
    /// later.
    /// </summary>
    public void RemoveItem(string key)
    {
        if (UnlockedItems.TryGetValue(key, out var item)) item.IsCollected.Value = false;
    }

    public void SetEndTime(string key, GameTime time)
    {
        if (UnlockedItems.TryGetValue(key, out var item)) item.EndTime.Value = time;
    }

    public GameTime GetEndTime(string key) => UnlockedItems.TryGetValue(key, out var item) ? item.EndTime.Value : default;
}
