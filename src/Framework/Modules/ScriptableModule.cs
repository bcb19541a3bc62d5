namespace Grellix.Framework;

/// <summary>The base of the game's own modules. Their settings stand in the list of modules.</summary>
public abstract partial class ScriptableModule : IScriptableModule
{
    public string Name { get; init; }

    /// <summary>Whether <see cref="Platforms"/> names those that are left out, or the only ones that take part.</summary>
    public bool AnyPlatform { get; init; } = true;

    public IReadOnlyList<string> Platforms { get; init; } = [];

    protected ScriptableModule() => Name = GetType().Name;

    public bool IsPlatformSupported(string platform) => AnyPlatform ^ Platforms.Contains(platform);

    public abstract void Setup(ModuleSetup module);

    public abstract Task Install(Resolver resolver);

    /// <summary>Takes a module's declarations.</summary>
    public readonly struct ModuleSetup
    {
        readonly ScriptableModuleInstaller installer;
        readonly IScriptableModule module;

        internal ModuleSetup(ScriptableModuleInstaller installer, IScriptableModule module)
        {
            this.installer = installer;
            this.module = module;
        }

        public void Provides<T>() where T : class => Provides(typeof(T));

        /// <summary>For types known at run time only.</summary>
        public void Provides(Type type) => installer.RegisterTypeProvider(type, module);

        public void ProvidesFactory<T1, T2, TResult>() => Provides<Func<T1, T2, TResult>>();

        /// <summary>The module serves all types that the filter accepts and that nobody declared outright.</summary>
        public void ProvidesDynamic(Func<Type, bool> filter) => installer.RegisterDynamicTypeProvider(filter, module);
    }

    /// <summary>An object could not be made by injection.</summary>
    public sealed class ScriptableModuleTypeResolveException(string message, Exception cause) : Exception(message, cause);
}
