using System.Numerics;

namespace Grellix.Game;

/// <summary>Over a patch of fog: what it costs to see through it.</summary>
public sealed record FogAreaCellWorldWidget(FogAreaCellUiDynamicData Data) : Widget;

public interface IFogAreaCellWorldState : IOverWorldState
{
    WidgetState Cost { get; }

    /// <summary>Whom the player looks for in it, if it is the one that he is told to clear.</summary>
    string Hidden { get; }

    /// <summary>He is told to clear another one of this area.</summary>
    bool IsOther { get; }

    void Unlock();
}

public sealed class FogAreaCellWorldState : ViewState<FogAreaCellWorldWidget>, IFogAreaCellWorldState
{
    readonly World world;
    readonly FogAreasModel areas;
    readonly ChildHolder cost;
    string? name;

    [Inject] readonly GuidanceModel guidance = null!;

    public FogAreaCellWorldState(World world, FogAreasModel areas)
    {
        (this.world, this.areas) = (world, areas);
        cost = Child(BuildCostButton);
    }

    public override string View => UiConstants.Views.World.FogAreaView;

    public FogAreaModel Model => areas.Get(Widget.Data.FogAreaKey);

    public FogAreaCellUnlockAvailabilityType Availability => Model.GetCellUnlockAvailability(Widget.Data.FogAreaCellIdx);

    /// <summary>That of the one that he is told to clear is seen before he steps into the fog.</summary>
    public Vector3 WorldPos => Hidden.Length > 0 ? Vector3.Lerp(Widget.Data.WorldPos, Model.BesideCell(Widget.Data.FogAreaCellIdx), 0.5f) : Widget.Data.WorldPos;

    public float Scale => 1;

    public WidgetState Cost => cost.State;

    public string Hidden => Told is { } step && step.About == Name ? step.Task.About : "";

    public bool IsOther => Told is { } step && step.About != Name;

    /// <summary>Whatever calls him home for a moment: else all other prices would come and go.</summary>
    NextStep? Told => guidance.Own is { Task.Key: StepTexts.FOG } step ? step : null;

    string Name => name ??= Model.NameOfCell(Widget.Data.FogAreaCellIdx);

    public void Unlock()
    {
        if (Availability == FogAreaCellUnlockAvailabilityType.Available) world.Execute(new FogAreaUnlockCellCommand(Model.Key, Widget.Data.FogAreaCellIdx));
    }

    Widget BuildCostButton() =>
        Availability is FogAreaCellUnlockAvailabilityType.Blocked or FogAreaCellUnlockAvailabilityType.AlreadyUnlocked ? new EmptyWidget()
        : new CostButtonWidget(Model.GetCellUnlockCost(Widget.Data.FogAreaCellIdx), Model.Key)
        {
            Use = LocalizationService.Localize("FOG_CLEAR"),
            Interactable = Availability == FogAreaCellUnlockAvailabilityType.Available,
            OnBuy = Unlock,
        };
}

public sealed class FogAreaCellWorldView : OverWorldView<IFogAreaCellWorldState>
{
    public ViewPanel costPanel = new();

    protected override bool IsInert => false;

    /// <summary>A price at the edge of the screen would take the second tap that was meant for the last one.</summary>
    protected override bool IsSign => false;

    /// <summary>That of the nearest patch. Of several side by side nobody knows which price is whose.</summary>
    protected override SignRank Rank => SignRank.Fog;

    protected override bool SparesFace => true;

    protected override bool IsForSale => true;

    protected override AutoViewEventBinding[] Events => [this.Event("unlock", () => State.Unlock())];
}
