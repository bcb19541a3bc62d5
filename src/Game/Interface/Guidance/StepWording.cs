using System.Globalization;
using System.Text.RegularExpressions;

namespace Grellix.Game;

public static partial class UiConstants
{
    /// <summary>What the line at the top says around a <see cref="NextStep"/>.</summary>
    [TextsOf("{0}")]
    public static class Guidance
    {
        public const string FIRST = "GUIDE_FIRST";

        /// <summary>Before what he can do only since he has grown.</summary>
        public const string NEW = "GUIDE_NEW";

        /// <summary>Which of several steps comes next, and what they lead to.</summary>
        public const string LATER = "QUEST_LATER";

        /// <summary>Why he is shown something that he hasn't asked for: it is one of several steps.</summary>
        public const string STEP_TO = "GUIDE_STEP_TO";

        /// <summary>The same where that goal stands above it.</summary>
        public const string STEP = "GUIDE_STEP";

        /// <summary>The same of a size that he reaches only in another land.</summary>
        public const string TO_GROW = "GUIDE_TO_GROW";

        public const string REST = "QUEST_GET_WELL";
        public const string UNLOAD = "QUEST_SELL";

        /// <summary>The same while smaller animals than those he hunts would still fit.</summary>
        public const string UNLOAD_SOON = "QUEST_SELL_SOON";
        public const string TREASURE = "GUIDE_TREASURE";
        public const string DELIVER = "GUIDE_DELIVER";
        public const string COMPASS = "GUIDE_COMPASS";
        public const string DONE = "QUEST_DONE", TAKEN = "QUEST_REWARD_TAKEN";
        public const string DONE_QUEST = "QUEST_DONE_NAMED";
        public const string QUESTS_DONE = "QUESTS_DONE";
        public const string CLAIM = "Claim";
        public const string CLAIM_ALL = "MISSIONS_CLAIM_ALL";

        /// <summary>The reward is taken on the page that this opens.</summary>
        public const string CHOOSE = "QUEST_CHOOSE";

        /// <summary>On a button behind which a quest pays so much, or more for a film.</summary>
        public const string OR_FILM = "QUEST_OR_FILM";

        /// <summary>On the button that pays so much instead of what the one above it pays.</summary>
        public const string OR = "QUEST_OR";
        public const string OPEN = "Open";

        public const string BRING = "QUEST_BRING";

        /// <summary>The same with the place.</summary>
        public const string BRING_TO_SHORT = "QUEST_BRING_TO_SHORT";
        public const string MEND = "GUIDE_MEND";
        public const string MENDED = "GUIDE_MENDED";
        public const string HAVE = "GUIDE_HAVE";
        public const string TAP = "GUIDE_TAP";
        public const string PRICE = "GUIDE_PRICE";

        /// <summary>Research takes its price little by little.</summary>
        public const string BEGIN = "GUIDE_BEGIN";
        public const string FREE = "GUIDE_FREE";
        public const string TO_GO = "GUIDE_TO_GO";

        /// <summary>The same behind something else, with less room.</summary>
        public const string STILL = "GUIDE_STILL";

        /// <summary>The same of what a gate only counts: it is no price, and he may spend it.</summary>
        public const string TO_EARN = "GUIDE_TO_EARN";
        public const string OF_LEVEL = "GUIDE_OF_LEVEL";

        /// <summary>Of a giant whom he has begun to catch.</summary>
        public const string HEALTH_LEFT = "GUIDE_HEALTH_LEFT";

        /// <summary>The same of another building than the one that the quest is about.</summary>
        public const string OF_BUILDING = "GUIDE_OF_BUILDING";

        /// <summary>Of several things he saves up for one after the other.</summary>
        public const string OF_NEXT = "GUIDE_OF_NEXT";
        public const string OF_SIZE = "GUIDE_OF_SIZE";

        /// <summary>The next size, where hardly any room is left.</summary>
        public const string SIZE_SHORT = "GUIDE_SIZE_SHORT";

        /// <summary>Before a reward that comes only with the last of many steps.</summary>
        public const string AT_END = "QUEST_REWARD_AT_END";

        /// <summary>Before what one of those steps pays.</summary>
        public const string ON_WAY = "QUEST_REWARD_ON_WAY";

        public const string UPGRADES = "GUIDE_UPGRADES";

        /// <summary>He stands there, and what he has waited for is ready.</summary>
        public const string READY_HERE = "GUIDE_READY_HERE";

        /// <summary>The same, and he needn't tap.</summary>
        public const string READY_BY_ITSELF = "GUIDE_READY_BY_ITSELF";
        public const string REWARD_LATER = "GUIDE_REWARD_LATER";
        public const string REWARD_IN_LIST = "GUIDE_REWARD_IN_LIST";

        /// <summary>He stands at the shop or the laboratory where he can buy it.</summary>
        public const string TAP_HERE = "GUIDE_TAP_HERE";

        /// <summary>Of a building whose levels come with what it sells: none of its prices is that of the level.</summary>
        public const string WITH_UPGRADES = "GUIDE_WITH_UPGRADES";

        /// <summary>The same while the price of the next one is missing.</summary>
        public const string OF_UPGRADE = "GUIDE_OF_UPGRADE";

        /// <summary>He can pay for what makes him stronger, and a tap leads there.</summary>
        public const string STRONGER_NOW = "GUIDE_STRONGER_NOW";

        public const string CARRIED = "GUIDE_CARRIED";

        /// <summary>The same while that place lies in another land: its name alone wouldn't help to find it.</summary>
        public const string CARRIED_LAND = "GUIDE_CARRIED_LAND";

        /// <summary>The same of the next one of several levels.</summary>
        public const string CARRIED_LEVEL = "GUIDE_CARRIED_LEVEL";

        /// <summary>The quest's title stands above it and says nothing of the fog. So this does.</summary>
        public const string FOG_CARRIED = "GUIDE_FOG_CARRIED";
        public const string FOG_CARRIER = "GUIDE_FOG_CARRIER";

        /// <summary>A crab brings home what he carries while he goes to where he pays.</summary>
        public const string CARRIER_PAY = "GUIDE_CARRIER_PAY";

        /// <summary>None comes while somebody attacks him.</summary>
        public const string CARRIER_AFRAID = "GUIDE_CARRIER_AFRAID";
        public const string CARRIED_FIRST = "GUIDE_CARRIED_FIRST";
        public const string GIVE = "QUEST_GIVE";
        public const string FASTER = "GUIDE_FASTER";
        public const string FOR = "GUIDE_FOR";

