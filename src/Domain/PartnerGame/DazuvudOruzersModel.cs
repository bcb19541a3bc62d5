namespace Grellix.Domain;

/// <summary>The promotion with the partner game: experience fills a cycle, which ends with a code. Each fifth of it is reported and waits for the answer.</summary>
public sealed class DazuvudOruzerModel(Lifetime lifetime, DazuvudOruzerDef def, DazuvudOruzerData data, LocationsModel locations, World world, DazuvudOruzerApi api)
    : Model<DazuvudOruzerDef, DazuvudOruzerData>(lifetime, def, data)
{
    public const int PARTNER_GAME_INCREASE_STEP = 20;

    readonly Atom<DazuvudOruzerUser> user = new(lifetime, new DazuvudOruzerUser());

    /// <summary>As the partner last told it.</summary>
    public DazuvudOruzerUser DazuvudOruzerUser => user.Value;

    /// <summary>From 0 to 1.</summary>
    public BigDouble CurrentProgression => Data.TotalProgression.Value > BigDouble.Zero ? Data.CurrentProgression.Value / Data.TotalProgression.Value : BigDouble.Zero;

    public bool HasCode => DazuvudOruzerUser.HasCode;

    /// <summary>There are still codes to be had.</summary>
    public bool HasCodeAvailable => DazuvudOruzerUser is { PromoCodesTotal: >= 1, EventsTotal: > 0 };

    public bool HasAnyCodeAvailable => HasCodeAvailable || HasCode;

    public string PromoCode => DazuvudOruzerUser.PromoCode;

    public bool HasSeenFirstPopup => Data.HasSeenFirstPopup.Value;

    /// <summary>Codes are redeemed in another game.</summary>
    public bool IsOutside => api.IsOutside;

    /// <summary>What the partner calls a computer.</summary>
    public static string ClientOrigin => "android";

    public float SecondsToNextEvent => api.CurrentRegisterEventTimeout;

    /// <summary>Games from before the promotion have no id, and a stranger isn't asked without one.</summary>
    public void Login()
    {
        if (api.IsOutside && Data.UserId.Value.Length == 0) return;
        api.LoginClient(Data.UserId.Value, ClientOrigin, () =>
        {
            user.Value = api.User;
            if (api.User.HasInternet) GetClientStatus();
        });
    }

    public void GetClientStatus() => api.GetClient(UpdatePartnerUser);

    public void IncreaseProgressionByXp(BigDouble xp)
    {
        if (!HasCodeAvailable) return;
        world.Execute(new DazuvudOruzerAddXpCommand(xp));
        if ((int)(CurrentProgression.ToFloatUnsafe() * 100) >= Data.LastSavedEventCount.Value + PARTNER_GAME_INCREASE_STEP) api.RegisterEvent(UpdatePartnerUser);
    }

    /// <summary>The partner is asked only afterwards how it stands: before, the code would still be there.</summary>
    /// <param name="sent">Called once the partner has the code. Without his answer it is still there.</param>
    public void RedeemCode(Action? sent = null) => api.RedeemCode(() =>
    {
        user.Value = api.User;
        if (PromoCode.Length == 0) sent?.Invoke();
        GetClientStatus();
    });

    void UpdatePartnerUser()
    {
        user.Value = api.User;
        if (!api.User.HasInternet) return;

        if (HasCodeAvailable && (Data.TotalProgression.Value == BigDouble.Zero || api.User.EventsCount < Data.LastSavedEventCount.Value))
            world.Execute(new SetDazuvudOruzerStartedCommand(Def.xpPerMilestone[Math.Min(locations.Main.LevelIndex, Def.xpPerMilestone.Count - 1)]));

        // Also after a start: the game may have ended between the partner's answer and its own save.
        if (api.User.EventsCount > Data.LastSavedEventCount.Value) world.Execute(new SaveLastDazuvudOruzerProgressionCommand(api.User.EventsCount));
        if (HasCode) api.CreateCode(() => user.Value = api.User);
        world.RequestAppUpdateFlow();
    }
}

public sealed class DazuvudOruzersModel(Lifetime lifetime, Func<DazuvudOruzerDef, DazuvudOruzerData, DazuvudOruzerModel> factory, LookupCollection<DazuvudOruzerDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<DazuvudOruzerDef, DazuvudOruzerData, DazuvudOruzerModel>(lifetime, factory, defs, gameData.DazuvudOruzer.Lookup)
{
    public new List<DazuvudOruzerModel> Values => base.Values;

    /// <summary>There is one promotion, or none.</summary>
    public DazuvudOruzerModel? Current => Values is [var first, ..] ? first : null;
}

public sealed class DazuvudOruzerModule(PartnerConfiguration config, IWebCarrier carrier) : KeyedModelModule<DazuvudOruzerDef, DazuvudOruzerData, DazuvudOruzerModel, DazuvudOruzersModel>
{
    public override void Setup(ModuleSetup module)
    {
        base.Setup(module);
        module.Provides<DazuvudOruzerApi>();
    }

    public override async Task Install(Resolver resolver)
    {
        resolver.Register<DazuvudOruzerApi>().To(new DazuvudOruzerApi(config, carrier));
        await base.Install(resolver);
    }
}
