namespace Grellix.Simulators;

/// <summary>Something that is bought level by level.</summary>
public class Upgrade
{
    public string name = "";
    public int lvl, maxLvl = int.MaxValue;

    /// <summary>As they were after the last purchase.</summary>
    public float readValue, readCost;
    public Func<bool> UpgradeCondition = static () => true;

    Level<float> cost, value;

    /// <summary>The price of the next level.</summary>
    public Func<int, float> GetCost { get; set => (field, cost) = (value, default); } = static _ => 0;

    /// <summary>What a level is good for.</summary>
    public Func<int, float> GetValue { get; set => (field, this.value) = (value, default); } = static _ => 0;

    public float _Cost => cost.Of(lvl, GetCost);

    public float _Value => value.Of(lvl, GetValue);

    public bool IsUpgradable() => lvl < maxLvl && UpgradeCondition();

    public bool CanUpgrade(float res) => IsUpgradable() && res >= _Cost;

    public bool TryUpgrade(ref float res)
    {
        if (!IsUpgradable() || res < _Cost) return false;
        res -= _Cost;
        lvl++;
        Console.WriteLine($"Upgrade {name} {lvl}[{Numbers.Text(res)}]");
        (readValue, readCost) = (_Value, _Cost);
        return true;
    }

    /// <summary>Its level, and what that is good for.</summary>
    public override string ToString() => $"{lvl} [{Numbers.Text(_Value)}]";

    /// <summary>A formula is worked out once for each level: half a year has millions of steps, and few purchases.</summary>
    struct Level<T>
    {
        int next; // 0: none is known
        T known;

        public T Of(int lvl, Func<int, T> formula)
        {
            if (next != lvl + 1) (next, known) = (lvl + 1, formula(lvl));
            return known;
        }
    }
}

/// <summary>The greedy choice: of all that can be had, the one with the lowest price. Of equal ones it is the first.</summary>
struct Cheapest
{
    float lowest;

    public Upgrade? Upgrade { get; private set; }

    public void Consider(Upgrade upgrade) => Consider(upgrade, upgrade._Cost);

    public void Consider(Upgrade upgrade, float price)
    {
        if (!IsBelow(price) || !upgrade.IsUpgradable()) return;
        (Upgrade, lowest) = (upgrade, price);
    }

    public readonly bool IsBelow(float price) => Upgrade is null || price < lowest;
}
