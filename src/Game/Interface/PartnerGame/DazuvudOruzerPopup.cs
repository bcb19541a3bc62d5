/*
 * Runs the pen friend's page, where the player sees the bottles fill, copies or redeems the code,
 * and leaves. The view passes the template's events to the state, which reads progress and code
 * from partners.Current at each access and so needs a partner for as long as the page lives. Two
 * atoms hold what only the page knows: that the code was just copied, and that it was sent off.
 * Each way out through Leave also saves that the page has been seen, if that wasn't saved yet.
 */
namespace Grellix.Game;

/// <summary>The pen friend's page: the bottle that fills, those of this month, and the code in a full one.</summary>
public sealed record DazuvudOruzerPopupWidget : Widget
{
    public Action? OnClose { get; set; }
}

public interface IDazuvudOruzerPopupState : IViewState
{
    int CodesCollected { get; }

    bool HasSeenFirstPopup { get; }

    bool HasCode { get; }

    bool HasInternet { get; }

    bool HasCodeAvailable { get; }

    string PromoCode { get; }

    /// <summary>Each of the four bottles of a month. Not cut: 2 is a bottle long gone, -1 one to come.</summary>
    float ProgressRatio1 { get; }

    float ProgressRatio2 { get; }

    float ProgressRatio3 { get; }

    float ProgressRatio4 { get; }

    /// <summary>Of the bottle that is seen. One that flies into the sea is still full.</summary>
    float ProgressRatioNow { get; }

    bool ShowCopyCode { get; }

    /// <summary>Codes are redeemed in another game. It is told how to get there.</summary>
    bool IsOutside { get; }

    /// <summary>The code was sent off while the page is open.</summary>
    bool IsOnItsWay { get; }

    void Close();

    void Go();

    void CopyCode();

    void RedeemCode();

    void IncreaseProgression();
}

public sealed class DazuvudOruzerPopupState : ViewState<DazuvudOruzerPopupWidget>, IDazuvudOruzerPopupState
{
    const float CopiedSeconds = 1;

    [Inject] readonly DazuvudOruzersModel partners = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly IAnalytics analytics = null!;
    [Inject] readonly ISoundEffectService sounds = null!;
    /// <summary>
    /// Made in InitState, because they are bound to the Lifetime; they can't be read before it has
    /// run.
    /// </summary>
    Atom<bool> isCopied = null!, isOnItsWay = null!;
    /// <summary>
    /// Counts the taps on copy, so that only the wait of the latest one ends the feedback.
    /// </summary>
    int copies;

    public override string View => UiConstants.Views.DazuvudOruzer.DazuvudOruzerPopupView;

    public int CodesCollected => Partner.DazuvudOruzerUser.PromoCodesCount;

    public bool HasSeenFirstPopup => Partner.HasSeenFirstPopup;

    public bool HasCode => Partner.HasCode;

    public bool HasInternet => Partner.DazuvudOruzerUser.HasInternet;

    public bool HasCodeAvailable => Partner.HasCodeAvailable;

    public string PromoCode => Partner.PromoCode;

    public float ProgressRatio1 => RatioOf(1);

    public float ProgressRatio2 => RatioOf(2);

    public float ProgressRatio3 => RatioOf(3);

    public float ProgressRatio4 => RatioOf(4);

    public float ProgressRatioNow => IsOnItsWay ? 1 : Partner.CurrentProgression.ToFloatUnsafe();

    public bool ShowCopyCode => isCopied.Value;

    public bool IsOutside => Partner.IsOutside;

    public bool IsOnItsWay => isOnItsWay.Value;

    /// <summary>
    /// Throws instead of giving null, so the members that use it need no check of their own.
    /// </summary>
    DazuvudOruzerModel Partner => partners.Current ?? throw new InvalidOperationException("There is no partner");

    public void Close() => Leave("close_button", "close");

    public void Go() => Leave("go_button", "go");

