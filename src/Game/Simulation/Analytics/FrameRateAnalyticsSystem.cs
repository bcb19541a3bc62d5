/*
 * Measures how even the frame rate is and sends it with the location and the cargo collected since
 * the last report. Update turns each frame into a rate and fills a batch of ten; FinishBatch sorts
 * it and adds its median and two spreads to running sums. Once 60 seconds of picture time are
 * over, Report divides the sums by the number of batches, empties the cargo model and starts
 * again.
 */
using System.Globalization;

namespace Grellix.Game;

/// <summary>Reports once a minute how smoothly the game runs, and what was sold meanwhile.</summary>
public sealed class FrameRateAnalyticsSystem(IAnalytics analytics, LocationsModel locations, CargoCollectModel collected) : GameSystem
{
    const float SecondsBetweenReports = 60;
    const int MostOtherCurrencies = 5;

    static readonly string[] currenciesOfInterest = [CurrencyKeys.Money, CurrencyKeys.Caviar, CurrencyKeys.HardCurrency];

    readonly float[] batch = new float[10];
    int samples, batches;
    float fps, stability99, stability75; // sums over the batches
    float elapsed;

    public override void Update(float dt)
    {
        var seconds = Clock.PictureSeconds;
        if (seconds <= 0) return;

        batch[samples++] = 1 / seconds;
        if (samples == batch.Length) FinishBatch();

        elapsed += seconds;
        // Without a finished batch the averages would divide by zero, so a report that is due
        // waits for one. Samples of an unfinished batch carry over into the next minute.
        if (elapsed >= SecondsBetweenReports && batches > 0) Report();
    }

    void FinishBatch()
    {
        samples = 0;
        batches++;
        Array.Sort(batch);
        // The upper of the two middle values of ten.
        var median = batch[5];
        fps += median;
        // The whole spread in percent of the median, so a higher number means a less steady
        // picture. For rates of 55 to 64 in steps of 1 it is (64 - 55) / 60 * 100 = 15, and the
        // middle spread below is (62 - 57) / 60 * 100, about 8.3.
        stability99 += (batch[9] - batch[0]) / median * 100;
        stability75 += (batch[7] - batch[2]) / median * 100;
    }

    void Report()
    {
        var args = new List<AnalyticsArg>
        {
            new("location", locations.Current.Key) { new AnalyticsArg("level", locations.Current.Level) },
            new("fps", Maths.Round(fps / batches)),
            new("stability99", Maths.Round(stability99 / batches)),
            new("stability75", Maths.Round(stability75 / batches)),
        };
        // A currency that wasn't collected is left out of the report, not sent as zero.
        foreach (var key in currenciesOfInterest)
            if (collected.CollectedCargo.Find(cargo => cargo.key == key) is { key: not null } cargo)
                args.Add(new AnalyticsArg($"amount_{key}", Format(cargo)));

        var others = collected.CollectedCargo.Where(static cargo => !currenciesOfInterest.Contains(cargo.key)).ToList();
        for (var i = 0; i < others.Count; i++)
        {
            // Shuffles the rest, so that when there are more than five, chance decides which are
            // named and not their order in the model.
            var drawn = Chance.Whole(i, others.Count);
            (others[i], others[drawn]) = (others[drawn], others[i]);
        }

        if (others.Count > 0)
            args.Add(new AnalyticsArg("additional_currencies", $"[{string.Join(',', others.Take(MostOtherCurrencies).Select(static cargo => $"{cargo.key}:{Format(cargo)}"))}]"));

        // Only after the amounts have been written into args, or they would be lost.
        collected.Clear();
        (elapsed, batches, fps, stability99, stability75) = (0, 0, 0, 0, 0);
        analytics.Send("fps", [.. args]);
    }

    /// <summary>
    /// The invariant culture keeps the decimal sign a point, because commas part the entries of the
    /// list: 12.5 gives "12.5" and 3 gives "3".
    /// </summary>
    static string Format(CargoInfo cargo) => cargo.cargoAmount.ToDoubleUnsafe().ToString("0.##", CultureInfo.InvariantCulture);
}
