namespace Grellix.Game;

/// <summary>Shows all that he has, and what it buys.</summary>
public readonly record struct OpenPurseFlow : IFlow;

public sealed class OpenPurseFlowRunner : IFlowRunner<OpenPurseFlow>
{
    public Task Execute(FlowContext context, OpenPurseFlow flow) => NavigatorRoutes.PushPurse(context.RootNavigator);
}

/// <summary>First what is of use in the land where he is, then all else.</summary>
public sealed record PurseWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class PurseState(
    CurrenciesModel currencies, QuestsModel quests, TimedEventsModel events, TimedEventProgressionsModel tracks, GuidanceModel guidance, HeroesModel heroes, NewButtons buttons, GameData gameData)
    : BuildState<PurseWidget>
{
    const int MostAtOnce = 10;
    const float Gap = 10;

    /// <summary>They stay while the page is open, or the next tap would hit another row.</summary>
    List<CurrencyModel> here = [], elsewhere = [];

    protected override void InitState()
    {
        using (Reactive.Untracked())
        {
            var owned = currencies.AllValues.FindAll(currency => currency.Amount >= 1 ? !IsLeftOver(currency) : currency.Key is CurrencyKeys.Money or CurrencyKeys.HardCurrency || IsCountedHere(currency));
            here = [.. owned.Where(IsUsedHere).OrderBy(static currency => currency.Category)];
            elsewhere = [.. owned.Except(here)];
        }
    }

    protected override Widget Build(BuildContext context)
    {
        Widget[] rows =
        [
            .. here.Select(BuildRow),
            .. elsewhere.Count > 0 ? [new VisualGroupWidget("elsewhere")] : Array.Empty<Widget>(),
            .. elsewhere.Select(BuildRow),
            .. buttons.HasCome(HudButton.Shop) ? [new VisualGroupWidget("marbles") { View = UiConstants.Views.Currencies.PocketMoneyRow }] : Array.Empty<Widget>(),
        ];
        return new PopupWidget("POPUP_PURSE")
        {
            OnClose = Widget.OnClose,
            Content = rows.Length <= MostAtOnce ? new ColumnWidget { Children = rows, Gap = Gap } : new ScrollListWidget { Children = rows, Gap = Gap, CrossAlignment = Alignment.Center },
        };
    }

    CurrencyWidget BuildRow(CurrencyModel currency) =>
        new(currency.Key, null) { Key = currency.Key, ViewReference = UiConstants.Views.Currencies.CurrencyRowView, OnShowSource = Widget.OnClose };

    /// <summary>Its quest has taken all that it needed, or its feast is over: the next one begins with none.</summary>
    bool IsLeftOver(CurrencyModel currency) => currency.Quest is { } quest && quests.TryGet(quest, out var wanted) && wanted.IsFinished
        || tracks.Values.Exists(track => track.TargetCurrency == currency.Key && !events.Get(track.EventKey).IsActive);

    bool IsCountedHere(CurrencyModel currency) => currencies.LocationValues.Contains(currency) && currency.HasCounter(heroes.LocationPlayerOrNone, gameData.IsInWinter);

    /// <summary>Money is of use where it is earned, what has a building only there, and all else everywhere.</summary>
    bool IsUsedHere(CurrencyModel currency) => currency.Building is not null ? currency.IsTakenBy(ConstructionModel.HomeKey) || guidance.IsTakenHere(currency)
        : currency.IsQuestCategory ? currencies.LocationValues.Contains(currency)
        : !currency.IsMoney() || currency.Category == CurrencyCategory.TreasureKey || currency.Key is CurrencyKeys.HardCurrency
        || IsCountedHere(currency) || guidance.IsPaidHere(currency.Key);
}
