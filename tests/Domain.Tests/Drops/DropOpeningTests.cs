/*
 * Follows rewards from the queue to the player: QueueDropCommand stores a drop, and
 * OpenDropCommand takes it out by its guid and grants its parts. xUnit makes a new instance for
 * each test, so the constructor gives each one its own TestApp with the handlers registered, and
 * Dispose ends it. SafeData holds the queue and the gems, and the gem commands are a small drop
 * kind made for these tests. Two flow runners show when the collect screen starts and what it is
 * given.
 */
namespace Grellix.Domain.Tests;

public class DropOpeningTests : IDisposable
{
    readonly TestApp<SafeData> app = new(args => new SafeData(args));
    readonly OpenDropCommandHandler opener;

    public DropOpeningTests()
    {
        app.App.RegisterCommandHandler(typeof(QueueDropCommand), new QueueDropCommandHandler(app.Data.Drops));
        // The opener knows just these two kinds, so the "ghost" part in the first test has nobody
        // to open it.
        opener = new OpenDropCommandHandler(app.Data.Drops, World.Default)
        {
            Kinds = new DropKinds(
            [
                DropKind.Box("lootbox", (LootboxDropDef def) => new BuildLootboxDropCommand(def)),
                DropKind.Of("gem", (GemDropDef def) => new BuildGemDropCommand(def), drop => new OpenGemDropCommand(drop)),
            ]),
        };
        app.App.RegisterCommandHandler(typeof(OpenDropCommand), opener);
    }

    public void Dispose() => app.Dispose();

    [Fact]
    public void Each_good_part_arrives_once_and_each_bad_one_is_a_log_line()
    {
        using var log = new LogCapture();
        // Two parts are good, 2 and 3 rubies. The others fail each in its own way: a gem that
        // isn't in the dictionary, an unknown kind, an amount that is a BigDouble where an int is
        // read, and a gem already at its limit inside the inner box.
        Queue(Drop.LootBox("lootbox", "box",
        [
            Drop.Int("gem", "ruby", 2), Drop.Int("gem", "unknown", 1), Drop.Int("ghost", "boo", 1), Drop.BigDouble("gem", "ruby", 1),
            Drop.LootBox("lootbox", "inner", [Drop.Int("gem", "ruby", 3), Drop.Int("gem", "full", 1)]),
        ]));
        var guid = app.Data.Drops.First.Guid;

        app.Execute(new OpenDropCommand(guid));
        // The guid is gone from the queue by now, so the second opening grants nothing, logs
        // nothing and saves nothing. The 2 saves below are the queueing and the first opening.
        app.Execute(new OpenDropCommand(guid));

        Assert.Equal(5, app.Data.Gems["ruby"]);
        Assert.True(app.Data.Drops.IsEmpty);
        // Splitting at the quote makes piece 1 the first quoted name of a message. The "ruby" here
        // is the BigDouble part.
        Assert.Equal(["unknown", "boo", "ruby", "full"], log.Messages.Select(message => message.Split('\'')[1]));
        Assert.All(log.Messages, message => Assert.Contains("'shop/offer'", message));
        Assert.Equal(2, app.Saves);
    }

    [Fact]
    public void The_collect_screen_starts_after_the_commit_though_another_flow_runs()
    {
        var runner = new CollectRunner(app.Saved);
        app.App.RegisterFlowRunner(typeof(OpenCollectCurrenciesScreenFlow), runner);
        app.App.RegisterFlowRunner(typeof(OpeningFlow), new OpeningRunner(app.Data.Drops));
        var finished = 0;
        // This must be set before the flow starts, because OpeningRunner reads it while it runs
        // and passes it on with OpenDropCommand. CollectRunner then calls it, which gives the
        // single count below.
        OpeningRunner.OnFinish = () => finished++;
        Queue(Drop.LootBox("lootbox", "box", [Drop.Int("gem", "ruby", 2), Drop.Int("gem", "ruby", 1)]), newCollectScreen: true);

        World.Default.InitiateFlow(new OpeningFlow()).Done();

        // Both ruby parts reach the screen separately, not summed to 3, and the screen type is the
        // one given to Queue.
        Assert.Equal((false, 2, ScreenType.DailyMissions), (runner.WasInTransaction, runner.Flow.Drops.Count, runner.Flow.ScreenType));
        Assert.Equal(1, finished);
    }

