using System.Numerics;

namespace Grellix.Game;

/// <summary>
/// The marks over buildings at which something can be done, and the bubbles with boosters. Who taps a mark, or the building itself, is led there, or sees
/// its sign at once if it is near, or the quests of who only gives some. Who taps a parcel reads how it opens. Who taps a bubble or its price is asked whether he wants it, wherever he stands. What only says something says it.
/// A closed gate leads to itself: its sign opens there.
/// </summary>
public sealed class BuildingMarks(World world, ConstructionUiDynamicDataSystem signs, PlayerNavAidSystem arrows, GuidanceModel guidance)
{
    /// <summary>Around the middle of a mark, in units of the canvas.</summary>
    const float Reach = 90;

    /// <summary>The same around the middle of a building, which is so high.</summary>
    const float ReachOfHouse = 150, MiddleOfHouse = 5;

    /// <summary>What is shut up is so low.</summary>
    const float MiddleOfBox = 2;

    /// <summary>From so near arrows on the ground would lie below the creature.</summary>
    const float Near = 40;

    readonly Filter buildings = world.Filter.With<ConstructionComponent>().Build();
    readonly Filter houses = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().Without<ConstructionInactiveMarker>().Build();
    readonly Filter boards = world.Filter.With<GateDescriptionComponent>().Without<OpenedMarker>().Build();
    readonly Filter gates = world.Filter.With<GateComponent>().Without<OpenedMarker>().Build();
    readonly Filter timedGates = world.Filter.With<GateTimerComponent>().Build();
    readonly Filter boosters = world.Filter.With<BoosterSpawnerComponent>().With<BoosterSpawnerItemComponent>().Build();
    readonly Filter boxes = world.Filter.With<UnitComponent>().With<UnitAdBlockedMarker>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();

    /// <param name="place">On the canvas.</param>
    public void Tap(Vector2 place)
    {
        world.Commit(); // a tap comes between two frames: what has gone since the last system would still be found
        if (Camera.Main is not { } camera || !players.TryFirst(out var player)) return;
        var (tapped, nearest) = (default(Entity), Reach);
        foreach (var building in buildings)
            if (FindMark(building) is { } mark) Consider(building, mark);
        foreach (var booster in boosters)
        {
            var item = booster.Get<BoosterSpawnerItemComponent>();
            if (!item.spawnItem.Active || !booster.Get<BoosterSpawnerComponent>().model.CanBeTaken) continue;
            Consider(booster, item.bubble.Transform.Position);
            Consider(booster, item.price.Transform.Position);
        }

        foreach (var box in boxes) Consider(box, box.Get<UnitComponent>().position + MiddleOfBox * Vector3.UnitY);

        if (!tapped.IsAlive)
        {
            nearest = ReachOfHouse;
            foreach (var house in houses)
                if (house.Get<ConstructionComponent>() is { model.WorldUIKey.Length: > 0 } own) Consider(house, own.position + MiddleOfHouse * Vector3.UnitY);
            foreach (var board in boards) Consider(board, board.Get<GateDescriptionComponent>().position + MiddleOfHouse * Vector3.UnitY);
            foreach (var gate in gates) Consider(gate, gate.Get<GateComponent>().position + MiddleOfHouse * Vector3.UnitY);
            foreach (var gate in timedGates)
                if (gate.Get<GateTimerComponent>() is { isOpened: false, position: var there }) Consider(gate, there + MiddleOfHouse * Vector3.UnitY);
            if (!tapped.IsAlive)
                foreach (var house in houses)
                    if (house.Get<ConstructionComponent>() is { model.WorldUIKey.Length: > 0 } own && house.TryGet<ConstructionVisualLevelComponent>(out var looks)) Consider(house, own.position + MiddleOfHouse * Vector3.UnitY, looks.top - MiddleOfHouse);
        }

        if (!tapped.IsAlive) return;
        if (tapped.TryGet<BoosterSpawnerComponent>(out var spawner))
        {
            world.InitiateFlowOfTap(new OpenBoosterOfferFlow(spawner.model.Key)).Forget();
            return;
        }

        if (tapped.TryGet<UnitComponent>(out var shutUp))
        {
            if (!tapped.Has<PlayerNearbyMarker>())
            {
                Lead(shutUp.position);
                return;
            }

            signs.Dismiss();
            world.System<WorldViewUpdateSystem>().OpenBox();
            return;
        }

        if (tapped.TryGet<GateDescriptionComponent>(out var words))
        {
            world.PublishNextFrame(new UINotificationMessageEventData($"GATE_SAYS_{words.gateKey}"));
            return;
        }

        if (!tapped.Has<ConstructionComponent>())
        {
            if (!tapped.Has<PlayerNearbyMarker>()) Lead(tapped.Get<PositionComponent>().position);
            return;
        }

        var (target, from) = (tapped.Get<ConstructionComponent>().position, player.Get<PositionComponent>().position);
        var isNear = Vector3.Distance(target, from) < Near;
        if (isNear && OpenQuests(tapped.Get<ConstructionComponent>().model)) return;
        if (isNear) signs.Call(tapped, from);
        else Lead(target, tapped.Get<ConstructionComponent>().model.Key);

        void Lead(Vector3 where, string building = "")
        {
            if (guidance.Call != HomeCall.None) arrows.LeadHome();
            else arrows.LeadTo(where, building);
        }

        // One that is high is meant wherever he taps it, up to its roof.
        void Consider(Entity one, Vector3 mark, float high = 0)
        {
            if (camera.ToViewport(mark) is not { Z: > 0 } seen) return;
            var middle = new Vector2(seen.X, 1 - seen.Y) * ScreenLayers.Size;
            if (high > 0) middle.Y = Math.Clamp(place.Y, MathF.Min((1 - camera.ToViewport(mark + high * Vector3.UnitY).Y) * ScreenLayers.Size.Y, middle.Y), middle.Y);
            var away = Vector2.Distance(place, middle);
            if (away < nearest) (tapped, nearest) = (one, away);
        }
    }

    /// <summary>The sign of who only gives quests has nothing else to say.</summary>
    bool OpenQuests(ConstructionModel building)
    {
        if (building.WorldUIKey != CoreConstants.WorldUIKeys.QUESTER || world.Get<QuestGiversModel>().Get(building.Key).Quest is null) return false;
        if (!world.ClaimAll(building.Key)) world.InitiateFlowOfTap(new OpenQuestFlow(building.Key)).Forget();
        return true;
    }

    /// <summary>Its open sign stands in their place. A house through which one looks at the creature needs none either: he stands there.</summary>
    public static bool HasNone(Entity building) =>
        building.Has<OpenSignMarker>() || (building.TryGet<SceneObjectComponent>(out var own) && RenderWorld.Current.IsSeenThrough(own.sceneObject));

    static Vector3? FindMark(Entity building)
    {
        if (building.TryGet<QuestNotifierComponent>(out var quest) && quest.markerRoot is { Active: true } root && (quest.canStartRoot.Active || quest.canFinishRoot.Active)) return root.Transform.Position;
        return building.TryGet<ConstructionNotifierComponent>(out var notifier) && notifier.notifierObject.Active ? notifier.notifierObject.Transform.Position : null;
    }
}
