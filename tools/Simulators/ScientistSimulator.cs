/*
 * Plays the laboratory step by step and keeps the totals for the table. Init builds the upgrades,
 * the computer and the spawners, and must come before Simulation, which the base class calls once
 * for each step. A step first uses up playing time and, at the end of a period, adds the gap and
 * may renew the computer; then it collects or bakes, and last it researches. Levels gained by
 * research change the speeds of the next step. ComputerSimulate is a separate experiment on
 * rarities, but it overwrites the same currentComputer.
 */
using System.Globalization;
using Grellix.Engine;

namespace Grellix.Simulators;

/// <summary>
/// A laboratory: books fill a batch, a full batch is baked into hats, and hats are spent on five kinds of research. A computer of
/// four parts makes all of it faster. Play comes in periods with long gaps between them. Times are seconds.
/// </summary>
public sealed class ScientistSimulator : Simulator<double>
{
    /// <summary>
    /// Tracks must equal the number of Drain calls in Research, and Trials must stay a multiple of
    /// 100, since ComputerSimulate divides by Trials / 100 in whole numbers.
    /// </summary>
    const int Collecting = 0, Baking = 1, Tracks = 5, Trials = 5000;

    /// <summary>Seconds from one delivery to the next, and its books.</summary>
    static readonly (double Seconds, double Books)[] deliveries = [(30, 1), (60, 3), (120, 10), (180, 30), (300, 120), (600, 400)];

    /// <summary>
    /// Until Init gives them their formulas these are worth 0. Init puts new objects here, so a
    /// reference taken earlier no longer belongs to the run.
    /// </summary>
    public ResearchUpgrade bookMult = new(), capacityBooks = new(), bakeSpeed = new(), laboraryLevel = new(), researchSpeed = new();
    /// <summary>
    /// ONLINE_TIME is copied to the timer by Init and at the end of each period, so a change in
    /// between only counts from the next period.
    /// </summary>
    public double OFFLINE_TIME = 40000, ONLINE_TIME = 3200;

    /// <summary>In percent.</summary>
    public static readonly double[] chancesRarity = [60, 25, 10, 4, 1];
    public Computer currentComputer = new();

    /// <summary>How many percent of the trials came to each sum of rarities.</summary>
    public List<double> hist = [];
    /// <summary>
    /// totalTime includes the gaps between periods, totalActiveTime doesn't.
    /// </summary>
    public double totalTime, totalActiveTime, currentBooks, currentHats, totalBooks, totalDrainHats;
    public int totalCountBake;
    public int currentState;
    /// <summary>
    /// The first only runs down while a batch bakes, the second in each step.
    /// </summary>
    public double remainingTimer, remainingOnlineTimer;

    /// <summary>How the computer is renewed after each period: 0 never, 1 by one try, 2 by ten, from 10 on all parts get the rarity above 10.</summary>
    public int UpgradeCompMode;

    List<Spawner> spawners = [];

    /// <summary>
    /// Path simply joins Folder and this name, so the slash has to be here.
    /// </summary>
    protected override string FileName => "/TempDataScientist.txt";

    public override void Init()
    {
        currentComputer = new Computer();
        spawners = [.. deliveries.Select(static _ => new Spawner())];
        // Costs are totals from level 0: level 1 takes 60 hats, level 2 about 336 in all. The cast
        // keeps x * x from overflowing, as GetLevel tries levels of hundreds of millions.
        laboraryLevel = new ResearchUpgrade { GetValueFromCost = static cost => cost, GetLevelCost = static x => (double)x * x * 60 * Math.Pow(1.4f, x - 1) };
        // The fraction levels off, reaching half of its 5 at a cost of 2000, while the power goes
        // on rising. The last factor stays 1 up to a cost of 500 million.
        bookMult = new ResearchUpgrade { GetValueFromCost = static cost => 1 + 5 * cost / (cost + 2000) + 0.1f * Math.Pow(cost, 0.35f) * Math.Pow(Math.Max(1, cost / 500000000), 0.3f) };
        capacityBooks = new ResearchUpgrade { GetValueFromCost = static cost => 5 + 500 * cost / (cost + 500) + Math.Pow(cost, 0.65f) };
        bakeSpeed = new ResearchUpgrade { GetValueFromCost = static cost => 2 + 30 * cost / (cost + 1000) + Math.Pow(cost, 0.65f) / 20 };
        researchSpeed = new ResearchUpgrade { GetValueFromCost = static cost => 1 + 20 * cost / (cost + 10000) + 2 * cost / (cost + 100) + Math.Pow(cost, 0.65f) / 400 };
        currentState = Collecting;
        totalTime = totalActiveTime = currentBooks = currentHats = totalBooks = totalDrainHats = 0;
        // Needs the upgrades and the computer from above. At the start it is 5 books / 2 a minute
        // * 60 = 150 seconds.
        remainingTimer = TotalCapacityBook / TotalBakeSpeed * 60;
        remainingOnlineTimer = ONLINE_TIME;
        totalCountBake = 0;
        BeginFile();
    }

