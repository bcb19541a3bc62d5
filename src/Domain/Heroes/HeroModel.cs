using System.Numerics;

namespace Grellix.Domain;

/// <summary>A creature that catches units and carries what they are worth.</summary>
public sealed class HeroModel : Model<HeroDef, HeroData>
{
    /// <summary>Each is a tentacle in the world, so a level that makes no sense mustn't bring thousands.</summary>
    const int MOST_RODS = 100;

    /// <summary>Nobody can carry that much.</summary>
    public const int EndlessLoad = 1_000_000;

    /// <summary>Carriers come for such a part of what fits, so that a larger basket is felt, but not for less than one good hunt brings.</summary>
    const float FullForCarriers = 1f / 3, GoodLoad = 40;

    /// <summary>Each of them takes at least such a part of what fits, and none waits for more than that.</summary>
    const float ShareOfCarriers = 0.5f;

    /// <summary>For so much that counts at a feast they come, too, though it weighs nothing, and later for such a part of what is at home already.</summary>
    const float GoodFeastLoad = 30, ShareOfFeast = 0.02f;

    /// <summary>Of what is owned. Nobody likes to lose so much.</summary>
    const double ShareAtStake = 0.25;

    /// <summary>Less room than the rest of it nobody misses.</summary>
    const double FullButForPiece = 0.99;

    /// <summary>After so many loads that found room nobody wishes for more.</summary>
    const int LoadsToForget = 5;

    readonly LocationsModel locations;
    readonly CurrenciesModel currencies;
    readonly GamePropertiesModel properties;
    readonly Atom<bool> isDamaged, isInPeril, isFought;
    readonly Atom<BigDouble> previousCargoSize, temporaryDamage, wantedRoom;
    readonly Atom<int> loadsSinceFull;

    /// <summary>In the world, while it is there.</summary>
    public Entity entity;

    public HeroModel(Lifetime lifetime, HeroDef def, HeroData data, LocationsModel locations, CurrenciesModel currencies, GamePropertiesModel properties)
        : base(lifetime, def, data)
    {
        this.locations = locations;
        this.currencies = currencies;
        this.properties = properties;
        isDamaged = new Atom<bool>(lifetime, false);
        isInPeril = new Atom<bool>(lifetime, false);
        isFought = new Atom<bool>(lifetime, false);
        previousCargoSize = new Atom<BigDouble>(lifetime, BigDouble.Zero);
        temporaryDamage = new Atom<BigDouble>(lifetime, BigDouble.Zero);
        wantedRoom = new Atom<BigDouble>(lifetime, 1);
        loadsSinceFull = new Atom<int>(lifetime, LoadsToForget);
        Boosts = new BoostCollection<HeroParameter>(lifetime, HeroParameterExtensions.GetBoostOutputType);
        TaggedBoosts = new TaggedBoostCollection<HeroParameter>(lifetime, Boosts, BoostInfos.GetMatchTargets, FilterBoostedZone);
        LastingBoosts = new TaggedBoostCollection<HeroParameter>(lifetime, Boosts, BoostInfos.GetMatchTargets, info => info.category is not (BoostInfos.Booster or BoostInfos.OfBiom) && BoostInfos.WithoutFreezeFilter(info) && FilterBoostedZone(info));
        BoostsCache = new HeroBoostsCache(lifetime, Boosts);
    }

    public BoostCollection<HeroParameter> Boosts { get; }

    /// <summary>All that is read of a hero is read here, for the tag of a unit or for none.</summary>
    public TaggedBoostCollection<HeroParameter> TaggedBoosts { get; }

    /// <summary>The same without boosters, and as if the creature were nowhere tiny. Signs show these, so that nothing seems to shrink that was paid for.</summary>
    public TaggedBoostCollection<HeroParameter> LastingBoosts { get; }

    /// <summary>What a page says of it, before and after a purchase. Only the load is counted with its boosters, as that number always stands beside the creature. One that makes it endless says nothing.</summary>
    public BoostValue ShownValue(HeroParameter parameter) =>
        (parameter == HeroParameter.CargoCapacity && CargoSize < EndlessLoad ? TaggedBoosts : LastingBoosts).GetBoostValue(parameter, BoostTag.None);

    public HeroBoostsCache BoostsCache { get; }

    public string Guid => Data.Guid;
    public string Key => Def.key;
    public string? Group => Def.group;
    public string? FreezeStateKey => Def.freezeStateKey;
    public string Template => Def.template;
    public string RodTemplate => Def.rodTemplate;
    public string? StartConstruction => Def.startConstruction;
    public string? HomeConstruction => Def.homeConstruction;