        /// <summary>The same, if it is what comes next.</summary>
        public const string AFTER = "GUIDE_AFTER";
        public const string GATE = "GUIDE_GATE";
        public const string MEANWHILE = "GUIDE_MEANWHILE";
        public const string GROWING = "GUIDE_GROWING";
        public const string NEXT_SIZE = "GUIDE_NEXT_SIZE";
        public const string ENOUGH_FOR_SIZE = "GUIDE_ENOUGH_FOR_SIZE";
        public const string WAY = "GUIDE_WAY";
        public const string DOOR = "GUIDE_DOOR";

        /// <summary>He is shown a door, and reads what he has asked for.</summary>
        public const string BEHIND_DOOR = "GUIDE_BEHIND_DOOR";
        public const string IN_EAST = "GUIDE_IN_EAST";

        /// <summary>In place of what a quest wants in a land that he has never seen.</summary>
        public const string TO_SNOW = "QUEST_TO_SNOW";

        /// <summary>While he is shown something else than his goal.</summary>
        public const string BACK = "GUIDE_BACK";
        public const string TO = "GUIDE_TO";
        public const string TODAY = "WHEN_TODAY";
        public const string TOMORROW = "WHEN_TOMORROW";
        public const string IN_DAYS = "WHEN_IN_DAYS";
    }
}

/// <summary>Puts a <see cref="NextStep"/> into words: what to do, and below it how far that is.</summary>
sealed partial class StepWording(QuestGoalsModel quests, CurrenciesModel currencies)
{
    const double SecondsPerMinute = 60, MinutesPerHour = 60, LongestInMinutes = 90;

    /// <summary>More would be too small to read.</summary>
    const int MostLetters = 32;

    const int MostLettersBesideButton = 25;

    /// <summary>It is no part of the goal's name, and makes that no smaller.</summary>
    const int MostLettersWithGain = 30;

    /// <summary>Two things and an amount have room in words.</summary>
    const int MostLettersOfReward = 30;

    static bool HasRoom => World.Default.Get<HeroesModel>().LocationPlayerOrNone is { } hero && hero.ShownCargo < HeroParameter.CargoCapacity.Whole(hero.CargoSize);

    public string TitleOf(NextStep step)
    {
        var isAim = quests.TryGet(step.Part, out var goals) && goals.Model.IsMainQuest;
        return step.Kind switch
        {
            _ when step.Task.Key == StepTexts.STRONGER => SayStronger(step),
            StepKind.Rest => step.Task.Key is null ? Text(UiConstants.Guidance.REST) : Say(step.Task),
            StepKind.Unload => Text(step.Currency.Length > 0 ? UiConstants.Guidance.TREASURE : HasRoom ? UiConstants.Guidance.UNLOAD_SOON : UiConstants.Guidance.UNLOAD, Text(step.About)),
            StepKind.Deliver => Text(UiConstants.Guidance.DELIVER, Text(step.Currency)),
            StepKind.Compass => Text(UiConstants.Guidance.COMPASS),
            StepKind.Sky or StepKind.Meet or StepKind.Warm => Say(step.Task),
            StepKind.Wait when SizeOf(step.Task) is { } size => Text(UiConstants.Guidance.GROWING, Number(size), LeftOf(step.Missing)),
            StepKind.HandIn when step.IsFirst => Text(UiConstants.Guidance.FIRST, QuestOf(step.Part)), // of another quest, which waits for this one
            StepKind.HandIn when step.Task.Key is not null => Begin(Say(step.Task)),
            StepKind.HandIn when isAim && step.Hint.Key == StepTexts.READY => Text(UiConstants.Guidance.MENDED),
            StepKind.HandIn when isAim && !step.IsClaim => Text(UiConstants.Guidance.MEND),
            StepKind.HandIn => Text(step.Place is null || goals is { CanFinish: true } ? UiConstants.Guidance.DONE : UiConstants.Guidance.BRING),
            _ when step is { Mission: { } mission, IsFirst: false } => Text(mission.Def.description, mission.ShownGoalLevel),
            _ when step is { Part.Length: > 0, Task.Key: StepTexts.FOG } => QuestOf(step.Part),
            _ when step is { IsFirst: true, Quest.Length: > 0, Task.Key: not null } => Text(UiConstants.Guidance.FIRST, Say(step.Task)),
            _ when step.Task.Key is not null && (isAim || !IsSaidByQuest(step)) => Begin(Say(step.Task)),
            _ => QuestOf(step.Quest),
        };
    }

    /// <summary>What helps against those who have driven him off, and what it costs.</summary>
    static string SayStronger(NextStep step) => step.Prices is { } prices ? Text(UiConstants.Guidance.STRONGER_NOW, string.Join(", ", prices.Select(static one => $"{Number(one.Value.ToDoubleUnsafe())} <sprite name={one.Key}>")))
        : step.Kind == StepKind.Sell ? Text(UiConstants.Guidance.CARRIED, HomeOf(step)) : Text(StepTexts.STRONGER, SayToGo(step));

    /// <summary>The quest's own title says just what is to be done now.</summary>
    bool IsSaidByQuest(NextStep step) => step.Quest.Length > 0 && step.Later <= 0 && !HasSeveralGoals(step.Quest) && SizeOf(step.Task) is null;

