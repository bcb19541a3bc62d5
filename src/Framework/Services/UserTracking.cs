namespace Grellix.Framework;

/// <summary>Is there as soon as the player's choice about tracking is known. Modules that need that choice wait for it.</summary>
public interface IUserTrackingService;

public sealed class AlwaysAllowUserTrackingService : IUserTrackingService
{
    public bool IsTrackingAllowed() => true;
}

/// <summary>For builds without a publisher kit, which brings a service of its own.</summary>
public sealed class AlwaysAllowUserTrackingModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<IUserTrackingService>();

    public override Task Install(Resolver resolver)
    {
        resolver.Register<IUserTrackingService>().To(new AlwaysAllowUserTrackingService());
        return Task.CompletedTask;
    }
}
