using System.Numerics;

namespace Grellix.Domain;

/// <summary>Why the player had better go home before anything else.</summary>
public enum HomeCall
{
    None,
    Full,

    /// <summary>The creature carries something that counts only there, and for which the player has come.</summary>
    Treasure,
}

/// <summary>What comes before any goal for a moment, and goes again.</summary>
public sealed partial class GuidanceModel
{
    /// <summary>So far from a building he passes by it: at the rocket's pier, but not among those who live on this side of the water.</summary>
    const float InReach = 50;

    /// <summary>The same of a full load, which has to go somewhere.</summary>
    const float InReachWhenFull = 80;

    /// <summary>From here he sells at once what pays for his goal, however little it is. With his first basket, which is soon full, also from farther away.</summary>
    const float NearHome = 45, NearHomeAtFirst = 100;

    /// <summary>So much has room in that one.</summary>
    const int FirstBasket = 10;

    /// <summary>From farther away he doesn't go for less of a load.</summary>
    const double ShareWorthWay = 0.5;

    /// <summary>Nobody saves up for longer before he tries again.</summary>
    const double MinutesToGetStronger = 3;

    Computed<string>? guest;
    Computed<HomeCall>? call;

    /// <summary>He has set out to hand in what he has. What he catches on his way turns him round no more.</summary>
    bool isBringing;

    /// <summary>The line sends him home with what pays for his goal, and doesn't take that back.</summary>
    bool isSelling;

    /// <summary>His load got full among those who fight back. Carriers wait for him outside, so he goes on home until one has been there.</summary>
    bool isLeavingFight;

    /// <summary>Whether the player has to go home before anything else. A full load can wait for a crab that comes, for a quest that is done, if that is handed in nearer than home, for a price that he pays beside him, for prey that still has room in it, and for a giant with whom he fights.</summary>
    public HomeCall Call => (call ??= new(lifetime, FindCall)).Value;

    /// <summary>The line tells him to sell what he carries.</summary>
    public bool IsSendingHome => Next is { Kind: StepKind.Unload or StepKind.Sell };

    /// <summary>A rare unit beside the player, which is named besides that. Empty: there is none, or he has something better to do.</summary>
    public string Guest => (guest ??= new(lifetime, () => HasTimeFor(ways.Guest) ? ways.Guest : "")).Value;

    /// <summary>He has nothing better to do, and hasn't just been shown another animal. Whom he has let out himself is soon gone, as is the prize of a feast at which he gathers, and all but a wound can wait for that.</summary>
    public bool HasTimeFor(string guest) => Next is not { Kind: StepKind.Rest }
        && (IsLetOut(guest) || IsWanted(guest) || Next is not { Kind: StepKind.HandIn or StepKind.Grow } && !steps.IsCatching && ways.Asked is not { Unit.Length: > 0 });

    /// <summary>He comes out of something that the player has started.</summary>
    public bool IsLetOut(string guest)
    {
        foreach (var ring in rings.AllValues)
            if (ring.ManualSpawn && ring.UnitKey == guest) return true;
        return false;
    }

    /// <summary>It pays more than all others for the feast at which he gathers, and is soon gone. So he is led to it from anywhere in his land.</summary>
    public bool IsFeastPrize(string guest) => IsWanted(guest) && currencies.Get(units.Get(guest).PrimaryCurrency.Key).IsEvent;

    bool IsWanted(string guest) => units.TryGet(guest, out var unit) && unit is { IsPrize: true, PrimaryCurrency.Key: var prize }
        && (Hunted?.PrimaryCurrency.Key == prize || heroes.CarriedHome(prize) > BigDouble.Zero || HasJustHeardOf(guest)); // it comes as soon as he has brought home what he had

    bool HasJustHeardOf(string guest) => ways.News is { Length: > 0 } news && rings.TryGet(news, out var ring) && ring.UnitKey == guest;

    /// <summary>The first that holds is said: the creature, its load, its arms, and then what lies on his way or is new.</summary>
    NextStep? FindInterruption()
    {
        var quest = followed.Quest?.QuestKey ?? "";
        if (heroes.LocationPlayerOrNone is { IsDead: false, IsHurt: true } hurt)
        {
            if (hurt.IsInPeril) return new(StepKind.Rest, quest, "") { Icon = "heart" };
            if (IsGoingToFight && !hurt.IsFought) return FindStrength() ?? new(StepKind.Rest, quest, "") { Icon = "heart", Task = new(StepTexts.HEALS), Hint = Hunted is { IsGiant: true } ? new(StepTexts.ROUND) : default };
        }

        if (FindStrength() is { } stronger) return stronger;
        if (Call != HomeCall.None)
        {
            var home = new NextStep(StepKind.Unload, quest, ways.Home) { Icon = ways.Home, Place = StepFinder.PlaceOf(constructions.Get(ways.Home)) };
            return Call == HomeCall.Treasure ? home with { Icon = ways.Treasure, Currency = ways.Treasure } : home;
        }

        if (warmth.Find(quest) is { } warm && NeedsWarmArms) return warm;
        if (!IsBusy && (FindDelivery(quest) ?? FindCarriedPart()) is { } delivery) return delivery;
        if (followed.IsChosen || heroes.LocationPlayerOrNone is null or { IsFull: true }) return null;
        if (ways.CompassRing is { Length: > 0 } key && rings.TryGet(key, out var ring))
            return new(StepKind.Compass, quest, key) { Icon = ring.UnitKey, Place = StepFinder.PlaceOf(ring) };
        return IsBusy ? null : FindNews();
    }

