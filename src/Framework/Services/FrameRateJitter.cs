/*
 * Adds a console switch and a system to the world that, while the switch is on, sets a new random
 * frame rate at each update.
 */
namespace Grellix.Framework;

public static class FrameRateJitterGameProperties
{
    public static readonly BoolGamePropertyName FpsJitterEnabled = "fps_jitter";
}

/// <summary>Makes frames come unevenly, so that developers see what depends on their length.</summary>
public sealed class FrameRateJitterSystem(GamePropertiesModel properties) : GameSystem
{
    public override void Update(float dt)
    {
        // The property is read anew each time, so the switch works while the game runs.
        if (properties.Get(FrameRateJitterGameProperties.FpsJitterEnabled)) Frame.Rate = Chance.Whole(20, 60);
    }
}

public sealed class FrameRateJitterModule : IScriptableModule
{
    public string Name => "FrameRate Jitter";

    public void Setup(ScriptableModule.ModuleSetup module)
    {
    }

    public async Task Install(ScriptableModule.Resolver resolver)
    {
        var worldRegistration = await resolver.Get<IWorldRegistration>();
        var world = await resolver.Get<World>();
        (await resolver.Get<ICheatGamePropertiesRegistry>()).In(ConsoleGroups.Clock).Register(FrameRateJitterGameProperties.FpsJitterEnabled);
        // The system is made from the world inside the installer, when a group is being filled,
        // not during this installation.
        worldRegistration.RegisterInstaller(group => group.Add(world.System<FrameRateJitterSystem>()));
    }
}
