/*
 * Checks when a Reaction runs: at once when it is made, and after that when something it read has
 * changed and Reactive.RunReactions or RunFrame is called. The tests write a trace into a string
 * or count runs, change atoms and compare. A write by itself only wakes a reaction. Ending the
 * shared controller stops them.
 */
namespace Grellix.Engine.Tests;

public class ReactionTests
{
    readonly LifetimeController controller = new();

    Lifetime Lifetime => controller.Lifetime;

    [Fact]
    public void Woken_reactions_run_once_the_oldest_first()
    {
        var (one, two) = (new Atom<int>(0), new Atom<int>(0));
        var order = "";
        _ = new Reaction(Lifetime, () => order += $"a{one.Value}{two.Value} ");
        _ = new Reaction(Lifetime, () => order += $"b{two.Value} ");
        Assert.Equal("a00 b0 ", order);

        // Three writes, the first to an atom both read, still give one run each. The order follows
        // the age of the reactions and not that of the writes, and they see the last values, 1 and
        // 2.
        two.Value = 1;
        one.Value = 1;
        two.Value = 2;
        Assert.Equal("a00 b0 ", order);
        Reactive.RunReactions();
        Assert.Equal("a00 b0 a12 b2 ", order);
        Reactive.RunFrame();
        Assert.Equal("a00 b0 a12 b2 ", order);

        controller.End();
        one.Value = 5;
        Reactive.RunFrame();
        Assert.Equal("a00 b0 a12 b2 ", order);
    }

    [Fact]
    public void An_effect_runs_only_for_a_different_value_and_leaves_no_trace()
    {
        var (amount, other) = (new Atom<int>(3), new Atom<int>(0));
        var (all, later) = ("", "");
        Reaction.On(Lifetime, () => amount.Value / 10, tens => all += $"{tens + other.Value} ");
        Reaction.On(Lifetime, () => amount.Value / 10, tens => later += $"{tens} ", skipFirst: true);

        // The tens go 0, 1, 1, 2, so the effect runs at the start, at 12 and at 20, when other is
        // 0, 2 and 4: that gives 0, 3 and 6. Changing other does not run it, although the effect
        // reads it. With skipFirst the 0 at the start is left out.
        foreach (var value in new[] { 9, 12, 15, 20 })
        {
            amount.Value = value;
            other.Value++;
            Reactive.RunFrame();
        }

        Assert.Equal(("0 3 6 ", "1 2 "), (all, later));
    }

    [Fact]
    public void What_a_reaction_or_a_computation_wakes_waits_for_its_end()
    {
        var (source, woken) = (new Atom<int>(0), new Atom<int>(0));
        var order = "";
        _ = new Reaction(Lifetime, () => order += $"woken {woken.Value}, ");
        _ = new Reaction(Lifetime, () =>
        {
            if (source.Value > 0) Write();
            order += "end, ";
        });
        // Drops what the first runs at creation have written.
        order = "";

        source.Value = 1;
        Reactive.RunReactions();
        Assert.Equal("end, woken 1, ", order);

        order = "";
        Computed<string> value = null!;
        value = new Computed<string>(Lifetime, () =>
        {
            Write();
            order += "computed, ";
            return "x";
        });
        _ = new Reaction(Lifetime, () =>
        {
            var read = value.Value;
            order += $"{read}, ";
        });
        // The new reaction runs at once and reads value, which writes to woken in the middle of
        // it. The woken reaction waits until the outer one is through, and then runs without
        // another call from the test.
        Assert.Equal("computed, x, woken 2, ", order);

        void Write()
        {
            // The increment also reads woken; untracked, it does not make the caller depend on
            // what it writes.
            using (Reactive.Untracked()) woken.Value++;
            Reactive.RunReactions();
        }
    }

    [Fact]
    public void One_that_throws_or_never_ends_is_named_in_the_log_and_stays_ready()
    {
        var errors = new List<string>();
        var thread = Environment.CurrentManagedThreadId;
        using var listening = Log.Listen(entry =>
        {
            if (Environment.CurrentManagedThreadId == thread) errors.Add(entry.Message); // other tests write at the same time
        });
        var (source, own) = (new Atom<int>(0), new Atom<int>(0));
        var (runs, others) = (0, 0);
        _ = new Reaction(Lifetime, () =>
        {
            if (source.Value == 1) throw new InvalidOperationException("too salty");
        }, "the cook");
        var doubled = new Computed<int>(Lifetime, () => own.Value);
        _ = new Reaction(Lifetime, () =>
        {
            runs++;
            // With source at 0 this writes nothing. Once source is 1, each run changes own, which
            // changes doubled and wakes this reaction again without end.
            if (source.Value + doubled.Value > 0) own.Value = doubled.Value + 1;
        }, "the squirrel");
        _ = new Reaction(Lifetime, () => others += source.Value);

        source.Value = 1;
        Reactive.RunFrame();
        Assert.Single(errors, message => message.Contains("the cook") && message.Contains("too salty"));
        Assert.Single(errors, message => message.Contains("the squirrel"));
        Assert.Equal(1, others);
        // The endless reaction is stopped after about a hundred runs and does not go on in the
        // next frame. A new change of source starts it again for about as many.
        Assert.InRange(runs, 100, 110);

        Reactive.RunFrame();
        Assert.InRange(runs, 100, 110);
        source.Value = 2;
        Reactive.RunFrame();
        Assert.InRange(runs, 200, 220);
        // The reaction after the two failing ones ran each time: 0 + 1 + 2 = 3.
        Assert.Equal(3, others);
    }
}
