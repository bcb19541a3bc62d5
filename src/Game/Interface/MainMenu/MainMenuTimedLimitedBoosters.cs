/*
 * Shows running boosters and an active card, with their remaining time. The state computes both
 * from their models and turns a tap into a notification. The view spreads the boosters over four
 * numbered slots, whose variables and events are built from the slot number and read the state
 * through At. It also decides whether there is room for names, and fades itself out while a
 * notification lies over it.
 */
namespace Grellix.Game;

/// <summary>Shows up to four boosters that work, and a card that does, and how long yet.</summary>
public sealed record MainMenuTimedLimitedBoostersWidget : Widget;

public interface IMainMenuTimedLimitedBoostersState : IViewState
{
    /// <summary>The one that ends next comes first.</summary>
    IReadOnlyList<TimedLimitedBoosterModel> ActiveBoosters { get; }

    /// <summary>The card that works.</summary>
    TimedCardModel? ActiveCard { get; }

    /// <summary>Says what one of them does, and how long yet.</summary>
    void Explain(string? key, double seconds);
}

public sealed class MainMenuTimedLimitedBoostersState : ViewState<MainMenuTimedLimitedBoostersWidget>, IMainMenuTimedLimitedBoostersState
{
    readonly World world;
    readonly Computed<TimedLimitedBoosterModel[]> active;
    readonly Computed<TimedCardModel?> card;

    public MainMenuTimedLimitedBoostersState(TimedLimitedBoostersModel boosters, TimedCardsModel cards, GameData gameData, World world)
    {
        this.world = world;
        // During a galaxy skirmora the list is empty and the card below is null, so all that is
        // bound to them falls back to its empty values.
        active = new Computed<TimedLimitedBoosterModel[]>(Lifetime, () => gameData.IsPlayingGalaxySkirmora ? [] : [.. boosters.GetActiveBoosters()]);
        card = new Computed<TimedCardModel?>(Lifetime, () => gameData.IsPlayingGalaxySkirmora ? null : cards.AllValues.Find(static card => card.IsActive));
    }

    public override string View => UiConstants.Views.MainMenu.TimedLimitedBoosters;

    public IReadOnlyList<TimedLimitedBoosterModel> ActiveBoosters => active.Value;

    public TimedCardModel? ActiveCard => card.Value;

    public void Explain(string? key, double seconds)
    {
        // An empty slot or a missing card passes a null key, and the tap then says nothing.
        if (key is not null) world.PublishNextFrame(new UINotificationMessageEventData(UiConstants.Messages.BOOSTER_LEFT, LocalizationService.Localize($"BOOSTER_ABOUT_{key}"), StepWording.TimeOf(seconds)));
    }
}

/// <summary>A slot is there exactly as long as a booster uses it. While one is about to end, the last slot leaves.</summary>
public sealed class MainMenuTimedLimitedBoostersView : AutoView<IMainMenuTimedLimitedBoostersState>
{
    const int Slots = 4, LastSeconds = 2;
    const float FadePerSecond = 5;

    /// <summary>So many have room for words.</summary>
    const int MostNamed = 2;

    /// <summary>Who has read so long what the newest one does knows it. A tap says it again.</summary>
    const float SecondsNamed = 30;

    /// <summary>
    /// The triggers follow from the count alone. With 3 boosters add_1 to add_3 hold and add_4
    /// doesn't; once the first has less than 2 seconds left, remove_3 holds too. Only the first
    /// booster's time is checked, so this relies on the one that ends next coming first. Slots
    /// count from 1, so a matching count means that there is a first booster to read.
    /// </summary>
    protected override AutoViewVariableBinding[] Variables =>
    [
        this.Variable("number_active_boosters", () => State.ActiveBoosters.Count, 1),
        this.Variable("trigger/add_boosterBg", () => State.ActiveBoosters.Count > 0),
        .. Enumerable.Range(1, Slots).Select(slot => this.Variable($"trigger/add_booster/add_{slot}", () => State.ActiveBoosters.Count >= slot)),
        .. Enumerable.Range(1, Slots).Select(slot => this.Variable($"trigger/remove_booster/remove_{slot}", () => State.ActiveBoosters.Count == slot && State.ActiveBoosters[0].RemainingTimeInSeconds < LastSeconds)),
        .. Enumerable.Range(1, Slots).SelectMany(Slot),
        this.Variable("is_anything_running", () => State.ActiveBoosters.Count > 0 || State.ActiveCard is not null),
        this.Variable("are_named", AreNamed, true),
        this.Variable("has_card", () => State.ActiveCard is not null),
        this.Variable("card/key", () => State.ActiveCard?.Key ?? "", "Full_Moon"),
        this.Variable("card/use", () => State.ActiveCard is { } card ? BoosterTexts.UseOf(card.Key) : "", "Reach farther"),
        this.Variable("card/remaining_time_factor", () => State.ActiveCard is { } card ? card.SecondsToDeactivation / card.DurationSeconds : 0, 0.8f),
        this.Variable("card/time_left", () => StepWording.TimeOf(State.ActiveCard?.SecondsToDeactivation ?? 0), "25 min"),
    ];

