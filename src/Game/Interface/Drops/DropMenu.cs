using System.Numerics;

namespace Grellix.Game;

/// <summary>All that is in a queued reward, and the button that collects it. Some collect themselves.</summary>
public sealed record DropMenuWidget(string DropGuid) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class DropMenuState(GameData data, World world, CurrenciesModel currencies, HeroesModel heroes, HeroSkinsModel skins, CardsModel cards, ConstructionsModel constructions, NewButtons buttons) : BuildState<DropMenuWidget>
{
    const int MostPerRow = 3, MostWithoutScrolling = 9, MostBelowGreeting = 6;
    const float SecondsToWalkOn = 1;
    const float SecondsBetweenItems = 0.1f, SecondsBetweenCards = 0.3f, LongestDelay = 0.9f, SecondsToSeeChosen = 1.3f, HeightOfLater = 136, GapOfButtons = 24;

    /// <summary>With or without one the button below is at the same place.</summary>
    const float HeightWithHeader = 1190;

    /// <summary>To see what he has claimed, and for each part of it.</summary>
    const float SecondsToSeeCostume = 0.5f, SecondsToSeeChest = 1.5f, SecondsToSee = 4, SecondsForEach = 0.5f, MostSecondsToSee = 7;

    /// <summary>No card lies face down any more.</summary>
    readonly Atom<bool> areTurned = new(true);

    /// <summary>Whether to wear a costume he is asked once he has seen it: a tap with which he ends a film would answer.</summary>
    readonly Atom<bool> isAsked = new(true);

    string? sourceName, sourceKey;
    bool isSeen, opensByItself, isCollected;
    AutoCollect autoCollect;
    Widget[] items = [];
    string[] clothes = [];

    /// <summary>With these scraps its first level costs nothing.</summary>
    string? readyCard;

    /// <summary>Others can get a level, too. One tap raises all that cost nothing.</summary>
    bool hasSeveralReady;

    /// <summary>When the reward is collected without its button.</summary>
    enum AutoCollect
    {
        Never,

        /// <summary>He has just chosen or claimed it: one tap was enough, and there is no button.</summary>
        SoonAfterChoice,

        /// <summary>It answers his tap, and he has had time to see it.</summary>
        OnceSeen,

        /// <summary>He was on his way when it came.</summary>
        WhenWalkingOn,
    }

    public List<Drop> Drops { get; private set; } = [];

    public void Collect()
    {
        if (isCollected) return;
        Take();
        if (Array.Find(clothes, key => !RewardUses.ChangeBy(skins.Get(key), skins).IsBetterLeft) is not { } first) return;
        var isMissing = constructions.TryGet("hero_skins", out var wardrobe) && wardrobe is { Lvl: 0, CanBuild: true } && wardrobe.Location == heroes.LocationPlayer.Def.location;
        world.PublishNextFrame(isMissing ? new UINotificationMessageEventData(UiConstants.Messages.WARDROBE_MISSING)
            : new UINotificationMessageEventData(UiConstants.Messages.COSTUME_KEPT, LocalizationService.Localize($"HERO_SKIN_{first}")));
    }

    void Take()
    {
        isCollected = true;
        Widget.OnClose?.Invoke();
        if (autoCollect != AutoCollect.SoonAfterChoice && !DropSources.IsGreeting(sourceName)) world.System<CalmSystem>().Answer(); // the place may show what he has
        world.System<RightMomentSystem>().Rewarded();
        world.Execute(new OpenDropCommand(Widget.DropGuid));
        FlightHome.Start(world, currencies, Drops);
    }

    /// <summary>That needs no wardrobe.</summary>
    void PutOn()
    {
        if (isCollected) return;
        Take();
        foreach (var skin in clothes) world.Execute(new HeroSkinActivationCommand(skin, heroes.LocationPlayer.Guid));
        world.PublishNextFrame(new SkinChangeEvent());
    }

    void ShowCrabs()
    {
        if (isCollected) return;
        Collect();
        var hut = constructions.Get(NightWork.Family);
        world.System<PlayerNavAidSystem>().LeadOnTo(new(hut.Pos, hut.Radius, hut.Key, Location: hut.Location));
    }

