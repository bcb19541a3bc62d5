namespace Grellix.Game;

/// <summary>Starts and ends jars, and fills them with a share of all that comes in, whichever way it came.</summary>
public sealed class PiggyBankTriggerSystem(World world, PiggyBanksModel banks, CurrenciesModel currencies) : GameSystem
{
    const int PIGGY_BANKS_PER_FRAME = 10;

    /// <summary>What was ever collected of a jar's currency when it was last looked at.</summary>
    readonly Dictionary<string, BigDouble> counted = [];

    int currentPiggyBankIndex;

    public override void Update(float dt)
    {
        var all = banks.Values;
        if (all.Count == 0) return;

        if (banks.GetActivesPiggyBankModel().Count == 0) Start(all);
        foreach (var bank in all)
        {
            if (!bank.IsActive) counted.Remove(bank.Key);
            else if (bank.IsExpired) world.Execute(new ExpirePiggyBankCommand(bank.Key));
            else Fill(bank);
        }
    }

    public override void Dispose() => counted.Clear();

    void Start(List<PiggyBankModel> all)
    {
        for (var checks = Math.Min(PIGGY_BANKS_PER_FRAME, all.Count); checks > 0; checks--)
        {
            var bank = all[currentPiggyBankIndex];
            currentPiggyBankIndex = (currentPiggyBankIndex + 1) % all.Count;
            if (bank.CanBeStarted || bank.CanBeContextuallyStarted) world.Execute(new StartDatePiggyBankCommand(bank.Key));
        }
    }

    void Fill(PiggyBankModel bank)
    {
        var total = currencies.Get(bank.CurrencyInputKey).TotalCollected;
        var isKnown = counted.TryGetValue(bank.Key, out var before);
        if (isKnown && total == before) return;

        counted[bank.Key] = total;
        if (isKnown && total > before && !bank.IsFull) world.Execute(new AddCurrencyPiggyBankCommand(bank, total - before));
    }
}
