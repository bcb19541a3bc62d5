namespace Grellix.Domain;

/// <summary>A plan: a gift at once, and a present each day as long as it runs. Its time belongs to the store; what is saved here says what it has given.</summary>
public sealed class SubscriptionModel(Lifetime lifetime, SubscriptionDef def, SubscriptionData data, GameData gameData, ITimeService time) : Model<SubscriptionDef, SubscriptionData>(lifetime, def, data)
{
    public string Key => Def.key;

    /// <summary>What each day brings.</summary>
    public List<DropDef> Drops => Def.drops;

    public bool HasSubscription { get => Data.IsActive.Value; set => Data.IsActive.Value = value; }

    /// <summary>Once ever, also if the plan is bought again.</summary>
    public bool RewardedInstantly => Data.RewardedInstantly.Value;

    /// <summary>Days of play that its gift counts.</summary>
    public int CountedDays => Math.Min(gameData.UserStats.DaysCount.Value, Def.maxDays);

    /// <summary>Grows with the days that the player has played.</summary>
    public DropDef InstantDrop => Def.instantDrop is CurrencyDropDef drop
        ? new CurrencyDropDef { type = drop.type, currency = drop.currency, amount = drop.amount * CountedDays }
        : Def.instantDrop;

    /// <summary>Today's present hasn't been given.</summary>
    public bool NeedToReward => time.TotalDays(Data.LastRewardTime.Value) < time.TotalDays(time.Now);
}

/// <summary>All plans.</summary>
public sealed class SubscriptionsModel(
    Lifetime lifetime, Func<SubscriptionDef, SubscriptionData, SubscriptionModel> factory, LookupCollection<SubscriptionDef> defs, GameData gameData, LocationsModel locations,
    GamePropertiesModel properties, ITimeService time) : KeyedSingleInstanceModel<SubscriptionDef, SubscriptionData, SubscriptionModel>(lifetime, factory, defs, gameData.Subscriptions.Lookup)
{
    const int FirstLevel = 7;

    int? dayOfSign;

    public new List<SubscriptionModel> Values => base.Values;

    public bool AnySubscriptionActive => Values.Exists(static plan => plan.HasSubscription);

    /// <summary>Nobody is offered a plan in his first hours, or while one runs.</summary>
    public bool IsOffered => Values.Count > 0 && locations.Main.Level >= FirstLevel && !AnySubscriptionActive;

    /// <summary>Its sign hangs over all homes, until the player has looked at the plans. Once he has read it, it comes again on another day.</summary>
    public bool HasSign => IsOffered && !properties.Get(GameProperties.Booleans.PlansSeen) && dayOfSign != time.TotalDays(time.Now);

    public void RestSign() => dayOfSign = time.TotalDays(time.Now);
}

public sealed class SubscriptionsModule : KeyedModelModule<SubscriptionDef, SubscriptionData, SubscriptionModel, SubscriptionsModel>;
