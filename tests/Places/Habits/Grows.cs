/*
 * Turns each laboratory base of the current stretch into at most one offer, either to finish a
 * build that is ready or to pay for the next one. Offers picks the buildings, OfferOf chooses
 * between the two cases, and Pay runs when the paid offer is taken. Begin must have fetched both
 * models before Offers is read.
 */
namespace Grellix.Tests;

/// <summary>Pays for the next size, and grows as soon as it is ready.</summary>
public sealed class Grows : PlayerHabit
{
    UpgradeConstructionsModel buildings = null!;
    ConstructionsProgressModel builds = null!;

    /// <summary>
    /// TryGet drops buildings without a progress entry, so the Get further down finds one. Builds
    /// still in progress offer nothing.
    /// </summary>
    public override IEnumerable<SimulatedPlayer.Offer> Offers => buildings.Values
        .Where(building => building.Model.Category == ConstructionCategory.LabBase && builds.TryGet(building.Key, out var build) && !build.InProgress && Player.Stretch?.Contains(building.Key) == true)
        .Select(building => (building, builds.Get(building.Key))).SelectMany(pair => OfferOf(pair.building, pair.Item2));

    protected override void Begin()
    {
        buildings = Game.Get<UpgradeConstructionsModel>();
        builds = Game.Get<ConstructionsProgressModel>();
    }

    IEnumerable<SimulatedPlayer.Offer> OfferOf(UpgradeConstructionModel building, ConstructionProgressModel build)
    {
        var model = building.Model;
        // Finishing comes before paying and costs nothing. Otherwise an upgrade that is too dear
        // is offered as well, with its price but with the flag false.
        if (build is { CanBeFinished: true, IsFinished: false }) yield return new(model.Key, model.Pos, model.Radius, new() { [CurrencyKeys.Money] = 0 }, true, () => World.Default.InitiateFlowOfTap(new HeroEvolutionFlow(model.Key)).Forget());
        else if (building.UpgradeAvailability.Type is UpgradeAvailabilityType.Available or UpgradeAvailabilityType.NoEnoughCurrency)
            yield return new(model.Key, model.Pos, model.Radius, building.UpgradePrices, building.UpgradeAvailability.Type == UpgradeAvailabilityType.Available, () => Pay(model, build));
    }

    /// <summary>From now on it grows.</summary>
    void Pay(ConstructionModel building, ConstructionProgressModel build)
    {
        World.Default.Execute(new RestartConstructionProgressCommand(building.Key, build.Key));
        Player.Note($"{building.Key} begins", building.NextLvl);
        // The skip acts on the build that the restart has just set going, so it has to come
        // second.
        if (Player.IsImpatient) World.Default.Execute(new SkipConstructionProgressCommand(build.Key));
    }
}
