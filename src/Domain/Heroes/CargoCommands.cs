/*
 * Carries a hero's load from the catch to the sale. The saved hero has two linked figures: Cargo,
 * the space taken, and Currencies, the goods by key. PutCargoToHeroCommand adds a catch, the
 * take-over commands shift goods from a hero to a bot, and MaterializedHeroCargoCommand pays them
 * out at a construction; the rest empty, trim or rescale a load. Several handlers set Cargo to
 * zero once Currencies is empty, so that a hold isn't filled by nothing.
 */
using System.Numerics;

namespace Grellix.Domain;

/// <summary>Loads a caught unit. Whether it fits was decided before the hunt.</summary>
public readonly record struct PutCargoToHeroCommand(string HeroGuid, string UnitKey, Vector3 Position, Dictionary<string, BigDouble>? ExtraCurrency) : ICommand;

/// <param name="multiplier">2 if what it pays was doubled by luck.</param>
/// <param name="position">Where the unit was caught.</param>
public readonly record struct UnitAddedToCargoEvent(int multiplier, Vector3 position);

/// <param name="unit">Whom a hero has caught.</param>
/// <param name="isDoubled">Luck has doubled the amount.</param>
public readonly record struct HeroCollectCurrencyEventData(string key, BigDouble amount, bool isPlayer, string unit = "", bool isDoubled = false);

public sealed class PutCargoToHeroCommandHandler(HeroesModel heroes, UnitsModel units, CurrenciesModel currencies, LoadModel load) : ICommandHandler<PutCargoToHeroCommand>
{
    public void Execute(CommandContext context, PutCargoToHeroCommand command)
    {
        var hero = heroes.GetByGuid(command.HeroGuid);
        var unit = units.Get(command.UnitKey);
        // The hero's extra size makes the unit take less room, and rounding up keeps the figure
        // whole: a size of 10 with an extra of 0.5 takes 10 / 1.5, which becomes 7.
        load.Put(context, hero, unit, BigDouble.Ceiling(unit.Size / (1 + hero.GetExtraSizePercent(unit.BoostTag))));

        // Rolled once a catch, so its currencies share the same luck.
        var luck = RandomUtils.Roll(hero.DoubleResourceChance) ? 2 : 1;
        // Extra currency is loaded like the unit's own, but its result isn't passed to AddCatch.
        if (command.ExtraCurrency is not null)
            foreach (var (key, amount) in command.ExtraCurrency)
                Add(key, amount);
        // Taken once before the loop, because the same seconds go with each currency of the unit.
        // Null, for a hero other than the player or a unit outside the income, switches AddCatch
        // off.
        var seconds = hero.IsPlayer && !unit.IgnoreInGps ? currencies.TakeHuntSeconds(unit.PrimaryCurrency.Key) : (float?)null; // prizes are priced by the income, and no part of it
        foreach (var (key, amount) in unit.CurrentCost)
        {
            // Add returns what was really loaded, after boosts, luck and rounding, so the catch
            // isn't recorded at its listed cost.
            var worth = Add(key, amount);
            if (seconds is { } hunted) currencies.Get(key).Data.AddCatch(worth, hunted);
        }

        // Carries the roll itself, so it says 2 even if each currency was exempt from doubling.
        context.PublishEvent(new UnitAddedToCargoEvent(luck, command.Position));

        BigDouble Add(string key, BigDouble amount)
        {
            // Used as a whole factor, so 1.5 means half as much again; the extra size above has 1
            // added to it first.
            amount *= hero.GetExtraCurrencyPercent(key);
            // Quest and event currencies keep their amount whatever the luck.
            var isDoubled = luck > 1 && currencies.Get(key) is { HasQuest: false, IsEvent: false };
            if (isDoubled) amount *= luck;
            // Rounding comes after both factors: 1.3 of the hard currency doubled is 2.6 and
            // becomes 3, where rounding first would give 2.
            amount = key == CurrencyKeys.HardCurrency ? BigDouble.Round(amount) : currencies.Get(key).TakeWhole(amount);
            var carried = hero.Data.Currencies;
            if (carried.TryGetValue(key, out var before)) carried[key] = before + amount;
            else Insert(carried, key, amount);
            context.Execute(new CollectResourceCommand(key, amount));
            context.PublishEvent(new HeroCollectCurrencyEventData(key, amount, hero.IsPlayer, unit.Key, isDoubled));
            return amount;
        }
    }

