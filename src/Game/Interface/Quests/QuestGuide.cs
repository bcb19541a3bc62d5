using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>Leads the player to where a quest goes on.</summary>
static class QuestGuide
{
    /// <summary>What is done is handed in at once. Otherwise the player is shown where it goes on, and the line at the top stays with it.</summary>
    public static void LeadTo(QuestGoalModel goals)
    {
        CloseList();
        World.Default.System<CalmSystem>().Answer();
        var quest = goals.Model;
        if (quest is { IsStarted: false, IsFinished: false, ConstructionStart: { } place }) World.Default.TakeQuests(place); // who asks where it goes on has taken it
        if (goals.CanHandInAnywhere)
        {
            World.Default.ClaimReady(quest.QuestKey);
            return;
        }

        var step = World.Default.Get<GuidanceModel>().StepOf(quest.QuestKey);
        if (IsWhereItIsHandedIn(step))
        {
            LeadTo(step);
            return;
        }

        if (step.Kind != StepKind.Sky) World.Default.Execute(new QuestReworkTrackCommand(step.Quest, Track: true)); // that sky may be closed for days
        if (step.IsClaim) LeadTo(step);
        else if (step is { Kind: StepKind.Sky, Task.Key: not StepTexts.COMET } && World.Default.Get<MinigameEventsModel>().TryFindActive(out var sky)) World.Default.InitiateFlowOfTap(new OpenEventMenuFlow(sky.TimedEventKey)).Forget(); // it says what comes next
        else World.Default.InitiateFlowOfTap(new QuestFocusManualFlow(quest.QuestKey)).Forget();
    }

    /// <summary>The building whose page shows the parts of the big aim. None: it lies in another place, or lacks none.</summary>
    public static string? PageOfAim => World.Default.Get<GuidanceModel>().Aim is { IsMainQuestAtQuester: true, ConstructionFinish: { } place } aim
        && aim.Location == World.Default.Get<LocationsModel>().Current.Key && !World.Default.Get<QuestGoalsModel>().Get(aim.QuestKey).CanFinish ? place : null;

    /// <summary>The same for the big aim, or for what can be done for it.</summary>
    public static void LeadToAim()
    {
        if (World.Default.Get<GuidanceModel>().Aim is not { } aim) return;
        World.Default.Execute(new FollowAimCommand());
        LeadTo(World.Default.Get<QuestGoalsModel>().Get(aim.QuestKey));
    }

    /// <summary>Whoever sets out for the price of a building saves up for that, so the quest that wants it is his goal from now on.</summary>
    public static void Follow(IReadOnlyDictionary<string, BigDouble> prices)
    {
        if (World.Default.Get<QuestsModel>().AllValues.Find(quest => quest is { IsFinished: false, IsMainQuest: false, CanStart: true, IsEnabled: true } && World.Default.Get<QuestGoalsModel>().Get(quest.QuestKey).NextGoal is { Type: GoalType.ConstructionLevel, HasEnoughWithCargo: false } goal && IsFor(goal.Key)) is { } wanted)
            World.Default.Execute(new QuestReworkTrackCommand(wanted.QuestKey, Track: true));

        bool IsFor(string building) => World.Default.Get<UpgradeConstructionsModel>().Get(building).UpgradePrices is var own && own.Count == prices.Count && own.All(price => prices.TryGetValue(price.Key, out var asked) && asked == price.Value);
    }

