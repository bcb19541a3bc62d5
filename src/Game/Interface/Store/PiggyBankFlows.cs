namespace Grellix.Game;

/// <summary>Shows a jar, until its page is closed.</summary>
public readonly record struct OpenPiggyBankPopupFlow(string EventKey) : IFlow;

/// <summary>Explains a jar.</summary>
public readonly record struct OpenPiggyBankInfoPopupFlow(string EventKey) : IFlow;

/// <summary>Opens a jar once ever, when there is enough in it to be bought. Later its button tells.</summary>
public readonly record struct PiggyBankFlow : IFlow;

/// <summary>How the page of a jar was left. Nobody asks.</summary>
public enum PiggyBankPopupWindowResult
{
    Close = 0,
    Buy = 1,
    Info = 2,
}

public enum PiggyBankInfoPopupWindowResult
{
    Close = 0,
}

public sealed class OpenPiggyBankPopupFlowRunner(PiggyBanksModel banks, NewButtons buttons, World world) : IFlowRunner<OpenPiggyBankPopupFlow>
{
    public async Task Execute(FlowContext context, OpenPiggyBankPopupFlow flow)
    {
        var (bank, moment) = (banks.Get(flow.EventKey), world.System<RightMomentSystem>());
        if (bank is { IsAnyAchievementReached: true, IsExplained: false }) context.Execute(new ExplainPiggyBankCommand(bank.Key));
        moment.Offered();
        buttons.Meet(context, HudButton.Jar);

        // Its way to the shop and what is bought run beside this flow.
        using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushPiggyBankPopup(context.RootNavigator, bank.Key);
        moment.Offered();
    }
}

public sealed class OpenPiggyBankInfoPopupFlowRunner : IFlowRunner<OpenPiggyBankInfoPopupFlow>
{
    public async Task Execute(FlowContext context, OpenPiggyBankInfoPopupFlow flow)
    {
        using (context.AllowFlowInterruption(this)) await NavigatorRoutes.PushPiggyBankInfoPopup(context.RootNavigator, flow.EventKey);
    }
}

public sealed class PiggyBankFlowRunner(PiggyBanksModel banks, IStore store, StoreItemsModel items, World world) : IFlowRunner<PiggyBankFlow>
{
    public Task Execute(FlowContext context, PiggyBankFlow flow)
    {
        foreach (var bank in banks.GetActivesPiggyBankModel())
            if (bank is { IsAnyAchievementReached: true, OpenAtTheBeginning: false, IsExplained: false } && store.IsWithinReach(bank.StoreItemKey)
                && !items.CurrenciesOf(world.System<RightMomentSystem>().Bought).Contains(bank.CurrencyOutputKey)) return PopUp(context, bank);
        return Task.CompletedTask;
    }

    static async Task PopUp(FlowContext context, PiggyBankModel bank)
    {
        bank.SetOpenAtTheBeginning(true);
        bank.SetAutoOpen(true);
        try
        {
            await context.InitiateFlow(new OpenPiggyBankPopupFlow(bank.Key));
        }
        finally
        {
            bank.SetAutoOpen(false);
        }
    }
}
