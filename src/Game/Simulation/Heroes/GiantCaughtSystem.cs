using System.Globalization;

namespace Grellix.Game;

/// <summary>Whoever catches a giant or a prize is celebrated as for a planet. He steers on meanwhile. A prize that had to be caught in one go says what it pays: it is more than a whole herd. So does who brings Gems.</summary>
public sealed class GiantCaughtSystem(World world, UnitsModel units, CurrenciesModel currencies, TemplateCache templates, ISoundEffectService sounds) : GameSystem
{
    /// <summary>So long he may run on after the fight, and his reward still comes as soon as he lets go. Later it would lie over something else.</summary>
    const float SecondsOfVictory = 16;

    readonly EventStream<UnitEatenEvent> meals = world.Events<UnitEatenEvent>();
    readonly EventStream<HeroCollectCurrencyEventData> catches = world.Events<HeroCollectCurrencyEventData>();

    /// <summary>What the last one has paid.</summary>
    public (string Unit, BigDouble Amount) Prize { get; private set; } = ("", BigDouble.Zero);

    public override void Update(float dt)
    {
        foreach (var caught in catches)
        {
            if (caught is not { isPlayer: true, unit.Length: > 0 }) continue;
            var unit = units.Get(caught.unit);
            if ((unit.Def.isBoss || unit.IsPrize) && unit.PrimaryCurrency.Key == caught.key) Prize = (caught.unit, caught.amount);
            if (unit.IsPrize ? caught.key == unit.PrimaryCurrency.Key : caught.key == CurrencyKeys.HardCurrency || caught.key == CurrencyKeys.Money && unit is { IgnoreInGps: true, HasMaxCatchingTime: true })
            {
                var pay = Amounts.Say(BigString.ToString(caught.amount), caught.key);
                if (caught.isDoubled) pay += $". {LocalizationService.Localize("CATCH_PAYS_DOUBLE")}"; // its sign has said half of it
                if (unit.CaughtCount <= 1 && unit.Def.cost.Keys.FirstOrDefault(key => currencies.Get(key).IsQuestCategory && unit.IsCostAvailable(key)) is { } token)
                    pay += $". {string.Format(CultureInfo.InvariantCulture, LocalizationService.Localize("CATCH_COUNTS_FOR_QUEST"), $"<sprite name={token}> {LocalizationService.Localize($"ONE_{token}")}")}";
                world.PublishNextFrame(new UINotificationMessageEventData(unit.IsGiant ? UiConstants.Messages.KING_BOWS : UiConstants.Messages.RARE_CATCH, pay, LocalizationService.Localize(caught.unit), caught.unit));
            }
        }

        foreach (var meal in meals)
        {
            var unit = units.Get(meal.unitKey);
            if (!meal.catcherHeroEntityId.IsAlive || !meal.catcherHeroEntityId.Has<PlayerHeroMarker>() || !unit.Def.isBoss && !unit.IsPrize) continue;
            templates.Celebrate(meal.catcherHeroEntityId.Get<HeroComponent>().position, sounds);
            if (!unit.IsGiant) continue;
            world.System<CalmSystem>().Answer(SecondsOfVictory);
            if (unit.Def.isBoss) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.GIANT_BOWS, LocalizationService.Localize(meal.unitKey)));
        }
    }
}
