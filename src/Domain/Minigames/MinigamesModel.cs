namespace Grellix.Domain;

/// <summary>All planets, and which one is played.</summary>
public sealed class MinigamesModel : KeyedSingleInstanceModel<MinigameDef, MinigameData, MinigameModel>
{
    readonly GameData gameData;
    readonly LookupCollection<TimedEventDef> events;
    readonly Atom<bool> godMode;
    readonly Computed<string?> openSky;

    public MinigamesModel(
        Lifetime lifetime, Func<MinigameDef, MinigameData, MinigameModel> factory, LookupCollection<MinigameDef> defs, GameData gameData, LookupCollection<TimedEventDef> events)
        : base(lifetime, factory, defs, gameData.MinigamesData.Lookup)
    {
        (this.gameData, this.events) = (gameData, events);
        godMode = new(lifetime, false);
        openSky = new(lifetime, FindOpenSky);
    }

    public new IReadOnlyList<MinigameModel> Values => base.Values;

    /// <summary>The event of the sky that can be flown to now. At most one is open.</summary>
    public string? OpenSky => openSky.Value;

    /// <summary>A sky is open. Who is on a planet plays to the end, even if its time is up.</summary>
    public bool HasAvailableGames => OpenSky is not null || gameData.IsPlayingGalaxySkirmora;

    /// <summary>Never in a run: its begin clears this mark. Who asks where the player is reads <see cref="GameData.IsPlayingGalaxySkirmora"/>.</summary>
    public bool HasActiveGame => base.Values.Exists(static planet => planet.IsStarted);

    /// <summary>None without any planet, as in small places. The HUD asks for it all the time.</summary>
    public MinigameModel? CurrentModel => base.Values is { Count: > 0 } planets ? planets[GlobalIndex] : null;

    public int CurrentModelIndex => GlobalIndex;
    public MinigameModel? LastModel => GetModelByIndex(Values.Count - 1);

    /// <summary>For developers. Not saved.</summary>
    public bool GodModeEnabled { get => godMode.Value; set => godMode.Value = value; }

    int GlobalIndex => Math.Min(Math.Max(gameData.GlobalMinigameIndex.Value, 0), Values.Count - 1);

    public MinigameModel? GetModelByIndex(int index)
    {
        if (index >= 0 && index < Values.Count) return Values[index];
        Log.Error($"There is no planet {index}: they are counted from 0 to {Values.Count - 1}");
        return null;
    }

    public MinigameModel? GetNextModel(out bool isLast)
    {
        isLast = GlobalIndex + 1 >= Values.Count;
        return GetModelByIndex(isLast ? GlobalIndex : GlobalIndex + 1);
    }

    string? FindOpenSky()
    {
        foreach (var record in gameData.TimedEvents.Lookup)
            if (record.IsActive.Value && events.TryGet(record.MyKey, out var def) && def.type == TimedEventType.GalaxySkirmora) return def.key;
        return null;
    }
}

public sealed class MinigamesModule : KeyedModelModule<MinigameDef, MinigameData, MinigameModel, MinigamesModel>
{
    public override void Setup(ModuleSetup module)
    {
        base.Setup(module);
        module.ProvidesKeyedModel<MinigameEventDef, MinigameEventData, MinigameEventModel, MinigameEventsModel>();
        module.ProvidesKeyedModel<MinigameRewardSettingsDef, MinigameRewardSettingsData, MinigameRewardSettingModel, MinigameRewardSettingsModel>();
    }

    public override async Task Install(Resolver resolver)
    {
        await base.Install(resolver);
        await resolver.RegisterKeyedModel<MinigameRewardSettingsDef, MinigameRewardSettingsData, MinigameRewardSettingModel, MinigameRewardSettingsModel>();
        await resolver.RegisterKeyedModel<MinigameEventDef, MinigameEventData, MinigameEventModel, MinigameEventsModel>();
    }
}
