using System.Numerics;

namespace Grellix.Domain.Tests;

/// <summary>What the line says to somebody who has done all that quests ask for, and has bought everything.</summary>
public sealed class TodaysGoalsTests : IDisposable
{
    readonly GuidedGame game = new();
    readonly DailyMissionTasksModels missions;

    public TodaysGoalsTests()
    {
        missions = game.Get<DailyMissionTasksModels>();
        game.Write(data =>
        {
            foreach (var quest in game.Get<QuestsModel>().AllValues) quest.Data.QuestFinished.Value = quest.Data.QuestStarted.Value = true;
            foreach (var building in game.Get<UpgradeConstructionsModel>().Values) building.Model.Data.Lvl.Value = building.Model.MaxLvl;
            foreach (var row in game.Get<UpgradesModel>().AllValues) row.Data.Lvl.Value = row.Def.maxLvl is [.., var last] ? last : 1000;
            foreach (var ring in game.Get<UnitZonesModel>().AllValues) ring.Data.IsUnlocked.Value = true;
            foreach (var part in game.Get<ComputerItemsModel>().AllValues) part.Data.Lvl.Value = 1;
            data.HeroSkinsRepo.AllSkins.Get("Skin_Gold").IsUnlocked.Value = true;
        });
        game.Execute(new SyncGamePropertiesCommand());
    }

    /// <summary>As in each frame.</summary>
    NextStep Next
    {
        get
        {
            while (game.Guidance.HasToThink) game.Execute(new ThinkCommand());
            return game.Guidance.Next!;
        }
    }

    public void Dispose() => game.Dispose();

    /// <summary>Two of them pay only Stamps.</summary>
    [Theory]
    [InlineData(false, "first_day_1_carry", "first_day_1_catch", "first_day_1_extra")]
    [InlineData(true, "first_day_1_extra")]
    public void Missions_come_one_after_the_other_until_none_is_left_that_is_worth_it(bool areChestsOpen, params string[] expected)
    {
        Assert.Equal(StepKind.Sky, Next.Kind);
        game.Get<DailyMissionsModels>().TryGet(out var programme);
        game.Execute(new StartDailyMissionsCommand(programme!));
        if (areChestsOpen) game.Add(missions.StampCurrency!.Key, missions.TotalStamps.ToDoubleUnsafe());
        for (var chest = 1; areChestsOpen && chest < programme!.TotalMilestones; chest++) game.Execute(new DailyMissionsSetMilestoneCommand(programme, chest));
        var done = new List<string>();
        while (Next.Mission is { } mission)
        {
            Assert.DoesNotContain(mission.Key, done);
            done.Add(mission.Key);

            // Whatever he gets or does by the way, and wherever that is, he goes on with it.
            game.Add(CurrencyKeys.Money, 1e6);
            game.Ways.Here = new(200, 0, 0);
            foreach (var other in missions.Open)
                if (other != mission && other.Goal > 1) game.Execute(new ProgressDailyMissionTaskCommand(other, other.Goal - other.CurrentGoalAmount - 1));
            Assert.Equal(mission, Next.Mission);

            game.Execute(new ProgressDailyMissionTaskCommand(mission, mission.Goal));
            Assert.Equal((mission, true), (Next.Mission, Next.IsClaim));
            game.Execute(new ClaimDailyMissionTaskCommand(mission));
        }

        Assert.Equal(StepKind.Sky, Next.Kind);
        Assert.Equal(expected, done.Order());
    }

    /// <summary>He has neither handed in anything nor gone anywhere since the line had nothing for him.</summary>
    [Fact]
    public void A_quest_that_opens_while_he_has_none_becomes_his_goal()
    {
        game.Write(static data => data.Quests.Get("Quest_37").QuestFinished.Value = false);
        game.Build("winter_base", 3);
        Assert.NotEqual("Quest_37", Next.Quest);
        game.Build("winter_base", 4);
        Assert.Equal("Quest_37", Next.Quest);
    }

