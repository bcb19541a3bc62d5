/*
 * Keeps the contextual offers and starts those whose moment has come. Most Trigger methods pass
 * their category, and a key or amount if there is one, to ProcessTrigger, which walks the offers
 * waiting for that category and hands each to Trigger. That one checks keys, conditions and group
 * before it starts the offer and reports it. The constructor and Initialize also publish game
 * state as formula variables, which the offers' conditions can read while Trigger checks them.
 */
namespace Grellix.Domain;

/// <summary>All offers that come with what happens in play. What happens is told here, and starts those that wait for it.</summary>
public sealed class ContextualOffersModel : KeyedSingleInstanceModel<ContextualOfferDef, ContextualOfferData, ContextualOfferModel>
{
    readonly LookupCollection<ContextualOfferDef> defs;
    readonly AppSharedFormulaContext formulas;
    readonly IAnalytics analytics;
    readonly IAdvertising advertising;
    readonly LiveOpsAnalytics liveOps;
    /// <summary>
    /// One list per category, found by the category's number. This holds only while the enum's
    /// values run from 0 without gaps or duplicates.
    /// </summary>
    readonly Computed<List<ContextualOfferModel>>[] waiting;
    /// <summary>
    /// Null until something is collected, so at first each Resource_Collected variable is 0.
    /// </summary>
    string? lastCurrencyKey;

    public ContextualOffersModel(
        Lifetime lifetime, Func<ContextualOfferDef, ContextualOfferData, ContextualOfferModel> factory, LookupCollection<ContextualOfferDef> defs, GameData gameData,
        AppSharedFormulaContext formulas, IAnalytics analytics, IAdvertising advertising, LiveOpsAnalytics liveOps, UpgradesModel upgrades, LookupCollection<CurrencyDef> currencies,
        LookupCollection<UpgradeDef> upgradeDefs, LookupCollection<ConstructionDef> constructions) : base(lifetime, factory, defs, gameData.ContextualOffers.Lookup)
    {
        this.defs = defs;
        this.formulas = formulas;
        this.analytics = analytics;
        this.advertising = advertising;
        this.liveOps = liveOps;
        waiting = [.. Enum.GetValues<TriggerCategory>().Select(category => new Computed<List<ContextualOfferModel>>(
            lifetime, () => Values.FindAll(offer => offer.TriggerPoint == category && !offer.IsActive && !offer.IsExpired)))];

        foreach (var currency in currencies.Items) Register($"Resource_Collected_{currency.key}", () => currency.key == lastCurrencyKey);
        // An upgrade that the model doesn't know counts as not bought.
        foreach (var upgrade in upgradeDefs.Items) Register($"Upgrade_Purchased_{upgrade.key}", () => upgrades.TryGet(upgrade.key, out var model) && model.Lvl > 0);
        Register("Is_Sale", () => IsSale);
        foreach (var construction in constructions.Items)
            Register($"Upgrade_Type_Purchased_{construction.key}", () => upgrades.GetUpgradesByConstruction(construction.key).Exists(static upgrade => upgrade.Lvl > 0));
    }

    public new List<ContextualOfferModel> Values => base.Values;

    /// <summary>
    /// Goes by IsActive alone, so an offer without buys left is still among them, unlike with
    /// IsAvailable.
    /// </summary>
    public IEnumerable<ContextualOfferModel> ActiveOffers => Values.Where(static offer => offer.IsActive);

    public bool IsSale => Values.Exists(static offer => offer is { IsSale: true, IsActive: true });

    public override void Initialize()
    {
        // IsLevelConditionMet asks for the group's start level through this link. Without it, an
        // offer above its highest level would fail even if its group had begun in time.
        ProcessEach(Lifetime, offer => offer.Offers = this);
        base.Initialize();
        // Offers share groups, so Distinct registers each name once; OfType drops the offers
        // without a group.
        foreach (var group in defs.Items.Select(static def => def.group).OfType<string>().Distinct())
            formulas.RegisterVariable($"Group_Start_Level_{group}", () => GetGroupStartLevel(group));
    }

    /// <summary>The level at which the first offer of the group began. 0 if none ever did.</summary>
    public int GetGroupStartLevel(string? group)
    {
        // 0 stands for "none yet", and offers that never began are skipped: start levels 0, 7 and
        // 4 give 4.
        var level = 0;
        foreach (var offer in Values)
            if (offer.Group == group && offer.StartLevel > 0 && (level == 0 || offer.StartLevel < level))
                level = offer.StartLevel;
        return level;
    }

    /// <summary>Only one offer of a group is there at a time.</summary>
    public bool IsGroupTaken(ContextualOfferModel offer)
    {
        // An offer that is expired or bought out no longer blocks the others. Null equals null
        // here, so offers without a group block each other too.
        foreach (var other in Values)
            if (other != offer && other.Group == offer.Group && other.IsAvailable)
                return true;
        return false;
    }

    public void TriggerDeath() => ProcessTrigger(TriggerCategory.Death);

