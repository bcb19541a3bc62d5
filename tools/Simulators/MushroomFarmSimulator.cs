/*
 * Simulates a chain of farms that Init links by prevFarm and nextFarm, with the first one open. A
 * step of Simulation adds caviar and gold mushrooms, which all farms share, then lets each open
 * farm grow its own res and spend it in Buy. Farms influence each other in two ways: a farm's
 * multipliers raise the growth of the next, and curGPS, stored by GetUnitResPerMin, tells the farm
 * before it whether those multipliers may be bought.
 */
namespace Grellix.Simulators;

/// <summary>Seven farms in a chain. Each buys its own upgrades and saves up to open the next one, and later ones strengthen those after them. Times are minutes.</summary>
public sealed class MushroomFarmSimulator : Simulator<float>
{
    const int COUNT_FARM = 7;

    /// <summary>The last one has no columns in the table.</summary>
    const int FarmsInTable = 6;

    public float caviar, goldMushroom, totalTime;
    public List<Farm> farms = [];

    protected override string FileName => "/TempDataMushroom.txt";

    public override void Init()
    {
        farms = [];
        for (var i = 0; i < COUNT_FARM; i++)
        {
            // These are set after the constructor has run, which works because the price functions
            // read the fields when called. From the first farm to the last baseCostValue goes from
            // 8 to 200 and critCostCoef from 1 to 64.
            var farm = new Farm(i) { baseArtefactPower = 3 * i + 1, baseCostValue = 32 * i + 8, critCostCoef = MathF.Pow(2, i) };
            if (i > 0)
            {
                farm.prevFarm = farms[i - 1];
                // Gives 300000 for the second farm, 2000000 for the third and 8800000 for the
                // last.
                farm.openCost = 1700000 * i - 1400000;
                farms[i - 1].nextFarm = farm;
            }

            farms.Add(farm);
        }

        totalTime = caviar = goldMushroom = 0;
        farms[0].isOpened = true;
        BeginFile();
    }

    public override void Simulation(float deltaTime)
    {
        Advance(ref totalTime, deltaTime);
        caviar += GetCaviarPerMin() * deltaTime;
        goldMushroom += GetGoldMushroomPerMin() * deltaTime;
        // The order of the chain matters: a farm opened in this loop comes later in the list and
        // so grows in the same step, and earlier farms have first call on the shared caviar and
        // gold mushrooms.
        foreach (var farm in farms)
        {
            if (!farm.isOpened) continue;
            farm.res += farm.GetUnitResPerMin() * deltaTime;
            // Limits a farm to five purchases from res in a step, however much it has. TryEvo
            // follows Buy, so the level that completes a stage starts the next one at once.
            for (var i = 0; i < 5; i++)
            {
                Buy(farm);
                farm.TryEvo();
                farm.evolution.TryUpgrade(ref goldMushroom);
                farm.BigMushroom.TryUpgrade(ref caviar);
                farm.GreatMushroom.TryUpgrade(ref caviar);
            }
        }
    }

    /// <summary>Here each run of steps ends with a row.</summary>
    public override void Step(int count, float deltaTime) => StepSave(count, deltaTime);

    /// <summary>The first time it only writes what stands above the columns.</summary>
    public override void SaveFile()
    {
        var columns = Columns();
        Append(isFirstData ? HeaderOf(columns) : ValuesOf(columns));
    }

    public float GetCaviarPerMin() => farms[0].multCaviar._Value * 20;

    /// <summary>
    /// One gold mushroom takes about 60 minutes once the last farm is open. It pays for the
    /// evolution of one farm, which doubles its growth.
    /// </summary>
    public float GetGoldMushroomPerMin() => farms[COUNT_FARM - 1].isOpened ? 1 / 60f : 0;

    /// <summary>
    /// Multiplies over the open farms except the last. At the start the first farm grows 1 a
    /// minute, so the power is 1 + sqrt(1 / 100) = 1.1.
    /// </summary>
    public float GetArtefactPower()
    {
        var power = 1f;
        for (var i = 0; i < COUNT_FARM - 1; i++)
            if (farms[i].isOpened)
                power *= farms[i].baseArtefactPower + farms[i].GetMultPower();
        return power;
    }