    /// <summary>Only what he can catch for it: films and new days come by themselves.</summary>
    [Fact]
    public void Then_what_the_next_rank_asks_for_comes_until_he_has_it()
    {
        game.Write(static data => data.AscendUnlocked.Value = true);
        var (ranks, done) = (game.Get<AscendsModel>(), new List<string>());
        while (Next is { Kind: not StepKind.Sky } next && done.Count < 9)
        {
            var task = ranks.Open.Find(task => task.Def.TaskTitle == next.Task.Key)!;
            done.Add(task.Key);
            game.Ways.Here = new(200, 0, 0);
            game.Write(_ => task.Data.Progress.Value = task.Def.TaskTarget - 1);
            Assert.Equal((next.Task, 1), (Next.Task, Next.Missing));
            game.Write(_ => task.Data.Progress.Value = task.Def.TaskTarget);
        }

        Assert.Equal(["rank_1_caviar", "rank_1_glimmers"], done.Order());
    }

    /// <summary>The menu that sells them opens with a tap on the line. Both levels that he can pay are one goal. Gems he may save up for something else, and with Health, which is cheaper, nobody earns more.</summary>
    [Fact]
    public void Nobody_waits_for_tomorrow_while_he_can_pay_for_a_level_of_the_creature()
    {
        var (speed, upgrades) = (game.Get<UpgradesModel>().Get("Move_Speed"), game.Get<UpgradesModel>());
        game.Write(_ => speed.Data.Lvl.Value = upgrades.Get("HP").Data.Lvl.Value = upgrades.Get("Lucky_Catches").Data.Lvl.Value = 0);
        game.Write(static data => data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).BestHunt.Value = 10_000); // so it is worth its price
        game.Add(CurrencyKeys.HardCurrency, 1000);
        game.Add(CurrencyKeys.Money, 2999);
        Assert.Equal(StepKind.Sky, Next.Kind); // a Coin is missing

        game.Add(CurrencyKeys.Money, 17_001);
        for (var level = 0; level < 2; level++)
        {
            Assert.Equal((StepKind.Buy, "Move_Speed", 2, null), (Next.Kind, Next.About, Next.Task.Number, Next.Place));
            game.Execute(new UpgradeCommand(speed.Key, speed.Construction!, false));
        }

