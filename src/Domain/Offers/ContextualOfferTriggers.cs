namespace Grellix.Domain;

// What happens in play, as offers hear of it.

/// <summary>Somebody has caught or found so much of a currency.</summary>
public readonly record struct CollectResourceCommand(string CurrencyKey, BigDouble Amount) : ICommand;

/// <param name="Exp">All that there is for the next level.</param>
public readonly record struct ExpGainedTriggerCommand(float Exp) : ICommand;

/// <param name="Key">The unit that has killed the player's creature.</param>
public readonly record struct KilledByUnitTriggerCommand(string Key) : ICommand;

public readonly record struct LevelUpTriggerCommand : ICommand;

public readonly record struct OnPopupClosedTriggerCommand(string PopupKey) : ICommand;

public readonly record struct InterstitialTriggerCommand : ICommand;

/// <summary>The player's creature has died and is back.</summary>
public readonly record struct DeathTriggerCommand : ICommand;

/// <summary>The time has come for an offer with times of its own.</summary>
public readonly record struct StartDateTimeOfferCommand(string OfferKey) : ICommand;

/// <summary>The last step of an event's begin.</summary>
public readonly record struct TriggerEventOffersCommand(string EventKey) : IEventStep;

public sealed class OfferTriggersHandler(ContextualOffersModel offers) :
    ICommandHandler<CollectResourceCommand>,
    ICommandHandler<ExpGainedTriggerCommand>,
    ICommandHandler<KilledByUnitTriggerCommand>,
    ICommandHandler<LevelUpTriggerCommand>,
    ICommandHandler<OnPopupClosedTriggerCommand>,
    ICommandHandler<InterstitialTriggerCommand>,
    ICommandHandler<DeathTriggerCommand>,
    ICommandHandler<StartDateTimeOfferCommand>,
    ICommandHandler<TriggerEventOffersCommand>
{
    public void Execute(CommandContext context, CollectResourceCommand command) => offers.TriggerResourceCollected(command.CurrencyKey, command.Amount);

    public void Execute(CommandContext context, ExpGainedTriggerCommand command) => offers.TriggerExpGained(command.Exp);

    public void Execute(CommandContext context, KilledByUnitTriggerCommand command) => offers.TriggerKilledBy(command.Key);

    public void Execute(CommandContext context, LevelUpTriggerCommand command) => offers.TriggerLevelUp();

    public void Execute(CommandContext context, OnPopupClosedTriggerCommand command) => offers.TriggerOnPopupClosed(command.PopupKey);

    public void Execute(CommandContext context, InterstitialTriggerCommand command) => offers.TriggerInterstitial();

    public void Execute(CommandContext context, DeathTriggerCommand command) => offers.TriggerDeath();

    public void Execute(CommandContext context, StartDateTimeOfferCommand command) => offers.TriggerDateTime(command.OfferKey);

    public void Execute(CommandContext context, TriggerEventOffersCommand command) => offers.TriggerTimedEventStarted(command.EventKey);
}
