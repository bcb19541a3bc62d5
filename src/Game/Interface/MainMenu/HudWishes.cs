namespace Grellix.Game;

/// <summary>What the parts at the edge of the screen want, each by a question of its own. Bits say which of them do.</summary>
sealed class HudWishes
{
    readonly Func<bool>?[] wishes;
    readonly Atom<int> registered;
    readonly Computed<int> all;

    public HudWishes(Lifetime lifetime, int count)
    {
        wishes = new Func<bool>?[count];
        registered = new(lifetime, 0);
        all = new(lifetime, Find);
    }

    public int All => all.Value;

    public void Register(int part, Func<bool> wish)
    {
        wishes[part] = wish;
        registered.Value++;
    }

    int Find()
    {
        if (registered.Value == 0) return 0;
        var found = 0;
        for (var i = 0; i < wishes.Length; i++)
            if (wishes[i]?.Invoke() == true) found |= 1 << i;
        return found;
    }
}
