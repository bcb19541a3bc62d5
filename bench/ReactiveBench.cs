/*
 * Measures what following values costs: Computed functions that read Atom sources, beside shorter
 * chains, unrelated sources and plain functions. Each part first reads its values once, so that
 * they are up to date, and only then resets its counter and measures. Bytes and counted runs are
 * held to a limit, while ratios of time are shown. The local functions share source, runs and
 * others with Run, so the order of its steps matters.
 */
namespace Grellix.Bench;

static class ReactiveBench
{
    public static void Run()
    {
        var source = new Atom<int>(1);
        var runs = 0;
        var (one, fifty) = (Chain(1), Chain(50));
        // This first reading runs the whole chain, 49 counted functions for the chain of 50, which
        // is why runs goes back to 0 before measuring.
        var (_, others) = (fifty.Value + one.Value, new Atom<int>(0));
        var other = Follow(others, 100);
        runs = 0;
        Measure.AtMost(0, Measure.Bytes(() => _ = fifty.Value), "bytes to read a value that is up to date");
        Measure.AtMost(0, runs, "functions run by it");
        Measure.Show(1.5, Measure.Ratio(() => Read(fifty), () => Read(one)), "times as long over a chain of 50 as over one of 1, others changing");

        var (clock, otherClock) = (new Atom<int>(0), new Atom<int>(0));
        var forgotten = Follow(clock, 10_000);
        Measure.Show(1.2, Measure.Ratio(() => Tick(clock), () => Tick(otherClock)), "times as long a frame with 10,000 values that once read the time");
        // Keeps the list reachable until here. Otherwise the collector could take it during the
        // measurement, as nothing reads it any more.
        GC.KeepAlive(forgotten);
        GC.KeepAlive(other);

        var amount = new Atom<long>(0);
        var (shown, turned) = (0, 0);
        var texts = Enumerable.Range(0, 300).Select(price =>
        {
            var canPay = new Computed<bool>(Lifetime.Eternal, () => amount.Value >= price * 100);
            return new Computed<string>(Lifetime.Eternal, () =>
            {
                shown++;
                return canPay.Value ? "buy" : "";
            });
        }).ToList();
        foreach (var text in texts) _ = text.Value;
        // The first reading above ran all 300 texts, and those runs are not answers that turned.
        shown = 0;
        for (var frame = 0; frame < 1000; frame++)
        {
            amount.Value += 7;
            // How many answers have turned so far. After 1,000 frames the amount is 7,000, so
            // prices 1 to 70 have turned and 70 runs are allowed. Price 0 could be paid from the
            // start and doesn't count, which leaves 299 that can turn at most.
            turned = (int)Math.Min(299, amount.Value / 100);
            foreach (var text in texts) _ = text.Value;
        }

        Measure.AtMost(turned, shown, "texts run for as many answers that turned, among 300 and in 1,000 frames");

        Measure.Show(25, TimesAsLong(1, 1000), "times as long as plain functions: 1,000 values that read one source");
        // Both calls add up 1,000 numbers a round, 1 * 1,000 and 50 * 20, so the two results can
        // be compared.
        Measure.Show(25, TimesAsLong(50, 20), "times as long as plain functions: 20 values that read 50 sources each, one of which changes");

        Computed<int> Chain(int length)
        {
            var last = new Computed<int>(Lifetime.Eternal, () => source.Value);
            for (; length > 1; length--)
            {
                // Each function needs its own variable. If it captured last, which changes with
                // every turn of the loop, it would end up reading itself.
                var below = last;
                last = new Computed<int>(Lifetime.Eternal, () =>
                {
                    runs++;
                    return below.Value + 1;
                });
            }

            return last;
        }

        void Read(Computed<int> value)
        {
            // Changes a source that the chain doesn't read, so the 100 readings come after a
            // change elsewhere.
            others.Value++;
            for (var i = 0; i < 100; i++) _ = value.Value;
        }

        static void Tick(Atom<int> clock)
        {
            clock.Invalidate();
            Reactive.RunFrame();
        }
    }

    /// <summary>Changes a source and reads all values, beside the same sums without any following.</summary>
    static double TimesAsLong(int sourceCount, int valueCount)
    {
        var (sources, plain) = (Enumerable.Range(0, sourceCount).Select(static _ => new Atom<int>(0)).ToArray(), new int[sourceCount]);
        var values = Enumerable.Range(0, valueCount).Select(_ => new Computed<int>(Lifetime.Eternal, () => Sum(sources))).ToArray();
        var functions = Enumerable.Range(0, valueCount).Select(_ => (Func<int>)(() => SumPlain(plain))).ToArray();
        return Measure.Ratio(() =>
        {
            // One source changes, but every value reads it, so every sum has to be made again.
            sources[0].Value++;
            foreach (var value in values) _ = value.Value;
        }, () =>
        {
            plain[0]++;
            foreach (var function in functions) _ = function();
        });

        static int Sum(Atom<int>[] sources)
        {
            var sum = 0;
            foreach (var source in sources) sum += source.Value;
            return sum;
        }

        static int SumPlain(int[] numbers)
        {
            var sum = 0;
            // A volatile read keeps the compiler from merging or dropping reads, so that the plain
            // sum really fetches each number.
            foreach (ref var number in numbers.AsSpan()) sum += Volatile.Read(ref number);
            return sum;
        }
    }

    static List<Computed<int>> Follow(Atom<int> atom, int count)
    {
        var values = Enumerable.Range(0, count).Select(_ => new Computed<int>(Lifetime.Eternal, () => atom.Value)).ToList();
        // Only by running once does each value read the atom.
        foreach (var value in values) _ = value.Value;
        return values;
    }
}