    /// <summary>Whoever was driven off by those whom a quest wants buys health before he tries again, if he has the money for it, or soon has it from others nearby.</summary>
    NextStep? FindStrength()
    {
        if (Hunted is not { FightsBack: true, IsGiant: false } prey || prey.Key != ways.Feared) return null;
        if (upgrades.GetUpgradesByConstruction(locations.Current.HomeConstruction).Find(static row => row is { IsOffered: true, IsHardUpgrade: false, Def.heroUpgrade.health: not null }) is not { } health) return null;
        var step = finder.Buy(new(StepKind.Buy, Own!.Quest, health.Key), health, 0);
        var isNear = step.Kind == StepKind.Buy || step is { Kind: StepKind.Earn or StepKind.Sell or StepKind.Collect, Place: { } place } && place.Unit != prey.Key && Lands.Of(place) == surroundings.Land;
        return isNear && finder.MinutesOf(step) <= MinutesToGetStronger ? step with { Task = new(StepTexts.STRONGER) } : null;
    }

    HomeCall FindCall()
    {
        if (ways.Home.Length == 0 || heroes.LocationPlayerOrNone is not { IsDead: false } hero || Own is { IsClaim: true }) return HomeCall.None;
        isBringing = followed.Quest is { } quest && (goals.Get(quest.QuestKey).HasEnoughWithCargo || Own is { Kind: StepKind.HandIn, IsFirst: false }) && Own?.Place is { } place
            && (isBringing || !hero.IsFull || quest.IsPart && surroundings.DistanceTo(place) < place.Radius + InReachWhenFull || surroundings.DistanceTo(place) <= surroundings.DistanceTo(StepFinder.PlaceOf(constructions.Get(ways.Home))));
        if (ways.Treasure is { Length: > 0 } treasure && hero.Carried(treasure) > BigDouble.Zero) return HomeCall.Treasure;
        if (CanPayHere() || CanCatchOn(hero) || (hero.IsFull && IsBesideRocket())) return HomeCall.None;
        isLeavingFight = hero.IsFull && IsGoingToFight && (isLeavingFight || !ways.AreCarriersComing);
        return hero.IsFull && !isBringing && (isLeavingFight || !ways.AreCarriersComing) && !(ways.IsInFight && (IsWithBoss || Hunted is { IsGiant: true })) ? HomeCall.Full : HomeCall.None;
    }

    /// <summary>He has come to a building with the money for it. Prey beside it has filled his load on the way.</summary>
    bool CanPayHere() => Own is { Kind: StepKind.Pay, Place: { } place } && surroundings.DistanceTo(place) is var way && way < NearErrand
        && way < surroundings.DistanceTo(StepFinder.PlaceOf(constructions.Get(ways.Home)));

    /// <summary>He carries a part of the big aim, and hands that in before he sells the rest. With only some pieces of it he doesn't go farther than home.</summary>
    bool IsBesideRocket() => !IsBusy && FindCarriedPart() is { Place: { } place } step
        && (step.Kind == StepKind.HandIn || surroundings.DistanceTo(place) <= surroundings.DistanceTo(StepFinder.PlaceOf(constructions.Get(ways.Home))));

    /// <summary>A few Coins may be all that is missing. Nobody walks far with so little: where he stands among some that pay, he goes on until the load is worth the way, or all the time if a crab takes it home.</summary>
    NextStep HuntOn(NextStep step)
    {
        var ring = step is { Kind: StepKind.Sell, Currency.Length: > 0, Place: { } home } && !isSelling && heroes.LocationPlayerOrNone is { } hero
            && surroundings.DistanceTo(home) > (hero.CargoSize > FirstBasket ? NearHome : NearHomeAtFirst) && !(step.End is { } price && surroundings.DistanceTo(price) < NearErrand)
            && (hero.CurrentCargo < hero.CargoSize * ShareWorthWay || finder.HasCarrier(currencies.Get(step.Currency))) ? preyFinder.FindHere(step.Currency) : null;
        isSelling = step.Kind == StepKind.Sell && ring is null;
        return ring is null ? step : step with { Kind = StepKind.Earn, Hint = new(StepTexts.CATCH_ON), Place = StepFinder.PlaceOf(ring) };
    }

