namespace Grellix.Domain;

/// <summary>
/// Chooses a goal for the player. It does so only when his goal is done or can only be waited for, he has entered another land, or doesn't want this one now;
/// and never while he has chosen one himself.
/// </summary>
public sealed class GoalChoice(
    Lifetime lifetime, IWays ways, StepFinder finder, QuestSteps steps, AimParts parts, FollowedQuest followed, Surroundings surroundings,
    QuestsModel quests, QuestGoalsModel goals, ConstructionsModel constructions, LocationsModel locations, ITimeService time)
{
    /// <summary>From his last goal he sees what is so near, or knows the way: one walks there within a minute.</summary>
    const float NearGoal = 100;

    /// <summary>So many minutes one likes to save up for a part of the big aim, before anything else is done.</summary>
    const double LongestPart = 10;

    /// <summary>What he can pay for since he has grown comes before growing on only if the way there takes less. He mostly runs faster.</summary>
    const double SoonGift = 4;

    /// <summary>The same of what he was promised for that size.</summary>
    const double LongestGift = 15;

    /// <summary>Whoever has so much of the price of the next size has begun to save up for it.</summary>
    const double BegunShare = 0.25;

    readonly Atom<Moment> seen = new(default);

    /// <summary>What the game has taken from the line since anything was done, and what there was to do for it. It comes back only with something else to do, or once the other goal is reached.</summary>
    readonly Dictionary<string, (StepKind Kind, string About)> left = [];

    Computed<Moment>? moment;

    /// <summary>Where the big aim went on when the game chose last.</summary>
    string? told;

    /// <summary>"Not now": for this one the game has chosen another already.</summary>
    string letGo = "";

    /// <summary>There he goes on once he has the reward that waits for a tap.</summary>
    string promised = "";

    /// <summary>What he was to build at his size while he finished growing to the next one.</summary>
    string putOff = "";

    /// <summary>He has grown, and wasn't led yet to what he can build at that size.</summary>
    bool hasGrown;

    /// <summary>On which he has refused something.</summary>
    int day;

    /// <summary>Something has happened that may bring him another goal.</summary>
    public bool IsDue => followed.IsChosen ? Meanwhile != Last : Now != Last || (followed.IsLetGo && followed.LetGoKey != letGo);

    Moment Now => (moment ??= new(lifetime, FindMoment)).Value;

    /// <summary>What it was when the game chose last.</summary>
    Moment Last { get => seen.Value; set => seen.Value = value; }

    /// <summary>Who has chosen a quest comes back to what he was out for before. What he has grown meanwhile is then no news.</summary>
    Moment Meanwhile => Last with { Size = Now.Size };

    /// <summary>A part of the big aim that opens while all for it lies at home calls nobody away: it comes next.</summary>
    /// <param name="line">What he reads now.</param>
    /// <returns>The quest, if it is another one.</returns>
    public QuestModel? Choose(GuidanceModel line)
    {
        if (!IsDue || !Last.IsNone && Now.Gates > Last.Gates && parts.Untaken is not null) return null; // what begins behind a new gate can then be chosen, too
        var before = Last;
        Last = followed.IsChosen ? Meanwhile : Now;
        letGo = followed.LetGoKey;
        if (time.TotalDays(time.Now) is var today && today != day) followed.ForgetRefusals();
        day = today;
        if ((Last.Land, Last.Gates, Last.Done, Last.Size) != (before.Land, before.Gates, before.Done, before.Size)) left.Clear();
        var better = FindBetter(before, line);
        promised = "";
        if (better is not { } quest || quest == followed.Quest) return null;
        var step = steps.Of(quest);
        if (followed.Quest is { } old)
        {
            if (!Last.HasEnded && !Last.IsAimReady && left.TryGetValue(quest.QuestKey, out var known) && known == (step.Kind, step.About)) return null;
            left[old.QuestKey] = (steps.Of(old).Kind, steps.Of(old).About);
        }

        if (quest.QuestKey != followed.Gift) followed.Gift = ""; // it was new
        Last = Last with { Quest = step.Quest, HasEnded = steps.HasEnded(step), IsIdle = false }; // it stays, though seen from here others are nearer
        return quest;
    }

    /// <summary>Whether anything takes the place of his goal. The first rule that holds decides, so each stands before all that it outweighs.</summary>
    QuestModel? FindBetter(Moment before, GuidanceModel line)
    {
        if (before.IsNone && followed.Quest is not null) told = Last.Story; // he goes on with his game, and nothing has opened just now
        if (followed.IsChosen) return null; // nothing comes before his own choice
        if (Last.IsAimReady) return quests.Aim; // for that he has done all the rest
        if (FindLocal(before.Land, line) is { } local) return local; // in each land something waits for him
        if ((before.IsNone || Last.Gates > before.Gates) && FindBehindGate(hasJustOpened: !before.IsNone) is { } behind) return behind; // he has worked for that gate
        if (FindGrown() is { } grown) // he has waited for that
        {
            if (followed.IsGift) putOff = followed.Gift;
            return grown;
        }

        if (followed.IsGift && !Last.HasEnded) return null; // he has just read of it
        var hasGoal = followed.Quest is { } own && !Last.HasEnded && !(before.IsNone && IsElsewhere(steps.Of(own)));
        if (!before.IsNone && Last.Size > before.Size) hasGrown = true;
        else if (hasGoal && hasGrown && steps.IsOfGrowing(steps.Of(followed.Quest!))) return FindGift(); // the next size may be paid by now
        if (hasGoal && (before.IsNone || Last.Size == before.Size || !steps.IsOfGrowing(steps.Of(followed.Quest!)))) return null; // what he reads he does first, wherever he goes
        return FindNext(before, hasGoal);
    }

    /// <summary>What comes after a goal that is done, or was to grow. Here, too, the first rule that holds decides.</summary>
    /// <param name="before">When the game chose last.</param>
    /// <param name="hasGoal">He can also go on growing.</param>
    QuestModel? FindNext(Moment before, bool hasGoal)
    {
        var isStoryNew = IsStoryNew(before);
        told = Last.Story;
        if (followed.Quest is null && FindLeftForChoice(before) is { } former) return former;
        if (followed.Quest is null && Last.Land == before.Land && (FindPutOff() ?? FindPromised()) is { } next) return next; // he knows of them already
        if (IsRewarded(before) && FindNear() is { } near) return near; // before he is sent far away
        if (Last.Part is { } part)
        {
            if (part == followed.Quest?.QuestKey) return null;
            var hasOnlyOpened = Last == before with { Part = part, Story = Last.Story };
            if (!hasOnlyOpened || quests.Get(part).IsStarted || !goals.Get(part).CanFinish) return quests.Get(part);
        }

        if (FindGift() is { } gift) return gift;

        if ((isStoryNew || !hasGoal) && parts.FindBeyond(isStoryNew ? double.PositiveInfinity : LongestPart, isBack: before.IsNone) is { } beyond) return beyond;
        if (hasGoal) return null;
        var hasOnlyOpenedGate = Last.Land == before.Land && Last.Gates > before.Gates;
        return FindInSnow(FindNextPart(before) ?? FindGrowingHere() ?? FindNewPlace() ?? FindSoonest(from: hasOnlyOpenedGate ? Last.Land : null));
    }

    /// <summary>What he goes on with once he has the reward that waits for a tap. None: nobody knows, as that opens more. The game then keeps its word.</summary>
    public NextStep? FindAfterReward()
    {
        if (quests.GetGateUnlockRequiredCount() - quests.GetCompletedQuestsCount() == 1) return null; // it opens a new land, and what begins there comes first
        if (!IsToDo(promised)) promised = Find();
        return IsToDo(promised) ? steps.Of(promised) : null;

        // What comes after a part of the big aim may open only with its reward, and nobody is sent elsewhere until then.
        string Find()
        {
            if (followed.IsChosen && FindLeftForChoice(Last) is { } former) return former.QuestKey;
            if (FindPutOff() is { } left && IsToDo(left.QuestKey)) return left.QuestKey;
            if (parts.FindGrowing() is { } growing && IsToDo(growing)) return growing;
            if (followed.Quest is { IsPart: true }) return FindInSnow(parts.FindNext())?.QuestKey ?? "";
            return FindNear()?.QuestKey ?? Now.Part ?? (FindInSnow(FindSoonest(withRewards: false)) is { } soonest && !IsForLevel(soonest) ? soonest.QuestKey : ""); // the reward may open something better
        }

        bool IsToDo(string quest) => quests.TryGet(quest, out var open) && !open.IsFinished && steps.Of(quest) is { IsClaim: false, Kind: not (StepKind.None or StepKind.Wait) };
    }

    /// <summary>Each land has a goal of its own. Whoever comes to one finds that which he has left there, or else its first, unless he has come for the one that he has, or only passes through.</summary>
    QuestModel? FindLocal(string? from, GuidanceModel line)
    {
        if (from is null || followed.Quest is not { } own) return null;
        var (left, land) = (Lands.OfGoal(from), Lands.OfGoal(Last.Land));
        if (left == land) return null;
        followed.Leave(left);
        var step = steps.Of(own);
        var said = land == Lands.Home ? line.Next : line.Own; // home one also goes to sell
        if (IsIn(land, step) || Lands.IsIn(land, said?.Place) || Lands.IsPassed(land) && !Lands.IsIn(left, step.End ?? step.Place)) return null;
        var open = quests.GetAllAvailableQuests().Append(quests.Aim).OfType<QuestModel>()
            .Where(quest => !followed.IsRefused(quest.QuestKey) && steps.Of(quest) is { IsClaim: false } one && !steps.HasEnded(one)).ToList();
        return open.Find(quest => quest.QuestKey == followed.Left.GetValueOrDefault(land))
            ?? finder.FindSoonestOf(open.Where(quest => !quest.IsMainQuest && steps.Of(quest) is var one && Lands.IsIn(land, one.End ?? one.Place)));
    }

    /// <summary>Whoever has opened the east gate and caught nobody behind it goes there first, unless he is out for the big aim. So he does for the part of the rocket that waits behind the second gate, and for the snow. What he leaves at home comes back after.</summary>
    QuestModel? FindBehindGate(bool hasJustOpened)
    {
        if (followed.Quest is not { IsMainQuest: false, IsPart: false } own || steps.IsCatching || surroundings.LandOf(steps.Of(own)) != Lands.Home) return null;
        var isFirst = surroundings.IsNew(Lands.Steps);
        if (isFirst ? Last.Land != Lands.Home || followed.Left.ContainsKey(Lands.Steps) : !hasJustOpened) return null;
        var open = isFirst ? FindOpen(Lands.Steps) : FindOpen(Lands.Steps).FindAll(quest => quest.IsPart && steps.Of(quest).Kind == StepKind.Hunt);
        if (!isFirst && open.Count == 0 && surroundings.IsNew(CoreConstants.LocationZones.WINTER)) open = FindOpen(CoreConstants.LocationZones.WINTER);
        if (open.Count == 0) return null;
        followed.Leave(Lands.Steps);
        return open.Find(static quest => quest.IsFirst) ?? finder.FindSoonestOf(open.Where(static quest => quest.IsPart)) ?? finder.FindSoonestOf(open);
    }

    /// <summary>What has given way to the Steps. Nobody is called far back for a small thing: that waits until he is near again.</summary>
    QuestModel? FindPutOff() => followed.Left.GetValueOrDefault(Lands.Steps) is { Length: > 0 } key && !followed.IsRefused(key) && quests.FindAvailable(key) is { } quest
        && (quest.IsPart || steps.Of(quest).Place is not { } place || surroundings.DistanceTo(place) < NearGoal) ? quest : null;

    /// <summary>The line has named it, and arrows have led there, while his reward waited.</summary>
    QuestModel? FindPromised() => followed.IsRefused(promised) ? null : quests.FindAvailable(promised);

    /// <summary>The size to which he has just finished growing.</summary>
    QuestModel? FindGrown() => Last.Part is { } size && size != followed.Quest?.QuestKey
        && steps.Of(size) is { Kind: StepKind.Pay, Hint.Key: StepTexts.READY } grown && steps.IsOfGrowing(grown) ? quests.Get(size) : null;

    /// <summary>Whoever has grown has read before what he can build at that size, and does that first, also if he has to earn its price. Then comes what costs nothing. He saves up only for the next size, so what takes the same currency comes after that.</summary>
    QuestModel? FindForSize()
    {
        var open = quests.GetAllAvailableQuests().FindAll(quest => !followed.IsRefused(quest.QuestKey) && FindBuilding(quest) is { } building && IsOfNewSize(building));
        return parts.FindSoon(open.FindAll(quest => !IsFree(FindBuilding(quest)!)), LongestGift) ?? parts.FindSoon(open.FindAll(quest => steps.Of(quest).Kind == StepKind.Pay), SoonGift);

        ConstructionModel? FindBuilding(QuestModel quest) => goals.Get(quest.QuestKey).NextGoal is { Type: GoalType.ConstructionLevel, Key: var key } ? constructions.Get(key) : null;

        static bool IsFree(ConstructionModel building) => building.Def.upgradePrice.Values.All(static levels => levels[0] == BigDouble.Zero);

        bool IsOfNewSize(ConstructionModel building) => building is { Lvl: 0, Def: { buildCondition.Expression: { } condition, upgradePrice: var prices } }
            && constructions.AllValues.Exists(home => home.Biom is not null && condition == $"{home.Key}_Level >= {home.Lvl}"
                && home.Def.upgradePrice.Keys.All(currency => !prices.TryGetValue(currency, out var levels) || levels[0] == BigDouble.Zero));
    }

    /// <summary>Whoever saves up for the next size already goes on with that. He hears of what is new once he has paid, and has time while he grows, or right afterwards if that takes only a moment.</summary>
    QuestModel? FindGift()
    {
        if (!hasGrown || followed.Quest is { } own && steps.Of(own) is var step && steps.IsOfGrowing(step) && (IsBegun(step) || Investments.IsMoment(step))) return null;
        if ((FindForSize() ?? FindGiftPutOff()) is not { } home)
        {
            hasGrown = false;
            return null;
        }

        followed.Gift = home.QuestKey;
        return home;

        static bool IsBegun(NextStep step) => step.Kind is StepKind.Pay or StepKind.Sell || step.Kind == StepKind.Earn && step.Missing < step.Target * (1 - BegunShare);
    }

    QuestModel? FindGiftPutOff() => quests.FindAvailable(putOff) is { } gift && !followed.IsRefused(putOff) && steps.Of(gift).Kind == StepKind.Pay ? gift : null;

    /// <summary>A portal is open, or he has brought home what the rocket needed.</summary>
    bool IsStoryNew(Moment before) => Last.Story is { } newer && (before.IsNone || Lands.IsOnIsland(before.Land)) && (told is not { } older || Lands.IsBeyond(newer, older));

    /// <summary>He has just got a reward that has opened no gate, and nothing of the big aim is ready or comes soon.</summary>
    bool IsRewarded(Moment before) => !before.IsNone && Last.Done != before.Done && Last.Gates == before.Gates && followed.Quest is null
        && !(Last.Part is { } first && steps.Of(first).Kind != StepKind.Hunt) && FindNextPart(before) is null;

    /// <summary>What he can do at once near him, to its end. Growing comes first.</summary>
    QuestModel? FindNear()
    {
        return parts.FindGrowing() is not null ? null : quests.GetAllAvailableQuests().FindAll(IsNear).MinBy(quest => surroundings.DistanceTo(steps.Of(quest).Place!.Value));

        bool IsNear(QuestModel quest) => !followed.IsRefused(quest.QuestKey)
            && steps.Of(quest) is { Kind: StepKind.Pay or StepKind.Buy or StepKind.HandIn, QuestsForGate: 0, Place: { } place } step && finder.MinutesAfter(step) <= 0 && surroundings.DistanceTo(place) < NearGoal;
    }

    /// <summary>Whoever has just handed in a part of the big aim wants to find the next one, and not to go shopping.</summary>
    QuestModel? FindNextPart(Moment before)
    {
        return Last.Done != before.Done && (IsDonePart(before.Quest) || IsDonePart(before.Part)) ? parts.FindNext() : null;

        bool IsDonePart(string? key) => key is not null && quests.TryGet(key, out var quest) && quest is { IsFinished: true, IsPart: true };
    }

    /// <summary>Whoever has done what he had chosen, or doesn't want it any more, reads again what he was out for before, wherever that is.</summary>
    QuestModel? FindLeftForChoice(Moment before) =>
        quests.FindAvailable(before.Quest) is { } former && !followed.IsRefused(former.QuestKey) && steps.Of(former).IsToDo ? former : null;

    /// <summary>Growing never gets lost: after all else that was new comes the next size.</summary>
    QuestModel? FindGrowingHere() => followed.Quest is null && quests.FindAvailable(parts.FindGrowing()) is { } growing && !followed.IsRefused(growing.QuestKey)
        && steps.Of(growing) is { IsToDo: true } step && surroundings.LandOf(step) == surroundings.Land ? growing : null;

    /// <summary>While the rocket is mended for hours, a place that he doesn't know is worth more than what he has left lying on his way.</summary>
    QuestModel? FindNewPlace() =>
        quests.Aim is { IsStarted: true } aim && steps.Of(aim) is { Kind: StepKind.Wait, Task.Key: StepTexts.MENDING } ? finder.FindSoonestInNewPlace()?.Quest : null;

    /// <summary>Whoever has nothing left to do behind the sea has just heard of the big aim there, and goes on with that, whatever else lies at home.</summary>
    QuestModel? FindSoonest(string? from = null, bool withRewards = true)
    {
        var soonest = finder.FindSoonest(isNearFirst: true, from, withRewards)?.Quest;
        if (withRewards && soonest is not null && IsForLevel(soonest) && FindGate() is { } rocket) return rocket;
        return !locations.Current.IsMain && soonest?.Location != locations.Current.Key && quests.Aim is { IsStarted: true } aim
            && steps.Of(aim) is { IsToDo: true } step && !followed.IsRefused(step.Quest) ? aim : soonest;
    }

    /// <summary>The big aim, if earning opens its way. A star level comes by itself meanwhile, unless that way needs it, too.</summary>
    QuestModel? FindGate() => quests.Aim is { IsStarted: true } aim && steps.Of(aim) is { Kind: StepKind.Earn, Before.Kind: DeedKind.Earnings } step && !followed.IsRefused(step.Quest)
        && !steps.WayTo(aim.QuestKey).Any(static one => one.Deed.Kind == DeedKind.PlayerLevel) ? aim : null;

    /// <summary>He only catches for it, whomever he likes.</summary>
    bool IsForLevel(QuestModel quest) => steps.Of(quest) is { Kind: StepKind.Earn, About: StepFinder.Exp };

    /// <summary>Nobody saves up at home while the way to the snow is open and he has caught nobody there. What he can pay for is done in passing.</summary>
    QuestModel? FindInSnow(QuestModel? next)
    {
        const string snow = CoreConstants.LocationZones.WINTER;
        var isSaving = next is not null && steps.Of(next) is var step && (step.Kind == StepKind.Earn || step is { Kind: StepKind.Pay, Place: { } place } && !next.IsPart && surroundings.DistanceTo(place) >= NearGoal) && surroundings.LandOf(step) is Lands.Home or Lands.Steps;
        return isSaving && Lands.OfGoal(surroundings.Land) == Lands.Home && surroundings.IsNew(snow) ? finder.FindSoonestOf(FindOpen(snow)) ?? next : next;
    }

    /// <summary>What can be begun in a land, whether he has heard of it or not.</summary>
    List<QuestModel> FindOpen(string land)
    {
        return quests.AllValues.FindAll(quest => quest is { IsMainQuest: false, IsFinished: false, CanStart: true, IsEnabled: true, ExcludeInNewUiWin: false }
            && !goals.Get(quest.QuestKey).WaitsForOthers && !followed.IsRefused(quest.QuestKey) && IsThere(steps.Of(quest)));

        bool IsThere(NextStep step) => step is { IsClaim: false, IsFirst: false } && !steps.HasEnded(step) && surroundings.LandOf(step) == land;
    }

    /// <summary>He has to leave the land for it. Whoever comes back to his game finds something to do where he is, unless that is at home.</summary>
    bool IsElsewhere(NextStep step) => Last.Land != Lands.Home && step.Place is not null && !IsIn(Last.Land, step);

    /// <summary>Something can be done for it there.</summary>
    static bool IsIn(string land, NextStep step) => Lands.IsIn(land, step.Place) || Lands.IsIn(land, step.End);

    Moment FindMoment()
    {
        var step = followed.Quest is { } quest ? steps.Of(quest) : null;
        return new(
            ways.Land, ways.OpenGates, quests.AllValues.Count(static quest => quest.IsFinished), step?.Quest, steps.HasEnded(step),
            parts.AreComplete, parts.FindReady()?.QuestKey, parts.FindLand(), constructions.AllValues.Sum(static building => building.Biom is null ? 0 : building.Lvl),
            followed.Quest is null && quests.GetAllAvailableQuests().Count > 0);
    }

    /// <summary>What the game's choice depends on.</summary>
    /// <param name="Land">To which he has turned.</param>
    /// <param name="Gates">So many are open.</param>
    /// <param name="Done">So many quests are.</param>
    /// <param name="Quest">His goal, or what comes before it.</param>
    /// <param name="HasEnded">Nothing more can be done for that.</param>
    /// <param name="IsAimReady">All parts of the big aim are there.</param>
    /// <param name="Part">The one that comes next.</param>
    /// <param name="Story">The land where it goes on.</param>
    /// <param name="Size">Of the creature, in all lands together.</param>
    /// <param name="IsIdle">He has no goal, though a quest is open. At the start that may be known only after the first look.</param>
    readonly record struct Moment(string Land, int Gates, int Done, string? Quest, bool HasEnded, bool IsAimReady, string? Part, string? Story, int Size, bool IsIdle)
    {
        /// <summary>The game has chosen nothing yet since its start.</summary>
        public bool IsNone => Land is null;
    }
}