    [Fact]
    public void Boxes_are_built_with_all_they_hold_and_unknown_kinds_are_refused()
    {
        var empty = app.Execute(new BuildDropCommand(new LootboxDropDef { key = "box", drops = [new LootboxDropDef { key = "inner", drops = [] }] }), default(Drop));

        Assert.Equal("[Drop: type=lootbox, key=box, lootBoxDrops=[Drop: type=lootbox, key=inner, lootBoxDrops=]]", empty.ToString());
        // The opener's Kinds include gems, but BuildDropCommand still refuses them, so a kind
        // given to the opener isn't thereby known to the builder. A null definition is refused
        // too, with an empty name.
        Assert.Equal("Unknown drop type 'GemDropDef'", Assert.Throws<InvalidOperationException>(() => app.Execute(new BuildDropCommand(new GemDropDef()), default(Drop))).Message);
        Assert.Equal("Unknown drop type ''", Assert.Throws<InvalidOperationException>(() => app.Execute(new BuildDropCommand(null), default(Drop))).Message);
    }

    [Fact]
    public void An_amount_of_a_currency_has_one_calculation()
    {
        var formulas = new AppSharedFormulaContext();
        formulas.RegisterVariable("level", () => 4);
        var def = new CurrencyDropDef { amount = 100, gpsCoefficient = 10 };

        // 100 + 10 * 5 = 150. With 5.04 the sum is 150.4, which is rounded up.
        Assert.Equal(150, def.GetAmount(formulas, 5));
        Assert.Equal(151, def.GetAmount(formulas, 5.04)); // nobody gets 0.4 of a thing
        def.formulaAmount = new FormulaBigDouble("level * 2");
        // The formula is added to the fixed amount and doesn't replace it: 100 + 4 * 2 + 10 * 5 =
        // 158.
        Assert.Equal(158, def.GetAmount(formulas, 5));
        (def.min, def.max) = (1, 2);
        Assert.InRange(def.GetAmount(formulas, 5).ToDoubleUnsafe(), 1, 2);
        Assert.Equal(158, def.GetAmount(formulas, 5, inRange: false));
        def.minAmount = 3;
        // The minimum has the last word: the range allows 2 at most, yet the result is 3.
        Assert.Equal(3, def.GetAmount(formulas, 5));
    }

    void Queue(Drop drop, bool newCollectScreen = false) =>
        app.Execute(new QueueDropCommand(drop, DropSourceType.InGame, "shop", "offer", newCollectScreen, ScreenType.DailyMissions));

    sealed class SafeData : UdObject
    {
        public readonly UdDropRepo Drops;
        public readonly UdDictValue<int> Gems;

        public SafeData(UdArgs args) : base(args)
        {
            Drops = new(Child("drops"));
            // "full" starts at 99, where OpenGemDropCommandHandler refuses more.
            Gems = new(Child("gems"), new() { ["ruby"] = 0, ["full"] = 99 });
        }
    }

    sealed class GemDropDef : DropDef;

    readonly record struct BuildGemDropCommand(GemDropDef Def) : ICommand<Drop>;

    readonly record struct OpenGemDropCommand(Drop Drop) : ICommand;

    sealed class OpenGemDropCommandHandler(SafeData data) : ICommandHandler<OpenGemDropCommand>
    {
        public void Execute(CommandContext context, OpenGemDropCommand command)
        {
            var key = command.Drop.ItemKey!;
            // Throwing before the write leaves the gems as they were, and the opener turns the
            // exception into a log line and goes on with the next part.
            if (data.Gems[key] >= 99) throw new InvalidOperationException("There is no room left");
            data.Gems[key] += command.Drop.IntAmount;
        }
    }

    readonly record struct OpeningFlow : IFlow;

    sealed class OpeningRunner(UdDropRepo drops) : IFlowRunner<OpeningFlow>
    {
        /// <summary>
        /// OpeningFlow has no fields, so the callback travels through this static. It is kept per
        /// thread, so it has to be set on the thread that runs the flow.
        /// </summary>
        [ThreadStatic] public static Action? OnFinish;

        public Task Execute(FlowContext context, OpeningFlow flow)
        {
            context.Execute(new OpenDropCommand(drops.First.Guid, OnFinish));
            return Task.CompletedTask;
        }
    }

    sealed class CollectRunner(UdRoot saved) : IFlowRunner<OpenCollectCurrenciesScreenFlow>
    {
        public bool WasInTransaction { get; private set; }

        public OpenCollectCurrenciesScreenFlow Flow { get; private set; }

        public Task Execute(FlowContext context, OpenCollectCurrenciesScreenFlow flow)
        {
            (Flow, WasInTransaction) = (flow, saved.IsTransactionOpened);
            flow.OnFinish?.Invoke();
            return Task.CompletedTask;
        }
    }
}