    /// <summary>The same words from its beginning to its end, whatever has to be done for it. Of several levels that is the next one, and what comes before a part of the rocket says so. What is done it names: he may stand before several things.</summary>
    /// <param name="step">What can be done.</param>
    /// <param name="isWithGain">Also what a building's next level is good for, if there is room.</param>
    public string TitleInLine(NextStep step, bool isWithGain = true)
    {
        if (isWithGain && SayGrowth(step) is { Length: > 0 } growth) return growth;
        var title = IsForBuilding(step) ? QuestOf(step.Quest) : NextOf(step) is { } level ? Begin(Say(level)) : TitleOf(step);
        if (step.Task.Key is not null && title == Text(UiConstants.Guidance.FIRST, Say(step.Task))) title = Begin(Say(step.Task));
        var first = $"{UiConstants.Guidance.FIRST}_{AimOf(step.Quest)}";
        var isForAim = step is { IsFirst: true, IsToEarnFaster: false, Kind: not StepKind.HandIn } && LocalizationService.HasKey(first, LocalizationService.LANG_EN);
        if (isForAim && Text(first, title) is { Length: <= MostLetters } part) return part;
        if (step is { IsNew: true, Kind: not StepKind.HandIn } && Text(UiConstants.Guidance.NEW, title) is { Length: <= MostLetters } news) return news;
        if (step is { Kind: StepKind.HandIn, IsFirst: true, Mission: null }) title = Text(UiConstants.Guidance.BRING); // its own title says what he has done already
        var isNameless = step.Mission is null && (title == Text(UiConstants.Guidance.DONE) || title == Text(UiConstants.Guidance.BRING));
        if (!isNameless || QuestOf(step.Part).Length == 0) return isWithGain && GainOfLevel(step) is { Length: > 0 } gain && title.Length + gain.Length <= MostLettersWithGain ? title + gain : title;
        if (SayGiven(step.Part) is { Length: > 0 } given && given.Length <= (step.IsClaim ? MostLettersBesideButton : MostLetters)) return given;
        if (!step.IsClaim) return SayDone(step.Part) is var named && LettersOf(named) <= MostLetters ? named : title;
        var names = NamesOf(step.Part);
        return names.ConvertAll(static name => Text(UiConstants.Guidance.DONE_QUEST, name)).Concat(names).FirstOrDefault(IsShort) ?? title; // green and the button say the rest
    }

    /// <summary>To which size he grows next, and what that opens. In another land it matters more where he grows.</summary>
    static string SayGrowth(NextStep step) => step is { Mission: null, Kind: StepKind.Pay or StepKind.Earn or StepKind.Sell or StepKind.Collect } && (NextLevelOf(step) ?? step.Task) is var level && SizeOf(level) is { } size
        && World.Default.Get<Surroundings>() is { Land: CoreConstants.LocationZones.WORLD_3 } && LocalizationService.HasKey($"{StepTexts.SIZE}_FOR_{level.Number}", LocalizationService.LANG_EN)
            ? Text($"{StepTexts.SIZE}_FOR_{level.Number}", Number(size)) : "";

    /// <summary>In two words: its sign says how much that is.</summary>
    string GainOfLevel(NextStep step) => step is { Kind: StepKind.Pay or StepKind.Earn or StepKind.Sell or StepKind.Collect, Task.Key: StepTexts.BUILD or StepTexts.LEVEL } && !IsForBuilding(step)
        && World.Default.Get<HeroesModel>().LocationPlayerOrNone is { } hero && World.Default.Get<BoostConstructionsModel>().TryGet(step.About, out var building)
        ? building.ListChanges(hero).Select(static change => $"{change.Parameter}").Prepend($"{building.Key}_{building.NextLvl}")
            .Select(static gain => LocalizationService.Localize($"GUIDE_GAIN_{gain}", "")).FirstOrDefault(static text => text.Length > 0) ?? "" : "";

    /// <summary>Who has come with the level that he has just bought, what it has changed, or what the new building is for. Empty: nothing that one feels, or there is no room for it.</summary>
    public static string GainedBy(StepWords bought)
    {
        if (bought.Key is not (StepTexts.LEVEL or StepTexts.BUILD) || World.Default.Get<HeroesModel>().LocationPlayerOrNone is not { } hero) return "";
        var gains = bought.Key == StepTexts.LEVEL && World.Default.Get<BoostConstructionsModel>().TryGet(bought.About, out var building) ? building.ListGains(hero).Select(GainTexts.Describe) : [];
        return gains.Prepend(LocalizationService.Localize($"GUIDE_GAINED_{bought.About}_{bought.Number}", "")).Append(LocalizationService.Localize($"GUIDE_GAINED_{bought.About}", "")).FirstOrDefault(static text => text.Length > 0 && LettersOf(text) <= MostLetters) ?? "";
    }

    static bool IsShort(string text) => LettersOf(text) <= MostLettersBesideButton;

    /// <summary>What he gives for the reward, if he could use that elsewhere. Empty: nothing of that kind.</summary>
    public string SayGiven(string quest) => quests.TryGet(quest, out var goals) && goals is { CanFinish: true, Given: { Count: > 0 } given } ? Text(UiConstants.Guidance.GIVE, Say(given)) : "";

    /// <summary>For what he gets a reward.</summary>
    string SayDone(string quest)
    {
        var done = NamesOf(quest).ConvertAll(static name => Text(UiConstants.Guidance.DONE_QUEST, name));
        return done.Find(static text => LettersOf(text) <= MostLetters) ?? done[0];
    }

    public static string SayDone(int quests) => Text(UiConstants.Guidance.QUESTS_DONE, quests);

    List<string> NamesOf(string quest) => [NameOf(quest), .. NamesOfGoal(quest)];

    /// <summary>The big quest of which it is a part, or the quest itself.</summary>
    string AimOf(string quest) => quests.TryGet(quest, out var goals) && goals.Model.QuestGoalKey is { Length: > 0 } whole ? AimOf(whole) : quest;

    /// <summary>Shorter than the quest's title, which speaks of what it wants last.</summary>
    string[] NamesOfGoal(string quest) => quests.Get(quest).Goals switch
    {
        [.., { Type: GoalType.ConstructionLevel } goal] => [Begin(Say(new StepWords(goal.TargetAmount > 1 ? StepTexts.LEVEL : StepTexts.BUILD, goal.Key, goal.TargetAmount))), Text(goal.Key)],
        [{ Type: GoalType.UpgradeCategories, TargetAmount: > 1 } goal] => [Text(UiConstants.Guidance.UPGRADES, goal.TargetAmount)],
        [{ Type: GoalType.UpgradeCategories } goal] when World.Default.Get<UpgradesModel>().GetUpgradesBySubcategory(goal.Key) is [{ Construction: { Length: > 0 } shop }, ..] => [Text(shop)],
        [{ Type: GoalType.LocationLevel } goal] => [Begin(Say(new StepWords(StepTexts.GROW, "", goal.TargetAmount)))],
        _ => [],
    };

