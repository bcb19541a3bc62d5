namespace Grellix.Game;

/// <summary>Shows all money that he has, and what it buys.</summary>
public readonly record struct OpenPurseFlow : IFlow;

public sealed class OpenPurseFlowRunner(NewButtons buttons) : IFlowRunner<OpenPurseFlow>
{
    public Task Execute(FlowContext context, OpenPurseFlow flow)
    {
        buttons.Meet(context, HudButton.Purse);
        return NavigatorRoutes.PushPurse(context.RootNavigator);
    }
}

/// <summary>First the money of the land where he is, then all other money, and last, in short, what single buildings and quests take. What belongs to one page is counted there.</summary>
public sealed record PurseWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class PurseState(CurrenciesModel currencies, QuestsModel quests, Surroundings surroundings, HeroesModel heroes, GameData gameData) : BuildState<PurseWidget>
{
    const int SuppliesPerLine = 2;
    const float Gap = 10;

    /// <summary>They stay while the page is open, or the next tap would hit another row.</summary>
    List<CurrencyModel> money = [], supplies = [];

    protected override void InitState()
    {
        using (Reactive.Untracked())
        {
            money =
            [
                .. currencies.AllValues.Where(currency => currency.IsMoney && (currency.Amount >= 1 || currency.Key is CurrencyKeys.Money or CurrencyKeys.HardCurrency || IsCountedHere(currency)))
                    .OrderByDescending(IsCountedHere).ThenByDescending(IsUsedHere).ThenBy(static currency => currency.Category),
            ];
            supplies = currencies.AllValues.FindAll(currency => currency.Amount >= 1 && (currency.IsSupply || currency.IsQuestCategory && !IsLeftOver(currency)));
        }
    }

    protected override Widget Build(BuildContext context) => new PopupWidget("POPUP_PURSE")
    {
        OnClose = Widget.OnClose,
        Content = new ColumnWidget
        {
            Children =
            [
                .. money.Select(currency => BuildRow(currency, UiConstants.Views.Currencies.CurrencyRowView)),
                .. supplies.Count > 0 ? [new VisualGroupWidget("supplies"), BuildSupplies()] : Array.Empty<Widget>(),
            ],
            Gap = Gap,
        },
    };

    GridFlowWidget BuildSupplies() =>
        new() { Children = [.. supplies.Select(currency => BuildRow(currency, UiConstants.Views.Currencies.SupplyView))], MostPerLine = SuppliesPerLine, Gap = new(0, Gap) };

    CurrencyWidget BuildRow(CurrencyModel currency, string view) => new(currency.Key, null) { Key = currency.Key, ViewReference = view, OnShowSource = Widget.OnClose };

    /// <summary>Its quest has taken all that it needed.</summary>
    bool IsLeftOver(CurrencyModel currency) => currency.Quest is { } quest && quests.TryGet(quest, out var wanted) && wanted.IsFinished;

    bool IsCountedHere(CurrencyModel currency) => currencies.LocationValues.Contains(currency) && currency.HasCounter(heroes.LocationPlayerOrNone, gameData.IsInWinter);

    bool IsUsedHere(CurrencyModel currency) => currency.Key == CurrencyKeys.HardCurrency || currency.IsTakenBy(ConstructionModel.HomeKey) || surroundings.IsPaidHere(currency.Key);
}
