using System.Numerics;

namespace Grellix.Domain;

/// <summary>Why the player had better go home before anything else.</summary>
public enum HomeCall
{
    None,
    Full,

    /// <summary>The creature carries something that counts only there, and for which the player has come.</summary>
    Treasure,
}

/// <summary>
/// Decides what the player is told to do next. The line at the top, the pin, the arrows and the quest list all say this, so they never lead to two places.
/// </summary>
public sealed class GuidanceModel
{
    /// <summary>Whoever has caught some of them, and is so near to the others, goes on with them.</summary>
    const float AmongPrey = 60;

    /// <summary>For a small errand nobody is called from farther away, unless he has nothing else to do.</summary>
    const float NearErrand = 40;

    /// <summary>From his last goal he sees what is so near, or knows the way: one walks there within a minute.</summary>
    const float NearGoal = 100;

    /// <summary>He stands at it, and pays before he goes.</summary>
    const float Beside = 24;

    /// <summary>So near to a gate he sees what opens it.</summary>
    const float AtGate = 9;

    /// <summary>So many minutes one likes to save up for a part of the big aim, before anything else is done.</summary>
    const double LongestPart = 10;

    /// <summary>After a part of the big aim its next one comes first if it takes less. What has to be opened before counts more.</summary>
    const double SoonPart = 8;

    /// <summary>What he can pay for since he has grown comes before growing on only if the way there takes less. He mostly runs faster.</summary>
    const double SoonGift = 4;

    readonly Lifetime lifetime;
    readonly IWays ways;
    readonly FollowedQuest followed;
    readonly StepFinder finder;
    readonly PreyFinder preyFinder;
    readonly Investments investments;
    readonly TodaysGoals today;
    readonly Flights flights;
    readonly Warmth warmth;
    readonly Sources sources;
    readonly QuestsModel quests;
    readonly QuestGoalsModel goals;
    readonly ConstructionsModel constructions;
    readonly UnitZonesModel rings;
    readonly UpgradesModel upgrades;
    readonly HeroesModel heroes;
    readonly LocationsModel locations;
    readonly UnitsModel units;
    readonly CurrenciesModel currencies;
    readonly ITimeService time;
    readonly Dictionary<string, Computed<NextStep>> steps = [];
    readonly Dictionary<string, Computed<List<(Deed Deed, bool IsDone)>>> wholeWays = [];
    readonly Computed<NextStep?> next, own, goal, afterReward;
    readonly Computed<QuestModel?> untaken;
    readonly Computed<StepPlace?> end, asked, target, targetOfGoal;
    readonly Computed<string> guest, needed;
    readonly Computed<HomeCall> call;
    readonly Computed<Moment> moment;
    readonly Atom<Moment> seen = new(default);

    /// <summary>What was to be done last for the followed quest, and what came before that. He goes on with it as long as he is there.</summary>
    (string? Quest, string Location, NextStep? First) going;

    /// <summary>To a flight or a Comet he was sent there, and isn't called back on his way. Who comes to a newer land than he was in has other things to do.</summary>
    (StepPlace Place, string From)? toSky;

    /// <summary>What the game has taken from the line since anything was done, and what there was to do for it. It comes back only with something else to do, or once the other goal is reached.</summary>
    readonly Dictionary<string, (StepKind Kind, string About)> left = [];

    /// <summary>He has set out to hand in what he has. What he catches on his way turns him round no more.</summary>
    bool isBringing;

    /// <summary>His load got full among those who fight back. Carriers wait for him outside, so he goes on home until one has been there.</summary>
    bool isLeavingFight;

    /// <summary>The reward that the line offers stays there until he takes it, or chooses another goal.</summary>
    string offered = "";

    /// <summary>What the line said when a fight began.</summary>
    NextStep? beforeFight;

    /// <summary>Where the big aim went on when the game chose last.</summary>
    string? told;

    /// <summary>"Not now": for this one the game has chosen another already.</summary>
    string letGo = "";

    /// <summary>There he goes on once he has the reward that waits for a tap.</summary>
    string promised = "";

    /// <summary>On which he has refused something.</summary>
    int day;

    /// <summary>He has grown, and is led to what he can build now. Nothing calls him away before that stands.</summary>
    string gift = "";

    public GuidanceModel(
        Lifetime lifetime, IWays ways, FollowedQuest followed, StepFinder finder, PreyFinder preyFinder, Investments investments, TodaysGoals today, Flights flights, Warmth warmth, Sources sources, QuestsModel quests, QuestGoalsModel goals,
        ConstructionsModel constructions, UnitZonesModel rings, UpgradesModel upgrades, HeroesModel heroes, LocationsModel locations,
        UnitsModel units, CurrenciesModel currencies, ITimeService time)
    {
        this.lifetime = lifetime;
        this.ways = ways;
        this.followed = followed;
        this.finder = finder;
        this.preyFinder = preyFinder;
        this.investments = investments;
        this.today = today;
        this.flights = flights;
        this.warmth = warmth;
        this.sources = sources;
        this.quests = quests;
        this.goals = goals;
        this.constructions = constructions;
        this.rings = rings;
        this.upgrades = upgrades;
        this.heroes = heroes;
        this.locations = locations;
        this.units = units;
        this.currencies = currencies;
        this.time = time;
        goal = new(lifetime, FindGoal);
        own = new(lifetime, FindOwnStep);
        next = new(lifetime, () => FindInterruption() ?? Own);
        afterReward = new(lifetime, () => Next is { IsClaim: true } ? FindAfterReward() : null);
        end = new(lifetime, () => (Next is { IsClaim: true } ? AfterReward : Next)?.Place);
        targetOfGoal = new(lifetime, () => FindTarget(end.Value));
        asked = new(lifetime, FindAsked);
        target = new(lifetime, () => Asked is { } place ? FindTarget(place) : TargetOfGoal);
        untaken = new(lifetime, () => Aim is not { IsStarted: true } ? null
            : quests.AllValues.Find(quest => !string.IsNullOrEmpty(quest.QuestGoalKey) && quest is { IsStarted: false, IsFinished: false, CanStart: true, IsEnabled: true } && quest.Location == locations.Current.Key));
        needed = new(lifetime, () => Own is not { } step ? "" : step.Currency.Length > 0 ? step.Currency : step.Prices?.Keys.FirstOrDefault() ?? "");
        guest = new(lifetime, () => HasTimeFor(ways.Guest) ? ways.Guest : "");
        call = new(lifetime, FindCall);
        moment = new(lifetime, FindMoment);
    }

    /// <summary>What it was when the game chose last.</summary>
    Moment Last { get => seen.Value; set => seen.Value = value; }

    /// <summary>His goal is done, and the game hasn't chosen the next one yet.</summary>
    public bool IsBetweenGoals => followed is { Quest: null, IsLetGo: false } && !ways.IsInFight && WantsToChoose;

    /// <summary>What comes now. None: the player wants to hear nothing, or all is done.</summary>
    public NextStep? Next => next.Value;

    /// <summary>The same, whatever comes before it for a moment: a full load, a ring that a compass shows.</summary>
    public NextStep? Own => followed.IsLetGo ? null : own.Value;

    /// <summary>What he does once he has the reward that waits for a tap. None: no reward waits, or nobody knows yet.</summary>
    public NextStep? AfterReward => afterReward.Value;