    /// <summary>What comes next before a quest's own goal. Empty: he can begin.</summary>
    /// <param name="quest">Its key.</param>
    /// <param name="isAlone">No other text says where he grows.</param>
    public static string FirstOf(string quest, bool isAlone = false)
    {
        var steps = World.Default.Get<QuestSteps>();
        foreach (var (deed, isDone) in steps.WayTo(quest))
            if (!isDone) return Text(isAlone && steps.ToSize(quest) is not null ? UiConstants.Guidance.TO_GROW : UiConstants.Guidance.FIRST, LineOf(NextOf(steps.Count(steps.Of(quest))) ?? World.Default.Get<StepFinder>().WordsOf(deed)));
        return "";
    }

    /// <summary>Which step comes next, counted as on the quest's page, and what it leads to. Empty: there is only one.</summary>
    public static string LaterOf(string quest) => World.Default.Get<QuestSteps>() is var steps && steps.LastOf(quest) is var (last, _) && steps.ListTo(quest) is var (done, left)
        ? Text(UiConstants.Guidance.LATER, LineOf(last), done + 1, done + left.Count) : "";

    /// <summary>What the next of its steps pays that another quest wants, too. Empty: none does.</summary>
    public string RewardOnWay(string quest)
    {
        if (World.Default.Get<QuestSteps>().ListTo(quest) is not var (_, left)) return "";
        var wanted = World.Default.Get<QuestsModel>().AllValues.FindAll(one => one is { IsFinished: false, IsEnabled: true, CanStart: true } && one.QuestKey != quest);
        return left.Select(step => wanted.Find(one => quests.Get(one.QuestKey).Goals is [{ Type: GoalType.ConstructionLevel } goal] && goal.Key == step.About && goal.TargetAmount == Math.Max(step.Number, 1)))
            .FirstOrDefault(static one => one is not null) is { } next ? RewardInPictures(next.QuestKey) : "";
    }

    /// <summary>Of what comes before a goal, for a list.</summary>
    public static string LineOf(StepWords words) => Begin(Say(words));

    internal static string Begin(string text) => text is [var first, .. var rest] ? char.ToUpper(first, CultureInfo.CurrentCulture) + rest : "";

    /// <summary>Its title may speak of one that comes later, or is reached.</summary>
    public bool HasSeveralGoals(string quest) => quests.TryGet(quest, out var own) && own.Goals.Count > 1;

    /// <summary>The quest is named after a building, and wants levels of another one before: it keeps its name meanwhile.</summary>
    bool IsForBuilding(NextStep step) => step is { IsFirst: false, Mission: null, Kind: StepKind.Pay or StepKind.Earn or StepKind.Sell or StepKind.Collect, Task.Key: StepTexts.LEVEL or StepTexts.BUILD } && !IsInNewSnow(step)
        && quests.TryGet(step.Quest, out var own) && own.Goals is [_, .., { Type: GoalType.ConstructionLevel, TargetAmount: 1 }];

    /// <summary>Such a level is its price for now.</summary>
    public bool IsBeforeBuilding(NextStep step) => IsForBuilding(step) && step is { Kind: StepKind.Pay or StepKind.Earn, Hint.Key: null } && quests.Get(step.Quest).Goals[^1].Key != step.Task.About;

    public string DetailOf(NextStep step) => step.Kind switch
    {
        StepKind.Rest when step.Hint.Key is not null => Say(step.Hint),
        StepKind.Rest or StepKind.Compass => "",
        StepKind.Deliver => Say(new StepWords(StepTexts.BRING, step.About)),
        StepKind.Unload or StepKind.Warm => Text(UiConstants.Guidance.TO, Text(step.About)),
        StepKind.Wait when step.Currency.Length > 0 && SizeOf(step.Task) is not null => step.Later <= 0 ? SayMeanwhile(step) : SayNextSize(step),
        StepKind.HandIn when step.Place is null => step.IsFirst ? Text(UiConstants.Guidance.DONE) : QuestOf(step.Part),
        _ => string.Join(" · ", PartsOf(step)),
    };

    /// <summary>The creature grows just now. To which size only the title says.</summary>
    public static bool IsGrowing(NextStep step) => step.Kind == StepKind.Wait && SizeOf(step.Task) is not null;

    static string SayMeanwhile(NextStep step) => Begin(Text(UiConstants.Guidance.MEANWHILE, Text(step.Currency)));

    /// <summary>What he can save up for while he grows.</summary>
    static string SayNextSize(NextStep step)
    {
        var size = Number(SizeOf(step.Task with { Number = step.Task.Number + 1 }) ?? 0);
        var missing = Text(UiConstants.Guidance.STILL, Number(step.ForNextSize), $"<sprite name={step.Currency}>");
        return Text(step.ForNextSize > 0 ? UiConstants.Guidance.NEXT_SIZE : UiConstants.Guidance.ENOUGH_FOR_SIZE, size, missing);
    }

    /// <summary>One line of all that a list says of a step. What only repeats the number at its picture is left out.</summary>
    public string Shorten(NextStep step, string said)
    {
        if (step.Count.Target > 0 && said == CountOf(step)) return "";
        if (LettersOf(said) <= MostLetters && !said.Contains('\n')) return said;
        if (step.IsFirst || step.Order.All > 0 || step.IsToEarnFaster) return said.Split('\n')[0].Split(". ")[0];
        return IsPriceOfLevel(step) && WantsSeveral(step) ? OfNextLevel(step, PriceInPictures(step)) : DetailInLine(step); // two quests may want different levels of it
    }

    static string PriceInPictures(NextStep step) => step.Prices is { } prices ? string.Join(", ", prices.Select(static one => $"{Number(one.Value.ToDoubleUnsafe())} <sprite name={one.Key}>")) : SayToGo(step);

