using System.Numerics;

namespace Grellix.Game.Tests;

/// <summary>Catchers and carriers at work.</summary>
public class HelperTests
{
    /// <summary>The player wanders about and catches what he meets; a fence in the east opens and closes.</summary>
    [Theory]
    [InlineData(1, 3)]
    [InlineData(2, 3)]
    public void Helpers_always_find_work_and_never_jump(int seed, int minutes) => Play(6, 6, seed, (place, bots) =>
    {
        var fence = PutFence();
        var (last, idle, longest, jumps) = (new Dictionary<Entity, Vector3>(), new Dictionary<Entity, int>(), 0, new List<string>());
        var cameras = place.World.Filter.With<MainCameraComponent>().Build();
        place.Turn(60 * 60 * minutes, frame =>
        {
            if (frame % 60 == 0) place.Hold(new[] { KeyCode.W, KeyCode.A, KeyCode.S, KeyCode.D }[Chance.Whole(0, 4)]);
            if (frame % (60 * 25) == 0) fence.Active = !fence.Active;
            foreach (var bot in bots())
            {
                var position = bot.Get<PositionComponent>().position;
                if (last.TryGetValue(bot, out var then) && Vector3.Distance(position, then) > 3 && (IsSeen(position) || IsSeen(then))) jumps.Add($"{frame}: {State(bot)} from {then} to {position}");
                last[bot] = position;
                idle[bot] = State(bot) == "ReturnHome.WaitHunt" && then == position ? idle.GetValueOrDefault(bot) + 1 : 0;
                longest = Math.Max(longest, idle[bot]);
            }
        });
        Assert.Empty(jumps);
        Assert.InRange(longest / 60, 0, 20);

        bool IsSeen(Vector3 point) => cameras.TryFirst(out var camera) && GroundBox.SeenBy(camera.Get<MainCameraComponent>()).Contains(point);
    });

    [Theory]
    [InlineData("hopper", "", 1, 1)]
    [InlineData("hopper", "", 2, 1)] // two who ask at once never get the same one
    [InlineData("hopper", "held", 1, 0)]
    [InlineData("hopper", "quest", 1, 0)]
    [InlineData("glimmer", "", 1, 1)] // 20 m up
    [InlineData("clam", "", 1, 0)]
    [InlineData("clam", "cracked", 1, 1)]
    [InlineData("parcel", "", 1, 0)]
    [InlineData("parcel", "opened", 1, 1)]
    [InlineData("snapper", "", 1, 0)]
    [InlineData("slick", "", 1, 0)]
    public void Catchers_hunt_only_what_they_can_catch(string kind, string how, int catchers, int hunters) => Play(catchers, 0, 1, (place, bots) =>
    {
        if (how == "quest") place.App.Get<UnitsModel>().Get(kind).Def.huntOnlyOnQuest = "some quest";
        var zone = place.World.CreateEntity();
        zone.Set(new UnitSpawnerBaseComponent { selfEntity = zone, position = new Vector3(0, 0, -60), patrolBox = new Vector3(50), key = "meadow", units = [] });
        zone.Set<UnitZoneForBotMarker>();
        zone.Set<UnitZoneKeepVisibleMarker>();
        place.World.PublishNextFrame(new UnitSpawnRequestedEventData(zone, "meadow", kind, new Vector3(0, 0, -60), 0));
        place.Turn(2);
        var unit = zone.Get<UnitSpawnerBaseComponent>().units.Single();
        if (how == "held") unit.Set<UnitCatchingMarker>();
        if (how == "opened") unit.Remove<UnitAdBlockedMarker>();
        if (how == "cracked") (unit.Get<UnitComponent>().currentArmor, unit.Get<UnitComponent>().lastArmorDamageTime) = (0, (float)Clock.Time);
        place.Wait(2.5);
        Assert.Equal(hunters, bots().Count(static bot => bot.Has<BotFsmStates.Hunt>()));
        Assert.Equal(hunters > 0, unit.Has<BotHuntTargetMarker>());
    });

    [Fact]
    public void Carriers_bring_home_all_that_the_player_catches_far_away() => Play(0, 4, 1, (place, bots) =>
    {
        var (player, caught, filled) = (place.App.Get<HeroesModel>().LocationPlayer, 0, 0);
        place.World.Events<UnitCatchEvent>().Subscribe(Lifetime.Eternal, batch => caught += batch.Length);
        player.Boosts.RegisterAdditiveValue(place.App.Lifetime, HeroParameter.CatchingSpeed, 100, BoostInfos.Initial);
        place.System<TeleportSystem>().TeleportHero("", player.Guid, new Vector3(-50, 0, 30), ref player.entity);
        place.Turn(60 * 150, _ => filled = Math.Max(filled, caught / 10));
        Assert.True(filled >= 5, $"Only {caught} caught");

        var underway = player.CurrentCurrencies.GetValueOrDefault("Money") + bots().Aggregate(BigDouble.Zero, static (sum, bot) => sum + bot.Get<HeroComponent>().model.CurrentCurrencies.GetValueOrDefault("Money"));
        Assert.Equal(caught * 8, (place.App.Data.Currencies.Get("Money").Amount.Value.Value + underway).RoundToIntUnsafe());
    });

    static SceneObject PutFence()
    {
        var fence = new SceneObject("Fence") { Transform = { Position = new Vector3(22, 0, 0) } };
        fence.Add<BoxCollider>(static box => (box.width, box.depth) = (2, 298));
        fence.Add<GroundBlocker>();
        return fence;
    }

    static string State(Entity bot) => bot.Get<BotComponent>().stateMachine.Current!.Name;

    static void Play(int catchers, int carriers, int seed, Action<PlayedPlace, Func<List<Entity>>> test) => OwnThread.Run(() =>
    {
        using var place = new PlayedPlace("arena", seed);
        using var log = new LogCapture();
        place.App.Get<BotsModel>().RegisterBoosts(place.App.Lifetime, new() { catchersCount = Add(catchers), deliversCount = Add(carriers) }, new(), BoostInfos.Initial);
        place.Enter("scenes/Arena");
        place.Turn(3);
        place.App.App.InitiateFlow(new UpdateBotsCountFlow(), checkSingle: false).Done();
        place.Turn(3);
        var filter = place.World.Filter.With<BotComponent>().Build();
        test(place, () =>
        {
            var bots = new List<Entity>();
            foreach (var bot in filter) bots.Add(bot);
            return bots;
        });
        Assert.Empty(log.Messages);
    });

    static BigDoubleBoostDef Add(int count) => new() { additive = new(count.ToString()) };
}
