using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>Puts tiles together, as quests show them at several places.</summary>
static class QuestTiles
{
    const int MostAtOnce = 3;
    const float Gap = 20;

    /// <summary>A tile for each goal, or for each of its pieces.</summary>
    /// <param name="goals">Of the quest.</param>
    /// <param name="type">How a tile looks.</param>
    /// <param name="mostPerLine">So many stand beside each other.</param>
    /// <param name="showQuest">Called with a tap on one that is a quest of its own and isn't done.</param>
    /// <param name="onlyMissing">As long as something is left to build, no tick stands there for what came before it.</param>
    public static Widget OfGoals(QuestGoalModel goals, QuestElementType type = QuestElementType.Default, int mostPerLine = 4, Action<string>? showQuest = null, bool onlyMissing = false) => new GridFlowWidget
    {
        Children = [.. QuestGuide.PiecesOf(goals).Where(piece => !onlyMissing || !piece.IsDone || piece.Goal.Type != GoalType.ConstructionLevel || goals.HasEnoughWithCargo).Select(piece => new QuestElementWidget(piece.Goal.QuestKey, piece.Goal.Key, piece.Goal.Type)
        {
            Key = piece.Goal.Key,
            ElementType = type,
            IsDone = piece.IsDone ? true : null,
            OnExpand = showQuest is not null && piece.Goal.Type == GoalType.Quest ? () => showQuest(piece.Goal.Key) : null,
        })],
        MostPerLine = SpreadEvenly(QuestGuide.PiecesOf(goals).Count(), mostPerLine),
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = new Vector2(16),
    };

    /// <summary>The parts of a big quest beside each other. Of those whose turn comes later only the shape is seen, and where they are.</summary>
    /// <param name="goals">Of the quest.</param>
    /// <param name="showQuest">Called with a tap on one that can be sought now.</param>
    /// <param name="tellLater">The same of one that comes later.</param>
    public static Widget OfParts(QuestGoalModel goals, Action<string>? showQuest, Action<string>? tellLater) => new GridFlowWidget
    {
        Children = [.. QuestGuide.PiecesOf(goals).Select(piece =>
        {
            var isLater = !piece.IsDone && !QuestGuide.HasTurn(piece.Goal);
            return new QuestElementWidget(piece.Goal.QuestKey, piece.Goal.Key, piece.Goal.Type)
            {
                Key = piece.Goal.Key,
                ElementType = QuestElementType.Part,
                IsDone = piece.IsDone ? true : null,
                IsLater = isLater,
                OnExpand = piece.Goal.Type == GoalType.Quest && (isLater ? tellLater : showQuest) is { } answer ? () => answer(piece.Goal.Key) : null,
            };
        })],
        MostPerLine = 6,
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = new Vector2(10),
    };

    /// <summary>Six are three and three, not four and two.</summary>
    static int SpreadEvenly(int count, int most) => count <= most ? most : (int)MathF.Ceiling(count / MathF.Ceiling((float)count / most));

    /// <summary>Cards below each other. A few take no more room than they need.</summary>
    public static Widget List(IReadOnlyList<Widget> cards, ScrollController? scrolling = null) =>
        cards.Count <= MostAtOnce ? new ColumnWidget { Children = cards, Gap = Gap } : new ScrollListWidget { Children = cards, Gap = Gap, Controller = scrolling };

    /// <summary>What is shown of a reward.</summary>
    public static QuestReward Describe(this World world, DropDef reward) => reward switch
    {
        CurrencyDropDef currency => new(currency.currency, world.Get<CurrenciesModel>().CalculateAmount(currency)),
        BoosterDropDef booster when world.Get<TimedLimitedBoostersModel>().Get(booster.key) is var running => new(running.Icon, Seconds: running.Duration, Use: LocalizationService.Localize($"REWARD_USE_{booster.key}")),
        ItemDropDef item => new(item.key, Seconds: item.duration),
        CardDropDef card => new(card.key, card.shards, Use: string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("REWARD_CARD"), RewardUses.OfCard(card.key))),
        CardPackDropDef => new(QuestReward.Scraps), // how many is drawn only then
        DecorationDropDef thing => new(thing.key, Use: RewardUses.OfDecoration(thing.key)),
        HeroSkinDropDef drop when world.Get<HeroSkinsModel>().Get(drop.heroSkin) is var skin => new(drop.heroSkin, Use: RewardUses.OfSkin(skin), IsCostume: skin.Type == HeroSkinType.PlayerBody),
        UpgradeDropDef upgrade => new(upgrade.key),
        ExpDropDef exp => new(exp.type, exp.amount ?? BigDouble.Zero),
        _ => new(""),
    };
}

/// <param name="Key">Of its picture.</param>
/// <param name="Amount">None for a thing.</param>
/// <param name="Seconds">How long it works.</param>
/// <param name="Use">What it does, if its picture alone doesn't say so.</param>
/// <param name="IsCostume">Its name alone doesn't say so: "Polar".</param>
readonly record struct QuestReward(string Key, BigDouble Amount = default, int Seconds = 0, string Use = "", bool IsCostume = false)
{
    public const string Scraps = "cards";

    /// <summary>So many of something, and no more is to be said.</summary>
    public bool IsAmount => Amount > BigDouble.Zero && Use.Length == 0;

    public string Picture => $"<sprite name={Key}>";

    /// <summary>What is greatest comes first: things, then cards, and what works only for a while. Amounts come last, so words always stand before numbers.</summary>
    public int Rank => IsAmount ? 3 : Seconds > 0 ? 2 : Amount > BigDouble.Zero || Key == Scraps ? 1 : 0;

    /// <summary>Of a card he gets scraps: beside a number its own picture would be taken for what that shows.</summary>
    public string SayWithPicture() => Amount <= BigDouble.Zero ? Picture : $"{BigString.ToString(Amount)}{(IsAmount ? Picture : $"<sprite name={Scraps}>")}";

    /// <summary>In words. Nothing, if there are none.</summary>
    public string Say()
    {
        var use = Use.Length > 0 ? Use : Find($"REWARD_USE_{Key}");
        return IsCostume ? string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("REWARD_COSTUME"), Find(Key))
            : Amount > BigDouble.Zero && Use.Length > 0 ? Use
            : Amount > BigDouble.Zero && Find(Key).Length > 0 ? Amounts.Say(BigString.ToString(Amount), Key)
            : Seconds > 0 && use.Length > 0 ? $"{use}: {StepWording.TimeOf(Seconds)}"
            : Find(Key) is { Length: > 0 } name ? name : use;
    }

    /// <summary>Of a boost only what it does, not how long.</summary>
    public string SayShortly() => Seconds > 0 && Use.Length > 0 ? Use : Say();

    static string Find(string key) => LocalizationService.HasKey(key, LocalizationService.LANG_EN) ? LocalizationService.Localize(key) : "";
}
