using Grellix.Engine;

namespace Grellix.Simulators;

/// <summary>
/// What it would bring to buy players by adverts, week by week, until a week isn't worth it any more. Chance may make players
/// cheaper or worth more, so many runs are played, and their profits sorted.
/// </summary>
public sealed class ProbabilityModelGrellixOperations
{
    const int MostWeeks = 250;

    static readonly (float Gain, float Chance)[]
        betterCPI = [(3, 20), (5, 10), (10, 5), (20, 2), (120, 0.4f)],
        betterLTV = [(5, 20), (10, 20), (20, 10), (30, 5), (100, 1), (500, 0.1f)];

    /// <summary>What a player costs, and what he is worth, at the beginning.</summary>
    public float startCPI = 1, startLTV = 2;
    public float averageCPIGrowPerWeek = 0.03f;
    public float currentBetterCPI = 1, currentBetterLTV = 1, currentGrowCPI = 1;

    /// <summary>What a week spends when a player is worth <see cref="bestROAS"/> times his price.</summary>
    public float baseTrafficSpeed = 500000;

    /// <summary>The week that spends no more than this is the last one.</summary>
    public float MinTrafficSpeed = 50000;
    public float bestROAS = 2;

    /// <summary>How strongly the spending follows the gain, and the growth of the price the number of players.</summary>
    public float scaleCPIByTrafficCoef = 1.3f, scaleCPIGrowByTrafficCoef = 1.3f;
    public int week;
    public float totalProfit, totalInstalls;

    /// <summary>In percent: that players never get cheaper, or worth more, again.</summary>
    public float chanceFullDestortionCPI = 1.5f, chanceFullDestortionLTV = 10;
    public bool withMiningCPI, withMiningLTV;

    /// <summary>The profit that this part of all runs, in thousandths or percent, stays below.</summary>
    public float percentil_999, percentil_99, percentil_90, percentil_75, percentil_50, percentil_25, percentil_10;
    public float average;

    /// <summary>The mean of a share of what lies above these millions.</summary>
    public float average30_75, average30, average75, average100;

    float curCPI, curLTV;
    bool isFullDestortionCPI, isFullDestortionLTV;
    List<float> histogrammResult = [];

    public void Init()
    {
        Require(startCPI > 0, nameof(startCPI), "above 0");
        Require(startLTV > 0, nameof(startLTV), "above 0");
        Require(bestROAS > 0, nameof(bestROAS), "above 0");
        Require(baseTrafficSpeed > 0, nameof(baseTrafficSpeed), "above 0");
        Require(scaleCPIByTrafficCoef is > 0 and not 1, nameof(scaleCPIByTrafficCoef), "above 0 and not 1, which has no logarithm");
        Require(scaleCPIGrowByTrafficCoef > 0, nameof(scaleCPIGrowByTrafficCoef), "above 0");
        week = 0;
        totalProfit = totalInstalls = 0;
        currentBetterCPI = currentBetterLTV = currentGrowCPI = 1;
        (curCPI, curLTV) = (startCPI, startLTV);
        isFullDestortionCPI = isFullDestortionLTV = false;
    }

    public void Simulate()
    {
        Init();
        while (SimulateOneWeek() && week < MostWeeks)
        {
        }
    }

    /// <summary>Whether another one is worth it.</summary>
    public bool SimulateOneWeek()
    {
        var spend = baseTrafficSpeed * MathF.Pow(2, (float)Math.Log(curLTV / curCPI / bestROAS, scaleCPIByTrafficCoef));
        var installs = spend / MathF.Pow(curCPI, scaleCPIByTrafficCoef);
        var growth = averageCPIGrowPerWeek * MathF.Pow(scaleCPIGrowByTrafficCoef, (float)Math.Log(installs / (baseTrafficSpeed / startCPI), 2));
        currentGrowCPI = (currentGrowCPI + growth) * (1 + 0.1f * growth);
        if (withMiningCPI && !isFullDestortionCPI) SimulateMiningCPI();
        if (withMiningLTV && !isFullDestortionLTV && week % 8 == 7) SimulateMiningLTV();
        curCPI = startCPI * currentGrowCPI / currentBetterCPI;
        curLTV = startLTV * currentBetterLTV;
        totalProfit += spend * (bestROAS - 1);
        totalInstalls += installs;
        week++;
        return spend > MinTrafficSpeed;
    }

    public void SimulateMiningCPI()
    {
        currentBetterCPI += Draw(betterCPI, 0.4f);
        isFullDestortionCPI |= chanceFullDestortionCPI > Chance.Whole(0, 100);
    }

    public void SimulateMiningLTV()
    {
        currentBetterLTV += Draw(betterLTV, 1.3f);
        isFullDestortionLTV |= chanceFullDestortionLTV > Chance.Whole(0, 100);
    }

    public void SimulateAndCreateHist(int count)
    {
        Require(count >= 1, nameof(count), "at least 1");
        histogrammResult = [];
        foreach (var _ in Progress.Of(count))
        {
            Simulate();
            histogrammResult.Add(totalProfit);
        }

        histogrammResult.Sort();
        (percentil_999, percentil_99, percentil_90, percentil_75) = (At(0.999f), At(0.99f), At(0.9f), At(0.75f));
        (percentil_50, percentil_25, percentil_10) = (At(0.5f), At(0.25f), At(0.1f));
        average = average30_75 = average30 = average75 = average100 = 0;
        foreach (var profit in histogrammResult)
        {
            average += profit;
            if (profit > 100000000) average100 += (profit - 100000000) * 0.2f;
            if (profit >= 75000000) (average75, average30_75) = (average75 + (profit - 75000000) * 0.2f, average30_75 + (profit - 75000000) * 0.1f);
            if (profit > 30000000) (average30_75, average30) = (average30_75 + (profit - 30000000) * 0.1f, average30 + (profit - 30000000) * 0.2f);
        }

        average /= count;
        average30_75 /= count;
        average30 /= count;
        average75 /= count;
        average100 /= count;

        float At(float share) => histogrammResult[(int)(count * share)];
    }

    /// <summary>The better players have become cheaper, the rarer is another gain, also one of their worth.</summary>
    float Draw((float Gain, float Chance)[] table, float scale)
    {
        var damping = MathF.Pow((currentBetterCPI - 1) / scale + 1, 2);
        var drawn = Chance.Number(0, 100);
        var sum = 0f;
        foreach (var (gain, chance) in table)
            if (drawn < (sum += chance / damping))
                return gain * 0.01f;
        return 0;
    }

    static void Require(bool holds, string name, string rule)
    {
        if (!holds) throw new ArgumentException($"{name} must be {rule}.");
    }
}
