namespace Grellix.Game;

/// <summary>Buttons at the edge of the screen that one meets on the way, in the order in which they come if several are due. Whoever has won cards looks for them.</summary>
public enum HudButton
{
    /// <summary>There from the first upgrades on. It only wants its name.</summary>
    Upgrades,

    Quests,

    /// <summary>The bag, which stands where the Gems will be counted. It wants its name once there is more in it than Coins.</summary>
    Purse,

    /// <summary>Behind it others lie from then on, so that the place is seen.</summary>
    More,

    Cards,
    Ranks,

    /// <summary>Somebody has written to him, and other pages speak of letters: it comes before what sells something.</summary>
    Letters,

    /// <summary>The counter of Gems, once there are enough of them for something that lasts.</summary>
    Gems,

    Shop,
    Jar,
    Plans,
}

/// <summary>Lets new buttons come one after another, however many are due.</summary>
public sealed class NewButtons(GameData gameData, GamePropertiesModel properties, StoreItemsModel items, MailsModel mails, PiggyBanksModel jars, CardsModel cards, SubscriptionsModel plans, AscendsModel ranks, LocationsModel locations, TutorialsModel tutorials, NextPurchase purchase, CurrenciesModel currencies)
{
    static readonly HudButton[] all = Enum.GetValues<HudButton>(), foldable = [HudButton.Shop, HudButton.Letters, HudButton.Cards, HudButton.Jar];

    static readonly BoolGamePropertyName[] marks = Array.ConvertAll(all, static button => (BoolGamePropertyName)$"Has_Come_{button}");

    /// <summary>What the loaded game has no records of is new to its player.</summary>
    readonly bool[] wasThere =
    [
        true, true, false,
        gameData.StoreItems.Lookup.Count > 0 && gameData.MailBox.Lookup.Count > 0,
        gameData.Cards.Lookup.Count > 0, gameData.Ascend.Lookup.Count > 0, gameData.MailBox.Lookup.Count > 0, false, gameData.StoreItems.Lookup.Count > 0, gameData.PiggyBanks.Lookup.Count > 0,
        gameData.Subscriptions.Lookup.Count > 0,
    ];

    /// <summary>When the last one came, by itself or with a page that the player has opened.</summary>
    public double LastCame { get; private set; } = double.NegativeInfinity;

    /// <summary>Those that come and go by themselves, and have come since the game was started: whether a line has said what each is.</summary>
    public Dictionary<string, bool> Met { get; } = [];

    /// <summary>The saved property that says that it has come.</summary>
    public static BoolGamePropertyName MarkOf(HudButton button) => marks[(int)button];

    public bool HasCome(HudButton button) => properties.Get(MarkOf(button));

    /// <summary>It has been named, or needs no words.</summary>
    public bool IsNamed(HudButton button) => HasCome(button) || !IsDue(button);

    /// <summary>One of those is there that can lie behind another one.</summary>
    public bool IsAnyFoldable
    {
        get
        {
            foreach (var button in foldable)
                if (HasCome(button) && IsDue(button)) return true;
            return false;
        }
    }

    /// <summary>The next one that may come. What sells something, for money of its own, waits until he has had his first card.</summary>
    public HudButton? Next
    {
        get
        {
            foreach (var button in all)
                if (!HasCome(button) && IsDue(button) && (button is not (HudButton.Shop or HudButton.Jar or HudButton.Plans) || HasCome(HudButton.Cards))) return button;
            return null;
        }
    }

    /// <summary>Whoever has seen its page knows what it is for: it comes without a word.</summary>
    public void Meet(FlowContext context, HudButton button)
    {
        if (HasCome(button) || !IsDue(button)) return;
        Come(context, button);
        LastCame = Clock.Time;
    }

    public static void Come(FlowContext context, HudButton button)
    {
        context.Execute(new SetBoolGamePropertyCommand(MarkOf(button), true));
        if (button == HudButton.Shop) context.Execute(new LayOutStoreGiftsCommand());
    }

    /// <summary>Those that the player has had before this start.</summary>
    public IEnumerable<HudButton> FindKnown() => all.Where(button => wasThere[(int)button] && (button == HudButton.More || IsDue(button))); // the others have yet to come

    /// <summary>It is of a new kind, wants time to be tried, and a line says what it is for. The others have their name beside them for a while.</summary>
    public static bool IsLesson(HudButton button) => button > HudButton.More;

