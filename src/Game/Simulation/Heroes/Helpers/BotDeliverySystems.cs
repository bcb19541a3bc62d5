using System.Numerics;

namespace Grellix.Game;

/// <summary>Sends carriers to the player as soon as its load is worth the way, has lain there for a while, or pays what the line at the top asks for, or the building at which it stands. They keep away from fights: what is caught there must be brought out first.</summary>
public sealed class BotReturnHomeWaitDeliveryStateSystem(World world, HeroRestSystem rest, ConstructionsModel constructions, CurrenciesModel currencies, GuidanceModel guidance, UpgradeConstructionsModel levels) : GameSystem
{
    /// <summary>So often one of them looks whether there is a way to the player, and so long the answer holds.</summary>
    const float AskRate = 0.1f, AnswerSeconds = 5;

    /// <summary>Whoever fights on with a load that they would take hears where they wait, and not again for a while.</summary>
    const double SecondsOfFight = 6, SecondsToForget = 600;

    /// <summary>So exactly the edge of the picture is looked for.</summary>
    const float StepOfEdge = 5;

    /// <summary>Where large animals come one by one, a load grows slowly, and in a large basket little may be worth much. After so long they also come for such a part of what they usually take, or for what would hurt to lose.</summary>
    const double SecondsToLie = 30, ShareOfLying = 0.5;

    readonly Filter waiting = world.Filter.With<BotComponent>().With<BotFsmStates.ReturnHome.WaitCargo>().Build();
    readonly Filter delivering = world.Filter.With<BotComponent>().With<BotFsmStates.Delivery>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter open = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter cameras = world.Filter.With<MainCameraComponent>().Build();
    readonly GroundPath way = new();
    Entity lastAsked;
    double nextQuestion, fightsSince = double.PositiveInfinity, told = double.NegativeInfinity, emptyAt;

    public override void Update(float dt)
    {
        if (!players.TryFirst(out var entity)) return;
        var player = entity.Get<HeroComponent>().model;
        if (player.CurrentCargo == BigDouble.Zero) emptyAt = Clock.Time;
        if (rest.IsSafe) fightsSince = double.PositiveInfinity;
        if (!delivering.IsEmpty && player.Data.Currencies.Count > 0 && PaysHere(player)) Hurry(entity);
        if (waiting.IsEmpty || player.Data.Currencies.Count == 0 || !(player.WantsCarriers || HasLain(player) || guidance.Own is { Kind: StepKind.Sell } or { Hint.Key: StepTexts.CATCH_ON } || PaysHere(player))) return;
        if (!rest.IsSafe)
        {
            TellWhereTheyWait(player);
            return;
        }

        var remaining = player.CurrentCargo;
        foreach (var bot in delivering) remaining -= bot.Get<BotFsmStates.Delivery>().reservedCargo;

        if (delivering.IsEmpty && player.FeastCurrency is not null) remaining = BigDouble.Max(remaining, 1);
        var least = delivering.IsEmpty ? 1 : player.LoadForCarriers; // a small rest goes along with who is on its way
        Entity first = default, next = default;
        var isPastLast = false;
        foreach (var bot in waiting)
        {
            if (remaining < least) return;
            var carrier = bot.Get<HeroComponent>().model;
            if (carrier.BotZone != player.BiomKey || carrier.CurrentCargo > BigDouble.Zero || !BuysAny(carrier, player) || entity.BringsItHome(constructions.Get(carrier.DeliveryConstruction))) continue;
            if (!bot.TryGet<NavigationReachableMarker>(out var answer))
            {
                if (!first.IsAlive) first = bot;
                if (isPastLast && !next.IsAlive) next = bot;
                isPastLast |= bot == lastAsked;
            }
            else if (answer.isReachable)
            {
                var share = carrier.CarriesFor(player);
                remaining -= share;
                BotFsm.StartDelivery(ref bot.Get<BotComponent>().stateMachine, share);
                least = player.LoadForCarriers;
            }
        }

        if (remaining >= least && first.IsAlive && Clock.Time >= nextQuestion) Ask(next.IsAlive ? next : first, player);
    }