    /// <summary>The one thing for which the line has room in letters that one can read. What it is good for stands on the quest's page.</summary>
    public string DetailInLine(NextStep step) => step switch
    {
        { Kind: StepKind.Wait, Currency.Length: > 0 } when SizeOf(step.Task) is null => SayMeanwhile(step),
        _ when IsBrief(step) => Begin(DetailOf(step with { Count = default, QuestsForGate = 0, IsToEarnFaster = false })),
        _ when IsBeforeBuilding(step) => Text(UiConstants.Guidance.OF_BUILDING, Text(step.Task.About), Number((NextLevelOf(step) ?? step.Task).Number), PriceInPictures(step)),
        { Kind: StepKind.Earn, Hint.Key: StepTexts.FOR, Target: > 0 } => CountOf(step with { Count = (step.Target - step.Missing, step.Target) }), // of a feast, with what he carries
        { Hint.Key: not null } => SayHint(step),
        _ when IsInNewSnow(step) => Text(UiConstants.Guidance.IN_EAST),
        _ when IsPriceOpen(step) && World.Default.Get<Surroundings>().FindOtherLand(step) is { } land => $"{Text($"LAND_{land}")}: {(step.Prices is { } price ? Say(price) : step is { Mission: not null, Count.Target: > 0 } ? CountOf(step) : SayToGo(step))}",
        { Kind: StepKind.Sell } => World.Default.Get<Surroundings>().FindOtherLand(step with { End = null }) is { } land
            ? Text(UiConstants.Guidance.CARRIED_LAND, HomeOf(step), Text($"LAND_{land}")) : Text(UiConstants.Guidance.CARRIED, HomeOf(step)),
        { Kind: StepKind.Buy or StepKind.Earn } when IsPriceOfUpgrade(step) => SayUpgrade(step),
        { IsPieceByPiece: true, Place: null, Prices: not null } when GainOf(step) is { } gain => Text(UiConstants.Guidance.TAP, gain),
        { IsPieceByPiece: true, Kind: StepKind.Earn } => Text(UiConstants.Guidance.OF_NEXT, SayToGo(step)),
        { Prices: { } prices } => SayPrice(step with { IsFirst = false, QuestsForGate = 0 }, prices),
        { Kind: StepKind.Earn } when step.Count.Target <= 0 || step.About != step.Currency => SayWhatToCatch(step),
        { Kind: StepKind.Hunt, Quest.Length: > 0, Count: { Current: 0, Target: > 0 } } when QuestGuide.LandOf(step.Quest) is { Length: > 0 } land => land,
        { Count.Target: > 0 } => CountOf(step),
        { QuestsForGate: > 0 } => Begin(Text(UiConstants.Guidance.GATE, step.QuestsForGate)),
        _ => "",
    };

    /// <summary>All that there is to say about it has room in the line.</summary>
    static bool IsBrief(NextStep step) => step is { Part.Length: > 0, Task.Key: StepTexts.FOG }
        or { Kind: StepKind.Rest or StepKind.Compass or StepKind.Deliver or StepKind.Unload or StepKind.Warm or StepKind.Wait or StepKind.HandIn };

    static bool IsPriceOpen(NextStep step) => step is { Kind: StepKind.Earn, Missing: > 0, Task.Key: not StepTexts.EARN } or { Kind: StepKind.Pay, Prices.Count: > 0 };

    /// <summary>The title names where the goal is, and this is put in elsewhere.</summary>
    static string SayHint(NextStep step) => step.Hint.Key == StepTexts.CARRIER && World.Default.Get<IWays>().IsInFight ? Text(UiConstants.Guidance.CARRIER_AFRAID) : step is { Hint.Key: StepTexts.CARRIER, IsToWaitForCrab: false, Currency.Length: > 0 } ? Text(UiConstants.Guidance.CARRIER_PAY, Text(step.Currency)) : step is { Hint.Key: StepTexts.PUT_IN or StepTexts.WAITS, Place.Building: var works } ? $"{Text(works)}: {Say(step.Hint)}" : Say(step.Hint);

    /// <summary>What the upgrade brings that he can pay for, so that he needn't look for one. None: chance picks it, or it is for somebody else.</summary>
    static string? GainOf(NextStep step) => World.Default.Get<UpgradesModel>().TryGet(step.About, out var row) && World.Default.Get<StepFinder>().MedalsOf(row) is null
        && row.PlayerChange is { } change ? GainTexts.Describe(change) : null;

    /// <summary>Where nothing can be sold, he may carry all that is missing.</summary>
    string SayWhatToCatch(NextStep step) => step is { Place: not null, Missing: <= 0 } ? Text(UiConstants.Guidance.CARRIED, HomeOf(step))
        : step.Place is { Unit.Length: > 0 } && !currencies.Get(step.Currency).IsKnown && LocalizationService.HasKey($"GUIDE_FROM_{step.Currency}", LocalizationService.LANG_EN) ? Text($"GUIDE_FROM_{step.Currency}", LackingOf(step))
        : step is not { Place.Unit.Length: > 0, Currency: not CurrencyKeys.Money } ? SayMissing(step, UiConstants.Guidance.TO_GO)
        : SayMissing(step, UiConstants.Guidance.STILL);

    /// <summary>How far it is, and what it is for, if there is room for that.</summary>
    public string DetailWithPurpose(NextStep step)
    {
        var detail = DetailOf(step);
        if (step is not { Quest.Length: > 0, IsFirst: true, IsToEarnFaster: false, QuestsForGate: 0, Kind: not StepKind.HandIn }) return detail;
        var purpose = Text(step.Order.All > 0 ? UiConstants.Guidance.FOR : UiConstants.Guidance.AFTER, PurposeOf(step.Quest));
        return detail.Length + purpose.Length <= MostLetters ? $"{detail} · {purpose}" : detail;
    }

    /// <summary>What comes before a quest, and how far that is: whoever asked for the quest is shown something else. Empty: he asked for just this.</summary>
    public string ReasonFor(NextStep step)
    {
        if (step is not { IsFirst: true, IsToEarnFaster: false, Quest.Length: > 0, Task.Key: not null } && !IsBeforeBuilding(step)) return "";
        var goals = quests.Get(step.Quest).Goals; // of several buildings the last one names the quest
        var (done, all) = World.Default.Get<QuestSteps>().ListTo(step.Quest) is var (before, left) ? (before, before + left.Count) : (goals.Count(static goal => goal.HasEnoughWithCargo), goals.Count);
        return Text(UiConstants.Guidance.STEP_TO, Say(NextLevelOf(step) ?? step.Task), NameOf(step.Quest), done + 1, all);
    }

    /// <summary>Which step of all comes next, and below it the two after that: more would be a wall of text. Empty: there is only one.</summary>
    public static (string First, string Later) StepsTo(string quest)
    {
        if (World.Default.Get<QuestSteps>().ListTo(quest) is not var (done, left) || left.Count < 2) return ("", "");
        var first = World.Default.Get<QuestSteps>().Of(quest) is var step && IsInNewSnow(step) ? new(StepTexts.SNOW) : left[0];
        return (Text(UiConstants.Guidance.STEP, LineOf(first), done + 1, done + left.Count), string.Join('\n', left.Skip(1).Take(2).Select((one, i) => $"{done + i + 2}. {LineOf(one)}")));
    }