    /// <summary>He is out to catch somebody for whom a full load still makes room.</summary>
    bool CanCatchOn(HeroModel hero) => Own is { Kind: StepKind.Hunt, Place: { } place } && Lands.Of(place) == surroundings.Land && Hunted is { FightsBack: false } prey && load.HasRoomFor(hero, prey, isWanted: true);

    /// <summary>What lies on his way can wait.</summary>
    bool IsBusy => Own is { Kind: StepKind.HandIn } || steps.IsCatching;

    UnitModel? Hunted => Own?.Place is { Unit: { Length: > 0 } prey } && units.TryGet(prey, out var unit) ? unit : null;

    /// <summary>The line speaks of him, too.</summary>
    bool IsWithBoss => units.TryGet(ways.Guest, out var guest) && guest.Def.isBoss;

    /// <summary>Whoever has just got away from them had better wait until he is well. Everything else he can do meanwhile.</summary>
    bool IsGoingToFight => Hunted is { FightsBack: true };

    /// <summary>Who only goes to a building or to a door can do that with cold ones. A reward is taken by the way.</summary>
    bool NeedsWarmArms => Own is { IsClaim: true } || Own?.Place is { Unit.Length: > 0 } prey && Lands.Of(prey) == surroundings.Land;

    /// <summary>Only what no quest asks for: that one says itself where it is handed in.</summary>
    NextStep? FindDelivery(string quest)
    {
        if (heroes.LocationPlayerOrNone is not { } hero) return null;
        var hasTime = Own is null or { Kind: StepKind.None } or { Mission: not null } || Investments.IsIdle(Own);
        foreach (var (key, amount) in hero.CurrentCurrencies)
        {
            if (amount <= BigDouble.Zero || currencies.Get(key) is not { IsQuestCategory: false, SaleConstruction: { } buyer }) continue;
            if (!constructions.TryGet(buyer, out var building) || building is not { IsHomeBuilding: false, IsActive: true }) continue;
            if ((hasTime || Vector3.Distance(building.Pos, ways.Here) < NearErrand) && ways.To(building) is { IsOpen: true, Door: null })
                return new(StepKind.Deliver, quest, buyer) { Icon = key, Currency = key, Place = StepFinder.PlaceOf(building) };
        }

        return null;
    }

    /// <summary>He has chosen something else, but passes by where he can hand in a part of the big aim, or some pieces of it. With a full load he has to go somewhere, whoever has chosen.</summary>
    NextStep? FindCarriedPart()
    {
        var isFull = heroes.LocationPlayerOrNone is { IsFull: true };
        if (!followed.IsChosen && !isFull) return null;
        foreach (var part in quests.AllValues)
        {
            if (part is not { IsPart: true, IsInProgress: true } || followed.IsRefused(part.QuestKey) || goals.Get(part.QuestKey) is not { CanFinish: false } own) continue;
            var reach = isFull && own.HasEnoughWithCargo ? InReachWhenFull : InReach;
            if ((own.HasEnoughWithCargo ? steps.Of(part) : followed.IsChosen ? BringSome(part, own) : null) is { Kind: StepKind.HandIn or StepKind.Deliver, Place: { } place } step && surroundings.DistanceTo(place) < place.Radius + reach) return step;
        }

        return null;
    }

    NextStep? BringSome(QuestModel part, QuestGoalModel own) => part != followed.Quest && own.NextGoal is { Type: GoalType.Currency, Key: var piece }
        && currencies.Get(piece).IsQuestCategory && heroes.LocationPlayerOrNone?.Carried(piece) >= 1 && constructions.TryGet(part.ConstructionFinish ?? "", out var taker)
        ? new(StepKind.Deliver, followed.Quest?.QuestKey ?? "", taker.Key) { Icon = piece, Currency = piece, Place = StepFinder.PlaceOf(taker) } : null;

    /// <summary>Whom he has just heard of, the line leads to if he has nothing else to do. For a goal that he has begun they only take the place of others. In the snow one price follows the other, so he meets them in between. Nobody is sent to somebody who is too much for him.</summary>
    NextStep? FindNews()
    {
        if (ways.News is not { Length: > 0 } key || !rings.TryGet(key, out var ring) || !preyFinder.CanMeet(ring)) return null;
        var (unit, currency) = (ring.UnitKey, ring.Unit.PrimaryCurrency.Key);
        var isBetweenPrices = Own is { Kind: StepKind.Earn } price && price.Currency == currency && surroundings.Land == CoreConstants.LocationZones.WINTER;
        if (Own is { Kind: not StepKind.None } begun && !Investments.IsIdle(begun) && !isBetweenPrices) return null;
        return new(StepKind.Meet, "", unit) { Task = new(StepTexts.MEET, unit), Hint = new(StepTexts.THEY_BRING, currency), Currency = currency, Icon = unit, Place = StepFinder.PlaceOf(ring) };
    }
}
