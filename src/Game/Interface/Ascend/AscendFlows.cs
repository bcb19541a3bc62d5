namespace Grellix.Game;

public readonly record struct OpenAscendPopupFlow : IFlow;

public sealed class OpenAscendPopupFlowRunner : IFlowRunner<OpenAscendPopupFlow>
{
    public Task Execute(FlowContext context, OpenAscendPopupFlow flow) => NavigatorRoutes.PushAscendPopupScreen(context.RootNavigator);
}

/// <summary>Explains how one rises.</summary>
public readonly record struct OpenAscendInfoPopupFlow : IFlow;

public sealed class OpenAscendInfoPopupFlowRunner : IFlowRunner<OpenAscendInfoPopupFlow>
{
    public Task Execute(FlowContext context, OpenAscendInfoPopupFlow flow) => NavigatorRoutes.PushAscendInfoPopup(context.RootNavigator);
}

/// <summary>Pays each reward that the Laurels have reached, and shows each new rank.</summary>
/// <param name="IsAsked">The player wants the ranks to begin.</param>
public readonly record struct CheckAscendUpdateFlow(bool IsAsked = false) : IFlow;

public sealed class CheckAscendUpdateFlowRunner(
    AscendsModel ascends, AscendTiersModel tiers, GameData gameData, LocationsModel locations, LookupCollection<AscendTableDef> table, World world, CurrenciesModel currencies,
    RightMomentSystem moment)
    : IFlowRunner<CheckAscendUpdateFlow>
{
    public Task Execute(FlowContext context, CheckAscendUpdateFlow flow)
    {
        if (!ascends.AscendUnlocked) return flow.IsAsked ? Unlock(context) : Task.CompletedTask;
        var navigator = context.RootNavigator;
        if (!(navigator.Count == 1 ? moment.HasPause : navigator.Count == 2 && NavigatorRoutes.IsAscendScreen(navigator.Top))) return Task.CompletedTask;
        return tiers.Claimable.Count > 0 || UnseenRank is not null ? Pay(context) : Task.CompletedTask;
    }

    AscendTierModel? UnseenRank => tiers.GetLastAscendClaimed() is { } row && row.Tier > gameData.LastAscendTierClaimed.Value ? row : null;

    async Task Unlock(FlowContext context)
    {
        await NavigatorRoutes.PushAscendUnlockedPopup(context.RootNavigator);
        var level = locations.Main.Level;
        var row = table.Items.FirstOrDefault(row => row.Level >= level) ?? table.Items.MaxBy(static row => row.Level)!;
        context.Execute(new AscendUnlockCommand(row.Tier));
        await context.InitiateFlow(new OpenAscendPopupFlow()); // that is what he has tapped for
    }

    /// <summary>The rank is seen before its reward opens.</summary>
    async Task Pay(FlowContext context)
    {
        foreach (var row in tiers.Claimable)
        {
            context.Execute(new AscendTierClaimRewardCommand(row));
            var isNewRank = tiers.IsLastTierModel(row);
            if (isNewRank) await ShowRank(context, row);
            await context.InitiateFlow(new DropOpeningFlow());
            if (isNewRank) FlightHome.Start(world, currencies, row.Paid!);
        }

        if (UnseenRank is { } missed) await ShowRank(context, missed);
    }

    static async Task ShowRank(FlowContext context, AscendTierModel row)
    {
        await NavigatorRoutes.PushAscendRankUpPopup(context.RootNavigator, row);
        context.Execute(new SaveLastAscendRankClaimedCommand(row));
    }
}
