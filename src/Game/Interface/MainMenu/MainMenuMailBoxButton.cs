/*
 * Feeds the mailbox button of the main menu. The state reads the mail and tutorial models afresh
 * through its properties, registers two marks with the context when it starts, and begins the flow
 * that opens the mailbox on a tap. The view binds stage and tap, and compares letter counts
 * between renders to notice a new one.
 */
namespace Grellix.Game;

/// <summary>Opens the mailbox. A new letter drops into it.</summary>
public sealed record MainMenuMailBoxButtonWidget : Widget;

public interface IMainMenuMailBoxButtonState : IViewState
{
    bool IsShown { get; }

    bool HasMension { get; }

    /// <summary>Something waits to be taken. Letters that only want to be read promise less.</summary>
    bool HasPresent { get; }

    int Unread { get; }

    int VisibilityState { get; }

    int Letters { get; }

    void Open();
}

public sealed class MainMenuMailBoxButtonState : ViewState<MainMenuMailBoxButtonWidget>, IMainMenuMailBoxButtonState
{
    [Inject] readonly MailsModel mails = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly TutorialsModel tutorials = null!;

    public override string View => UiConstants.Views.MainMenu.MailBoxButton;

    public bool IsShown => mails.IsOpen && Context.HasCome(HudButton.Letters);

    public bool HasMension => mails.HasAnyInteractable;

    public bool HasPresent => mails.HasPresent && Context.IsMarked(HudMark.Letters);

    public int Unread => mails.Unread;

    public int VisibilityState => tutorials.CurrentTutorialUIStage;

    public int Letters => mails.ActiveValuesByReceiveTime.Count;

    protected override void InitState()
    {
        // Both marks need the button to be shown, so waiting mail marks nothing while it is
        // hidden. HasPresent asks for the Letters mark again.
        Context.Register(HudMark.Letters, () => IsShown && mails.HasPresent);
        Context.Register(HudMark.News, () => IsShown && mails.Unread > 0);
    }

    public void Open() => world.InitiateFlowOfTap(new OpenMailBoxMenuFlow()).Forget();
}

public sealed class MainMenuMailBoxButtonView : AutoView<IMainMenuMailBoxButtonState>
{
    int? shown;

    protected override AutoViewVariableBinding[] Variables => [this.Variable("ui_state", () => State.VisibilityState)];

    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];

    protected override void Activate()
    {
        base.Activate();
        // A comparison with null is false, so the first render after activation only records the
        // count: 3 letters already there set no trigger, a fourth does.
        shown = null;
    }

    protected override void Render()
    {
        base.Render();
        if (State.Letters > shown) Element.SetTrigger("letter");
        shown = State.Letters;
    }

    protected override void Update() => Element.HopIfNew(nameof(HudButton.Letters));
}
