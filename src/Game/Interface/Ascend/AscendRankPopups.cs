namespace Grellix.Game;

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

/// <summary>The new medal takes the place of the old one.</summary>
public sealed record AscendRankUpPopupWidget(AscendTierModel Row) : Widget
{
    public Action? OnClose { get; set; }
}

public interface IAscendRankUpPopupState : IViewState
{
    int Rank { get; }

    string PreviousRankImage { get; }

    string RankImage { get; }

    void Close();
}

public sealed class AscendRankUpPopupState(ISoundEffectService sounds) : ViewState<AscendRankUpPopupWidget>, IAscendRankUpPopupState
{
    public override string View => UiConstants.Views.Ascend.RankUpPopup;

    public int Rank => Widget.Row.Tier + 1;

    public string PreviousRankImage => CoreConstants.Ascend.RANK_PREFIX + Widget.Row.Tier;

    public string RankImage => CoreConstants.Ascend.RANK_PREFIX + Rank;

    public void Close() => Widget.OnClose?.Invoke();

    protected override void InitState() => sounds.PlayOneShot(SoundKeys.RankUp);
}

public sealed class AscendRankUpPopupView : AutoView<IAscendRankUpPopupState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close())];
}

static partial class SoundKeys
{
    public const string RankUp = "Rank_Up";
}
