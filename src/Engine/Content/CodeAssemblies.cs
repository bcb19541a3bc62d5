/*
 * Walks the references from the loaded assemblies and the entry assembly, and keeps the engine and
 * whatever refers to it directly.
 */
using System.Reflection;

namespace Grellix.Engine;

/// <summary>The program's own code: this assembly and all that refer to it, also those that nothing has used yet.</summary>
public static class CodeAssemblies
{
    /// <summary>
    /// The search runs once, on first use, so an assembly loaded later doesn't join the list.
    /// </summary>
    static readonly Lazy<IReadOnlyList<Assembly>> all = new(static () => [.. Find()]);

    public static IReadOnlyList<Assembly> All => all.Value;

    static IEnumerable<Assembly> Find()
    {
        var engine = typeof(CodeAssemblies).Assembly;
        var name = engine.GetName().Name;
        var seen = new HashSet<string>();
        var open = new Queue<Assembly>(AppDomain.CurrentDomain.GetAssemblies());
        if (Assembly.GetEntryAssembly() is { } entry) open.Enqueue(entry);
        while (open.TryDequeue(out var assembly))
        {
            // The entry assembly is usually among the loaded ones too, and several assemblies can
            // share a reference.
            if (!seen.Add(assembly.FullName!)) continue;
            var references = assembly.GetReferencedAssemblies();
            // An assembly dropped here doesn't have its own references followed either.
            if (assembly != engine && !references.Any(reference => reference.Name == name)) continue;

            yield return assembly;
            if (assembly == engine) continue;
            foreach (var reference in references)
                if (File.Exists(Path.Combine(AppContext.BaseDirectory, reference.Name + ".dll"))) open.Enqueue(Assembly.Load(reference));
        }
    }
}
