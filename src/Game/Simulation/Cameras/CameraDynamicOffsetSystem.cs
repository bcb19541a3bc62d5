using System.Numerics;

namespace Grellix.Game;

/// <summary>Takes the view farther away from a creature that is large or fast, and down with one that runs there: it sees least of what lies before it, and bars cover that. What he buys is seen above its card, and whom the line names, or a rare one, beside the bars. Whoever fights a giant sees him, himself and the ring between them, and on a planet the green into which he has to run.</summary>
public sealed class CameraDynamicOffsetSystem(World world, GameData gameData, LocationsModel locations, CameraSettingsModel cameraSettings) : GameSystem
{
    const float FollowSpeed = 2.5f;

    /// <summary>The way that he runs in so many seconds is seen besides, up to a distance, and comes so slowly that nobody notices a turn.</summary>
    const float SecondsAhead = 0.4f, MostAhead = 14, AheadSpeed = 1.2f;

    /// <summary>To both sides one sees hardly farther than he reaches: whoever runs there sees the way of so many seconds more, up to a distance.</summary>
    const float SecondsBeside = 0.25f, MostBeside = 12;

    /// <summary>So far down it goes for a building behind its own card, and up or down for whom the line names: then the creature is still between the line and the stick.</summary>
    const float MostAway = 18;

    /// <summary>In a fight the view is so many times as far away, and its middle lies between both, but no farther from the creature.</summary>
    const float FightView = 1.35f, MostToGiant = 20;

    /// <summary>On a planet it goes by that share of the way to its middle, up to so far aside and up or down: beyond the edge is nothing to see. Less than one's own steps, so it never runs against them. In a picture as wide as it is high it may go as far aside as that.</summary>
    const float ToMiddle = 0.55f, MostAside = 21, MostAlong = 25;

    /// <summary>The green of a blow all around lies no farther from the middle of the view than that share of it.</summary>
    const float ToRefuge = 0.6f;

    /// <summary>In a picture that is wider than that, in heights, the view comes nearer, so that the planet fills it. But one still sees as far up and down as a narrow picture shows aside.</summary>
    const float PlanetAspect = 1.15f, Nearest = 0.62f;

    /// <summary>Whoever is slower stands. If a sign is open there, the view rests, so that no button moves under his finger.</summary>
    const float Standing = 1;

    readonly Filter cameras = world.Filter.With<PlayerCameraComponent>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter rare = world.Filter.With<UnitComponent>().With<SpecialUnitWorldPointMarker>().Build();
    readonly Filter planets = world.Filter.With<PlanetGroundComponent>().Build();
    CameraSettingsForLocation? settings;
    string? lastZone;

    /// <summary>Where the view is now, on its way to where it should be.</summary>
    struct CameraDynamicOffsetComponent
    {
        public Vector3 currentFollowOffset;
    }

    /// <summary>How many times as wide the view is as one that shrinks and grows with the creature. What stands beside it is as much larger, to be read.</summary>
    public float Widening { get; private set; } = 1;

    public override void Update(float dt)
    {
        if (!cameras.TryFirst(out var entity) || players.IsEmpty) return;
        var zone = gameData.IsPlayingGalaxySkirmora ? CoreConstants.LocationZones.PLANETS : gameData.CurrentLocationZone.Value;
        if (settings is null || zone != lastZone)
        {
            lastZone = zone;
            settings = cameraSettings.GetCameraSettingsForLocation(zone);
        }

        var (camera, aspect) = (entity.Get<PlayerCameraComponent>(), Camera.Main?.Aspect ?? 1);
        foreach (var player in players)
        {
            var hero = player.Get<HeroComponent>();
            if (!hero.active) continue;
            if (!entity.Has<CameraDynamicOffsetComponent>()) entity.Set(new CameraDynamicOffsetComponent { currentFollowOffset = camera.followOffset });

            var signs = world.System<WorldViewUpdateSystem>();
            var isShown = locations.CurrentOrNone is { IsLevelingUp: true }; // it stands in the middle then, above the cards of its new level
            if (signs.IsSignOpen && !isShown && hero.velocity.Length() < Standing * hero.scale) continue;

            var scale = MathF.Pow(hero.scale, settings.ScalePower);
            Widening = scale / hero.scale;
            var isFighting = !isShown && !hero.model.IsMinigamePlayer && world.System<GiantAdviceSystem>() is { IsFighting: true };
            var farther = isFighting ? FightView : hero.model.IsMinigamePlayer ? Math.Clamp(PlanetAspect / aspect, Nearest, 1) : 1;
            var height = camera.followOffset.Y * scale + hero.velocity.Length() * settings.VelocityFactor + hero.model.MovementSpeed.ToFloatUnsafe() * settings.MovementSpeedFactor;
            var goal = new Vector3(camera.followOffset.X * scale, MathF.Min(settings.MaxYOffset, height * farther), camera.followOffset.Z * scale * farther);
            ref var current = ref entity.Get<CameraDynamicOffsetComponent>().currentFollowOffset;
            current = Maths.Blend(current, goal, FollowSpeed * dt);
            camera.camera.followOffset = current;
            if (isFighting)
            {
                var way = (world.System<GiantAdviceSystem>().PlaceOfOpponent - hero.position) with { Y = 0 };
                camera.camera.ahead = Maths.Blend(camera.camera.ahead, Maths.Direction(way) * MathF.Min(way.Length() / 2, MostToGiant), FollowSpeed * dt);
                continue;
            }

            if (hero.model.IsMinigamePlayer && planets.TryFirst(out var planet))
            {
                var way = (planet.Get<PlanetGroundComponent>().middle - hero.position) * ToMiddle;
                var (aside, along) = (MostAside * aspect * farther, MostAlong * farther);
                var (lean, isQuakeComing) = (new Vector3(Math.Clamp(way.X, -aside, aside), 0, Math.Clamp(way.Z, -along, along)), world.System<GiantAdviceSystem>().IsQuakeComing);
                if (isQuakeComing)
                {
                    var beyond = world.System<GiantAdviceSystem>().Refuge - hero.position - lean;
                    (aside, along) = (aside * ToRefuge, along * ToRefuge);
                    lean += new Vector3(beyond.X - Math.Clamp(beyond.X, -aside, aside), 0, beyond.Z - Math.Clamp(beyond.Z, -along, along));
                }

                camera.camera.ahead = Maths.Blend(camera.camera.ahead, lean, (isQuakeComing ? FollowSpeed : AheadSpeed) * dt);
                continue;
            }

            var down = isShown ? 0 : signs.FindWayAboveCard(camera.camera.ahead, MostAway * scale);
            var named = world.System<GuidanceSystem>().Prey;
            if (!named.IsAlive) rare.TryFirst(out named);
            var (run, prey) = (Math.Clamp(hero.velocity.Z * SecondsAhead, -MostAhead * scale, 0), signs.FindWayToShow(named, camera.camera.ahead, MostAway * scale));
            var ahead = isShown ? 0 : down > 0 ? -down : prey > 0 ? prey + run : MathF.Min(prey, run);
            var beside = down > 0 || isShown ? 0 : Math.Clamp(hero.velocity.X * SecondsBeside, -MostBeside * scale, MostBeside * scale);
            camera.camera.ahead = Maths.Blend(camera.camera.ahead, new(beside, 0, ahead), (down > 0 || isShown ? FollowSpeed : AheadSpeed) * dt);
        }
    }

    public override void Dispose()
    {
        foreach (var camera in cameras) camera.Remove<CameraDynamicOffsetComponent>();
    }
}
