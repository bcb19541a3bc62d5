using System.Numerics;

namespace Grellix.Game;

/// <summary>Makes the helpers that the player has earned since. Those that he has too many of stay. He sees how the first of each kind comes.</summary>
public readonly record struct UpdateBotsCountFlow : IFlow;

public sealed class UpdateBotsCountFlowRunner(
    World world, HeroesModel heroes, BotsModel bots, BotHeroSpawnSystem spawning, ConstructionsModel constructions, LocationsModel locations,
    LookupCollection<HeroDef> kinds,
    ConstructionFocusSystem buildings, RightMomentSystem moment, ISoundEffectService sounds) : IFlowRunner<UpdateBotsCountFlow>
{
    const float Room = 7;

    /// <summary>So long a newcomer waits for somebody who has time to watch him come. Then he begins to work, while one still knows who has hired him.</summary>
    const double Patience = 12;

    /// <summary>Out of the door one jumps in two hops, and is small at first.</summary>
    const float HopSeconds = 0.9f, HopHeight = 5, SizeInDoor = 0.3f;
    const int Hops = 2;

    (string? Kind, double Since) waiting;

    public Task Execute(FlowContext context, UpdateBotsCountFlow flow)
    {
        if (!constructions.TryGet("bot_shop", out var shop) || shop.Location != locations.Current.Key) return Task.CompletedTask;
        var newcomer = UpdateBotsCount(context, BotParameter.CatchersCount)
            ?? UpdateBotsCount(context, BotParameter.WinterCatchersCount)
            ?? UpdateBotsCount(context, BotParameter.DeliversCount)
            ?? UpdateBotsCount(context, BotParameter.CaveDeliversCount);
        if (waiting.Kind != newcomer) waiting = (newcomer, Clock.Time);
        return newcomer is null || context.RootNavigator.Count > 1 || (!moment.MayShow && Clock.Time < waiting.Since + Patience) ? Task.CompletedTask
            : moment.MayFly ? ShowArrival(context, newcomer)
            : Arrive(context, newcomer); // he has just bought it, and goes on
    }

    /// <returns>The kind, if the first one comes. He waits until the player can see him.</returns>
    string? UpdateBotsCount(FlowContext context, BotParameter kind)
    {
        var (botKey, totalBotsCount, count) = (kind.HeroKey(), bots.Count(kind), 0);
        foreach (var hero in heroes.AllValues)
            if (!hero.IsPlayer && hero.Key == botKey) count++;
        if (count == 0 && totalBotsCount > 0 && App.Current.Navigator is not null) return botKey;
        for (; count < totalBotsCount; count++) CreateNewBot(context, $"bot__{count}_{Guid.NewGuid()}", botKey);
        return null;
    }

    async Task ShowArrival(FlowContext context, string botKey)
    {
        await using var view = new Showing(context);
        view.BlockInput();
        var home = constructions.Get(kinds.Get(botKey).startConstruction!);
        var building = buildings.GetFocusConstruction(new FocusConstruction(home.Key, ConstructionFocusType.Construction, InLocation: true));
        if (building.IsAlive) await view.FlyTo(building, stage: world.FindBeside(home));
        await Arrive(context, botKey, view);
    }

    async Task Arrive(FlowContext context, string botKey, Showing? view = null)
    {
        var helper = CreateNewBot(context, $"bot__0_{Guid.NewGuid()}", botKey);
        context.Execute(new ForceUserDataSaveCommand()); // he is introduced once
        if (view is { IsSeen: false }) return;
        helper.Position = world.FindBeside(constructions.Get(helper.StartConstruction!));
        await Wait.Until(() => helper.entity.IsAlive);
        sounds.PlayOneShot(SoundKeys.Door);
        if (view is null or { IsCutShort: true }) world.PublishNextFrame(new UINotificationMessageEventData($"FOCUS_{botKey}"));
        var legs = helper.entity.Get<NavMeshAgentComponent>().agent;
        legs.Stopped = true; // he begins to work when he was introduced
        var hop = HopOut(helper.entity);
        if (view is not null)
        {
            await view.Say(botKey);
            view.UnblockInput(); // who steers needn't see him land
            await view.FlyBack(wait: false);
        }

        await hop;
        legs.Stopped = false;
        if (helper.entity.IsAlive) BotFsm.StartWaitIdle(ref helper.entity.Get<BotComponent>().stateMachine); // ways that it sought in the air led nowhere
    }

    static async Task HopOut(Entity helper)
    {
        var size = helper.Get<ScaleComponent>().scale;
        for (var (start, share) = (Clock.Time, 0f); share < 1 && helper.IsAlive; await Wait.NextFrame())
        {
            share = Math.Min((float)(Clock.Time - start) / HopSeconds, 1);
            helper.Get<PositionComponent>().position.Y = HopHeight * (1 - share) * MathF.Abs(MathF.Sin(MathF.PI * Hops * share));
            helper.Set(new VelocityComponent { velocity = -0.2f * Vector3.UnitZ }); // it looks at the player
            helper.Get<ScaleComponent>().scale = size * float.Lerp(SizeInDoor, 1, Math.Min(share * Hops, 1));
        }

        if (helper.IsAlive) helper.Remove<VelocityComponent>();
    }

    HeroModel CreateNewBot(FlowContext context, string guid, string key)
    {
        context.Execute(new CreateConfiguredBotCommand(guid, key));
        var hero = heroes.GetByGuid(guid);
        if (constructions.TryGet(hero.StartConstruction, out var start)) hero.Position = ChoosePlace(world.FindBeside(start));
        spawning.SpawnBot(key, guid);
        return hero;
    }

    /// <summary>Those who come together don't stand in each other.</summary>
    Vector3 ChoosePlace(Vector3 middle) => world.Ground.Nearest(middle + Room * (Chance.OnSphere() with { Y = 0 }), Room, out var place) ? place : middle;
}
