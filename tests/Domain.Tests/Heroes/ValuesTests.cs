/*
 * Checks how upgrades, skins, biomes, cold and registered boosts alter the computed values of
 * heroes, units and zones, and that the values return once the cause is gone. ValuesOf turns
 * properties into lines of text through reflection, so two snapshots compare as lists and a side
 * effect on an unrelated property shows up. Other tests call RegisterBoosts directly, with a
 * lifetime that limits how long the boost applies, or use a GuidedGame to see what units pay for
 * buildings and quests.
 */
using System.Collections;

namespace Grellix.Domain.Tests;

/// <summary>What strengthens a model changes the values that it names and no others.</summary>
public sealed class ValuesTests
{
    [Fact]
    public void A_new_game_has_the_values_of_a_restarted_one()
    {
        using var game = new PlayedGame("meadow");
        var before = ValuesOf(game);
        game.Restart();
        Assert.Equal(before, ValuesOf(game));
        // Two empty snapshots would be equal as well, so one known line has to be present.
        Assert.Contains("player.CargoSize 20", before);
    }

    [Fact]
    public void Upgrades_skins_biomes_and_cold_change_what_they_name_and_change_it_back()
    {
        // With n at 1 the formulas add 5 health, double the giant's damage and add one unit to the
        // meadow, which gives the 55, 20 and 4 expected below.
        using var game = new PlayedGame("meadow", ("upgrades", """
            ---
            key: "Feast"
            hero_group: "players"
            hero: { health: { add: "5 * n" } }
            unit_key: "giant"
            unit: { damage: { mul: "1 + n" } }
            unit_zone_key: "meadow"
            unit_zone: { unit_count: { add: "n" } }
            """));
        var player = game.Get<HeroesModel>().LocationPlayer;

        Compare(() => game.Execute(new FreeUpgradeCommand("Feast")), () => game.Execute(new ResetUpgradeCommand("Feast", minigame: false)),
            "giant.Damage 20", "meadow zone.MaxUnitCount 4", "player.Health 55");
        // The skin raises CargoSize from 20 to 30 and LoadForCarriers changes with it. Such
        // dependent values have to be listed too, or the comparison fails.
        Compare(() => game.Execute(new HeroSkinActivationCommand("Fancy_Body", "player")), () => game.Execute(new HeroSkinResetCommand("player", HeroSkinType.PlayerBody)),
            "player.ActiveBodySkin Fancy_Body", "player.CargoSize 30", "player.LoadForCarriers 15");
        Compare(() => game.Execute(new SetBiomKeyCommand("cold", player)), () => game.Execute(new SetBiomKeyCommand(null, player)),
            "player.BiomKey cold", "player.CatchingSpeed 8");

        var state = game.Get<FreezeStatesModel>().Get("grellix");
        Compare(() => state.ColdDamageAmount = 50, () => state.ColdDamageAmount = 0, "player.MovementSpeed 5");
        // The cold has been taken back by now. The 5 measured at a cold damage of 50 was half of
        // this speed.
        Assert.Equal(10, player.BoostsCache.MoveSpeedNoFreeze.Value);

        // Except leaves only lines whose text is new, so the expected lines carry the values after
        // the change. The differences are sorted, so the caller has to pass the expected lines in
        // sorted order. The second snapshot must equal the first in full, including the order of
        // its lines.
        void Compare(Action change, Action changeBack, params string[] changed)
        {
            var before = ValuesOf(game);
            change();
            Assert.Equal(changed, ValuesOf(game).Except(before).Order());
            changeBack();
            Assert.Equal(before, ValuesOf(game));
        }
    }

