using System.Numerics;

namespace Grellix.Game;

/// <summary>How cold it is around a hero.</summary>
public struct TemperatureComponent
{
    /// <summary>In degrees, as it feels it and as it would be without campfires.</summary>
    public float temperature, outTemperature;

    /// <summary>How fast it freezes now.</summary>
    public float coldDps;
}

/// <summary>The circle that shows how far a campfire warms.</summary>
public struct CampfireRadiusComponent
{
    public Transform radius;
}

public sealed class CampfireRadiusProvider : EntityProvider<CampfireRadiusComponent>;

public sealed class CampfireRadiusSystem(World world) : GameSystem
{
    readonly Filter fires = world.Filter.With<CampfireComponent>().With<CampfireRadiusComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var fire in fires) fire.Get<CampfireRadiusComponent>().radius.LocalScale = new Vector3(fire.Get<CampfireComponent>().model.HeatRadius.ToFloatUnsafe());
    }
}

/// <summary>Measures the temperature where heroes stand. Near the camp it is warm, and fires help.</summary>
public sealed class TemperatureSystem(World world, ITemperatureMapProvider map, FreezeStatesModel states) : GameSystem
{
    readonly Filter listeners = world.Filter.With<TemperatureListenerMarker>().With<PositionComponent>().Without<MinigamePlayerHeroMarker>().Build();
    readonly Filter nearCamps = world.Filter.With<BasePointMarker>().With<PlayerNearbyMarker>().Build();
    readonly Filter fires = world.Filter.With<CampfireComponent>().With<ConstructionComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var hero in listeners)
        {
            var (state, position) = (hero.Get<TemperatureListenerMarker>().model, hero.Get<PositionComponent>().position);
            var (outside, warmth) = (map.GetTemperature(position), WarmthAt(position));
            if (states.TryGet(FreezeStateKeys.Grellix, out var shown)) shown.CampfireEffect = warmth;
            if (!nearCamps.IsEmpty || (outside >= 0 && outside <= state.MinPositiveTemperature)) outside = state.OutsideWinterTemperature;
            hero.Set(new TemperatureComponent { temperature = outside + warmth.ToFloatUnsafe(), outTemperature = outside });
        }
    }

    BigDouble WarmthAt(Vector3 position)
    {
        var warmth = BigDouble.Zero;
        foreach (var fire in fires)
        {
            var model = fire.Get<CampfireComponent>().model;
            if (Vector3.Distance(fire.Get<ConstructionComponent>().position, position) < model.HeatRadius) warmth += model.HeatPower;
        }

        return warmth;
    }
}

/// <summary>Lets heroes freeze and thaw. Who was away for long has frozen for a second at most, and thawed all the time. Behind a page nobody freezes.</summary>
public sealed class TemperatureHeroApplySystem(World world, FreezeStatesModel states, ITimeService time) : GameSystem
{
    const float BASE_WARM_REGEN = 10, WarmHero = 25;

    readonly Filter heroes = world.Filter.With<TemperatureListenerMarker>().With<TemperatureComponent>().With<HeroComponent>().Without<MinigamePlayerHeroMarker>().Build();

    public override void Update(float dt)
    {
        var lag = MathF.Pow(2, -2 * dt);
        foreach (var hero in heroes)
        {
            var model = hero.Get<HeroComponent>().model;
            if (states.TryGet(model.FreezeStateKey, out var state)) Apply(state, ref hero.Get<TemperatureComponent>(), model.Data.HasWinterResist.Value, lag);
        }
    }