    bool IsDue(HudButton button) => button switch
    {
        HudButton.Upgrades or HudButton.Quests when IsAnyFoldable => false, // whoever has come farther knows them
        HudButton.Upgrades => tutorials.CurrentTutorialUIStage >= AmplifierWorldState.StageOfUpgrades && properties.Get(GameProperties.Booleans.UpgradesButtonUnlocked),
        HudButton.Quests => tutorials.CurrentTutorialUIStage > AmplifierWorldState.StageOfUpgrades,
        HudButton.Purse => !currencies.Get(CurrencyKeys.HardCurrency).IsKnown && currencies.AllValues.Exists(static money => money is { IsMoney: true, IsKnown: true, Key: not (CurrencyKeys.Money or CurrencyKeys.HardCurrency) }),
        HudButton.Shop => properties.Get(GameProperties.Booleans.ShopIapButtonUnlocked) && items.AllValues.Exists(static item => item.IsAvailableInCategory),
        HudButton.Letters => mails.IsOpen,
        HudButton.Jar => jars.GetActivesPiggyBankModel().Count > 0,
        HudButton.Plans => plans.IsOffered,
        HudButton.More => IsAnyFoldable,
        HudButton.Ranks => locations.Main.Level >= ranks.MinLevel && (ranks.CanClaim || ranks.ClaimedCount > 0),
        HudButton.Gems => purchase.CallsToGems,
        _ => cards.AllValues.Exists(static card => card.IsUnlocked),
    };
}

public sealed class NewButtonsModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.Provides<NewButtons>();
        module.Provides<TaskPages>();
        module.Provides<WaitingRewards>();
        module.Provides<NightWork>();
        module.Provides<NextPurchase>();
    }

    public override async Task Install(Resolver resolver)
    {
        await resolver.Register<NextPurchase>().ToAsync<NextPurchase>();
        await resolver.Register<NewButtons>().ToAsync<NewButtons>();
        await resolver.Register<TaskPages>().ToAsync<TaskPages>();
        await resolver.Register<WaitingRewards>().ToAsync<WaitingRewards>();
        await resolver.Register<NightWork>().ToAsync<NightWork>();
    }
}

/// <summary>Lets the next new button come.</summary>
/// <param name="OnlyFirst">Those that follow the tutorial. The others wait for a longer pause.</param>
public readonly record struct NewButtonFlow(bool OnlyFirst = false) : IFlow;

public sealed class NewButtonFlowRunner(NewButtons buttons, World world) : IFlowRunner<NewButtonFlow>
{
    /// <summary>By then the one before is no news any more, and may go behind "More".</summary>
    const double SecondsAlone = 60;

    /// <summary>Behind these lies a whole page: until then the one before has been tried.</summary>
    const double SecondsBeforePage = 180;

    public Task Execute(FlowContext context, NewButtonFlow flow)
    {
        if (buttons.Next is not { } next) return Task.CompletedTask;
        var moment = world.System<RightMomentSystem>();
        if (next > HudButton.Cards && !moment.IsAtHome)
        {
            if (buttons.IsNamed(HudButton.Gems)) return Task.CompletedTask;
            next = HudButton.Gems; // what they buy is good in every land
        }

        if (flow.OnlyFirst && next >= HudButton.More) return Task.CompletedTask;
        var isLesson = NewButtons.IsLesson(next);
        if (Clock.Time < buttons.LastCame + SecondsBefore(next) || (isLesson && !moment.MayTeach(next.ToString())) || (next == HudButton.Gems && (moment.IsOut || moment.IsBusy))) return Task.CompletedTask;
        buttons.Meet(context, next);
        if (!isLesson)
        {
            if (next != HudButton.More) HudNews.Name(next);
            return Task.CompletedTask;
        }

        moment.Taught(next.ToString());
        world.PublishNextFrame(new UINotificationMessageEventData($"NEW_BUTTON_{next}"));
        HudNews.Tell(next.ToString());
        moment.Introduced();
        return Task.CompletedTask;
    }

    static double SecondsBefore(HudButton next) => next is HudButton.Quests or HudButton.Gems ? SecondsBeforePage : NewButtons.IsLesson(next) ? 0 : SecondsAlone;
}

static class NewButtonExtensions
{
    /// <summary>A button that stands alone, as in tests, needn't wait.</summary>
    public static bool HasCome(this BuildContext context, HudButton button) => context.Find<IMainMenuContainerState>()?.NewButtons.HasCome(button) != false;

    /// <summary>The same of one that whoever has come farther has always had.</summary>
    public static bool IsNamed(this BuildContext context, HudButton button) => context.Find<IMainMenuContainerState>()?.NewButtons.IsNamed(button) != false;

    /// <summary>Whether the buttons that lie behind another one are seen.</summary>
    public static bool IsUnfolded(this BuildContext context) => context.Find<IMainMenuContainerState>()?.IsUnfolded != false;
}