    /// <summary>In the order of their table: so each keeps its place below the hold, whatever was caught first.</summary>
    void Insert(UdDictValue<BigDouble> carried, string key, BigDouble amount)
    {
        // The list must be complete before Clear, as it is read from the same dictionary. A key
        // that the currency table lacks has index -1 and goes to the front.
        var all = carried.Append(new(key, amount)).OrderBy(one => currencies.AllValues.FindIndex(currency => currency.Key == one.Key)).ToList();
        carried.Clear();
        foreach (var (currency, sum) in all) carried.Add(currency, sum);
    }
}

/// <summary>A hero has come to a construction and sells there what it takes.</summary>
public readonly record struct SaleCargoHeroCommand(string HeroGuid, string SaleKey) : ICommand;

public sealed class SaleCargoHeroCommandHandler(RatesModel rates) : ICommandHandler<SaleCargoHeroCommand>
{
    public void Execute(CommandContext context, SaleCargoHeroCommand command)
    {
        context.Execute(new MaterializedHeroCargoCommand(command.HeroGuid, command.SaleKey));
        // The guid must match exactly, so neither a bot nor a creature saved under another guid,
        // such as PLAYER_GUID plus a location key, is noted.
        if (command.HeroGuid == CoreConstants.Heroes.PLAYER_GUID) rates.NoteSale();
    }
}

/// <summary>Turns cargo into currencies. What exceeds their maximum is lost.</summary>
public readonly record struct MaterializedHeroCargoCommand(string HeroGuid, string SaleKey) : ICommand;

/// <summary>A bot has brought something in. It is shown with a delay.</summary>
public readonly record struct DelayedCurrencyReceivedEventData(string currencyKey, CurrencyCategory category, BigDouble amount);

public sealed class MaterializedHeroCargoCommandHandler(
    HeroesModel heroes, CurrenciesModel currencies, CargoCollectModel collected, TutorialsModel tutorials, IAnalytics analytics)
    : ICommandHandler<MaterializedHeroCargoCommand>
{
    public void Execute(CommandContext context, MaterializedHeroCargoCommand command)
    {
        var hero = heroes.GetByGuid(command.HeroGuid);
        if (tutorials.CurrentTutorialModel is { CurrentStage: 1 }) analytics.Send("first_empty_cargo");
        // Called while the load is still there, since the loop below takes it away.
        if (hero.CurrentCargo > BigDouble.Zero) hero.NoteLoad();

        // Walks the currency table and not the hero's own dictionary, so entries can be removed
        // from the latter on the way.
        foreach (var currency in currencies.AllValues)
        {
            if (currency.SaleConstruction != command.SaleKey || !hero.Data.Currencies.TryGetValue(currency.Key, out var amount)) continue;
            if (currency.HasMaxAmount) currency.Data.AddAmount(amount, currency.MaxAmount);
            else currency.Data.AddAmount(amount);
            // The event, the helpers' tally and the collected sums get the full amount, even if
            // the maximum has cut what was credited.
            if (hero.IsBot) context.PublishEvent(new DelayedCurrencyReceivedEventData(currency.Key, currency.Category, amount));
            if (hero.BotBehaviour == BotBehaviour.Catcher) currency.Data.HelpersCatch.Value += amount;
            collected.Add(currency.Key, amount);
            hero.Data.Currencies.Remove(currency.Key);
        }

        // Only a sale at home frees the hold and counts as cargo sold; another construction takes
        // its currencies and leaves Cargo as it is.
        if (command.SaleKey != ConstructionModel.HomeKey) return;
        hero.Data.Cargo.Value = BigDouble.Zero;
        context.Execute(new IncrementGamePropertyIntCommand(GameProperties.Ints.CargoSold, 1));
    }
}

