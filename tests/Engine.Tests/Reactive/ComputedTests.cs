/*
 * Checks when Computed values run, what they return and how they fail. A Computed runs its
 * function on being read, remembers which atoms and values it read, and runs again only after one
 * of these has changed; with keepAlive, Reactive.RunFrame runs it too. Most tests count runs or
 * record their order inside the function and compare that with the values read. They share one
 * lifetime for each test, and it has to be open for as long as values are read.
 */
namespace Grellix.Engine.Tests;

public class ComputedTests
{
    readonly LifetimeController controller = new();

    Lifetime Lifetime => controller.Lifetime;

    [Fact]
    public void Only_a_different_result_runs_the_readers()
    {
        var amount = new Atom<int>(7);
        var (asked, shown) = (0, 0);
        var canPay = new Computed<bool>(Lifetime, () =>
        {
            asked++;
            return amount.Value >= 10;
        });
        var text = new Computed<string>(Lifetime, () =>
        {
            shown++;
            return canPay.Value ? "buy" : "poor";
        });

        // Nothing has run before the first read. At 9 canPay runs again but stays false, so text
        // keeps its result; at 10 it turns true and text runs a second time; at 99 it stays true.
        // That makes four runs of canPay and two of text.
        foreach (var (value, expected, runs) in new[] { (8, "poor", 1), (9, "poor", 1), (10, "buy", 2), (99, "buy", 2) })
        {
            amount.Value = value;
            Assert.Equal(expected, text.Value);
            Assert.Equal(expected, text.Value);
            Assert.Equal(runs, shown);
        }

        Assert.Equal(4, asked);
    }

    [Fact]
    public void A_chain_of_thousands_works_and_an_endless_one_fails_without_ending_the_program()
    {
        var results = new List<object>();
        // A thread of its own is needed to set the size of the stack. A real stack overflow would
        // end the whole process and could not be caught, so the chain must throw before that. The
        // results are checked after Join, on the test's own thread.
        var thread = new Thread(() =>
        {
            foreach (var length in new[] { 3000, 100_000 })
            {
                var source = new Atom<int>(0);
                IReactive<int> last = source;
                for (var i = 0; i < length; i++)
                {
                    // Each function needs its own variable. If it captured last, every link would
                    // read the final value of the chain and so itself.
                    var below = last;
                    last = new Computed<int>(Lifetime, () => below.Value + 1);
                }

                // The source is its own counter: the chain is read with 0 and with 1. The first
                // read builds it and the second brings an existing chain up to date, giving 3000
                // and 3001 for the short one and two failures for the long one.
                for (source.Value = 0; source.Value < 2; source.Value++)
                {
                    try
                    {
                        results.Add(last.Value);
                    }
                    catch (InvalidOperationException exception)
                    {
                        results.Add(exception.Message);
                    }
                }
            }
        }, 1_500_000); // as little room as any system gives
        thread.Start();
        thread.Join();
        Assert.Equal([3000, 3001], results[..2]);
        Assert.All(results[2..], static result => Assert.StartsWith("Too many values depend on each other", (string)result));
    }