    protected override List<(string Name, string Value)> Columns()
    {
        // GetArtefactPower also works out curGPS anew for the open farms in the table, so the
        // columns below show the rates after the latest purchases.
        List<(string, string)> columns = [("Time", Numbers.Text(totalTime)), ("ArtefactPower", Numbers.Text(GetArtefactPower()))];
        for (var i = 0; i < FarmsInTable; i++)
        {
            var (farm, name) = (farms[i], $"Farm{i + 1}_");
            columns.Add((name + "RES", Numbers.Text(farm.res)));
            columns.Add((name + "GPS", Numbers.Text(farm.curGPS)));
            columns.Add((name + "CaviarEV", Numbers.Text(farm.curCaviarEV)));
            columns.Add((name + "NumEvo", $"{farm.numEvo}_{Numbers.Text(farm.countUnit._Value)}_{Numbers.Text(farm.cooldown._Value)}"));
            columns.Add((name + "MultRes", TextOf(farm.multRes)));
            columns.Add((name + "MultNextRes", TextOf(farm.multNextRes)));
            columns.Add((name + "MultNextRes2", TextOf(farm.multNextRes2)));
            columns.Add((name + "MultCaviar", TextOf(farm.multCaviar)));
            columns.Add((" ", "0"));
        }

        return columns;

        static string TextOf(Upgrade upgrade) => upgrade.lvl == 0 ? " " : $"{upgrade}";
    }

    /// <summary>The next farm counts as cheaper than it is, so that a farm saves up for it.</summary>
    static void Buy(Farm farm)
    {
        var cheapest = new Cheapest();
        cheapest.Consider(farm.cooldown);
        cheapest.Consider(farm.countUnit);
        cheapest.Consider(farm.multRes);
        cheapest.Consider(farm.multNextRes);
        cheapest.Consider(farm.multNextRes2);
        if (farm.num == 0) cheapest.Consider(farm.multCaviar);
        // The second farm costs 300000 but is weighed as 15000. Once this branch is taken nothing
        // else is bought, even if TryOpen fails, so res piles up to the full price. For the last
        // farm nextFarm is null and the other branch runs.
        if (farm.nextFarm is { isOpened: false } next && cheapest.IsBelow(next.openCost / 20)) next.TryOpen(ref farm.res);
        else cheapest.Upgrade?.TryUpgrade(ref farm.res);
    }
}

/// <summary>One farm of the chain.</summary>
public sealed class Farm
{
    public float baseArtefactPower = 1, baseCostValue = 8, critCostCoef = 1;
    public int num;
    public Farm? prevFarm, nextFarm;
    public bool isOpened;
    public Upgrade cooldown, countUnit, multRes, multNextRes, BigMushroom, GreatMushroom, evolution, multNextRes2, multCaviar;

    /// <summary>Its stage. Only the last one grows big mushrooms.</summary>
    public int numEvo = 1, maxEvo = 5;

    /// <summary>What it grows, pays with and saves for the next farm.</summary>
    public float res;

    /// <summary>The farm before it pays this to open it.</summary>
    public float openCost;

    /// <summary>What it grew in a minute, and how much its mushrooms counted on average, when it was last worked out.</summary>
    public float curGPS, curCaviarEV;

    public Farm(int num)
    {
        this.num = num;
        cooldown = new Upgrade { name = "cooldown", maxLvl = 10 };
        countUnit = new Upgrade { name = "countUnit", maxLvl = 12 };
        // Fills in the values and prices of cooldown and countUnit, which depend on the stage, so
        // both must exist by now.
        InitForEvolution(1);
        // Up to level 100 a level brings 1.04 * 1.01, about 5 percent, and after that 1 percent,
        // while the price rises by 20 percent throughout.
        multRes = new Upgrade
        {
            name = "multRes",
            maxLvl = 10000,
            GetValue = static x => MathF.Pow(1.04f, Math.Min(x, 100)) * MathF.Pow(1.01f, x),
            GetCost = x => baseCostValue * 0.5f * MathF.Pow(1.2f, x),
        };
        multNextRes = new Upgrade { name = "multNext", maxLvl = 400, GetValue = static x => 1 + 0.01f * x, GetCost = x => baseCostValue * (10 * x + 1000), UpgradeCondition = NextFarmGrows };
        BigMushroom = new Upgrade { name = "BigMushroom", maxLvl = 200, GetValue = static x => 0.5f * x, GetCost = PriceOfSize, UpgradeCondition = IsGrown };
        GreatMushroom = new Upgrade { name = "GreatMushroom", maxLvl = 200, GetValue = static x => 0.5f * x, GetCost = x => PriceOfSize(x) * 5, UpgradeCondition = IsGrown };
        evolution = new Upgrade { name = "evolution", maxLvl = 1, GetValue = static x => x + 1, GetCost = static _ => 1 };
        multNextRes2 = new Upgrade { name = "multNext2", maxLvl = 500, GetValue = static x => MathF.Pow(1.015f, x), GetCost = PriceOfSecondMultiplier, UpgradeCondition = NextFarmGrows };
        multCaviar = new Upgrade { name = "multCaviar", maxLvl = num == 0 ? 500 : 0, GetValue = static x => MathF.Pow(1.02f, x), GetCost = static x => MathF.Pow(1.01f, x) * 50000 };
    }

