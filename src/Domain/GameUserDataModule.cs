/*
 * Creates the saved game, offers it as IGameData and mends its records at install.
 */
namespace Grellix.Domain;

/// <summary>Publishes the saved game with all its records.</summary>
public sealed class GameUserDataModule(ICloudSaves cloudSaves, IRemoteConfigService? remoteConfig = null) : UserDataModuleBase<GameData>(cloudSaves, remoteConfig)
{
    public override void Setup(ModuleSetup module)
    {
        base.Setup(module);
        module.Provides<IGameData>();
    }

    protected override GameData CreateUserData(UdArgs args) => new(args);

    protected override Task Install(Resolver resolver, GameData data)
    {
        resolver.Register<IGameData>().To(data);
        // Both steps change saved records, so they share one transaction scope. They run at each
        // install and must leave an already mended save as it is.
        using (App.Current.UserDataService.Root.BeginTransactionScope())
        {
            data.LevelUpPerkSelection.RepairInconsistentState();
            data.ForgetFormerQuests();
        }

        return Task.CompletedTask;
    }
}