    /// <summary>The building that a quest wants, which is short, or its title. Of a part that of the whole.</summary>
    string PurposeOf(string quest) => quests.Get(quest) is { NextGoal: { Type: GoalType.ConstructionLevel, Key: var building } } ? Text(building)
        : quests.TryGet(quests.Get(quest).Model.QuestGoalKey, out var whole) && !whole.Model.IsMainQuest ? QuestOf(whole.Key) : NameOf(quest);

    /// <summary>Where it goes on behind a door. A room is called by what stands in it.</summary>
    public static string BehindDoor(StepPlace place, string? teleport) => place.Key.Length == 0
        || teleport is not null && World.Default.Get<TeleportsModel>().Get(teleport).Def.notifyConstructions is [var only] && only == place.Building ? "" : Text(UiConstants.Guidance.BEHIND_DOOR, Text(place.Key));

    /// <summary>His load is all that is missing.</summary>
    /// <param name="home">The building that buys it.</param>
    public static string SellAt(string home) => Text(UiConstants.Guidance.CARRIED, Text(home));

    public static string WayTo(StepPlace place) => Text(UiConstants.Guidance.WAY, Text(place.Key));

    /// <summary>An open door on the way comes first, and of one that leads into another land also where that is. Who only earns something can do so elsewhere, and hears what is missing.</summary>
    public static string WayThrough(StepPlace door, StepPlace end)
    {
        var ride = World.Default.Get<GuidanceModel>().Teleport is { } key ? World.Default.Get<TeleportsModel>().Get(key) : null;
        if (ride is not null && Lands.At(ride.TargetPosition, door.Location) == Lands.Of(door)) return Text(UiConstants.Guidance.DOOR, Text(door.Key));
        var land = Text($"TELEPORT_TO_{ride?.Key ?? end.Location}");
        return $"{Text(door.Key)} {char.ToLower(land[0], CultureInfo.CurrentCulture)}{land[1..]}";
    }

    IEnumerable<string> PartsOf(NextStep step)
    {
        var isFog = step is { Part.Length: > 0, Task.Key: StepTexts.FOG };
        if (isFog && step is { Kind: StepKind.Sell } or { Hint.Key: StepTexts.CARRIER })
        {
            yield return Text(step.Kind == StepKind.Sell ? UiConstants.Guidance.FOG_CARRIED : UiConstants.Guidance.FOG_CARRIER, HomeOf(step));
            yield break;
        }

        var isCounted = step.Count.Target > 0 && step.Kind != StepKind.Sell;
        var isOfLevel = isCounted && IsPriceOfLevel(step);
        if (IsPriceOfUpgrade(step))
        {
            yield return SayUpgrade(step);
            yield break;
        }

        if (isCounted && !isOfLevel) yield return CountOf(step);
        if (isFog && step.Kind is StepKind.Pay or StepKind.Earn) yield return $"{Say(step.Task)}: {(step.Prices is { } cost ? SayPrice(step, cost) : SayMissing(step, UiConstants.Guidance.STILL))}";
        else if (step.Hint.Key is not null) yield return SayHint(step);
        else if (step.Kind == StepKind.Sell) yield return SayCarried(step);
        else if (step.Prices is { } prices) yield return OfLevel(SayPrice(step, prices));
        else if (step is { Kind: StepKind.Earn, Missing: > 0 } && UnsaidSizeOf(step) is { } size) yield return Text(UiConstants.Guidance.OF_SIZE, Number(size), SayMissing(step, UiConstants.Guidance.STILL));
        else if (step.Kind == StepKind.Earn && (!isCounted || step.About != step.Currency)) yield return OfLevel(SayMissing(step, isCounted ? UiConstants.Guidance.STILL : UiConstants.Guidance.TO_GO));

        if (step is { Kind: StepKind.Wait, Currency.Length: > 0 }) yield return Text(UiConstants.Guidance.MEANWHILE, Text(step.Currency));
        if (step.QuestsForGate > 0) yield return Text(UiConstants.Guidance.GATE, step.QuestsForGate);
        else if (step is { IsToEarnFaster: true, Hint.Key: null }) yield return Text(UiConstants.Guidance.FASTER);

        string OfLevel(string price) => isOfLevel ? OfNextLevel(step, price) : price;
    }

    /// <summary>For a list, where both are read at once.</summary>
    public static string SayAfterSale(NextStep step) => Text(UiConstants.Guidance.CARRIED_FIRST, Say(step.Task), HomeOf(step));

    /// <summary>Where he sells his load.</summary>
    static string HomeOf(NextStep step) => Text(step is { Kind: StepKind.Sell, Place.Building: { Length: > 0 } home } ? home : World.Default.Get<StepFinder>().Home);

    static string SayCarried(NextStep step) => WantsSeveral(step) && World.Default.Get<UpgradeConstructionsModel>().TryGet(step.About, out _)
        ? Text(UiConstants.Guidance.CARRIED_LEVEL, Number(step.Count.Current + 1), HomeOf(step)) : Text(UiConstants.Guidance.CARRIED, HomeOf(step));

    static bool WantsSeveral(NextStep step) => step.Count.Target > step.Count.Current + 1;

    /// <summary>What the line names in place of the whole goal. Nobody knows yet what stands in a land where he has never been.</summary>
    static StepWords? NextOf(NextStep step) => IsInNewSnow(step) ? new(StepTexts.SNOW) : NextLevelOf(step);

    public static bool IsInNewSnow(NextStep step) => step is { Mission: null, Kind: StepKind.Pay or StepKind.Earn, Hint.Key: null }
        && World.Default.Get<Surroundings>() is var surroundings && surroundings.FindOtherLand(step) == CoreConstants.LocationZones.WINTER && surroundings.IsNew(CoreConstants.LocationZones.WINTER);

    /// <summary>Of several levels of a building the one that he can have next: the price below is that of this one. The first of all has the quest's own title.</summary>
    public static StepWords? NextLevelOf(NextStep step) => step is { Mission: null, Kind: StepKind.Pay or StepKind.Earn or StepKind.Sell or StepKind.Collect, Task: { Key: StepTexts.LEVEL, About: var key, Number: var last } }
        && World.Default.Get<UpgradeConstructionsModel>().TryGet(key, out var building) && last > building.Def.initialLvl + 1 ? StepFinder.WordsOf(building.Model) : null;