    void UseCard()
    {
        if (isCollected) return;
        Collect();
        buttons.Meet(App.Current.FlowContext, HudButton.Cards); // he knows what they are, and finds them again
        world.System<RightMomentSystem>().Met();
        if (hasSeveralReady)
        {
            var free = cards.AllValues.FindAll(static card => card is { IsFree: true, IsFinished: false });
            foreach (var card in free) world.RaiseCard(card.Key);
            NavigatorRoutes.PushCardsMenu(App.Current.FlowContext.RootNavigator, free).Forget(); // there one tap raises those that cost something
            return;
        }

        var isFree = cards.Get(readyCard!).IsFree;
        if (isFree) world.RaiseCard(readyCard!);
        NavigatorRoutes.PushCardsItemMenu(App.Current.FlowContext.RootNavigator, readyCard!, isRaised: isFree).Forget();
    }

    /// <summary>There it waits for a tap: one that comes too late would hit what lies below.</summary>
    static bool IsOverPage => App.Current.Navigator is { Count: > 2 };

    bool IsReady(Drop drop) => drop.ItemTypeIs("card") && cards.TryGet(drop.ItemKey, out var card) && card.Level == 0 && card.CurrentParts + drop.IntAmount >= card.LevelParts;

    protected override void InitState()
    {
        if (!data.Drops.Contains(Widget.DropGuid))
        {
            Widget.OnClose?.Invoke();
            return;
        }

        var queued = data.Drops.Get(Widget.DropGuid);
        Log.Information($"Drop source name: {queued.SourceName}");
        (sourceName, sourceKey, isSeen, opensByItself) = (queued.SourceName, queued.SourceKey, queued.ScreenType != ScreenType.DailyMissions, queued.OpensByItself);
        var parts = DropUtils.GetAllDrops(queued.Drop).GroupBy(static drop => (drop.GetItemType(), drop.ItemKey, drop.AmountType)).Select(static same => same.Aggregate(Drop.MergedAmount)).ToList();
        var costume = parts.Count > MostPerRow ? 3 : 0; // what it does is said below it, where another row would hide that
        Drops = [.. parts.OrderBy(drop => drop.ItemTypeIs("hero_skin") ? costume : drop.ItemTypeIs("currency") ? 2 : 1)]; // as the line has named them
        var hasCards = Drops.Exists(static drop => drop.ItemTypeIs("card"));
        var delay = hasCards ? SecondsBetweenCards : SecondsBetweenItems;
        items = [.. Drops.Select((drop, i) => new DropWidget(drop)
        {
            Key = i,
            ActivationTime = Clock.UnscaledTime + Math.Min(delay * (i + 1), LongestDelay),
            IsPerk = sourceName == DropSources.LevelUpPerk,
            Scraps = drop.ItemTypeIs("card") && cards.TryGet(drop.ItemKey, out var card) && card is { Level: > 0, IsFinished: false } ? card.CurrentParts + drop.IntAmount : BigDouble.Zero,
            IsHurried = () => hasCards && areTurned.Value,
        })];
        if (hasCards) TurnCards(Clock.UnscaledTime + Math.Min(delay * Drops.Count, LongestDelay) + DropTweens.SecondsToTurn).Forget();
        clothes = [.. Drops.Where(drop => drop.ItemTypeIs("hero_skin") && skins.TryGet(drop.ItemKey, out var skin) && skin.IsPlayerSkin).Select(static drop => drop.ItemKey!)];
        if (clothes.Length > 0) Ask().Forget();
        readyCard = DropSources.IsGreeting(sourceName) ? null : Drops.Find(IsReady).ItemKey; // who comes back has one button
        hasSeveralReady = readyCard is not null && cards.AllValues.Exists(card => card.Key != readyCard && !card.IsFinished && (card.CanBeUpgraded || Drops.Exists(drop => drop.ItemKey == card.Key && IsReady(drop))));
        autoCollect = FindAutoCollect(hasCards);
        var collecting = autoCollect switch
        {
            AutoCollect.SoonAfterChoice => CollectAfter(SecondsToSeeChosen + (sourceName == DropSources.LevelUpPerk && Drops.Count == 1 ? 0 : SecondsForEach * Drops.Count)), // a perk was read on its card
            AutoCollect.OnceSeen => CollectAfter(Math.Min(SecondsToSee + SecondsForEach * Drops.Count, MostSecondsToSee)),
            AutoCollect.WhenWalkingOn => LetWalkOn(),
            _ => Task.CompletedTask,
        };
        collecting.Forget();
        if (sourceName == DropSources.GeneralOf + DropSources.MissionChests && opensByItself) OpenOnceSeen().Forget();
        else if (opensByItself) Open();
    }

