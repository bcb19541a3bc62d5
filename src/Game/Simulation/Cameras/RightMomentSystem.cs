namespace Grellix.Game;

/// <summary>The one place that says when a page may open by itself. Rows of the update wait for it, nobody else asks.</summary>
public sealed class RightMomentSystem(World world, GameData gameData, HeroRestSystem rest, CalmSystem calm, TutorialsModel tutorials) : GameSystem
{
    const float SecondsAfterStart = 180, SecondsBetween = 600;

    /// <summary>Who comes back after some days finds several things that have ended and begun. He sees something of his island between their pages.</summary>
    const float SecondsBetweenPages = 45;

    /// <summary>Shorter pauses lie between two presses of a key.</summary>
    const float SecondsOfRest = 1;

    /// <summary>So long after a sale a player looks up, even if he walks on.</summary>
    const float SecondsAfterSale = 2;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    BigDouble cargo;
    float pause = SecondsAfterStart, sinceSale = SecondsAfterSale, sincePage = SecondsBetweenPages;

    /// <summary>Safe, calm, at home, and on no page: for what he has waited for.</summary>
    public bool IsFree { get; private set; }

    /// <summary>His load isn't full either, and nothing has offered itself for a while.</summary>
    public bool MayOffer { get; private set; }

    /// <summary>Something has opened by itself, or has just been closed.</summary>
    public void Offered() => (pause, sincePage, IsFree, MayOffer) = (SecondsBetween, 0, false, false);

    public override void Update(float dt)
    {
        pause = MathF.Max(pause - dt, 0);
        (sinceSale, sincePage) = (sinceSale + dt, sincePage + dt);
        if (!players.TryFirst(out var player)) return;

        var hero = player.Get<HeroComponent>().model;
        if (hero.CurrentCargo < cargo) sinceSale = 0;
        cargo = hero.CurrentCargo;

        var (wasFree, mightOffer) = (IsFree, MayOffer);
        IsFree = sincePage >= SecondsBetweenPages && rest.IsSafe && calm.HasSettled && (sinceSale < SecondsAfterSale || calm.RestSeconds >= SecondsOfRest)
            && !hero.IsDead && !gameData.IsPlayingGalaxySkirmora && !tutorials.IsAnyTutorialActive && App.Current.Navigator is not { Count: > 1 };
        MayOffer = IsFree && pause == 0 && !hero.IsFull;
        if (IsFree && !wasFree || MayOffer && !mightOffer) world.RequestAppUpdateFlow();
    }

    public override void Dispose() => (cargo, sinceSale, sincePage, IsFree, MayOffer) = (default, SecondsAfterSale, SecondsBetweenPages, false, false);
}