    static string OfNextLevel(NextStep step, string price) => Text(UiConstants.Guidance.OF_LEVEL, Number(step.Count.Current + 1), price);

    static string CountOf(NextStep step) => $"{BigString.ToString(Amounts.RoundDown(step.Count.Current))}/{Number(step.Count.Target)}";

    static string Say(IReadOnlyDictionary<string, BigDouble> prices) => string.Join(", ", prices.Select(static one => Amounts.Say(Number(one.Value.ToDoubleUnsafe()), one.Key)));

    /// <summary>A building is to get several levels, and they are paid one by one.</summary>
    static bool IsPriceOfLevel(NextStep step) => step is { Hint.Key: null, Kind: StepKind.Pay or StepKind.Earn } && (step.End ?? step.Place) is { Building: var building } && building == step.About;

    /// <summary>The building's level comes with so many of its upgrades as are counted.</summary>
    static bool IsPriceOfUpgrade(NextStep step) => step is { Hint.Key: null, Kind: StepKind.Buy or StepKind.Earn, Count.Target: > 0, IsPieceByPiece: false }
        && World.Default.Get<UpgradesModel>().TryGet(step.About, out _);

    static string SayUpgrade(NextStep step) => step.Prices is not null ? Text(UiConstants.Guidance.WITH_UPGRADES, CountOf(step))
        : Text(UiConstants.Guidance.OF_UPGRADE, Number(step.Count.Current + 1), Number(step.Count.Target), SayToGo(step));

    static string SayToGo(NextStep step) => Text(UiConstants.Guidance.STILL, LackingOf(step), $"<sprite name={step.Currency}>");

    /// <summary>Less with each catch.</summary>
    static string LackingOf(NextStep step) => Number(step.Target > 0 ? Amounts.LackingOf(step.Target, step.Target - step.Missing).ToDoubleUnsafe() : step.Missing);

    static string SayMissing(NextStep step, string text) =>
        step.Task.Key == StepTexts.EARN ? SayToEarn(LackingOf(step), step.Currency) : Text(text, LackingOf(step), Amounts.NameOf(LackingOf(step), step.Currency));

    public static string SayToEarn(string amount, string currency) => Text(UiConstants.Guidance.TO_EARN, amount, Amounts.NameOf(amount, currency));

    /// <summary>As long as coins fly to the purse, it doesn't say yet that he has them. Nor is there room for that beside what it is good for.</summary>
    string SayPrice(NextStep step, IReadOnlyDictionary<string, BigDouble> prices)
    {
        if (prices.Count == 0) return Text(UiConstants.Guidance.FREE);
        var price = Say(prices);
        if (step.IsFirst || step.QuestsForGate > 0 || step.Task.Key == StepTexts.FOG) return price;
        if (step.Kind == StepKind.Buy && World.Default.Get<InvestigationsModel>().AllValues.Exists(research => research.UpgradeKeys.Contains(step.About))) return Text(UiConstants.Guidance.BEGIN);
        return Text(!prices.All(one => currencies.Get(one.Key).AmountWithDelayedVisualization >= one.Value) ? UiConstants.Guidance.PRICE
            : step is { Kind: StepKind.Buy, Place: null } ? UiConstants.Guidance.TAP : UiConstants.Guidance.HAVE, price);
    }

    public string QuestOf(string quest) => quests.TryGet(quest, out var goals) ? Text(goals.Model.IsMainQuest ? goals.Model.TitleKey : QuestGuide.TitleOf(goals.Model)) : "";

    /// <summary>Its title without what is to be done.</summary>
    public string NameOf(string quest) => QuestOf(quest).Split(':')[0];

    /// <summary>Below what he has just done: what comes next, in the words that he reads then. Empty: there is no room for that.</summary>
    public string SayNext(NextStep next)
    {
        if (next.Kind is StepKind.Rest or StepKind.Warm or StepKind.Unload) return TitleOf(next);
        string[] names = [TitleInLine(next, isWithGain: false), .. ShorterNamesOf(next)];
        return names.Select(static name => Begin(Text(UiConstants.Guidance.AFTER, name))).FirstOrDefault(IsShort) ?? "";
    }

    List<string> ShorterNamesOf(NextStep step)
    {
        if (SizeOf(NextLevelOf(step) ?? step.Task) is { } size) return [Begin(Text(UiConstants.Guidance.SIZE_SHORT, Number(size)))]; // what he grows for comes with the last one
        if (step.IsFirst) return (NextOf(step) ?? step.Task) is { Key: not null } task ? [LineOf(task)] : [];
        return quests.TryGet(step.Part, out _) ? NamesOf(step.Part) : [];
    }

    /// <summary>For lists and pages: they have room for more pictures than the line.</summary>
    public string RewardOf(string quest) => RewardOf(new NextStep(StepKind.HandIn, quest, ""), [quest], MostLetters);

    /// <summary>The same where there is hardly any room: each thing as its picture, with its number or how long it works. A single one has its name, too.</summary>
    public string RewardInPictures(string quest) => Sum(RewardsOf(quest)) is var rewards && rewards is [{ Seconds: <= 0 } only] ? $"{only.Picture} {(only.IsAmount ? "+" : "")}{only.SayShortly()}"
        : string.Join("  ", rewards.Select(static reward => reward.Seconds > 0 ? $"{reward.Picture} {TimeOf(reward.Seconds)}" : reward.Amount > BigDouble.Zero ? $"+{reward.SayWithPicture()}" : reward.Picture));

    /// <summary>The same where there is room for several lines: all in words, and of money that he has never had, or can't use yet, also what it is for.</summary>
    public string RewardInWords(string quest)
    {
        var (known, unknown) = (new List<string>(), new List<string>());
        foreach (var reward in Sum(RewardsOf(quest)))
        {
            var isNew = reward.IsAmount && currencies.TryGet(reward.Key, out var currency) && (!currency.IsKnown || (World.Default.Get<ConstructionsModel>().TryGet(currency.Building, out var user) && user.Lvl == 0)) && RewardUses.OfCurrency(reward.Key).Length > 0;
            (isNew ? unknown : known).Add($"{(reward.IsAmount ? "+" : "")}{reward.Say()}{(isNew ? $": {RewardUses.OfCurrency(reward.Key)}" : "")}");
        }

        return string.Join('\n', unknown.Prepend(string.Join(", ", known)).Where(static line => line.Length > 0));
    }

