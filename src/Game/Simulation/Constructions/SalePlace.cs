using System.Numerics;
using Grellix.Engine.Shapes;

namespace Grellix.Game;

/// <summary>On a building: shows how near one has to come to sell there, and is glad of what the player brings.</summary>
[OncePerObject]
public sealed class SalePlace : Script
{
    /// <summary>By so much of the reach. What counts is where the creature's middle is, but players go by its tentacles, which are there earlier.</summary>
    const float DrawnShare = 0.52f;

    /// <summary>1 wide. It is scaled to the building's reach.</summary>
    public Transform? area;

    /// <summary>They fly when <see cref="coinsOf"/> was sold. Who brings other things gets no coins.</summary>
    public Particles? coins;
    public string coinsOf = "";

    /// <summary>Is there while the player can carry no more.</summary>
    public SceneObject? call;

    /// <summary>Hears the trigger "sold".</summary>
    public Animator? animator;

    readonly Filter players = World.Default.Filter.With<PlayerHeroMarker>().With<HeroComponent>().Build();
    readonly EventStream<HeroCargoSoldEventData> sales = World.Default.Events<HeroCargoSoldEventData>();

    protected override void OnFrame()
    {
        if (!EntityProvider.TryGetEntity(Object, out var own) || !own.TryGet<ConstructionComponent>(out var construction)) return;
        if (area is not null) area.LocalScale = new Vector3(2 * DrawnShare * GroundBeside.ReachOf(own) / (own.TryGet<ScaleComponent>(out var scaled) ? scaled.scale : 1));
        call?.Active = IsPlayerFull();

        foreach (var sale in sales)
        {
            if (!sale.isPlayer || construction.model.Key != sale.constructionKey) continue;
            if (sale.cargo.ContainsKey(coinsOf)) coins?.Play();
            animator?.SetTrigger("sold");
        }
    }

    bool IsPlayerFull()
    {
        foreach (var player in players)
            if (player.Get<HeroComponent>().model.IsFull) return true;
        return false;
    }
}