    // Compares a net of values that depend on each other, also by turns, with the same sums made by hand.
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void A_net_of_values_is_always_right_and_never_runs_in_vain(int seed)
    {
        const int Atoms = 12, Values = 60;
        var random = new Random(seed);
        var atoms = Enumerable.Range(0, Atoms).Select(i => new Atom<int>(i)).ToArray();
        var values = new Computed<int>[Values];
        var byHand = new Func<int>[Values];
        // Counts how often each atom or value has changed. Atoms have the indexes 0 to 11 and
        // value n has 12 + n.
        var changes = new int[Atoms + Values];

        for (var i = 0; i < Values; i++)
        {
            // Each value reads only atoms and values made before it, so no circle can arise: value
            // 5 picks from the indexes 0 to 16, which are the atoms and values 0 to 4.
            var (n, condition, yes, no) = (i, random.Next(Atoms), random.Next(Atoms + i), random.Next(Atoms + i));
            // Results are never negative, so -1 differs from every one and the first run counts as
            // a change.
            var (lastRead, lastResult) = ("", -1);
            values[n] = new Computed<int>(Lifetime, () =>
            {
                var first = atoms[condition].Value;
                var chosen = first % 2 == 0 ? yes : no;
                var result = (first + (chosen < Atoms ? atoms[chosen].Value : values[chosen - Atoms].Value)) / 2;

                // Names the inputs of this run by their change counts. The same text twice running
                // means nothing had changed and the run was in vain. It must be built after the
                // chosen value is read, as that read may run the value and raise its count.
                var read = $"{changes[condition]} {chosen} {changes[chosen]}";
                Assert.NotEqual(lastRead, read);
                lastRead = read;
                if (result != lastResult) changes[Atoms + n]++;
                return lastResult = result;
            });
            // The same sum without any memory, worked out from the atoms at each call.
            byHand[n] = () =>
            {
                var first = atoms[condition].Value;
                var chosen = first % 2 == 0 ? yes : no;
                return (first + (chosen < Atoms ? atoms[chosen].Value : byHand[chosen - Atoms]())) / 2;
            };
        }

        for (var step = 0; step < 1000; step++)
        {
            // One to three writes come before each read, and writing the same number again is not
            // counted as a change. As one value is asked for at each step, others stay behind for
            // several steps and must catch up correctly.
            for (var writes = random.Next(3); writes >= 0; writes--)
            {
                var (atom, value) = (random.Next(Atoms), random.Next(8));
                if (atoms[atom].Value != value) changes[atom]++;
                atoms[atom].Value = value;
            }

            var asked = random.Next(Values);
            Assert.Equal(byHand[asked](), values[asked].Value);
        }
    }

    [Fact]
    public void A_failure_reaches_the_reader_and_is_tried_again()
    {
        var divisor = new Atom<int>(0);
        var hint = 0;
        var quotient = new Computed<int>(Lifetime, () => 12 / divisor.Value);
        var text = new Computed<string>(Lifetime, () => $"{quotient.Value}!");
        var seen = "";
        // The first run fails inside the reaction, after it has read text. It must still be woken
        // by the divisor: after 12 / 4 it runs a second time and sees "3!".
        _ = new Reaction(Lifetime, () =>
        {
            hint++;
            seen = "none";
            seen = text.Value;
        });

        Assert.Throws<DivideByZeroException>(() => text.Value);
        Assert.Throws<DivideByZeroException>(() => text.Value);
        divisor.Value = 4;
        Reactive.RunFrame();
        Assert.Equal(("3!", "3!", 2), (seen, text.Value, hint));
    }

    [Fact]
    public void Values_that_read_each_other_fail_by_name_and_recover()
    {
        var isKnotted = new Atom<bool>(true);
        // The function of egg captures this variable, not its value. That works because egg is not
        // read before hen is set.
        Computed<int> hen = null!;
        var egg = new Computed<int>(Lifetime, () => hen.Value + 1);
        hen = new Computed<int>(Lifetime, () => isKnotted.Value ? egg.Value + 1 : 0, name: "hen");
        // Catching the failure must not lose the dependency. When the knot is undone, hen is 0 and
        // egg 1, and careful has to notice and give 1 instead of -1.
        var careful = new Computed<int>(Lifetime, () =>
        {
            try
            {
                return egg.Value;
            }
            catch (InvalidOperationException)
            {
                return -1;
            }
        });

        Assert.Contains("hen", Assert.Throws<InvalidOperationException>(() => hen.Value).Message);
        Assert.Equal(-1, careful.Value);
        isKnotted.Value = false;
        Assert.Equal((1, 1), (egg.Value, careful.Value));
        isKnotted.Value = true;
        Assert.Equal(-1, careful.Value);
    }