/// <summary>A bot takes over part of a hero's load, to carry it home.</summary>
/// <param name="CargoToTake">The part of the load.</param>
/// <param name="CarrierGuid">The bot.</param>
/// <param name="HeroGuid">Who gives.</param>
public readonly record struct TakeDeliveryCargoFromHeroCommand(BigDouble CargoToTake, string CarrierGuid, string HeroGuid) : ICommand;

public sealed class TakeDeliveryCargoFromPlayerCommandHandler(HeroesModel heroes, CurrenciesModel currencies, ConstructionsModel constructions)
    : ICommandHandler<TakeDeliveryCargoFromHeroCommand>
{
    public void Execute(CommandContext context, TakeDeliveryCargoFromHeroCommand command)
    {
        var carrier = heroes.GetByGuid(command.CarrierGuid);
        var hero = heroes.GetByGuid(command.HeroGuid);
        var source = hero.Data;
        // Besides refusing an empty transfer, this keeps the division below from having a zero
        // divisor.
        if (command.CargoToTake == BigDouble.Zero || source.Cargo.Value == BigDouble.Zero) throw new InvalidOperationException("Cannot take zero cargo!");
        hero.NoteLoad();

        // Capped at 1, so a request larger than the load takes no more than there is of each
        // currency.
        var share = BigDouble.Min(command.CargoToTake / source.Cargo.Value, 1);
        var home = constructions.Get(carrier.DeliveryConstruction);
        // Works on a copy, because the loop changes and removes entries.
        foreach (var (key, amount) in source.Currencies.ToList())
        {
            // Goods that the bot's home construction doesn't take stay with the hero.
            if (currencies.Get(key).SaleConstruction != home.SaleConstructionKey) continue;

            // Rounded up to whole pieces, but never above what is there: taking 30 of a load of
            // 120 is a share of 0.25, so of 10 coins 3 go and 7 stay.
            var taken = BigDouble.Min(BigDouble.Ceiling(amount * share), amount);
            carrier.Data.Currencies[key] = carrier.Data.Currencies.TryGetValue(key, out var before) ? before + taken : taken;
            // A rest below 1 is dropped with its entry: 3.5 at a share of 0.8 hands over 3, and
            // the 0.5 is gone.
            if (amount - taken < 1) source.Currencies.Remove(key);
            else source.Currencies[key] = amount - taken;
        }

        source.Cargo.Value -= command.CargoToTake;
        carrier.Data.Cargo.Value += command.CargoToTake;
        // Both sides need this. A bot that found nothing to take mustn't have a filled hold, and
        // rounding up can strip the hero early: a single coin goes entirely at a share of 0.25,
        // though three quarters of Cargo would remain.
        DropEmptyLoad(carrier.Data);
        DropEmptyLoad(source);
    }

    static void DropEmptyLoad(HeroData hero)
    {
        if (hero.Currencies.Count == 0) hero.Cargo.Value = BigDouble.Zero;
    }
}

/// <summary>A bot takes over what a hero has for a feast, and whatever else weighs nothing. To the bot it is one piece.</summary>
/// <param name="CarrierGuid">The bot.</param>
/// <param name="HeroGuid">Who gives.</param>
public readonly record struct TakeFeastLoadCommand(string CarrierGuid, string HeroGuid) : ICommand;

