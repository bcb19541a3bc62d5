using System.Numerics;

namespace Grellix.Game;

/// <summary>What draws attention to a building from afar.</summary>
public struct ConstructionNotifierComponent
{
    public SceneObject notifierObject;
}

public sealed class ConstructionNotifierProvider : EntityProvider<ConstructionNotifierComponent>;

/// <summary>Draws attention to buildings at which something can be done. Its open sign stands in their place.</summary>
public sealed class ConstructionUpgradesNotifierSystem(
    World world, UpgradeConstructionsModel buildings, ProgressUpgradesModel progressUpgrades, MedalUpgradesModel medalUpgrades,
    ChainExchangersModel chainExchangers, TeleportsModel teleports, ReactorsModel reactors, QuestGiversModel givers, TutorialsModel tutorials, GuidanceModel guidance, Savings savings, NextPurchase purchase) : GameSystem
{
    const float VisibleDistance = 70;

    /// <summary>The creature's face is so high, and as wide as twice this with the mark beside it.</summary>
    const float FaceHeight = 4, RoomForFace = 9;

    /// <summary>Such a part of his goal's price hardly keeps him from it.</summary>
    const double SmallPartOfGoal = 0.1;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().With<ConstructionNotifierComponent>().Build();

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var player)) return;
        var place = player.Get<HeroComponent>().position;
        var next = FindNextToBuild(place);
        foreach (var entity in constructions)
        {
            var construction = entity.Get<ConstructionComponent>();
            if (!IsNear(construction, place)) continue;
            var notifier = entity.Get<ConstructionNotifierComponent>();
            var building = construction.labelModel;
            notifier.notifierObject.Active = !BuildingMarks.HasNone(entity) && !HidesFace(notifier.notifierObject.Transform.Position, place) && !HasQuestMark(entity) && (building.Lvl > 0 || building == next) && (givers.Get(building.Key).CanPayNeeded || HasSomethingToDo(building));
        }
    }

    static bool IsNear(in ConstructionComponent construction, Vector3 place) => Vector3.DistanceSquared(construction.position, place) <= VisibleDistance * VisibleDistance;

    /// <summary>In a new land he could build many things at once. One at a time is marked: what costs least, but nothing beside the building of his goal, unless that stands and he still saves up for it.</summary>
    ConstructionModel? FindNextToBuild(Vector3 place)
    {
        var goal = (guidance.Own?.End ?? guidance.Own?.Place)?.Building;
        var (next, least) = (default(ConstructionModel), double.PositiveInfinity);
        foreach (var entity in constructions)
        {
            var construction = entity.Get<ConstructionComponent>();
            if (construction.labelModel is not { } building || !IsNear(construction, place)) continue;
            if (building.Key == goal && (building.Lvl == 0 || CallsToLevel(goal))) return building;
            if (building.Lvl == 0 && HasSomethingToDo(building) && buildings.TryGet(building.Key, out var price) && StepFinder.SumOf(price.WholePrices) is var sum && sum < least) (next, least) = (building, sum);
        }

        return next;
    }

    static bool HidesFace(Vector3 mark, Vector3 player) =>
        mark - player is var way && new Vector2(way.X, way.Z + (way.Y - FaceHeight) * FishingRodsHuntSystem.Slant).Length() < RoomForFace;

    /// <summary>The mark of a quest that can be taken or handed in stands in its place.</summary>
    static bool HasQuestMark(Entity entity) => entity.TryGet<QuestNotifierComponent>(out var quest) && (quest.canStartRoot.Active || quest.canFinishRoot.Active);

    /// <summary>The player can buy, take or start something there now.</summary>
    public bool HasSomethingToDo(ConstructionModel building) => building.WorldUIKey switch
    {
        CoreConstants.WorldUIKeys.MEDAL_SHOP when building.Lvl > 0 => medalUpgrades.IsAnyUpgradesAvailable,
        CoreConstants.WorldUIKeys.CHAIN_EXCHANGER => CanExchange(building.Key),
        CoreConstants.WorldUIKeys.TELEPORT or CoreConstants.WorldUIKeys.TELEPORT_ICE or CoreConstants.WorldUIKeys.TELEPORT_LAB or CoreConstants.WorldUIKeys.TELEPORT_UTILITY => CanTeleport(building.Key),
        CoreConstants.WorldUIKeys.AMPLIFIER or CoreConstants.WorldUIKeys.WINTER_BASE => CallsToLevel(building.Key) || progressUpgrades.HasRewardsAt(building.Key), // what makes the creature better has a button in the corner
        CoreConstants.WorldUIKeys.REACTOR => reactors.MainReactor.CanStart || HasUpgrade(building.Key),
        _ => HasUpgrade(building.Key),
    };

    /// <summary>Its next level, the upgrade or the research that is best to buy, or a reward waits there.</summary>
    public bool HasUpgrade(string key)
    {
        var isEarly = key == ConstructionModel.HomeKey && tutorials.CurrentTutorialUIStage < AmplifierWorldState.StageOfUpgrades; // nobody can buy them yet
        return CallsToLevel(key) || (!isEarly && purchase.CallsTo(key)) || progressUpgrades.HasRewardsAt(key);
    }

    /// <summary>Nobody is called to pay for a level that keeps him from his goal. What he has never built he would else not find, so it calls if it costs little beside that.</summary>
    bool CallsToLevel(string key) => buildings.HasLevelNotifier(key) && buildings.Get(key) is var building
        && (building.IsUnderWay || !purchase.KeepsFromGoal(key, building.UpgradePrices) || (building.Model.Lvl == 0 && building.UpgradePrices.All(price => price.Value <= purchase.PriceOfGoal(price.Key) * SmallPartOfGoal)));

    bool CanExchange(string key)
    {
        foreach (var exchanger in chainExchangers.Values)
            if (exchanger.ConstructionKey == key) return exchanger is { CanExchange: true, ExchangeDef: { } next } && !IsKept(next.cost);
        return false;
    }

    /// <summary>Nobody is called to give away what he saves up.</summary>
    bool IsKept(Dictionary<string, BigDouble> cost)
    {
        foreach (var currency in cost.Keys)
            if (savings.Keeps(currency)) return true;
        return false;
    }

    bool CanTeleport(string key)
    {
        foreach (var teleport in teleports.Values)
            if (teleport.Construction == key) return LeadsToShop(teleport);
        return false;
    }

    /// <summary>At its other end is something to buy.</summary>
    public bool LeadsToShop(TeleportModel teleport)
    {
        foreach (var building in teleport.Def.notifyConstructions)
            if (HasUpgrade(building)) return true;
        foreach (var exchanger in teleport.Def.notifyChainExchangers)
            if (CanExchange(chainExchangers.Get(exchanger).ConstructionKey)) return true;
        return false;
    }
}
