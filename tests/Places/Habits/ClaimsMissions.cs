/*
 * Works through the missions of the day in small steps, at most one tap or page change for each
 * call of Act. Goal names the place to walk to for an open task, while Act deals with whatever
 * page is on top, or opens one when something can be claimed or a building is to be visited.
 * Nearest and RingOf both ask Counts which units serve a task, so armoured ones and attackers are
 * left out of either search. The fields isVisiting and shownDay carry over from one call to the
 * next what has been opened and shown.
 */
using System.Numerics;

namespace Grellix.Tests;

/// <summary>Goes after the tasks of the day if the player wants to, stamps what is done, and opens the chests. Who follows the line does so once it has led him to their card.</summary>
public sealed class ClaimsMissions : PlayerHabit
{
    /// <summary>
    /// Caught units are left out, so he doesn't walk towards prey that is already taken.
    /// </summary>
    readonly Filter units = World.Default.Filter.With<UnitComponent>().With<PositionComponent>().Without<UnitIsCatchedMarker>().Build();

    ConstructionsModel constructions = null!;
    DailyMissionsModels programmes = null!;
    DailyMissionTasksModels tasks = null!;
    UnitZonesModel zones = null!;
    /// <summary>
    /// Set when Act has opened a building's page for a task, so that a later call closes that page
    /// but no page that something else has opened.
    /// </summary>
    bool isVisiting;

    /// <summary>As long as the card is open.</summary>
    int? shownDay;

    /// <summary>
    /// The open tasks are tried in their order and the first with a place wins, even if a later one
    /// has prey closer by. Null means that no task gives a place to go to.
    /// </summary>
    public override Vector3? Goal
    {
        get
        {
            if (!Player.DoesMissions) return null;
            foreach (var task in tasks.Open)
            {
                if (task.TaskGoal == TaskGoal.CONSTRUCTION_UNLOCK) return constructions.Get(task.ConstructionKeys[0]).Pos;
                // A unit that is there now comes before the ring where its kind lives.
                if ((Nearest(task) ?? RingOf(task)) is { } prey) return prey;
            }

            return null;
        }
    }

    /// <summary>
    /// The chests count from 1 to one less than TotalMilestones, so a total of 5 checks 1, 2, 3 and
    /// 4. Milestone 0 is never asked for. The total must be at least 1, or the range throws.
    /// </summary>
    bool HasChest => programmes.TryGet(out var programme) && Enumerable.Range(1, programme.TotalMilestones - 1).Any(chest => tasks.IsReady(programme, chest));

    public override bool Act()
    {
        // Who only obeys the line gets past this for the two mission pages, but is turned back
        // further down before anything is opened.
        if (!Player.DoesMissions && !Player.Obeys) return false;
        var pages = World.Default.GetNavigatorState();
        if (pages.Top.Name == "daily_missions_end_screen") return Player.Tap("Continue");
        // The first step that succeeds ends the call, so the order matters: rewards, then chests,
        // and closing only when nothing else was left to do.
        if (pages.Top.Name == "daily_missions_screen") return Player.Tap("Claim all") || ShowDayWithRewards() || (tasks.HasUnclaimedTasks && Player.Tap("Claim")) || OpenChest() || Player.Tap("×"); // the line behind the page may have such a button, too
        // The page is closed by now, so the next time it opens the day with rewards has to be
        // shown again.
        shownDay = null;
        if (!Player.DoesMissions) return false;
        // Any page over the game blocks the steps below, and only the one from his own visit is
        // closed here.
        if (pages.Count > 1) return isVisiting && Player.Tap("×");
        isVisiting = false;
        if (tasks.HasUnclaimedTasks || HasChest)
        {
            World.Default.InitiateFlow(new OpenDailyMissionsPopupFlow(Open: true, Automatic: false)).Forget(); // a tab behind the button of the quests
            return true;
        }

        // The assignment takes the result of the whole chain, so isVisiting becomes true only if a
        // task asks for a building, he stands within its radius and the button could be tapped.
        return isVisiting = tasks.Open.Find(static task => task.TaskGoal == TaskGoal.CONSTRUCTION_UNLOCK) is { } visit && IsAt(constructions.Get(visit.ConstructionKeys[0])) && Player.Tap("openButton");
    }

