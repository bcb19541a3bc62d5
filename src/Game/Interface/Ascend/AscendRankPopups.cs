/*
 * Holds the three popups around the ranks: how they work, that they are unlocked, and that a new
 * one is reached. The first two only show something and close through their widget's OnClose. The
 * rank-up popup has two stages: it starts with the chest shut, Open reveals the rewards, and Close
 * ends it. Its row has been claimed before CheckAscendUpdateFlow shows it, so nothing is paid
 * here.
 */
namespace Grellix.Game;

/// <summary>Tasks bring Laurels, Laurels bring rewards, and the third of them brings a medal.</summary>
public sealed record AscendInfoPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IAscendInfoPopupState : IViewState
{
    void Close();
}

public sealed class AscendInfoPopupState : ViewState<AscendInfoPopupWidget>, IAscendInfoPopupState
{
    public override string View => UiConstants.Views.Ascend.InfoPopup;

    public void Close() => Widget.OnClose?.Invoke();
}

public sealed class AscendInfoPopupView : AutoView<IAscendInfoPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}

/// <summary>Says that there are ranks now.</summary>
public sealed record AscendUnlockedPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IAscendUnlockedPopupState : IViewState
{
    string RankMedal { get; }

    void Close();
}

public sealed class AscendUnlockedPopupState(AscendTiersModel tiers) : ViewState<AscendUnlockedPopupWidget>, IAscendUnlockedPopupState
{
    public override string View => UiConstants.Views.Ascend.AscendUnlocked;

    public string RankMedal => tiers.CurrentMedalImageKey;

    public void Close() => Widget.OnClose?.Invoke();
}

public sealed class AscendUnlockedPopupView : AutoView<IAscendUnlockedPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}

/// <summary>The new medal takes the place of the old one, and a tap opens its chest.</summary>
public sealed record AscendRankUpPopupWidget(AscendTierModel Row) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IAscendRankUpPopupState : IViewState
{
    int Rank { get; }

    string PreviousRankImage { get; }

    string RankImage { get; }

    /// <summary>Up to three.</summary>
    IReadOnlyList<OfferSlot> Rewards { get; }

    bool IsOpen { get; }

    void Open();

    void Close();
}

public sealed class AscendRankUpPopupState(ISoundEffectService sounds, CurrenciesModel currencies) : ViewState<AscendRankUpPopupWidget>, IAscendRankUpPopupState
{
    /// <summary>
    /// Goes from false to true once and never back, so the chest cannot be shut again.
    /// </summary>
    readonly Atom<bool> isOpen = new(false);

    public override string View => UiConstants.Views.Ascend.RankUpPopup;

    /// <summary>
    /// The rank reached is one above the row's tier. For tier 4 it is 5, the old medal's key ends
    /// in 4 and the new one's in 5.
    /// </summary>
    public int Rank => Widget.Row.Tier + 1;

    public string PreviousRankImage => CoreConstants.Ascend.RANK_PREFIX + Widget.Row.Tier;

    public string RankImage => CoreConstants.Ascend.RANK_PREFIX + Rank;

    /// <summary>
    /// Filled once in InitState and then left alone, so the popup keeps showing what the row held
    /// when it opened.
    /// </summary>
    public IReadOnlyList<OfferSlot> Rewards { get; private set; } = [];

    public bool IsOpen => isOpen.Value;

    public void Open()
    {
        // A second tap must not play the sound of the chest again.
        if (IsOpen) return;
        isOpen.Value = true;
        sounds.PlayOneShot(SoundKeys.Chest);
    }

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState()
    {
        // The first back opens the chest and the second closes the popup. The close event of the
        // view does not ask whether it is open.
        Context.Route?.OnBack(Lifetime, () => // nobody goes without having seen what is inside
        {
            if (IsOpen) Close();
            else Open();
        });
        Rewards = Widget.Row.GetRewards(currencies);
        sounds.PlayOneShot(SoundKeys.RankUp);
    }
}

public sealed class AscendRankUpPopupView : AutoView<IAscendRankUpPopupState>
{
    /// <summary>
    /// Binds the same numbered variables as a reward on the ranks page, so both views show at most
    /// three.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables => this.RewardVariables(() => State.Rewards);

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open()), this.Event("close", () => State.Close())];
}

static partial class SoundKeys
{
    public const string RankUp = "Rank_Up";
}