    [Fact]
    public void Invalidate_Evaluate_and_Deactivate_run_it_when_they_say()
    {
        var source = new Atom<int>(1);
        var runs = 0;
        var value = new Computed<int>(Lifetime, () =>
        {
            runs++;
            return source.Value;
        }, keepAlive: true);

        Reactive.RunFrame();
        Assert.Equal(1, runs);
        Reactive.RunFrame();
        Assert.Equal(1, runs);
        // Invalidate only marks the value, and the next frame runs it; Evaluate runs it at once.
        value.Invalidate();
        Assert.Equal(1, runs);
        Reactive.RunFrame();
        Assert.Equal(2, runs);
        value.Evaluate();
        Assert.Equal(3, runs);

        value.Deactivate();
        source.Value = 2;
        Reactive.RunFrame();
        Assert.Equal(3, runs);
        // Reading a deactivated value works and is run 4. It also makes the value live again, so
        // the next change is picked up by the frame as run 5.
        Assert.Equal(2, value.Value);
        source.Value = 3;
        Reactive.RunFrame();
        Assert.Equal(5, runs);
    }

    [Fact]
    public void Values_kept_alive_run_once_per_frame_the_oldest_first()
    {
        var source = new Atom<int>(0);
        var order = "";
        Computed<int>? child = null;
        _ = new Computed<int>(Lifetime, () =>
        {
            order += "p";
            // The child is made once, during the parent's first run, and still runs in that same
            // frame.
            child ??= new Computed<int>(Lifetime, () =>
            {
                order += "c";
                using (Reactive.Untracked()) source.Value++; // wakes the parent for the next frame
                return source.Value;
            }, keepAlive: true);
            return source.Value;
        }, keepAlive: true);

        Reactive.RunFrame();
        Assert.Equal("pc", order);
        Reactive.RunFrame();
        Assert.StartsWith("pcp", order);
        // The child may or may not run again in the second frame, but neither may run twice in it.
        Assert.InRange(order.Length, 3, 4);
    }

    [Fact]
    public void After_its_lifetime_nothing_can_be_read()
    {
        var source = new Atom<int>(Lifetime, 1);
        var value = new Computed<int>(Lifetime, () => source.Value);
        // Reads once so that a result is already stored; after the end even that must not be given
        // out.
        _ = value.Value;
        controller.End();
        Assert.Throws<ObjectDisposedException>(() => value.Value);
        Assert.Throws<ObjectDisposedException>(() => source.Value);
        Assert.Throws<ObjectDisposedException>(() => source.Value = 2);
        Assert.Throws<ObjectDisposedException>(() => new Computed<int>(Lifetime, () => 1).Value);
    }

    [Fact]
    public void What_a_long_lived_atom_fed_is_collected_after_its_lifetime()
    {
        var source = new Atom<int>(1);
        var made = Make(source);
        source.Value++;
        Reactive.RunFrame();
        GC.Collect();
        Assert.Equal(0, made.Count(one => one.IsAlive));

        // A method of its own, so that no local variable of the test still holds the objects when
        // the collector runs.
        static List<WeakReference> Make(Atom<int> source)
        {
            var made = new List<WeakReference>();
            for (var i = 0; i < 5000; i++)
            {
                var own = new LifetimeController();
                var value = new Computed<int>(own.Lifetime, () => source.Value);
                made.Add(new WeakReference(value));
                made.Add(new WeakReference(new Reaction(own.Lifetime, () => _ = value.Value)));
                // Half of the reactions end while they are woken and waiting, the others while
                // nothing is due. Neither kind may stay behind in a queue or in the source.
                if (i % 2 == 0) source.Value++;
                own.End();
            }

            return made;
        }
    }

    [Fact]
    public void A_list_wakes_who_counted_indexed_or_enumerated_it()
    {
        var list = new ReactiveList<int> { 3 };
        var count = new Computed<int>(Lifetime, () => list.Count);
        var first = new Computed<int>(Lifetime, () => list[0]);
        var sum = new Computed<int>(Lifetime, () => list.Sum());
        Assert.Equal((1, 3, 3), (count.Value, first.Value, sum.Value));
        list.Add(4);
        Assert.Equal((2, 3, 7), (count.Value, first.Value, sum.Value));
        list.Remove(3);
        Assert.Equal((1, 4, 4), (count.Value, first.Value, sum.Value));
        list.Clear();
        // The first element is not read here, since an empty list has none.
        Assert.Equal((0, 0), (count.Value, sum.Value));
    }
}
