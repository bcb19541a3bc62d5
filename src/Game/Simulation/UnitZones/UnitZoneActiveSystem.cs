namespace Grellix.Game;

/// <summary>Follows the conditions on which zones are active, also of those in other locations: their units know about them.</summary>
public sealed class UnitZoneActiveSystem(World world, UnitZonesModel zones, UnitsModel units, MinigameEventsModel skies, CalmSystem calm, LocationsModel locations, ZoneLevelsModel levels, GuidanceModel guidance) : GameSystem
{
    /// <summary>Whoever has been in another land meanwhile isn't told of the same prize again.</summary>
    const double SecondsOfPrize = 180;

    readonly List<UnitZoneModel> news = [];
    readonly Filter decorations = world.Filter.With<VisualUpgradeConstructionComponent>().Build();
    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();
    LifetimeController? awake;
    bool letsButtonsGo;

    public override void Wake()
    {
        awake = new LifetimeController();
        foreach (var zone in zones.AllValues)
        {
            if (!units.TryGet(zone.UnitKey, out var unit)) continue;
            Reaction.On(awake.Lifetime, () => (zone.IsUnlocked, zone.IsActive, IsShownActive(zone)), _ => CheckIsActive(unit, zone));
            if (zone.IsMiniGameZone) continue;
            Reaction.On(awake.Lifetime, () => zone.IsActive, isActive => Notice(zone, isActive), skipFirst: true);
            Reaction.On(awake.Lifetime, () => unit.IsTooLarge, isTooLarge =>
            {
                if (!isTooLarge && zone.IsActive) Announced = (zone, Clock.Time, unit.CaughtCount); // he reads it when he has grown
            }, skipFirst: true);
        }
    }

    /// <summary>A ring may open out of sight, so the player is told what lives there, and where: at once if he has just paid for it, else of one after another. Whom he has found meanwhile needs no news.</summary>
    public override void Update(float dt)
    {
        if (news.Count == 0) return;
        foreach (var meal in meals)
            if (meal.catcherHeroEntityId.IsAlive && meal.catcherHeroEntityId.Has<PlayerHeroMarker>()) news.RemoveAll(ring => ring.UnitKey == meal.unitKey);
        for (var i = news.Count - 1; i >= 0; i--)
            if (IsInSight(news[i])) news.RemoveAt(i); // nor would he see them behind it
        if (news.Find(IsOfUse) is not { } zone || world.System<RightMomentSystem>() is not { MayAppear: true } moment) return;
        letsButtonsGo = !letsButtonsGo;
        if (letsButtonsGo) return; // first: that of a feast says why there are guests
        news.Remove(zone);
        if (!zone.IsActive || !zone.Entity.IsAlive) return;
        Announce(zone);
        moment.Introduced();
    }

    public override void Dispose()
    {
        awake?.End();
        (Announced, Awaited) = (null, null);
        news.Clear();
    }

    /// <summary>Whoever has never flown needs no Tickets: the first flight is free.</summary>
    bool IsOfUse(UnitZoneModel zone) => !skies.TryFindActive(out var sky) || sky.NextPlanet is not { } next || next.cost > BigDouble.Zero || !zone.Unit.Def.cost.ContainsKey(next.costCurrency);

    static bool IsInSight(UnitZoneModel zone) => !Showing.IsViewAway && Camera.Main is { } camera && camera.Shows(zone.Pos);

    /// <summary>The ring of which the player has heard last, when that was, and how many of its kind he had caught by then.</summary>
    public (UnitZoneModel Ring, double Time, int Caught)? Announced { get; private set; }

    /// <summary>The bar at the top has counted towards it, and the player has yet to see who has come.</summary>
    public UnitZoneModel? Awaited { get; private set; }

    public void ShowedAwaited() => Awaited = null;

    void Announce(UnitZoneModel zone)
    {
        Announced = (zone, Clock.Time, zone.Unit.CaughtCount);
        Tell(zone);
    }

    void Tell(UnitZoneModel zone)
    {
        if (HasFilm(zone)) return;
        var before = zone.Unit.CaughtCount;
        world.PublishNextFrame(new UINotificationMessageEventData($"ZONE_OPENED_{zone.Key}") { isOver = () => zone.Unit.CaughtCount > before }); // he has met them
    }

    /// <summary>It shows them, and says so itself.</summary>
    bool HasFilm(UnitZoneModel zone)
    {
        foreach (var decoration in decorations)
            if (decoration.Get<VisualUpgradeConstructionComponent>().key == zone.Key) return true;
        return false;
    }

    void CheckIsActive(UnitModel unit, UnitZoneModel zone)
    {
        units.UpdateActiveZone(unit, zone);
        if (!zone.Entity.IsAlive) return;
        if (!IsShownActive(zone)) zone.Entity.Remove<UnitZoneActiveMarker>();
        else if (!zone.Entity.Has<UnitZoneActiveMarker>())
        {
            zone.Entity.Set<UnitZoneActiveMarker>();
            if (zone.IsUnlocked) zone.Entity.Set<UnitZoneUnlockedMarker>();
        }
    }

    /// <summary>Of a quest's units the quest tells. What was there before the player came back is no news.</summary>
    void Notice(UnitZoneModel zone, bool isActive)
    {
        if (!isActive || !calm.HasArrived || !zone.Entity.IsAlive || zone.Unit.IsHuntOnlyOnQuest) return;
        if (zone.Unit.IsPrize || (!locations.Current.IsMain && levels.LocationValues.Count > 0))
        {
            // He has worked for them, so he hears it also in a hunt, and in sight.
            if (zone.Unit.Damage > BigDouble.Zero)
            {
                Awaited ??= zone; // of two that come together he is shown the one that he may meet at once
                Tell(zone); // or the line at the top would send him into a fight
            }
            else if (!(Announced is var (known, time, _) && known == zone && Clock.Time < time + SecondsOfPrize))
            {
                Awaited = zone;
                Announce(zone);
            }
        }
        else if (!calm.IsAnswering || !IsOfUse(zone)) news.Add(zone);
        else if (!IsInSight(zone) && guidance.Prey != zone.UnitKey) // or the line leads him there
        {
            Announce(zone);
            world.System<RightMomentSystem>().Unlocked();
        }
    }

    static bool IsShownActive(UnitZoneModel zone) => zone.IsMiniGameZone ? zone.IsMiniGameActive : zone.IsActive;
}