    /// <summary>The currency that it asks for. Empty: none.</summary>
    public string Needed => needed.Value;

    /// <summary>Helpers come for what he carries of it.</summary>
    public bool IsServed(string currency) => finder.IsServed(currencies.Get(currency));

    /// <summary>He saves it up for what he does now, or for a better laboratory that his goal wants, so nothing that runs by itself may take it. What research brings isn't saved up for.</summary>
    public bool Keeps(string currency) => KeptFor(currency) is not null;

    /// <summary>The same for what takes so much of it. Whoever can pay for that and for the better laboratory needn't save.</summary>
    public bool Keeps(string currency, BigDouble taken) =>
        KeptFor(currency) is { } quest && !(quest.Length > 0 && FindLaboratory(goals.Get(quest).Goals, currency) is { } building && currencies.Get(currency).Amount >= PriceOfNext(building, currency) + taken)
        || IsNeededForLaboratory(currency, taken);

    /// <summary>Whoever pays so much can still pay for a better laboratory.</summary>
    public bool LeavesLaboratory(string currency, BigDouble taken) => PriceOfLaboratory(currency) is not { } price || currencies.Get(currency).Amount >= price + taken;

    /// <summary>The quest for which he keeps it. Empty: it is for no quest. None: he may spend it.</summary>
    public string? KeptFor(string currency)
    {
        if (IsFor(Own)) return Own!.Quest;
        if (followed.Quest is { } own && (IsFor(Find(own.QuestKey)) || IsGoal(goals.Get(own.QuestKey).Goals) || FindLaboratory(goals.Get(own.QuestKey).Goals, currency) is not null)) return own.QuestKey;
        foreach (var (land, left) in followed.Left) // research would go on while he is elsewhere
            if (land != Lands.OfGoal(Here) && quests.TryGet(left, out var quest) && !quest.IsFinished && FindLaboratory(goals.Get(left).Goals, currency) is not null) return left;
        return null;

        bool IsFor(NextStep? step) => step is { Mission: null } && (step.Currency == currency || step.Prices?.ContainsKey(currency) == true)
            && !IsResearch(step);

        bool IsGoal(List<QuestGoalModel.GoalModel> wanted)
        {
            foreach (var goal in wanted)
                if (goal.Type == GoalType.Currency && goal.Key == currency) return true;
            return false;
        }
    }

    /// <summary>He has all that a better laboratory costs, whatever he is out for, but not so much more. Research that is his goal takes it all the same.</summary>
    bool IsNeededForLaboratory(string currency, BigDouble taken) =>
        PriceOfLaboratory(currency) is { } price && currencies.Get(currency).Amount is var owned && owned >= price && owned < price + taken && (Own is not { } step || !IsResearch(step));

    /// <summary>What a better one costs of it. None: nothing.</summary>
    BigDouble? PriceOfLaboratory(string currency)
    {
        foreach (var building in constructions.AllValues) // asked for in each frame
            if (building is { HasInvestigation: true, AtMaxLvl: false } && building.Def.upgradePrice.ContainsKey(currency)) return PriceOfNext(building, currency);
        return null;
    }

    bool IsResearch(NextStep step) => upgrades.TryGet(step.About, out var row) && row is { HasConstruction: true, ConstructionModel.HasInvestigation: true };

    static BigDouble PriceOfNext(ConstructionModel building, string currency) => building.Def.upgradePrice[currency][building.Lvl - building.Def.initialLvl];

    /// <summary>The one that a quest wants better, if that costs the currency.</summary>
    ConstructionModel? FindLaboratory(List<QuestGoalModel.GoalModel> wanted, string currency)
    {
        foreach (var goal in wanted)
            if (goal is { Type: GoalType.ConstructionLevel, HasEnoughWithoutCargo: false } && constructions.TryGet(goal.Key, out var building) && building.HasInvestigation && building.Def.upgradePrice.ContainsKey(currency)) return building;
        return null;
    }

    /// <summary>He has nothing better to do, and hasn't just been shown another animal. Whom he has let out himself is soon gone, and all but a wound can wait for that.</summary>
    public bool HasTimeFor(string guest) => Next is not { Kind: StepKind.Rest } && (IsLetOut(guest) || Next is not { Kind: StepKind.HandIn or StepKind.Grow } && !IsCatching && ways.Asked is not { Unit.Length: > 0 });

    /// <summary>He comes out of something that the player has started.</summary>
    public bool IsLetOut(string guest)
    {
        foreach (var ring in rings.AllValues)
            if (ring.ManualSpawn && ring.UnitKey == guest) return true;
        return false;
    }

    /// <summary>A rare unit beside the player, which is named besides that. Empty: there is none, or he has something better to do.</summary>
    public string Guest => guest.Value;

    /// <summary>What he wants to be led to instead of his goal, until he is there. None: to his goal, or something can't wait.</summary>
    public StepPlace? Asked => asked.Value;

    /// <summary>There pin, arrows and doors lead: to what he has asked for, else to his goal. That is prey that is in sight, or where it lives. An open door on the way comes first, and a gate that waits for him. While a reward waits for a tap they lead to what comes after it.</summary>
    public StepPlace? Target => target.Value;

    /// <summary>The same, whatever he has asked for.</summary>
    public StepPlace? TargetOfGoal => targetOfGoal.Value;

    /// <summary>Whom pin and arrows mean. Empty: nobody.</summary>
    public string Prey => End?.Unit ?? "";

    /// <summary>Which way he is to take there, if it is a door from which several begin.</summary>
    public string? Teleport => End is { } place ? ways.To(place.Position, place.Radius, place.Location).Teleport : null;

    /// <summary>Whether the player has to go home before anything else. A full load can wait for a crab that comes, for a quest that is done, if that is handed in nearer than home, and for a giant with whom he fights.</summary>
    public HomeCall Call => call.Value;

    /// <summary>The line tells him to sell what he carries.</summary>
    public bool IsSendingHome => Next is { Kind: StepKind.Unload or StepKind.Sell };

    /// <summary>The big quest behind all others. None: it is done.</summary>
    public QuestModel? Aim => quests.AllValues.Find(static quest => quest is { IsMainQuest: true, ExcludeInNewUiWin: false, IsEnabled: true, IsFinished: false });

    /// <summary>The big aim has all its parts, and goes on as soon as the player comes there. Then nothing else is as important.</summary>
    public bool IsAimReady => Aim is { IsMainQuestAtQuester: true } aim && goals.Get(aim.QuestKey).CanFinish && Find(aim.QuestKey).Kind != StepKind.Wait;

    /// <summary>Behind all doors.</summary>
    StepPlace? End => Asked ?? end.Value;

    /// <summary>The land where the player is.</summary>
    string Here => Lands.At(ways.Here, locations.Current.Key);

    /// <summary>What can be done for a quest now, whether it is open or not. Of the one that the player follows it is what the line at the top says.</summary>
    public NextStep StepOf(string quest) => Find(quest) is var step && Own is { } own && own.Quest == step.Quest ? own : Count(step);

    /// <summary>What a quest only waits for, and where that is. Whoever asks for it wants to see that, and not what he can do meanwhile. None: there is something to do.</summary>
    public NextStep? WaitOf(string quest) => Find(quest) is { Kind: StepKind.Wait, End: { } end } step ? step with { Place = end } : null;

