namespace Grellix.Game;

/// <summary>The sign of a way to somewhere else.</summary>
public interface ITeleportWorldState : IViewState
{
    string ConstructionKey { get; }

    /// <summary>The text that says where it leads.</summary>
    string Destination { get; }

    /// <summary>At the other end is something to do.</summary>
    bool HasNotifier { get; }

    /// <summary>Why what one goes there for can't be built yet. Empty: it can.</summary>
    string LockedText { get; }

    bool IsLocked => LockedText.Length > 0;

    /// <summary>The line at the top leads this way.</summary>
    bool IsGoal { get; }

    /// <summary>Where the other way leads that begins here. Empty: there is none yet.</summary>
    string ShortCut { get; }

    bool HasShortCut => ShortCut.Length > 0;

    /// <summary>Where it leads: a small card shows nothing else. Of two ways each button says it.</summary>
    string Title => HasShortCut ? ConstructionKey : Destination;

    /// <summary>What he carries stays here until he comes back.</summary>
    bool LeavesLoad { get; }

    bool IsShortCutGoal { get; }

    /// <summary>Of two ways: what one earns at the end of the first, and of the other. Empty: others pay more of it.</summary>
    string Pay { get; }

    string ShortCutPay { get; }

    void Teleport();

    void TakeShortCut();
}

public abstract class TeleportSignState<TWidget>(TeleportsModel teleports, GuidanceModel guidance, World world) : ViewState<TWidget>, ITeleportWorldState where TWidget : ConstructionWorldWidget
{
    [Inject] readonly PreyFinder prey = null!;

    public string ConstructionKey => Widget.Data.ConstructionKey;

    public virtual string Destination => $"TELEPORT_TO_{TeleportModel?.Key ?? ConstructionKey}";

    /// <summary>Where two begin, the first of the table: each button has its place.</summary>
    public TeleportModel? TeleportModel => teleports.Values.Find(IsHere);

    public bool HasNotifier => TeleportModel is { } teleport && world.System<ConstructionUpgradesNotifierSystem>().LeadsToShop(teleport);

    public string LockedText => TeleportModel?.LockedConstruction is { } building ? $"SIGN_OPENS_{building}" : "";

    public bool IsGoal => TeleportModel is { } teleport ? teleport.Key == guidance.Teleport : guidance.Target?.Building == ConstructionKey;

    public string ShortCut => Other is { } teleport ? $"TELEPORT_TO_{teleport.Key}" : "";

    public virtual bool LeavesLoad => false;

    public bool IsShortCutGoal => Other is { } teleport && teleport.Key == guidance.Teleport;

    public string Pay => PayOf(TeleportModel);

    public string ShortCutPay => PayOf(Other);

    protected World World => world;

    TeleportModel? Other => teleports.Values.Find(teleport => IsHere(teleport) && teleport != TeleportModel && teleport.IsOpen);

    public virtual void Teleport()
    {
        if (TeleportModel is { } teleport) world.InitiateFlowOfTap(new UseTeleportFlow(teleport)).Forget();
    }

    public void TakeShortCut()
    {
        if (Other is { } teleport) world.InitiateFlowOfTap(new UseTeleportFlow(teleport)).Forget();
    }

    string PayOf(TeleportModel? way) => way is null ? "" : Lands.At(way.TargetPosition, CoreConstants.Locations.MAIN) switch
    {
        CoreConstants.LocationZones.WINTER => CurrencyKeys.SnowFlake,
        CoreConstants.LocationZones.WORLD_3 => "CaveMoney",
        _ => prey.FindBest(CurrencyKeys.Money).Ring is { } best && Lands.IsBeyond(Lands.Of(best), Lands.Steps) ? "" : CurrencyKeys.Money, // nobody goes home for what he earns sooner elsewhere
    };

    bool IsHere(TeleportModel teleport) => teleport.Construction == ConstructionKey;
}

/// <summary>Where no teleport ends it leads to other places, as a boat does.</summary>
public sealed record TeleportWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public sealed class TeleportWorldState(TeleportsModel teleports, LocationsModel locations, HeroesModel heroes, GuidanceModel guidance, World world) : TeleportSignState<TeleportWorldWidget>(teleports, guidance, world)
{
    public override string View => UiConstants.Views.World.TeleportWorldView;

    /// <summary>If there is only one other place, the sign names it.</summary>
    public override string Destination => TeleportModel is null && LocationsMenuState.OthersOf(locations) is [var only] ? $"TELEPORT_TO_{only.Key}" : base.Destination;

    public override bool LeavesLoad => TeleportModel is null && heroes.LocationPlayerOrNone is { } player && player.CurrentCargo > BigDouble.Zero;

    public override void Teleport()
    {
        if (TeleportModel is null) World.InitiateFlowOfTap(new OpenLocationsMenuFlow()).Forget();
        else base.Teleport();
    }
}

public sealed record TeleportToIceWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public sealed class TeleportToIceWorldState(TeleportsModel teleports, GuidanceModel guidance, World world) : TeleportSignState<TeleportToIceWorldWidget>(teleports, guidance, world)
{
    public override string View => UiConstants.Views.World.TeleportToIceWorldWorldView;
}

public sealed record TeleportToLabWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public sealed class TeleportToLabWorldState(TeleportsModel teleports, GuidanceModel guidance, World world) : TeleportSignState<TeleportToLabWorldWidget>(teleports, guidance, world)
{
    public override string View => UiConstants.Views.World.TeleportToLabRoomWorldView;
}

public sealed record TeleportToUtilityRoomWorldWidget(ConstructionUiDynamicData Data) : ConstructionWorldWidget(Data);

public sealed class TeleportToUtilityRoomWorldState(TeleportsModel teleports, GuidanceModel guidance, World world) : TeleportSignState<TeleportToUtilityRoomWorldWidget>(teleports, guidance, world)
{
    public override string View => UiConstants.Views.World.TeleportToUtilityRoomWorldView;
}

/// <summary>One look serves all four signs.</summary>
public sealed class TeleportWorldView : AutoView<ITeleportWorldState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("teleport", () => State.Teleport()), this.Event("take_short_cut", () => State.TakeShortCut())];
}