    /// <summary>What it carries is sold there.</summary>
    public string DeliveryConstruction => string.IsNullOrEmpty(HomeConstruction) ? locations.Current.HomeConstruction : HomeConstruction;

    public string? BotZone => Def.botZone;
    public List<string>? CurrenciesTarget => Def.currenciesTarget;
    public BotBehaviour BotBehaviour => Def.botBehaviour;
    public CatcherBehaviour CatcherBehaviour => Def.catherBehaviour;
    public bool IsPlayer => Def.heroType == HeroType.Player;
    public bool IsBot => Def.heroType == HeroType.Bot;

    /// <summary>The player's creature of the location that is played.</summary>
    public bool IsLocationPlayer => Guid == locations.Current.PlayerGuid;

    public bool IsMinigamePlayer => Guid == CoreConstants.Heroes.MINIGAME_PLAYER_GUID;

    public Vector3 Position { get => Data.Position.Value; set => Data.Position.Value = value; }
    public BigDouble CurrentHealth { get => Data.Health.Value; set => Data.Health.Value = value; }
    public bool IsDead => CurrentHealth <= BigDouble.Zero;

    /// <summary>With less than that left it is always time to run.</summary>
    public const float UrgentShare = 0.34f;

    /// <summary>It had better go home, where it gets well.</summary>
    public bool IsHurt => CurrentHealth < Health / 2;

    public BigDouble CurrentCargo => Data.Cargo.Value;
    public Dictionary<string, BigDouble> CurrentCurrencies => Data.Currencies.AsDictionary();

    public BigDouble Carried(string currency) => CurrentCurrencies.GetValueOrDefault(currency, BigDouble.Zero);
    public string? ActiveBodySkin => Data.ActiveBodySkin.Value;
    public string? ActiveTrailSkin => Data.ActiveTrailSkin.Value;
    public string? BiomKey => Data.BiomKey.Value;

    public BigDouble CatchingSpeed => GetParameterValue(HeroParameter.CatchingSpeed);
    public BigDouble CatchingRadius => GetParameterValue(HeroParameter.CatchingRadius);
    public BigDouble CatchingSpeedNoFreeze => BoostsCache.CatchingSpeedNoFreeze.Value;
    public BigDouble CatchingRadiusNoFreeze => BoostsCache.CatchingRadiusNoFreezeCache.Value;
    public BigDouble CargoSize => GetParameterValue(HeroParameter.CargoCapacity);
    public BigDouble RodsCount => BigDouble.Min(BigDouble.Max(GetParameterValue(HeroParameter.RodsCount), 1), MOST_RODS);
    public BigDouble RodsGroup => GetParameterValue(HeroParameter.RodsGroup);
    public BigDouble MaxRods => BigDouble.Min(RodsCount, RodsGroup);
    public BigDouble MinMovementSpeed => GetParameterValue(HeroParameter.MinMoveSpeed);
    public BigDouble MovementSpeed => BigDouble.Max(GetParameterValue(HeroParameter.MoveSpeed), MinMovementSpeed);

    /// <summary>The most it can have.</summary>
    public BigDouble Health => GetParameterValue(HeroParameter.Health);

    public BigDouble HealthRegen => GetParameterValue(HeroParameter.HealthRegen);
    public BigDouble MinCatchTimeDivider => GetParameterValue(HeroParameter.MinCatchTimeDivider);
    public BigDouble UnitDamageResistPercent => GetParameterValue(HeroParameter.UnitDamageResist);
    public BigDouble UnitSlowdownPercent => GetParameterValue(HeroParameter.UnitSlowdownPercent);
    public BigDouble ExpBonusPercent => GetParameterValue(HeroParameter.ExpBonusPercent);
    public BigDouble ExtraExchangePercent => GetParameterValue(HeroParameter.ExtraExchangePercent);
    public BigDouble DoubleResourceChance => GetParameterValue(HeroParameter.DoubleResourceChance);
    public BigDouble DoubleExpChance => GetParameterValue(HeroParameter.DoubleExpChance);

    /// <summary>It flashes from a blow. Not saved, nor are the next four.</summary>
    public bool IsDamaged { get => isDamaged.Value; set => isDamaged.Value = value; }

    /// <summary>Somebody is hurting it, and it will faint unless it gets away.</summary>
    public bool IsInPeril { get => isInPeril.Value; set => isInPeril.Value = value; }