    /// <summary>The same, whatever would pay for itself before that.</summary>
    public NextStep GoalOf(string quest) => Count(Find(quest));

    NextStep Find(string quest) => (steps.TryGetValue(quest, out var step) ? step : Watch(quest)).Value;

    Computed<NextStep> Watch(string quest) => steps[quest] = new(lifetime, () => finder.Of(quest));

    /// <summary>What a quest wants waits in the sky that is open now, and he can fly there at once.</summary>
    bool IsFlight(string quest) => Find(quest) is { Kind: StepKind.Sky, Task.Key: StepTexts.FLY };

    /// <summary>The same, though he may have to catch Comets first.</summary>
    public bool IsInOpenSky(string quest) => IsFlight(quest) || Find(quest) is { Wait.Key: StepTexts.CATCH_COMETS };

    /// <summary>All that comes before a quest's own goal. What was done since the player first had it stays there until the next start.</summary>
    public IReadOnlyList<(Deed Deed, bool IsDone)> WayTo(string quest) => (wholeWays.TryGetValue(quest, out var way) ? way : wholeWays[quest] = WatchWay(quest)).Value;

    Computed<List<(Deed Deed, bool IsDone)>> WatchWay(string quest)
    {
        var done = new List<Deed>();
        var before = new List<Deed>();
        return new(lifetime, () =>
        {
            var left = finder.WayTo(quest);
            done.AddRange(before.Where(deed => finder.IsDone(deed) && !done.Contains(deed) && !left.Contains(deed)));
            before = left;
            return [.. done.Select(static deed => (deed, true)), .. left.Select(static deed => (deed, false))];
        });
    }

    /// <summary>Whoever is told what comes first also hears how much that is. Quests for a gate are counted themselves.</summary>
    NextStep Count(NextStep step)
    {
        if (step is not { IsFirst: true, IsToEarnFaster: false, QuestsForGate: 0, Before: { } deed, Quest.Length: > 0 }) return step;
        var way = WayTo(step.Quest);
        var done = way.Count(static one => one.IsDone);
        return way.Count > 1 && done < way.Count && (way[done].Deed.Kind, way[done].Deed.Key) == (deed.Kind, deed.Key) ? step with { Order = (done + 1, way.Count) } : step;
    }

    /// <summary>Who brings a currency.</summary>
    public NextStep StepTo(string currency, double missing = 0) => finder.To(currency, missing);

    /// <summary>Where a daily mission is done.</summary>
    public NextStep StepOf(DailyMissionTasksModel mission) => finder.Of(mission);

    /// <summary>Somebody pays it in the land where the player is.</summary>
    public bool IsPaidHere(string currency)
    {
        foreach (var ring in sources.RingsOf(currency))
            if (Lands.At(ring.Pos, ring.Def.location) == Here) return true;
        return false;
    }

    /// <summary>The game chooses anew, or the quest of the next step has to be taken.</summary>
    public bool HasToThink => !ways.IsInFight && (WantsToChoose || FindUntaken() is not null || investments.IsNew(Own));

    /// <summary>With what he is told to save up for he goes on.</summary>
    internal void Begin() => investments.Begin(Own);

    /// <summary>
    /// It does so only when the quest is done or can only be waited for, the player has entered another land, or doesn't want this one now; and never while he has
    /// chosen one. What he has grown meanwhile is then no news.
    /// </summary>
    bool WantsToChoose => followed.IsChosen ? Meanwhile != Last : moment.Value != Last || (followed.IsLetGo && followed.LetGoKey != letGo);

    /// <summary>Who has chosen a quest comes back to what he was out for before.</summary>
    Moment Meanwhile => Last with { Size = moment.Value.Size };

    /// <summary>Follows for the player what is done soonest. A part of the big aim that opens while all for it lies at home calls nobody away: it comes next.</summary>
    /// <returns>The quest, if it is another one.</returns>
    internal QuestModel? Choose()
    {
        if (!WantsToChoose || Last.Land is not null && moment.Value.Gates > Last.Gates && untaken.Value is not null) return null; // what begins behind a new gate can then be chosen, too
        var before = Last;
        Last = followed.IsChosen ? Meanwhile : moment.Value;
        letGo = followed.LetGoKey;
        if (time.TotalDays(time.Now) is var today && today != day) followed.ForgetRefusals();
        day = today;
        if ((Last.Land, Last.Gates, Last.Done) != (before.Land, before.Gates, before.Done)) left.Clear();
        var better = FindBetter(before);
        promised = "";
        if (better is not { } quest || quest == followed.Quest) return null;
        var step = Find(quest.QuestKey);
        if (followed.Quest is { } old)
        {
            if (!Last.HasEnded && !Last.IsAimReady && left.TryGetValue(quest.QuestKey, out var known) && known == (step.Kind, step.About)) return null;
            left[old.QuestKey] = (Find(old.QuestKey).Kind, Find(old.QuestKey).About);
        }

        if (quest.QuestKey != gift) gift = ""; // it was new
        Last = Last with { Quest = step.Quest, HasEnded = HasEnded(step) }; // it stays, though seen from here others are nearer
        return quest;
    }

    QuestModel? FindBetter(Moment before)
    {
        if (before.Land is null && followed.Quest is not null) told = Last.Story; // he goes on with his game, and nothing has opened just now
        if (followed.IsChosen) return null;
        if (Last.IsAimReady) return Aim;
        if ((FindLocal(before.Land) ?? (before.Land is null || Last.Gates > before.Gates ? FindBehindGate() : null)) is { } local) return local;
        if (followed.Quest?.QuestKey == gift && !Last.HasEnded) return null;
        if (Last.Part is { } size && size != followed.Quest?.QuestKey && Find(size) is { Kind: StepKind.Pay, Hint.Key: StepTexts.READY } grown && IsOfGrowing(grown)) return quests.Get(size); // he has waited for that
        var hasGoal = followed.Quest is { } own && !Last.HasEnded && !(before.Land is null && IsElsewhere(Find(own.QuestKey)));
        if (hasGoal && (before.Land is null || Last.Size == before.Size || !IsOfGrowing(Find(followed.Quest!.QuestKey)))) return null; // what he reads he does first, wherever he goes
        var story = told;
        told = Last.Story;
        if (before.Land == Last.Land && ((followed.Quest is null ? FindPutOff() : null) ?? FindPromised()) is { } next) return next;
        if (before.Land is not null && Last.Done != before.Done && Last.Gates == before.Gates && followed.Quest is null && !(Last.Part is { } first && Find(first).Kind != StepKind.Hunt) && FindNextPart(before) is null && FindNear() is { } near) return near;
        if (Last.Part is { } part)
        {
            if (part == followed.Quest?.QuestKey) return null;
            if (quests.Get(part).IsStarted || Last != before with { Part = part, Story = Last.Story } || !goals.Get(part).CanFinish) return quests.Get(part);
        }

        if (before.Land is not null && Last.Size > before.Size && FindForSize() is { } home)
        {
            gift = home.QuestKey;
            return home;
        }

        var isOpened = Last.Story is { } newer && (before.Land is null || Lands.IsOnIsland(before.Land)) && (story is not { } older || Lands.IsBeyond(newer, older)); // a portal is open, or he has brought home what the rocket needed
        if ((isOpened || !hasGoal) && FindBeyond(isOpened ? double.PositiveInfinity : LongestPart, isBack: before.Land is null) is { } beyond) return beyond;
        return hasGoal ? null : FindInSnow(FindNextPart(before) ?? FindFormer(before) ?? FindNewPlace() ?? FindSoonest(from: Last.Land == before.Land && Last.Gates > before.Gates ? Last.Land : null));
    }

