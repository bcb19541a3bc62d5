/*
 * Derives a skin's state from its definition, its saved data and the rest of the game: whether it
 * is available, worn or queued as a drop, what stands between it and the player, and which
 * template shows it. The constructor sets up these computed values; Initialize then registers the
 * formula variables and the boosts. Boosts for wearing follow the hero's active skin, lasting ones
 * the unlock, and both read the level through one formula context.
 */
namespace Grellix.Domain;

/// <summary>How the player can come by a skin, or what it is to him.</summary>
public enum SkinUnlockConditionType
{
    Achievement = 0,
    NoEnoughCurrency = 1,
    CanBePurchased = 2,
    CanBeEquipped = 3,
    Equipped = 4,
    TimeLocked = 5,
}

/// <summary>One skin for a body or a trail. Its modifiers count for whoever wears it.</summary>
public sealed class HeroSkinModel : Model<HeroSkinDef, HeroSkinData>
{
    readonly HeroesModel heroes;
    readonly AppSharedFormulaContext formulas;
    readonly CurrenciesModel currencies;
    readonly FormulaContext<BigDouble> skinContext = new();
    readonly Computed<bool> isAvailable, isSelected, isOnItsWay;
    readonly Computed<SkinUnlockConditionType> unlockConditionType;
    readonly Computed<string?> template;

    public HeroSkinModel(
        Lifetime lifetime, HeroSkinDef def, HeroSkinData data, HeroesModel heroes, AppSharedFormulaContext formulas, CurrenciesModel currencies, UdDropRepo drops) : base(lifetime, def, data)
    {
        this.heroes = heroes;
        this.formulas = formulas;
        this.currencies = currencies;
        BoostsPreview = new BoostCollection<HeroParameter>(lifetime);
        LastingPreview = new BoostCollection<HeroParameter>(lifetime);
        // A skin without a condition expression is available.
        isAvailable = new Computed<bool>(lifetime, () => Def.conditionExpression?.Calc(formulas) ?? true);
        // A hero must both wear the skin and be the location's player; a wearer that isn't leaves
        // this false.
        isSelected = new Computed<bool>(lifetime, () => heroes.TryFind(this, static (skin, hero) => skin.IsWornBy(hero) && hero.IsLocationPlayer, out _));
        // Searches what GetAllDrops yields for each queued drop, not just the queued drop itself.
        // The item type is compared as well as the key, because an item of another type could bear
        // the same key.
        isOnItsWay = new Computed<bool>(
            lifetime, () => drops.Dict.Any(queued => DropUtils.GetAllDrops(queued.Drop).Exists(drop => drop.ItemTypeIs("hero_skin") && drop.ItemKey == Key)));
        unlockConditionType = new Computed<SkinUnlockConditionType>(lifetime, GetUnlockCondition);
        template = new Computed<string?>(lifetime, ChooseTemplate);
    }

    /// <summary>What the skin gives while it is worn, for display.</summary>
    public BoostCollection<HeroParameter> BoostsPreview { get; }

    /// <summary>What stays, whatever is worn.</summary>
    public BoostCollection<HeroParameter> LastingPreview { get; }

    /// <summary>It makes its owner stronger, whatever he wears.</summary>
    public bool LastsForGood => Def.lastingUpgrade is not null;

    public string Key => Def.key;
    public HeroSkinType Type => Def.type;
    public bool IsHidden => Def.isHidden;
    public bool Purchasable => Def.purchasable;
    public Dictionary<string, BigDouble> Price => Def.price;
    public int Level => Data.Level.Value;
    public bool IsPlayerSkin => IsPlayerSkinType(Type);
    public bool IsUnlocked => Data.IsUnlocked.Value;
    public bool IsAvailable => isAvailable.Value;

    /// <summary>The wardrobe sells it.</summary>
    public bool IsForSale => this is { IsPlayerSkin: true, IsHidden: false, IsAvailable: true, IsUnlocked: false, Purchasable: true } && currencies.Knows(Price);

