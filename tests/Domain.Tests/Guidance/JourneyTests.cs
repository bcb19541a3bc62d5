/*
 * Plays the game by obeying the guidance line and nothing else. Play drives it: each round unlocks
 * levels, syncs, starts quests and lets the guidance think until it is content, then reads Next
 * and hands it to Do, which brings about what the step asks for by a command or by writing the
 * data. The tests share no state, as each has its own GuidedGame. They differ in when they stop
 * and in what they watch on the way.
 */
using System.Numerics;
using System.Text;

namespace Grellix.Domain.Tests;

/// <summary>Somebody who does only what the line at the top says, through the game's own tables.</summary>
public sealed class JourneyTests
{
    /// <summary>
    /// Bounds each Play and the buying loop separately, so a line that goes round in circles ends
    /// the loop instead of hanging the test.
    /// </summary>
    const int MostSteps = 900;

    const string Rocket = "Quest_Rocket_Main";

    /// <summary>Then only the gate's own quest is left, which is never done, and the line leads to the planets.</summary>
    [Fact]
    public void Who_does_only_what_the_line_says_mends_the_rocket_and_leaves_no_quest_behind()
    {
        using var game = new GuidedGame();
        var (all, last) = Play(game, () => game.Get<QuestsModel>().Get(Rocket).IsFinished);
        Assert.True(game.Get<QuestsModel>().Get(Rocket).IsFinished, last);

        // This query is lazy: each Any() below asks the quests anew, so Play stops once the last
        // one is finished. A list made here would never shrink.
        var left = game.Get<QuestsModel>().AllValues.Where(static quest => quest is { IsFinished: false, ExcludeInNewUiWin: false }).Select(static quest => quest.QuestKey);
        (all, last) = Play(game, () => !left.Any());
        Assert.True(!left.Any(), $"{string.Join(", ", left)}\n{all}");

        while (game.Guidance.HasToThink) game.Execute(new ThinkCommand());

        // Whoever is rich has still something to buy, also what no quest has asked for.
        game.Add("Money", 1e9);
        game.Add("CaveMoney", 1e9);
        // The loop ends at the first step that is neither Pay nor Buy, and the assertion then
        // shows whether the money has reached this building too.
        for (var i = 0; i < MostSteps && game.Guidance.Next is { Kind: StepKind.Pay or StepKind.Buy } step; i++) Do(game, step);
        Assert.True(game.Get<ConstructionsModel>().Get("weakness_boss").Lvl > 0, $"{game.Guidance.Next}");

        // One flies from anywhere, so nothing leads to the launch pad.
        game.Write(static data => data.TimedEvents.Lookup.GetOrCreate("Event_Sky_4", out _).IsActive.Value = true);
        foreach (var here in new Vector3[] { new(200, 0, 0), default })
        {
            game.Ways.Here = here;
            Assert.Equal((StepKind.Sky, "launch_pad", null), (game.Guidance.Next?.Kind, game.Guidance.Next?.Icon, game.Guidance.Target?.Key));
        }

        game.Write(data =>
        {
            data.MinigameEventsData.Lookup.GetOrCreate("Event_Sky_4", out _).PlanetsFinished.Value = 1;
            data.Currencies.Get("Event_MinigameTicket").Amount.Value = 0;
            game.Get<UnitZonesModel>().Get("comet").Data.UnitCount.Value = 1;
        });
        Assert.Equal("comet", game.Guidance.Target?.Key); // it brings the Tickets for the next planet

        // On his way there nothing that he can do by then calls him back.
        game.Ways.IsOnWay = true;
        game.Build("upgrades", 11);
        game.Write(static data => data.Quests.Get("Quest_27").QuestFinished.Value = false);
        while (game.Guidance.HasToThink) game.Execute(new ThinkCommand());
        Assert.Equal("comet", game.Guidance.Target?.Key);
        // No ThinkCommand follows, so reading Target has to be enough for the change to show.
        game.Ways.IsOnWay = false;
        Assert.Equal("upgrades", game.Guidance.Target?.Key);
    }

    /// <summary>The line has named it beside the reward, and arrows have led there.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_reward_comes_what_was_promised(bool walks)
    {
        using var game = new GuidedGame();
        var (promised, broken, kept) = ("", new List<string>(), 0);
        // Play calls this before it carries the step out, so AfterReward is read while the reward
        // is still unclaimed, and the promise is checked in the next round.
        Play(game, () => game.Get<QuestsModel>().Get(Rocket).IsFinished, step =>
        {
            if (promised.Length > 0 && !step.IsClaim && step.Kind is not (StepKind.Rest or StepKind.Unload))
            {
                if (game.Guidance.Own?.Quest == promised) kept++;
                else broken.Add($"{promised} was promised, and it is {step}");
            }

            // Only a claim promises something. A second claim in a row replaces the promise of the
            // first, and a Rest or Unload right after a claim clears it unchecked, so it counts
            // neither as kept nor as broken.
            promised = step.IsClaim ? game.Guidance.AfterReward?.Quest ?? "" : "";
            if (walks && step.Place is { } place) game.Ways.Here = place.Position;
        });
        // A run without any promise would have an empty list of broken ones as well, so more than
        // ten must have been kept.
        Assert.True(kept > 10 && broken.Count == 0, $"{kept} were kept\n{string.Join("\n", broken)}");
    }