    /// <summary>Each land has a goal of its own. Whoever comes to one finds that which he has left there, or else its first, unless he has come for the one that he has, or only passes through.</summary>
    QuestModel? FindLocal(string? from)
    {
        if (from is null || followed.Quest is not { } own || Lands.OfGoal(from) is var left && Lands.OfGoal(Last.Land) is var land && left == land) return null;
        followed.Leave(left);
        var (step, line) = (Find(own.QuestKey), land == Lands.Home ? Next : Own); // home one also goes to sell
        if (IsIn(land, step) || Lands.IsIn(land, line?.Place) || Lands.IsPassed(land) && !Lands.IsIn(left, step.End ?? step.Place)) return null;
        var open = quests.GetAllAvailableQuests().Append(Aim).OfType<QuestModel>().Where(quest => !followed.IsRefused(quest.QuestKey) && Find(quest.QuestKey) is { IsClaim: false } one && !HasEnded(one)).ToList();
        return open.Find(quest => quest.QuestKey == followed.Left.GetValueOrDefault(land)) ?? finder.FindSoonestOf(open.Where(quest => !quest.IsMainQuest && Find(quest.QuestKey) is var one && Lands.IsIn(land, one.End ?? one.Place)));
    }

    /// <summary>Whoever has opened the east gate and caught nobody behind it goes there first, unless he is out for the big aim. What he leaves at home comes back after.</summary>
    QuestModel? FindBehindGate()
    {
        if (followed.Quest is not { IsMainQuest: false, QuestGoalKey: null or "" } own || Last.Land != Lands.Home || LandOf(Find(own.QuestKey)) != Lands.Home || followed.Left.ContainsKey(Lands.Steps) || IsCatching || !IsNew(Lands.Steps)) return null;
        var open = FindOpen(Lands.Steps);
        if (open.Count == 0) return null;
        followed.Leave(Lands.Steps);
        return open.Find(static quest => quest.IsFirst) ?? finder.FindSoonestOf(open.Where(static quest => !string.IsNullOrEmpty(quest.QuestGoalKey))) ?? finder.FindSoonestOf(open);
    }

    /// <summary>Nobody saves up at home while the way to the snow is open and he has caught nobody there.</summary>
    QuestModel? FindInSnow(QuestModel? next) =>
        next is not null && Find(next.QuestKey) is { Kind: StepKind.Earn } step && LandOf(step) is Lands.Home or Lands.Steps && Lands.OfGoal(Here) == Lands.Home && IsNew(CoreConstants.LocationZones.WINTER)
            ? finder.FindSoonestOf(FindOpen(CoreConstants.LocationZones.WINTER)) ?? next : next;

    /// <summary>What can be begun in a land, whether he has heard of it or not.</summary>
    List<QuestModel> FindOpen(string land) =>
        quests.AllValues.FindAll(quest => quest is { IsMainQuest: false, IsFinished: false, CanStart: true, IsEnabled: true, ExcludeInNewUiWin: false } && !goals.Get(quest.QuestKey).WaitsForOthers && !followed.IsRefused(quest.QuestKey)
            && Find(quest.QuestKey) is { IsClaim: false, IsFirst: false } step && !HasEnded(step) && LandOf(step) == land);

    /// <summary>What has given way to the Steps.</summary>
    QuestModel? FindPutOff() => followed.Left.GetValueOrDefault(Lands.Steps) is { Length: > 0 } key && !followed.IsRefused(key) ? quests.GetAllAvailableQuests().Find(quest => quest.QuestKey == key) : null;

    /// <summary>He has caught nobody yet who lives only there.</summary>
    public bool IsNew(string land)
    {
        return !rings.AllValues.Exists(ring => ring.Unit.WasCaught && LandOfRing(ring) == land && rings.AllValues.TrueForAll(other => other.UnitKey != ring.UnitKey || LandOfRing(other) == land));

        static string LandOfRing(UnitZoneModel ring) => Lands.At(ring.Pos, ring.Def.location);
    }

    /// <summary>He has to leave the land for it. Whoever comes back to his game finds something to do where he is, unless that is at home.</summary>
    bool IsElsewhere(NextStep step) => Last.Land != Lands.Home && step.Place is not null && !IsIn(Last.Land, step);

    /// <summary>Something can be done for it there.</summary>
    static bool IsIn(string land, NextStep step) => Lands.IsIn(land, step.Place) || Lands.IsIn(land, step.End);

    /// <summary>The land to which he has to go in the end. None: it is this one.</summary>
    public string? FindOtherLand(NextStep step) => (step.End ?? step.Place) is { } place && !Lands.IsIn(Lands.OfGoal(Here), place) ? Lands.At(place.Position, place.Location) : null;

    /// <summary>Whoever has nothing left to do behind the sea has just heard of the big aim there, and goes on with that, whatever else lies at home.</summary>
    QuestModel? FindSoonest(string? from = null, bool withRewards = true)
    {
        var soonest = finder.FindSoonest(isNearFirst: true, from, withRewards)?.Quest;
        return !locations.Current.IsMain && soonest?.Location != locations.Current.Key && Aim is { IsStarted: true } aim
            && Find(aim.QuestKey) is { Kind: not (StepKind.None or StepKind.Wait or StepKind.Sky), QuestsForGate: 0 } step && !followed.IsRefused(step.Quest) ? aim : soonest;
    }

    /// <summary>Whoever has done what he had chosen, or doesn't want it any more, goes on with what he was out for before. Growing never gets lost: after all else that was new comes the next size.</summary>
    QuestModel? FindFormer(Moment before)
    {
        if (followed.Quest is not null) return null;
        return new[] { before.Quest, FindGrowing() }
            .Select(key => quests.GetAllAvailableQuests().Find(quest => quest.QuestKey == key)).OfType<QuestModel>().FirstOrDefault(IsToGoOn);

        bool IsToGoOn(QuestModel quest) => !followed.IsRefused(quest.QuestKey) && Find(quest.QuestKey) is { Kind: not (StepKind.None or StepKind.Wait or StepKind.Sky), QuestsForGate: 0 } step && LandOf(step) == Here;
    }

    /// <summary>The quest for which he grows, if the big aim goes on with that.</summary>
    string? FindGrowing() => Aim is { IsStarted: true } aim && Find(aim.QuestKey) is var next && IsOfGrowing(next) ? next.Quest : null;

    /// <summary>Whoever has just got a reward first does what he can do at once near him, and is sent far away only after that. Growing comes first.</summary>
    QuestModel? FindNear() => FindGrowing() is not null ? null : quests.GetAllAvailableQuests()
        .FindAll(quest => !followed.IsRefused(quest.QuestKey) && Find(quest.QuestKey) is { Kind: StepKind.Pay or StepKind.Buy or StepKind.HandIn, QuestsForGate: 0, Place: { } place } && DistanceTo(place) < NearGoal)
        .MinBy(quest => DistanceTo(Find(quest.QuestKey).Place!.Value));

