/*
 * Adds up the visible hits and, once the sum yields an amount other than zero, plays one number at
 * the hero who was hit last. Wake has to run before Update, which takes its numbers from what Wake
 * creates.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Lets a number fall off the hero who is hurt visibly. It says all that he has lost since the last one.</summary>
public sealed class DamageEffectDynamicDataSystem(World world, UiDynamicContext context) : GameSystem
{
    const float Scatter = 2;

    readonly EventStream<HeroDamagedEvent> hits = world.Events<HeroDamagedEvent>();
    PlayedUiData<DamageEffectDynamicData>? numbers;
    GatheredNumber gathered;
    Entity hurt;

    public override void Wake() => numbers = new(context, static lifetime => new(lifetime));

    public override void Update(float dt)
    {
        numbers!.RemovePlayed();
        foreach (var hit in hits)
        {
            if (!hit.visualEffect) continue;
            gathered.Add(hit.damage);
            // There is one sum for whoever is hit, so the last visible hit decides where it
            // appears.
            hurt = hit.targetEntityId;
        }

        var whole = gathered.Take(dt);
        // What was taken isn't put back if he is gone by now.
        if (whole == BigDouble.Zero || !hurt.IsAlive || !hurt.Has<PositionComponent>()) return;
        var data = numbers.Take();
        (data.Hurt, data.Aside) = (hurt, new Vector3(Chance.InDisc() * Scatter, 0));
        data.Scale = hurt.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        data.Damage = whole;
        numbers.Play(data);
    }

    public override void Dispose() => numbers?.Dispose();
}
