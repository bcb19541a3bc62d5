namespace Grellix.Domain;

/// <summary>All creatures that act for the player: one of each location, the bots, and the one of the planet minigame.</summary>
public sealed class HeroesModel : KeyedMultiInstanceModel<HeroDef, HeroData, HeroModel>
{
    /// <summary>Prices come from powers, so one of 110 may be a little more.</summary>
    const double Rounding = 0.001;

    readonly GameData gameData;
    readonly LocationsModel locations;
    readonly Computed<List<HeroModel>> locationHeroes;

    public HeroesModel(Lifetime lifetime, Func<HeroDef, HeroData, HeroModel> factory, LookupCollection<HeroDef> defs, GameData gameData, LocationsModel locations, AppSharedFormulaContext formulas)
        : base(lifetime, factory, defs, gameData.Heroes.HeroByGuid, static record => record.HeroKey.Value ?? "")
    {
        this.gameData = gameData;
        this.locations = locations;
        formulas.RegisterVariable("bonus_Money", () => MainPlayer.GetExtraCurrencyPercent(CurrencyKeys.Money));
        formulas.RegisterVariable("grip", () => MainPlayer.CatchingSpeedNoFreeze);
        locationHeroes = new Computed<List<HeroModel>>(lifetime, () => Values.FindAll(hero => hero.Def.location == locations.Current.Key));
    }

    public IReadOnlyList<HeroModel> AllValues => Values;

    /// <summary>The hero of the first location, wherever the player is.</summary>
    public HeroModel MainPlayer => GetByGuid(locations.Main.PlayerGuid ?? "");

    /// <summary>The one at home. Who means the creature that is steered asks for <see cref="LocationPlayer"/>.</summary>
    public HeroModel Player => gameData.IsPlayingGalaxySkirmora ? MinigamePlayer : MainPlayer;

    /// <summary>The one that is steered now.</summary>
    public HeroModel LocationPlayer => gameData.IsPlayingGalaxySkirmora ? MinigamePlayer : GetByGuid(locations.Current.PlayerGuid ?? "");

    /// <summary>The same, or none where it hasn't been made yet.</summary>
    public HeroModel? LocationPlayerOrNone =>
        TryGetByGuid((gameData.IsPlayingGalaxySkirmora ? CoreConstants.Heroes.MINIGAME_PLAYER_GUID : locations.CurrentOrNone?.PlayerGuid) ?? "", out var hero) ? hero : null;

    public IReadOnlyList<HeroModel> LocationHeroes => locationHeroes.Value;

    /// <summary>A helper that takes the creature's load home where it is. None: it brings all home itself.</summary>
    public HeroModel? Carrier
    {
        get
        {
            var zone = LocationPlayerOrNone?.BiomKey;
            foreach (var hero in LocationHeroes)
                if (hero is { IsBot: true, BotBehaviour: BotBehaviour.Deliver } && hero.BotZone == zone) return hero;
            return null;
        }
    }

    /// <summary>What the creature carries, and what helpers have taken over to carry it home for it.</summary>
    public BigDouble CarriedHome(string currency) => (LocationPlayerOrNone?.Carried(currency) ?? BigDouble.Zero) + CarriedByHelpers(currency);

    /// <summary>What helpers have taken over from the creature, and haven't sold yet.</summary>
    public BigDouble CarriedByHelpers(string currency)
    {
        var carried = BigDouble.Zero;
        foreach (var hero in LocationHeroes)
            if (hero is { IsBot: true, BotBehaviour: BotBehaviour.Deliver }) carried += hero.Carried(currency);
        return carried;
    }

    /// <summary>Helpers have all of it that isn't sold yet: the creature has nothing to bring home.</summary>
    public bool IsWithHelpers(string currency) => LocationPlayerOrNone?.Carried(currency) < 1 && CarriedHome(currency) >= 1;

    /// <summary>The same, with what waits in the load of the creature of another location.</summary>
    public BigDouble CarriedAnywhere(string currency) =>
        CarriedHome(currency) + Values.Where(hero => hero is { IsBot: false, IsMinigamePlayer: false } && hero != LocationPlayerOrNone).Select(hero => hero.Carried(currency)).Sum();

    /// <summary>What a price needs besides what is owned and carried. Whole things, as all three are shown, so that they add up.</summary>
    public BigDouble MissingOf(BigDouble price, string currency, BigDouble owned)
    {
        var carried = CarriedHome(currency);
        return owned + carried >= price ? BigDouble.Zero : BigDouble.Max(BigDouble.Round(BigDouble.Ceiling(price - Rounding) - BigDouble.Floor(owned)) - BigDouble.Floor(carried), BigDouble.Zero);
    }

    public HeroModel MinigamePlayer => GetByGuid(CoreConstants.Heroes.MINIGAME_PLAYER_GUID);

    public bool IsGrellixSleeping { get; set; }

    /// <summary>Reaches the heroes with this key; without a key all of the group, but for the minigame's. Those that come later, too.</summary>
    public void RegisterBoosts(
        Lifetime lifetime, string? key, HeroBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, string? group = null,
        Func<HeroModel, bool>? stateEnabled = null)
    {
        if (boosts is null) return;
        if (key is not null) ProcessEachWithKey(lifetime, key, Register);
        else
        {
            ProcessEach(lifetime, hero =>
            {
                if (!hero.IsMinigamePlayer && (group is null || hero.Group == group)) Register(hero);
            });
        }

        void Register(HeroModel hero) => RegisterFiltered(lifetime, boosts, boostParams, info, null, hero, stateEnabled);
    }

    public void RegisterBoosts(
        Lifetime lifetime, Dictionary<string, HeroBoostsDef>? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, string? group = null,
        Func<HeroModel, bool>? stateEnabled = null)
    {
        if (boosts is null) return;
        foreach (var (key, heroBoosts) in boosts) RegisterBoosts(lifetime, key, heroBoosts, boostParams, info, group, stateEnabled);
    }

    /// <summary>Reaches only the heroes that exist now.</summary>
    public void RegisterBoostsForAll(
        Lifetime lifetime, HeroBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, Func<HeroModel, bool>? stateEnabled = null)
    {
        foreach (var hero in Values) RegisterFiltered(lifetime, boosts, boostParams, info, null, hero, stateEnabled);
    }

    public void RegisterFiltered(
        Lifetime lifetime, HeroBoostsDef? boosts, FormulaContext<BigDouble> boostParams, BoostInfo info, Func<HeroModel, bool>? filter, HeroModel itemModel,
        Func<HeroModel, bool>? stateEnabled = null)
    {
        if (filter is null || filter(itemModel))
            itemModel.Boosts.RegisterBoosts(lifetime, boosts, boostParams, info, stateEnabled is null ? null : () => stateEnabled(itemModel));
    }
}

public sealed class HeroesModule : KeyedModelModule<HeroDef, HeroData, HeroModel, HeroesModel>
{
    public override void Setup(ModuleSetup module)
    {
        base.Setup(module);
        module.ProvidesKeyedModel<HeroSkinDef, HeroSkinData, HeroSkinModel, HeroSkinsModel>();
        module.Provides<BotsModel>();
        module.Provides<CargoCollectModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await base.Install(resolver);
        await resolver.RegisterKeyedModel<HeroSkinDef, HeroSkinData, HeroSkinModel, HeroSkinsModel>();
        await resolver.Register<BotsModel>().ToAsync<BotsModel>();
        await resolver.Register<CargoCollectModel>().ToAsync<CargoCollectModel>();
    }
}