    /// <summary>The line has named it, and arrows have led there, while his reward waited.</summary>
    QuestModel? FindPromised() => followed.Quest is null && !followed.IsRefused(promised) ? quests.GetAllAvailableQuests().Find(quest => quest.QuestKey == promised) : null;

    /// <summary>Whoever has just handed in a part of the big aim wants to find the next one, and not to go shopping. If none is open yet, he opens the way there.</summary>
    QuestModel? FindNextPart(Moment before)
    {
        return Last.Done == before.Done || !IsDonePart(before.Quest) && !IsDonePart(before.Part) ? null : FindNextPart();

        bool IsDonePart(string? key) => key is not null && quests.TryGet(key, out var quest) && quest.IsFinished && !string.IsNullOrEmpty(quest.QuestGoalKey);
    }

    QuestModel? FindNextPart()
    {
        var parts = quests.GetAllAvailableQuests().FindAll(part => !string.IsNullOrEmpty(part.QuestGoalKey) && part.Location == locations.Current.Key && !followed.IsRefused(part.QuestKey) && !goals.Get(part.QuestKey).WaitsForOthers);
        return FindSoon(parts.Count == 0 && Aim is { IsStarted: true } aim ? [aim] : parts, SoonPart);
    }

    /// <summary>Whoever has grown has just read what he can build at that size, and does so if he can pay for it. He saves up only for the next size, so what takes the same currency comes after that.</summary>
    QuestModel? FindForSize() => FindSoon(quests.GetAllAvailableQuests().FindAll(quest => !followed.IsRefused(quest.QuestKey) && Find(quest.QuestKey).Kind == StepKind.Pay
        && goals.Get(quest.QuestKey).NextGoal is { Type: GoalType.ConstructionLevel, Key: var key } && constructions.Get(key) is { Lvl: 0, Def: { buildCondition.Expression: { } condition, upgradePrice: var prices } }
        && constructions.AllValues.Exists(home => home.Biom is not null && condition == $"{home.Key}_Level >= {home.Lvl}" && home.Def.upgradePrice.Keys.All(currency => !prices.TryGetValue(currency, out var levels) || levels[0] == BigDouble.Zero))), SoonGift);

    /// <summary>What he has just got leads on to one of these, if that is done within so many minutes.</summary>
    QuestModel? FindSoon(List<QuestModel> following, double longest)
    {
        return following.Where(IsOpen).Where(quest => MinutesOf(quest) < longest).MinBy(MinutesOf);

        bool IsOpen(QuestModel quest) => Find(quest.QuestKey) is { Kind: not (StepKind.None or StepKind.Wait or StepKind.Sky), QuestsForGate: 0 } step && (step.Kind != StepKind.Hunt || finder.CanHunt(step) || IsToCall(step));

        double MinutesOf(QuestModel quest) => finder.MinutesOf(Find(quest.QuestKey)) + finder.MinutesTo(Find(quest.QuestKey));
    }

    /// <summary>While the rocket is mended for hours, a place that he doesn't know is worth more than what he has left lying on his way.</summary>
    QuestModel? FindNewPlace() => Aim is { IsStarted: true } aim && Find(aim.QuestKey) is { Kind: StepKind.Wait, Task.Key: StepTexts.MENDING } ? finder.FindSoonestInNewPlace()?.Quest : null;

    /// <summary>Who follows a quest has taken it, and who has begun the big aim all its parts that are open. Otherwise nobody would come whom they are about.</summary>
    internal QuestModel? FindUntaken() => untaken.Value is { } open ? open : followed.IsLetGo ? null
        : followed.Quest is { IsStarted: false, CanStart: true, IsEnabled: true } quest ? quest
        : own.Value is { } step && quests.TryGet(step.Part, out var part) && part is { IsStarted: false, CanStart: true, IsEnabled: true } ? part : null;

    /// <summary>The player has caught some of those whom his quest wants.</summary>
    public bool HasCaughtSome => Begun is not null;

    /// <summary>The others are near, too.</summary>
    bool IsCatching => Begun is { } place && DistanceTo(place) < AmongPrey;

    StepPlace? Begun => followed.Quest is { } quest && Find(quest.QuestKey) is { Count.Current: > 0, Place: { Unit.Length: > 0 } place } step && step.About == step.Currency ? place : null;

    /// <summary>Other places of the game have the same coordinates, and nothing there is near.</summary>
    float DistanceTo(StepPlace place) => place.Location == locations.Current.Key ? Vector3.Distance(place.Position, ways.Here) : float.PositiveInfinity;

    /// <summary>A reward that a tap gives: for his goal, for the big aim, or some of what he saves up. Those of other quests wait until his goal is reached. The button of the list has a mark for them.</summary>
    NextStep? FindClaim()
    {
        if (followed.IsChosen || !(goals.TryGet(offered, out var reward) && reward.CanHandInAnywhere)) offered = FindDone()?.QuestKey ?? "";
        return offered.Length > 0 ? Find(offered) : null;
    }

    QuestModel? FindDone()
    {
        var goal = followed.Quest;
        if (goal is not null && goals.Get(goal.QuestKey).CanHandInAnywhere) return goal;
        var now = goal is null ? null : Find(goal.QuestKey);
        var hasGoal = goal is not null && !HasEnded(now);
        return quests.GetAllAvailableQuests().Find(quest => goals.Get(quest.QuestKey).CanHandInAnywhere && (!hasGoal || !string.IsNullOrEmpty(quest.QuestGoalKey) || Pays(quest, now)))
            ?? (Aim is { } aim && goals.Get(aim.QuestKey).CanHandInAnywhere ? aim : null); // mostly its last part has done that
    }

    /// <summary>Nobody hunts for what lies ready.</summary>
    static bool Pays(QuestModel quest, NextStep? step) => step is { Kind: StepKind.Earn } && quest.Def.dropRewards.Exists(reward => reward is CurrencyDropDef { currency: var currency } && currency == step.Currency);

    /// <summary>A part of the big aim that the player has, and can hand in where he is. The one that he follows comes first. Others wait only until he has caught the rest of those for whom he is out, and for what he can pay where he stands.</summary>
    QuestModel? FindPart()
    {
        var parts = quests.GetAllAvailableQuests().FindAll(quest => !string.IsNullOrEmpty(quest.QuestGoalKey) && quest.Location == locations.Current.Key && !followed.IsRefused(quest.QuestKey));
        var ready = parts.FindAll(quest => goals.Get(quest.QuestKey).HasEnoughWithCargo && Find(quest.QuestKey) is { Kind: StepKind.HandIn or StepKind.Sell }); // some of it the rocket takes only once it is sold
        if (ready.Count > 0 && heroes.LocationPlayerOrNone is { IsFull: false } && parts.Find(part => IsToCall(Find(part.QuestKey))) is { } giant) return giant; // one beat of the drum, and the way home is long
        if (ready is not [var done, ..]) return FindFirst() ?? FindPayable(parts.Append(Aim).OfType<QuestModel>().Where(IsPayable).ToList());
        if (followed.Quest is { } own && ready.Contains(own)) return own;
        if (followed.Quest is { IsMainQuest: true }) return done; // that was its next part, too
        if (heroes.LocationPlayerOrNone is null or { IsFull: true }) return done;
        return followed.Quest is { } quest && (IsCatching || Find(quest.QuestKey) is { Kind: StepKind.Pay, Place: { } place } && DistanceTo(place) < Beside) ? quest : done;
    }

