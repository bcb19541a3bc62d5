using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// Shows what hangs over buildings, units and creatures once while the loading screen covers it. The first of each kind
/// takes longer than a frame, because its template is read and its code compiled, and in play that would be a stutter.
/// </summary>
static class WorldUiRehearsal
{
    /// <summary>The first is made, the next one laid out and painted.</summary>
    const int Frames = 2;

    public static async Task Play(UiDynamicContext context, ConstructionModel? construction, UnitModel? unit, Vector3 place)
    {
        using var signs = new UiDataPublisher<ConstructionUiDynamicData>(context, static lifetime => new(lifetime));
        using var bars = new UiDataPublisher<UnitHealthBarUiDynamicData>(context, static lifetime => new(lifetime));
        using var gains = new UiDataPublisher<HeroExperienceEffectDynamicData>(context, static lifetime => new(lifetime));
        using var sales = new UiDataPublisher<SaleSumUiDynamicData>(context, static lifetime => new(lifetime));
        if (construction is not null)
        {
            var sign = signs.Take();
            (sign.ConstructionKey, sign.WorldPos, sign.Scale) = (construction.Key, place, 1);
            signs.Show(sign);
        }

        if (unit is not null)
        {
            var bar = bars.Take();
            (bar.UnitKey, bar.Health, bar.MaxHealth, bar.WorldPos, bar.Scale) = (unit.Key, 1, 2, place, 1);
            bars.Show(bar);
        }

        var gain = gains.Take();
        (gain.Experience, gain.Multiplier, gain.WorldPos, gain.Scale) = (1, 1, place, 1);
        gains.Show(gain);
        var sale = sales.Take();
        (sale.Sums, sale.WorldPos) = ([(CurrencyKeys.Money, 1)], place);
        sales.Show(sale);
        await Wait.Frames(Frames);
    }
}