    /// <summary>Somebody is hurting it, or did so just now.</summary>
    public bool IsFought { get => isFought.Value; set => isFought.Value = value; }

    /// <summary>The part of its whole health that the last blow took, and those shortly before it.</summary>
    public float LastDamageShare { get; set; }

    /// <summary>The capacity when the load was last scaled to it.</summary>
    public BigDouble PreviousCargoSize { get => previousCargoSize.Value; set => previousCargoSize.Value = value; }

    /// <summary>Damage of the minigame that hasn't been taken off the health yet.</summary>
    public BigDouble TemporaryDamage { get => temporaryDamage.Value; set => temporaryDamage.Value = value; }

    public override void Initialize()
    {
        base.Initialize();
        Base(HeroParameter.CatchingSpeed, Def.baseCatchingSpeed);
        Base(HeroParameter.CatchingRadius, Def.baseCatchingRadius);
        Base(HeroParameter.CargoCapacity, Def.baseCargoCapacity);
        Base(HeroParameter.RodsCount, Def.baseRodsCount);
        Base(HeroParameter.RodsGroup, Def.baseRodsGroup);
        Base(HeroParameter.MoveSpeed, Def.baseMoveSpeed);
        Base(HeroParameter.MinMoveSpeed, Def.baseMinMoveSpeed);
        Base(HeroParameter.Health, Def.baseHealth);
        Base(HeroParameter.UnitDamageResist, Def.baseUnitDamageResist);
        Base(HeroParameter.MinCatchTimeDivider, Def.minCatchTimeDivider);

        void Base(HeroParameter parameter, BigDouble value) => Boosts.RegisterAdditiveValue(Lifetime, parameter, value, BoostInfos.Initial);
    }

    public BigDouble GetParameterValue(HeroParameter parameter) => TaggedBoosts.Get(parameter, BoostTag.None);

    public BigDouble GetParameterValue(HeroParameter parameter, BoostTag tag) => TaggedBoosts.Get(parameter, tag);

    bool IsAtHome => Def.location == CoreConstants.Locations.MAIN && string.IsNullOrEmpty(BiomKey);

    /// <summary>At home all is sold for Coins, so what they bring on top is a part of the pay for each catch.</summary>
    public BigDouble CoinsOnPay => IsAtHome ? GetParameterValue(HeroParameter.BonusMoneyPercent) : BigDouble.Zero;

    /// <summary>All that raises the pay for each catch makes one number together, and every page says that one: so many times its price. What is raised is one part of it, this is the rest.</summary>
    public BigDouble RestOfPay(HeroParameter part) => part switch
    {
        HeroParameter.UnitCostPercent when IsAtHome => 1 + LastingBoosts.Get(HeroParameter.BonusMoneyPercent, BoostTag.None),
        HeroParameter.BonusMoneyPercent => 1 + LastingBoosts.Get(HeroParameter.UnitCostPercent, BoostTag.None),
        _ => 1,
    };

    /// <summary>What its resistance leaves of a blow.</summary>
    public BigDouble Feel(BigDouble damage, bool ignoresResist) => ignoresResist ? damage : damage / BigDouble.Max(UnitDamageResistPercent, 1);

    public BigDouble GetMinCatchTimeDividerByUnitTag(BoostTag tag) => GetParameterValue(HeroParameter.MinCatchTimeDivider, tag);

    public BigDouble GetExtraCatchingSpeedPercent(BoostTag tag) => GetParameterValue(HeroParameter.ExtraCatchingSpeedPercent, tag);

    public BigDouble GetExtraSizePercent(BoostTag tag) => GetParameterValue(HeroParameter.UnitSizePercent, tag);

    /// <summary>A multiplier.</summary>
    public BigDouble GetExtraExchangePercent(BoostTag tag) => 1 + GetParameterValue(HeroParameter.ExtraExchangePercent, tag);

