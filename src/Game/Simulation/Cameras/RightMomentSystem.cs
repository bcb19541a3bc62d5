namespace Grellix.Game;

/// <summary>The one place that says when a page may open by itself. Rows of the update wait for it, nobody else asks.</summary>
public sealed class RightMomentSystem(World world, GameData gameData, HeroRestSystem rest, CalmSystem calm, TutorialsModel tutorials) : GameSystem
{
    const float SecondsAfterStart = 180, SecondsBetween = 600;

    /// <summary>Shorter pauses lie between two presses of a key.</summary>
    const float SecondsOfRest = 1;

    /// <summary>So long after a sale a player looks up, even if he walks on.</summary>
    const float SecondsAfterSale = 2;

    /// <summary>Whoever has just closed a page wants to play.</summary>
    const float SecondsAfterPage = 60;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    BigDouble cargo;
    float pause = SecondsAfterStart, sinceSale = SecondsAfterSale, sincePage = SecondsAfterPage;

    /// <summary>Safe, calm, at home, and on no page: for what he has waited for.</summary>
    public bool IsFree { get; private set; }

    /// <summary>His load isn't full either, and nothing has offered itself for a while.</summary>
    public bool MayOffer { get; private set; }

    /// <summary>Something has offered itself, or has just been closed.</summary>
    public void Offered() => (pause, MayOffer) = (SecondsBetween, false);

    public override void Update(float dt)
    {
        pause = MathF.Max(pause - dt, 0);
        sinceSale += dt;
        sincePage = App.Current.Navigator is { Count: > 1 } ? 0 : sincePage + dt;
        if (!players.TryFirst(out var player)) return;

        var hero = player.Get<HeroComponent>().model;
        if (hero.CurrentCargo < cargo) sinceSale = 0;
        cargo = hero.CurrentCargo;

        var (wasFree, mightOffer) = (IsFree, MayOffer);
        IsFree = rest.IsSafe && calm.HasSettled && (sinceSale < SecondsAfterSale || calm.RestSeconds >= SecondsOfRest)
            && !hero.IsDead && !gameData.IsPlayingGalaxySkirmora && !tutorials.IsAnyTutorialActive && sincePage >= SecondsAfterPage;
        MayOffer = IsFree && pause == 0 && !hero.IsFull;
        if (IsFree && !wasFree || MayOffer && !mightOffer) world.RequestAppUpdateFlow();
    }

    public override void Dispose() => (cargo, sinceSale, sincePage, IsFree, MayOffer) = (default, SecondsAfterSale, SecondsAfterPage, false, false);
}
