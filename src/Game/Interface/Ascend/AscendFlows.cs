/*
 * Runs the ranks outside their own page: opening it, explaining it, unlocking the ranks and paying
 * rewards. CheckAscendUpdateFlow unlocks when the main location's level is high enough, and on
 * later runs claims what is due. Unlocking sets RanksUnexplained, which OpenAscendPopupFlow reads
 * and clears when the player first comes. The last rank shown is saved apart from the claims, so a
 * claimed rank that was not shown can still be found.
 */
namespace Grellix.Game;

/// <summary>Opens the ranks. The first time it says what they are, but to nobody who has Laurels already.</summary>
public readonly record struct OpenAscendPopupFlow : IFlow;

public sealed class OpenAscendPopupFlowRunner(AscendsModel ascends, AscendTiersModel tiers, GamePropertiesModel properties, World world) : IFlowRunner<OpenAscendPopupFlow>
{
    public async Task Execute(FlowContext context, OpenAscendPopupFlow flow)
    {
        if (!ascends.AscendUnlocked) await context.InitiateFlow(new CheckAscendUpdateFlow()); // he was quicker than that
        if (properties.Get(GameProperties.Booleans.RanksUnexplained))
        {
            // The flag is cleared below whether or not the popup was shown, so this question comes
            // up once per unlocking.
            if (tiers.SeenLaurels == BigDouble.Zero) await NavigatorRoutes.PushAscendUnlockedPopup(context.RootNavigator);
            context.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.RanksUnexplained, false));
            NewButtons.Come(context, HudButton.Ranks); // he needs no word about it any more
            world.System<RightMomentSystem>().Met();
        }

        if (!properties.Get(GameProperties.Booleans.RanksSeen)) context.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.RanksSeen, true));
        await NavigatorRoutes.PushAscendPopupScreen(context.RootNavigator);
    }
}

/// <summary>Explains how one rises.</summary>
public readonly record struct OpenAscendInfoPopupFlow : IFlow;

public sealed class OpenAscendInfoPopupFlowRunner : IFlowRunner<OpenAscendInfoPopupFlow>
{
    public Task Execute(FlowContext context, OpenAscendInfoPopupFlow flow) => NavigatorRoutes.PushAscendInfoPopup(context.RootNavigator);
}

/// <summary>Begins the ranks, pays each reward that the Laurels have reached, and shows each new rank.</summary>
public readonly record struct CheckAscendUpdateFlow : IFlow;

public sealed class CheckAscendUpdateFlowRunner(
    AscendsModel ascends, AscendTiersModel tiers, GameData gameData, LocationsModel locations, LookupCollection<AscendTableDef> table, World world, CurrenciesModel currencies,
    RightMomentSystem moment)
    : IFlowRunner<CheckAscendUpdateFlow>
{
    public Task Execute(FlowContext context, CheckAscendUpdateFlow flow)
    {
        if (!ascends.AscendUnlocked)
        {
            if (locations.Main.Level >= ascends.MinLevel) Unlock(context);
            return Task.CompletedTask;
        }

        var navigator = context.RootNavigator;
        // With only the root page open, the moment has to allow it; with two pages, the upper one
        // must be the ranks. Anything else, such as a popup over the ranks (three pages), leaves
        // the rewards claimable for a later check.
        if (!(navigator.Count == 1 ? moment.HasPause || moment.MayShow : navigator.Count == 2 && NavigatorRoutes.IsAscendScreen(navigator.Top))) return Task.CompletedTask;
        return tiers.Claimable.Count > 0 || UnseenRank is not null ? Pay(context) : Task.CompletedTask;
    }

    /// <summary>
    /// With 2 saved as the last rank seen, a claimed row of tier 3 is returned; once 3 is saved,
    /// the answer is null.
    /// </summary>
    AscendTierModel? UnseenRank => tiers.GetLastAscendClaimed() is { } row && row.Tier > gameData.LastAscendTierClaimed.Value ? row : null;

    /// <summary>From now on all counts, whenever he looks there for the first time.</summary>
    void Unlock(FlowContext context)
    {
        var level = locations.Main.Level;
        // Takes the first row that reaches his level, so the table must be sorted by rising level
        // and must not be empty. With rows at 10, 20 and 30, level 15 starts at the row of 20, and
        // level 35 at that of 30.
        var row = table.Items.FirstOrDefault(row => row.Level >= level) ?? table.Items.MaxBy(static row => row.Level)!;
        context.Execute(new AscendUnlockCommand(row.Tier));
        context.Execute(new SetBoolGamePropertyCommand(GameProperties.Booleans.RanksUnexplained, true));
    }

    /// <summary>The rank is seen before its reward opens.</summary>
    async Task Pay(FlowContext context)
    {
        foreach (var row in tiers.Claimable)
        {
            // The claim comes before any popup, so the reward does not depend on the player seeing
            // it through.
            context.Execute(new AscendTierClaimRewardCommand(row));
            var isNewRank = tiers.IsLastTierModel(row);
            if (isNewRank) await ShowRank(context, row);
            await context.InitiateFlow(new DropOpeningFlow());
            if (isNewRank) FlightHome.Start(world, currencies, row.Paid!);
        }

        // Catches a rank that was claimed earlier but whose popup never got as far as being saved.
        // After a normal loop ShowRank has saved it already.
        if (UnseenRank is { } missed) await ShowRank(context, missed);
    }

    static async Task ShowRank(FlowContext context, AscendTierModel row)
    {
        await NavigatorRoutes.PushAscendRankUpPopup(context.RootNavigator, row);
        // Saved only after the wait for the popup, so that a rank whose showing was cut off does
        // not count as seen.
        context.Execute(new SaveLastAscendRankClaimedCommand(row));
    }
}
