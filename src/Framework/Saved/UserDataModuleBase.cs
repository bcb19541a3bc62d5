using System.Reflection;

namespace Grellix.Framework;

/// <summary>Loads the saved game before anything else and publishes it: the root record, and each record in one of its fields.</summary>
public abstract class UserDataModuleBase<T>(ICloudSaves cloudSaves, IRemoteConfigService? remoteConfig) : ScriptableModule, IScriptableModuleWithPriority
    where T : UdObject
{
    static readonly FieldInfo[] autoProvidedFields =
        [.. typeof(T).GetFields(BindingFlags.Instance | BindingFlags.Public).Where(field => field.FieldType.IsSubclassOf(typeof(UdObject)))];

    public int Priority => ScriptableModulePriority.EARLY;

    protected abstract T CreateUserData(UdArgs args);

    public override void Setup(ModuleSetup module)
    {
        module.Provides<T>();
        module.Provides<IUserDataService>();
        module.Provides<ICloudSaves>();
        module.ProvidesDynamic(type => FindField(type) is not null);
    }

    public sealed override async Task Install(Resolver resolver)
    {
        var lifetime = await resolver.Get<Lifetime>();
        var service = new UserDataService<T>(lifetime, await resolver.Get<IAnalytics>(), CreateUserData, cloudSaves, remoteConfig);
        await service.LoadOrCreateUserData();
        resolver.Register<IUserDataService>().To(service);
        resolver.Register<ICloudSaves>().To(cloudSaves);
        App.Current.SetUserDataService(service);

        var data = service.UserData.Value;
        resolver.Register<T>().To(data);
        resolver.RegisterDynamic(type => FindField(type)?.GetValue(data));
        UserDataEvents.Start(service, lifetime);

#if DEVELOPERS
        // At the end of the start: the debug console itself needs the saved game.
        (await resolver.Get<IWorldRegistration>()).RegisterInstaller(static _ => App.Current.Container.Get<ICheatButtonsRegistry>()
            .RegisterAction("Show UserData Selector After Restart", static () => UserDataUI.ShowUserDataSelectorOnce = true));
#endif
        await Install(resolver, data);
    }

    /// <summary>Registers what the game adds.</summary>
    protected virtual Task Install(Resolver resolver, T data) => Task.CompletedTask;

    static FieldInfo? FindField(Type type) => Array.Find(autoProvidedFields, field => field.FieldType == type);
}
