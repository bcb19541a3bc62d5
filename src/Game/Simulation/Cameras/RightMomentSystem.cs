using System.Numerics;
using ElementLayer = Grellix.Engine.Templates.ElementLayer;

namespace Grellix.Game;

/// <summary>
/// The one place that says when something may show itself: a page, a chest, a flight of the view. Nothing interrupts a hunt, and a minute lies
/// between two things for which nobody has asked. Nor does anything come between a player and the price to which he walks, or that he is about to tap.
/// </summary>
public sealed class RightMomentSystem(
    World world, GameData gameData, HeroRestSystem rest, CalmSystem calm, TutorialsModel tutorials, ConstructionUpgradesNotifierSystem buildings, GuidanceModel guidance, PlayerNavAidSystem arrows, ConstructionsModel constructions, HeroesModel heroes)
    : GameSystem
{
    /// <summary>Of the game, and of a coming back to it.</summary>
    const float SecondsAfterStart = 180;

    /// <summary>So long whoever has come back has <see cref="SecondsToSettle"/> between two things for which he hasn't asked.</summary>
    const float SecondsOfReturn = 600;

    const float SecondsBetweenOffers = 600, SecondsBetween = 60, SecondsBetweenLessons = 20;

    /// <summary>So long a player has something of a new kind to himself, such as cards, a feast or the kettle.</summary>
    const float SecondsToLearn = 600;

    /// <summary>Between two things for which whoever has just come back hasn't asked.</summary>
    const float SecondsToSettle = 300;

    /// <summary>So long he has what he has come upon by himself: a building that he has opened, the first money of a kind, or a button whose page he has just read.</summary>
    const float SecondsToTry = 150;

    /// <summary>So long after that nothing of a new kind comes: he can do without it, and where buildings open one after another he has enough to learn.</summary>
    const float SecondsToGetUsed = 240;

    /// <summary>What he has got is to be enjoyed. Of all that follows from it, one thing comes at once.</summary>
    const float SecondsAfterReward = 30;

    /// <summary>So long a new building, or its new look, takes to rise. Then its reward comes, as long as it still answers the tap that has paid for it.</summary>
    const float SecondsToAdmire = 2;

    /// <summary>Between two things that are said, so that the player can play.</summary>
    const float SecondsBetweenWords = 30;

    /// <summary>By then most lines have been read.</summary>
    const float SecondsToRead = 2.7f;

    /// <summary>Words that help with what he does leave the ones before so much time.</summary>
    const float SecondsToAnswer = 6;

    /// <summary>So long he has to follow what he has just read of a fight.</summary>
    const float SecondsToFollow = 12;

    /// <summary>What he has got stands there for so long.</summary>
    const float SecondsToReadReward = 4.6f;

    /// <summary>What needs no pause lets those go first that wait for one.</summary>
    const float SecondsToAppear = 90, LongWithoutNews = 150;

    /// <summary>Shorter pauses lie between two presses of a key.</summary>
    const float SecondsOfRest = 1;

    /// <summary>Whoever is out hunting, or carries much home, stops only to aim. If he rests for so long, he has stopped.</summary>
    const float SecondsToStop = 3;

    /// <summary>Whoever has stood so long at a sign without a tap buys nothing there, nor does he take a reward that he has seen for so long.</summary>
    const float SecondsToChoose = 20;

    /// <summary>Whoever hunts and buys for so long without having stopped gets what he has earned as soon as he rests after a sale.</summary>
    const float Patience = 60;

    /// <summary>So long after a sale a player looks up.</summary>
    const float SecondsToLookUp = 5;

    /// <summary>So soon after a tap the next one may follow.</summary>
    const float SecondsAfterTap = 4;

    /// <summary>Whoever has closed a page wants to go on. By then he has, if no film answers just that tap.</summary>
    const float SecondsAfterPage = 3;

    /// <summary>The tap that closes a page may come so long before that.</summary>
    const float SecondsToClose = 0.5f;

    /// <summary>By then he has gone on, if he wants to.</summary>
    const float SecondsToGoOn = 1.5f;

    /// <summary>A hunt lasts until he has sold what he caught, has stopped at a building, where nothing is left to sell if a helper took it, or has rested for so long.</summary>
    const float SecondsToForget = 15;

    /// <summary>So near a rare animal that he has tired is still his.</summary>
    const float NearPrize = 45;

    /// <summary>With such a part of what he can carry he is on his way home.</summary>
    const float MuchLoad = 0.8f;

    /// <summary>From here on he is about to pay where the line leads him.</summary>
    const float NearPrice = 60;

    readonly Filter players = world.Filter.With<HeroComponent>().With<PlayerHeroMarker>().Build();
    readonly Filter fleeing = world.Filter.With<UnitInDangerMarker>().With<UnitFsmStates.Escaping>().Build();
    readonly Filter near = world.Filter.With<UnitComponent>().With<PlayerNearbyMarker>().Build();
    readonly Filter signs = world.Filter.With<ConstructionComponent>().With<OpenSignMarker>().Build();
    readonly Filter fog = world.Filter.With<FogAreaCellComponent>().With<PlayerNearbyMarker>().With<FogAreaCanUnlockMarker>().Build();
    readonly EventStream<HeroCargoSoldEventData> sales = world.Events<HeroCargoSoldEventData>();
    readonly EventStream<ConstructionUpgradedEvent> purchases = world.Events<ConstructionUpgradedEvent>();
    readonly EventStream<OnPurchaseSuccessEventData> goods = world.Events<OnPurchaseSuccessEventData>();

    // Seconds since then. All of them begin as if it were long ago.
    float sinceSale = SecondsToLookUp, sincePage = SecondsBetween, sinceShown = SecondsBetween, sinceHunt = SecondsToStop,
        sinceTap = SecondsAfterTap, sinceReward = SecondsAfterReward, sinceGain = SecondsBetween, sinceBuilt = SecondsAfterReward,
        sinceUnlocked = SecondsToAppear, sinceReturn = SecondsAfterStart, sinceWords = SecondsBetweenWords;

    /// <summary>Until something else that is new may come, and until that may take some time to learn.</summary>
    float untilNew, untilNextKind;

    float sinceRest, atSign, atReward, untilReward, untilRead, untilAdmired, untilAdvice, untilOffer = SecondsAfterStart;

    /// <summary>When the page came that lies there.</summary>
    double openedAt;

    BigDouble cargo;
    IReadOnlyList<string> claimed = [];
    bool isInDanger, isHunting, isOut, isLoaded, isLearning, canClaim, canBuy, hasSold;

    /// <summary>Of <see cref="FindStartingMoments"/>, in the last frame.</summary>
    int allowed;

    string lastKind = "", bought = "";

    /// <summary>For rewards, most of which he has just claimed: he is safe, and has tapped for it, or is out for nobody, is about to buy nothing and has let go, or reads a page.</summary>
    public bool MayReward => !isInDanger && MathF.Max(untilReward, untilAdmired) <= 0 && (IsAnswered || !isHunting && (HasWaited || sincePage == 0 || HasStopped && !isOut && !IsBuying));

    /// <summary>No page lies there, or he has claimed something on it: for rewards of what he did before he opened it.</summary>
    public bool MayCover => App.Current.Navigator is not { Count: > 1 } || Showing.IsViewAway || calm.IsAnswering && calm.AnsweredAt >= openedAt;

    /// <summary>Nothing has shown itself for a while either, and he is about to buy nothing: for what he has earned, but not asked for now.</summary>
    public bool HasPause => HasGoneOn && !IsDisturbed && IsQuiet && (IsResting || HasWaited);

    /// <summary>For a flight of the view: not just after a tap, nor before the next one.</summary>
    public bool MayFly => HasPause && !IsInMenu && HasLeftPage && sinceUnlocked >= SecondsBetween && !IsChoosing && untilRead <= 0 && sinceTap >= SecondsAfterTap && !IsOnPrice;

    /// <summary>For the film of what he has just done with a tap. It comes soon, unless he goes on, else in a pause. It closes no page on which he buys or claims, and takes him from no price.</summary>
    public bool MayShow => MayFly || !IsInMenu && !IsAtPrice && IsAnswered && HasLeftPage && !IsDisturbed && untilRead <= 0 && sinceWords >= SecondsToRead && MathF.Min(calm.RestSeconds, sinceTap) >= SecondsToGoOn && !IsOnPrice;

    /// <summary>For the film of what he has bought, once he buys nothing more: it answers that tap, or he is out for nobody.</summary>
    public bool MayShowBought => calm.IsAnswering || !isOut;

    /// <summary>For what a sale has brought just now. The seller still stands there, and is about to buy nothing. Whoever is out while a helper takes his load has sold nothing.</summary>
    public bool MayShowEarned => MayShow || !IsInMenu && HasLeftPage && sinceSale < SecondsToLookUp && !isOut && !IsDisturbed && !IsChoosing && untilRead <= 0 && sinceWords >= SecondsToRead && Rest >= SecondsToGoOn && !IsOnPrice;

    /// <summary>For a gate that has opened: all that comes next lies behind it, so nobody waits a whole minute for that. Nor for what was built for hours.</summary>
    public bool MayShowGate => MayFly || !IsInMenu && HasLeftPage && HasGoneOn && !IsDisturbed && IsResting && sinceShown >= SecondsBetweenLessons && sinceWords >= SecondsToAnswer
        && sinceReward >= SecondsAfterReward && MathF.Max(untilRead, untilReward) <= 0 && sinceTap >= SecondsAfterTap && !IsOnPrice;

    /// <summary>For the new way that a quest has opened. It comes at once if that was just handed in.</summary>
    public bool MayShowWayOf(string quest) => MayFly || MayShow && claimed.Contains(quest);

    /// <summary>He has also closed no page lately, and learns nothing: for what he has waited for.</summary>
    public bool IsFree => HasPause && !IsChoosing && !isLearning && sinceBuilt >= SecondsAfterReward && sincePage >= SecondsBetween && sinceTap >= SecondsAfterTap;

    /// <summary>For a page of which he knows nothing. Nothing has offered or introduced itself for a while either, he has neither bought a building nor come back just now, stands for more than a look around, and is neither out hunting nor on a way that he was shown.</summary>
    public bool MayExplain => IsFree && !arrows.HasShownWay && !isLoaded && !isOut && untilOffer <= 0 && sinceGain >= SecondsBetween && (Rest >= SecondsToStop || HasWaited);

    /// <summary>He has just sold something, too: whoever merely stands still may look for his way.</summary>
    public bool MayIntroduce => MayExplain && sinceSale < SecondsToLookUp;

    /// <summary>For a page that sells something. He has just bought in the shop, has closed its pages and hasn't gone on. All others find its button: whoever merely stands may be reading.</summary>
    public bool MayOffer => bought.Length > 0 && !IsDisturbed && !isLearning && untilOffer <= 0 && Rest >= SecondsToGoOn;

    /// <summary>What he has just bought in the shop. Nobody offers him the same right after that: he would have got more for his money, or has enough of it.</summary>
    public string Bought => bought;

    /// <summary>For a button, a mark or a line of news. They wait until he is back from a hunt and has looked at what he has built, and nothing else may be new at the same time.</summary>
    public bool MayAppear => IsAtEase && sinceBuilt >= SecondsAfterReward && MayTell;

    /// <summary>For a line of news that can't wait until a hunt is over.</summary>
    public bool MayTell => HasGoneOn && HasBeenQuiet(SecondsToAppear) && !IsHinting && sinceUnlocked >= SecondsToAppear && sinceWords >= SecondsBetweenWords && sinceReward >= SecondsAfterReward
        && !Showing.IsViewAway && !gameData.IsPlayingGalaxySkirmora && App.Current.Navigator is not { Count: > 1 };

    /// <summary>For a hint, and whatever else is worth a line only if nothing has been said lately.</summary>
    public bool MaySpeak => MathF.Min(sinceWords, sinceShown) >= SecondsBetweenWords && !IsHinting;

    /// <summary>For what somebody lacks who tries in vain just now, and has never heard it. He has read what was there before.</summary>
    public bool MayAnswer => sinceWords >= SecondsToAnswer && !IsHinting && !Showing.IsViewAway;

    /// <summary>For the next advice on a fight: he has had time to follow the last one, or has left those of whom it spoke.</summary>
    public bool MayAdvise => untilAdvice <= 0;

    /// <summary>He hunts or fights, or did so just now: what isn't about that can wait.</summary>
    public bool IsBusy => !rest.IsSafe || sinceHunt < SecondsOfRest;

    /// <summary>For a word over his head that is true only now. What was there before has been read.</summary>
    public bool MayHint => sinceWords >= SecondsToRead && !IsHinting && !Showing.IsViewAway;

    /// <summary>For a rare animal, which doesn't stay for long. No page hides the line that names it, and he has read what was there before.</summary>
    public bool MayCall => calm.HasSettled && MathF.Min(sinceWords, sinceShown) >= SecondsBetweenLessons && MathF.Min(sinceReward, sincePage) >= SecondsToRead && !Showing.IsViewAway;

    /// <summary>For the line that names a button of the tutorial. It covers nothing and asks for nothing, so it needs no long pause.</summary>
    public bool MayName => HasGoneOn && !IsDisturbed && HasStopped && sinceShown >= SecondsBetween && sinceWords >= SecondsToAnswer
        && MathF.Min(sinceReward, sincePage) >= SecondsToRead && !Showing.IsViewAway;

    /// <summary>Whoever was away has looked around and brought home his first load. Who doesn't isn't waited for any longer.</summary>
    bool HasGoneOn => calm.HasSettled && !IsJustBack;

    /// <summary>Until then he sees only where he was going: feasts and marks on buttons wait.</summary>
    public bool IsJustBack => calm.WasAway && !hasSold && sinceReturn < SecondsAfterStart;

    /// <summary>The next tap may follow: a film would swallow it.</summary>
    public bool HasJustTapped => sinceTap < SecondsToGoOn;

    /// <summary>The mouse lies on a button that costs something. He is about to tap it.</summary>
    static bool IsOnPrice
    {
        get
        {
            for (var i = ScreenLayers.All.Count - 1; i >= 0; i--)
                if (ScreenLayers.All[i] is ElementLayer layer && layer.Takes(Input.MousePosition)) return layer.Root.FindButton(Input.MousePosition) is { pays: true, disabled.Value: false };
            return false;
        }
    }

    /// <summary>He stands at a building where he can buy something, and hasn't stood there for long without a tap.</summary>
    public bool IsAtPrice { get; private set; }

    /// <summary>On the island or its Steps. Elsewhere the land itself is what he has to learn: what has nothing to do with it waits until he comes home.</summary>
    public bool IsAtHome => heroes.LocationPlayerOrNone is { } player && Lands.OfGoal(Lands.At(player.Position, player.Def.location)) == Lands.Home;

    /// <summary>He hunts, or is about to go on with it: nobody offers him anything then.</summary>
    public bool IsOut => isOut;

    /// <summary>The player reads over his head what keeps a herd away. It goes as soon as he runs, so nothing waits for long.</summary>
    bool IsHinting => world.System<WaryHerdSystem>() is { IsTelling: true };

    bool IsDisturbed => isHunting || isInDanger;

    /// <summary>He chooses there, and a film would take it away.</summary>
    static bool IsInMenu => MainMenuWidget.GlobalKey.Current is { IsMenuOpen: true };

    /// <summary>Or he hunts on and on, nothing has been new for long, and just now he stands. That a helper takes his load is no pause.</summary>
    bool IsAtEase => !IsDisturbed && (!isOut || MathF.Min(sinceShown, sinceUnlocked) >= LongWithoutNews && HasStopped);

    /// <summary>Not just now, unless he has tapped there for what comes.</summary>
    bool HasLeftPage => sincePage >= SecondsAfterPage || sincePage > 0 && calm.IsAnswering && Clock.Time < calm.AnsweredAt + sincePage + SecondsToClose;

    bool IsChoosing => canClaim && atReward < SecondsToChoose || IsBuying;

    bool IsBuying => canBuy && atSign < SecondsToChoose;

    /// <summary>So long he has neither steered nor tapped nor read.</summary>
    float Rest => MathF.Min(calm.RestSeconds, MathF.Min(sinceTap, sincePage));

    bool IsAnswered => calm is { IsAnswering: true, IsHandFree: true };

    bool HasStopped => MathF.Min(Rest, sinceHunt) >= (isOut || isLoaded ? SecondsToStop : SecondsOfRest);

    /// <summary>He has stopped, and is about to buy nothing.</summary>
    bool IsResting => HasStopped && !IsChoosing;

    bool IsQuiet => isLearning || HasWaited ? HasBeenQuiet(SecondsBetweenLessons) : HasBeenQuiet(SecondsBetween) && sinceReward >= SecondsAfterReward && sinceWords >= SecondsBetweenWords;

    bool HasBeenQuiet(float seconds) => sinceShown >= (calm.WasAway && sinceReturn < SecondsOfReturn ? SecondsToSettle : seconds);

    /// <summary>Whoever hunts on has no pause when a helper takes his load.</summary>
    bool HasWaited => sinceRest >= Patience && sinceSale < SecondsToLookUp && MathF.Min(Rest, sinceHunt) >= SecondsOfRest;

    /// <summary>Something has offered itself, or has just been closed.</summary>
    public void Offered() => (untilOffer, sinceShown) = (SecondsBetweenOffers, 0);

    /// <summary>The player reads a line.</summary>
    public void Spoke() => sinceWords = 0;

    /// <summary>The player reads how to fight.</summary>
    public void Advised() => untilAdvice = SecondsToFollow;

    /// <summary>The player reads what he has got. The flight that answers his tap follows that.</summary>
    public void SpokeOfReward()
    {
        (sinceWords, untilRead) = (0, SecondsToReadReward);
        if (calm.IsAnswering) calm.Answer(SecondsToReadReward);
    }

    /// <summary>Nothing of another new kind has been introduced lately.</summary>
    /// <param name="kind">What he is to meet: the button, event or building.</param>
    /// <param name="isSoon">He holds what it takes, and wonders what that is for, or sees at a glance what it is.</param>
    public bool MayTeach(string kind, bool isSoon = false) => (isSoon ? untilNew : untilNextKind) <= 0 || kind == lastKind;

    /// <summary>He has met it just now.</summary>
    public void Taught(string kind)
    {
        lastKind = kind;
        Found();
    }

    /// <summary>He has come upon something new by himself, such as another land and its money.</summary>
    public void Found() => (untilNew, untilNextKind) = (SecondsToTry, SecondsToLearn);

    /// <summary>The same of something smaller.</summary>
    public void Met() => (untilNew, untilNextKind) = (SecondsToTry, MathF.Max(untilNextKind, SecondsToGetUsed));

    /// <summary>Something new has come without a page. He has it to himself, too.</summary>
    public void Introduced()
    {
        sinceShown = 0;
        Met();
    }

    /// <summary>What he has just done has brought a button. No other one comes now, but all that he has earned does.</summary>
    public void Unlocked() => sinceUnlocked = 0;

    /// <summary>The player has bought a level of a building.</summary>
    public void Built() => (untilAdmired, sinceBuilt) = (SecondsToAdmire, 0);

    /// <summary>The player has taken a reward.</summary>
    /// <param name="quests">Of these. Else its page has closed.</param>
    /// <param name="secondsToPage">So long its page leaves him to see something else of it.</param>
    public void Rewarded(IReadOnlyList<string>? quests = null, float secondsToPage = 0) => (claimed, sinceReward, untilReward) = (quests ?? claimed, 0, secondsToPage);

    public override void Update(float dt)
    {
        sinceSale += dt;
        sinceUnlocked = gameData.IsPlayingGalaxySkirmora ? 0 : sinceUnlocked + dt; // whoever is home from a planet has enough to look at
        sinceWords += dt;
        sinceReward += dt;
        untilReward -= dt;
        untilRead -= dt;
        untilAdvice = world.System<PlayerHealthUiDynamicDataSystem>() is { IsNearFighters: true } ? untilAdvice - dt : 0;
        untilOffer -= dt;
        untilNew -= dt;
        untilNextKind -= dt;
        sinceReturn = calm.HasArrived ? sinceReturn + dt : 0;
        hasSold &= calm.HasArrived;
        if (sincePage > 0) openedAt = Clock.Time;
        sincePage = App.Current.Navigator is { Count: > 1 } ? 0 : sincePage + dt;
        if (sincePage > 0) untilAdmired -= dt;
        sinceBuilt += dt;
        sinceShown = Showing.IsViewAway || sincePage == 0 && App.Current.FlowRunners is [AppUpdateFlowRunner, ..] ? 0 : sinceShown + dt;
        sinceTap = Steering.IsTapped ? 0 : sinceTap + dt;
        if (!calm.HasArrived) untilOffer = MathF.Max(untilOffer, SecondsAfterStart);
        sinceGain = !purchases.IsEmpty || sinceReward < SecondsAfterReward ? 0 : sinceGain + dt;
        foreach (var purchase in purchases)
            if (constructions.TryGet(purchase.constructionKey, out var building) && building.Lvl == 1) Met();
        bought = calm.RestSeconds > 0 ? FindPurchase() ?? bought : "";
        if (!players.TryFirst(out var player)) return;

        var hero = player.Get<HeroComponent>().model;
        if (hero.CurrentCargo < cargo) (sinceSale, hasSold) = (0, calm.HasArrived); // or a helper has taken it
        cargo = hero.CurrentCargo;
        isLoaded = cargo >= hero.CargoSize * MuchLoad;
        isHunting = sincePage > 0 && calm.RestSeconds < SecondsToForget && (IsHunting(player) || IsAfterPrize(player.Get<HeroComponent>())); // curious ones come to whoever rests
        sinceHunt = isHunting ? 0 : sinceHunt + dt;
        isOut = isHunting || isOut && !HasJustSold() && calm.RestSeconds < (signs.IsEmpty ? SecondsToForget : SecondsToStop);
        isInDanger = !rest.IsSafe || !calm.HasArrived || hero.IsDead || gameData.IsPlayingGalaxySkirmora || world.System<GiantAdviceSystem>() is { Boss: not null } || world.System<UnitJumpingToHeroStateSystem>() is { IsAnyBowing: true };
        isLearning = tutorials.IsAnyTutorialActive;
        canClaim = !isLearning && guidance.Own is { IsClaim: true };
        var isAtPrice = !isLearning && CanBuyAtSign();
        canBuy = isAtPrice || !isLearning && (CanClearFog() || IsComingToPay(hero.Position));
        atSign = canBuy && sinceTap > 0 && calm.RestSeconds > 0 ? atSign + dt : 0;
        IsAtPrice = isAtPrice && atSign < SecondsToChoose;
        atReward = canClaim && sinceTap > 0 ? atReward + dt : 0;
        sinceRest = IsResting || sincePage == 0 ? 0 : sinceRest + dt;

        var before = allowed;
        allowed = FindStartingMoments();
        if ((allowed & ~before) != 0) world.RequestAppUpdateFlow();
    }

    /// <summary>
    /// The moments that start the update when they come, one bit each. A step of the update that waits for another one, such as <see cref="MayFly"/>,
    /// is looked at only when something else starts it.
    /// </summary>
    int FindStartingMoments()
    {
        var found = 0;
        foreach (var may in (ReadOnlySpan<bool>)[MayReward && !gameData.Drops.IsEmpty, HasPause, MayShow, MayShowEarned, MayShowGate, IsFree,
            MayExplain, MayIntroduce, MayOffer, MayAppear, MayName])
            found = found << 1 | (may ? 1 : 0);
        return found;
    }

    /// <summary>A helper that takes the load doesn't end the hunt.</summary>
    bool HasJustSold()
    {
        foreach (var sale in sales)
            if (sale.isPlayer) return true;
        return false;
    }

    /// <summary>For marbles. Presents are no purchase.</summary>
    string? FindPurchase()
    {
        foreach (var good in goods)
            if (good.StoreItemType is not (StoreItemType.None or StoreItemType.Gift or StoreItemType.FreeItem)) return good.StoreItemKey;
        return null;
    }

    bool CanBuyAtSign()
    {
        foreach (var building in signs)
            if (buildings.HasSomethingToDo(building.Get<ConstructionComponent>().labelModel)) return true;
        return false;
    }

    bool IsComingToPay(Vector3 from) => guidance.Next is { Kind: StepKind.Pay or StepKind.Buy or StepKind.HandIn, Place: { } place } && Vector3.Distance(from, place.Position) < NearPrice;

    bool CanClearFog()
    {
        foreach (var cell in fog)
            if (cell.Get<FogAreaCellComponent>() is var one && one.model.GetCellUnlockAvailability(one.fogAreaCellIdx) == FogAreaCellUnlockAvailabilityType.Available) return true;
        return false;
    }

    /// <summary>Whoever stands still chases nobody, even if somebody flees from him.</summary>
    bool IsHunting(Entity player) => player.Has<HeroIsFishingMarker>() || calm.RestSeconds < SecondsToStop && UnitInDangerMarker.IsAnyInDangerOf(player, fleeing);

    /// <summary>A rare animal is within his reach, or near and already tired. He lets it go, stops to aim, and runs after it again.</summary>
    bool IsAfterPrize(in HeroComponent hero)
    {
        var reach = hero.model.CatchingRadius.ToFloatUnsafe();
        foreach (var entity in near)
        {
            ref var unit = ref entity.Get<UnitComponent>();
            if ((unit.model.IsPrize || unit.model.HasMaxCatchingTime) && Vector3.Distance(unit.position, hero.position) is var way && (way < reach || way < NearPrize && unit.currentHealth < unit.model.MaxHealth)) return true;
        }

        return false;
    }
}
