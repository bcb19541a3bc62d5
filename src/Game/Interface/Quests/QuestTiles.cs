using System.Numerics;

namespace Grellix.Game;

/// <summary>Puts tiles together, as quests show them at several places.</summary>
static class QuestTiles
{
    const int MostAtOnce = 5;
    const float Gap = 20;

    /// <summary>A tile for each goal.</summary>
    public static Widget OfGoals(QuestGoalModel goals, QuestElementType type = QuestElementType.Default, int mostPerLine = 4) => new GridFlowWidget
    {
        Children = [.. goals.Goals.Select(goal => new QuestElementWidget(goals.Key, goal.Key, goal.Type) { Key = goal.Key, ElementType = type })],
        MostPerLine = mostPerLine,
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = new Vector2(16),
    };

    /// <summary>Cards below each other. A few take no more room than they need.</summary>
    public static Widget List(IReadOnlyList<Widget> cards, ScrollController? scrolling = null) =>
        cards.Count <= MostAtOnce ? new ColumnWidget { Children = cards, Gap = Gap } : new ScrollListWidget { Children = cards, Gap = Gap, Controller = scrolling };

    /// <summary>What a card shows of a quest's rewards: a picture, and an amount unless it is a thing.</summary>
    public static (string Key, BigDouble Amount) FirstRewardOf(this CurrenciesModel currencies, QuestModel quest) => quest.Def.dropRewards switch
    {
        [CurrencyDropDef, ..] => quest.DropRewards[0] is CurrencyDropDef currency ? (currency.currency, currencies.CalculateAmount(currency)) : ("", BigDouble.Zero),
        [DecorationDropDef thing, ..] => (thing.key, BigDouble.Zero),
        [HeroSkinDropDef skin, ..] => (skin.heroSkin, BigDouble.Zero),
        [UpgradeDropDef upgrade, ..] => (upgrade.key, BigDouble.Zero),
        [CardDropDef card, ..] => (card.key, BigDouble.Zero),
        [CardPackDropDef, ..] => ("cards", BigDouble.Zero),
        [ExpDropDef exp, ..] => (exp.type, exp.amount ?? BigDouble.Zero),
        _ => ("", BigDouble.Zero),
    };
}
