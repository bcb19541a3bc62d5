namespace Grellix.Game;

/// <summary>The health of the creature, and its rank.</summary>
public sealed record MainMenuHpWidget : Widget;

public interface IMainMenuHpState : IViewState
{
    BigDouble CurrentHealth { get; }

    /// <summary>The most that it can have.</summary>
    BigDouble TotalHealth { get; }

    /// <summary>Ranks have begun, and their button has come.</summary>
    bool AscendUnlocked { get; }

    /// <summary>Something waits there. Else it comes with what lies behind "More".</summary>
    bool IsRankNeeded { get; }

    /// <summary>At which ranks begin.</summary>
    int TaskGoalLvl { get; }

    /// <summary>They begin soon enough to be worth a word, unless a building has the word.</summary>
    bool IsRankNear { get; }

    string RankMedal { get; }

    /// <summary>The creature in the frame of its rank.</summary>
    string RankProfileMedal { get; }

    /// <summary>The market as it looks at its level.</summary>
    string BlackMarketKey { get; }

    /// <summary>A task of the ranks waits to be claimed, or he has yet to look there.</summary>
    bool AnyAscendCompleted { get; }

    void OpenAscend();
}

public sealed class MainMenuHpState(HeroesModel heroes, AscendsModel ascends, AscendTiersModel tiers, LocationsModel locations, ConstructionsModel constructions, GamePropertiesModel properties, World world)
    : ViewState<MainMenuHpWidget>, IMainMenuHpState
{
    const int LevelsAhead = 1;

    public override string View => UiConstants.Views.MainMenu.HpView;

    public BigDouble CurrentHealth => heroes.LocationPlayerOrNone?.CurrentHealth ?? BigDouble.Zero;

    public BigDouble TotalHealth => heroes.LocationPlayerOrNone?.Health ?? BigDouble.Zero;

    // The lock has promised it for this level. What it is, a line says when nothing else is new.
    public bool AscendUnlocked => ascends.AscendUnlocked && !IsNew || locations.Main.Level >= ascends.MinLevel;

    public bool IsRankNeeded => AscendUnlocked && (ascends.CanClaim || IsNew || Context.Find<IMainMenuContainerState>() is not { IsUnfolded: false });

    public int TaskGoalLvl => locations.Main.HasNewLevelSystem ? locations.Main.GetNewLevelForOldLevel(ascends.MinLevel) : ascends.MinLevel;

    public bool IsRankNear => !Context.IsBesideSign() && locations.Main.CurrentLevel >= TaskGoalLvl - LevelsAhead;

    public string RankMedal => tiers.CurrentMedalImageKey;

    public string RankProfileMedal => tiers.CurrentProfileImageKey;

    public string BlackMarketKey => constructions.TryGet(ConstructionModel.MarketKey, out var market) ? $"Black_Market_{market.Lvl}_Body" : "";

    public bool AnyAscendCompleted => Waits && Context.IsCalled(HudCall.Ranks);

    bool IsNew => properties.Get(GameProperties.Booleans.RanksUnexplained);

    bool Waits => ascends.CanClaim || IsNew;

    protected override void InitState() => Context.Register(HudCall.Ranks, () => AscendUnlocked && Waits);

    public void OpenAscend()
    {
        if (AscendUnlocked) world.InitiateFlowOfTap(new OpenAscendPopupFlow()).Forget();
    }
}

public sealed class MainMenuHpView : AutoView<IMainMenuHpState>
{
    bool? wasUnlocked;

    protected override AutoViewEventBinding[] Events => [this.Event("OpenAscend", () => State.OpenAscend()), this.Event("OpenInfo", static () => { })]; // a clip waits for it

    protected override void Render()
    {
        base.Render();
        if (wasUnlocked == false && State.AscendUnlocked) Element.SetTrigger("AscendUnlocked");
        wasUnlocked = State.AscendUnlocked;
    }

    protected override void Update() => Element.HopIfNew(nameof(HudButton.Ranks));
}