    [Fact]
    public void More_capacity_warms_at_once()
    {
        using var game = new PlayedGame("meadow");
        var states = game.Get<FreezeStatesModel>();
        var state = states.Get("grellix");
        var player = game.Get<HeroesModel>().LocationPlayer;
        state.ColdDamageAmount = 50;
        Assert.Equal(("frozen", 5), (state.CurrentFreezeLevel.key, player.MovementSpeed.RoundToIntUnsafe()));

        // The cold damage stays at 50 while the boost is registered, so level and speed have to
        // follow from the larger capacity alone.
        states.RegisterBoosts(Lifetime.Eternal, "grellix", new() { temperatureCapacity = new() { additive = new("400") } }, new(), BoostInfos.Initial);
        Assert.Equal(("warm", 9), (state.CurrentFreezeLevel.key, player.MovementSpeed.RoundToIntUnsafe()));
        state.ColdDamageAmount = 5000;
        // The level is frozen as it was at the start, yet the speed is 2 instead of 5: the speed
        // depends on more than the level.
        Assert.Equal(("frozen", 2), (state.CurrentFreezeLevel.key, player.MovementSpeed.RoundToIntUnsafe()));
    }

    [Fact]
    public void Modifiers_reach_those_who_come_later_but_never_the_minigame()
    {
        using var game = new PlayedGame("meadow");
        var heroes = game.Get<HeroesModel>();
        var more = new HeroBoostsDef { cargoCapacity = new() { multiplicative = new("3") } };
        // Registered before bot1 exists, so the bot has to pick this boost up when it is created.
        // The last of the three boosts depends on a condition that is judged per hero and can
        // change later.
        heroes.RegisterBoosts(Lifetime.Eternal, null, more, new(), BoostInfos.Initial, "bots");
        heroes.RegisterBoosts(Lifetime.Eternal, "", more, new(), BoostInfos.Initial);
        heroes.RegisterBoosts(Lifetime.Eternal, null, more, new(), BoostInfos.Initial, stateEnabled: hero => hero.BiomKey == "cold");

        game.Execute(new CreateConfiguredBotCommand("bot1", "bot_deliver"));
        var bot = heroes.GetByGuid("bot1");
        Assert.Equal((30, 20, 20), Sizes());
        game.Execute(new SetBiomKeyCommand("cold", bot));
        // The minigame player gets the same biome and keeps its 20, while the bot's 30 is tripled
        // to 90 by the boost for the cold.
        game.Execute(new SetBiomKeyCommand("cold", heroes.MinigamePlayer));
        Assert.Equal((90, 20, 20), Sizes());
        Assert.Equal(("Deliver_Body", 1), (bot.ActiveBodySkin, bot.CurrentHealth.RoundToIntUnsafe()));

        (int, int, int) Sizes() =>
            (bot.CargoSize.RoundToIntUnsafe(), heroes.MainPlayer.CargoSize.RoundToIntUnsafe(), heroes.MinigamePlayer.CargoSize.RoundToIntUnsafe());
    }

    /// <summary>Nobody collects what he can't use yet.</summary>
    [Theory]
    [InlineData("crumbler", "CaveCookieBase", "bakery")]
    [InlineData("woolly", "Metall2", "medal_shop")]
    [InlineData("stomper", "Metall3", "medal_shop")]
    public void Animals_bring_what_a_building_takes_once_it_stands(string animal, string currency, string building)
    {
        using var game = new GuidedGame();
        var unit = game.Get<UnitsModel>().Get(animal);
        Assert.DoesNotContain(currency, unit.CurrentCost.Keys);
        Assert.NotEmpty(unit.CurrentCost); // there is the money of the land
        // The unit model fetched earlier is read again, so its cost has to change as soon as the
        // building stands, without a restart.
        game.Build(building, 1);
        Assert.Equal(1, unit.CurrentCost[currency]);
    }