    /// <summary>What its table puts before all others. Whoever has caught some of those whom his quest wants goes on with them.</summary>
    QuestModel? FindFirst() => IsCatching ? null : quests.GetAllAvailableQuests().Find(quest => quest.IsFirst && !followed.IsRefused(quest.QuestKey) && Find(quest.QuestKey).Kind is not (StepKind.None or StepKind.Wait)
        && constructions.TryGet(quest.ConstructionFinish, out var giver) && giver.Location == locations.Current.Key && !Lands.IsBeyond(ways.Land, Lands.At(giver.Pos, giver.Location)));

    /// <summary>What he has saved up for comes before others that are no nearer, and whoever is out for somebody isn't called away. Nor does anybody go hunting for the big aim before he has done what he has begun.</summary>
    QuestModel? FindPayable(List<QuestModel> parts)
    {
        if (parts is not [var next, ..]) return null;
        if (followed.Quest is not { } own) return next;
        if (parts.Contains(own)) return own;
        if (own.QuestKey == gift) return parts.Find(part => IsOfGrowing(Find(part.QuestKey)));
        if (Find(own.QuestKey).Kind == StepKind.Hunt || parts.Find(part => Find(part.QuestKey).Kind != StepKind.Hunt) is not { } payable) return null;
        return Find(own.QuestKey) is { Kind: StepKind.Pay, Place: { } place } && DistanceTo(place) <= DistanceTo(Find(payable.QuestKey).Place!.Value) ? null : payable;
    }

    /// <summary>It brings the big aim forward at once, in his land or in a newer one: he can pay for it, or catch those who have it. Nothing that he saves up for comes before that.</summary>
    bool IsPayable(QuestModel part) => Aim is { IsStarted: true } && !IsCatching && Find(part.QuestKey) is { QuestsForGate: 0, Place: not null } step && !followed.IsRefused(step.Quest) && (step.Kind is StepKind.Pay or StepKind.Buy or StepKind.Hunt || IsToCall(step))
        && (step.Kind != StepKind.Hunt || finder.CanHunt(step) && !(quests.TryGet(part.QuestGoalKey ?? "", out var whole) && whole.IsFinished)) && LandOf(step) is { } land && !Lands.IsBeyond(ways.Land, land);

    /// <summary>The creature gets larger with it, and each size opens something new.</summary>
    bool IsOfGrowing(NextStep step) => constructions.TryGet(step.About, out var home) && home.Biom is not null;

    /// <summary>He stands where he can call whom he needs, and has just paid for that.</summary>
    bool IsToCall(NextStep step) => step is { Hint.Key: StepTexts.CALL, Place: { } place } && !IsFeared(step) && DistanceTo(place) < NearErrand;

    /// <summary>He has just been knocked out by them.</summary>
    bool IsFeared(NextStep step) => ways.Feared.Length > 0 && (step.Place?.Unit == ways.Feared || step.Hint.About == ways.Feared);

    /// <summary>The big aim, if it goes on in a newer land than this one.</summary>
    /// <param name="longest">So many minutes it may take.</param>
    /// <param name="isBack">He comes back to his game: then something else that is done there will do, too.</param>
    QuestModel? FindBeyond(double longest, bool isBack)
    {
        if (Aim is not { IsStarted: true } aim || Find(aim.QuestKey) is not { Kind: not (StepKind.None or StepKind.Wait or StepKind.Sky), QuestsForGate: 0 } step) return null;
        if (LandOf(step) is not { } end || !Lands.IsBeyond(end, Here) || followed.IsRefused(step.Quest)) return null;
        if (finder.MinutesOf(step) < longest && (isBack || finder.IsStory(step))) return quests.GetAllAvailableQuests().Find(part => part.QuestKey == step.Quest) ?? aim;
        return isBack ? finder.FindSoonest(from: end)?.Quest : null;
    }

    /// <summary>The land where the big aim goes on. None: he gets strong first, brings something home, or only waits.</summary>
    string? FindStory() => Aim is { IsStarted: true } aim && Find(aim.QuestKey) is { Kind: not (StepKind.None or StepKind.Sky) } step && finder.IsStory(step) ? LandOf(step) : null;

    /// <summary>None: it is in another place of the game, or nowhere.</summary>
    string? LandOf(NextStep step) => (step.End ?? step.Place) is { } place && place.Location == locations.Current.Key ? Lands.At(place.Position, place.Location) : null;

    /// <summary>Nobody reads a new goal while he fights. Only its numbers go on, and whoever has caught all that were wanted hears so at once.</summary>
    NextStep? FindOwnStep()
    {
        var now = FindClaim() ?? (goal.Value is { } step ? Count(step) : null);
        var isLate = ways.IsInFight && now is not null && beforeFight is { Kind: not StepKind.None } before && !SaysTheSame(before, now)
            && !(followed.IsChosen && before.Quest != now.Quest) && !(quests.TryGet(before.Part, out var part) && part.IsFinished)
            && !(before is { Kind: StepKind.Hunt, IsFirst: false } && now.Part == before.Part && now.Kind == StepKind.HandIn);
        return isLate ? beforeFight : beforeFight = now;

        static bool SaysTheSame(NextStep one, NextStep other) =>
            (one.Quest, one.Part, one.Mission, one.IsFirst, one.Task, one.Kind == StepKind.HandIn) == (other.Quest, other.Part, other.Mission, other.IsFirst, other.Task, other.Kind == StepKind.HandIn);
    }

    /// <summary>Whatever would pay for itself before that. On his way nobody is sent elsewhere, only because he can pay for something by now.</summary>
    NextStep? FindGoal()
    {
        var step = FindOwn() is { Kind: not StepKind.None } found ? found : flights.FindNext();
        if (step is { Kind: StepKind.Sky }) step = step with { Quest = "", Part = "", IsFirst = false, Before = null }; // what he does until that sky opens is for no quest
        var isGrowing = IsGrowing(step);
        if (isGrowing && step!.Later > 0 && currencies.Get(step.Currency).IsEnough(step.Later)) step = step with { Later = 0 }; // he has saved enough
        var isOnWayToSky = toSky is var (sky, from) && !Lands.IsBeyond(Here, from) && (ways.IsOnWay || DistanceTo(sky) < NearErrand);
        var flight = isGrowing ? null : step is null || Investments.IsIdle(step) || ((isOnWayToSky || IsAimInSky) && !followed.IsChosen && step.Kind != StepKind.HandIn) ? flights.FindReady(isNear: step is not null && Investments.IsShortWait(step)) : null;
        toSky = flight?.Place is { } place && !WantsToChoose ? (place, Here) : null; // between two quests there is nothing else for a moment
        if (flight is not null) return flight;
        if (isGrowing && constructions.TryGet(step!.About, out var home) && home.Biom is not null) return step; // nothing else is as exciting
        if (!isGrowing && step is null or { Kind: StepKind.Sky or StepKind.Wait } && today.GoOn() is { } begun) return begun;
        if (step is null) return today.Find();
        if (!isGrowing && !followed.IsChosen && !HasCaughtSome && step.Kind != StepKind.HandIn && investments.HireFirst(step) is { } crab) return crab;
        if (!Investments.IsIdle(step) || isGrowing) return step;
        if (going is { First: { } first } && (going.Quest, going.Location) == (step.Quest, locations.Current.Key) && (CanStillPay(first) || investments.IsLeft(first))) return first;
        var best = investments.Improve(step);
        going = (step.Quest, locations.Current.Key, best == step ? null : best);
        return Investments.IsIdle(best) ? today.Find() ?? best : best;
    }

