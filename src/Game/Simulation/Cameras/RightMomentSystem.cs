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

    /// <summary>Whoever has held or chased somebody just now stops only to aim. If he rests for so long, he has stopped.</summary>
    const float SecondsAfterHunt = 3;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
    BigDouble cargo;
    float pause = SecondsAfterStart, sinceSale = SecondsAfterSale, sincePage = SecondsAfterPage, sinceHunt = SecondsAfterHunt;

    /// <summary>He hunts nobody, and his hand rests: a page that he hasn't asked for takes nothing from him.</summary>
    public bool HasPause { get; private set; } = true;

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
        sinceHunt = IsHunting(player) ? 0 : sinceHunt + dt;
        var hadPause = HasPause;
        HasPause = calm.IsAnswering || (sinceHunt < SecondsAfterHunt ? calm.RestSeconds >= SecondsAfterHunt : calm.IsHandFree);

        var (wasFree, mightOffer) = (IsFree, MayOffer);
        IsFree = rest.IsSafe && calm.HasSettled && (sinceSale < SecondsAfterSale || calm.RestSeconds >= SecondsOfRest)
            && !hero.IsDead && !gameData.IsPlayingGalaxySkirmora && !tutorials.IsAnyTutorialActive && sincePage >= SecondsAfterPage;
        MayOffer = IsFree && pause == 0 && !hero.IsFull;
        if (IsFree && !wasFree || MayOffer && !mightOffer || HasPause && !hadPause && !gameData.Drops.IsEmpty) world.RequestAppUpdateFlow();
    }

    public override void Dispose() =>
        (cargo, sinceSale, sincePage, sinceHunt, HasPause, IsFree, MayOffer) = (default, SecondsAfterSale, SecondsAfterPage, SecondsAfterHunt, true, false, false);

    bool IsHunting(Entity player)
    {
        if (player.Has<HeroIsFishingMarker>()) return true;
        foreach (var unit in fleeing)
            if (unit.Get<UnitInDangerMarker>().dangerHeroEntityId == player) return true;
        return false;
    }
}