    /// <summary>Does what the line at the top says, or shows where. It chooses nothing.</summary>
    public static void LeadTo(NextStep step)
    {
        World.Default.System<CalmSystem>().Answer();
        if (IsWhereItIsHandedIn(step))
        {
            if (World.Default.Get<QuestsModel>().Get(step.Part) is { AllowRv: true } done) Choose(done);
            else if (!World.Default.ClaimAll(step.Place!.Value.Building)) World.Default.InitiateFlowOfTap(new OpenQuestFlow(step.Place!.Value.Building)).Forget();
        }
        else if (step.Task.Key == StepTexts.FLY && World.Default.Get<TimedEventsModel>().TryFind(step.Icon, static (pad, one) => one.IsActive && one.Construction == pad, out var sky))
            World.Default.InitiateFlowOfTap(new OpenEventMenuFlow(sky.Key)).Forget(); // one flies from anywhere
        else if (World.Default.Get<TimedEventsModel>().ActiveMultiprogress is { } shower && step is { Kind: StepKind.Earn } && step.Hint == new StepWords(StepTexts.FOR, shower.Key)) World.Default.InitiateFlowOfTap(new MultiprogressEventFocusUnitFlow(shower.Key)).Forget();
        else if (!step.IsClaim) World.Default.InitiateFlowOfTap(new ShowStepFlow(step)).Forget();
        else if (step.Mission is not null) World.Default.InitiateFlowOfTap(new OpenDailyMissionsPopupFlow(Open: true, Automatic: false)).Forget();
        else World.Default.ClaimReady(step.Part);
    }

    /// <summary>It is done, and pays more for a film.</summary>
    public static bool HasChoice(QuestGoalModel goals) => goals is { CanFinish: true, Model: { AllowRv: true, CanStart: true } } && World.Default.Get<IAdvertising>().IsRewardedAvailable;

