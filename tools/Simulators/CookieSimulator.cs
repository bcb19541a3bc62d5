namespace Grellix.Simulators;

/// <summary>
/// Fifteen producers are bought with cookies. A reset turns the cookies of its run into gold cookies, which multiply all income for good.
/// Four ways to choose the moment of a reset can be compared by their tables.
/// </summary>
public sealed class CookieSimulator : Simulator<float>
{
    const int COUNT_COOKIE_FARMS = 15;

    /// <summary>Price and gain of the first producers. Each later one costs 30 times as much as the one before, and gives 7 times as much.</summary>
    static readonly (float Cost, float Value)[] firstFarms =
        [(10, 0.1f), (60, 0.3f), (400, 1), (3000, 3), (25000, 10), (200000, 30), (2200000, 100), (35000000, 500), (500000000, 2000), (10000000000, 10000)];

    public List<Upgrade> cookieFarms = [];
    public Upgrade cookieMultFromGold = new();

    /// <summary>The exponent with which cookies become gold.</summary>
    public float GOLD_POWER = 0.6f;
    public float localTime, totalTime, currentCookie, totalCookie, currentGoldCookie, totalGoldCookie;
    public int countResets;

    /// <summary>How the moment of a reset is chosen: 0 to 3. Any other number never resets.</summary>
    public int numberFunction;

    List<float> stash = [];

    protected override string FileName => "/TempDataCookie.txt";

    public override void Init()
    {
        cookieFarms = [];
        var (cost, value) = (0f, 0f);
        for (var i = 0; i < COUNT_COOKIE_FARMS; i++)
        {
            (cost, value) = i < firstFarms.Length ? firstFarms[i] : (cost * 30, value * 7);
            var (price, gain) = (cost, value);
            cookieFarms.Add(new Upgrade { name = $"Cookie_mine_{i + 1}", maxLvl = 200, GetValue = x => gain * x, GetCost = x => price * MathF.Pow(1.07f, x) });
        }

        cookieMultFromGold = new Upgrade
        {
            name = "GoldMult",
            GetValue = static x => MathF.Floor(MathF.Pow(1.04f, x) * (x + 1)),
            GetCost = static x => MathF.Floor(MathF.Pow(1.15f, x) * (x + 1)),
        };
        localTime = totalTime = currentCookie = totalCookie = currentGoldCookie = totalGoldCookie = 0;
        countResets = 0;
        BeginFile();
    }

    public override void Simulation(float deltaTime)
    {
        localTime += deltaTime;
        Advance(ref totalTime, deltaTime);
        var income = GetCookieGPS() * deltaTime;
        currentCookie += income;
        totalCookie += income;
        while (TryUpgrades())
        {
        }

        switch (numberFunction)
        {
            case 0: CheckAndReset(); break;
            case 1: CheckAndReset2(); break;
            case 2: SmartCheckAndReset(); break;
            case 3: SmartCheckAndReset2(); break;
        }
    }

    /// <summary>Buys a level of the cheapest producer, and one of the multiplier besides. False if no producer was bought.</summary>
    public bool TryUpgrades()
    {
        var cheapest = new Cheapest();
        foreach (var farm in cookieFarms) cheapest.Consider(farm);
        cookieMultFromGold.TryUpgrade(ref currentGoldCookie);
        return cheapest.Upgrade?.TryUpgrade(ref currentCookie) == true;
    }

    public void Reset()
    {
        var gold = GetGoldCookieFromCookie(totalCookie);
        currentGoldCookie += gold;
        totalGoldCookie += gold;
        countResets++;
        currentCookie = totalCookie = localTime = 0;
        foreach (var farm in cookieFarms) farm.lvl = 0;
    }

    /// <summary>Once it brings two fifths of all gold so far.</summary>
    public void CheckAndReset()
    {
        if (GetGoldCookieFromCookie(totalCookie) >= totalGoldCookie * 0.4f + 1) Reset();
    }

    /// <summary>Once it pays for the next level of the multiplier.</summary>
    public void CheckAndReset2()
    {
        var gold = GetGoldCookieFromCookie(totalCookie);
        if (gold >= 1 && gold + currentGoldCookie >= cookieMultFromGold._Cost) Reset();
    }

    /// <summary>Unless more gold an hour would come of a short wait.</summary>
    public void SmartCheckAndReset()
    {
        var gold = GetGoldCookieFromCookie(totalCookie);
        if (gold < 1) return;
        for (var wait = 0.005f; wait < 1.5f; wait *= 2)
            if (gold / (localTime + 1) < GoldAfter(wait) / (wait * localTime + localTime + 1))
                return;
        Reset();
    }

    /// <summary>The same, but it counts what the gold will buy.</summary>
    public void SmartCheckAndReset2()
    {
        var gold = GetGoldCookieFromCookie(totalCookie);
        if (gold < 1) return;
        var now = cookieMultFromGold._Value;
        var next = MultiplierWith(gold);
        for (var wait = 0.005f; wait < 1.5f; wait *= 1.2f)
        {
            var later = GoldAfter(wait);
            if (gold / ((localTime + 1) / (next / now)) < later / (wait * localTime + (localTime + 1) / (MultiplierWith(later) / now))) return;
        }

        Reset();
    }

    public float GetGoldCookieFromCookie(float cookie) => MathF.Pow(cookie / 1000000, GOLD_POWER);

    public float GetCookieGPS()
    {
        var sum = 1f;
        foreach (var farm in cookieFarms) sum += farm._Value;
        return sum * cookieMultFromGold._Value;
    }

    /// <summary>What all cookies of this run would be after so many steps without a reset. Then everything stands as before, but for what gold has bought.</summary>
    public float SimulateForward(float deltaTime, int count)
    {
        StashValues();
        numberFunction = -1;
        for (var i = 0; i < count; i++) Simulation(deltaTime / count);
        var result = totalCookie;
        UnstachValues();
        return result;
    }

    public void StashValues() => stash = [localTime, totalTime, currentCookie, totalCookie, numberFunction, .. cookieFarms.Select(static farm => (float)farm.lvl)];

    public void UnstachValues()
    {
        (localTime, totalTime, currentCookie, totalCookie, numberFunction) = (stash[0], stash[1], stash[2], stash[3], (int)stash[4]);
        for (var i = 0; i < cookieFarms.Count; i++) cookieFarms[i].lvl = (int)stash[5 + i];
    }

    protected override List<(string Name, string Value)> Columns() =>
    [
        ("Time", Numbers.Text(totalTime)),
        ("LocalTime", Numbers.Text(localTime)),
        ("TotalCookie", Numbers.Text(totalCookie)),
        ("TotalGoldCookie", Numbers.Text(totalGoldCookie)),
        ("GPSCookie", Numbers.Text(GetCookieGPS())),
        ("MaxCookie", $"{Math.Max(cookieFarms.FindLastIndex(static farm => farm.lvl >= 1), 0)}"),
    ];

    /// <param name="wait">As a share of the time since the last reset.</param>
    float GoldAfter(float wait) => GetGoldCookieFromCookie(totalCookie + wait * localTime * GetCookieGPS());

    float MultiplierWith(float gold) => cookieMultFromGold.GetValue(cookieMultFromGold.lvl + (int)((currentGoldCookie + gold) / cookieMultFromGold._Cost));

    public sealed class Upgrade : Simulators.Upgrade;
}