    /// <returns>All steps, and where it ended.</returns>
    static (string All, string Last) Play(GuidedGame game, Func<bool> isDone, Action<NextStep>? watch = null)
    {
        var (quests, text, last) = (game.Get<QuestsModel>(), new StringBuilder(), "");
        for (var i = 0; i < MostSteps && !isDone(); i++)
        {
            foreach (var level in game.Get<ZoneLevelsModel>().AllValues)
                if (level.CanBeUnlocked) game.Execute(new UnlockZoneLevelCommand(level.Key));
            game.Execute(new SyncGamePropertiesCommand());
            // FindAll gathers the quests before the first is started, so one that such a start
            // opens waits for the next round. Those whose giver stands behind a closed way are
            // left out, as he couldn't walk there.
            foreach (var quest in quests.AllValues.FindAll(quest => quest is { IsStarted: false, CanStart: true, IsEnabled: true, Location: "Main" } && CanGoTo(game, quest.ConstructionStart!))) game.Execute(new StartQuestCommand(quest.QuestKey));
            while (game.Guidance.HasToThink) game.Execute(new ThinkCommand());
            var step = game.Guidance.Next;
            last = step?.ToString() ?? "nothing";
            text.AppendLine($"{i,3} {game.Get<CurrenciesModel>().Get("Money").TotalCollected.ToDoubleUnsafe(),8:0} {game.Get<LocationsModel>().Main.Level} {last}");
            if (step is null)
            {
                // Without a step there is nothing to carry out, so the caller gets the place and
                // the subject of the rocket quest's own step, which tells where the line broke
                // off.
                last = $"{game.PlaceOf(Rocket)}: {game.Guidance.StepOf(Rocket).About}";
                break;
            }

            watch?.Invoke(step);
            // The step belongs to no quest, and the quest aimed at waits for a sky that needs a
            // giant caught first. Do has no case for a catch, so it is written straight into the
            // data.
            if (step.Quest.Length == 0 && game.Guidance.Aim is { } aim && game.Get<StepFinder>().Of(aim.QuestKey) is { Kind: StepKind.Sky, Before: { Kind: DeedKind.Catch } giant })
            {
                game.Write(data => // he waits until that sky opens, and flies there
                {
                    var caught = data.Units.Lookup.GetOrCreate(giant.Key, out _);
                    caught.CaughtOnce.Value = true;
                    caught.CaughtCount.Value++;
                });
            }
            else
            {
                Do(game, step);
            }
        }

        return (text.ToString(), last);
    }

    /// <summary>
    /// The "is var" pattern matches whatever Get returns and only names it, so IsOpen alone
    /// decides.
    /// </summary>
    static bool CanGoTo(GuidedGame game, string building) => game.Get<ConstructionsModel>().Get(building) is var giver && game.Ways.To(giver.Pos, giver.Radius, giver.Location).IsOpen;

    /// <summary>
    /// Brings a step about without walking or catching. The first matching case wins, so the
    /// special tasks must stand before the plain Pay and Buy, which would take their About for a
    /// building or an upgrade. The last two cases take whatever is left.
    /// </summary>
    static void Do(GuidedGame game, NextStep step)
    {
        switch (step)
        {
            case { Kind: StepKind.Rest }:
                var hero = game.Get<HeroesModel>().LocationPlayer;
                game.Write(_ => hero.CurrentHealth = hero.Health); // a building has made it stronger
                break;
            case { Kind: StepKind.HandIn }:
                var quest = game.Get<QuestsModel>().Get(step.Part);
                game.Execute(new FinishQuestCommand(step.Part));
                // Rewards are added by hand, and only currencies that have an amount. Other drops
                // are passed over.
                foreach (var reward in quest.Def.dropRewards)
                    if (reward is CurrencyDropDef { amount: { } amount } drop) game.Add(drop.currency, ((BigDouble)amount).ToDoubleUnsafe());
                break;
            case { Kind: StepKind.Pay or StepKind.Buy, Task.Key: StepTexts.STRIKE }:
                game.Write(_ => game.Get<ReactorsModel>().MainReactor.Data.WasActivated.Value = true);
                break;
            case { Kind: StepKind.Pay, Task.Key: StepTexts.RING }:
                game.Write(_ => game.Get<UnitZonesModel>().AllValues.First(ring => ring.Key == step.About).Data.IsUnlocked.Value = true);
                break;
            case { Kind: StepKind.Pay, Task.Key: StepTexts.FOG }:
                // About holds both, parted by a space: "north 3" would give the area "north" and
                // the cell 3.
                var (area, cell) = (step.About.Split(' ')[0], int.Parse(step.About.Split(' ')[1]));
                game.Execute(new FogAreaUnlockCellCommand(area, cell));
                break;
            case { Task.Key: StepTexts.TRY }:
                FirstUse.Of(step.About);
                break;
            case { Hint.Key: StepTexts.BAR_FULL }:
                game.Execute(new GrantConstructionLevelsCommand(step.About, 1));
                break;
            case { Kind: StepKind.Pay }:
                game.Execute(new UpgradeConstructionCommand(step.About, 1));
                foreach (var farm in game.Get<UnitFarmsModel>().Values)
                    if (farm.ConstructionKey == step.About) game.Write(_ => farm.Data.IsUnlocked.Value = true);
                break;
            case { Kind: StepKind.Buy }:
                game.Execute(new FreeUpgradeCommand(step.About));
                break;
            case { Currency: "" }:
                // No currency is named, so Main rises by a level instead. The right side is read
                // before either value is written: a LevelIndex of 4 makes them 5 and 6.
                game.Write(static data =>
                {
                    var main = data.Locations.Lookup.GetOrCreate("Main", out _);
                    (main.LevelIndex.Value, main.NewLevelIndex.Value) = (main.LevelIndex.Value + 1, main.NewLevelIndex.Value + 2);
                });
                game.Add("Money", 3000);
                break;
            // What he would have to earn is simply given: a Missing of 40 adds 40, one of 0.2 adds
            // 1.
            default:
                game.Add(step.Currency, Math.Max(1, step.Missing)); // sums of large numbers may miss the price by less than that
                break;
        }
    }
}
