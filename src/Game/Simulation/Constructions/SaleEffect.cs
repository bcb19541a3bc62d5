using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On a building: it is glad of what the player sells to it.</summary>
public sealed class SaleEffect : Script
{
    public Particles? coins;

    /// <summary>Hears the trigger "sold".</summary>
    public Animator? animator;

    readonly EventStream<HeroCargoSoldEventData> sales = World.Default.Events<HeroCargoSoldEventData>();

    protected override void OnFrame()
    {
        foreach (var sale in sales)
        {
            if (!sale.isPlayer || !EntityProvider.TryGetEntity(Object, out var own)) continue;
            if (!own.TryGet<ConstructionComponent>(out var construction) || construction.model.Key != sale.constructionKey) continue;
            coins?.Play();
            animator?.SetTrigger("sold");
        }
    }
}
