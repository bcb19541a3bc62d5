/*
 * Forges artefacts in a small economy built from the YAML texts below, and checks cost, power,
 * effects, cooldown and what survives a restart. Start builds the game, Put lays materials into
 * the forge, and Craft refills the purse and runs the command on top of Put. The expected numbers
 * follow from the formulas in the texts, so a change there must be carried into the tests. Models
 * taken from a game belong to the time before Restart and must be fetched again after it.
 */
namespace Grellix.Domain.Tests;

public class ArtefactTests
{
    /// <summary>
    /// Power is the base times the factor of each material. Ore 300 gives 100 * 4 ^ 0.5 = 200;
    /// Water 440 multiplies this by 5.4 ^ 0.5, which makes about 464.76. HardCurrency has no root:
    /// 100 pieces double the power.
    /// </summary>
    const string PLAN = """
        ---
        key: "ArtefactForge"
        base_power: 100
        premium_resource_return: 0.5
        cooldown_seconds: 1800
        material: { Ore: { mul: "(1 + n / 100) ^ 0.5" }, Water: { mul: "(1 + n / 100) ^ 0.5" }, HardCurrency: { mul: "1 + n / 100" } }
        """;

    /// <summary>
    /// The factor uses the rarity as a number. Epic counts as 3, so a forge power of 200 becomes
    /// 200 * 2.5 = 500.
    /// </summary>
    const string ARTEFACTS = """
        ---
        key: "Default"
        is_premium: false
        rarity_mult: "1 + 0.5 * r"
        rarities: [{ weight: 75, rarity: "Common" }, { weight: 25, rarity: "Epic" }]
        ---
        key: "Golden"
        rarity_mult: "1 + 0.5 * r"
        rarities: [{ weight: 100, rarity: "Legendary" }]
        cost: { HardCurrency: 20 }
        """;

    /// <summary>
    /// Only "speed" and "load" are within reach of the Default artefacts made here, with equal
    /// chances. "strong" and "rare" have huge weights, so if their limits on power or rarity were
    /// ignored, they would be drawn almost each time.
    /// </summary>
    const string MODIFIERS = """
        ---
        key: "speed"
        min_power: 0
        weight: 1
        hero: { move_speed: { percent: "k * n / 10" } }
        ---
        key: "load"
        min_power: 0
        weight: 1
        hero: { cargo_capacity: { percent: "k * n / 10" } }
        ---
        key: "strong"
        min_power: 1000
        weight: 1000000
        hero: { health: { percent: "k * n / 10" } }
        ---
        key: "rare"
        min_power: 0
        min_rarity: 5
        weight: 1000000
        hero: { health: { percent: "k * n / 10" } }
        """;

    /// <summary>
    /// Level 3 of Forge_Return gives back 0.3 of the materials. Level 5 of Forge_Second gives 50
    /// percent, which adds a second effect at half strength.
    /// </summary>
    const string UPGRADES = """
        ---
        key: "Forge_Return"
        max_level: [10]
        price: {}
        artefact: { resources_return: { add: "0.1 * n" } }
        ---
        key: "Forge_Second"
        max_level: [10]
        price: {}
        artefact: { additional_modifier_percent: { add: "10 * n" } }
        """;

