namespace Grellix.Game;

/// <summary>Draws new parts of a computer and shows how they come.</summary>
/// <param name="ItemKeys">Their slots, in the order in which they are shown.</param>
/// <param name="PriceAmount">Nothing: it is free.</param>
/// <param name="PriceCurrency">Of the price, if there is one.</param>
public readonly record struct RollComputerItemsFlow(List<string> ItemKeys, BigDouble PriceAmount, string PriceCurrency) : IFlow;

/// <summary>Asks, and throws the new parts away.</summary>
public readonly record struct KeepOldComputerItemsFlow(string ConstructionKey) : IFlow;

/// <summary>Puts the new parts into the computer, and asks first if old ones are lost with it.</summary>
public readonly record struct TakeNewComputerItemsFlow(string ConstructionKey) : IFlow;

public sealed class RollComputerItemsFlowRunner(ComputerItemsModel computerItems, CurrenciesModel currencies, ISoundEffectService sounds) : IFlowRunner<RollComputerItemsFlow>
{
    const int ANIMATION_ITERATION = 2;
    const float ANIMATION_DURATION = 2.2f, ANIMATION_DELAY_BETWEEN_MODULE = 0.7f;

    /// <summary>Whoever draws once more has seen how it turns.</summary>
    const float PaceOfMore = 0.35f;

    static readonly int rarities = RollComputerItemsCommandHandler.Probabilities.Length;

    public async Task Execute(FlowContext context, RollComputerItemsFlow flow)
    {
        if (flow.PriceAmount != BigDouble.Zero && !currencies.Get(flow.PriceCurrency).IsEnoughWithAutoCollect(flow.PriceAmount)) throw new InvalidOperationException("No enough currency");
        var items = flow.ItemKeys.ConvertAll(computerItems.Get);
        var pace = items.TrueForAll(static item => item.HasNew) ? PaceOfMore : 1;
        try
        {
            foreach (var item in items)
            {
                item.Step = 0;
                item.Prev = item.Current = (ComputerItemRarity)item.NewRarity;
                item.AnimationTime = 0;
                item.IsRolling = item.IsRollingAnimation = true; // a card has no name before its reel has stopped
            }

            context.Execute(new RollComputerItemsCommand(flow.ItemKeys, flow.PriceAmount, flow.PriceCurrency));
            await Task.WhenAll(items.Select((item, index) => SpinRoulette(item, index * ANIMATION_DELAY_BETWEEN_MODULE * pace, ANIMATION_DURATION * pace)));
            await Pause(pace);
        }
        finally
        {
            foreach (var item in items) item.IsRolling = item.IsRollingAnimation = false;
        }
    }

    /// <summary>Some rounds through all rarities, slower and slower, to the one that was drawn.</summary>
    async Task SpinRoulette(ComputerItemModel item, float delay, float seconds)
    {
        await Pause(delay);
        var last = rarities * ANIMATION_ITERATION + item.NewRarity;
        var waits = SlowingWheel.CalculateTimeValues(seconds, last);
        for (var step = 0; step < last; step++)
        {
            item.AnimationTime = waits[step];
            item.Prev = (ComputerItemRarity)(step % rarities);
            item.Current = (ComputerItemRarity)((step + 1) % rarities);
            item.Step = 1 - item.Step;
            sounds.PlayOneShot(SoundKeys.WheelStep);
            await Pause(waits[step]);
        }

        item.Prev = item.Current = (ComputerItemRarity)item.NewRarity;
        item.IsRollingAnimation = false;
        sounds.PlayOneShot(SoundKeys.RadioPart);
    }

    /// <summary>Whoever has tapped for the next draw waits for nothing more.</summary>
    static ValueTask Pause(float seconds)
    {
        var end = Clock.Time + seconds;
        return Wait.Until(() => Clock.Time >= end || App.Current.IsTapWaiting);
    }
}

public sealed class ChooseComputerItemsFlowRunner(ComputerItemsModel computerItems) : IFlowRunner<KeepOldComputerItemsFlow>, IFlowRunner<TakeNewComputerItemsFlow>
{
    public async Task Execute(FlowContext context, KeepOldComputerItemsFlow flow)
    {
        if (await Ask(context, UiConstants.Alert.KEEP_OLD_COMPUTER)) context.Execute(new ResetNewComputerCommand(flow.ConstructionKey));
    }

    public async Task Execute(FlowContext context, TakeNewComputerItemsFlow flow)
    {
        var hasOldParts = computerItems.GetByConstruction(flow.ConstructionKey).Exists(static item => item.Lvl > 0);
        if (!hasOldParts || await Ask(context, UiConstants.Alert.TAKE_NEW_COMPUTER)) context.Execute(new TakeNewComputerCommand(flow.ConstructionKey));
    }

    static Task<bool> Ask(FlowContext context, string question) => NavigatorRoutes.Alert(context.RootNavigator, AlertDialogWidget.YesNo(question));
}

static partial class SoundKeys
{
    public const string RadioPart = "RadioPart";
}

public static partial class UiConstants
{
    public static partial class Alert
    {
        public const string KEEP_OLD_COMPUTER = "KEEP_OLD_COMPUTER";
        public const string TAKE_NEW_COMPUTER = "TAKE_NEW_COMPUTER";
    }
}
