using System.Numerics;

namespace Grellix.Game;

public enum FoundryState
{
    Default = 0,

    /// <summary>It can be filled.</summary>
    Opened = 1,

    /// <summary>It is full, or works.</summary>
    Closed = 2,
}

/// <summary>On the building of an investment mine: a fluid that shows how much there is to invest, and later how much is left to do.</summary>
public struct VisualFoundryComponent
{
    public string mineKey;
    public SceneObject? onFullParticleRoot;
    public SceneObject? closedRoot;
    public SceneObject? openedRoot;
    public SceneObject fluidTransform;

    /// <summary>Hears the trigger "added".</summary>
    public Animator? onAddAnimation;

    /// <summary>How high the fluid stands when it is full, and when there is none.</summary>
    public float maxY;

    public float minY;

    /// <summary>How high it stood when the work began.</summary>
    public float lastY;

    public FoundryState state;

    /// <summary>The fluid waits until what was added has landed.</summary>
    public float delay;

    public BigDouble prevAmount;
}

public sealed class VisualFoundryProvider : EntityProvider<VisualFoundryComponent>;

/// <summary>Moves the fluid of foundries: it rises with the purse, and drains while the mine works.</summary>
public sealed class VisualFoundrySystem(World world, MinesModel mines, CurrenciesModel currencies) : GameSystem
{
    const float Delay = 1.1f;

    readonly Filter foundries = world.Filter.With<VisualFoundryComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var entity in foundries)
        {
            ref var foundry = ref entity.Get<VisualFoundryComponent>();
            var mine = mines.Get(foundry.mineKey);
            var held = currencies.Get(mine.InvestmentCurrency!).Amount;
            foundry.delay -= dt;

            var isClosed = mine.IsStarted ? mine.CurrentProductionAmount != mine.ProductionCapacity : held >= mine.ProductionCapacity;
            if (isClosed) Close(ref foundry, mine, held);
            else Open(ref foundry, mine, held);
        }
    }

    static void Close(ref VisualFoundryComponent foundry, MineModel mine, BigDouble held)
    {
        if (foundry.state != FoundryState.Closed)
        {
            Show(ref foundry, FoundryState.Closed);
            if (foundry.prevAmount != held) Add(ref foundry, held);
            foundry.lastY = Height(foundry.minY, foundry.maxY, Share(mine.ProductionCapacity, mine.MinesCapacity));
        }

        if (foundry.delay <= 0) Move(foundry, Height(foundry.lastY, foundry.minY, Share(mine.CurrentProductionAmount, mine.ProductionCapacity)));
    }

    static void Open(ref VisualFoundryComponent foundry, MineModel mine, BigDouble held)
    {
        if (foundry.state != FoundryState.Opened) Show(ref foundry, FoundryState.Opened);
        if (held - foundry.prevAmount >= 1) Add(ref foundry, held);
        foundry.prevAmount = held;
        if (foundry.delay <= 0) Move(foundry, Height(foundry.minY, foundry.maxY, Share(held, mine.MinesCapacity)));
    }

    static void Show(ref VisualFoundryComponent foundry, FoundryState state)
    {
        foundry.state = state;
        var isClosed = state == FoundryState.Closed;
        foundry.closedRoot?.Active = isClosed;
        foundry.onFullParticleRoot?.Active = isClosed;
        foundry.openedRoot?.Active = !isClosed;
    }

    static void Add(ref VisualFoundryComponent foundry, BigDouble held)
    {
        (foundry.prevAmount, foundry.delay) = (held, Delay);
        foundry.onAddAnimation?.SetTrigger("added");
    }

    static void Move(in VisualFoundryComponent foundry, float height)
    {
        var place = foundry.fluidTransform.Transform.LocalPosition;
        if (place.Y != height) foundry.fluidTransform.Transform.LocalPosition = new Vector3(place.X, height, place.Z);
    }

    static float Height(float from, float to, float share) => from + share * (to - from);

    static float Share(BigDouble part, BigDouble whole) => whole == BigDouble.Zero ? 0 : Math.Clamp((part / whole).ToFloatUnsafe(), 0, 1);
}