    /// <summary>The well holds another 60 pieces of water, which aren't in the purse yet.</summary>
    [Theory]
    [InlineData("Ore 99", "Ore 99", "Default", 100, "")]
    [InlineData("Ore 100", "Ore 100", "Default", 141.4213562, "Ore 100")]
    [InlineData("Ore 900, Water 500", "Ore 300", "Default", 200, "Ore 300")]
    [InlineData("Ore 300, Water 440", "Ore 300, Water 440", "Default", 464.7580015, "Ore 300, Water 440")]
    [InlineData("Ore 300, Water 440", "Ore 300, Water 500", "Default", 489.8979486, "")]
    [InlineData("Ore 300, HardCurrency 120", "Ore 300, HardCurrency 100", "Golden", 400, "Ore 300, HardCurrency 120")]
    [InlineData("Ore 300, HardCurrency 119", "Ore 300, HardCurrency 100", "Golden", 400, "")] // the golden one costs another 20
    public void What_is_put_in_gives_power_and_is_spent(string purse, string amounts, string artefact, double power, string spent) => OwnThread.Run(() =>
    {
        using var game = Start();
        foreach (var (key, amount) in Parse(purse)) game[key] = amount;
        // The water gathered meanwhile waits in the well: 440 and 60 would make 500, yet putting
        // in 500 must fail.
        game.Wait(60);
        var plan = Put(game, amounts);
        // The power is shown even when the purse can't pay for it. Ore 99 leaves it at the base of
        // 100; Ore 100 is the first amount here that counts.
        Assert.Equal(power, plan.TotalPower);

        using (new LogCapture()) game.Execute(new CreateArtefactCommand(plan.Key, artefact));

        // Compares the purse with what is left; materials that weren't touched drop out, so an
        // empty text means that nothing was paid.
        var gone = Parse(purse).ConvertAll(entry => (entry.Key, Amount: entry.Amount - game[entry.Key]));
        Assert.Equal(spent, string.Join(", ", gone.Where(static entry => entry.Amount > 0).Select(static entry => $"{entry.Key} {entry.Amount}")));
        Assert.Equal(spent.Length > 0 ? [power] : [], game.Get<ArtefactsModel>().Values.Select(made => made.ForgePower));
        // Success locks the forge and empties it; after a refusal it stays open and keeps what was
        // put in.
        Assert.Equal(spent.Length == 0, plan.IsUnlocked);
        Assert.Equal(spent.Length == 0, plan.Materials[0].Amount > 0);
    });

    [Fact]
    public void The_worn_one_counts_until_it_is_replaced() => OwnThread.Run(() =>
    {
        using var game = Start();
        var (artefacts, hero) = (game.Get<ArtefactsModel>(), game.Get<HeroesModel>().MainPlayer);
        game.Write(data => data.Upgrades.Get("Forge_Second").Lvl.Value = 5);
        Craft(game);
        var first = artefacts.Values[0];
        // Two effects exist, but cargo 10 and speed 4 are the plain values: an artefact does
        // nothing until it is selected.
        Assert.Equal((10, 4, 2, true), (hero.CargoSize, hero.GetParameterValue(HeroParameter.MoveSpeed), first.ModifiersCount, artefacts.HasNewArtefact));

        game.Execute(new SelectArtefactCommand(first.Guid));
        var power = first.Power;
        // The name is that of the first, full effect. At power 500, "k * n / 10" is 50 percent for
        // it and 25 for the second, so cargo becomes 15 or 12.5.
        var strength = (first.ArtefactNameKey == "load" ? 1 : 0.5) * power / 1000;
        Assert.Equal((200 * (1 + 0.5 * first.Rarity), 10 * (1 + strength)), (power, hero.CargoSize)); // the second effect is half as strong
        Assert.Equal((first, false), (artefacts.CurrentArtefact, artefacts.HasNewArtefact));

        Craft(game);
        var second = artefacts.Values[1];
        Assert.NotEqual(first.ArtefactNameKey, second.ArtefactNameKey);
        Assert.Equal(1, second.ModifiersCount); // the other one is all that is left
        game.Execute(new SelectArtefactCommand(second.Guid));
        game.Execute(new SelectArtefactCommand(first.Guid)); // too late
        // The last value shows that the first artefact's effects are gone: the parameter which the
        // second doesn't raise is back at its plain value, cargo 10 or speed 4 * 2.5 = 10.
        Assert.Equal((second, true, 10), (artefacts.CurrentArtefact, first.IsDeleted, second.ArtefactNameKey == "load" ? hero.GetParameterValue(HeroParameter.MoveSpeed) * 2.5 : hero.CargoSize));

        game.Restart();
        artefacts = game.Get<ArtefactsModel>();
        // Compared by Guid, as the restart makes new models. The replaced artefact is still in the
        // list, so the count stays 2.
        Assert.Equal((second.Guid, 2, false), (artefacts.CurrentArtefact!.Guid, artefacts.Values.Count, artefacts.HasNewArtefact));
    });

    [Fact]
    public void A_share_of_the_materials_comes_back() => OwnThread.Run(() =>
    {
        using var game = Start();
        game.Write(data => data.Upgrades.Get("Forge_Return").Lvl.Value = 3);
        Craft(game, "Ore 200, Water 100");
        // The share isn't in the purse yet; it comes as drops. Opening them adds 0.3 of 200 and of
        // 100.
        Assert.Equal((800, 900), (game["Ore"], game["Water"]));
        game.OpenDrops();
        Assert.Equal((860, 930), (game["Ore"], game["Water"]));
    });