    /// <summary>How many times its price this hero gets for a catch that pays this currency.</summary>
    public BigDouble GetExtraCurrencyPercent(string currencyKey)
    {
        var currency = currencies.Get(currencyKey);
        var multiplier = 1 + currencyKey switch
        {
            CurrencyKeys.SnowFlake => GetParameterValue(HeroParameter.BonusSnowFlakePercent),
            CurrencyKeys.Money => GetParameterValue(HeroParameter.BonusMoneyPercent),
            _ => BigDouble.Zero,
        };
        if (!currency.CountsCatches)
            multiplier *= (1 + GetParameterValue(HeroParameter.UnitCostPercent, currency.Tag)) * (1 + GetParameterValue(HeroParameter.BonusResourcesPercent));
        if (currency.IsAffectedByCheats) multiplier *= AtLeastOne(GameProperties.Floats.ResourceMultiplier);
        multiplier *= AtLeastOne(GameProperties.Floats.AllResourceMultiplier);
        if (currency.IsAffectedByScale) multiplier *= AtLeastOne(GameProperties.Floats.ScaleMultiplier);
        return multiplier;

        float AtLeastOne(FloatGamePropertyName name) => Math.Max(properties.Get(name), 1);
    }

    /// <summary>What it hunts finds no room any more.</summary>
    public bool IsFull => !HasEnoughCargoFor(WantedRoom);

    /// <summary>One of its last loads was full. More room is offered to nobody else. It changes only with a sale: what it hunts, and so whether that finds room, may follow from it.</summary>
    public bool WantsRoom => loadsSinceFull.Value < LoadsToForget;

    /// <summary>It sells its load, or somebody takes of it.</summary>
    public void NoteLoad() => loadsSinceFull.Value = IsFull ? 0 : Math.Min(loadsSinceFull.Value + 1, LoadsToForget);

    /// <summary>What it carries, as it is shown: a load that is full but for a piece too small for anybody it hunts is full.</summary>
    public BigDouble ShownCargo => IsFull && CurrentCargo < CargoSize && CurrentCargo >= CargoSize * FullButForPiece ? CargoSize : CurrentCargo;

    /// <summary>It carries so much that carriers come for it, whatever it is.</summary>
    public bool WantsCarriers => CurrentCargo >= LoadForCarriers || HasGoodFeastLoad;

    /// <summary>What it carries for a feast. It weighs nothing, and counts only at home. Null: nothing.</summary>
    public CurrencyModel? FeastCurrency
    {
        get
        {
            foreach (var (key, amount) in CurrentCurrencies)
                if (amount >= 1 && currencies.TryGet(key, out var currency) && currency is { IsEvent: true, Def.comesWith: null, SaleConstruction: ConstructionModel.HomeKey }) return currency;
            return null;
        }
    }

    /// <summary>That is worth the way home.</summary>
    public bool HasGoodFeastLoad => FeastCurrency is { } currency && Carried(currency.Key) >= BigDouble.Max(GoodFeastLoad, currency.Amount * ShareOfFeast);

    /// <summary>It would lose a good part of what is owned if it were knocked out now, however little of its basket that fills.</summary>
    public bool HasMuchAtStake
    {
        get
        {
            if (CurrentCargo < GoodLoad) return false;
            foreach (var (key, amount) in CurrentCurrencies)
                if (currencies.TryGet(key, out var currency) && currency.LoseOnDeath && amount >= currency.Amount * ShareAtStake) return true;
            return false;
        }
    }

    /// <summary>What is less, the creature brings home itself. Carriers say this number, so it depends on nothing that changes while one hunts.</summary>
    public BigDouble LoadForCarriers => BigDouble.Min(CargoSize * ShareOfCarriers, BigDouble.Max(LastingBoosts.Get(HeroParameter.CargoCapacity, BoostTag.None) * FullForCarriers, GoodLoad));

    /// <summary>What a carrier takes of the player's load at once.</summary>
    public BigDouble CarriesFor(HeroModel player) => BigDouble.Max(CargoSize, player.CargoSize * ShareOfCarriers);

    /// <summary>The size of what it hunts.</summary>
    public BigDouble WantedRoom { get => wantedRoom.Value; set => wantedRoom.Value = value; }

    /// <summary>Whom the next step is about, if it is about hunting. Not saved.</summary>
    public string WantedUnit { get; set; } = "";

    /// <summary>What weighs nothing always fits.</summary>
    public bool HasEnoughCargoFor(BigDouble size) => size == BigDouble.Zero || CurrentCargo + size <= CargoSize;

    public bool IsSkinActive(string skinKey, HeroSkinType skinType) =>
        skinType.IsTrail() ? ActiveTrailSkin == skinKey : skinType.IsBody() && ActiveBodySkin == skinKey;

    /// <summary>Modifiers of a biome count only while the hero is in it.</summary>
    public bool FilterBoostedZone(BoostInfo info) =>
        info.Tag is null || (info.Tag is BoostInfos.BoostTagData tag && (tag.zone is null || tag.zone == BiomKey));
}