    /// <summary>
    /// A call goes no further than the end of the period and drops the rest of deltaTime. With 3200
    /// seconds of play and steps of 60, the 54th lasts only 20.
    /// </summary>
    public override void Simulation(double deltaTime)
    {
        var step = Math.Min(deltaTime, remainingOnlineTimer);
        totalTime += step;
        totalActiveTime += step;
        remainingOnlineTimer -= step;
        // Exactly 0 is reached because the last step is the very number subtracted. The computer
        // is renewed before any speed is read, so the new one already works during the gap.
        var offline = remainingOnlineTimer == 0 ? EndPeriod() : 0;

        SetSpawnerValues();
        var elapsed = step + offline;
        // The gap brings no books, but baking goes on through it. The state is looked at once, so
        // a batch that gets full in this step starts to bake in the next.
        if (currentState == Collecting) Collect(step);
        else Bake(elapsed);
        Research(elapsed);
    }

    public double TotalCapacityBook => capacityBooks._Value * currentComputer.monitor.Power;

    /// <summary>Books a minute.</summary>
    public double TotalBakeSpeed => bakeSpeed._Value * currentComputer.videoCard.Power;

    /// <summary>Hats a minute.</summary>
    public double TotalResearchSpeed => researchSpeed._Value * currentComputer.processor.Power;

    /// <summary>Books a second.</summary>
    public double GetGPSBooks => bookMult._Value * GetSpawnerGPS() * currentComputer.motherPlate.Power;

    /// <summary>
    /// A spawner that was never unlocked has a spawnRate of 0, and dividing by it would make the
    /// sum infinite.
    /// </summary>
    public double GetSpawnerGPS() => spawners.Where(static spawner => spawner.count > 0).Sum(static spawner => spawner.value / spawner.spawnRate);

    /// <summary>Each level of the laboratory brings one more, five of each kind.</summary>
    public void SetSpawnerValues()
    {
        for (var i = 0; i < spawners.Count; i++)
        {
            var (spawner, (seconds, books)) = (spawners[i], deliveries[i]);
            spawner.value = books;
            // At level 0 there is one spawner of the first kind. Level 5 makes six: five of the
            // first and one of the second. From level 29 on all 30 are there.
            spawner.count = Math.Clamp(laboraryLevel.level + 1 - 5 * i, 0, 5);
            // spawnRate is the seconds between deliveries. Five spawners are only about 3.1 times
            // as fast as one: 30 seconds become about 9.7.
            if (spawner.count > 0) spawner.spawnRate = seconds / MathF.Pow(spawner.count, 0.7f);
        }
    }

    /// <summary>A batch is done. The next one will take as long as it would now.</summary>
    public void GetRewardFromFabric()
    {
        remainingTimer = TotalCapacityBook / TotalBakeSpeed * 60;
        currentHats += TotalCapacityBook;
        totalCountBake++;
    }

    /// <summary>
    /// Power includes the level, so a newer computer can win with lower rarities: a part of rarity
    /// 0 at level 7 has about 1.71, one of rarity 1 at level 0 has 1.6.
    /// </summary>
    public void TryUpdateComputer(ref Computer computer)
    {
        var other = new Computer();
        other.GenerateNew(laboraryLevel.level);
        if (other.Power > computer.Power) computer = other;
    }

    /// <summary>Its part of the lowest rarity gets another one, perhaps a lower one.</summary>
    public void TryUpdateWorstModule(ref Computer computer)
    {
        // Of equal parts the first in the order of Modules is taken. It is changed in place and
        // keeps its level; at rarity 4 nothing is left to gain.
        var worst = computer.Modules.MinBy(static module => module.rarity)!;
        if (worst.rarity <= 3) worst.Reroll();
    }