    public override void Dispose() => (lastAsked, nextQuestion, fightsSince, told, emptyAt) = (default, 0, double.PositiveInfinity, double.NegativeInfinity, 0);

    bool HasLain(HeroModel player) => Clock.Time > emptyAt + SecondsToLie && (player.CurrentCargo >= player.LoadForCarriers * ShareOfLying || player.HasMuchAtStake);

    /// <summary>Nobody stands at a price for seconds that he carries himself: whoever comes for it is there at once, but doesn't appear before his eyes.</summary>
    void Hurry(Entity player)
    {
        var place = player.Get<PositionComponent>().position with { Y = 0 };
        foreach (var bot in delivering)
        {
            ref var delivery = ref bot.Get<BotFsmStates.Delivery>();
            if (delivery.isHurried || !cameras.TryFirst(out var camera)) continue;
            delivery.isHurried = true;
            var seen = GroundBox.SeenBy(camera.Get<MainCameraComponent>());
            if (!world.Ground.Path(place, bot.Get<PositionComponent>().position with { Y = 0 }, way) || way.Status != PathStatus.Complete) continue;
            var (length, walked) = (way.Length, 0f);
            while (walked < length && seen.Contains(way.At(walked))) walked += StepOfEdge;
            if (walked < length) TeleportSystem.Move(bot, way.At(walked));
        }
    }

    /// <summary>The card before him says that he only has to sell.</summary>
    bool PaysHere(HeroModel player)
    {
        foreach (var building in open)
            if (levels.TryGet(building.Get<ConstructionComponent>().model.Key, out var level) && level.IsPaidWithLoadOf(player)) return true;
        return false;
    }

    void TellWhereTheyWait(HeroModel player)
    {
        fightsSince = Math.Min(fightsSince, Clock.Time);
        if (Clock.Time < fightsSince + SecondsOfFight || Clock.Time < told + SecondsToForget || player.IsDead) return;
        foreach (var bot in waiting)
        {
            var carrier = bot.Get<HeroComponent>().model;
            if (carrier.BotZone != player.BiomKey || !BuysAny(carrier, player)) continue;
            told = Clock.Time;
            world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.CARRIER_WAITS));
            return;
        }
    }

    /// <summary>One after the other: from where one stands there may be no way.</summary>
    void Ask(Entity bot, HeroModel player)
    {
        lastAsked = bot;
        nextQuestion = Clock.Time + AskRate;
        world.PublishNextFrame(new NavigationReachableCheckRequestedEvent
        {
            checkEntity = bot,
            from = bot.Get<PositionComponent>().position,
            to = player.Position,
            disposeTime = AnswerSeconds,
        });
    }

    bool BuysAny(HeroModel carrier, HeroModel player)
    {
        var home = constructions.Get(carrier.DeliveryConstruction).SaleConstructionKey;
        foreach (var key in player.Data.Currencies.Keys)
            if (currencies.TryGet(key, out var currency) && currency.SaleConstruction == home) return true;
        return false;
    }
}

static class OwnDelivery
{
    /// <summary>From here he is home in a few seconds.</summary>
    const float Near = 70;

    /// <summary>Of his steps, those that bring him nearer.</summary>
    const float Straight = 0.8f;

    /// <summary>The player runs home and is nearly there: it is his sale, and nobody takes the load from him now.</summary>
    public static bool BringsItHome(this Entity player, ConstructionModel home)
    {
        var way = (home.Pos - player.Get<PositionComponent>().position) with { Y = 0 };
        var input = player.Get<InputComponent>().input;
        return way.Length() < Near && Vector3.Dot(way, input) > Straight * way.Length() * input.Length();
    }
}

/// <summary>Carriers run after the player, take their part of the load, and turn back. So they do when somebody attacks him.</summary>
public sealed class BotDeliveryStateSystem(World world, HeroRestSystem rest, ConstructionsModel constructions, GamePropertiesModel properties) : GameSystem
{
    /// <summary>Who runs may be a few steps further when the way to him ends.</summary>
    const float MIN_DELIVERY_DISTANCE = 5, DistanceAtEndOfWay = 10;

    /// <summary>The way to somebody who moves is searched no more often.</summary>
    const float WayRate = 0.25f;