        Assert.Equal((StepKind.Sky, 2), (Next.Kind, speed.Lvl)); // the third costs more than is left
    }

    /// <summary>It brings more than a level that he can pay for. "Not now" is meant for this one.</summary>
    [Theory]
    [InlineData("workshop", "CaveMoney", 0)]
    [InlineData("workshop", "CaveMoney", 0, true)]
    [InlineData("bakery", "CaveCookieBase", 150)]
    [InlineData("Ruzuv_forge", "Mushroom_1", 100)]
    [InlineData("hero_skins", "Pearl", 12_500)]
    public void What_he_has_never_used_comes_before_another_level(string building, string currency, int amount, bool isRefused = false)
    {
        HaveUsedAllBut(building);
        game.Add(currency, amount);
        Assert.Equal((StepTexts.TRY, building), (Next.Task.Key, Next.About));
        if (isRefused) game.Execute(new NotNowCommand());
        else FirstUse.Of(building);
        Assert.Equal((StepKind.Buy, "Move_Speed"), (Next.Kind, Next.About));
    }

    /// <summary>It rests while he saves up its Ink for something else, and goes on by itself.</summary>
    [Fact]
    public void Nobody_is_told_to_begin_research_that_waits()
    {
        HaveUsedAllBut("laboratory");
        game.Add("CaveBlackElixir", 100);
        Assert.Equal((StepTexts.TRY, "laboratory"), (Next.Task.Key, Next.About));
        FirstUse.Of("laboratory");
        game.Execute(new HoldInvestigationCommand(game.Get<InvestigationsModel>().AllValues.Find(static research => research.IsActive)!.Key));
        Assert.Equal((StepKind.Buy, "Move_Speed"), (Next.Kind, Next.About));
    }

    /// <summary>The wardrobe stands on one side of the east gate, the kettle on the other, and the bakery in another land.</summary>
    [Fact]
    public void Of_things_never_used_he_is_led_to_one_until_he_has_used_it()
    {
        HaveUsedAllBut("hero_skins");
        game.Add("Mushroom_1", 100);
        game.Add("Pearl", 12_500);
        game.Add("CaveCookieBase", 150);
        var led = new HashSet<string>();
        foreach (var building in new[] { "hero_skins", "Ruzuv_forge", "bakery" })
        {
            game.Ways.Here = game.Get<ConstructionsModel>().Get(building).Pos;
            led.Add($"{Next.Task.Key} {Next.About}");
        }

        Assert.StartsWith(StepTexts.TRY, Assert.Single(led));
    }

    void HaveUsedAllBut(string building)
    {
        game.Write(data =>
        {
            data.Upgrades.Lookup["Move_Speed"].Lvl.Value = 0;
            data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).BestHunt.Value = data.Currencies.Lookup.GetOrCreate("Caviar", out _).BestHunt.Value = 10_000;
            data.Reactors.Lookup.Get("Reactor_1").WasActivated.Value = true;
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            data.Locations.Get("Main").LevelIndex.Value = 12;
            data.HeroSkinsRepo.AllSkins.Get("Skin_Gold").IsUnlocked.Value = building != "hero_skins";
            if (building == "workshop")
                foreach (var part in game.Get<ComputerItemsModel>().AllValues) part.Data.Lvl.Value = 0;
            if (building == "laboratory")
                foreach (var research in game.Get<InvestigationsModel>().AllValues) research.FirstUpgradeModel.Data.Lvl.Value = 0;
        });
        game.Execute(new SyncGamePropertiesCommand());
        game.Add(CurrencyKeys.Money, 20_000);
        game.Add("Caviar", 1000);
    }

    /// <summary>The first horn has a single level, so its price stays the same when it is sold.</summary>
    [Fact]
    public void Whoever_has_bought_the_first_horn_is_no_longer_led_to_it()
    {
        var horn = game.Get<UpgradesModel>().Get("First_Horn");
        game.Write(data =>
        {
            horn.Data.Lvl.Value = game.Get<UpgradesModel>().Get("Horn").Data.Lvl.Value = 0;
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
        });
        game.Execute(new SyncGamePropertiesCommand());
        game.Add(CurrencyKeys.Money, 5_000_000);
        Assert.Equal((StepKind.Buy, "First_Horn"), (Next.Kind, Next.About));

        game.Execute(new UpgradeCommand(horn.Key, horn.Construction!, false));
        Assert.Equal((1, "Horn"), (horn.Lvl, Next.About));
    }

    /// <summary>However much more he would catch elsewhere. All but flies and fighters count.</summary>
    [Theory]
    [InlineData(0, 0, "hopper")]
    [InlineData(-60, 60, "scamp")]
    [InlineData(200, 0, "bubble")]
    [InlineData(430, 60, "big_skidder")]
    [InlineData(404, -22, "skidder")] // Flurries are nearer, but so few of them come that he would hunt for an hour
    [InlineData(-98, -385, "mite")]
    public void Who_is_to_catch_what_walks_is_led_to_the_nearest_in_his_land(float x, float z, string prey)
    {
        game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
        game.Write(data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            data.Locations.Get("Main").LevelIndex.Value = 12;
        });
        game.Execute(new SyncGamePropertiesCommand());
        game.Ways.Here = new(x, 0, z);
        Assert.Equal(prey, game.Guidance.StepOf(missions.Get("first_day_1_catch")).Place?.Unit);
    }

    /// <summary>With each coin and each step another thing may come nearer, and the line would send him from land to land.</summary>
    [Fact]
    public void What_he_saves_up_for_stays_until_he_has_bought_it()
    {
        var (garden, other) = (game.Get<ConstructionsModel>().Get("garden"), game.Get<ConstructionsModel>().Get("burrow"));
        game.Write(_ => (garden.Data.Lvl.Value, other.Data.Lvl.Value) = (garden.MaxLvl - 1, other.MaxLvl - 1));
        Assert.Equal((StepKind.Earn, garden.Key), (Next.Kind, Next.About));
        foreach (var ring in game.Get<Sources>().RingsOf(CurrencyKeys.Money))
        {
            game.Ways.Here = ring.Pos;
            Assert.Equal((StepKind.Earn, garden.Key), (Next.Kind, Next.About));
        }

        game.Add("Caviar", 200);
        Assert.Equal((StepKind.Earn, garden.Key), (Next.Kind, Next.About));
        game.Build(garden.Key, garden.MaxLvl);
        Assert.Equal((StepKind.Pay, other.Key), (Next.Kind, Next.About));
    }

    /// <summary>Nobody is sent after one that takes him the whole evening.</summary>
    [Theory]
    [InlineData("housewarming", 75, "Event_Ribbon")]
    [InlineData("lanterns", 0, "Event_Light")]
    [InlineData("lanterns", 7000, "")]
    public void A_feast_comes_before_the_next_sky_if_its_next_reward_is_near(string key, int has, string currency)
    {
        var track = game.Get<TimedEventProgressionsModel>().Get(key);
        game.Add(track.TargetCurrency, has);
        Assert.Equal(StepKind.Sky, Next.Kind);
        game.Write(data =>
        {
            foreach (var row in game.Get<UpgradesModel>().AllValues)
                if (row.Key.StartsWith("Tent_")) row.Data.Lvl.Value = 0; // with the whole tent each reward is near
            var feast = data.TimedEvents.Lookup.GetOrCreate(track.EventKey, out _);
            feast.IsActive.Value = feast.DidShowIntroductoryScreen.Value = true;
        });
        Assert.Equal((currency, currency.Length == 0), (Next.Currency, Next.Kind == StepKind.Sky));
    }

    /// <summary>It counts days, and isn't worked out anew in each frame.</summary>
    [Fact]
    public void Waiting_for_the_next_sky_allocates_nothing()
    {
        Assert.Equal(StepKind.Sky, Next.Kind);
        Assert.Equal(0, Allocated.By(() =>
        {
            Frame.Turn(1 / 60d);
            _ = game.Guidance.Next;
        }, rounds: 20));
    }

    /// <summary>His goal stays, however much he catches on his way. With the feast he stays if he has asked for it, or has nothing else to do.</summary>
    [Fact]
    public void Who_has_asked_for_a_feast_stays_with_it_until_he_has_its_next_reward_or_has_left_for_long()
    {
        game.Write(static data => data.Quests.Get("Quest_37").QuestFinished.Value = false);
        game.Build("winter_base", 4);
        game.Write(data =>
        {
            foreach (var row in game.Get<UpgradesModel>().AllValues)
                if (row.Key.StartsWith("Tent_")) row.Data.Lvl.Value = 0;
            var feast = data.TimedEvents.Lookup.GetOrCreate("Event_Lantern", out _);
            feast.IsActive.Value = feast.DidShowIntroductoryScreen.Value = true;
        });
        var ring = game.Get<UnitZonesModel>().Get("lamplings").Pos;
        game.Ways.Here = ring;
        for (var carried = 1; carried < 12; carried++)
        {
            Carry(carried);
            Assert.Equal("Quest_37", Next.Quest);
            Wait(1);
        }

        // Nor does a goal that he has chosen before call him away.
        Choose();
        Ask(carried: 13);
        game.Ways.Here = default;
        Carry(0);
        Assert.Equal("Event_Light", Next.Currency); // home lies beside it, so selling there calls nobody away
        game.Ways.Here = new(200, 0, 0);
        Wait(20);
        Assert.Equal("Event_Light", Next.Currency);
        game.Ways.Here = ring;
        Assert.Equal("Event_Light", Next.Currency);
        game.Ways.Here = new(200, 0, 0);
        Wait(40);
        Assert.Equal("Quest_37", Next.Quest);

        // What he chooses after that goes before it.
        game.Ways.Here = ring;
        Ask(carried: 14);
        Wait(1);
        Choose();
        Assert.Equal("Quest_37", Next.Quest);

        // Its next reward is all that he has asked for, but for those that come at once.
        Wait(1);
        Ask(carried: 5);
        game.Add("Event_Light", 90);
        Assert.Equal("Event_Light", Next.Currency);
        Wait(130);
        game.Add("Event_Light", 200);
        Assert.Equal("Quest_37", Next.Quest);

        // Whoever has nothing else to do is held by one reward for ten minutes.
        game.Write(static data => data.Quests.Get("Quest_37").QuestFinished.Value = true);
        for (var minute = 0; minute < 12; minute++)
        {
            for (var second = 0; second < 60; second += 5)
            {
                Carry(minute * 12 + second / 5 + 3);
                _ = Next;
                Wait(5);
            }

            if (minute < 9) Assert.Equal("Event_Light", Next.Currency);
        }

        void Choose() => game.Write(_ => game.Get<FollowedQuest>().Choose(game.Get<QuestsModel>().Get("Quest_37")));

        void Ask(int carried)
        {
            game.Ways.Asked = StepFinder.PlaceOf(game.Get<UnitZonesModel>().Get("lamplings"));
            Carry(carried);
            Assert.Equal("Event_Light", Next.Currency);
            game.Ways.Asked = null;
        }

        static void Wait(int seconds)
        {
            for (var i = 0; i < seconds * 10; i++) Frame.Turn(0.1);
        }

        void Carry(int count) => game.Write(_ => game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Event_Light"] = count);
    }

    /// <summary>The last level of the carousel takes him twenty minutes. Those of his creature bring it nearer, as long as each takes only some.</summary>
    [Theory]
    [InlineData(30, true, "Catching_Speed")]
    [InlineData(200, true, "carousel")]
    [InlineData(30, false, "")]
    public void He_comes_to_a_large_goal_by_small_ones(int speed, bool hasLarge, string expected)
    {
        var carousel = game.Get<ConstructionsModel>().Get("carousel");
        game.Write(data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            game.Get<UpgradesModel>().Get("Catching_Speed").Data.Lvl.Value = speed;
            if (hasLarge) carousel.Data.Lvl.Value--;
            data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).BestHunt.Value = carousel.Def.upgradePrice[CurrencyKeys.Money][carousel.MaxLvl - 1] / 20;
        });
        game.Execute(new SyncGamePropertiesCommand());
        Assert.Equal(expected.Length > 0 ? (StepKind.Earn, expected) : (StepKind.Sky, Next.About), (Next.Kind, Next.About));
    }

    /// <summary>Both the snow and Underroot have levels for him, each some minutes away.</summary>
    [Fact]
    public void After_ten_minutes_in_one_land_he_hunts_in_another()
    {
        var (carousel, upgrades) = (game.Get<ConstructionsModel>().Get("carousel"), game.Get<UpgradesModel>());
        game.Write(data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            data.Locations.Get("Main").LevelIndex.Value = 12;
            game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true;
            carousel.Data.Lvl.Value--;
            upgrades.Get("Catching_Speed").Data.Lvl.Value = 24;
            upgrades.Get("Glowdust_On_Top").Data.Lvl.Value = 10;
            data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).BestHunt.Value = 6e7;
            data.Currencies.Lookup.GetOrCreate("CaveMoney", out _).BestHunt.Value = 1e6;
        });
        game.Execute(new SyncGamePropertiesCommand());
        var lands = new List<string>();
        for (var level = 0; level < 20; level++)
        {
            Assert.Equal(StepKind.Earn, Next.Kind);
            if (Next.Place is { } place && Lands.Of(place) is var land && (lands.Count == 0 || lands[^1] != land)) lands.Add(land);
            Clock.UtcNow += TimeSpan.FromMinutes(2);
            var row = upgrades.Get(Next.About);
            game.Write(_ => row.Data.Lvl.Value++);
        }

        Assert.InRange(lands.Count, 4, 10);
    }

    /// <summary>He earns Coins by the way, and comes home with enough for several other levels.</summary>
    [Fact]
    public void What_he_was_told_to_buy_stays_his_goal_however_rich_he_gets()
    {
        var (carousel, upgrades) = (game.Get<ConstructionsModel>().Get("carousel"), game.Get<UpgradesModel>());
        game.Write(data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true;
            data.Locations.Get("Main").LevelIndex.Value = 12;
            carousel.Data.Lvl.Value--;
            upgrades.Get("Catching_Speed").Data.Lvl.Value = 40;
            upgrades.Get("Glowdust_On_Top").Data.Lvl.Value = 10;
            data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).BestHunt.Value = 5e7;
            data.Currencies.Lookup.GetOrCreate("CaveMoney", out _).BestHunt.Value = 3e6;
        });
        game.Execute(new SyncGamePropertiesCommand());
        Assert.Equal((StepKind.Earn, "Glowdust_On_Top"), (Next.Kind, Next.About));
        game.Add(CurrencyKeys.Money, 1e9);
        game.Ways.Here = carousel.Pos;
        Assert.Equal((StepKind.Earn, "Glowdust_On_Top"), (Next.Kind, Next.About));
        game.Add("CaveMoney", 1e9);
        Assert.Equal((StepKind.Buy, "Glowdust_On_Top"), (Next.Kind, Next.About));
        game.Write(_ => upgrades.Get("Glowdust_On_Top").Data.Lvl.Value++);
        Assert.NotEqual("Glowdust_On_Top", Next.About);
    }

    /// <summary>He was told to buy five, and has spent his Coins elsewhere.</summary>
    [Fact]
    public void Several_levels_are_one_goal_only_while_he_can_pay_for_all()
    {
        var speed = game.Get<UpgradesModel>().Get("Catching_Speed");
        game.Write(data =>
        {
            speed.Data.Lvl.Value = 20;
            foreach (var currency in speed.UpgradePrices.Keys) data.Currencies.Lookup.GetOrCreate(currency, out _).BestHunt.Value = 1000;
        });
        foreach (var (currency, price) in speed.SumOfPrices(5)) game.Add(currency, price.ToDoubleUnsafe() * 100);
        Assert.Equal((StepKind.Buy, speed.Key, 25), (Next.Kind, Next.About, Next.Task.Number));
        game.Write(data =>
        {
            foreach (var (currency, price) in speed.UpgradePrices) data.Currencies.Get(currency).AddAmount(price * 1.2 - data.Currencies.Get(currency).Amount.Value);
        });
        Assert.NotEqual(25, Next.Task.Number);
    }

    /// <summary>Two of them cost about as much.</summary>
    [Fact]
    public void Levels_on_the_way_to_a_large_goal_take_turns()
    {
        var (carousel, upgrades) = (game.Get<ConstructionsModel>().Get("carousel"), game.Get<UpgradesModel>());
        game.Write(data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            carousel.Data.Lvl.Value--;
            foreach (var (key, level) in new[] { ("Catching_Speed", 33), ("Bot_Delivers", 8), ("Coin_Pay", 22) }) upgrades.Get(key).Data.Lvl.Value = level;
            data.Currencies.Lookup.GetOrCreate(CurrencyKeys.Money, out _).BestHunt.Value = 6e7;
        });
        game.Execute(new SyncGamePropertiesCommand());
        var bought = new List<string>();
        for (var level = 0; level < 4; level++)
        {
            bought.Add(Next.About);
            game.Write(_ => upgrades.Get(bought[^1]).Data.Lvl.Value++);
        }

        Assert.Equal(["Coin_Pay", "Catching_Speed", "Coin_Pay", "Catching_Speed"], bought);
    }

    /// <summary>The line can't promise a level that chance gives to another upgrade, and is done with each that he pays for.</summary>
    [Fact]
    public void Where_chance_picks_the_upgrade_the_line_names_none()
    {
        var shop = game.Get<MedalUpgradesModel>().Get("Metall2");
        game.Write(data =>
        {
            data.ZoneLevels.Lookup.GetOrCreate("steps_2", out _).IsUnlocked.Value = true;
            foreach (var row in shop.UpgradeModels) row.Data.Lvl.Value = 0;
        });
        game.Execute(new SyncGamePropertiesCommand());
        game.Add("Metall2", shop.UpgradePrices["Metall2"].ToDoubleUnsafe());
        Assert.Equal((StepKind.Buy, StepTexts.MEDAL), (Next.Kind, Next.Task.Key));
        Assert.Equal((shop.Key, 0), Next.Saving);
        game.Execute(new MedalUpgradeCommand(shop.Key, 1));
        Assert.NotEqual((shop.Key, 0), Next.Saving);
    }

    /// <summary>Else what he can just save up for would be a goal beside one ring and none beside the next, and the line would send him back and forth.</summary>
    [Fact]
    public void How_soon_he_has_something_does_not_depend_on_where_he_stands()
    {
        game.Write(_ =>
        {
            foreach (var row in game.Get<UpgradesModel>().AllValues) row.Data.Lvl.Value = 0; // so several rings pay nearly as much
        });
        var prey = game.Get<PreyFinder>();
        var rates = game.Get<Sources>().RingsOf(CurrencyKeys.Money).Select(ring =>
        {
            game.Ways.Here = ring.Pos;
            return prey.FindBest(CurrencyKeys.Money).PerMinute;
        });
        Assert.Single(rates.ToHashSet());
    }

    /// <summary>What he has caught first may fall again some seconds after his last catch.</summary>
    [Fact]
    public void Who_has_caught_all_Twinkles_is_not_called_back_for_the_first_that_fall_again()
    {
        BeginShower();
        var shower = game.Get<MultiprogressEventSpawnsModel>().Get("shower");
        var (thicket, ridge) = (shower.GetSpawnPoint("thicket")!, shower.GetSpawnPoint("ridge")!);
        Fall();
        Assert.Equal("Event_MeteorShower", Next.Currency);
        shower.ProcessCaughtUnit(thicket);
        shower.ProcessCaughtUnit(thicket);
        shower.ProcessCaughtUnit(ridge);
        Assert.Equal(StepKind.Sky, Next.Kind);
        Fall();
        Assert.Equal(StepKind.Sky, Next.Kind);
        while (shower.CountRoom() > 0) shower.AddAssignedSlot(shower.SpawnPoints.First(point => shower.IsSpawnPointAvailable(point) && point.assignedSlots < point.maximumEventUnitsConcurrent && point.currencyCount <= shower.AmountToSpawn));
        Assert.Equal("Event_MeteorShower", Next.Currency);

        void Fall()
        {
            shower.AddAssignedSlot(thicket);
            shower.AddAssignedSlot(thicket);
            shower.AddAssignedSlot(ridge);
        }
    }

    /// <summary>He walks to and fro between two that are about as far.</summary>
    [Fact]
    public void In_a_star_shower_the_line_stays_with_a_herd_until_another_one_is_much_nearer()
    {
        BeginShower();
        var shower = game.Get<MultiprogressEventSpawnsModel>().Get("shower");
        var (thicket, ridge) = (shower.GetSpawnPoint("thicket")!, shower.GetSpawnPoint("ridge")!);
        foreach (var ring in new[] { thicket, thicket, ridge }) shower.AddAssignedSlot(ring);
        foreach (var (way, ring) in new[] { (0.4f, thicket), (0.6f, thicket), (0.9f, ridge), (0.4f, ridge) })
        {
            game.Ways.Here = Vector3.Lerp(thicket.unitZone!.Pos, ridge.unitZone!.Pos, way);
            Assert.Equal((way, ring.unitZone!.UnitKey), (way, game.Guidance.Target?.Key));
        }
    }

    /// <summary>Once he has brought one reward's home, the few that still lie there are no reason to set out for the next.</summary>
    [Fact]
    public void For_the_next_reward_of_a_star_shower_he_waits_until_enough_lies_there()
    {
        BeginShower();
        var shower = game.Get<MultiprogressEventSpawnsModel>().Get("shower");
        foreach (var ring in new[] { "thicket", "thicket", "ridge", "meadow" }) shower.AddAssignedSlot(shower.GetSpawnPoint(ring)!);
        Assert.Equal(("Event_MeteorShower", 4.0), (Next.Currency, Next.Missing));
        foreach (var ring in new[] { "thicket", "thicket", "ridge" }) shower.ProcessCaughtUnit(shower.GetSpawnPoint(ring)!);
        game.Add("Event_MeteorShower", 4);
        Assert.Equal(StepKind.Sky, Next.Kind);
    }

    void BeginShower() => game.Write(static data =>
    {
        var feast = data.TimedEvents.Lookup.GetOrCreate("Event_Shower", out _);
        (feast.IsActive.Value, feast.DidShowIntroductoryScreen.Value, feast.StartDate.Value, feast.MultiprogressSegment.Value) = (true, true, new GameTime(Clock.UtcNow), "Shower_Green");
    });

    /// <summary>Once enough lies there, and then until all of it is caught. It counts when it is at home.</summary>
    [Fact]
    public void In_a_star_shower_he_is_led_to_where_something_has_fallen()
    {
        BeginShower();
        Assert.Equal(StepKind.Sky, Next.Kind);
        var shower = game.Get<MultiprogressEventSpawnsModel>().Get("shower");
        var (thicket, ridge) = (shower.GetSpawnPoint("thicket")!, shower.GetSpawnPoint("ridge")!);
        shower.AddAssignedSlot(thicket);
        Assert.Equal(StepKind.Sky, Next.Kind);
        shower.AddAssignedSlot(thicket);
        shower.AddAssignedSlot(ridge);
        Assert.Equal(("Event_MeteorShower", 4.0), (Next.Currency, Next.Missing));
        shower.ProcessCaughtUnit(ridge);
        shower.ProcessCaughtUnit(thicket);
        Assert.Equal(("Event_MeteorShower", thicket.unitZone!.UnitKey), (Next.Currency, game.Guidance.Target?.Key));
        Carry(4);
        Assert.Equal((StepKind.Sell, ConstructionModel.HomeKey), (Next.Kind, game.Guidance.Target?.Key));
        Carry(0);
        Assert.Equal("Event_MeteorShower", Next.Currency);
        shower.ProcessCaughtUnit(thicket);
        Assert.Equal(StepKind.Sky, Next.Kind);
        shower.AddAssignedSlot(ridge);
        Assert.Equal(StepKind.Sky, Next.Kind);
        game.Add("Event_MeteorShower", 3); // only one is missing, but nobody is called back for each that falls
        Assert.Equal(StepKind.Sky, Next.Kind);
        Carry(5); // in passing: it comes home with the next load
        Assert.Equal(StepKind.Sky, Next.Kind);

        void Carry(int count) => game.Write(_ => game.Get<HeroesModel>().LocationPlayer.Data.Currencies["Event_MeteorShower"] = count);
    }
}