    /// <summary>The big aim goes on within minutes. Until then the line stays with it: a flight has a button of its own.</summary>
    bool IsGrowing(NextStep? step) => step is not null && Investments.IsShortWait(step) && finder.IsStory(step);

    /// <summary>A part of the big aim waits in the sky that is open now, and he can fly there at once.</summary>
    bool IsAimInSky => Aim is { } aim && aim.QuestGoalKeys.Exists(IsFlight);

    /// <summary>He hasn't bought it yet, nor anything else for what it costs, and still wants it.</summary>
    bool CanStillPay(NextStep step)
    {
        return step is { Kind: StepKind.Pay or StepKind.Buy, Prices: { } prices } && !followed.IsRefused(step.Errand) && prices.All(price => currencies.Get(price.Key).IsEnough(price.Value))
            && (constructions.TryGet(step.About, out var building) ? step.Count.Target > 0 ? building.Lvl == step.Count.Current : StepFinder.WordsOf(building) == step.Task
                : upgrades.TryGet(step.About, out var row) && row.IsForSale && CostsTheSame(finder.PricesOf(row), prices));

        static bool CostsTheSame(Dictionary<string, BigDouble> now, IReadOnlyDictionary<string, BigDouble> then) => now.Count == then.Count && now.All(price => then.TryGetValue(price.Key, out var before) && before == price.Value);
    }

    /// <summary>Of the followed quest, or of the big aim behind it.</summary>
    NextStep? FindOwn()
    {
        var step = followed.Quest is { } quest ? Find(quest.QuestKey) : null;
        return step is null or { Kind: StepKind.None } && Aim is { } aim ? Find(aim.QuestKey) : step is not null && gift.Length > 0 && step.Quest == gift ? step with { IsNew = true } : step;
    }

    /// <summary>What leads to his goal, too, is no other way: its door, or a giant's den.</summary>
    StepPlace? FindAsked()
    {
        if (ways.Asked is not { } place || Next is { Kind: <= StepKind.Sky } next && next != Own) return null;
        return end.Value is { } goal && (goal.Key == place.Key || TargetOfGoal?.Key == place.Key || place.Unit.Length == 0 && goal.Unit.Length > 0 && Vector3.Distance(goal.Position, place.Position) < NearErrand) ? null : place;
    }

    StepPlace? FindTarget(StepPlace? end)
    {
        if (end is not { } place) return null;
        if (ways.Prey is { } prey && prey.Unit == place.Unit) return prey;
        var way = ways.To(place.Position, place.Radius, place.Location);
        return way.Door is { } door ? StepFinder.PlaceOf(constructions.Get(door)) : way.Gate is { } gate ? new(gate, AtGate) : place;
    }

    /// <summary>A reward is taken with a tap on the line, anywhere. Nobody stands still for that. But what comes after a part of the big aim may open only with its reward, and nobody is sent elsewhere until then.</summary>
    NextStep? FindAfterReward()
    {
        if (heroes.LocationPlayerOrNone is { IsFull: true } && constructions.TryGet(ways.Home, out var home)) return new(StepKind.Unload, "", home.Key) { Place = StepFinder.PlaceOf(home) };
        if (followed.IsLetGo) return null;
        if (goal.Value is { IsClaim: false } step) return step;
        if (IsLastForGate) return null;
        if (!IsToDo(promised)) promised = FindPutOff() is { } left && IsToDo(left.QuestKey) ? left.QuestKey : FindGrowing() is { } growing && IsToDo(growing) ? growing : string.IsNullOrEmpty(followed.Quest?.QuestGoalKey) ? FindNear()?.QuestKey ?? moment.Value.Part ?? FindInSnow(FindSoonest(withRewards: false))?.QuestKey ?? "" : FindInSnow(FindNextPart())?.QuestKey ?? "";
        if (!IsToDo(promised)) return null;
        var next = Find(promised);
        return HasCaughtSome ? next : investments.HireFirst(next) ?? next;

        bool IsToDo(string quest) => quests.TryGet(quest, out var open) && !open.IsFinished && Find(quest) is { IsClaim: false, Kind: not (StepKind.None or StepKind.Wait) };
    }

    /// <summary>The next reward opens a new land, and what begins there comes first.</summary>
    bool IsLastForGate => quests.GetGateUnlockRequiredCount() - quests.GetCompletedQuestsCount() == 1;

    HomeCall FindCall()
    {
        if (ways.Home.Length == 0 || heroes.LocationPlayerOrNone is not { IsDead: false } hero) return HomeCall.None;
        if (Own is { IsClaim: true }) return HomeCall.None;
        isBringing = followed.Quest is { } quest && goals.Get(quest.QuestKey).HasEnoughWithCargo && Own?.Place is { } place
            && (isBringing || !hero.IsFull || DistanceTo(place) <= DistanceTo(StepFinder.PlaceOf(constructions.Get(ways.Home))));
        if (ways.Treasure is { Length: > 0 } treasure && hero.Carried(treasure) > BigDouble.Zero) return HomeCall.Treasure;
        isLeavingFight = hero.IsFull && IsGoingToFight && (isLeavingFight || !ways.AreCarriersComing);
        return hero.IsFull && !isBringing && (isLeavingFight || !ways.AreCarriersComing) && !(ways.IsInFight && Hunted is { IsGiant: true }) ? HomeCall.Full : HomeCall.None;
    }

    /// <summary>Whoever has just got away from them had better wait until he is well. Everything else he can do meanwhile.</summary>
    bool IsGoingToFight => Hunted is { FightsBack: true };

    /// <summary>Who only goes to a building or to a door can do that with cold ones. A reward is taken by the way.</summary>
    bool NeedsWarmArms => Own is { IsClaim: true } || Own?.Place is { Unit.Length: > 0 } prey && Lands.At(prey.Position, prey.Location) == Here;

    UnitModel? Hunted => Own?.Place is { Unit: { Length: > 0 } prey } && units.TryGet(prey, out var unit) ? unit : null;

    Moment FindMoment()
    {
        var step = followed.Quest is { } quest ? Find(quest.QuestKey) : null;
        return new(ways.Land, ways.OpenGates, quests.AllValues.Count(static quest => quest.IsFinished), step?.Quest, HasEnded(step), IsAimReady, FindPart()?.QuestKey, FindStory(), constructions.AllValues.Sum(static building => building.Biom is null ? 0 : building.Lvl));
    }

    /// <summary>Nothing more can be done for it. Growing takes so little time that he stays with that.</summary>
    bool HasEnded(NextStep? step) => step is null or { Kind: StepKind.None } || step is { Kind: StepKind.Wait, Later: 0 } && !(Investments.IsShortWait(step) && IsOfGrowing(step));