    public void ComputerWithRarity(ref Computer computer, int rarity)
    {
        foreach (var module in computer.Modules) (module.rarity, module.lvl) = (rarity, laboraryLevel.level);
    }

    /// <summary>Which sums of rarities come of so many tries, in 5,000 trials. With <paramref name="isOneReroll"/> each try only renews the worst part.</summary>
    public void ComputerSimulate(int countReroll, bool isOneReroll)
    {
        // Four parts of rarity 0 to 4 give sums from 0 to 16, hence 17 places.
        hist = [.. new double[17]];
        foreach (var _ in Progress.Of(Trials))
        {
            currentComputer = new Computer();
            // This first draw comes on top of countReroll, so 0 still means one try.
            TryUpdateComputer(ref currentComputer);
            for (var i = 0; i < countReroll; i++)
            {
                if (isOneReroll) TryUpdateWorstModule(ref currentComputer);
                else TryUpdateComputer(ref currentComputer);
            }

            hist[currentComputer.TotalRariry]++;
        }

        // 5000 / 100 is 50, so 250 hits become 5 percent.
        for (var i = 0; i < hist.Count; i++) hist[i] /= Trials / 100;
    }

    protected override List<(string Name, string Value)> Columns() =>
    [
        ("Time", Numbers.Text(totalTime)),
        ("ActiveTime", Numbers.Text(totalActiveTime)),
        ("TotalBooks", $"{totalBooks:F2}"),
        ("TotalDrainHats", $"{totalDrainHats:F2}"),
        ("TotalCountBake", $"{totalCountBake:F2}"),
        ("State", $"{currentState}"),
        ("LabLevel", $"{laboraryLevel.level}"),
        ("GPS", $"{GetGPSBooks * 60:F2}[{GetSpawnerGPS() * 60:F2}]"),
        ("Capacity", $"{TotalCapacityBook:F2}"),
        ("BakeTime", $"{TotalBakeSpeed:F2}"),
        ("CollectTime", $"{TotalCapacityBook / (GetGPSBooks * 60):F2}"),
        ("ResearchSpeed", $"{TotalResearchSpeed:F2}"),
        ("Hats", $"{currentHats:F2}"),
        ("ResearchMinutesRemaining", $"{currentHats / researchSpeed._Value:F2}"),
        ("Processor", $"{currentComputer.processor.Power:F2}"),
        ("Monitor", $"{currentComputer.monitor.Power:F2}"),
        ("Mother Plate", $"{currentComputer.motherPlate.Power:F2}"),
        ("Video Card", $"{currentComputer.videoCard.Power:F2}"),
    ];

    /// <returns>How long nobody plays.</returns>
    double EndPeriod()
    {
        remainingOnlineTimer = ONLINE_TIME;
        totalTime += OFFLINE_TIME;
        switch (UpgradeCompMode)
        {
            case 1:
                TryUpdateComputer(ref currentComputer);
                break;
            case 2:
                var other = new Computer();
                // The blank computer is only a start: five whole draws keep the strongest, then
                // five rerolls work on its weakest rarity. The result may have got worse, so it is
                // compared with the current one at the end.
                for (var i = 0; i < 5; i++) TryUpdateComputer(ref other);
                for (var i = 0; i < 5; i++) TryUpdateWorstModule(ref other);
                if (other.Power > currentComputer.Power) currentComputer = other;
                break;
            case >= 10:
                // 10 stands for rarity 0 and 14 for rarity 4, where higher modes stay too.
                ComputerWithRarity(ref currentComputer, Math.Min(UpgradeCompMode - 10, 4));
                break;
        }

        return OFFLINE_TIME;
    }

    void Collect(double seconds)
    {
        // What would go beyond the capacity is lost, not kept for the next batch.
        var books = Math.Min(seconds * GetGPSBooks, TotalCapacityBook - currentBooks);
        currentBooks += books;
        totalBooks += books;
        if (currentBooks >= TotalCapacityBook) (currentState, currentBooks) = (Baking, 0);
    }

    void Bake(double seconds)
    {
        // One call finishes one batch at most, even across a whole gap, and time left over isn't
        // carried on.
        remainingTimer -= seconds;
        if (remainingTimer > 0) return;
        GetRewardFromFabric();
        currentState = Collecting;
    }

