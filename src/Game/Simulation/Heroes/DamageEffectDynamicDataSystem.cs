using System.Numerics;

namespace Grellix.Game;

/// <summary>Lets a number fly off the hero who is hurt visibly. Of several equal blows it says what each took, as the warning did.</summary>
public sealed class DamageEffectDynamicDataSystem(World world, UiDynamicContext context) : GameSystem
{
    const float Scatter = 5;

    readonly EventStream<HeroDamagedEvent> hits = world.Events<HeroDamagedEvent>();
    PlayedUiData<DamageEffectDynamicData>? numbers;
    GatheredNumber gathered;
    Entity hurt;

    /// <summary>Since the last number. 0 each: they weren't equal.</summary>
    (BigDouble Each, int Count) blows;

    public override void Wake() => numbers = new(context, static lifetime => new(lifetime));

    public override void Update(float dt)
    {
        numbers!.RemovePlayed();
        foreach (var hit in hits)
        {
            if (!hit.visualEffect) continue;
            gathered.Add(hit.damage);
            blows = (blows.Count == 0 || hit.damage == blows.Each ? hit.damage : BigDouble.Zero, blows.Count + 1);
            hurt = hit.targetEntityId;
        }

        var whole = gathered.Take(dt);
        if (whole == BigDouble.Zero || !hurt.IsAlive || !hurt.TryGet<PositionComponent>(out var target)) return;
        var data = numbers.Take();
        data.WorldPos = target.position + new Vector3(Chance.InDisc() * Scatter, 0);
        data.Scale = hurt.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
        (data.Damage, data.Blows) = blows.Each >= 1 ? (BigDouble.Ceiling(blows.Each), blows.Count) : (whole, 1);
        blows = default;
        numbers.Play(data);
    }

    public override void Dispose() => numbers?.Dispose();
}
