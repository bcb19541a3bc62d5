namespace Grellix.Domain;

public enum CardAvailability
{
    Locked = 0,
    FirstUnlocked = 1,
    LevelUp = 2,
    Default = 3,
}

/// <summary>A card whose collected parts pay, besides its price, for the levels of one upgrade.</summary>
public sealed class CardModel : Model<CardDef, CardData>
{
    readonly UpgradesModel upgrades;
    readonly LocationsModel locations;
    readonly FormulaContext<BigDouble> currLvlCtx, nextLvlCtx, askedCtx;
    readonly Computed<int> levelParts;
    int asked;

    public CardModel(Lifetime lifetime, CardDef def, CardData data, AppSharedFormulaContext formulas, UpgradesModel upgrades, LocationsModel locations) : base(lifetime, def, data)
    {
        this.upgrades = upgrades;
        this.locations = locations;
        currLvlCtx = new FormulaContext<BigDouble>(formulas);
        currLvlCtx.RegisterVariable("n", () => Level);
        nextLvlCtx = new FormulaContext<BigDouble>(formulas);
        nextLvlCtx.RegisterVariable("n", () => Level + 1);
        askedCtx = new FormulaContext<BigDouble>(formulas);
        askedCtx.RegisterVariable("n", () => asked);
        levelParts = new Computed<int>(lifetime, () => (int)MathF.Ceiling(Def.levelParts.Calc(currLvlCtx).ToFloatUnsafe()));
    }

    public string Key => Def.key;
    public string UpgradeKey => Def.upgradeKey;
    public CardRarity Rarity => Def.rarity;
    public int RequiredLevel => Def.requiredLevel;
    public UpgradeModel Upgrade => upgrades.Get(UpgradeKey);
    public string Location => Upgrade.Def.location;
    public int Level => Upgrade.Lvl;

    /// <summary>What the next level takes.</summary>
    public int LevelParts => levelParts.Value;

    public BigDouble CurrentParts => Data.CurrentPartsCount.Value;
    public bool IsUnlocked => Level > 0 || Data.CurrentPartsCount.Value > 0;
    public bool CanBeUpgraded => Upgrade.UpgradeAvailability.Type == UpgradeAvailabilityType.Available && HasEnoughParts;

    /// <summary>The first level costs nothing but the parts that he has.</summary>
    public bool IsFree => CanBeUpgraded && CardAvailability == CardAvailability.FirstUnlocked;

    /// <summary>It has its last level, or needs none: what it makes more likely is certain already.</summary>
    public bool IsFinished => Level >= Upgrade.TierMaxLvl || (Upgrade.PlayerChange is { } change && change.Parameter.IsChance() && change.Now >= 1);

    /// <summary>It has fewer parts than its levels still take, and these give something.</summary>
    public bool WantsParts
    {
        get
        {
            if (IsFinished) return false;
            var left = CurrentParts;
            for (asked = Level; asked < Upgrade.TierMaxLvl; asked++)
                if ((left -= BigDouble.Ceiling(Def.levelParts.Calc(askedCtx))) < BigDouble.Zero) return true;
            return false;
        }
    }

    /// <summary>The player has the level for it.</summary>
    public bool IsAvailable => RequiredLevel <= locations.Current.Level;

    public CardAvailability CardAvailability => !IsUnlocked ? CardAvailability.Locked
        : !HasEnoughParts || IsFinished ? CardAvailability.Default
        : Level < 1 ? CardAvailability.FirstUnlocked
        : CardAvailability.LevelUp;

    public List<DetailBoostItem> UpgradeAttributes => GetUpgradeAttributes();
    bool HasEnoughParts => Data.CurrentPartsCount.Value >= LevelParts;

    /// <summary>What the upgrade gives now, and what it will give at the next level.</summary>
    public List<DetailBoostItem> GetUpgradeAttributes() =>
        [.. GetBoostsAttributes(UpgradeKey, Upgrade.Def.heroUpgrade), .. GetBoostsAttributes(UpgradeKey, Upgrade.Def.mineUpgrade)];

    IEnumerable<DetailBoostItem> GetBoostsAttributes<TParameter>(string key, BoostsBaseDef<TParameter>? boosts)
    {
        foreach (var (boost, parameter) in boosts?.GetAllBoostsValid() ?? [])
            yield return new DetailBoostItem(
                key, $"{parameter}", boost!.BoostType, boost.Formula!.Calc(currLvlCtx), boost.Formula.Calc(nextLvlCtx), Upgrade.BoostItemInfo)
            {
                Tag = Upgrade.Def.boostTargetTags?.Select(tag => tag.tag).FirstOrDefault(),
            };
    }
}

/// <summary>All cards.</summary>
public sealed class CardsModel : KeyedSingleInstanceModel<CardDef, CardData, CardModel>
{
    readonly Computed<List<CardModel>> locationValues;
    List<CardModel>? ranked;

    public CardsModel(Lifetime lifetime, Func<CardDef, CardData, CardModel> factory, LookupCollection<CardDef> defs, GameData gameData, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.Cards.Lookup)
    {
        locationValues = new Computed<List<CardModel>>(lifetime, () => Values.FindAll(card => card.Location == gameData.CurrentLocation.Value));
        formulas.RegisterVariable("Cards_Want_Parts", () => Values.Exists(static card => card.WantsParts) ? 1 : 0);
    }

    public List<CardModel> AllValues => Values;

    /// <summary>The most valuable ones first. The order stays until the game is closed: the hand finds each where it was.</summary>
    public IReadOnlyList<CardModel> Ranked => ranked ??= [.. Values.OrderByDescending(static card => card.Level * (int)card.Rarity)];

    /// <summary>Some card that costs nothing now.</summary>
    public CardModel? Free => Ranked.FirstOrDefault(static card => card.IsFree);

    /// <summary>What he can make better after this one: first what costs nothing.</summary>
    public CardModel? After(string key) => Free ?? Ranked.FirstOrDefault(card => card.CanBeUpgraded && card.Key != key);

    /// <summary>Those of the location where the player is.</summary>
    public List<CardModel> LocationValues => locationValues.Value;
}

public sealed class CardsModule : KeyedModelModule<CardDef, CardData, CardModel, CardsModel>;
