namespace Grellix.Domain;

/// <summary>What he has built and never used, though he has all that it takes, and a laboratory that rests. That brings him more than another level of what he knows.</summary>
public sealed class Untried(
    IWays ways, Surroundings surroundings, StepFinder finder, FollowedQuest followed, ConstructionsModel constructions, LocationsModel locations, CurrenciesModel currencies,
    ComputerItemsModel parts, ArtefactPlansModel charms, HeroSkinsModel costumes, InvestigationsModel investigations)
{
    const string Wardrobe = "hero_skins";

    /// <summary>First in the land where he is. Home and the Steps are one, or the border between them would turn him round.</summary>
    public NextStep? Find()
    {
        var here = Lands.OfGoal(surroundings.Land);
        if (constructions.AllValues.Where(IsOpen).MinBy(building => Lands.OfGoal(Lands.Of(building)) != here) is not { Key: var key } found) return null;
        return new(StepKind.Pay, "", key) { Task = new(StepTexts.TRY, key), Hint = new(StepTexts.UNTRIED, key), Icon = key, Place = StepFinder.PlaceOf(found), IsToEarnFaster = true };
    }

    /// <summary>He has been led there, and still has to do it.</summary>
    public bool IsLeft(NextStep step) => step.Task.Key == StepTexts.TRY && IsOpen(constructions.Get(step.About));

    bool IsOpen(ConstructionModel building) => building is { Lvl: > 0, IsActive: true } && building.Location == locations.Current.Key && IsUntried(building)
        && !followed.IsRefused(building.Key) && ways.To(building).IsOpen;

    bool IsUntried(ConstructionModel building) => building switch
    {
        { HasPrestige: true } => building is { PrestigeCount: 0, CanUsePrestige: true },
        { Key: CoreConstants.Artefacts.KETTLE } => charms.Get(CoreConstants.Artefacts.DEFAULT_PLAN) is { HasMaterials: true, IsUnlocked: true } plan && plan.Data.CreatedCount.Value == 0,
        { Key: Wardrobe } or { OpenConstruction: Wardrobe } =>
            !costumes.Values.Any(static costume => costume is { Type: HeroSkinType.PlayerBody, Def.isDefault: false, IsUnlocked: true }) && costumes.Values.Any(IsCheap),
        _ => RestsWithEnough(investigations.AllValues.FindAll(research => research.ConstructionKey == building.Key))
            || parts.GetByConstruction(building.Key) is { Count: > 0 } slots && slots.TrueForAll(static slot => slot is { Lvl: 0, HasNew: false }) && parts.CanRoll(building, currencies),
    };

    /// <summary>Whoever has begun one research has seen how it goes, also if it waits for Ink.</summary>
    bool RestsWithEnough(List<InvestigationModel> research) =>
        !research.Exists(static one => one.IsActive || one.IsWaiting) && research.Exists(one => one.CanBeginWith(currencies.Get(one.UpgradePriceKey).Amount));

    /// <summary>Gems he keeps for what he likes.</summary>
    bool IsCheap(HeroSkinModel costume) => costume is { UnlockConditionType: SkinUnlockConditionType.CanBePurchased, IsOnItsWay: false }
        && !costume.Price.ContainsKey(CurrencyKeys.HardCurrency) && finder.IsCheap(costume.Price);
}
