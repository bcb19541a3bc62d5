using System.Numerics;

namespace Grellix.Tests;

/// <summary>Compares all that tells the player what to do: line, pin, pointers, arrows, the badge of the big aim and the first row of the quest list. They always lead somewhere, and never to two places, and the game's choice stays until there is a reason for another one.</summary>
public sealed class GuidanceWatch(WholeGame game)
{
    /// <summary>A guest runs, arrows end beside a building, and pointers turn smoothly.</summary>
    const float Near = 30;

    /// <summary>Whom one sees so near nobody is led past.</summary>
    const float Beside = 40;

    readonly GuidanceModel guidance = game.Get<GuidanceModel>();
    readonly FollowedQuest followed = game.Get<FollowedQuest>();
    readonly QuestsModel quests = game.Get<QuestsModel>();
    readonly HeroesModel heroes = game.Get<HeroesModel>();
    readonly IWays ways = game.Get<IWays>();
    readonly CurrenciesModel currencies = game.Get<CurrenciesModel>();
    readonly FogAreasModel fog = game.Get<FogAreasModel>();
    readonly MultiprogressEventProgressesModel stages = game.Get<MultiprogressEventProgressesModel>();
    readonly Filter pins = World.Default.Filter.With<PositionComponent>().With<QuestPointerTargetMarker>().Build();
    readonly Filter units = World.Default.Filter.With<UnitComponent>().Without<UnitIsCatchedMarker>().Build();
    readonly double started = Clock.Time;
    readonly Dictionary<string, int> doubts = [];

    /// <summary>A line that comes back so soon has flickered.</summary>
    const double Soon = 20;

    /// <summary>What the line has left since anything was done, and when. A reward that a tap gives comes between, and the next level is something else.</summary>
    readonly Dictionary<string, (double Time, bool WasPayable)> left = [];

    /// <summary>So many were open when the game chose last. What lies behind a new one is chosen once its quest can be taken, which may be later.</summary>
    int gates = int.MaxValue;

    (QuestModel? Quest, Reasons Reasons) last;
    string goal = "";
    bool isPayable, isBrought;

    /// <summary>What didn't fit, with its minute.</summary>
    public List<string> Faults { get; } = [];

    /// <summary>So often arrows lay on the ground, and so often the game has chosen another quest. What never happened wasn't tried.</summary>
    public int ArrowsSeen { get; private set; }

    public int Choices { get; private set; }

    /// <summary>Called between two frames.</summary>
    public void Look()
    {
        if (World.Default.Get<GameData>().IsPlayingGalaxySkirmora || heroes.LocationPlayerOrNone is null) return;
        CheckChoice();
        Compare(guidance.Next is { Kind: not StepKind.None }, "the line leads nowhere");
        if (guidance.Next is not { } step) return;
        Compare((guidance.Target ?? guidance.TargetOfGoal /* no pointer leads away from a boss */) is not null || step.Kind is not (StepKind.Unload or StepKind.Deliver or StepKind.Pay or StepKind.Hunt or StepKind.Sell or StepKind.Collect or StepKind.Earn), "nothing shows where that is");
        Compare(step is not { Kind: StepKind.Pay or StepKind.Buy, Prices: { } prices } || prices.All(price => currencies.Get(price.Key).Amount >= price.Value)
            || game.Get<ConstructionsModel>().TryGet(step.About, out var hut) && hut.TakesLoad /* from his basket */, "he can't pay that");
        Compare(guidance.Target is not { Unit: { Length: > 0 } prey } there || Vector3.Distance(there.Position, heroes.LocationPlayer.Position) < 1.5f * Beside || !IsBeside(prey), "one of them is nearer");
        var (target, isOwn) = (guidance.Target?.Position, step.Kind is StepKind.Warm or > StepKind.Compass);
        var arrows = World.Default.System<PlayerNavAidSystem>();
        Compare(World.Default.System<PreyMarkSystem>().Marked is not { IsAlive: true } marked || marked.Get<UnitComponent>().model.Key == (guidance.Guest.Length > 0 ? guidance.Guest : guidance.Target?.Unit), "an arrow hops over another animal than the pointer means");
        if (arrows.Shown is not null) return; // he has asked for it, so line and arrows speak of that until he is there
        Compare(QuestReworkToastWidget.GlobalKey.Current is not { } line || game.App.FlowContext.RootNavigator.Count > 1 || line.SaysSuccess || line.CanTake /* it waits for a tap */ || (line.QuestIsDone && ways.IsInFight) /* or until he fights no more */ || (guidance.Guest.Length > 0 && line.Icon == guidance.Guest && guidance.Own is { Kind: StepKind.HandIn }) /* a reward can wait for him */ || line.Icon == (step.Kind is StepKind.Compass or StepKind.Meet or StepKind.Deliver ? step : guidance.Own ?? step).Icon, "the line shows something else");
        Compare(!pins.TryFirst(out var pin) || (isOwn && pin.Get<PositionComponent>().position == target), "the pin stands elsewhere");

        var end = arrows.IsLeading ? arrows.ShownWayEnd : null;
        if (end is not null) ArrowsSeen++;
        Compare(end is null || (target is not null && Vector3.Distance(end.Value, target.Value) < Near), $"arrows lead to {end:0} instead of {target:0}");
        Compare(Scenes.GetAll<WorldPointerConfig>().Count <= (arrows.IsLeading ? 0 : 1), "there are two pointers");

        if (!isOwn || step.Kind is StepKind.Warm or StepKind.Deliver or StepKind.Sky or StepKind.Grow || step.Quest.Length == 0 || followed.Quest is null) return;
        Compare(step.Quest == guidance.Aim?.QuestKey // it stands above the list
            || QuestGuide.ListAll().FirstOrDefault(quest => quest.QuestKey == step.Quest || !(quest.CanStart && game.Get<QuestGoalsModel>().Get(quest.QuestKey).CanFinish)) is { } first && first.QuestKey == step.Quest && guidance.StepOf(first.QuestKey).Place == step.Place, "the list begins with something else");
        Compare(guidance.Aim is not { } aim || QuestPanelWidget.GlobalKey.Current is not { AimParts: > 0 } badge || badge.AimPartsDone == CountParts(aim.QuestKey), "the badge counts other parts");
    }

