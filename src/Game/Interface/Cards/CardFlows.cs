namespace Grellix.Game;

/// <summary>Shows all cards.</summary>
public readonly record struct OpenCardsMenuFlow : IFlow;

public sealed class OpenCardsMenuFlowRunner : IFlowRunner<OpenCardsMenuFlow>
{
    public Task Execute(FlowContext context, OpenCardsMenuFlow flow) => NavigatorRoutes.PushCardsMenu(context.RootNavigator);
}

/// <summary>Shows one card, and sells its next level.</summary>
public readonly record struct OpenCardItemMenuFlow(string CardKey) : IFlow;

public sealed class OpenCardItemMenuFlowRunner : IFlowRunner<OpenCardItemMenuFlow>
{
    public Task Execute(FlowContext context, OpenCardItemMenuFlow flow) => NavigatorRoutes.PushCardsItemMenu(context.RootNavigator, flow.CardKey);
}

/// <summary>Switches off the timed cards whose time is up.</summary>
public readonly record struct TimedCardExpirationCheckFlow : IFlow;

public sealed class TimedCardExpirationCheckFlowRunner(TimedCardsModel cards, World world) : IFlowRunner<TimedCardExpirationCheckFlow>
{
    public Task Execute(FlowContext context, TimedCardExpirationCheckFlow flow)
    {
        foreach (var card in cards.AllValues)
        {
            if (!card.IsActiveButExpired) continue;
            context.Execute(new TimedCardDeactivateCommand(card.Key));
            if (world.System<CalmSystem>().HasArrived) BoosterTexts.AnnounceEnd(world, card.Key); // what ended while he was away is no news
        }

        return Task.CompletedTask;
    }
}
