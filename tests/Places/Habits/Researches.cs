/*
 * Offers to start the cheapest investigation that can be paid, at the building it belongs to.
 * Offers filters by CanStart, and Start runs when the offer is taken. The field next is the pause
 * between visits, which Start sets only once nothing more can be started. Begin fetches the models
 * beforehand.
 */
namespace Grellix.Tests;

/// <summary>Looks in at the laboratory now and then, and lets it work on whatever is cheapest.</summary>
public sealed class Researches : PlayerHabit
{
    /// <summary>From one visit to the next.</summary>
    const double Seconds = 600;

    InvestigationsModel research = null!;
    CurrenciesModel currencies = null!;
    UpgradeConstructionsModel buildings = null!;
    double next;

    public override IEnumerable<SimulatedPlayer.Offer> Offers
    {
        get
        {
            // With nothing to start, MinBy gives null and the list is empty; the pause is checked
            // first and spares the search.
            if (Clock.Time < next || research.AllValues.Where(CanStart).MinBy(static one => one.UpgradePrice) is not { } cheapest) return [];
            var building = cheapest.ConstructionModel;
            // The offer itself is free, as the command is what starts the work; CanStart has
            // already compared the real price with what he owns.
            return [new(cheapest.Key, building.Pos, building.Radius, new() { [CurrencyKeys.Money] = 0 }, true, () => Start(cheapest.Key))];
        }
    }

    protected override void Begin()
    {
        research = Game.Get<InvestigationsModel>();
        currencies = Game.Get<CurrenciesModel>();
        buildings = Game.Get<UpgradeConstructionsModel>();
    }

    /// <summary>More room comes first.</summary>
    bool CanStart(InvestigationModel one) => one is { IsActive: false, IsLockedByConstructionLevel: false, HasCost: true, ConstructionModel: { Lvl: > 0 } building }
        && Player.Stretch?.Contains(building.Key) == true && building.ActiveInvestigationsCount < building.MaxActiveInvestigationsCount
        && buildings.Get(building.Key).UpgradeAvailability.Type == UpgradeAvailabilityType.AtMaxLvl
        && currencies.Get(one.UpgradePriceKey).Amount >= one.UpgradePrice;

    void Start(string key)
    {
        World.Default.Execute(new StartInvestigationCommand(key));
        // While another can be started he stays at it, so one visit can fill several places. Only
        // then does the pause begin: at 1000 it lasts until 1600.
        if (research.AllValues.TrueForAll(one => !CanStart(one))) next = Clock.Time + Seconds;
    }
}