    /// <summary>All that it pays, the greatest thing first. What has no room in words is a picture, with its number as long as that fits. A plus says that it is no price.</summary>
    /// <param name="step">The reward.</param>
    /// <param name="taken">All quests that the same tap hands in: he hears the sum.</param>
    /// <param name="most">So many letters may the greatest thing have with the pictures of all others.</param>
    public string RewardOf(NextStep step, List<string> taken, int most = MostLettersBesideButton)
    {
        var rewards = Sum(step.Mission?.Def.drops ?? taken.SelectMany(RewardsOf));
        if (rewards.Count == 0) return Text(UiConstants.Guidance.DONE);
        var words = string.Join(", ", rewards.Select(static reward => reward.IsAmount ? $"+{reward.Say()}" : reward.Say()));
        if (rewards.Count == 1 || IsShort(words)) return words;

        var isInLine = most == MostLettersBesideButton; // what a card does is said in lists and on pages
        var said = rewards.ConvertAll(reward => reward.IsAmount || (isInLine && reward.Amount > BigDouble.Zero) ? $"+{reward.SayWithPicture()}" : reward.SayShortly());
        for (var i = said.Count - 1; i > 0 && LettersOf(Join(said)) > MostLettersOfReward; i--) said[i] = $"+{rewards[i].SayWithPicture()}";
        if (LettersOf(Join(said)) <= MostLettersOfReward) return Join(said);
        if (FitPictures() is { } greatest) return greatest;
        if (rewards[0].Amount > BigDouble.Zero) said[0] = $"+{rewards[0].SayWithPicture()}";
        return LettersOf(Join(said)) <= MostLettersOfReward ? Join(said) : FitPictures() ?? said[0];

        string? FitPictures() => $"{said[0]} +{string.Concat(rewards.Skip(1).Select(static reward => reward.Picture))}" is var all && LettersOf(all) <= most ? all : null;
    }

    /// <summary>The greatest thing first.</summary>
    static List<QuestReward> Sum(IEnumerable<DropDef> drops) => [.. drops.Select(World.Default.Describe).GroupBy(static reward => reward with { Amount = default })
        .Select(static same => same.Key with { Amount = same.Aggregate(BigDouble.Zero, static (sum, reward) => sum + reward.Amount) }).Where(static reward => reward.Say().Length > 0).OrderBy(static reward => reward.Rank)];

    /// <summary>A comma parts a number from the words before it, which it doesn't count.</summary>
    static string Join(List<string> rewards) => string.Concat(rewards.Select((said, i) => i == 0 ? said : (said[0] == '+' && rewards[i - 1][0] == '+' ? " " : ", ") + said));

    /// <summary>A picture is as wide as two letters, and a comma before a plus hardly needs any room.</summary>
    static int LettersOf(string reward) => Picture().Replace(reward.Replace(", +", " +", StringComparison.Ordinal), "__").Length;

    [GeneratedRegex("<sprite name=[^>]*>")]
    private static partial Regex Picture();

    /// <summary>With its last part the whole is handed in, too.</summary>
    IEnumerable<DropDef> RewardsOf(string quest)
    {
        if (!quests.TryGet(quest, out var part)) return [];
        var isLast = quests.TryGet(part.Model.QuestGoalKey, out var whole) && !whole.Model.IsMainQuest && whole.Goals.TrueForAll(goal => goal.Key == quest || goal.HasEnoughWithoutCargo);
        return isLast ? part.Model.DropRewards.Concat(whole!.Model.DropRewards) : part.Model.DropRewards;
    }

    public static string Say(StepWords words) => words.Key == StepTexts.TIME ? Text(words.Key, "", LeftOf(words.Number))
        : words.Key == StepTexts.TAKES ? Text(words.Key, "", TimeOf(words.Number))
        : SizeOf(words) is { } size ? Text(StepTexts.SIZE, "", Number(size))
        : words is { Key: StepTexts.LEVEL, Number: 1 } ? Text(words.About) // of an upgrade: he has none of it yet
        : words.Key is StepTexts.BUILD or StepTexts.BRING or StepTexts.TO or StepTexts.TRY or StepTexts.UNTRIED or StepTexts.TOMORROW
            && LocalizationService.HasKey($"{words.Key}_{words.About}", LocalizationService.LANG_EN) ? Text($"{words.Key}_{words.About}") // one lights a fire, and flies to a sky
        : Text(words.Key, words.About.Length > 0 ? Amounts.NameOf(Number(words.Number), words.About) : "", Number(words.Number));

    /// <summary>In per cent, if the creature grows by that level.</summary>
    static double? SizeOf(StepWords words) => words.Key == StepTexts.LEVEL && World.Default.Get<ConstructionsModel>().TryGet(words.About, out var home)
        ? home.Def.SizeAt((int)words.Number)?.ToDoubleUnsafe() : null;

    /// <summary>To which he grows next, if the quest's title speaks only of what it is for, or of a later one.</summary>
    double? UnsaidSizeOf(NextStep step) => SizeOf(step.Task) is { } size && !QuestOf(step.Quest).Contains(Number(size)) ? size : null;

    /// <summary>The day of something that is promised.</summary>
    public static string DayOf(int days) => Text(days switch { <= 0 => UiConstants.Guidance.TODAY, 1 => UiConstants.Guidance.TOMORROW, _ => UiConstants.Guidance.IN_DAYS }, Number(days));

    /// <summary>As the clock over the building, which stands beside it.</summary>
    static string LeftOf(double seconds) => seconds is >= SecondsPerMinute and <= StepFinder.LastMinutes * SecondsPerMinute ? $"{TimeSpan.FromSeconds(seconds):m\\:ss}" : TimeOf(seconds);

    public static string TimeOf(double seconds)
    {
        if (seconds < SecondsPerMinute) return $"{seconds:0} s";
        var minutes = Math.Ceiling(seconds / SecondsPerMinute);
        return minutes <= LongestInMinutes ? $"{minutes:0} min" : string.Create(CultureInfo.InvariantCulture, $"{minutes / MinutesPerHour:0.#} h");
    }

    static string Number(double amount) => BigString.ToString(Amounts.RoundUp(amount));

    static string Text(string key) => LocalizationService.Localize(key);

    static string Text(string key, params object[] arguments) => string.Format(CultureInfo.InvariantCulture, Text(key), arguments);
}
