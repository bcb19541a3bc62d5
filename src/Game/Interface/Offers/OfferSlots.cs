namespace Grellix.Game;

/// <summary>An upgrade, as offers show it.</summary>
public readonly record struct UpgradeOfferSlot(bool active, string amount, string key);

static class OfferSlots
{
    const int MostSlots = 4;

    /// <summary>The currencies of a reward, as offers show them.</summary>
    public static List<OfferSlot> SlotsOf(this List<DropDef> drops, CurrenciesModel currencies)
    {
        List<OfferSlot> slots = [];
        foreach (var drop in drops)
        {
            var slot = default(OfferSlot);
            if (drop.TryGetOfferSlot(currencies, ref slot)) slots.Add(slot);
        }

        return slots;
    }

    /// <summary>The names by which a template shows them: "slot1_active", "slot1_amount", "slot1_key", "slot2_active" …</summary>
    public static IEnumerable<AutoViewVariableBinding> Slots(this AutoView view, Func<List<OfferSlot>> slots, int count = MostSlots) => Enumerable.Range(0, count).SelectMany(index => new[]
    {
        view.Variable($"slot{index + 1}_active", () => slots().ElementAtOrDefault(index).active, index == 0),
        view.Variable($"slot{index + 1}_amount", () => slots().ElementAtOrDefault(index).amount, 50),
        view.Variable($"slot{index + 1}_key", () => slots().ElementAtOrDefault(index).key ?? "", CurrencyKeys.HardCurrency),
    });
}