    protected override AutoViewEventBinding[] Events =>
    [
        .. Enumerable.Range(1, Slots).Select(slot => this.Event($"booster0{slot}/explain", () => State.Explain(At(slot)?.Key, At(slot)?.RemainingTimeInSeconds ?? 0))),
        this.Event("card/explain", () => State.Explain(State.ActiveCard?.Key, State.ActiveCard?.SecondsToDeactivation ?? 0)),
    ];

    /// <summary>
    /// The key and picture variables carry the booster's icon, while the words are looked up by its
    /// key. Beyond the last booster each value becomes empty or zero.
    /// </summary>
    AutoViewVariableBinding[] Slot(int slot) =>
    [
        this.Variable($"booster0{slot}/key", () => At(slot)?.Icon ?? "", "Boost_Catching_Speed"),
        this.Variable($"booster0{slot}/use", () => At(slot) is { } booster ? BoosterTexts.UseOf(booster.Key) : "", "Run faster"),
        this.Variable($"booster0{slot}/time_left", () => StepWording.TimeOf(At(slot)?.RemainingTimeInSeconds ?? 0), "2 min"),
        this.Variable($"booster0{slot}/picture", () => At(slot) is { } booster ? booster.Icon : "", "PERK_Speed"),
        this.Variable($"booster0{slot}/remaining_time_factor", () => At(slot)?.RemainingTimeFactor ?? 0, 0.5f),
    ];

    /// <summary>Meanwhile one reads the news that lie there.</summary>
    protected override void Update()
    {
        // Subtracting half the screen size moves both corners into coordinates with their origin
        // in the middle of the screen, as the position of the news is compared with them.
        var (from, to) = (Element.ToCanvas(default) - ScreenLayers.Size / 2, Element.ToCanvas(Element.Size) - ScreenLayers.Size / 2);
        // The news reach from their centre by Half to each side. They cover the boosters only if
        // both overlap in width and in height; edges that merely touch don't count.
        var isCovered = UINotificationMessageView.Read is { } news && news.At.X - news.Half.X < to.X && news.At.X + news.Half.X > from.X && news.At.Y - news.Half.Y < to.Y && news.At.Y + news.Half.Y > from.Y;
        // At 5 per second a full fade takes 0.2 seconds, in unscaled time.
        Element.Opacity = Maths.Step(Element.Opacity, isCovered ? 0 : 1, FadePerSecond * Clock.UnscaledDeltaTime);
    }

    bool AreNamed()
    {
        // The card takes room like a booster: two boosters and a card make 3, and nothing is
        // named.
        if (State.ActiveBoosters.Count + (State.ActiveCard is null ? 0 : 1) > MostNamed) return false;
        // The time run so far is the duration less what is left: of 600 seconds with 575 left, 25
        // have passed, so names are still shown.
        if (State.ActiveCard is { } card && card.DurationSeconds - card.SecondsToDeactivation < SecondsNamed) return true;
        // One booster younger than 30 seconds is enough, and names then show for all, since a
        // single variable carries the answer.
        for (var i = 0; i < State.ActiveBoosters.Count; i++)
            if (State.ActiveBoosters[i].ActiveTime < SecondsNamed) return true;
        return false;
    }

    /// <summary>
    /// Slot 1 is index 0. A slot beyond the count gives null, which callers must expect.
    /// </summary>
    TimedLimitedBoosterModel? At(int slot) => State.ActiveBoosters is var active && slot <= active.Count ? active[slot - 1] : null;
}
