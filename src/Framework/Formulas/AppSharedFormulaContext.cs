namespace Grellix.Framework;

/// <summary>The variables that every formula of the game can read. Features register them by name or answer for whole families.</summary>
/// <remarks>
/// A name that nobody knows yet counts as 0, and the question stays open: as soon as a variable, a resolver or a saved record
/// supplies it, whoever has read the 0 is woken.
/// </remarks>
public sealed class AppSharedFormulaContext : FormulaContext<BigDouble>
{
    readonly ReactiveList<Func<string, Func<BigDouble>?>> resolvers = new();
    readonly Dictionary<string, Question> questions = [];

    /// <summary>The resolver is asked for names that nobody has registered, after those that came before it.</summary>
    public void RegisterVariable(Func<string, Func<BigDouble>?> resolver) => resolvers.Add(resolver);

    public override void RegisterVariable(string name, Func<BigDouble> value)
    {
        base.RegisterVariable(name, value);
        questions.GetValueOrDefault(name)?.AskAgain();
    }

    public override Func<BigDouble> Find(string name)
    {
        if (base.Find(name) is { } variable) return variable;
        if (!questions.TryGetValue(name, out var question)) questions[name] = question = new Question(this, name);
        return question.Read;
    }

    /// <summary>A name that wasn't registered when a formula needed it.</summary>
    sealed class Question
    {
        readonly AppSharedFormulaContext context;
        readonly string name;
        readonly Computed<Func<BigDouble>?> answer;
        Func<BigDouble>? resolved;
        bool isLogged;

        public Question(AppSharedFormulaContext context, string name)
        {
            this.context = context;
            this.name = name;
            answer = new Computed<Func<BigDouble>?>(Lifetime.Eternal, Ask, name: name);
        }

        public BigDouble Read()
        {
            if (answer.Value is { } variable) return variable();
            if (!isLogged) Log.Error($"[FormulaPredicate] Variable '{name}' not exists");
            isLogged = true;
            return BigDouble.Zero;
        }

        public void AskAgain() => answer.Invalidate();

        // What the resolvers read on the way is followed only until one of them answers: its answer holds.
        Func<BigDouble>? Ask()
        {
            if (context.HasVariable(name)) return context.Find(name);
            if (resolved is not null) return resolved;
            foreach (var resolver in context.resolvers)
                if ((resolved = resolver(name)) is not null)
                    break;
            return resolved;
        }
    }
}

public sealed class AppSharedFormulaModule : IScriptableModule
{
    public string Name => "App Shared Formula";

    public void Setup(ScriptableModule.ModuleSetup module) => module.Provides<AppSharedFormulaContext>();

    public Task Install(ScriptableModule.Resolver resolver)
    {
        resolver.Register<AppSharedFormulaContext>().To(new AppSharedFormulaContext());
        return Task.CompletedTask;
    }
}
