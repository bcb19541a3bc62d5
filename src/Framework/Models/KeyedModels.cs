using System.Diagnostics.CodeAnalysis;
using System.Runtime.ExceptionServices;

namespace Grellix.Framework;

/// <summary>One model for each saved record that has a definition. They appear with the commit that created the record, and stay. Other records are named in the log.</summary>
public abstract class KeyedModelBase<TDef, TData, TModel>(
    Lifetime lifetime,
    Func<TDef, TData, TModel> factory,
    LookupCollection<TDef> defs,
    UdDict<TData> data,
    Func<TData, string> keySelector) : Model(lifetime)
    where TDef : class
    where TData : UdObject
    where TModel : Model<TDef, TData>
{
    protected readonly Func<TData, string> KeySelector = keySelector;

    /// <summary>Rises by one after each pass that made models.</summary>
    protected readonly Atom<int> Version = new(lifetime, 0);

    /// <summary>By the record's own key.</summary>
    protected readonly Dictionary<string, TModel> Models = [];

    readonly List<TModel> models = [];
    readonly HashSet<string> failed = [], unknown = [];

    internal event Action<TModel>? CreateCallback;

    /// <summary>In the order of their making. Who reads it is woken when more come.</summary>
    protected List<TModel> Values
    {
        get
        {
            _ = Version.Value;
            return models;
        }
    }

    public override void Initialize()
    {
        base.Initialize();
        try
        {
            CreateModels();
        }
        finally
        {
            Lifetime.RegisterToEvent<Action>(handler => data.SelfChanged += handler, handler => data.SelfChanged -= handler, CreateModels);
        }
    }

    public bool TryFind(Func<TModel, bool> predicate, [NotNullWhen(true)] out TModel? model) =>
        TryFind(predicate, static (predicate, model) => predicate(model), out model);

    /// <summary>The state goes to the predicate, so that it needn't capture anything.</summary>
    public bool TryFind<TState>(TState state, Func<TState, TModel, bool> predicate, [NotNullWhen(true)] out TModel? model)
    {
        foreach (var candidate in Values)
        {
            if (!predicate(state, candidate)) continue;
            model = candidate;
            return true;
        }

        model = null;
        return false;
    }

    /// <summary>Calls back for each model, now and whenever one comes, until the lifetime ends.</summary>
    public void ProcessEach(Lifetime lifetime, Action<TModel> callback)
    {
        for (var i = 0; i < models.Count; i++) callback(models[i]);
        lifetime.RegisterToEvent(handler => CreateCallback += handler, handler => CreateCallback -= handler, callback);
    }

    /// <summary>Calls back for each model of one definition, now and whenever one comes, until the lifetime ends.</summary>
    public void ProcessEachWithKey(Lifetime lifetime, string? key, Action<TModel> callback)
    {
        if (string.IsNullOrEmpty(key)) return;
        ProcessEach(lifetime, model =>
        {
            if (KeySelector(model.Data) == key) callback(model);
        });
    }

    void CreateModels()
    {
        using var untracked = Reactive.Untracked();
        List<TModel>? made = null;
        List<Exception>? failures = null;

        // All are in the map before the first is initialised, so that they find each other.
        foreach (var record in data)
        {
            var key = record.MyKey;
            if (Models.ContainsKey(key) || failed.Contains(key)) continue;
            if (!defs.TryGet(KeySelector(record), out var def))
            {
                if (unknown.Add(key)) Log.Warning($"The game has no definition for the saved {typeof(TModel).Name} '{key}'");
                continue;
            }

            try
            {
                using var safety = ModelSafety.EnterModelCtor(typeof(TModel));
                var model = factory(def, record);
                Models.Add(key, model);
                (made ??= []).Add(model);
            }
            catch (Exception exception)
            {
                Drop(key, exception);
            }
        }

        if (made is not null)
        {
            foreach (var model in made)
            {
                try
                {
                    model.Initialize();
                }
                catch (Exception exception)
                {
                    Drop(model.Data.MyKey, exception);
                    continue;
                }

                models.Add(model);
                try
                {
                    CreateCallback?.Invoke(model);
                }
                catch (Exception exception)
                {
                    Log.Exception(exception, $"A follower of the new {typeof(TModel).Name} '{model.Data.MyKey}' failed");
                    (failures ??= []).Add(exception);
                }
            }

            Version.Value++;
        }

        if (failures is [var only]) ExceptionDispatchInfo.Throw(only);
        if (failures is not null) throw new AggregateException(failures);

        void Drop(string key, Exception exception)
        {
            Log.Exception(exception, $"The model {typeof(TModel).Name} '{key}' failed and is left out");
            Models.Remove(key);
            failed.Add(key);
            (failures ??= []).Add(exception);
        }
    }

    private protected string WhyMissing(string key) =>
        !defs.TryGet(key, out _) ? "" : failed.Contains(key) ? ": it failed before" : ": nobody has made its saved record";
}

/// <summary>The saved records stand under the keys of their definitions: at most one model for each definition.</summary>
public abstract class KeyedSingleInstanceModel<TDef, TData, TModel>(
    Lifetime lifetime,
    Func<TDef, TData, TModel> factory,
    LookupCollection<TDef> defs,
    UdDict<TData> data) : KeyedModelBase<TDef, TData, TModel>(lifetime, factory, defs, data, static record => record.MyKey)
    where TDef : class
    where TData : UdObject
    where TModel : Model<TDef, TData>
{
    public bool TryGet(string? key, [NotNullWhen(true)] out TModel? model)
    {
        model = null;
        if (key is null) return false;
        _ = Version.Value;
        return Models.TryGetValue(key, out model);
    }

    public TModel Get(string key) =>
        TryGet(key, out var model) ? model : throw new InvalidOperationException($"Model of type {typeof(TModel).Name} with key '{key}' does not exist{WhyMissing(key)}");
}

/// <summary>The saved records stand under ids of their own and name their definition: any number of models for each.</summary>
public abstract class KeyedMultiInstanceModel<TDef, TData, TModel>(
    Lifetime lifetime,
    Func<TDef, TData, TModel> factory,
    LookupCollection<TDef> defs,
    UdDict<TData> data,
    Func<TData, string> keySelector) : KeyedModelBase<TDef, TData, TModel>(lifetime, factory, defs, data, keySelector)
    where TDef : class
    where TData : UdObject
    where TModel : Model<TDef, TData>
{
    public bool TryGetByGuid(string guid, [NotNullWhen(true)] out TModel? model)
    {
        _ = Version.Value;
        return Models.TryGetValue(guid, out model);
    }

    public TModel GetByGuid(string guid) =>
        TryGetByGuid(guid, out var model) ? model : throw new InvalidOperationException($"Model of type {typeof(TModel).Name} with guid '{guid}' not exists");

    /// <summary>All models of one definition, looked up while they are enumerated.</summary>
    public IEnumerable<TModel> EnumerateByKey(string key)
    {
        var models = Values;
        for (var i = 0; i < models.Count; i++)
            if (KeySelector(models[i].Data) == key)
                yield return models[i];
    }
}
