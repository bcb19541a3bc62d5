/*
 * Offers the first chest in LocationValues that has rewards, and opens it on a tap. The chest is
 * looked up at each read, so the next one takes its place once it is empty.
 */
namespace Grellix.Game;

/// <summary>The place's chest, while there is something in it. A tap opens it.</summary>
public sealed record TimedChestButtonWidget : Widget;

public interface ITimedChestButtonState : IViewState
{
    bool HasRewards { get; }

    int StackCount { get; }

    bool IsMarked { get; }

    void Open();
}

public sealed class TimedChestButtonState(World world, TimedChestsModel chests) : ViewState<TimedChestButtonWidget>, ITimedChestButtonState
{
    public override string View => UiConstants.Views.TimedChests.ChestButton;

    public bool HasRewards => StackCount > 0;

    public int StackCount => Chest?.StackCount ?? 0;

    public bool IsMarked => HasRewards && Context.IsCalled(HudCall.Chest);

    TimedChestModel? Chest => chests.LocationValues.Find(static chest => chest.HasRewards);

    protected override void InitState() => Context.Register(HudCall.Chest, () => HasRewards);

    public void Open()
    {
        world.System<CalmSystem>().Answer();
        // The chest is sought again here, so a tap that comes after the last one was emptied sends
        // no command, though CalmSystem is still answered.
        if (Chest is { } chest) world.Execute(new OpenTimedChestCommand(chest.Key));
    }
}

public sealed class TimedChestButtonView : AutoView<ITimedChestButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open_clicked", () => State.Open())];
}