    /// <summary>Stompers that pay four times as much would be five after the second one.</summary>
    [Fact]
    public void A_quest_counts_animals_however_well_they_pay()
    {
        using var game = new GuidedGame();
        game.Write(data =>
        {
            // GetOrCreate adds the data of quests that the save doesn't hold yet, so each one can
            // be marked as started.
            foreach (var quest in game.Get<QuestsModel>().AllValues) data.Quests.Lookup.GetOrCreate(quest.QuestKey, out _).QuestStarted.Value = true;
        });
        var (units, currencies) = (game.Get<UnitsModel>(), game.Get<CurrenciesModel>());
        foreach (var unit in units.AllValues) units.RegisterBoosts(Lifetime.Eternal, unit.Key, new UnitBoostsDef { costMultiplier = new() { multiplicative = new("4") } }, new(), BoostInfos.Initial);

        var wanted = units.AllValues.SelectMany(static unit => unit.CurrentCost).Where(pay => currencies.Get(pay.Key).IsQuestCategory).ToList();
        // Assert.All passes on an empty list, so a known quest currency has to be in it first.
        Assert.Contains(wanted, static pay => pay.Key == "Clog");
        Assert.All(wanted, static pay => Assert.Equal(1, pay.Value));
        // Shows that the multiplier did take effect; otherwise the ones above would prove nothing.
        Assert.Equal(4, units.Get("lampling").CurrentCost["Event_Light"]); // that is what the tent of a feast sells
    }

    [Fact]
    public void The_price_of_a_unit_follows_all_that_it_names()
    {
        using var game = new PlayedGame("meadow");
        var units = game.Get<UnitsModel>();
        var flake = units.Get("flake");
        using var money = new LifetimeController();
        // Created once and read after each change. If the computed value missed something it
        // depends on, the old price would come back.
        var read = new Computed<string>(Lifetime.Eternal, () => string.Join(", ", flake.CurrentCost.Select(cost => $"{cost.Key} {cost.Value}")));

        Assert.Equal("SnowFlake 5", read.Value); // no quest asks for feathers
        game.Write(data => data.Constructions.Get("upgrades").Lvl.Value = 3);
        Assert.Equal("SnowFlake 7", read.Value);
        units.RegisterBoosts(money.Lifetime, "flake", new UnitBoostsDef { costMultiplier = new() { multiplicative = new("1.5") } }, new(), BoostInfos.Initial);
        // The boost multiplies the price that the level has already raised: 7 × 1.5 = 10.5.
        Assert.Equal("SnowFlake 10.5", read.Value);
        // Ending the lifetime withdraws the boost but not the level of the construction, so the
        // price falls to 7 and not to 5.
        money.End();
        Assert.Equal("SnowFlake 7", read.Value);

        var giant = units.Get("giant");
        Assert.Equal([giant], units.BossUnits);
        giant.HitCount = 3;
        Assert.Equal(16, giant.Damage);
    }

    /// <summary>Every value that can be read of heroes, units and zones.</summary>
    static List<string> ValuesOf(PlayedGame game)
    {
        // The suffix keeps a zone apart from a unit with the same key, and the casts let three
        // kinds of model share one list.
        IEnumerable<(string Name, object Model)> models =
        [
            .. game.Get<HeroesModel>().AllValues.Select(hero => (hero.Guid, (object)hero)),
            .. game.Get<UnitsModel>().AllValues.Select(unit => (unit.Key, (object)unit)),
            .. game.Get<UnitZonesModel>().AllValues.Select(zone => ($"{zone.Key} zone", (object)zone)),
        ];
        // Properties of other reference types, such as links to models, are left out. A string
        // passes the filter because it is enumerable, but it is printed whole instead of letter by
        // letter. Collections are joined in their own order, so a mere reordering counts as a
        // change.
        return
        [
            .. from model in models
               from property in model.Model.GetType().GetProperties()
               where property.PropertyType.IsValueType || property.PropertyType.IsAssignableTo(typeof(IEnumerable))
               let value = property.GetValue(model.Model)
               select $"{model.Name}.{property.Name} {(value is IEnumerable many and not string ? string.Join(", ", many.Cast<object>()) : value)}",
        ];
    }
}
