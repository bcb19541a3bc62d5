using System.Numerics;

namespace Grellix.Tests;

/// <summary>
/// Something that the simulated player does besides catching, selling and buying at signs: takes a card, claims a quest,
/// keeps out of red rings. Each is a class in a file of its own under <c>Habits</c>, and all are found by scanning.
/// </summary>
public abstract class PlayerHabit
{
    protected SimulatedPlayer Player { get; private set; } = null!;

    protected WholeGame Game { get; private set; } = null!;

    /// <summary>Where he has to go for it now. Selling comes first.</summary>
    public virtual Vector3? Goal => null;

    /// <summary>What he could buy besides levels of buildings.</summary>
    public virtual IEnumerable<SimulatedPlayer.Offer> Offers => [];

    /// <summary>Nothing that his stretch names is left to buy or to do.</summary>
    public virtual bool HasEverything => true;

    /// <summary>Does it, if it is due: mostly a tap.</summary>
    /// <returns>Whether he did something. Then he looks anew before anything else.</returns>
    public virtual bool Act() => false;

    /// <summary>Whether he sells what he has, though there is room for more.</summary>
    public virtual bool WantsHome => false;

    /// <summary>Whether he doesn't hunt there.</summary>
    public virtual bool Avoids(UnitZoneModel zone) => false;

    internal PlayerHabit With(SimulatedPlayer player, WholeGame game)
    {
        (Player, Game) = (player, game);
        Begin();
        return this;
    }

    /// <summary>Asks the game for what it needs.</summary>
    protected virtual void Begin()
    {
    }
}