    /// <summary>What it grows in a minute.</summary>
    public float GetUnitResPerMin()
    {
        // A stage multiplies growth by 5 but the cooldown by 3. Fully upgraded, stage 1 has a
        // cooldown of 2/3 and grows 1.5; stage 2 starts at 5/3, so evolving does not set the farm
        // back.
        var grown = multRes._Value * MathF.Pow(5, numEvo - 1);
        if (prevFarm is not null) grown *= prevFarm.multNextRes._Value * prevFarm.multNextRes2._Value;
        // Big and great are shares of the mushrooms, and great ones are part of the big ones. They
        // count 100, other big ones 10, the rest 1. With values 50 and 10 the shares are 0.5 and
        // 0.05, which gives 5 + 4.5 + 0.5 = 10.
        var big = BigMushroom._Value / 100;
        var great = BigMushroom._Value * GreatMushroom._Value / 10000;
        curCaviarEV = 100 * great + 10 * (big - great) + (1 - (big - great) - great);
        curGPS = grown * evolution._Value / cooldown._Value * curCaviarEV;
        return curGPS;
    }

    public float GetMultPower() => MathF.Pow(GetUnitResPerMin() / 100, 0.5f);

    public bool CanEvo() => cooldown.lvl == cooldown.maxLvl && countUnit.lvl == countUnit.maxLvl && numEvo < maxEvo;

    public bool TryEvo()
    {
        if (!CanEvo()) return false;
        numEvo++;
        cooldown.lvl = countUnit.lvl = 0;
        InitForEvolution(numEvo);
        return true;
    }

    /// <summary>
    /// The parameter is the purse of the farm that pays and hides this farm's own field res. Having
    /// exactly openCost is enough.
    /// </summary>
    public bool TryOpen(ref float res)
    {
        if (isOpened || res < openCost) return false;
        res -= openCost;
        return isOpened = true;
    }

    public override string ToString() => !isOpened ? "closed" :
        $"stage {numEvo}, {Numbers.Text(res)}, cooldown {cooldown}, countUnit {countUnit}, multRes {multRes}, multNextRes {multNextRes}, multNextRes2 {multNextRes2}, multCaviar {multCaviar}, BigMushroom {BigMushroom}, GreatMushroom {GreatMushroom}, evolution {evolution}";

    void InitForEvolution(int stage)
    {
        cooldown.GetValue = x => (1 - x / 30f) * MathF.Pow(3, stage - 1);
        countUnit.GetValue = static x => x + 4;
        // Each stage costs 8 times the one before: level 0 costs the first farm 8 in stage 1, 64
        // in stage 2 and 32768 in stage 5.
        cooldown.GetCost = countUnit.GetCost = x => (1 + 0.05f * x) * baseCostValue * MathF.Pow(2, 3 * (stage - 1));
    }

    /// <summary>
    /// A closed farm keeps curGPS at 0, and for the last farm the comparison with null is false, so
    /// neither case allows the purchase.
    /// </summary>
    bool NextFarmGrows() => nextFarm?.curGPS > 0;

    bool IsGrown() => numEvo > 4;

    /// <summary>
    /// Level 0 costs 10000 caviar on the first farm, 500 minutes of income at the starting rate of
    /// 20, and twice as much on each later farm.
    /// </summary>
    float PriceOfSize(int x) => MathF.Pow(1.02f, x) * (5000 * x + 10000) * critCostCoef;

    /// <summary>
    /// The first farm starts at a million, the second at 10 billion and the third at 50 billion.
    /// Later farms start dearer but rise more slowly, by 1 percent a level on the second and 0.2
    /// percent on the sixth.
    /// </summary>
    float PriceOfSecondMultiplier(int x) =>
        num == 0 ? MathF.Pow(1.01f, x) * 1000000 : MathF.Pow(2.5f, num - 1) * (MathF.Pow(1.01f - 0.002f * (num - 1), x) * 10000000000 * num);
}