    /// <summary>What it pays at once, and after a film.</summary>
    public static string SayChoice(QuestGoalModel goals, string reward) => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(UiConstants.Guidance.OR_FILM), reward, goals.Model.RvReward);

    /// <summary>Opens the page on which he chooses how a quest pays, wherever he is. Without a film it is handed in at once.</summary>
    public static void Choose(QuestModel done)
    {
        if (!HasChoice(World.Default.Get<QuestGoalsModel>().Get(done.QuestKey)))
        {
            World.Default.Claim(done.QuestKey);
            return;
        }

        CloseList();
        World.Default.InitiateFlowOfTap(new OpenQuestFlow(done.ConstructionFinish!)).Forget();
    }

    /// <summary>The text that names a quest. What is done in Underroot says elsewhere only that.</summary>
    public static string TitleOf(QuestModel quest) => LocalizationService.HasKey($"{quest.QuestKey}_Elsewhere", LocalizationService.LANG_EN) && World.Default.Get<Surroundings>().Land != CoreConstants.LocationZones.WORLD_3
        ? $"{quest.QuestKey}_Elsewhere" : quest.DescriptionKey;

    static bool KnowsUnderroot => World.Default.Get<BiomsModel>().Get(BiomKeys.Caves).PlayerInZone || World.Default.Get<CurrenciesModel>().Get("CaveMoney").TotalCollected > BigDouble.Zero;

    /// <summary>The text that says what a quest is about. One that leads to Underroot gives nothing away to who has yet to find that.</summary>
    public static string AboutOf(string quest)
    {
        var isSecret = LocalizationService.HasKey($"{quest}_Secret", LocalizationService.LANG_EN) && !KnowsUnderroot;
        return $"{quest}_{(isSecret ? "Secret" : "Description")}";
    }

    /// <summary>Says in which land a quest's goal lies. Empty: in this one, or it would give Underroot away.</summary>
    public static string LandOf(string quest)
    {
        var here = World.Default.Get<Surroundings>().Land;
        var lands = PlacesOf(World.Default.Get<QuestGoalsModel>().Get(quest)).Select(static place => Lands.Of(place)).ToList();
        return lands is not [var land, ..] || lands.Contains(here) || (land == CoreConstants.LocationZones.WORLD_3 && !KnowsUnderroot) ? "" : LocalizationService.Localize($"QUEST_LAND_{land}");
    }

    /// <summary>Where it can be done, or handed in.</summary>
    static IEnumerable<StepPlace> PlacesOf(QuestGoalModel goals)
    {
        if (goals.CanHandInAnywhere) return [];
        if (!goals.HasEnoughWithCargo && goals.NextGoal is { } next)
        {
            if (next.Type == GoalType.Quest) return PlacesOf(Part(next));
            if (next.Type == GoalType.LocationLevel) return []; // all that he catches counts, wherever that is
            if (next.Type == GoalType.ConstructionLevel) return [StepFinder.PlaceOf(World.Default.Get<ConstructionsModel>().Get(next.Key))];
            if (next.Type == GoalType.Currency && World.Default.Get<Sources>().RingsOf(next.Key).Select(StepFinder.PlaceOf).ToList() is [_, ..] rings) return rings;
        }

        return World.Default.Get<GuidanceModel>().StepOf(goals.Model.QuestKey) is { IsFirst: false } step && (step.Kind == StepKind.Sell ? step.Place : step.End ?? step.Place) is { } place ? [place] : []; // what he carries for it is sold first
    }

    /// <summary>It is done, and the player stands beside who takes it.</summary>
    public static bool IsWhereItIsHandedIn(NextStep step) => step is { Kind: StepKind.HandIn, Place.Building: { Length: > 0 } place }
        && World.Default.Get<QuestGoalsModel>().Get(step.Part).CanFinish && World.Default.System<ConstructionGeneratorSystem>().TryFind(place, out var building)
        && (building.Has<PlayerNearbyMarker>() || ConstructionUnitSaleSystem.Serves(building, World.Default.Get<HeroesModel>().LocationPlayer.Position));

    /// <summary>Of the big aim: the one that the line at the top is about, or else the first, unless one waits in the sky that is open. None: it has all of them.</summary>
    public static QuestModel? NextPiece => World.Default.Get<GuidanceModel>().Aim is { } aim
        && PiecesOf(World.Default.Get<QuestGoalsModel>().Get(aim.QuestKey)).Where(static piece => !piece.IsDone).OrderByDescending(static piece => IsInLine(piece.Goal)).ThenByDescending(static piece => IsInOpenSky(piece.Goal)).FirstOrDefault().Goal is { } next && World.Default.Get<QuestsModel>().TryGet(next.Key, out var quest) ? quest : null;

    /// <summary>It is the next one of the big aim, or the player has begun it, or is out for it. All others come later.</summary>
    public static bool HasTurn(QuestGoalModel.GoalModel piece)
    {
        if (piece.Key == NextPiece?.QuestKey) return true;
        var part = Part(piece);
        while (part.Goals is [{ Type: GoalType.Quest } only]) part = Part(only);
        return part.Model.IsActive && (part.CanFinish || part.GoalCurrentAmountWithCargo > BigDouble.Zero || World.Default.Get<GuidanceModel>().Own?.Quest == part.Model.QuestKey);
    }

    /// <summary>The line at the top says what to do for it.</summary>
    public static bool IsInLine(QuestGoalModel.GoalModel piece) => piece.Type == GoalType.Quest
        && World.Default.Get<GuidanceModel>().Own is { Quest.Length: > 0 } own && World.Default.Get<QuestSteps>().Of(piece.Key).Quest == own.Quest;

    static bool IsInOpenSky(QuestGoalModel.GoalModel piece) => piece.Type == GoalType.Quest && World.Default.Get<QuestSteps>().IsInOpenSky(piece.Key);

    /// <summary>What is left of it. One that is made of a single other goes on with that.</summary>
    public static QuestGoalModel.GoalModel? GoalOfPiece(QuestModel piece)
    {
        var goal = World.Default.Get<QuestGoalsModel>().Get(piece.QuestKey).NextGoal;
        while (goal is { Type: GoalType.Quest }) goal = Part(goal).NextGoal;
        return goal;
    }

    /// <summary>It is handed in where the player is now: in the snow, in the caves, behind the sea, or at home.</summary>
    public static bool IsInThisLand(QuestModel quest) =>
        World.Default.Get<ConstructionsModel>().TryGet(quest.ConstructionFinish ?? "", out var giver) && World.Default.Get<LocationsModel>().Current is var here
        && giver.Location == here.Key && (!here.IsMain || CoreConstants.LocationZones.LandAt(giver.Pos) == World.Default.Get<GameData>().GetPlayerLocation());

    /// <summary>With its beginning the player is to see whom it is about, unless he has found them himself. Behind a closed gate nobody is shown before it opens.</summary>
    public static bool ShowsUnit(QuestModel quest) => quest is { IsStarted: true, IsFinished: false, QuestUnitFocusedOnStart: false } && CanReach(quest.FocusUnitOnStart!);

    /// <summary>Whether one can come to any ring where some are left. Of other places nothing is said.</summary>
    static bool CanReach(string unit)
    {
        var isHere = false;
        foreach (var ring in World.Default.Get<UnitZonesModel>().LocationValues)
        {
            if (ring.UnitKey != unit) continue;
            if (ring.HasActiveUnits && World.Default.Get<IWays>().To(ring.Pos, ring.Def.maxPatrolArea, ring.Def.location).IsOpen) return true;
            isHere = true;
        }

        return !isHere;
    }

    /// <summary>
    /// All that the list offers. What the line at the top is about comes first, then what is done, then the next part of the big aim, though it may not have
    /// begun, then those of the land where the player is. Frostcap's wishes wait until he has been there, and of a building only the next level has a row.
    /// </summary>
    public static IEnumerable<QuestModel> ListAll()
    {
        var (quests, goals, guidance) = (World.Default.Get<QuestsModel>(), World.Default.Get<QuestGoalsModel>(), World.Default.Get<GuidanceModel>());
        var part = NextPiece is { } whole ? quests.Get(guidance.StepOf(whole.QuestKey).Quest) : null; // one that is made of a single other
        return quests.GetAllAvailableQuests().Where(quest => quest != part && IsShown(goals.Get(quest.QuestKey)) && (quest.QuestKey == guidance.Own?.Quest || !(IsInUnseenSnow(quest) || IsInOtherRow(quest)))).OrderByDescending(IsInThisLand).Prepend(part is null || IsInUnknownLand(guidance.StepOf(part.QuestKey)) ? null : part).OfType<QuestModel>()
            .OrderByDescending(quest => quest.QuestKey == guidance.Own?.Quest).ThenByDescending(quest => goals.Get(quest.QuestKey).CanFinish && quest.CanStart);
    }

    /// <summary>Of these, all that a tap hands in from anywhere. For what takes something from him there is a tap of its own.</summary>
    public static IEnumerable<QuestModel> ListReady() => ListAll().Where(static quest => World.Default.Get<QuestGoalsModel>().Get(quest.QuestKey) is { CanHandInAnywhere: true, Given.Count: 0 });

    /// <summary>From the Lagoon no way leads to a land where he has never been, so he hears of it at home.</summary>
    static bool IsInUnknownLand(NextStep step) => !World.Default.Get<LocationsModel>().Current.IsMain && (step.End ?? step.Place) is { } place && Lands.Of(place) is var land
        && Lands.IsOnIsland(land) && land != Lands.Home && World.Default.Get<Surroundings>().IsNew(land);

    static bool IsInUnseenSnow(QuestModel quest) => World.Default.Get<ConstructionsModel>().TryGet(quest.ConstructionFinish ?? "", out var giver)
        && Lands.Of(giver) == CoreConstants.LocationZones.WINTER
        && !World.Default.Get<GameData>().IsInWinter && !World.Default.Get<CurrenciesModel>().Get(CurrencyKeys.SnowFlake).IsKnown;

    /// <summary>Another row says what its building needs next: that of a lower level, or of what the line at the top is about.</summary>
    public static bool IsInOtherRow(QuestModel quest) => World.Default.Get<GuidanceModel>().Own is var line && quest.QuestKey != line?.Quest && LevelOf(quest) is { } level
        && (line is { IsFirst: true, IsToEarnFaster: false, Quest.Length: > 0 } && line.About == level.Key
            || World.Default.Get<QuestsModel>().GetAllAvailableQuests().Exists(other => LevelOf(other) is { } next && next.Key == level.Key && (other.QuestKey == line?.Quest || next.TargetAmount < level.TargetAmount)));

    /// <summary>What comes first for a quest is a level of a building that has a row of its own.</summary>
    public static bool HasOwnRow(NextStep step) => step is { IsFirst: true, IsToEarnFaster: false } && ListAll().Any(other => other.QuestKey != step.Quest && LevelOf(other)?.Key == step.About);

    static QuestGoalModel.GoalModel? LevelOf(QuestModel quest) => World.Default.Get<QuestGoalsModel>().Get(quest.QuestKey).Goals is [{ Type: GoalType.ConstructionLevel, HasEnoughWithoutCargo: false } only] ? only : null;

    /// <summary>The list and the giver show it: parts stand for the quest that is made of them.</summary>
    public static bool IsShown(QuestGoalModel goals) => !goals.WaitsForOthers;

    /// <summary>Its number stands beside its picture, and a bar there shows that number and nothing else; of a level, which has no number, how far the next one is. What it costs may be spent elsewhere: then a bar of that would fall back.</summary>
    public static bool IsCounted(QuestGoalModel.GoalModel goal) => goal is { TargetAmount: > 1, Type: not GoalType.BiomAdaptation };

    /// <summary>The only one that is counted. None: there are several numbers, or no number, or it is done and something else isn't.</summary>
    public static QuestGoalModel.GoalModel? FindCounted(QuestGoalModel goals) => goals.Goals.FindAll(IsCounted) is [var only] && (!only.HasEnoughWithCargo || goals.HasEnoughWithCargo) ? only : null;

    /// <summary>On the way to a level it counts the experience, as in the line at the top: seven levels of eight would look as if hardly anything was missing.</summary>
    public static float ShareOf(QuestGoalModel.GoalModel goal)
    {
        if (goal is { Type: GoalType.LocationLevel, HasEnoughWithCargo: false }) return World.Default.Get<LocationsModel>().Get(goal.Key).ShareOfWayTo(goal.TargetAmount);
        return Math.Clamp((goal.CurrentAmountWithCargo / goal.TargetAmount).ToFloatUnsafe(), 0, 1);
    }

    /// <summary>From 0 to 1. Half a part counts, too.</summary>
    public static float ShareOf(QuestGoalModel goals) => goals.Goals.Exists(static goal => goal.Type == GoalType.Quest)
        ? PiecesOf(goals).Average(static piece => piece.IsDone ? 1 : ShareOf(Part(piece.Goal))) : goals.Progress;

    /// <summary>Its goals. One that is made of several quests counts as these, so that each of them is a step forward.</summary>
    public static IEnumerable<(QuestGoalModel.GoalModel Goal, bool IsDone)> PiecesOf(QuestGoalModel goals, bool isWholeDone = false)
    {
        foreach (var goal in goals.Goals)
        {
            var isDone = isWholeDone || goal.HasEnoughWithoutCargo;
            if (goal.Type == GoalType.Quest && Part(goal) is { Model.IsMainQuest: false, Goals: [{ Type: GoalType.Quest }, _, ..] } part)
                foreach (var piece in PiecesOf(part, isDone)) yield return piece;
            else yield return (goal, isDone);
        }
    }

    /// <summary>So many of its pieces the player has. One that only has to be handed in counts, too.</summary>
    public static int CountFound(QuestGoalModel goals) => PiecesOf(goals).Count(static piece => piece.IsDone || IsFound(piece.Goal));

    /// <summary>So is one that is made of a single other, as soon as he has that.</summary>
    static bool IsFound(QuestGoalModel.GoalModel piece) => piece.Type == GoalType.Quest && Part(piece) is var part && (part is { CanFinish: true, Model.CanStart: true } || part.Goals is [var only] && IsFound(only));

    /// <summary>How far the big aim has come with this quest. Nothing if it is no piece of that.</summary>
    public static (int Done, int All) CountPieces(string questKey)
    {
        if (World.Default.Get<QuestsModel>().AllValues.Find(static quest => quest is { IsMainQuest: true, IsMainQuestAtQuester: true, IsFinished: false }) is not { } aim) return default;
        var pieces = PiecesOf(World.Default.Get<QuestGoalsModel>().Get(aim.QuestKey)).ToList();
        return pieces.Exists(piece => piece.Goal.Key == questKey) ? (pieces.Count(static piece => piece.IsDone), pieces.Count) : default;
    }

    /// <summary>As the line at the top calls a part, without what is to be done for it.</summary>
    public static string NameOf(QuestModel part) => LocalizationService.Localize(part.DescriptionKey).Split(':')[0];

    static QuestGoalModel Part(QuestGoalModel.GoalModel goal) => World.Default.Get<QuestGoalsModel>().Get(goal.Key);

    static void CloseList() => World.Default.InitiateFlow(new OpenQuestReworkWindowFlow(Open: false), checkSingle: false).Forget();
}
