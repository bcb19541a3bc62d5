namespace Grellix.Engine;

/// <summary>Something that must hold for the content, such as all files of one kind. The check finds the derived classes by itself.</summary>
public abstract class ContentRule
{
    public abstract void Check(ContentCheck check);
}

/// <summary>Reads all files of the open content folders and follows what they refer to, before anybody plays.</summary>
public sealed class ContentCheck
{
    readonly List<Problem> problems = [];
    readonly Dictionary<Type, object> shared = [];

    ContentCheck()
    {
    }

    /// <summary>All mistakes, by file and line.</summary>
    public static IReadOnlyList<Problem> Run()
    {
        Assets.Reopen(); // what was read before has reported its mistakes already
        var check = new ContentCheck();
        check.problems.AddRange(Assets.Problems);
        foreach (var rule in ContentClasses.MakeAll<ContentRule>()) rule.Check(check);
        Assets.Reopen();
        return [.. check.problems.Distinct().OrderBy(static problem => problem.File, StringComparer.Ordinal).ThenBy(static problem => problem.Line)];
    }

    /// <summary>Something that several rules need, such as what they read out of many files. The first one makes it.</summary>
    public T Share<T>(Func<ContentCheck, T> make) where T : class
    {
        if (shared.TryGetValue(typeof(T), out var one)) return (T)one;
        var made = make(this);
        shared[typeof(T)] = made;
        return made;
    }

    public void Report(Problem problem) => problems.Add(problem);

    public void Report(string file, int line, string message) => Report(new Problem(file, line, message));

    /// <summary>All files that something reads: pictures, sounds …</summary>
    sealed class ReadableFiles : ContentRule
    {
        public override void Check(ContentCheck check)
        {
            foreach (var reader in ContentClasses.MakeAll<AssetReader>())
                foreach (var address in Assets.Find(reader.Kind.Label))
                    if (Assets.Has(reader.Kind, address)) Read(reader, Assets.FileOf(reader.Kind, address), address, check);
        }

        static void Read(AssetReader reader, AssetFile file, string address, ContentCheck check)
        {
            try
            {
                reader.ReadAny(address, file.Path);
            }
            catch (Exception exception)
            {
                check.Report(file.Name, 1, $"This can't be read: {exception.Message}");
            }
        }
    }

    /// <summary>Every template and every scene.</summary>
    sealed class ObjectFiles : ContentRule
    {
        public override void Check(ContentCheck check)
        {
            foreach (var kind in (AssetKind[])[AssetKind.Templates, AssetKind.Scenes])
                foreach (var address in Assets.Find(kind.Label))
                    if (Assets.Has(kind, address)) Blueprint.Read(kind, address, check.problems);
        }
    }
}
