/*
 * Plays the feast step by step to show how its currencies grow. Init sets the prices and gains of
 * the four upgrades and clears the amounts; Simulation then adds the income at the present levels,
 * tries one purchase and notes a prize if its time has come. Candies are not spent here, so
 * currentCandy is also their total.
 */
namespace Grellix.Simulators;

/// <summary>A feast with two currencies: pumpkins buy four upgrades, candies only count for prizes, which come ever later. Times are minutes.</summary>
public sealed class HaloweenSimulator : Simulator<float>
{
    public Upgrade pumpDrop = new(), candyDrop = new(), pumpEvolution = new(), candySpawn = new();

    /// <summary>The candies at the time of each prize.</summary>
    public List<float> prizes = [];
    public float totalTime, currentPumpkin, totalPumpkin, currentCandy;

    /// <summary>All income, each part divided by the price at its time.</summary>
    public float totalCentsCandy, totalCentsPumpkin;

    protected override string FileName => "/TempDataHaloween.txt";

    public override void Init()
    {
        prizes = [];
        // Above level 80 the factor 1.08 counts a second time for each further level, while the
        // price goes on rising by 1.2.
        pumpDrop = new Upgrade
        {
            name = "pumpDrop",
            maxLvl = 200,
            GetValue = static x => MathF.Pow(1.08f, x) * (0.1f * x + 1) * MathF.Pow(1.08f, Math.Max(0, x - 80)),
            GetCost = static x => 25 * MathF.Pow(1.2f, x),
        };
        pumpEvolution = new Upgrade { name = "pumpEvo", maxLvl = 6, GetValue = static x => 5 * MathF.Pow(2, x), GetCost = static x => 1000 * MathF.Pow(15, x) };
        candyDrop = new Upgrade
        {
            name = "candyDrop",
            maxLvl = 200,
            GetValue = static x => MathF.Floor(MathF.Pow(1.05f, x) * (x + 1) * MathF.Pow(1.05f, Math.Max(0, x - 80))),
            GetCost = static x => 250 * MathF.Pow(1.2f, x),
        };
        // The value works as seconds, since GetCandyesGPM divides 60 by it: falling from 90 at
        // level 0 to 45 at level 15 doubles the candies.
        candySpawn = new Upgrade { name = "candySpawn", maxLvl = 15, GetValue = static x => 90 - 3 * x, GetCost = static x => 500 * x + 500 };
        totalTime = currentPumpkin = totalPumpkin = currentCandy = totalCentsCandy = totalCentsPumpkin = 0;
        BeginFile();
    }

    public override void Simulation(float deltaTime)
    {
        Advance(ref totalTime, deltaTime);
        var (pumpkins, candies) = (GetPumpkinGPM() * deltaTime, GetCandyesGPM() * deltaTime);
        currentPumpkin += pumpkins;
        currentCandy += candies;
        totalPumpkin += pumpkins;
        totalCentsCandy += candies / GetPriceCandy();
        totalCentsPumpkin += pumpkins / GetPricePumpkin();

        var cheapest = new Cheapest();
        cheapest.Consider(pumpDrop);
        cheapest.Consider(candyDrop);
        cheapest.Consider(candySpawn);
        // Evolution is weighed at a tenth of its price, at first 100 instead of 1000, so it can
        // win against upgrades that cost less. The choice is tried once a step, and nothing else
        // in its place.
        cheapest.Consider(pumpEvolution, pumpEvolution._Cost * 0.1f);
        cheapest.Upgrade?.TryUpgrade(ref currentPumpkin);

        // At most one prize is noted in a step, with the candies of this step included.
        if (totalTime > GetNextTimePrize(prizes.Count + 1)) prizes.Add(currentCandy);
    }

    public float GetCandyesGPM() => candyDrop._Value * 60 / candySpawn._Value;

    public float GetPumpkinGPM() => pumpDrop._Value * pumpEvolution._Value * 60 / 90;

    public float GetPriceCandy() => MathF.Pow(GetCandyesGPM(), 0.87f) * 100;

    /// <summary>
    /// The price grows almost as fast as the income. At 1024 pumpkins a minute it is 51200, so a
    /// minute counts 0.02, just twice what it counts at 1 a minute.
    /// </summary>
    public float GetPricePumpkin() => MathF.Pow(GetPumpkinGPM(), 0.9f) * 100;

    /// <summary>Writes the candies at the time of each prize into a file of their own.</summary>
    public void PrintPrizes() => File.WriteAllLines($"{Folder}/TempDataHaloweenPrizes.txt", prizes.Select(Numbers.Text));

    protected override List<(string Name, string Value)> Columns() =>
    [
        ("Time", Numbers.Text(totalTime)),
        ("TotalCandy", Numbers.Text(currentCandy)),
        ("TotalPumpkin", Numbers.Text(totalPumpkin)),
        ("GPMCandy", Numbers.Text(GetCandyesGPM())),
        ("GPMPumpkin", Numbers.Text(GetPumpkinGPM())),
        ("PumpDrop.lvl", $"{pumpDrop.lvl}"),
        ("PumpEvo.lvl", $"{pumpEvolution.lvl}"),
        ("Candy.lvl", $"{candyDrop.lvl}"),
        ("TotalPriceCandy", Numbers.Text(totalCentsCandy)),
        ("TotalPricePumpkin", Numbers.Text(totalCentsPumpkin)),
    ];

    /// <summary>
    /// Prize 1 comes after about 16.2 minutes, prize 2 after 35.2 and prize 50 after 40000.
    /// </summary>
    static float GetNextTimePrize(int number) => number * 15 * MathF.Pow(53.333332f, number / 50f);

    public sealed class Upgrade : Simulators.Upgrade;
}