    [Theory]
    [InlineData(1799, false)]
    [InlineData(1801, true)]
    [InlineData(-86400, true)] // whoever puts his clock back needn't wait for a day
    public void The_forge_cools_down(int secondsLater, bool isUnlocked) => OwnThread.Run(() =>
    {
        using var game = Start();
        Craft(game);
        game.Wait(secondsLater);
        Assert.Equal(isUnlocked, Put(game, "Ore 100").CanBeCrafted);
    });

    [Fact]
    public void Rarities_come_as_often_as_they_are_told() => OwnThread.Run(() =>
    {
        using var game = Start();
        const int count = 2000;
        // The command makes one each time without a wait; the cooldown shows in CanBeCrafted.
        for (var i = 0; i < count; i++) Craft(game);
        var made = game.Get<ArtefactsModel>().Values;
        // Weight 25 of 100 leads to about 500 of 2000, and 440 to 560 are accepted.
        Assert.InRange(made.Count(static one => one.Rarity == 3), count * 0.22, count * 0.28);
        Assert.InRange(made.Count(static one => one.ArtefactNameKey == "load"), count * 0.46, count * 0.54);
    });

    [Fact]
    public void Effects_that_no_longer_exist_are_taken_off() => OwnThread.Run(() =>
    {
        using var game = Start();
        game.Write(data =>
        {
            foreach (var key in new[] { "speed", "gone" })
            {
                // Writes straight into the save, as the forge would never pick an effect without a
                // definition. One artefact keeps "speed" after loading, the other loses both
                // effects.
                var old = data.Artefacts.Lookup.GetOrCreate($"only {key}", out _);
                old.ArtefactKey.Value = "Default";
                old.ForgePower.Value = 100;
                old.Modifiers.Add("gone");
                old.Modifiers.Add(key);
            }
        });

        using (var log = new LogCapture())
        {
            game.Restart();
            Assert.Equal(["gone - modifiers not found!", "gone,gone - modifiers not found!"], log.Messages);
        }

        // The artefact without effects isn't removed, but its name becomes empty.
        Assert.Equal(["speed", ""], game.Get<ArtefactsModel>().Values.Select(static artefact => artefact.ArtefactNameKey));
    });

    [Fact]
    public void Without_a_possible_effect_nothing_is_spent() => OwnThread.Run(() =>
    {
        // Cuts the text so that only "strong" and "rare" remain. Ore 300 gives at most 500 power
        // and rarity 3, below their limits of 1000 and 5.
        using var game = new EconomyGame(("artefact_forges", PLAN), ("artefacts", ARTEFACTS), ("modifiers", MODIFIERS[MODIFIERS.IndexOf("---\nkey: \"strong\"", StringComparison.Ordinal)..]));
        using var log = new LogCapture();
        Craft(game);
        Assert.Equal(1000, game["Ore"]);
        Assert.Contains("No modifier is possible", Assert.Single(log.Messages));
    });

    static EconomyGame Start() => new(("artefact_forges", PLAN), ("artefacts", ARTEFACTS), ("modifiers", MODIFIERS), ("upgrades", UPGRADES));

    static void Craft(EconomyGame game, string amounts = "Ore 300")
    {
        // Refilled before each craft, so earlier costs can't stop a later one.
        foreach (var key in new[] { "Ore", "Water" }) game[key] = 1000;
        game.Execute(new CreateArtefactCommand(Put(game, amounts).Key, "Default"));
    }

    static ArtefactPlanModel Put(EconomyGame game, string amounts)
    {
        var plan = game.Get<ArtefactPlansModel>().Get("ArtefactForge");
        // Sets only the materials named; others keep their amount. First throws if the plan
        // doesn't know the key.
        foreach (var (key, amount) in Parse(amounts)) plan.Materials.First(material => material.Key == key).Amount = amount;
        return plan;
    }

    /// <summary>
    /// Turns "Ore 300, Water 440" into (Ore, 300) and (Water, 440); a key without a number gets 0.
    /// </summary>
    static List<(string Key, int Amount)> Parse(string amounts) =>
        [.. amounts.Split(", ").Select(static entry => entry.Split(' ')).Select(static words => (words[0], words.Length > 1 ? int.Parse(words[1], BigDouble.Culture) : 0))];
}
