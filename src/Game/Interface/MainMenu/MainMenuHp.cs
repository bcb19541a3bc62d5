namespace Grellix.Game;

/// <summary>The health of the creature, and its rank.</summary>
public sealed record MainMenuHpWidget : Widget;

public interface IMainMenuHpState : IViewState
{
    BigDouble CurrentHealth { get; }

    /// <summary>The most that it can have.</summary>
    BigDouble TotalHealth { get; }

    /// <summary>Ranks have begun, and stand with the quests.</summary>
    bool AscendUnlocked { get; }

    /// <summary>At which ranks begin.</summary>
    int TaskGoalLvl { get; }

    string RankMedal { get; }

    /// <summary>The creature in the frame of its rank.</summary>
    string RankProfileMedal { get; }

    /// <summary>The market as it looks at its level.</summary>
    string BlackMarketKey { get; }

    /// <summary>A task of the ranks waits to be claimed, or he has yet to look there.</summary>
    bool AnyAscendCompleted { get; }

    void OpenAscend();
}

public sealed class MainMenuHpState(HeroesModel heroes, AscendsModel ascends, AscendTiersModel tiers, LocationsModel locations, ConstructionsModel constructions, TaskPages pages, World world)
    : ViewState<MainMenuHpWidget>, IMainMenuHpState
{
    public override string View => UiConstants.Views.MainMenu.HpView;

    public BigDouble CurrentHealth => heroes.LocationPlayerOrNone?.CurrentHealth ?? BigDouble.Zero;

    public BigDouble TotalHealth => heroes.LocationPlayerOrNone?.Health ?? BigDouble.Zero;

    public bool AscendUnlocked => pages.HasBegun(TaskTab.Ranks);

    public int TaskGoalLvl => locations.Main.HasNewLevelSystem ? locations.Main.GetNewLevelForOldLevel(ascends.MinLevel) : ascends.MinLevel;

    public string RankMedal => tiers.CurrentMedalImageKey;

    public string RankProfileMedal => tiers.CurrentProfileImageKey;

    public string BlackMarketKey => constructions.TryGet(ConstructionModel.MarketKey, out var market) ? $"Black_Market_{market.Lvl}_Body" : "";

    public bool AnyAscendCompleted => pages.HasReward(TaskTab.Ranks);

    public void OpenAscend()
    {
        if (AscendUnlocked) world.InitiateFlowOfTap(new OpenAscendPopupFlow()).Forget();
    }
}

public sealed class MainMenuHpView : AutoView<IMainMenuHpState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("OpenAscend", () => State.OpenAscend())];
}
