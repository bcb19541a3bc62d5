using System.Numerics;

namespace Grellix.Game;

/// <summary>Lets a number fly off each hero who is hurt visibly.</summary>
public sealed class DamageEffectDynamicDataSystem(World world, UiDynamicContext context) : GameSystem
{
    const float Scatter = 5;

    readonly EventStream<HeroDamagedEvent> hits = world.Events<HeroDamagedEvent>();
    PlayedUiData<DamageEffectDynamicData>? numbers;

    public override void Wake() => numbers = new(context, static lifetime => new(lifetime));

    public override void Update(float dt)
    {
        numbers!.RemovePlayed();
        foreach (var hit in hits)
        {
            if (!hit.visualEffect || !hit.targetEntityId.IsAlive || !hit.targetEntityId.TryGet<PositionComponent>(out var target)) continue;
            var data = numbers.Take();
            data.WorldPos = target.position + new Vector3(Chance.InDisc() * Scatter, 0);
            data.Scale = hit.targetEntityId.TryGet<ScaleComponent>(out var own) ? own.scale : 1;
            data.Damage = hit.damage;
            numbers.Play(data);
        }
    }

    public override void Dispose() => numbers?.Dispose();
}
