namespace Grellix.Game.Tests;

/// <summary>Games that players of earlier versions have saved.</summary>
public class VersionTests
{
    public static TheoryData<string> Games => [.. KeptGame.OfVersions];

    [Theory]
    [MemberData(nameof(Games))]
    public void A_game_of_each_version_goes_on_with_all_that_the_player_had(string name)
    {
        var kept = KeptGame.Read(name);
        var before = Possessions(UdRoot.FromMemory(static args => new GameData(args), kept.Save).Value);
        Action<WholeGame> lookAgain = game =>
        {
            for (var i = 0; i < 300; i++) Frame.Turn(PlayedPlace.Step);
            Assert.Empty(game.Warnings);
            var now = Possessions(game.Data);
            Assert.Empty(before.Where(had => now.GetValueOrDefault(had.Key) < had.Value).Select(had => $"{had.Key} was {had.Value} and is {now.GetValueOrDefault(had.Key)}"));
        };
        WholeGame.Play([lookAgain, lookAgain, lookAgain], content: "", beginning: new Beginning(kept));
    }

    /// <summary>The first version didn't show the levels that its players had earned.</summary>
    [Theory]
    [InlineData("first/Minute12", 4)]
    [InlineData("second/Frostcap", 13)]
    public void He_comes_to_the_level_that_he_had_earned_and_stays_there(string name, int level)
    {
        Action<WholeGame> play = game =>
        {
            new SimulatedPlayer(game).Play(30);
            Assert.Equal(level, game.Get<LocationsModel>().Main.CurrentLevel);
        };
        WholeGame.Play([play, play], content: "", beginning: new Beginning(KeptGame.Read(name)));
    }

    /// <summary>Whatever counts for the player, by its name.</summary>
    static Dictionary<string, double> Possessions(GameData data)
    {
        var all = new Dictionary<string, double>();
        foreach (var location in data.Locations.Lookup) all[$"level in {location.MyKey}"] = Math.Max(location.NewLevelIndex.Value, location.LevelIndex.Value);
        foreach (var currency in data.Currencies.Lookup) all[$"amount of {currency.MyKey}"] = ((BigDouble)currency.Amount.Value).ToDoubleUnsafe();
        foreach (var building in data.Constructions.Lookup) all[$"level of {building.MyKey}"] = building.Lvl.Value;
        foreach (var upgrade in data.Upgrades.Lookup) all[$"levels of {upgrade.MyKey}"] = upgrade.Lvl.Value;
        foreach (var card in data.Cards.Lookup) all[$"card {card.MyKey}"] = card.CurrentPartsCount.Value;
        foreach (var unit in data.Units.Lookup) all[$"caught {unit.MyKey}"] = unit.CaughtCount.Value;
        foreach (var quest in data.Quests.Lookup.ExceptBy(MigrationConstants.FORMER_QUESTS, static quest => quest.MyKey)) all[$"quest {quest.MyKey}"] = (quest.QuestStarted.Value ? 1 : 0) + (quest.QuestFinished.Value ? 1 : 0);
        foreach (var skin in data.HeroSkinsRepo.AllSkins) all[$"skin {skin.MyKey}"] = skin.IsUnlocked.Value ? 1 : 0;
        foreach (var helpers in data.Heroes.HeroByGuid.GroupBy(static hero => hero.HeroKey.Value)) all[$"{helpers.Key} heroes"] = helpers.Count();
        all["seconds played"] = data.Playtime.Seconds.Value;
        return all;
    }
}
