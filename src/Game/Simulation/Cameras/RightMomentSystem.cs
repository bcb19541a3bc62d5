namespace Grellix.Game;

/// <summary>
/// The one place that says when something may show itself: a page, a chest, a flight of the view. Nothing interrupts a hunt, and a minute lies
/// between two things for which nobody has asked. Nor does anything come between a player and the price that he is about to tap.
/// </summary>
public sealed class RightMomentSystem(
    World world, GameData gameData, HeroRestSystem rest, CalmSystem calm, TutorialsModel tutorials, ConstructionUpgradesNotifierSystem buildings, GuidanceModel guidance, PlayerNavAidSystem arrows)
    : GameSystem
{
    const float SecondsAfterStart = 180, SecondsBetweenOffers = 600, SecondsBetween = 60, SecondsBetweenLessons = 20;

    /// <summary>What he has got is to be enjoyed. Of all that follows from it, one thing comes at once.</summary>
    const float SecondsAfterReward = 30;

    /// <summary>Whoever stops at a price may be about to tap it.</summary>
    const float SecondsAtPrice = 2;

    /// <summary>What needs no pause lets those go first that wait for one.</summary>
    const float SecondsToAppear = 90;

    /// <summary>Shorter pauses lie between two presses of a key.</summary>
    const float SecondsOfRest = 1;

    /// <summary>So long after a sale a player looks up, even if he walks on.</summary>
    const float SecondsAfterSale = 2;

    /// <summary>Whoever has held or chased somebody just now, or carries much home, stops only to aim. If he rests for so long, he has stopped.</summary>
    const float SecondsToStop = 3;

    /// <summary>Whoever has stood so long at a sign without a tap buys nothing there, nor does he take a reward that he has seen for so long.</summary>
    const float SecondsToChoose = 20;

    /// <summary>What was earned waits at most so long for somebody who hunts and buys without a rest. Then it comes with the next sale.</summary>
    const float Patience = 60;

    /// <summary>A new level has so much patience with somebody who hunts all the time, and twice as much while he holds prey.</summary>
    const float PatienceOfLevels = 240;

    /// <summary>What he has tapped may need so long to open.</summary>
    const float SecondsToOpen = 1;

    /// <summary>So soon after a tap the next one may follow.</summary>
    const float SecondsAfterTap = 4;

    /// <summary>A hunt lasts until he has sold what he caught, has stopped at a building, where nothing is left to sell if a helper took it, or has rested for so long.</summary>
    const float SecondsToForget = 15;

    /// <summary>With such a part of what he can carry he is on his way home.</summary>
    const float MuchLoad = 0.8f;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
    readonly Filter signs = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter fog = world.Filter.With<FogAreaCellComponent>().With<PlayerNearbyMarker>().With<FogAreaCanUnlockMarker>().Build();
    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();
    BigDouble cargo;
    float pause = SecondsAfterStart, sinceOffer = SecondsBetweenOffers, sinceSale = SecondsAfterSale, sincePage = SecondsBetween, sinceShown = SecondsBetween, sinceHunt = SecondsToStop, sinceTap = SecondsAfterTap, atSign, sincePause, sinceReturn = SecondsAfterStart, sinceReward = SecondsAfterReward, wait;
    bool isDisturbed, isOut, isClaiming, hasFollowed, hasFlown, couldShow, couldLeadOn;

    /// <summary>He is safe, hunts nobody and has stopped, or reads a page: for rewards, most of which he has just claimed.</summary>
    public bool MayReward { get; private set; } = true;

    /// <summary>Nothing has shown itself for a while either: for what he has earned, but not asked for now.</summary>
    public bool HasPause { get; private set; } = true;

    /// <summary>For a new level. Whoever hunts on and on, while a helper takes his loads, gets it with one of these.</summary>
    public bool MayLevelUp { get; private set; } = true;

    /// <summary>For a flight of which he knows nothing. Whoever has just come back sees one at most.</summary>
    public bool MayFly => HasPause && (HasSettledIn || !hasFlown);

    /// <summary>He hasn't come back to his game just now, and has seen where it goes on.</summary>
    public bool HasSettledIn => sinceReturn >= SecondsAfterStart;

    /// <summary>For what may follow a tap. Then it comes at once, else in a pause.</summary>
    public bool MayShow => MayFly || calm.IsAnswering && !isDisturbed;

    /// <summary>The same for what follows a reward, unless that had a page or a film. If he takes several, it comes after the last one.</summary>
    public bool MayLeadOn => MayFly || calm.IsAnswering && !isDisturbed && !isClaiming && !hasFollowed;

    /// <summary>For what wants a tap of its own: he has a pause, and isn't on his way home, or to where he was shown.</summary>
    public bool MayTeach { get; private set; }

    /// <summary>He has also closed no page lately, and learns nothing: for what he has waited for.</summary>
    public bool IsFree { get; private set; }

    /// <summary>Nothing has offered or introduced itself for a while either, and he is neither out hunting nor on a way that he was shown.</summary>
    public bool MayIntroduce => IsFree && MayTeach && !isOut && sinceOffer >= SecondsBetweenOffers;

    /// <summary>Nor has he just come back to his game.</summary>
    public bool MayOffer { get; private set; }

    /// <summary>For a button, a mark or a line of news. They interrupt nobody, but nothing else may be new at the same time.</summary>
    public bool MayAppear => sinceShown >= SecondsToAppear && sinceReward >= SecondsAfterReward && !Showing.IsViewAway && App.Current.Navigator is not { Count: > 1 };

    /// <summary>Something has offered itself, or has just been closed.</summary>
    public void Offered() => (sinceOffer, pause, MayOffer) = (0, SecondsBetweenOffers, false);

    /// <summary>Something new has come without a page.</summary>
    public void Introduced() => (sinceShown, HasPause, MayLevelUp, MayTeach, IsFree, MayOffer) = (0, false, false, false, false, false);

    /// <summary>The player has taken a reward.</summary>
    /// <param name="secondsToPage">So long its page leaves him to see something else of it.</param>
    public void Rewarded(float secondsToPage = 0)
    {
        (sinceReward, wait, HasPause, MayLevelUp, MayTeach, IsFree, MayOffer) = (0, secondsToPage, false, false, false, false, false);
        if (wait > 0) MayReward = false;
    }

    public override void Update(float dt)
    {
        pause = MathF.Max(pause - dt, 0);
        sinceOffer += dt;
        sinceSale += dt;
        sinceReturn = calm.HasArrived ? sinceReturn + dt : 0;
        hasFlown = calm.HasArrived && (hasFlown || Showing.IsViewAway);
        sincePage = App.Current.Navigator is { Count: > 1 } ? 0 : sincePage + dt;
        sinceShown = Showing.IsViewAway || sincePage == 0 && App.Current.FlowRunners is [AppUpdateFlowRunner, ..] ? 0 : sinceShown + dt;
        wait -= dt;
        sinceReward += dt;
        if (sinceReward >= SecondsAfterReward) hasFollowed = false;
        else if (sinceShown == 0) (hasFollowed, sinceReward) = (true, 0);
        sinceTap = Steering.IsTapped ? 0 : sinceTap + dt;
        if (!players.TryFirst(out var player)) return;

        var hero = player.Get<HeroComponent>().model;
        if (hero.CurrentCargo < cargo) sinceSale = 0; // or a helper has taken it: a pause, too
        cargo = hero.CurrentCargo;
        var isHunting = sincePage > 0 && IsHunting(player);
        sinceHunt = isHunting ? 0 : sinceHunt + dt;
        isOut = isHunting || isOut && !HasJustSold() && calm.RestSeconds < (signs.IsEmpty ? SecondsToForget : SecondsToStop);
        var isInDanger = !rest.IsSafe || !calm.HasArrived || hero.IsDead || gameData.IsPlayingGalaxySkirmora;
        isDisturbed = isHunting || isInDanger;

        var (couldReward, hadPause, couldLevelUp, wasFree, mightIntroduce, mightOffer) = (MayReward, HasPause, MayLevelUp, IsFree, MayIntroduce, MayOffer);
        var (isSold, isBusy, isLearning) = (sinceSale < SecondsAfterSale, sinceHunt < SecondsToStop || hero.CurrentCargo >= hero.CargoSize * MuchLoad, tutorials.IsAnyTutorialActive);
        var hasSold = isSold && sinceHunt >= SecondsOfRest; // whoever hunts on has no pause when a helper takes his load
        var canClaim = guidance.Own is { IsClaim: true };
        var canBuy = !isLearning && (canClaim || CanBuyAtSign() || CanClearFog());
        atSign = canBuy && sinceTap > 0 ? atSign + dt : 0;
        var isChoosing = canBuy && atSign < SecondsToChoose;
        isClaiming = isChoosing && canClaim;
        MayReward = !isDisturbed && wait <= 0 && (hasSold || calm.IsAnswering || (isBusy ? calm.RestSeconds >= SecondsToStop : calm.IsHandFree));
        HasPause = !isDisturbed && sinceTap >= SecondsToOpen && !(isChoosing && sincePause < Patience) && (hasSold || MathF.Min(calm.RestSeconds, sincePage) >= (isBusy ? SecondsToStop : SecondsOfRest))
            && !(canBuy && calm.RestSeconds is > 0 and < SecondsAtPrice) && (isLearning ? sinceShown >= SecondsBetweenLessons : sinceShown >= SecondsBetween && sinceReward >= SecondsAfterReward);
        sincePause = HasPause || sinceReward < SecondsAfterReward ? 0 : sincePause + dt; // whoever takes a reward has a hand free
        var patienceOfLevels = player.Has<HeroIsFishingMarker>() ? 2 * PatienceOfLevels : PatienceOfLevels;
        MayLevelUp = HasPause || !isInDanger && isSold && sincePause >= patienceOfLevels && sinceShown >= SecondsBetween;
        MayTeach = HasPause && !arrows.HasShownWay && hero.CurrentCargo < hero.CargoSize * MuchLoad;
        IsFree = HasPause && !isChoosing && !isLearning && sincePage >= SecondsBetween && sinceTap >= SecondsAfterTap;
        MayOffer = MayIntroduce && pause == 0;
        if (MayReward && !couldReward && !gameData.Drops.IsEmpty || HasPause && !hadPause || MayLevelUp && !couldLevelUp || MayShow && !couldShow || MayLeadOn && !couldLeadOn || IsFree && !wasFree || MayIntroduce && !mightIntroduce || MayOffer && !mightOffer) world.RequestAppUpdateFlow();
        (couldShow, couldLeadOn) = (MayShow, MayLeadOn);
    }

    public override void Dispose() =>
        (cargo, sinceSale, sincePage, sinceShown, sinceHunt, sinceTap, atSign, sincePause, sinceReward, wait, isDisturbed, isOut, isClaiming, hasFollowed, MayReward, HasPause, MayLevelUp, MayTeach, IsFree, MayOffer) =
        (default, SecondsAfterSale, SecondsBetween, SecondsBetween, SecondsToStop, SecondsAfterTap, 0, 0, SecondsAfterReward, 0, false, false, false, false, true, true, true, false, false, false);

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

    bool CanClearFog()
    {
        foreach (var cell in fog)
            if (cell.Get<FogAreaCellComponent>() is var one && one.model.GetCellUnlockAvailability(one.fogAreaCellIdx) == FogAreaCellUnlockAvailabilityType.Available) return true;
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