    /// <summary>What comes before any quest, and goes again.</summary>
    NextStep? FindInterruption()
    {
        var quest = followed.Quest?.QuestKey ?? "";
        if (heroes.LocationPlayerOrNone is { IsDead: false, IsHurt: true } hurt && (hurt.IsInPeril || IsGoingToFight))
            return new(StepKind.Rest, quest, "") { Icon = "heart", Task = hurt.IsInPeril ? default : new(StepTexts.HEALS), Hint = !hurt.IsInPeril && Hunted is { IsGiant: true } ? new(StepTexts.ROUND) : default };
        if (Call != HomeCall.None)
        {
            var treasure = Call == HomeCall.Treasure ? ways.Treasure : "";
            return new(StepKind.Unload, quest, ways.Home)
            {
                Icon = treasure.Length > 0 ? treasure : ways.Home,
                Currency = treasure,
                Place = StepFinder.PlaceOf(constructions.Get(ways.Home)),
            };
        }

        if (warmth.Find(quest) is { } warm && NeedsWarmArms) return warm;
        if (Own is not { Kind: StepKind.HandIn } && !IsCatching && FindDelivery(quest) is { } delivery) return delivery;
        if (followed.IsChosen || heroes.LocationPlayerOrNone is null or { IsFull: true }) return null;
        if (ways.CompassRing is { Length: > 0 } key && rings.TryGet(key, out var ring)) return new(StepKind.Compass, quest, key) { Icon = ring.UnitKey, Place = StepFinder.PlaceOf(ring) };
        if (Own is { Kind: StepKind.HandIn } || IsCatching) return null;
        return FindNews() ?? (IsForLevel ? investments.BuyForCreature(Own! with { Quest = "" }) : null);
    }

    /// <summary>His goal is a level of his own, so he hunts for experience.</summary>
    public bool IsForLevel => Own is { Kind: StepKind.Earn, About: StepFinder.Exp };

    /// <summary>Whom he has just heard of, the line leads to if he has nothing else to do. For a goal that he has begun they only take the place of others. Nobody is sent to somebody who is too much for him.</summary>
    NextStep? FindNews()
    {
        if (ways.News is not { Length: > 0 } key || !rings.TryGet(key, out var ring) || !preyFinder.CanMeet(ring) || Own is { Kind: not StepKind.None } begun && !Investments.IsIdle(begun)) return null;
        return new(StepKind.Meet, "", ring.UnitKey) { Task = new(StepTexts.MEET, ring.UnitKey), Hint = new(StepTexts.THEY_BRING, ring.Unit.PrimaryCurrency.Key), Currency = ring.Unit.PrimaryCurrency.Key, Icon = ring.UnitKey, Place = StepFinder.PlaceOf(ring) };
    }

    /// <summary>Only what no quest asks for: that one says itself where it is handed in.</summary>
    NextStep? FindDelivery(string quest)
    {
        if (heroes.LocationPlayerOrNone is not { } hero) return null;
        var hasTime = Own is null or { Kind: StepKind.None } or { Mission: not null } || Investments.IsIdle(Own);
        foreach (var (key, amount) in hero.CurrentCurrencies)
        {
            if (amount <= BigDouble.Zero || currencies.Get(key) is not { IsQuestCategory: false, SaleConstruction: { } buyer } || !constructions.TryGet(buyer, out var building)) continue;
            if (building is { IsHomeBuilding: false, IsActive: true } && (hasTime || Vector3.Distance(building.Pos, ways.Here) < NearErrand) && ways.To(building.Pos, building.Radius, building.Location) is { IsOpen: true, Door: null })
                return new(StepKind.Deliver, quest, buyer) { Icon = key, Currency = key, Place = StepFinder.PlaceOf(building) };
        }

        return null;
    }

    /// <summary>What the game's choice depends on.</summary>
    readonly record struct Moment(string Land, int Gates, int Done, string? Quest, bool HasEnded, bool IsAimReady, string? Part, string? Story, int Size);
}

/// <summary>Follows for the player what is done soonest, unless he has chosen a quest himself, and takes it.</summary>
public readonly record struct ThinkCommand : ICommand;

/// <summary>The player has tapped the big aim: if it goes on there now, he follows it.</summary>
public readonly record struct FollowAimCommand : ICommand;

public sealed class FollowAimCommandHandler(GuidanceModel guidance, FollowedQuest followed) : ICommandHandler<FollowAimCommand>
{
    public void Execute(CommandContext context, FollowAimCommand command)
    {
        if (guidance is { IsAimReady: true, Aim: { } aim }) followed.Suggest(aim);
    }
}

/// <summary>"Not now" to what the line says. Whoever is told that something else is worth it first means only that, and keeps his goal.</summary>
public readonly record struct NotNowCommand : ICommand;

public sealed class NotNowCommandHandler(GuidanceModel guidance, FollowedQuest followed) : ICommandHandler<NotNowCommand>
{
    public void Execute(CommandContext context, NotNowCommand command)
    {
        if (guidance.Own is { IsToEarnFaster: true } aside) followed.Refuse(aside.Errand);
        else followed.LetGo();
    }
}

public sealed class ThinkCommandHandler(GuidanceModel guidance, FollowedQuest followed) : ICommandHandler<ThinkCommand>
{
    public void Execute(CommandContext context, ThinkCommand command)
    {
        if (guidance.Choose() is { } quest)
        {
            if (quest is { IsStarted: false, CanStart: true, IsEnabled: true }) context.Execute(new StartQuestCommand(quest.QuestKey)); // the list offers what was begun, wherever it lies
            followed.Suggest(quest);
        }

        guidance.Begin();
        if (guidance.FindUntaken() is { } untaken) context.Execute(new StartQuestCommand(untaken.QuestKey));
    }
}

public sealed class GuidanceModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.Provides<FollowedQuest>();
        module.Provides<Sources>();
        module.Provides<Opener>();
        module.Provides<PreyFinder>();
        module.Provides<Tomorrow>();
        module.Provides<Flights>();
        module.Provides<Warmth>();
        module.Provides<StepFinder>();
        module.Provides<Gains>();
        module.Provides<Untried>();
        module.Provides<Investments>();
        module.Provides<TodaysGoals>();
        module.Provides<GuidanceModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await resolver.Register<FollowedQuest>().ToAsync<FollowedQuest>();
        await resolver.Register<Sources>().ToAsync<Sources>();
        await resolver.Register<Opener>().ToAsync<Opener>();
        await resolver.Register<PreyFinder>().ToAsync<PreyFinder>();
        await resolver.Register<Tomorrow>().ToAsync<Tomorrow>();
        await resolver.Register<Flights>().ToAsync<Flights>();
        await resolver.Register<Warmth>().ToAsync<Warmth>();
        await resolver.Register<StepFinder>().ToAsync<StepFinder>();
        await resolver.Register<Gains>().ToAsync<Gains>();
        await resolver.Register<Untried>().ToAsync<Untried>();
        await resolver.Register<Investments>().ToAsync<Investments>();
        await resolver.Register<TodaysGoals>().ToAsync<TodaysGoals>();
        await resolver.Register<GuidanceModel>().ToAsync<GuidanceModel>();
    }
}