    /// <summary>He hasn't read yet what was in the chest, and its counters soon cover it.</summary>
    async Task OpenOnceSeen()
    {
        await Showing.Rest(SecondsToSeeChest + SecondsForEach * Drops.Count);
        if (data.Drops.Contains(Widget.DropGuid)) Open();
    }

    void Open()
    {
        try
        {
            world.Execute(new OpenDropCommand(Widget.DropGuid, Widget.OnClose));
        }
        catch
        {
            Widget.OnClose?.Invoke(); // it has no button
            throw;
        }
    }

    AutoCollect FindAutoCollect(bool hasCards)
    {
        if (clothes.Length > 0 || sourceKey == LevelUpPerkCommandsHandler.RestKey) return AutoCollect.Never; // he hasn't seen what was chosen for him
        if (sourceName is DropSources.LevelUpPerk or DropSources.Feasts or DropSources.Tracks) return AutoCollect.SoonAfterChoice;
        if (opensByItself || !isSeen || hasCards || DropSources.IsGreeting(sourceName) || sourceName == DropSources.FirstCatch) return AutoCollect.Never; // a giant's treasure waits for him
        var isAnswer = world.System<CalmSystem>().IsAnswering && !IsOverPage && Drops.TrueForAll(static drop => drop.ItemTypeIs("currency") || drop.ItemTypeIs("booster") || drop.ItemTypeIs("decor"));
        return isAnswer ? AutoCollect.OnceSeen : AutoCollect.WhenWalkingOn;
    }

    async Task Ask()
    {
        isAsked.Value = false;
        await Wait.UnscaledSeconds(SecondsToSeeCostume); // on a planet the game stands still meanwhile
        isAsked.Value = true;
    }

    /// <summary>Any press turns all cards at once.</summary>
    async Task TurnCards(double end)
    {
        areTurned.Value = false;
        await Wait.Until(() => !Input.IsAnythingHeld || Clock.UnscaledTime >= end); // that was for the page before
        await Wait.Until(() => Input.IsAnythingHeld || Clock.UnscaledTime >= end);
        areTurned.Value = true;
    }

    /// <summary>What the player has just chosen or claimed isn't offered to him once more. Who doesn't want to wait may tap. But a costume is to be looked at for as long as he likes.</summary>
    async Task CollectAfter(float seconds)
    {
        if (!areTurned.Value) await Wait.Until(() => areTurned.Value);
        if (autoCollect == AutoCollect.SoonAfterChoice) await Showing.Rest(seconds);
        else await Wait.Seconds(seconds);
        if (data.Drops.Contains(Widget.DropGuid)) Collect();
    }

    /// <summary>Whoever has just set out when it came goes on, and has his reward.</summary>
    async Task LetWalkOn()
    {
        var end = Clock.UnscaledTime + SecondsToWalkOn;
        await Wait.Until(() => Steering.IsKeyHeld || Steering.IsDragged || Clock.UnscaledTime >= end);
        if (Clock.UnscaledTime < end && data.Drops.Contains(Widget.DropGuid)) Collect();
    }

    protected override Widget? Build(BuildContext context)
    {
        if (!isSeen) return null;
        var isDaily = sourceName == DropSources.DailyPresent;
        Widget[] header = isDaily ? [new ContainerWidget { Width = 700, Height = 200, Child = new SubscriptionDailyDropHeaderWidget(sourceKey ?? "") }]
            : sourceName == DropSources.FirstCatch && sourceKey is { } unit ? [new ContainerWidget { Width = 1000, Height = 140, Child = new FirstCatchHeaderWidget(unit) }]
            : sourceName == DropSources.Quests && int.TryParse(sourceKey, out var quests) ? [new ContainerWidget { Width = 1000, Height = 140, Child = new QuestsHeaderWidget(quests) }]
            : DropSources.IsGreeting(sourceName) ? [new ContainerWidget { Width = 1000, Height = 420, Child = new WelcomeBackHeaderWidget(sourceName == DropSources.WhileAway, items.Length > 0, ShowCrabs) }]
            : [];
        var column = new ColumnWidget
        {
            Children =
            [
                .. header,
                new ContainerWidget { Width = float.PositiveInfinity, Height = DropSources.IsGreeting(sourceName) ? 770 : header.Length > 0 ? 1050 : HeightWithHeader, Child = BuildDrops() },
                new ContainerWidget { Width = 700, Height = isDaily ? 200 : 350, Child = opensByItself || autoCollect == AutoCollect.SoonAfterChoice || !isAsked.Value || (readyCard is not null && !areTurned.Value) ? null : BuildButtons() },
            ],
            CrossSize = AxisSize.Greatest,
        };
        return new PaddingWidget(new Sides(20, 100, 20, 20), column) { IsSafe = true };
    }