    /// <summary>So much longer it shows what it takes for the first time.</summary>
    const float SecondsOfFirst = 2;

    /// <summary>From the player, at his whole size, to where it shows what it has taken: before him, so he doesn't hide it.</summary>
    static readonly Vector3 ToStage = new(7, 0, -4.5f);

    readonly Filter delivering = world.Filter.With<BotComponent>().With<BotFsmStates.Delivery>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Atom<bool> isAnyComing = new(false);
    EntityStates<float>? ways;

    /// <summary>One of them is on its way to the player.</summary>
    public bool IsAnyComing { get => isAnyComing.Value; private set => isAnyComing.Value = value; }

    public override void Wake() => ways = EntityStates(delivering, bot =>
    {
        if (players.TryFirst(out var player)) bot.Set(new StartNavigationRequestComponent { targetPoint = player.Get<PositionComponent>().position with { Y = 0 }, updateDestination = true });
        return 0f;
    });

    public override void Update(float dt)
    {
        IsAnyComing = !delivering.IsEmpty;
        if (!players.TryFirst(out var player)) return;
        ways!.Process();
        foreach (var entry in ways) Follow(entry.Entity, player.Get<HeroComponent>(), ref entry.Record, dt);
    }

    void Follow(Entity bot, in HeroComponent player, ref float wayTime, float dt)
    {
        var goal = player.position with { Y = 0 };
        var position = bot.Get<PositionComponent>().position;
        var carrier = bot.Get<HeroComponent>().model;
        var isWalking = BotHunts.IsWalking(bot);
        var isThere = Vector3.Distance(position with { Y = 0 }, goal) < (isWalking ? MIN_DELIVERY_DISTANCE : DistanceAtEndOfWay);
        if (player.model.BiomKey == carrier.BotZone && isWalking && !isThere && rest.IsSafe && HasLoad(player.model))
        {
            if (!bot.Has<NavigationInProgressMarker>() || (wayTime += dt) < WayRate) return;
            wayTime = 0;
            ref var walk = ref bot.Get<NavigationInProgressMarker>();
            (walk.startPoint, walk.endPoint) = (position, goal);
            return;
        }

        if (isThere && player.selfEntity.BringsItHome(constructions.Get(carrier.DeliveryConstruction))) return;
        bot.Set<ResetNavigationRequestComponent>();
        if (isThere && rest.IsSafe && !player.model.IsDead && HasLoad(player.model))
        {
            var cargo = BigDouble.Min(bot.Get<BotFsmStates.Delivery>().reservedCargo, player.model.CurrentCargo);
            if (player.model.CurrentCargo - cargo < player.model.LoadForCarriers) cargo = player.model.CurrentCargo; // nobody would come for the rest
            if (cargo > BigDouble.Zero) world.Execute(new TakeDeliveryCargoFromHeroCommand(cargo, carrier.Guid, player.model.Guid));
            if (player.model.FeastCurrency is not null) world.Execute(new TakeFeastLoadCommand(carrier.Guid, player.model.Guid));
            bot.Set(new UpdateBotUiMarker { time = properties.Get(GameProperties.Booleans.LoadTakenSeen) ? 0 : -SecondsOfFirst });
            StepForward(bot, goal, player.selfEntity.Get<ScaleComponent>().scale * (ToStage with { X = position.X < goal.X ? -ToStage.X : ToStage.X }));
            if (!properties.Get(GameProperties.Booleans.LoadTakenSeen)) world.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.LoadTakenSeen, true));
        }

        BotFsm.StartWaitIdle(ref bot.Get<BotComponent>().stateMachine);
    }

    static bool HasLoad(HeroModel player) => player.CurrentCargo > BigDouble.Zero || player.FeastCurrency is not null;

    void StepForward(Entity bot, Vector3 player, Vector3 way)
    {
        var stage = player + way;
        if (world.Ground.Blocked(player, stage)) stage = player + way with { X = -way.X };
        if (world.Ground.Blocked(player, stage)) return;
        bot.Remove<ResetNavigationRequestComponent>();
        bot.Set(new StartNavigationRequestComponent { targetPoint = stage });
    }
}