public sealed class TakeFeastLoadCommandHandler(HeroesModel heroes, CurrenciesModel currencies, ConstructionsModel constructions) : ICommandHandler<TakeFeastLoadCommand>
{
    public void Execute(CommandContext context, TakeFeastLoadCommand command)
    {
        var (carrier, source) = (heroes.GetByGuid(command.CarrierGuid), heroes.GetByGuid(command.HeroGuid).Data);
        var home = constructions.Get(carrier.DeliveryConstruction).SaleConstructionKey;
        // Decides how much may go: from a load without weight everything that the home
        // construction takes, otherwise only event currencies.
        var weighsNothing = source.Cargo.Value == BigDouble.Zero;
        foreach (var (key, amount) in source.Currencies.ToList())
        {
            if (currencies.Get(key) is not { } currency || currency.SaleConstruction != home || !(currency.IsEvent || weighsNothing)) continue;
            carrier.Data.Currencies[key] = carrier.Data.Currencies.TryGetValue(key, out var before) ? before + amount : amount;
            source.Currencies.Remove(key);
        }

        // Gives the bot a load of at least 1, so that it doesn't pass for empty: 0 becomes 1,
        // while 40 stays 40.
        if (carrier.Data.Currencies.Count > 0) carrier.Data.Cargo.Value = BigDouble.Max(carrier.CurrentCargo, 1);
        if (source.Currencies.Count == 0) source.Cargo.Value = BigDouble.Zero;
    }
}

/// <summary>The hero loses its load, and with it what is lost on death.</summary>
public readonly record struct EmptyCargoHeroCommand(string HeroGuid) : ICommand;

public sealed class EmptyCargoHeroCommandHandler(HeroesModel heroes, CurrenciesModel currencies) : ICommandHandler<EmptyCargoHeroCommand>
{
    public void Execute(CommandContext context, EmptyCargoHeroCommand command)
    {
        var hero = heroes.GetByGuid(command.HeroGuid).Data;
        hero.Cargo.Value = BigDouble.Zero;
        // Removes unknown currencies along with those lost on death. What is kept stays in
        // Currencies with Cargo at zero, which is the weightless load that TakeFeastLoadCommand
        // accepts. The keys are copied first, since removal changes the dictionary.
        foreach (var key in hero.Currencies.Keys.Where(key => !currencies.TryGet(key, out var currency) || currency.LoseOnDeath).ToList()) hero.Currencies.Remove(key);
    }
}

/// <summary>Takes some currencies out of a load.</summary>
public readonly record struct RemoveHeroCargoCurrenciesCommand(string HeroGuid, List<string> CurrencyKeys) : ICommand;

public sealed class RemoveHeroCargoCurrenciesCommandHandler(HeroesModel heroes) : ICommandHandler<RemoveHeroCargoCurrenciesCommand>
{
    public void Execute(CommandContext context, RemoveHeroCargoCurrenciesCommand command)
    {
        if (!heroes.TryGetByGuid(command.HeroGuid, out var hero))
        {
            Log.Error($"{command.HeroGuid} not found");
            return;
        }

        foreach (var key in command.CurrencyKeys) hero.Data.Currencies.Remove(key);
        // Room is freed only when nothing is left; a partial removal doesn't change Cargo.
        if (hero.Data.Currencies.Count == 0) hero.Data.Cargo.Value = BigDouble.Zero;
    }
}

/// <summary>Keeps the load's share of a capacity that has changed.</summary>
public readonly record struct RescaleHeroCargoCommand(string HeroGuid) : ICommand;

public sealed class RescaleHeroCargoCommandHandler(HeroesModel heroes) : ICommandHandler<RescaleHeroCargoCommand>
{
    public void Execute(CommandContext context, RescaleHeroCargoCommand command)
    {
        if (!heroes.TryGetByGuid(command.HeroGuid, out var hero)) return;
        // A load of 50 in a capacity of 100 becomes 75 when the capacity grows to 150. With no
        // previous size there is no share to keep, so the load stays and only the size is
        // remembered.
        if (hero.PreviousCargoSize > BigDouble.Zero) hero.Data.Cargo.Value = hero.CurrentCargo / hero.PreviousCargoSize * hero.CargoSize;
        // Must follow the calculation, which needs the old size; a second call without a change in
        // capacity then alters nothing.
        hero.PreviousCargoSize = hero.CargoSize;
    }
}