    void Apply(FreezeStateModel state, ref TemperatureComponent felt, bool isWarm, float lag)
    {
        if (isWarm)
        {
            (state.Temperature, state.ColdDamageAmount, state.Coldness, felt.coldDps) = (WarmHero, BigDouble.Zero, BigDouble.Zero, 0);
            return;
        }

        var passed = (float)time.SecondsSince(state.LastUpdateTime);
        state.Temperature = lag * state.Temperature + (1 - lag) * felt.temperature;
        var (damage, capacity) = (state.ColdDamageAmount.ToFloatUnsafe(), state.TemperatureCapacity.ToFloatUnsafe());
        var thaw = felt.outTemperature >= 0 ? BASE_WARM_REGEN + damage * (passed > 10 ? 0.005f : 0.03f) : 0;
        var rate = MathF.Pow(2, -state.Temperature / state.OutsideWinterTemperature) - 1 - state.TemperatureRegen.ToFloatUnsafe() - thaw;
        if (!float.IsFinite(rate)) return;

        var step = rate <= 0 ? passed : App.Current.Navigator is { Count: > 1 } ? 0 : passed > 1 ? lag : passed;
        rate = MathF.Min(rate, 0.04f * capacity);
        if (rate < 0) rate -= 0.02f * damage + 2;
        state.ColdDamageAmount = Math.Clamp(damage + step * rate, 0, capacity);
        state.ColdDps = felt.coldDps = rate;
        state.Coldness = MathF.Pow(state.FreezeRatio.ToFloatUnsafe(), 0.7f);
        state.LastUpdateTime = time.Now;
    }
}

/// <summary>Says once the arms of the player's creature are stiff what that means, and what helps.</summary>
public sealed class TemperatureFreezeLevelNotificationSystem(World world, FreezeStatesModel states, UpgradesModel upgrades, NextPurchase purchase, ISoundEffectService sounds) : GameSystem
{
    /// <summary>What each level takes from the speed of catching, and what even the stiffest creature keeps.</summary>
    const float PercentPerLevel = 20, LeastPercent = 20;

    /// <summary>From this level on. Whoever has no coat hears that he can buy one, or else where he gets warm.</summary>
    const int Stiff = 2;

    LifetimeController? listening;

    public override void Wake()
    {
        if (!states.TryGet(FreezeStateKeys.Grellix, out var state)) return;
        listening = new LifetimeController();
        var before = 0;
        Reaction.On(listening.Lifetime, () => state.CurrentFreezeLevel.level, level =>
        {
            var earlier = before;
            before = level;
            if (level <= earlier) return;
            sounds.PlayOneShot(SoundKeys.IceCrack);
            if (earlier >= Stiff || level < Stiff) return;
            var coat = state.TemperatureRegen > state.Def.baseTemperatureRegen ? null : upgrades.MainUpgrades.Find(static row => row.Def.freezeKey == FreezeStateKeys.Grellix && row.IsForSale);
            if (coat is not null) purchase.Advise(coat);
            var message = state.TemperatureRegen > state.Def.baseTemperatureRegen ? UiConstants.Messages.FREEZE_STAGE
                : coat is not null ? UiConstants.Messages.COAT_HELPS : UiConstants.Messages.FIRE_HELPS;
            world.PublishNextFrame(new UINotificationMessageEventData(message, level, MathF.Max(100 - PercentPerLevel * level, LeastPercent)));
        });
    }

    public override void Dispose() => listening?.End();
}

/// <summary>Warns of cold that will freeze the creature soon, once an evening. Who only runs through needs no fire.</summary>
public sealed class TemperatureColdnessNotificationSystem(World world, ISoundEffectService sounds) : GameSystem
{
    const int None = -1;

    /// <summary>Who stays so long in the worst cold is sent to a fire.</summary>
    const float SecondsOfCrossing = 10;

    /// <summary>In so many seconds at the latest the creature would be stiff.</summary>
    static readonly (float Seconds, string Message)[] warnings =
        [(55, UiConstants.Messages.COLD_BITES), (1400, UiConstants.Messages.COLD_BEGINS)];

    readonly Filter listeners = world.Filter.With<TemperatureListenerMarker>().With<TemperatureComponent>().Build();
    int said = None;
    float inWorst;

    public override void Update(float dt)
    {
        if (!listeners.TryFirst(out var hero)) return;
        var share = hero.Get<TemperatureComponent>().coldDps / hero.Get<TemperatureListenerMarker>().model.TemperatureCapacity.ToFloatUnsafe();
        var warning = 0; // without a lambda: it would allocate each frame
        while (warning < warnings.Length && share <= 1 / warnings[warning].Seconds) warning++;
        inWorst = warning == 0 ? inWorst + dt : 0;
        if (warning == 0 && inWorst < SecondsOfCrossing) warning = 1;
        if (warning == warnings.Length || (said != None && warning >= said)) return;
        said = warning;
        sounds.PlayOneShot(SoundKeys.Wind);
        world.PublishNextFrame(new UINotificationMessageEventData(warnings[warning].Message));
    }
}
