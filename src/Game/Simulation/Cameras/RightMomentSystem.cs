namespace Grellix.Game;

/// <summary>
/// The one place that says when something may show itself: a page, a chest, a flight of the view. Nothing interrupts a hunt, and a minute lies
/// between two things for which nobody has asked. Nor does anything come between a player and the price that he is about to tap.
/// </summary>
public sealed class RightMomentSystem(
    World world, GameData gameData, HeroRestSystem rest, CalmSystem calm, TutorialsModel tutorials, ConstructionUpgradesNotifierSystem buildings) : GameSystem
{
    const float SecondsAfterStart = 180, SecondsBetweenOffers = 600, SecondsBetween = 60, SecondsBetweenLessons = 20;

    /// <summary>Shorter pauses lie between two presses of a key.</summary>
    const float SecondsOfRest = 1;

    /// <summary>So long after a sale a player looks up, even if he walks on.</summary>
    const float SecondsAfterSale = 2;

    /// <summary>Whoever has held or chased somebody just now, or carries much home, stops only to aim. If he rests for so long, he has stopped.</summary>
    const float SecondsToStop = 3;

    /// <summary>Whoever has stood so long at a sign without a tap buys nothing there.</summary>
    const float SecondsToChoose = 20;

    /// <summary>What was earned waits at most so long for somebody who hunts and buys without a rest. Then it comes with the next sale.</summary>
    const float Patience = 60;

    /// <summary>So soon after a tap the next one may follow.</summary>
    const float SecondsAfterTap = 4;

    /// <summary>A hunt lasts until he has sold what he caught, has stopped at a building, where nothing is left to sell if a helper took it, or has rested for so long.</summary>
    const float SecondsToForget = 15;

    /// <summary>With such a part of what he can carry he is on his way home.</summary>
    const float MuchLoad = 0.8f;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
    readonly Filter signs = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();
    BigDouble cargo;
    float pause = SecondsAfterStart, sinceOffer = SecondsBetweenOffers, sinceSale = SecondsAfterSale, sincePage = SecondsBetween, sinceShown = SecondsBetween, sinceHunt = SecondsToStop, sinceTap = SecondsAfterTap, atSign, sincePause;
    bool isDisturbed, isOut, couldShow;

    /// <summary>He is safe, hunts nobody and has stopped, or reads a page: for rewards, most of which he has just claimed.</summary>
    public bool MayReward { get; private set; } = true;

    /// <summary>Nothing has shown itself for a while either: for what he has earned, but not asked for now.</summary>
    public bool HasPause { get; private set; } = true;

    /// <summary>For what may follow a tap. Then it comes at once, else in a pause.</summary>
    public bool MayShow => HasPause || calm.IsAnswering && !isDisturbed;

    /// <summary>He has also closed no page lately, and learns nothing: for what he has waited for.</summary>
    public bool IsFree { get; private set; }

    /// <summary>Nothing has offered or introduced itself for a while either, and he isn't out hunting.</summary>
    public bool MayIntroduce => IsFree && !isOut && sinceOffer >= SecondsBetweenOffers;

    /// <summary>Nor has he just come back to his game.</summary>
    public bool MayOffer { get; private set; }

    /// <summary>Something has offered itself, or has just been closed.</summary>
    public void Offered() => (sinceOffer, pause, MayOffer) = (0, SecondsBetweenOffers, false);

    public override void Update(float dt)
    {
        pause = MathF.Max(pause - dt, 0);
        sinceOffer += dt;
        sinceSale += dt;
        sincePage = App.Current.Navigator is { Count: > 1 } ? 0 : sincePage + dt;
        sinceShown = Showing.IsViewAway || sincePage == 0 && App.Current.FlowRunners is [AppUpdateFlowRunner, ..] ? 0 : sinceShown + dt;
        sinceTap = Steering.IsTapped ? 0 : sinceTap + dt;
        if (!players.TryFirst(out var player)) return;

        var hero = player.Get<HeroComponent>().model;
        if (hero.CurrentCargo < cargo) sinceSale = 0; // or a helper has taken it: a pause, too
        cargo = hero.CurrentCargo;
        var isHunting = sincePage > 0 && IsHunting(player);
        sinceHunt = isHunting ? 0 : sinceHunt + dt;
        isOut = isHunting || isOut && !HasJustSold() && signs.IsEmpty && calm.RestSeconds < SecondsToForget;
        isDisturbed = isHunting || !rest.IsSafe || !calm.HasArrived || hero.IsDead || gameData.IsPlayingGalaxySkirmora;

        var (couldReward, hadPause, wasFree, mightIntroduce, mightOffer) = (MayReward, HasPause, IsFree, MayIntroduce, MayOffer);
        var (hasSold, isBusy, isLearning) = (sinceSale < SecondsAfterSale, sinceHunt < SecondsToStop || hero.CurrentCargo >= hero.CargoSize * MuchLoad, tutorials.IsAnyTutorialActive);
        var canBuy = !isLearning && CanBuyAtSign();
        atSign = canBuy && sinceTap > 0 ? atSign + dt : 0;
        var isChoosing = canBuy && atSign < SecondsToChoose;
        MayReward = !isDisturbed && (hasSold || calm.IsAnswering || (isBusy ? calm.RestSeconds >= SecondsToStop : calm.IsHandFree));
        HasPause = !isDisturbed && !(isChoosing && sincePause < Patience) && (hasSold || MathF.Min(calm.RestSeconds, sincePage) >= (isBusy ? SecondsToStop : SecondsOfRest))
            && sinceShown >= (isLearning ? SecondsBetweenLessons : SecondsBetween);
        sincePause = HasPause ? 0 : sincePause + dt;
        IsFree = HasPause && !isChoosing && !isLearning && sincePage >= SecondsBetween && sinceTap >= SecondsAfterTap;
        MayOffer = MayIntroduce && pause == 0 && hero.CurrentCargo < hero.CargoSize * MuchLoad;
        if (MayReward && !couldReward && !gameData.Drops.IsEmpty || HasPause && !hadPause || MayShow && !couldShow || IsFree && !wasFree || MayIntroduce && !mightIntroduce || MayOffer && !mightOffer) world.RequestAppUpdateFlow();
        couldShow = MayShow;
    }

    public override void Dispose() =>
        (cargo, sinceSale, sincePage, sinceShown, sinceHunt, sinceTap, atSign, sincePause, isDisturbed, isOut, MayReward, HasPause, IsFree, MayOffer) =
        (default, SecondsAfterSale, SecondsBetween, SecondsBetween, SecondsToStop, SecondsAfterTap, 0, 0, false, false, true, true, false, false);

    /// <summary>A helper that takes the load doesn't end the hunt.</summary>
    bool HasJustSold()
    {
        foreach (var sale in sales)
            if (sale.isPlayer) return true;
        return false;
    }

    bool CanBuyAtSign()
    {
        foreach (var building in signs)
            if (buildings.HasSomethingToDo(building.Get<ConstructionComponent>().labelModel)) return true;
        return false;
    }

    /// <summary>Whoever stands still chases nobody, even if somebody flees from him.</summary>
    bool IsHunting(Entity player)
    {
        if (player.Has<HeroIsFishingMarker>()) return true;
        if (calm.RestSeconds >= SecondsToStop) return false;
        foreach (var unit in fleeing)
            if (unit.Get<UnitInDangerMarker>().dangerHeroEntityId == player) return true;
        return false;
    }
}
