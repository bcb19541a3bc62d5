using System.Numerics;
using Grellix.Engine.Templates;

namespace Grellix.Game;

/// <summary>Keeps an element over a point of the world. It is the element's pivot that stays there.</summary>
public sealed class WorldView
{
    readonly Element element;
    Entity entity;

    /// <param name="element">The root of a template.</param>
    /// <param name="lifetime">Of its view.</param>
    public WorldView(Element element, Lifetime lifetime)
    {
        this.element = element;
        lifetime.Register(() =>
        {
            if (entity.IsAlive) entity.Destroy();
        });
    }

    /// <param name="target">Asked each frame. None: the element stays where it is.</param>
    /// <param name="isSign">Whether it keeps away from the edges of the screen and from the player's creature, so that both can be seen.</param>
    public void SetTarget(Func<Vector3>? target, bool isSign = false, bool sparesFace = false, bool keepsApart = false, bool isForSale = false, SignRank rank = SignRank.None, Func<float>? feet = null)
    {
        if (target is null)
        {
            if (entity.IsAlive) entity.Remove<WorldViewComponent>();
            return;
        }

        element.at = WorldViewUpdateSystem.OutOfSight; // until it is placed for the first time
        if (!entity.IsAlive) entity = World.Default.CreateEntity();
        entity.Set(new WorldViewComponent { transform = element, targetFunc = target, isSign = isSign, sparesFace = sparesFace, keepsApart = keepsApart, isForSale = isForSale, rank = rank, feet = feet, canvas = element.Layer!.Root });
    }
}

/// <summary>One sign is open at a time. The last of these comes first, of equal ones the nearest.</summary>
public enum SignRank
{
    /// <summary>It is always open.</summary>
    None,
    Herd,
    Fog,
    Ring,
    Board,
    Cage,
    Gate,
    Building,
}

/// <summary>The state of what stands over something in the world.</summary>
public interface IOverWorldState : IViewState
{
    Vector3 WorldPos { get; }

    /// <summary>Of the thing below it.</summary>
    float Scale { get; }
}

/// <summary>A view that stays over its thing in the world, whatever template draws it.</summary>
public abstract class OverWorldView<TState> : AutoView<TState> where TState : class, IOverWorldState
{
    /// <summary>From the thing to the view, in units of the world.</summary>
    public Vector3 worldOffset;

    WorldView worldView = null!;

    /// <summary>Whether it only shows something. Then it takes no touch from the world behind it.</summary>
    protected virtual bool IsInert => true;

    /// <summary>Whether it can be read as long as it is shown, also if its thing has left the view, and never covers the player's creature.</summary>
    protected virtual bool IsSign => !IsInert;

    /// <summary>Of all that have one, only the first in rank is open.</summary>
    protected virtual SignRank Rank => SignRank.None;

    /// <summary>Whether it makes way for the face of the player's creature.</summary>
    protected virtual bool SparesFace => false;

    /// <summary>How high the feet of its thing are: there it goes then.</summary>
    protected virtual float Feet => 0;

    /// <summary>Whether it stands beside others of its kind, and not over them.</summary>
    protected virtual bool KeepsApart => false;

    /// <summary>Whether it is a price, or what somebody pays. It is seen whole, beside the buttons at the edges, or not at all.</summary>
    protected virtual bool IsForSale => false;

    /// <summary>Whether it hides while its thing is out of sight, though it is near: else nobody would know of what it speaks.</summary>
    protected virtual bool GoesWithThing => false;

    /// <summary>The point of the world that it stays over.</summary>
    protected virtual Vector3 Target => State.WorldPos + worldOffset * State.Scale;

    protected override void Awake()
    {
        base.Awake();
        Element.IsInert = IsInert;
        worldView = new WorldView(Element, ViewLifetime);
    }

    protected override void Activate()
    {
        base.Activate();
        if (Rank != SignRank.Building) Element.PopIn(); // that slides in
        worldView.SetTarget(() => Target, isSign: IsSign, sparesFace: SparesFace, keepsApart: KeepsApart, isForSale: IsForSale, rank: Rank, feet: () => Feet);
    }

    protected override void Deactivate()
    {
        worldView.SetTarget(null);
        base.Deactivate();
    }

    protected override void Update()
    {
        if (GoesWithThing && HasState) Element.Opacity = Camera.Main?.Shows(State.WorldPos) == false ? 0 : 1;
    }
}
