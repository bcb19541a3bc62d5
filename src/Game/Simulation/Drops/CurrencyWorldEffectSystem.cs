/*
 * Turns each spawn request into a few pooled tokens that fly from the player's hero to the
 * buildings selling the request's currency. Every request carries a held amount that this system
 * must dispose. That happens when its last token lands, at once if none can fly, or in Dispose if
 * the system ends while tokens are in the air.
 */
using System.Numerics;

namespace Grellix.Game;

/// <summary>Where the tokens of a currency jump to that is sold at this building.</summary>
public struct WorldCurrencyEffectTargetComponent
{
    public Transform target;
}

public sealed class WorldCurrencyEffectTargetProvider : EntityProvider<WorldCurrencyEffectTargetComponent>
{
    /// <summary>
    /// A target set beforehand is kept; otherwise the tokens land at the provider's own transform.
    /// </summary>
    protected override void OnCreated() => component.target ??= Transform;
}

/// <summary>Lets a few tokens jump from the creature into the building that their currency belongs to. With the last one the counter rises.</summary>
public sealed class CurrencyWorldEffectSystem(World world, CurrenciesModel currencies, TemplateCache templates) : GameSystem
{
    const int MostTokens = 5;
    const float Spread = 5, Height = 20, Seconds = 0.8f, SecondsBetweenTokens = 0.12f;

    /// <summary>In metres a second: from far away they are seen to fly off.</summary>
    const float Fastest = 90;

    readonly Filter targets = world.Filter.With<ConstructionComponent>().With<WorldCurrencyEffectTargetComponent>().Build();
    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly EventStream<SpawnWorldCurrencyEffectRequestedEvent> requests = world.Events<SpawnWorldCurrencyEffectRequestedEvent>();
    /// <summary>
    /// Held amounts with tokens still in the air, kept so that Dispose can reach them.
    /// </summary>
    readonly List<DelayedCurrencyVisualization> flying = [];

    public override void Update(float dt)
    {
        foreach (var request in requests) Spawn(request.held);
    }

    public override void Dispose()
    {
        foreach (var held in flying) held.Dispose();
        flying.Clear();
    }

    void Spawn(DelayedCurrencyVisualization held)
    {
        var currency = currencies.Get(held.Key);
        // The cast cuts off fractions: 3.7 gives three tokens, 1000 gives five, and 0.4 gives
        // none, so that amount is released without a flight.
        var count = (int)Math.Min(held.Amount.ToFloatUnsafe(), MostTokens);
        // Shared by the landing callbacks and counted over all matching buildings: two buildings
        // with three tokens each make six landings to wait for.
        var left = 0;
        if (players.TryFirst(out var player) && templates.TryGet(currency.WorldEffectTemplate!, out var template))
            foreach (var entity in targets)
            {
                if (entity.Get<ConstructionComponent>().model.Key != currency.SaleConstruction) continue;
                for (var i = 0; i < count; i++, left++)
                    Jump(template, player.Get<HeroComponent>().position, entity.Get<WorldCurrencyEffectTargetComponent>().target.Position, i * SecondsBetweenTokens);
            }

        if (left == 0) held.Dispose();
        else flying.Add(held);

        void Jump(Template token, Vector3 from, Vector3 to, float delay)
        {
            var instance = SceneObjectPool.Instantiate(token, from + Chance.InSphere() * Spread, Quaternion.Identity);
            // Short ways take 0.8 seconds; beyond 72 metres the speed limit decides, so 180 metres
            // take 2 seconds.
            instance.Transform.JumpTo(to, Height, 1, MathF.Max(Seconds, Vector3.Distance(from, to) / Fastest)).With(Curves.Linear).After(delay).OnCompleted(() =>
            {
                SceneObjectPool.Destroy(instance);
                if (--left > 0) return;
                flying.Remove(held);
                held.Dispose();
            });
        }
    }
}
