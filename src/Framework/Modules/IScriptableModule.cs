namespace Grellix.Framework;

/// <summary>Makes services and publishes them.</summary>
public interface IScriptableModule
{
    string Name { get; }

    bool IsPlatformSupported(string platform) => true;

    /// <summary>Says what the module will provide. Nothing is made yet.</summary>
    void Setup(ScriptableModule.ModuleSetup module);

    /// <summary>Makes and registers what was declared. Whoever is asked for on the way installs first.</summary>
    Task Install(ScriptableModule.Resolver resolver);
}

/// <summary>A module with a place before or after the others. Those of equal priority keep the order of the list.</summary>
public interface IScriptableModuleWithPriority
{
    int Priority { get; }
}

/// <summary>A module whose work goes on after its install. The start waits for it at the end.</summary>
public interface ICompletableModule
{
    Task WaitForCompletionAsync();
}

public static class ScriptableModulePriority
{
    public const int EARLY = -100;
    public const int NORMAL = 0;
    public const int LATE = 100;

    public static int GetPriority(IScriptableModule module) => module is IScriptableModuleWithPriority { Priority: var priority } ? priority : NORMAL;
}

/// <summary>Tells readers of the code where a module belongs. Nothing asks for it.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ScriptableModuleAttribute(string category) : Attribute
{
    public string Category { get; } = category;
}

public static class ScriptableModuleCategory
{
    public const string GAME_CORE = "Game Core";
    public const string GAME_FEATURE = "Game Features";
}

/// <summary>Tells readers of the code for which platform a module is made. Its settings decide.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class RegisterScriptableModulePlatformAttribute(string platform) : Attribute
{
    public string Platform { get; } = platform;
}
