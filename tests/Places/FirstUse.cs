/*
 * Does the first use of a building by giving commands straight to the default world, with no page
 * opened or button tapped. Of chooses by the building's key, and a laboratory goes on to Begin,
 * which can also be called alone for a given research. The cases take it that what they use can be
 * found, such as a research that can be paid for.
 */
namespace Grellix.Tests;

/// <summary>What somebody does at a building that the line has named because he has never used it.</summary>
public static class FirstUse
{
    public static void Of(string building)
    {
        var world = World.Default;
        switch (building)
        {
            case "workshop":
                // All computer items of this building go into the roll, by key. The roll has to
                // come before the command that takes the new one.
                world.Execute(new RollComputerItemsCommand([.. world.Get<ComputerItemsModel>().GetByConstruction(building).Select(static part => part.Key)], 0, ""));
                world.Execute(new TakeNewComputerCommand(building));
                break;
            case "laboratory":
                // The first research of this building that can begin with what he has of its
                // price's currency. There has to be one, as Begin reads it at once.
                Begin(world.Get<InvestigationsModel>().AllValues.Find(research => research.ConstructionKey == building && research.CanBeginWith(world.Get<CurrenciesModel>().Get(research.UpgradePriceKey).Amount))!);
                break;
            case "bakery":
                world.Execute(new UsePrestigeConstructionCommand(building));
                break;
            case CoreConstants.Artefacts.KETTLE:
                var mushrooms = world.Get<ArtefactPlansModel>().Get(CoreConstants.Artefacts.DEFAULT_PLAN).Materials[0];
                // Set to the minimum before the plan is used, so the creation doesn't depend on
                // what was put in earlier.
                mushrooms.Amount = mushrooms.MinAmount;
                world.Execute(new CreateArtefactCommand(CoreConstants.Artefacts.DEFAULT_PLAN, CoreConstants.Artefacts.COMMON_ARTEFACT));
                // Read only after the creation, because the list must hold at least one artefact
                // here.
                world.Execute(new SelectArtefactCommand(world.Get<ArtefactsModel>().AvailableArtefacts[0].Guid));
                break;
            default:
                // Every other key ends here, not only that of a costume shop. It takes the first
                // costume that is for sale without hard currency, and throws if there is none.
                var costume = world.Get<HeroSkinsModel>().Values.First(static costume => costume.UnlockConditionType == SkinUnlockConditionType.CanBePurchased && !costume.Price.ContainsKey(CurrencyKeys.HardCurrency));
                world.Execute(new BuyAndWearHeroSkinCommand(costume.Key, world.Get<HeroesModel>().LocationPlayer.Guid));
                break;
        }
    }
    /// <summary>As with the button of its page: it also takes what he saves up for something else.</summary>
    /// <returns>Whether it runs now.</returns>
    public static bool Begin(InvestigationModel research)
    {
        var world = World.Default;
        // The pattern always matches and only gives the building a name. With two places and two
        // researches running it returns false, with one running it goes on.
        if (research.IsActive || research.ConstructionModel is var building && building.ActiveInvestigationsCount >= building.MaxActiveInvestigationsCount) return false;
        world.Execute(new StartInvestigationCommand(research.Key, world.Get<Savings>().Keeps(research.UpgradePriceKey, world.Get<InvestigationsModel>().LeftToPay(research))));
        return true;
    }
}