    /// <summary>The creature that is steered wears it.</summary>
    public bool IsSelected => isSelected.Value;

    /// <summary>It was paid or won, and waits to be opened.</summary>
    public bool IsOnItsWay => isOnItsWay.Value;

    public SkinUnlockConditionType UnlockConditionType => unlockConditionType.Value;

    /// <summary>A trail may have none for now.</summary>
    public string? Template => template.Value;

    public static bool IsPlayerSkinType(HeroSkinType type) => type is HeroSkinType.PlayerBody or HeroSkinType.PlayerTrail;

    public override void Initialize()
    {
        base.Initialize();
        // Registered as a function and not as a number, so that boost formulas can follow the
        // level as it changes.
        skinContext.RegisterVariable("n", () => Level);
        formulas.RegisterVariable($"Skin_Owned_{Key}", () => IsUnlocked ? 1 : 0);
        formulas.RegisterVariable($"Skin_Worn_{Key}", () => IsSelected ? 1 : 0);
        // These boosts go by IsSkinActive alone; the allowance that IsWornBy makes for a hero
        // without a trail plays no part here.
        heroes.RegisterBoosts(Lifetime, Def.heroKey, Def.heroUpgrade, skinContext, BoostInfos.Skin(Key), stateEnabled: hero => hero.IsSkinActive(Key, Type));
        BoostsPreview.RegisterBoosts(Lifetime, Def.heroUpgrade, skinContext, BoostInfos.Skin(Key));
        // The state ignores the hero it is given and asks only for the unlock, so taking the skin
        // off doesn't end these boosts.
        heroes.RegisterBoosts(Lifetime, Def.heroKey, Def.lastingUpgrade, skinContext, BoostInfos.Skin(Key), CoreConstants.Heroes.PLAYERS, _ => IsUnlocked);
        LastingPreview.RegisterBoosts(Lifetime, Def.lastingUpgrade, skinContext, BoostInfos.Skin(Key));
    }

    /// <summary>Who has never had a trail wears the one that shows nothing.</summary>
    bool IsWornBy(HeroModel hero) => hero.IsSkinActive(Key, Type) || (Def.isDefault && Type.IsTrail() && string.IsNullOrEmpty(hero.ActiveTrailSkin));

    /// <summary>
    /// The first matching case wins, so the order matters: an unlocked skin is never reported as
    /// locked or unaffordable, even if its condition has ceased to hold or its price has risen.
    /// </summary>
    SkinUnlockConditionType GetUnlockCondition()
    {
        if (IsUnlocked) return IsSelected ? SkinUnlockConditionType.Equipped : SkinUnlockConditionType.CanBeEquipped;
        if (!IsAvailable) return SkinUnlockConditionType.TimeLocked;
        // Without a positive amount there is nothing to pay, so an empty price and a price of 0
        // both mean that the skin has to be earned.
        if (!Price.Values.Any(amount => amount > BigDouble.Zero)) return SkinUnlockConditionType.Achievement;
        return currencies.CanPay(Price) ? SkinUnlockConditionType.CanBePurchased : SkinUnlockConditionType.NoEnoughCurrency;
    }

    string? ChooseTemplate()
    {
        // Finds the first condition that holds; a null one counts as holding and so ends the
        // search. Conditions and templates are matched by position: if the first condition fails
        // and the second holds, the index is 1 and the second template is used.
        var variant = Def.skinConditions.FindIndex(condition => condition?.Calc(formulas) ?? true);
        // An index of -1 means that no condition held. A trail that has conditions then shows
        // nothing, while a body, or a trail with an empty list, goes on to template 0.
        if (variant < 0 && Type.IsTrail() && Def.skinConditions.Count > 0) return null;
        // Gives null if there are fewer templates than the index needs.
        return Def.templateVariants.ElementAtOrDefault(Math.Max(variant, 0));
    }
}
