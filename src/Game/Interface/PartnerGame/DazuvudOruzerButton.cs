/*
 * Shows the pen friend's bottle over the world and opens its page on a tap. The container only
 * builds the button, whose state reads partners.Current each time; without a partner the ratio is
 * 0 and a tap does nothing. The view turns the ratio into fifths and drops a shell whenever a
 * render finds more of them than the last.
 */
using System.Net.NetworkInformation;

namespace Grellix.Game;

/// <summary>The place of the pen friend's bottle over the world.</summary>
public sealed record DazuvudOruzerContainerWidget : Widget;

public sealed class DazuvudOruzerContainerState : BuildState<DazuvudOruzerContainerWidget>
{
    protected override Widget Build(BuildContext context) => new DazuvudOruzerButtonWidget();
}

/// <summary>A bottle that shows how full it is. A tap opens its page.</summary>
public sealed record DazuvudOruzerButtonWidget : Widget;

public interface IDazuvudOruzerButtonState : IViewState
{
    bool HasCode { get; }

    /// <summary>An answer waits, and its turn has come.</summary>
    bool IsMarked { get; }

    bool IsPartnerUser { get; }

    bool ShowProgressBar { get; }

    float ProgressRatio { get; }

    void OpenPartnerPopup(string source);

    void DropShell();
}

public sealed class DazuvudOruzerButtonState(World world, DazuvudOruzersModel partners, MailsModel mails, IAnalytics analytics, ISoundEffectService sounds) : ViewState<DazuvudOruzerButtonWidget>, IDazuvudOruzerButtonState
{
    public override string View => UiConstants.Views.DazuvudOruzer.DazuvudOruzerButtonView;

    public bool HasCode => partners.Current?.HasCode == true;

    public bool IsMarked => HasCode && Context.IsMarked(HudMark.Bottle);

    public bool IsPartnerUser => false;

    /// <summary>Nobody gets a bottle whose answer he couldn't read.</summary>
    public bool ShowProgressBar => mails.IsOpen && partners.Current is { HasAnyCodeAvailable: true, DazuvudOruzerUser.HasInternet: true } partner
        && (!partner.IsOutside || NetworkInterface.GetIsNetworkAvailable());

    public float ProgressRatio => partners.Current?.CurrentProgression.ToFloatUnsafe() ?? 0;

    /// <summary>
    /// Only a bottle that has a code and is also shown asks for the mark; IsMarked then follows
    /// what the context answers.
    /// </summary>
    protected override void InitState() => Context.Register(HudMark.Bottle, () => HasCode && ShowProgressBar);

    public void OpenPartnerPopup(string source)
    {
        if (partners.Current is not { } partner) return;
        analytics.Send(partner.OpenedFrom(source));
        world.InitiateFlowOfTap(new DazuvudOruzerPopupFlow()).Forget();
    }

    public void DropShell() => sounds.PlayOneShot(SoundKeys.Shell);
}

public sealed class DazuvudOruzerButtonView : AutoView<IDazuvudOruzerButtonState>
{
    const int Fifths = 5;

    /// <summary>
    /// Null until the first render after activation. A comparison with null is false, so a bottle
    /// that is already half full appears without a shell.
    /// </summary>
    int? shownFifths;

    protected override AutoViewEventBinding[] Events => [this.Event("open_partner_game", () => State.OpenPartnerPopup("partner_button"))];

    protected override void Activate()
    {
        base.Activate();
        shownFifths = null;
    }

    protected override void Render()
    {
        base.Render();
        // The small addition makes up for float rounding: a ratio of 0.5999 gives 2.9995 and would
        // be cut to 2, but with it becomes 3.
        var fifths = (int)(State.ProgressRatio * Fifths + 0.001f);
        if (fifths > shownFifths)
        {
            Element.SetTrigger("shell");
            State.DropShell();
        }

        // Kept when the number falls too, so a bottle that starts again from 0 drops its shells
        // anew. Several fifths gained between two renders drop one shell.
        shownFifths = fifths;
    }
}

static partial class SoundKeys
{
    public const string Shell = "Shell", Splash = "Splash";
}
