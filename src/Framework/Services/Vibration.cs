namespace Grellix.Framework;

/// <summary>Shakes the device, if it can.</summary>
public interface IVibration
{
    void PlayWarning();
}

/// <summary>A computer has nothing to shake: the log says when a device would.</summary>
public sealed class Vibration(GamePropertiesModel properties) : IVibration
{
    public void PlayWarning()
    {
        if (properties.Get(SettingsGameProperties.Vibration)) Log.Information("Vibration: warning");
    }
}

public sealed class VibrationModule : ScriptableModule
{
    public override void Setup(ModuleSetup module) => module.Provides<IVibration>();

    public override Task Install(Resolver resolver) => resolver.Register<IVibration>().ToAsync<Vibration>();
}
