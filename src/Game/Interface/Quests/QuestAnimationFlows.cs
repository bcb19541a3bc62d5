using System.Globalization;
using System.Numerics;

namespace Grellix.Game;

/// <summary>Shows the units that set out when a quest was finished, each once.</summary>
public readonly record struct QuestUnitAnimationFlow : IFlow;

/// <summary>Shows the films with which big quests end, each once.</summary>
public readonly record struct QuestCinematicFlow : IFlow;

/// <summary>A piece of the big aim flies to its place, and all rejoice.</summary>
public readonly record struct QuestPieceFlow(string QuestKey) : IFlow;

/// <summary>The scaffold stands, and the player hears how long it takes.</summary>
public readonly record struct RepairFlow(string BuildingKey) : IFlow;

public sealed class RepairFlowRunner(ConstructionFocusSystem buildings, ConstructionsProgressModel repairs) : IFlowRunner<RepairFlow>
{
    /// <summary>So long the fireworks last and his friends dance.</summary>
    const float SecondsOfFeast = 7;

    public async Task Execute(FlowContext context, RepairFlow flow)
    {
        await using var view = new Showing(context);
        await view.CloseMenus();
        var building = buildings.GetFocusConstruction(flow.BuildingKey);
        if (!await view.FlyTo(building)) return;
        building.Get<ConstructionProgressComponent>().config.begunFeast?.Active = true;
        view.SayMeanwhile(UiConstants.FocusMessages.Repair, StepWording.TimeOf(repairs.Get(flow.BuildingKey).SecondsUntilFinish)).Forget();
        await Showing.Rest(SecondsOfFeast);
    }
}

public sealed class QuestPieceFlowRunner(World world, QuestsModel quests, GuidanceModel guidance, ConstructionFocusSystem buildings, QuestObjectSystem objects, QuestGoalCheckingSystem goals, QuesterCollectionNotifiersSystem feasts, ISoundEffectService sounds) : IFlowRunner<QuestPieceFlow>
{
    const float SecondsToRejoice = 2.4f, SecondsToReadOn = 3;

    /// <summary>By then each piece is where it belongs.</summary>
    const float LongestWay = 4;

    /// <summary>So far behind a thing the creature stands to lift it: its face is seen over it.</summary>
    const float BehindIt = 13;

    /// <summary>Whoever is in another land, where the building can't be seen, only hears of it.</summary>
    public async Task Execute(FlowContext context, QuestPieceFlow flow)
    {
        var (done, all) = QuestGuide.CountPieces(flow.QuestKey);
        var quest = quests.Get(flow.QuestKey);
        var key = quest.ConstructionFinish!;
        var part = quests.TryGet(quest.QuestGoalKey ?? "", out var whole) && whole is { IsFinished: true, IsMainQuest: false } ? whole.QuestKey : flow.QuestKey;
        if (buildings.GetFocusConstruction(new FocusConstruction(key, ConstructionFocusType.Construction, InLocation: true)) is not { IsAlive: true } building)
        {
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.PIECES, done, all - done));
            return;
        }

        await using var view = new Showing(context);
        await view.CloseMenus();
        if (objects.FindLeaving(flow.QuestKey) is { IsAlive: true } piece && await view.FlyTo(piece, pose: piece.Get<PositionComponent>().position + BehindIt * Vector3.UnitZ))
        {
            view.SayMeanwhile(UiConstants.FocusMessages.Lifted).Forget();
            await SeeToItsEnd(view, piece.Get<SceneObjectComponent>().sceneObject.GetBelow<SequencePlayer>());
            view.BeSilent();
        }

        await Wait.NextFrame(); // by then the building shows it
        try
        {
            goals.Deliver(building, part, isThere: false);
            await view.FlyTo(building);
        }
        finally
        {
            if (building.IsAlive) await SeeToItsEnd(view, goals.Deliver(building, part, isThere: true));
        }

        var isWhole = guidance is { IsAimReady: true, Aim: { } aim } && aim.QuestKey == quests.Get(part).QuestGoalKey;
        if (isWhole)
        {
            view.SayMeanwhile(UiConstants.FocusMessages.AllParts).Forget();
            context.Execute(new FinishQuestFocusRequestCommand(quests.Get(part).QuestGoalKey!));
        }
        else if (QuestGuide.NextPiece is { } next && !world.Get<QuestGoalsModel>().Get(next.QuestKey).HasEnoughWithCargo && guidance.StepOf(next.QuestKey).Quest == guidance.Own?.Quest) view.SayMeanwhile(UiConstants.FocusMessages.NextPiece, $"{Text(UiConstants.Messages.PIECES, done, all - done)} {Text(UiConstants.Messages.NEXT_PIECE, QuestGuide.NameOf(next))}").Forget();
        else view.SayMeanwhile(UiConstants.FocusMessages.NextPiece, Text(UiConstants.Messages.PIECES, done, all - done)).Forget();
        feasts.Rejoice(key);
        sounds.PlayOneShot(SoundKeys.PlanetWon);
        await Showing.Rest(isWhole ? SecondsToRejoice + SecondsToReadOn : SecondsToRejoice);
    }

    static string Text(string key, params object[] arguments) => string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize(key), arguments);

    /// <summary>Whoever steers has seen enough, and all is in its place.</summary>
    static async Task SeeToItsEnd(Showing view, SequencePlayer? motion)
    {
        if (motion is null) return;
        var end = Clock.Time + LongestWay;
        await Wait.Until(() => Clock.Time >= end || !motion.IsPlaying || view.IsCutShort || Steering.IsHeld);
        if (!motion.Object.IsAlive) return;
        motion.Time = motion.Length;
        motion.Evaluate();
    }
}

