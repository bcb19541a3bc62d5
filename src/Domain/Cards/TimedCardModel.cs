namespace Grellix.Domain;

/// <summary>A card that strengthens a hero and all zones for a time.</summary>
public sealed class TimedCardModel(
    Lifetime lifetime, TimedCardDef def, TimedCardData data, AppSharedFormulaContext formulas, HeroesModel heroes, UnitZonesModel zones, ITimeService time)
    : Model<TimedCardDef, TimedCardData>(lifetime, def, data)
{
    const double SecondsBetweenLooks = 10;

    public string Key => Def.key;

    /// <summary>It is offered.</summary>
    public bool IsAvailable => Def.conditionExpression?.Calc(formulas) ?? true;

    public bool IsActive => Data.IsActive.Value;
    public GameTime DeactivationTime => Data.DeactivationTime.Value;

    /// <summary>It keeps what was left when the clock was put back.</summary>
    public float SecondsToDeactivation => IsActive ? MathF.Max(0, (float)(DeactivationTime - (time.Now < Data.SeenAt.Value ? Data.SeenAt.Value : time.Now)).TotalSeconds) : 0;

    /// <summary>Its time should be written down.</summary>
    public bool IsUnseen => IsActive && (time.Now - Data.SeenAt.Value).TotalSeconds is < 0 or > SecondsBetweenLooks;

    /// <summary>Its time is up, and the next check will switch it off.</summary>
    public bool IsActiveButExpired => IsActive && SecondsToDeactivation <= 1;

    public float DurationSeconds => Def.durationSeconds;
    public BoostInfo BoostItemInfo => BoostInfos.TimedCard(Key);

    public override void Initialize()
    {
        base.Initialize();
        heroes.RegisterBoosts(Lifetime, Def.heroKey, Def.heroUpgrade, formulas, BoostItemInfo, stateEnabled: _ => IsActive);
        zones.RegisterBoostsForAll(Lifetime, Def.unitZoneUpgrade, formulas, BoostItemInfo, _ => IsActive);
    }

    /// <param name="num">Counted from 1.</param>
    public string GetVisualText(int num) => num < 1 || num > Def.visualTexts.Count ? "" : Def.visualTexts[num - 1];
}

/// <summary>All cards that work for a time.</summary>
public sealed class TimedCardsModel(Lifetime lifetime, Func<TimedCardDef, TimedCardData, TimedCardModel> factory, LookupCollection<TimedCardDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<TimedCardDef, TimedCardData, TimedCardModel>(lifetime, factory, defs, gameData.TimedCards.Lookup)
{
    public List<TimedCardModel> AllValues => Values;
}

public sealed class TimedCardsModule : KeyedModelModule<TimedCardDef, TimedCardData, TimedCardModel, TimedCardsModel>
{
    public override async Task Install(Resolver resolver)
    {
        var world = await resolver.Get<World>();
        var registration = await resolver.Get<IWorldRegistration>();
        await base.Install(resolver);
        registration.RegisterInstaller(group => group.Add(world.System<TimedCardExpirationCheckSystem>()));
    }

    /// <summary>Asks for the update flow as long as a card waits to be switched off, and counts the time of the others.</summary>
    public sealed class TimedCardExpirationCheckSystem(TimedCardsModel timedCards, World world) : GameSystem
    {
        public override void Update(float dt)
        {
            foreach (var card in timedCards.AllValues)
                if (card.IsActiveButExpired) world.RequestAppUpdateFlow();
                else if (card.IsUnseen) world.Execute(new TimedCardSeenCommand(card.Key));
        }
    }
}
