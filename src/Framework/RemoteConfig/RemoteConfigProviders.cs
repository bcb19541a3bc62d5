using System.Diagnostics.CodeAnalysis;

namespace Grellix.Framework;

/// <summary>Says which variants of a feature are being tried out.</summary>
public interface IFeatureVariantProvider
{
    bool TryGetVariantsString(string feature, [NotNullWhen(true)] out string? variantsString);
}

/// <summary>Says when timed events begin.</summary>
public interface IEventsProvider
{
    bool TryGetEventsDate(string eventKey, [NotNullWhen(true)] out string? eventDate);
}

/// <summary>Answers from the remote configuration as it is now.</summary>
public sealed class EngineRemoteConfigFeatureVariantProvider(IRemoteConfigService service) : IFeatureVariantProvider
{
    public bool TryGetVariantsString(string feature, [NotNullWhen(true)] out string? variantsString) =>
        service.Current.TryGetString(feature, out variantsString);
}

/// <summary>Answers from the remote configuration as it is now.</summary>
public sealed class EngineRemoteConfigEventsProvider(IRemoteConfigService service) : IEventsProvider
{
    public bool TryGetEventsDate(string eventKey, [NotNullWhen(true)] out string? eventDate) => service.Current.TryGetString(eventKey, out eventDate);
}

static class RemoteConfigExtensions
{
    public static bool TryGetString(this IRemoteConfig? config, string key, [NotNullWhen(true)] out string? value) =>
        (value = config?.HasKey(key) == true ? config.GetString(key) : null) is not null;
}

/// <summary>Fixed dates in place of remote ones, to try events out.</summary>
public sealed class DummyEventsModule : ScriptableModule
{
    public List<EventData> Events { get; init; } = [];

    public override void Setup(ModuleSetup module) => module.Provides<IEventsProvider>();

    public override Task Install(Resolver resolver)
    {
        resolver.Register<IEventsProvider>().To(new DummyEventsProvider(Events));
        return Task.CompletedTask;
    }

    public sealed record EventData(string EventKey, string DateString, bool Enabled = true);
}

public sealed class DummyEventsProvider(IReadOnlyList<DummyEventsModule.EventData> events) : IEventsProvider
{
    public bool TryGetEventsDate(string eventKey, out string eventDate)
    {
        var found = events.FirstOrDefault(one => one.Enabled && one.EventKey == eventKey);
        eventDate = found?.DateString ?? "";
        return found is not null;
    }
}
