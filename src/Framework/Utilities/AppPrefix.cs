using System.Reflection;

namespace Grellix.Framework;

/// <summary>Names the application in its files. One of its assemblies carries the name.</summary>
public static class AppPrefix
{
    const string DEFAULT_APP = "DEFAULT";

    static string? cachedAppPrefix;

    public static string Current
    {
        get
        {
            cachedAppPrefix ??= AppDomain.CurrentDomain.GetAssemblies()
                .Select(static assembly => assembly.GetCustomAttribute<RegisterAppPrefixAttribute>()?.Prefix)
                .FirstOrDefault(static prefix => prefix is not null);
            if (cachedAppPrefix is not null) return cachedAppPrefix;
            Log.Error("No RegisterAppPrefix attribute registered in any assembly");
            return DEFAULT_APP;
        }
    }
}

[AttributeUsage(AttributeTargets.Assembly)]
public sealed class RegisterAppPrefixAttribute(string prefix) : Attribute
{
    public string Prefix { get; } = prefix;
}

/// <summary>Names a build symbol that the marked assembly knows. Nothing asks for it.</summary>
[AttributeUsage(AttributeTargets.Assembly, AllowMultiple = true)]
public sealed class ScriptingDefineSuggestionAttribute(string define) : Attribute
{
    public string Define { get; } = define;
}
