using System.Numerics;
using static Grellix.Domain.CoreConstants;

namespace Grellix.Game;

/// <summary>Shows at each building that gives quests whether there is something to take or to hand in.</summary>
public sealed class QuestNotifySystem(World world, QuestGiversModel givers) : GameSystem
{
    readonly Filter marked = world.Filter.With<ConstructionComponent>().With<QuestNotifierComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in marked)
        {
            ref var marks = ref entity.Get<QuestNotifierComponent>();
            var giver = givers.Get(entity.Get<ConstructionComponent>().model.Key);
            var notice = giver.Notice;
            marks.markerRoot?.Active = !entity.Has<OpenSignMarker>();
            marks.canFinishRoot.Active = notice == QuestNotice.CanFinish;
            marks.canNotFinishRoot.Active = notice == QuestNotice.CanNotFinish;
            marks.canStartRoot.Active = notice == QuestNotice.CanStart;
            marks.canNotStartRoot.Active = notice == QuestNotice.CanNotStart;
            if (marks.isScaled || giver.Quest is not { } quest) continue;
            marks.isScaled = true;
            foreach (var root in (ReadOnlySpan<SceneObject>)[marks.canFinishRoot, marks.canNotFinishRoot, marks.canStartRoot, marks.canNotStartRoot])
                root.Transform.LocalScale *= quest.NotifiersScaleFactor;
        }
    }
}

/// <summary>Takes the sign from buildings that are there for quests alone and have none now.</summary>
public sealed class QuestInactiveSystem(World world, QuestGiversModel givers) : GameSystem
{
    readonly Filter questBuildings = world.Filter.With<ConstructionComponent>().With<ConstructionQuestComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in questBuildings)
        {
            var isUsed = false;
            foreach (var quest in givers.Get(entity.Get<ConstructionComponent>().model.Key).Quests) isUsed |= quest.ShowAlways || quest is { IsFinished: false, IsActive: true };
            if (isUsed) entity.Remove<ConstructionInactiveMarker>();
            else if (!entity.Has<ConstructionInactiveMarker>()) entity.Set<ConstructionInactiveMarker>();
        }
    }
}

/// <summary>
/// Chooses the building to which the quest pointer leads: where the quest goes on that the player follows, so that it says the same
/// as the line at the top. Otherwise to what has filled up while the player was away, or to the boat that leads back from a far place.
/// Who follows no quest is led to where something can be handed in, to a level that can be paid for one, or to who has a new one. Of
/// equals it is the one that it has led to so far. It never leads to the water's edge, and to another land or home only for the quest that is followed.
/// </summary>
public sealed class QuestWorldPointerSystem(World world, QuestGiversModel givers, QuestsModel quests, MinesModel mines, GameData gameData) : GameSystem
{
    /// <summary>So far from open ground the creature may stand.</summary>
    const float Aside = 10;

    const int RankOfFollowed = 5, RankOfFull = 3;

    readonly Filter buildings = world.Filter.With<ConstructionComponent>().Build();
    readonly Filter players = world.Filter.With<PlayerHeroMarker>().With<PositionComponent>().Build();

    Entity target;
    int rank;

    public override void Update(float dt)
    {
        var (chosen, newRank) = players.TryFirst(out var player) ? Find(player.Get<PositionComponent>().position) : default;
        if (chosen == target && target.IsAlive == chosen.IsAlive && newRank == rank) return;
        if (target.IsAlive) target.Remove<QuestPointerTargetMarker>();
        (target, rank) = (chosen, newRank);
        if (target.IsAlive) target.Set(new QuestPointerTargetMarker { isFull = rank == RankOfFull, isFollowed = rank == RankOfFollowed });
    }

    public override void Dispose() => target = default;

    (Entity Building, int Rank) Find(Vector3 from)
    {
        var ground = world.Ground.PieceAt(from, Aside);
        var (best, bestRank, bestDistance) = (default(Entity), 0, 0f);
        foreach (var entity in buildings)
        {
            var building = entity.Get<ConstructionComponent>();
            var rank = RankOf(building.model);
            if (rank == 0 || rank < bestRank || (rank < RankOfFollowed && (entity.Has<BasePointMarker>() || LocationZones.LandAt(building.position) != LocationZones.LandAt(from))) || world.Ground.PieceAt(building.position, building.model.Radius) != ground) continue;
            var distance = entity == target ? -1 : Vector3.DistanceSquared(building.position, from);
            if (rank == bestRank && distance >= bestDistance) continue;
            (best, bestRank, bestDistance) = (entity, rank, distance);
        }

        return (best, bestRank);
    }

    int RankOf(ConstructionModel building)
    {
        var giver = givers.Get(building.Key);
        var hasFollowed = quests.TryGet(gameData.TrackedQuestKey.Value ?? "", out var followed);
        return giver switch
        {
            { Notice: QuestNotice.CanStart or QuestNotice.CanFinish } when hasFollowed && giver.Quest == followed => RankOfFollowed,
            { CanPayNeeded: true } when hasFollowed && followed!.ConstructionGoals.TryGetValue(building.Key, out var level) && building.Lvl < level => RankOfFollowed,
            _ when HasFullMine(building) => RankOfFull,
            { Notice: QuestNotice.CanFinish } when !hasFollowed => 4,
            { CanPayNeeded: true } when !hasFollowed => 2,
            { Notice: QuestNotice.CanStart } when !hasFollowed && building.HasWorldPointer => 1,
            _ when building is { HasWorldPointer: true, WorldUIKey: WorldUIKeys.TELEPORT } => 1,
            _ => 0,
        };
    }

    bool HasFullMine(ConstructionModel building)
    {
        foreach (var key in building.Mines)
            if (mines.Get(key) is { AutoCollect: false, CanCollect: true, IsFull: true })
                return true;
        return false;
    }
}
