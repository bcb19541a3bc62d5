namespace Grellix.Game;

/// <summary>Asks the player to confirm that he buys something for game currency.</summary>
public sealed record ConfirmationScreenWidget : Widget
{
    public Action<bool>? OnResult { get; set; }

    /// <summary>What is being bought, or its price.</summary>
    public Widget? Content { get; set; }

    /// <summary>Its name, if the content doesn't show it.</summary>
    public string What { get; init; } = "";

    /// <summary>A pack of currency, an upgrade, or anything else that is sold.</summary>
    public string StoreItemKey { get; set; } = "";
}

public interface IConfirmationScreenState : IViewState
{
    WidgetState Content { get; }

    string What { get; }

    void Confirm();

    void Decline();
}

public sealed class ConfirmationScreenState : ViewState<ConfirmationScreenWidget>, IConfirmationScreenState
{
    [Inject] readonly UpgradesModel upgrades = null!;
    [Inject] readonly CurrencyPurchasesModel packs = null!;
    [Inject] readonly World world = null!;

    readonly ChildHolder contentState;
    bool isAnswered;

    public ConfirmationScreenState() => contentState = Child(() => Widget.Content);

    public override string View => UiConstants.Views.ConfirmationScreen;

    public WidgetState Content => contentState.State;

    public string What => Widget.What;

    public void Confirm()
    {
        if (!isAnswered) world.PublishNextFrame(PurchaseConfirmation.Describe(Widget.StoreItemKey, packs, upgrades));
        Answer(true);
    }

    public void Decline() => Answer(false);

    /// <summary>A second tap, while the page closes, buys nothing.</summary>
    void Answer(bool isConfirmed)
    {
        if (isAnswered) return;
        isAnswered = true;
        Widget.OnResult?.Invoke(isConfirmed);
    }
}

public sealed class ConfirmationScreenView : AutoView<IConfirmationScreenState>
{
    public ViewPanel content = new();

    protected override AutoViewEventBinding[] Events =>
    [
        this.Event("confirm", () => State.Confirm()),
        this.Event("decline", () => State.Decline()),
    ];
}