    /// <summary>The large button never takes anything away from him.</summary>
    Widget BuildButtons() =>
        Array.Exists(clothes, key => RewardUses.ChangeBy(skins.Get(key), skins).IsBetterLeft) ? new CollectDropButtonWidget("Collect", Collect)
        : Array.Exists(clothes, key => RewardUses.ChangeBy(skins.Get(key), skins).Loss.Length > 0) ? TwoButtons(new CollectDropButtonWidget("Collect", Collect), BuildOther("CanBeEquipped", PutOn))
        : clothes.Length > 0 ? TwoButtons(new CollectDropButtonWidget("CanBeEquipped", PutOn), BuildOther("WEAR_LATER", Collect))
        : readyCard is not null ? TwoButtons(
            new ContainerWidget { Width = 900, Height = HeightOfLater, Child = BuildUse(readyCard) }, new CollectDropButtonWidget("CARD_LATER", Collect) { IsSecond = true },
            cards.AllValues.Exists(static card => card.Level > 0) ? null : new VisualGroupWidget("first_card"))
        : new CollectDropButtonWidget(items.Length > 0 ? "Collect" : "LEVEL_UP_CONTINUE", Collect);

    /// <summary>It names the card, so it comes when that lies face up, and "Later" with it: who sees only that one takes it.</summary>
    PopupButtonWidget BuildUse(string card) => new(hasSeveralReady ? "CARD_USE_ALL" : "CARD_USE") { ViewReference = UiConstants.Views.Cards.UseCardButton, Amount = LocalizationService.Localize($"CARD_NAME_{card}"), OnClick = UseCard };

    static PopupButtonWidget BuildOther(string caption, Action onClick) => new(caption) { ViewReference = UiConstants.Views.Drops.LaterButton, OnClick = onClick };

    /// <summary>The first one lies where a single one does, and is what most want.</summary>
    static ColumnWidget TwoButtons(Widget first, Widget other, Widget? above = null) => new()
    {
        Children = [new ContainerWidget { Height = HeightOfLater, Child = above }, first, other],
        MainAlignment = Alignment.Center,
        CrossAlignment = Alignment.Center,
        Gap = GapOfButtons,
    };

    /// <summary>One or two fill the room of three. Below a greeting three rows need the room of two.</summary>
    Widget BuildDrops() => items.Length <= MostWithoutScrolling
        ? new CompositeTransitionWidget(new GridFlowWidget { Children = items, MostPerLine = MostPerRow, CrossAlignment = Alignment.Center, Gap = new(20, 20) })
        {
            Scale = new Vector3(items.Length < MostPerRow ? 1.5f : items.Length <= MostBelowGreeting ? 1 : DropSources.IsGreeting(sourceName) ? 0.74f : clothes.Length > 0 ? 0.9f : 1),
        }
        : new ScrollGridWidget { Children = items, MostPerLine = MostPerRow, CrossAlignment = Alignment.Center, Gap = new(20, 20) };
}

/// <summary>Collects a reward.</summary>
public sealed record CollectDropButtonWidget(string CaptionKey, Action? OnCollect) : Widget
{
    /// <summary>Above it stands what most want.</summary>
    public bool IsSecond { get; init; }
}

public interface ICollectDropButtonState : IViewState
{
    string CaptionKey { get; }

    void Collect();
}

public sealed class CollectDropButtonState : ViewState<CollectDropButtonWidget>, ICollectDropButtonState
{
    public override string View => Widget.IsSecond ? UiConstants.Views.Drops.SecondCollectButton : UiConstants.Views.Drops.CollectDropButtonView;

    public string CaptionKey => Widget.CaptionKey;

    public void Collect() => Widget.OnCollect?.Invoke();
}

public sealed class CollectDropButtonView : AutoView<ICollectDropButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("collect", () => State.Collect())];
}