    bool IsBeside(string prey)
    {
        foreach (var entity in units)
            if (entity.Get<UnitComponent>() is var unit && unit.model.Key == prey && Vector3.Distance(unit.position, heroes.LocationPlayer.Position) < Beside) return true;
        return false;
    }

    /// <summary>The game thinks anew when something is done, caught, opened, bought or collected, when a stage of a feast is reached, or can only be waited for, when a quest has ended, a gate opens or fog is cleared, and in another land.</summary>
    void CheckChoice()
    {
        var quest = followed.Quest;
        var reasons = new Reasons(
            quests.AllValues.Count(static one => one.IsFinished), game.Get<ConstructionsModel>().AllValues.Sum(static one => one.Lvl), game.Get<UpgradesModel>().TotalLevels,
            game.Get<LocationsModel>().Main.Level, ways.Land, ways.OpenGates, fog.LocationValues.Sum(static area => Enumerable.Range(0, area.CellCountX * area.CellCountZ).Count(area.IsCellUnlockedByUser)), game.Get<ReactorsModel>().MainReactor.WasActivated,
            game.Get<UnitZonesModel>().LocationValues.Count(static ring => ring.IsUnlocked), stages.Values.Count(static stage => stage.IsAchieved));
        var (chosen, known) = last;
        last = (quest, reasons);
        if (reasons != known || guidance.Next is { Kind: StepKind.Meet } || isBrought && guidance.Own is not { Kind: StepKind.Collect or StepKind.Sell }) left.Clear(); // whoever is new may pay better than what he was about to open
        if (guidance.Own is { IsClaim: false } own && $"{own.Quest} {own.Mission?.Key} {own.Part} {own.Task.Key} {own.Task.About} {own.Task.Number}" is var now && now != goal)
        {
            if (left.TryGetValue(now, out var before) && Clock.Time < before.Time + Soon && (before.WasPayable || !IsPayable(own))) Report($"after {Clock.Time - before.Time:0} seconds it returns from '{goal}' to '{now}'");
            left[goal] = (Clock.Time, isPayable);
            goal = now;
        }

        isBrought = guidance.Own is { Kind: StepKind.Collect or StepKind.Sell };
        isPayable = guidance.Own is { } aim && IsPayable(aim);

        if (chosen is null || quest == chosen) return;
        Choices++;
        var isOpened = reasons.Gates > gates;
        gates = reasons.Gates;
        var isNextPart = quest is { IsMainQuest: true } or { QuestGoalKey.Length: > 0 } && guidance.StepOf(quest.QuestKey).Kind is StepKind.Pay or StepKind.Buy or StepKind.HandIn; // the big aim goes on, and he can pay for it by now, or has its part
        var isCaught = guidance.StepOf(chosen.QuestKey).Kind == StepKind.HandIn && guidance.Own is { Kind: StepKind.HandIn or StepKind.Hunt or StepKind.Pay }; // and another one is handed in sooner, or done on the way
        var isForSize = guidance.Own is { IsNew: true }; // he has grown, and the game chooses after that film
        if (reasons == known && !isOpened && !chosen.IsFinished && !isCaught && !isNextPart && !isForSize && guidance.StepOf(chosen.QuestKey).Kind is not (StepKind.Wait or StepKind.None)) Report($"{quest?.QuestKey} instead of {chosen.QuestKey} without a reason");
    }

    /// <summary>He has the money by now, which is a reason to go there at once.</summary>
    static bool IsPayable(NextStep step) => step is { Kind: StepKind.Earn or StepKind.Pay or StepKind.Buy, Missing: <= 0 };

    /// <summary>Those of the aim that are made of no others. Of a whole one all are done, also those that came to the game later.</summary>
    int CountParts(string quest, bool isWholeDone = false) =>
        PartsOf(quest).Sum(part => PartsOf(part.QuestKey).Skip(1).Any() ? CountParts(part.QuestKey, part.IsFinished) : isWholeDone || IsFound(part) ? 1 : 0);

    IEnumerable<QuestModel> PartsOf(string quest) => quests.AllValues.Where(one => one.QuestGoalKey == quest);

    /// <summary>It is done, or only has to be handed in. So is one that is made of a single other.</summary>
    bool IsFound(QuestModel part) =>
        part.IsFinished || (part.CanStart && game.Get<QuestGoalsModel>().Get(part.QuestKey).CanFinish) || (PartsOf(part.QuestKey).ToList() is [var only] && IsFound(only));

    /// <summary>A frame may lie between the line and its arrows, so what is gone by the next look doesn't count.</summary>
    void Compare(bool fits, string what)
    {
        if (fits) doubts.Remove(what);
        else if (!doubts.TryAdd(what, 1) && ++doubts[what] == 2) Report(what);
    }

    void Report(string what) => Faults.Add($"{(Clock.Time - started) / 60:0.0} {what}, and the line says {guidance.Next} -> {guidance.Target?.Key}");

    readonly record struct Reasons(int Quests, int Buildings, long Upgrades, int Level, string Land, int Gates, int ClearedFog, bool HasStruck, int OpenRings, int Stages);
}