    void Research(double seconds)
    {
        // The speed is read once and shared equally: 60 seconds at 10 hats a minute give each kind
        // 2. With too few hats, each gets a fifth of what is there.
        var hats = Math.Min(currentHats / Tracks, seconds * TotalResearchSpeed / 60 / Tracks);
        bookMult.Drain(ref currentHats, hats);
        capacityBooks.Drain(ref currentHats, hats);
        bakeSpeed.Drain(ref currentHats, hats);
        researchSpeed.Drain(ref currentHats, hats);
        laboraryLevel.Drain(ref currentHats, hats);
        totalDrainHats += Tracks * hats;
    }

    /// <summary>Research into which hats flow all the time.</summary>
    public sealed class ResearchUpgrade
    {
        public Func<double, double> GetValueFromCost = static _ => 0;

        /// <summary>All that it takes to get from nothing to a level.</summary>
        public Func<int, double> GetLevelCost = static x => Math.Pow(x, 1.2f) * Math.Pow(1.001f, x);
        public double currentDrain, readValue;
        public int level;

        /// <summary>How far it is on the way to the next level, from 0 to 1.</summary>
        public double percentLevel;

        /// <summary>
        /// Only full levels count; hats on the way to the next one change nothing yet.
        /// </summary>
        public double _Value => GetValueFromCost(GetLevelCost(level));

        public int GetLevel(ref double partLvl)
        {
            // Halves the range while cost(low) <= currentDrain < cost(high), so costs must rise
            // with the level. A third of the largest int keeps low + high from overflowing.
            var (low, high) = (0, int.MaxValue / 3);
            while (low < high - 1)
            {
                var middle = (low + high) / 2;
                if (GetLevelCost(middle) > currentDrain) high = middle;
                else low = middle;
            }

            // For the laboratory, 200 hats lie between 60 and about 336: level 1, and 140 / 276,
            // about 0.51, of the way.
            partLvl = (currentDrain - GetLevelCost(low)) / (GetLevelCost(high) - GetLevelCost(low));
            return low;
        }

        public void Drain(ref double res, double valueDrain)
        {
            // Takes no more than there is, so rounding in the five shares can't push the hats
            // below 0.
            var hats = Math.Min(res, valueDrain);
            res -= hats;
            currentDrain += hats;
            readValue = _Value;
            // The level always follows from currentDrain, and one large drain can raise it by
            // several. A level set by hand lasts only until the next drain.
            level = GetLevel(ref percentLevel);
        }

        public override string ToString() => $"{level} [{Numbers.Text(_Value)}], {percentLevel:P0} of the next level";
    }

    /// <summary>One part of a computer.</summary>
    public sealed class CompModule
    {
        public int lvl, rarity;

        /// <summary>
        /// Rarity raises both the growth per level and the base: rarity 2 at level 10 gives 1.1^10
        /// * 1.6^2, about 6.64.
        /// </summary>
        public double Power => Math.Pow(rarity switch { 0 => 1.08, 1 => 1.09, 2 => 1.10, 3 => 1.11, _ => 1.13 }, lvl) * Math.Pow(1.6, rarity);

        public void Reroll()
        {
            var drawn = Chance.Number(0, 100);
            var sum = 0.0;
            // The sums run 60, 85, 95, 99, 100, and the first that reaches the draw wins: 90 gives
            // rarity 2. If none did, -1 would become 0.
            rarity = Math.Max(Array.FindIndex(chancesRarity, chance => (sum += chance) >= drawn), 0);
        }
    }

    public sealed class Computer
    {
        public readonly CompModule processor = new(), motherPlate = new(), monitor = new(), videoCard = new();

        public double Power => Modules.Aggregate(1.0, static (power, module) => power * module.Power);

        public int TotalRariry => Modules.Sum(static module => module.rarity);

        /// <summary>
        /// Each call makes a new array, but of the same parts, so changes made through it reach the
        /// computer.
        /// </summary>
        internal CompModule[] Modules => [processor, motherPlate, monitor, videoCard];

        public void GenerateNew(int lvl)
        {
            foreach (var module in Modules)
            {
                module.lvl = lvl;
                module.Reroll();
            }
        }

        public override string ToString() => string.Create(CultureInfo.CurrentCulture, $"{Power:F2} ({string.Join(' ', Modules.Select(static module => module.rarity))})");
    }

    /// <summary>Brings books.</summary>
    public sealed class Spawner
    {
        public double spawnRate, value;
        public int count;
    }
}