    public void CopyCode()
    {
        Host.Clipboard = PromoCode;
        isCopied.Value = true;
        analytics.Send(Partner.Report("copy_code_button", "copy_code"));
        EndFeedback(++copies).Forget();
    }

    /// <summary>The bottle flies once the partner has the code. Otherwise it stays.</summary>
    public void RedeemCode() => Partner.RedeemCode(() =>
    {
        // The answer can come after the page was closed; then there is neither a splash nor a
        // flight.
        if (Lifetime.IsEnded) return;
        sounds.PlayOneShot(SoundKeys.Splash);
        isOnItsWay.Value = true;
    });

    /// <summary>
    /// Adds a twentieth of the whole bottle, 10 for a total of 200, but only when no seconds are
    /// left to wait. Before that it just logs how long is left.
    /// </summary>
    public void IncreaseProgression()
    {
        if (Partner.SecondsToNextEvent > 0) Log.Error($"Too Fast, please wait {(int)Partner.SecondsToNextEvent} seconds");
        else Partner.IncreaseProgressionByXp(Partner.Data.TotalProgression.Value * 0.05f);
    }

    protected override void InitState()
    {
        (isCopied, isOnItsWay) = (new Atom<bool>(Lifetime, false), new Atom<bool>(Lifetime, false));
        Context.Route?.OnBack(Lifetime, Close);
        Partner.GetClientStatus();
    }

    /// <summary>
    /// The codes collected count as full bottles before the present one. With 2 codes and a
    /// progress of 0.5 the four bottles give 2.5, 1.5, 0.5 and -0.5.
    /// </summary>
    float RatioOf(int bottle) => Partner.CurrentProgression.ToFloatUnsafe() + CodesCollected - (bottle - 1);

    /// <summary>
    /// Every step after OnClose still reads the partner, so OnClose must not take it away, or the
    /// property throws and nothing is saved or reported.
    /// </summary>
    void Leave(string source, string action)
    {
        Widget.OnClose?.Invoke();
        if (!HasSeenFirstPopup) world.Execute(new SaveOpenedDazuvudOruzerPopupCommand());
        Partner.GetClientStatus();
        analytics.Send(Partner.Report(source, action));
    }

    /// <summary>
    /// Each tap waits its own second. With taps at 0 and 0.6 seconds, the first wait ends at 1,
    /// finds a newer copy and does nothing; the second clears the feedback at 1.6.
    /// </summary>
    async Task EndFeedback(int copy)
    {
        await Wait.UnscaledSeconds(CopiedSeconds);
        if (copy == copies && !Lifetime.IsEnded) isCopied.Value = false;
    }
}

public sealed class DazuvudOruzerPopupView : AutoView<IDazuvudOruzerPopupState>
{
    /// <summary>
    /// What the last render saw, so the trigger fires only when the code is newly sent and not at
    /// each render. Activate clears it, so a view shown again starts afresh.
    /// </summary>
    bool wasOnItsWay;

    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("progress_ratio_1", () => State.ProgressRatio1, 0.5f),
        this.Variable("progress_ratio_2", () => State.ProgressRatio2, 0.5f),
        this.Variable("progress_ratio_3", () => State.ProgressRatio3, 0.5f),
        this.Variable("progress_ratio_4", () => State.ProgressRatio4, 0.5f),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("close", () => State.Close()),
        this.Event("go", () => State.Go()),
        this.Event("copy_code", () => State.CopyCode()),
        this.Event("increase_progression", () => State.IncreaseProgression()),
        this.Event("redeem_code", () => State.RedeemCode()),
    ];

    protected override void Activate()
    {
        base.Activate();
        wasOnItsWay = false;
    }

    protected override void Render()
    {
        base.Render();
        if (State.IsOnItsWay && !wasOnItsWay) Element.SetTrigger("sent");
        wasOnItsWay = State.IsOnItsWay;
    }
}