/// <summary>Stands above what a subscription brings each day.</summary>
public sealed record SubscriptionDailyDropHeaderWidget(string SubscriptionKey) : Widget;

public interface IDropHeaderState : IViewState
{
    /// <summary>How many more its plan will bring.</summary>
    int PresentsLeft { get; }
}

public sealed class SubscriptionDailyDropHeaderState(IStore store) : ViewState<SubscriptionDailyDropHeaderWidget>, IDropHeaderState
{
    public override string View => UiConstants.Views.Subscription.DailyDropHeaderView;

    public int PresentsLeft { get; private set; }

    protected override void InitState() => PresentsLeft = Math.Max(0, store.DaysLeft(Widget.SubscriptionKey) - 1);
}

public sealed class SubscriptionDailyDropHeaderView : AutoView<IDropHeaderState>;

/// <summary>Says how many quests have brought all this: each had promised only its own part.</summary>
public sealed record QuestsHeaderWidget(int Quests) : Widget;

public interface IQuestsHeaderState : IViewState
{
    int Quests { get; }
}

public sealed class QuestsHeaderState : ViewState<QuestsHeaderWidget>, IQuestsHeaderState
{
    public override string View => UiConstants.Views.Drops.QuestsHeaderView;

    public int Quests => Widget.Quests;
}

public sealed class QuestsHeaderView : AutoView<IQuestsHeaderState>;

/// <summary>Says that somebody was caught for the first time.</summary>
public sealed record FirstCatchHeaderWidget(string UnitKey) : Widget;

public interface IFirstCatchHeaderState : IViewState
{
    string UnitKey { get; }

    /// <summary>What each one pays.</summary>
    string CurrencyKey { get; }

    BigDouble Pay { get; }

    /// <summary>Each one that is caught makes the next one richer.</summary>
    bool IsGrowing { get; }

    /// <summary>What he has got for it then. Nothing: nobody knows any more.</summary>
    BigDouble Prize { get; }

    /// <summary>It brings the first Caviar for the burrow, which still has to be built.</summary>
    bool BuysBurrow { get; }
}

public sealed class FirstCatchHeaderState : ViewState<FirstCatchHeaderWidget>, IFirstCatchHeaderState
{
    const string Burrow = "burrow";

    [Inject] readonly UnitsModel units = null!;
    [Inject] readonly HeroesModel heroes = null!;
    [Inject] readonly ConstructionsModel constructions = null!;
    [Inject] readonly UpgradesModel upgrades = null!;

    public override string View => UiConstants.Views.Drops.FirstCatchHeaderView;

    public string UnitKey => Widget.UnitKey;

    public string CurrencyKey => units.Get(UnitKey).PrimaryCurrency.Key;

    public BigDouble Pay => units.Get(UnitKey).PrimaryCurrency.Amount * heroes.LocationPlayer.GetExtraCurrencyPercent(CurrencyKey);

    public BigDouble Prize => World.Default.System<GiantCaughtSystem>().Prize is var (unit, amount) && unit == UnitKey ? amount : BigDouble.Zero;

    public bool IsGrowing => upgrades.AllValues.Exists(upgrade => upgrade.LevelingUnitKey == UnitKey);

    public bool BuysBurrow => CurrencyKey == CurrencyKeys.Caviar && constructions.TryGet(Burrow, out var burrow) && burrow.Lvl == 0;
}

public sealed class FirstCatchHeaderView : AutoView<IFirstCatchHeaderState>;

/// <summary>Greets whoever comes with an older game, or on another day.</summary>
public sealed record WelcomeBackHeaderWidget(bool IsNewDay, bool HasRewards, Action? OnShowCrabs = null) : Widget;

public interface IWelcomeBackHeaderState : IViewState
{
    /// <summary>He knows this version.</summary>
    bool IsNewDay { get; }

    /// <summary>It also says for what they are.</summary>
    bool HasRewards { get; }

    /// <summary>All came along but this.</summary>
    bool IsNestNew { get; }

    /// <summary>Where he is.</summary>
    string Land { get; }

    /// <summary>As the line at the top will call it. Empty: nothing yet.</summary>
    string Goal { get; }

    /// <summary>0: not long enough to be worth a word.</summary>
    int SecondsAway { get; }

    /// <summary>What his crabs have earned meanwhile, which he has already. Empty: nothing.</summary>
    string CrabCoins { get; }

