namespace Grellix.Domain;

/// <summary>Draws cards for a pack, and shares its parts out among them.</summary>
public readonly record struct BuildCardPackDropCommand(CardPackDropDef Def) : ICommand<Drop>;

public sealed class BuildCardPackDropCommandHandler(CardsModel cards, LocationsModel locations, AppSharedFormulaContext formulas) : ICommandHandler<BuildCardPackDropCommand, Drop>
{
    const float MIN_CARD_WEIGHT = 10;
    const float MAX_CARD_WEIGHT = 100;

    public Drop Execute(CommandContext context, BuildCardPackDropCommand command)
    {
        var drops = new List<Drop>();
        foreach (var variant in command.Def.drops) Draw(command.Def, variant, drops);
        return Drop.LootBox("lootbox", command.Def.key, [.. drops]);
    }

    void Draw(CardPackDropDef pack, CardDropVariant variant, List<Drop> drops)
    {
        if (variant.count is null) return;
        var all = (pack.anyLocation ? cards.AllValues : cards.LocationValues).FindAll(card => !pack.requireLevel || card.RequiredLevel <= locations.Current.Level);
        var pool = all.FindAll(card => card.Rarity == variant.rarity);
        if (pool.Count == 0) return;

        // What is finished leaves its place to others, as long as there are any: to those that are nearly as rare.
        if (all.FindAll(static card => card.WantsParts).GroupBy(static card => card.Rarity).OrderByDescending(static same => same.Key).MinBy(same => Math.Abs(same.Key - variant.rarity)) is { } wanted) pool = [.. wanted];

        // Few different cards: at most about the root of all there are. One can come twice.
        var count = Math.Min(Chance.Number(1, pool.Count), MathF.Round(MathF.Sqrt(pool.Count)));
        var picks = new List<(CardModel Card, float Weight)>();
        while (picks.Count < count) picks.Add((pool.RandomElement(), Chance.Number(MIN_CARD_WEIGHT, MAX_CARD_WEIGHT)));

        var (left, weights) = (variant.count.Calc(formulas).ToFloatUnsafe(), picks.Sum(static pick => pick.Weight));
        var share = left / weights;
        foreach (var (card, weight) in picks)
        {
            var parts = (int)(pack.isExact ? MathF.Round(left * weight / weights) : MathF.Ceiling(share * weight));
            (left, weights) = (left - parts, weights - weight);
            if (parts > 0) drops.Add(Drop.Int("card", card.Key, parts));
        }
    }
}
