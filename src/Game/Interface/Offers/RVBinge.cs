/*
 * Offers a binge of rewarded films, first as a button and then as a page with its milestones. A
 * tap on the button starts OpenRVBingeFlow for the binge's key, and the page's state looks up the
 * same model in RVBingesModel by that key on each read, so neither keeps a copy. Watching runs
 * ShowRVBingeAdFlow, whose callback tells whether the film was seen to its end. While it runs,
 * allowInput is false, and neither watching nor closing does anything.
 */
namespace Grellix.Game;

/// <summary>Leads to a binge.</summary>
public sealed record RVBingeButtonWidget(string RVBingeKey) : Widget;

public interface IRVBingeButtonState : IViewState
{
    int SecondsBeforeEnd { get; }

    bool IsAvailable { get; }

    int AdsWatched { get; }

    void Open();
}

public sealed class RVBingeButtonState(RVBingesModel binges, World world) : ViewState<RVBingeButtonWidget>, IRVBingeButtonState
{
    public override string View => RVBinge.ButtonTemplate ?? UiConstants.Views.RVBinge.Button;

    public int SecondsBeforeEnd => RVBinge.SecondsBeforeEnd;

    public bool IsAvailable => RVBinge.IsAvailable;

    public int AdsWatched => RVBinge.AdsWatched;

    RVBingeModel RVBinge => binges.Get(Widget.RVBingeKey);

    public void Open()
    {
        // Asked again at the tap, because the view passes its open event on without a condition.
        if (!IsAvailable) return;
        binges.SendEvent(RVBinge, "offer_button", "opened");
        world.InitiateFlowOfTap(new OpenRVBingeFlow(Widget.RVBingeKey)).Forget();
    }
}

public sealed class RVBingeButtonView : AutoView<IRVBingeButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("open", () => State.Open())];
}

/// <summary>The films of a binge, with the presents behind some of them.</summary>
public sealed record RVBingePopupWidget(string OfferKey) : Widget
{
    public Action? OnClose { get; set; }
}

/// <summary>What a milestone gives.</summary>
public sealed record RVBingeMilestone(string CurrencyKey, BigDouble Amount);

public interface IRVBingePopupState : IViewState
{
    int SecondsBeforeEnd { get; }

    int AdsWatched { get; }

    int AdsCount { get; }

    bool AdAvailable { get; }

    /// <summary>No film runs.</summary>
    bool AllowInput { get; }

    /// <param name="milestone">From 1.</param>
    RVBingeMilestone? GetMilestone(int milestone);

    /// <summary>What exactly so many films reach.</summary>
    RVBingeMilestone? GetMilestoneByAds(int adsWatched);

    void Watch();

    void Close();
}

public sealed class RVBingePopupState : ViewState<RVBingePopupWidget>, IRVBingePopupState
{
    [Inject] readonly RVBingesModel binges = null!;
    [Inject] readonly World world = null!;
    [Inject] readonly CurrenciesModel currencies = null!;

    readonly Atom<bool> allowInput = new(true);

    public override string View => Offer.PopupTemplate ?? UiConstants.Views.RVBinge.Popup;

    public int SecondsBeforeEnd => Offer.SecondsBeforeEnd;

    public int AdsWatched => Offer.AdsWatched;

    /// <summary>
    /// Each step counts only the films it needs after the step before, so the sum is the length of
    /// the whole binge: steps of 1, 2 and 2 make 5.
    /// </summary>
    public int AdsCount => Offer.Def.milestoneAds.Sum();

    public bool AdAvailable => Offer.AdAvailable;

    public bool AllowInput => allowInput.Value;

    RVBingeModel Offer => binges.Get(Widget.OfferKey);

    /// <summary>
    /// Milestones count from 1 and the list from 0. Only the first currency drop is shown; a
    /// milestone without one gives null, and so does a number outside the list, 0 included.
    /// </summary>
    public RVBingeMilestone? GetMilestone(int milestone) =>
        Offer.Def.milestoneDrops.ElementAtOrDefault(milestone - 1)?.OfType<CurrencyDropDef>().FirstOrDefault() is { } drop ? new RVBingeMilestone(drop.currency, currencies.CalculateAmount(drop)) : null;

    /// <summary>
    /// Adds up the steps until the total meets the films exactly. Steps of 1, 2 and 2 give totals
    /// of 1, 3 and 5: 3 films return milestone 2, while 2 films return null.
    /// </summary>
    public RVBingeMilestone? GetMilestoneByAds(int adsWatched)
    {
        var (needed, steps) = (0, Offer.Def.milestoneAds);
        for (var i = 0; i < steps.Count; i++)
            if ((needed += steps[i]) == adsWatched) return GetMilestone(i + 1);
        return null;
    }

    public void Watch() => WatchFilm().Forget();

    public void Close()
    {
        // The back route ends here too, so going back is also ignored while a film runs.
        if (!AllowInput) return;
        binges.SendEvent(Offer, "close_button", "closed");
        Widget.OnClose?.Invoke();
    }

    protected override void InitState() => Context.Route?.OnBack(Lifetime, Close);

    /// <summary>The buttons work again however it ends.</summary>
    async Task WatchFilm()
    {
        // The flag is read and lowered before the first await, so a second tap can't start another
        // film.
        if (!AllowInput || !Offer.IsAvailable) return;
        allowInput.Value = false;
        var isWatched = false;
        try
        {
            binges.SendEvent(Offer, "watch_button", "open");
            await world.InitiateFlowOfTap(new ShowRVBingeAdFlow(Widget.OfferKey, watched => isWatched = watched));
        }
        finally
        {
            allowInput.Value = true;
        }

        // This has to come after the finally block: Close returns at once while allowInput is
        // still false.
        if (isWatched && Offer.LastMilestoneReached) Close();
    }
}

public sealed class RVBingePopupView : AutoView<IRVBingePopupState>
{
    /// <summary>
    /// How many places the template has. They are numbered by films watched, not by milestones, so
    /// a milestone that needs more than five films has no place here.
    /// </summary>
    const int Slots = 5;

    protected override AutoViewVariableBinding[] Variables => [.. Enumerable.Range(1, Slots).SelectMany(SlotOf)];

    protected override AutoViewEventBinding[] Events => [this.Event("close", () => State.Close()), this.Event("watch", () => State.Watch())];

    /// <summary>
    /// With steps of 1, 2 and 2, places 1, 3 and 5 are enabled. The others fall back to a filler
    /// amount, 200 for place 2, and to hard currency, with their enabled variable false.
    /// </summary>
    IEnumerable<AutoViewVariableBinding> SlotOf(int films) =>
    [
        this.Variable($"milestone{films}_amount", () => State.GetMilestoneByAds(films)?.Amount ?? films * 100),
        this.Variable($"milestone{films}_currency", () => State.GetMilestoneByAds(films)?.CurrencyKey ?? CurrencyKeys.HardCurrency, CurrencyKeys.HardCurrency),
        this.Variable($"milestone{films}_enabled", () => State.GetMilestoneByAds(films) is not null),
    ];
}
