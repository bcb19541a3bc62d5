using System.Numerics;

namespace Grellix.Game;

/// <summary>What the player owns of each currency that something at a construction costs.</summary>
public sealed record ConstructionCurrenciesHeaderWidget(string ConstructionKey) : Widget
{
    /// <summary>Just these, in this order. None: all that it takes.</summary>
    public IReadOnlyList<string>? Currencies { get; init; }
}

public sealed class ConstructionCurrenciesHeaderState : BuildState<ConstructionCurrenciesHeaderWidget>
{
    const float LineLength = 880;

    /// <summary>More leave no room for the buttons that sell them.</summary>
    const int MostWithButton = 2;

    /// <summary>More fit side by side only if they are narrow.</summary>
    const int MostWide = 3, MostNarrow = 4, MostSlim = 5;

    readonly Computed<List<string>> usedCurrencyKeys;

    /// <summary>What the rows cost when the page opens. Each counter keeps its place there, also when nothing takes that money any more.</summary>
    List<string>? counted;

    public ConstructionCurrenciesHeaderState(
        UpgradesModel upgrades, UpgradeConstructionsModel constructions, ComputerItemsModel computerItems, CurrenciesModel currencies, HeroesModel heroes, LocationsModel locations, GameData gameData, BiomsModel bioms) =>
        usedCurrencyKeys = new Computed<List<string>>(Lifetime, () =>
        {
            if (Widget.Currencies is { } chosen) return [.. chosen];
            var key = Widget.ConstructionKey;
            var price = constructions.Get(key) is { UpgradeAvailability.Type: not UpgradeAvailabilityType.AtMaxLvl } building ? building.UpgradePrices.Keys.ToList() : [];
            if (counted is not null) return counted = [.. price.Except(counted), .. counted];
            using var untracked = Reactive.Untracked();
            var player = heroes.LocationPlayerOrNone;
            var ownMoney = key == locations.Current.HomeConstruction ? currencies.MoneyOf(player?.BiomKey) : null;
            var used = upgrades.GetUpgradesByConstruction(key).Where(static upgrade => upgrade.IsUnlocked).SelectMany(static upgrade => upgrade.UpgradePrices.Keys)
                .Concat(price)
                .Concat(computerItems.GetByConstruction(key).Select(static item => item.PriceCurrency))
                .Concat(ownMoney is null ? [] : [ownMoney.Key]) // in Underroot he saves that up
                .ToHashSet();
            return counted = [.. currencies.AllValues.Where(currency => used.Contains(currency.Key)).OrderBy(currency => currency.PlaceAtTop(player, gameData.IsInWinter, bioms)).Select(static currency => currency.Key)];
        });

    public List<string> UsedCurrencyKeys => usedCurrencyKeys.Value;

    protected override Widget Build(BuildContext context)
    {
        var isNarrow = UsedCurrencyKeys.Count > MostWide;
        var view = UsedCurrencyKeys.Count > MostNarrow ? UiConstants.Views.Currencies.CurrencySlimView : isNarrow ? UiConstants.Views.Currencies.CurrencyNarrowView : UiConstants.Views.Currencies.CurrencyView;
        return new GridFlowWidget
        {
            Children = [.. UsedCurrencyKeys.Select(currency => new CurrencyWidget(currency, null) { Key = currency, WithAddButton = UsedCurrencyKeys.Count <= MostWithButton, ViewReference = view, WithLoad = true })],
            CrossAlignment = Alignment.End,
            CrossSize = AxisSize.Greatest,
            MostLineLength = LineLength,
            MostPerLine = UsedCurrencyKeys.Count > MostSlim ? (UsedCurrencyKeys.Count + 1) / 2 : MostSlim, // none stands alone below the others
            Gap = new Vector2(isNarrow ? 10 : 16, 12),
        };
    }
}