    /// <summary>None of them hunts yet. So much the first one would bring in a night.</summary>
    string MissedCoins { get; }

    /// <summary>What all is about, and how many of its parts he has. Empty: it has begun only now, or only takes its time, or there are rewards to look at.</summary>
    string AimKey { get; }

    string AimTitle { get; }

    int AimParts { get; }

    int AimPartsDone { get; }

    string NextPart { get; }

    /// <summary>It is whole, and goes on as soon as he comes there. Empty: something is missing.</summary>
    string AimStep { get; }

    void ShowCrabs();
}

public sealed class WelcomeBackHeaderState(ConstructionsModel constructions, GuidanceModel guidance, QuestGoalsModel goals, CurrenciesModel currencies, WaitingRewards waiting, NightWork night, Surroundings surroundings)
    : ViewState<WelcomeBackHeaderWidget>, IWelcomeBackHeaderState
{
    const double LongAway = 60 * 60;

    public override string View => UiConstants.Views.Drops.WelcomeBackHeaderView;

    public bool IsNewDay => Widget.IsNewDay;

    public bool HasRewards => Widget.HasRewards;

    public bool IsNestNew => !IsNewDay && constructions.Get(ConstructionModel.HomeKey).Lvl <= 1;

    public string Land => LocalizationService.Localize($"LAND_{surroundings.Land}");

    public string Goal => guidance.Own is { } step ? new StepWording(goals, currencies).TitleInLine(step, isWithGain: false) : "";

    public int SecondsAway => waiting.SecondsAway >= LongAway ? (int)waiting.SecondsAway : 0;

    public string CrabCoins => night.Earned > BigDouble.Zero ? BigString.ToString(night.Earned) : "";

    public string MissedCoins => night.IsMissed ? BigString.ToString(BigDouble.Floor(night.WorthOfFirst)) : "";

    public string AimKey => !HasRewards && AimPartsDone > 0 && (Next is not null || AimStep.Length > 0) ? guidance.Aim!.QuestKey : "";

    public string AimTitle => AimKey.Length > 0 ? LocalizationService.Localize($"{guidance.Aim!.ConstructionFinish}_Title") : "";

    public int AimParts => Pieces.Count();

    public int AimPartsDone => Pieces.Count(static piece => piece.IsDone);

    /// <summary>As the line at the top calls it, without what is to be done for it.</summary>
    public string NextPart => Next is { } next ? new StepWording(goals, currencies).NameOf(next.QuestKey) : "";

    public string AimStep => guidance is { IsAimReady: true, Aim: { } aim } ? new StepWording(goals, currencies).TitleOf(guidance.StepOf(aim.QuestKey)) : "";

    static QuestModel? Next => QuestGuide.NextPiece;

    IEnumerable<(QuestGoalModel.GoalModel Goal, bool IsDone)> Pieces => guidance.Aim is { } aim ? QuestGuide.PiecesOf(goals.Get(aim.QuestKey)) : [];

    public void ShowCrabs() => Widget.OnShowCrabs?.Invoke();
}

public sealed class WelcomeBackHeaderView : AutoView<IWelcomeBackHeaderState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("show_crabs", () => State.ShowCrabs())];
}

/// <summary>A chest that opens, then the menu of what is in it.</summary>
public sealed record DropAnimationMenuWidget(string DropGuid) : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class DropAnimationMenuState(GameData gameData, DropAnimationSystem dropAnimationSystem, ISoundEffectService sounds) : BuildState<DropAnimationMenuWidget>
{
    const float OpeningSeconds = 1;

    AnimationController? controller;
    string? dropItemKey;

    protected override void InitState()
    {
        dropItemKey = gameData.Drops.Contains(Widget.DropGuid) ? gameData.Drops.Get(Widget.DropGuid).Drop.ItemKey : null;
        dropAnimationSystem.PlayAnimation(dropItemKey);
        sounds.PlayOneShot(SoundKeys.Chest);
        controller = new AnimationController(Lifetime, OpeningSeconds);
        controller.Forward();
    }

    protected override Widget? Build(BuildContext context) =>
        controller is { IsCompleted: true } ? new DropMenuWidget(Widget.DropGuid) { OnClose = Widget.OnClose } : null;

    protected override void Dispose() => dropAnimationSystem.StopAnimation(dropItemKey);
}