    public void TriggerLevelUp() => ProcessTrigger(TriggerCategory.LevelUp);

    /// <summary>
    /// The order matters: of two offers in one group, the one with the lower type starts and then
    /// keeps the other out.
    /// </summary>
    public void TriggerExpGained(float exp) => ProcessTrigger(TriggerCategory.ExpGained, exp: exp, orderByType: true);

    public void TriggerOnPopupClosed(string popupKey) => ProcessTrigger(TriggerCategory.OnPopupClose, popupKey: popupKey);

    public void TriggerOnQuestStarted(string key) => ProcessTrigger(TriggerCategory.OnQuestStarted, questKey: key);

    /// <summary>Whichever event it is: an offer's condition says for which ones it waits.</summary>
    public void TriggerTimedEventStarted(string timedEventKey) => ProcessTrigger(TriggerCategory.TimedEventStarted);

    public void TriggerKilledBy(string unitKey) => ProcessTrigger(TriggerCategory.KilledBy, unitKey);

    /// <summary>Conditions can ask for the currency until another one is collected.</summary>
    public void TriggerResourceCollected(string currencyKey, BigDouble amount)
    {
        // Set before the trigger is processed, because the conditions read it through
        // Resource_Collected.
        lastCurrencyKey = currencyKey;
        ProcessTrigger(TriggerCategory.ResourceCollected);
    }

    public void TriggerInterstitial() => ProcessTrigger(TriggerCategory.Interstitial);

    public void TriggerDateTime(string offerKey)
    {
        // Skips the waiting lists, and Trigger itself doesn't look at IsActive or IsExpired.
        // CanBeStarted is what tells whether the offer may begin.
        if (TryFindOffer(offerKey) is { } offer) Trigger(offer, TriggerCategory.DateTime);
    }

    /// <summary>Called with each catch: with nothing waiting it only looks at an empty list.</summary>
    public void ProcessTrigger(TriggerCategory category, string? unitKey = null, float exp = 0, string? popupKey = null, string? questKey = null, bool orderByType = false)
    {
        var offers = waiting[(int)category].Value;
        if (offers.Count == 0) return;
        // Sorts into a new list, so the computed one keeps its order.
        if (orderByType) offers = [.. offers.OrderBy(static offer => offer.Type)];
        foreach (var offer in offers)
            if (!offer.IsActive && !offer.IsExpired)
                Trigger(offer, category, unitKey, exp, popupKey, questKey);
    }

    /// <summary>Starts an offer if all its conditions hold.</summary>
    public void Trigger(ContextualOfferModel offer, TriggerCategory category, string? unitKey = null, float exp = 0, string? popupKey = null, string? questKey = null)
    {
        if (offer.TriggerPoint != category) return;
        // 0 means that the trigger brings no experience. With 50 needed, 50 passes and 40 doesn't.
        if (exp != 0 && offer.ExpNeeded > exp) return;
        // A key that the trigger leaves out is replaced by the offer's own and so matches. A key
        // that it gives must be equal: an offer that names no unit doesn't start on a kill by
        // "wolf".
        if ((unitKey ?? offer.KilledByUnit) != offer.KilledByUnit || (popupKey ?? offer.PopupKey) != offer.PopupKey || (questKey ?? offer.QuestKey) != offer.QuestKey) return;
        // One expired offer, this one included, bars the day-based offers of its group.
        if (offer.IsDayBased && IsGroupOver(offer.Group)) return;
        if (!offer.IsSegmentConditionMet || !offer.IsTriggerConditionMet || IsGroupTaken(offer)) return;
        if (offer.IsContextualEvent && offer.Def.conditionPredicate is null) return; // it wouldn't know for which event

        // Sets IsActive at once, so the next offer of the same pass already finds the group taken
        // if this one has buys left.
        offer.Start();
        SendEvent(offer, "automatic", "opened");
        liveOps.SendUserLiveOps();
    }

    public void SendEvent(ContextualOfferModel offer, string source, string action, int rewardTier = 1) =>
        analytics.Send(new UIInteractionAnalyticsEvent("popUp", offer.Key, source, action, advertising.IsRewardedAvailable, rewardTier));

    /// <summary>For commands, which do nothing for an offer that the game doesn't know.</summary>
    internal ContextualOfferModel? TryFindOffer(string key)
    {
        if (TryGet(key, out var offer)) return offer;
        Log.Error($"Offer {key} can't be found");
        return null;
    }

    bool IsGroupOver(string? group)
    {
        foreach (var offer in Values)
            if (offer.Group == group && offer.IsExpired)
                return true;
        return false;
    }

    /// <summary>
    /// The check runs inside the registered function, so it sees the state at the time of that
    /// call, not of registration.
    /// </summary>
    void Register(string name, Func<bool> isTrue) => formulas.RegisterVariable(name, () => isTrue() ? 1 : 0);
}

public sealed class ContextualOffersModule : KeyedModelModule<ContextualOfferDef, ContextualOfferData, ContextualOfferModel, ContextualOffersModel>;
