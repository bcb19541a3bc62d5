/*
 * Turns a save into a flat dictionary from readable names to numbers, so that two states of a game
 * can be compared entry by entry. In builds that dictionary, either from the bytes of a save or
 * from data already loaded, and Lost reports each entry that went down between two of them. The
 * prefixes for currencies and cards are shared with CanBeSpent, which tells by them what may
 * rightly shrink.
 */
using Grellix.Domain;
using Grellix.Framework;

namespace Grellix.Tests;

/// <summary>Whatever counts for the player, by its name.</summary>
public static class Possessions
{
    /// <summary>What one spends. All else only grows.</summary>
    const string Amount = "amount of ", Card = "card ";

    /// <summary>Upgrades of this kind last for one flight.</summary>
    const string OfFlight = "_Minigame";

    public static Dictionary<string, double> In(ReadOnlyMemory<byte> save) => In(UdRoot.FromMemory(static args => new GameData(args), save).Value);

    public static Dictionary<string, double> In(GameData data)
    {
        var all = new Dictionary<string, double>();
        // The higher of the two indices counts: with 4 as the new one and 3 as the old one, the
        // entry is 4.
        foreach (var location in data.Locations.Lookup) all[$"level in {location.MyKey}"] = Math.Max(location.NewLevelIndex.Value, location.LevelIndex.Value);
        foreach (var currency in data.Currencies.Lookup) all[$"{Amount}{currency.MyKey}"] = ((BigDouble)currency.Amount.Value).ToDoubleUnsafe();
        foreach (var building in data.Constructions.Lookup) all[$"level of {building.MyKey}"] = building.Lvl.Value;
        // Left in, upgrades that end with their flight would turn up in Lost.
        foreach (var upgrade in data.Upgrades.Lookup.Where(static upgrade => !upgrade.MyKey.EndsWith(OfFlight, StringComparison.Ordinal))) all[$"levels of {upgrade.MyKey}"] = upgrade.Lvl.Value;
        foreach (var card in data.Cards.Lookup) all[$"{Card}{card.MyKey}"] = card.CurrentPartsCount.Value;
        foreach (var unit in data.Units.Lookup) all[$"caught {unit.MyKey}"] = unit.CaughtCount.Value;
        // 0 is not started, 1 started, 2 also finished, so a finished quest that opens again drops
        // and shows as lost.
        foreach (var quest in data.Quests.Lookup.ExceptBy(MigrationConstants.FORMER_QUESTS, static quest => quest.MyKey)) all[$"quest {quest.MyKey}"] = (quest.QuestStarted.Value ? 1 : 0) + (quest.QuestFinished.Value ? 1 : 0);
        foreach (var skin in data.HeroSkinsRepo.AllSkins) all[$"skin {skin.MyKey}"] = skin.IsUnlocked.Value ? 1 : 0;
        // A kind without any hero gets no entry, which Lost reads as 0.
        foreach (var helpers in data.Heroes.HeroByGuid.GroupBy(static hero => hero.HeroKey.Value)) all[$"{helpers.Key} heroes"] = helpers.Count();
        all["seconds played"] = data.Playtime.Seconds.Value;
        return all;
    }

    public static bool CanBeSpent(string name) => name.StartsWith(Amount, StringComparison.Ordinal) || name.StartsWith(Card, StringComparison.Ordinal);

    /// <summary>What the player has less of than before, in words.</summary>
    public static IEnumerable<string> Lost(Dictionary<string, double> before, Dictionary<string, double> now) =>
        before.Where(had => now.GetValueOrDefault(had.Key) < had.Value).Select(had => $"{had.Key} was {had.Value} and is {now.GetValueOrDefault(had.Key)}");
}