    protected override void Begin()
    {
        constructions = Game.Get<ConstructionsModel>();
        programmes = Game.Get<DailyMissionsModels>();
        tasks = Game.Get<DailyMissionTasksModels>();
        zones = Game.Get<UnitZonesModel>();
    }

    bool IsAt(ConstructionModel building) => Vector3.Distance(building.Pos, Player.Hero.Position) < building.Radius;

    bool ShowDayWithRewards()
    {
        // A day that is shown already gives false, which lets Act go on to its Claim button. If
        // day 2 has a reward, the first call turns to it and returns true, and the next one
        // returns false and claims.
        if (tasks.GetAllDailies().Find(task => task.IsReadyToBeClaimed && tasks.IsUnlocked(task)) is not { } task || task.DayIndex == shownDay) return false;
        shownDay = task.DayIndex;
        DailyMissionsPopupWidget.GlobalKey.Current?.ShowDay(task.DayIndex);
        return true;
    }

    bool OpenChest()
    {
        if (!HasChest) return false;
        var programme = programmes.GetFirstAvailable()!;
        // HasChest was true just before, so First finds one, and the lowest comes first.
        var chest = Enumerable.Range(1, programme.TotalMilestones - 1).First(chest => tasks.IsReady(programme, chest));
        // The chest is tapped by its label, the number of stamps it needs. With 20 stamps in all
        // and a needed share of 0.25 that is "5".
        return Player.Tap(BigDouble.Round(tasks.TotalStamps * programme.GetMilestoneProgressNeeded(chest)).ToString());
    }

    /// <summary>The nearest unit that counts for a task.</summary>
    Vector3? Nearest(DailyMissionTasksModel task)
    {
        Vector3? nearest = null;
        foreach (var entity in units)
        {
            var (model, place) = (entity.Get<UnitComponent>().model, entity.Get<PositionComponent>().position);
            // Only units on the same piece of ground as the hero count, however near others are.
            // The first match is taken as it is, and later ones replace it only if they are
            // strictly nearer; squared distances give the same order.
            if (Counts(task, model) && World.Default.Ground.PieceAt(place, 100) == World.Default.Ground.PieceAt(Player.Hero.Position, 100)
                && (nearest is not { } other || Vector3.DistanceSquared(place, Player.Hero.Position) < Vector3.DistanceSquared(other, Player.Hero.Position))) nearest = place;
        }

        return nearest;
    }

    /// <summary>Where such units live, if none is in view: in this land, or behind a door.</summary>
    Vector3? RingOf(DailyMissionTasksModel task) => zones.LocationValues.Where(zone => zone is { IsActive: true, IsUnlocked: true } && Counts(task, zone.Unit) && Player.CanGo(zone.Pos))
        .OrderByDescending(zone => Player.CanReach(zone.Pos)).ThenBy(zone => Vector3.DistanceSquared(zone.Pos, Player.Hero.Position)).FirstOrDefault()?.Pos;

    /// <summary>Shells take long to open, so he leaves them alone.</summary>
    static bool Counts(DailyMissionTasksModel task, UnitModel unit) => unit.MaxArmor == BigDouble.Zero && unit is { BehaviourType: not UnitBehaviourType.attacker, AdBlockBehaviour: UnitAdBlockBehaviour.None } && task.TaskGoal switch
    {
        TaskGoal.CONSUME_NORMAL_UNITS => unit.Type != UnitType.flying,
        TaskGoal.CONSUME_FLYING_UNITS => unit.Type == UnitType.flying,
        TaskGoal.CONSUME_SPECIFIC_UNITS => unit.Key == task.Def.unitKey,
        TaskGoal.COLLECT_CURRENCY => unit.CurrentCost.ContainsKey(task.Def.currencyKey),
        _ => false,
    };
}
