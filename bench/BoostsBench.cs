/*
 * Checks that boosts are worked out only when read, and without allocating. Fifty atoms feed
 * modifiers for keys 0 and 1, spread over four parts. After a first read, a change of one atom may
 * rework only its own part, and registering a boost without a formula must not wake a reader.
 */
namespace Grellix.Bench;

static class BoostsBench
{
    public static void Run()
    {
        var boosts = new BoostCollection<int>(Lifetime.Eternal);
        var evaluated = new int[4];
        var inputs = new Atom<int>[50];
        for (var i = 0; i < inputs.Length; i++)
        {
            var input = inputs[i] = new Atom<int>(i + 1);
            var part = i % 4;
            for (var key = 0; key < 2; key++)
            {
                // The loop has one key variable for all its turns, so the lambda needs this copy.
                // Without it each lambda would see 2, and nothing would be counted.
                var keyOffset = key;
                boosts.RegisterBoost(Lifetime.Eternal, key, (BoostType)(part + 1), () =>
                {
                    if (keyOffset == 0) evaluated[part]++;
                    return input.Value;
                }, default);
            }
        }

        _ = boosts.GetValue(0) + boosts.GetValue(1);
        Measure.AtMost(0, Measure.Bytes(() => boosts.GetValue(0)), "bytes to read an unchanged boost");

        Array.Clear(evaluated);
        inputs[0].Value++;
        Measure.AtMost(0, evaluated.Sum(), "formulas worked out before anybody reads");
        _ = boosts.GetValue(0);
        // Part 0 takes every fourth atom, 0, 4 and so on to 48, which makes 13; parts 2 and 3 have
        // 12.
        Measure.AtMost(13, evaluated[0], "formulas worked out for a change of one of 50 modifiers: those of its part");
        Measure.AtMost(0, evaluated.Skip(1).Sum(), "formulas of the other parts");
        Measure.AtMost(0, Measure.Bytes(() =>
        {
            inputs[0].Value++;
            _ = boosts.GetValue(0);
        }), "bytes for such a change");

        var runs = 0;
        var reader = new Computed<BigDouble>(Lifetime.Eternal, () =>
        {
            runs++;
            return boosts.GetValue(0);
        });
        _ = reader.Value;
        runs = 0;
        Measure.AtMost(0, Measure.Bytes(() => boosts.RegisterBoost(Lifetime.Eternal, 0, null, null, default)), "bytes to register an absent boost");
        _ = reader.Value;
        Measure.AtMost(0, runs, "readers woken by it");
    }
}