public sealed class QuestUnitAnimationFlowRunner(QuestsModel quests, QuestUnitSystem units, QuestGoalCheckingSystem goals, HeroesModel heroes) : IFlowRunner<QuestUnitAnimationFlow>
{
    const float SecondsToLook = 2;

    public async Task Execute(FlowContext context, QuestUnitAnimationFlow flow)
    {
        foreach (var quest in quests.AllValues)
            if (quest is { IsAnimationFinished: false, IsFinished: true, IsMainQuest: false } && units.SpawnQuestUnit(quest.QuestKey) is { } unit)
                await Show(context, quest, unit);
    }

    async Task Show(FlowContext context, QuestModel quest, Entity unit)
    {
        await using var view = new Showing(context);
        await view.CloseMenus();
        view.BlockInput();
        await view.FlyTo(unit, unit.Get<PositionComponent>().position, pose: heroes.LocationPlayer.Position, follows: false); // building and creature stay in the picture
        await Wait.Until(() => quest.IsAnimationFinished || view.IsCutShort || Steering.IsHeld);
        if (!quest.IsAnimationFinished)
        {
            view.UnblockInput();
            await view.FlyBack(wait: false);
            await Wait.Until(() => quest.IsAnimationFinished);
        }

        foreach (var main in quests.AllValues)
            if (main.IsMainQuest) goals.ActivateQuesterAchievedByKey(main.ConstructionFinish, firstTime: true);
        if (QuestGuide.CountPieces(quest.QuestKey).All > 0)
        {
            view.UnblockInput(); // who steers has seen enough of it, as of all others
            await view.FlyBack(wait: false);
            await context.InitiateFlow(new QuestPieceFlow(quest.QuestKey));
        }
        else if (quest.ShowMessageOnUnitAnimation) await view.Say(quest.QuestKey, always: true);
        else await Showing.Rest(SecondsToLook);
    }
}

public sealed class QuestCinematicFlowRunner(QuestsModel quests, QuestCinematicSystem films, ConstructionsModel constructions, ConstructionFocusSystem buildings, HeroesModel heroes) : IFlowRunner<QuestCinematicFlow>
{
    const float StepSeconds = 0.5f, SecondsToRead = 3;

    /// <summary>Who is stuck by then isn't waited for.</summary>
    const float LongestWay = 12;

    /// <summary>Nor for a sequence that doesn't come to its end.</summary>
    const float LongestFilm = 30;

    /// <summary>In Underroot the creature is tiny, and the world above isn't seen. The film waits until it is back.</summary>
    public async Task Execute(FlowContext context, QuestCinematicFlow flow)
    {
        if (!string.IsNullOrEmpty(heroes.LocationPlayerOrNone?.BiomKey)) return;
        foreach (var quest in quests.AllValues)
        {
            if (quest is not { IsAnimationFinished: false, IsFinished: true, IsMainQuest: true }) continue;
            if (films.Has(quest))
            {
                await Play(context, quest);
                await context.InitiateFlow(new DropOpeningFlow()); // what it pays
            }
            else context.Execute(new FinishUnitQuestAnimationCommand(quest.QuestKey));
        }
    }

    async Task Play(FlowContext context, QuestModel quest)
    {
        var key = quest.ConstructionFinish;
        await using var view = new Showing(context);
        view.BlockInput();
        films.ActivatePowerUpByKey(key);
        await Wait.Seconds(1);
        films.ActivateNavMeshByKey(key);
        if (films.FindCamera(key) is { } camera) await view.FlyTo(camera, constructions.Get(key!).Pos, films.FindPlaceOfPlayer(key));
        for (var seconds = 0f; !films.IsNearTargetByKey(key) && seconds < LongestWay; seconds += StepSeconds) await Wait.Seconds(StepSeconds);
        films.ActivateTimelineByKey(key);
        var isSkipped = false;
        if (view.IsSeen && films.FindScene(key) is { } scene) SkipAfter(scene).Forget();
        for (var seconds = 0f; films.IsTimelineActiveByKey(key) && seconds < LongestFilm; seconds += StepSeconds) await Wait.Seconds(StepSeconds);
        context.Execute(new FinishUnitQuestAnimationCommand(quest.QuestKey));
        await Wait.Seconds(1);
        films.DisableCameraByKey(key);
        if (!isSkipped) await ShowNext(context, view, quest);
        await view.FlyBack();
        films.DisableRootByKey(key);

        // A tap ends what is painted, and the film with it.
        async Task SkipAfter(string scene)
        {
            await NavigatorRoutes.PushTeleportPopup(context.RootNavigator, scene);
            isSkipped = films.IsTimelineActiveByKey(key);
            films.SkipTimelineByKey(key);
        }
    }

    /// <summary>Where it goes on. Who has ended the film sees that later.</summary>
    async Task ShowNext(FlowContext context, Showing view, QuestModel quest)
    {
        if (quest.QuestConstructionFocusedOnFinish || quest.FocusConstructionOnFinish is not { Length: > 0 } key || constructions.Get(key).Lvl == 0) return;
        if (!await view.FlyTo(buildings.GetFocusConstruction(new FocusConstruction(key, ConstructionFocusType.Construction, InLocation: true)))) return;
        if (quest.Def.focusConstructionOnFinishMessage is { Length: > 0 } message) view.SayMeanwhile(message).Forget();
        context.Execute(new FinishQuestFocusCommand(quest.QuestKey, Unit: false, Start: false));
        await Showing.Rest(SecondsToRead);
    }
}
