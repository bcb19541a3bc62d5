/*
 * Lets code and formulas read typed values by name from the saved game, and keeps chosen ones
 * equal to live functions. A read takes the record in UdGamePropertiesData, or else the default
 * that the name carries. Registering an auto-synced property only puts it on a list; the saved
 * copy changes when SyncGamePropertiesCommand walks that list, with IsSynced telling it when to
 * stop.
 */
namespace Grellix.Framework;

/// <summary>Named values in the saved game. Formulas read them by name as soon as they are written for the first time.</summary>
public sealed class GamePropertiesModel : Model
{
    readonly Computed<bool> isSynced;

    public GamePropertiesModel(Lifetime lifetime, UdGamePropertiesData data, AppSharedFormulaContext formulaContext) : base(lifetime)
    {
        Data = data;
        isSynced = new(lifetime, AreAllSynced);
        formulaContext.RegisterVariable(FindFormulaVariable);
    }

    public UdGamePropertiesData Data { get; }

    public ReactiveList<IAutoSyncedProperty> AutoSyncedProperties { get; } = new();

    /// <summary>All saved copies equal their live values.</summary>
    public bool IsSynced => isSynced.Value;

    public bool Get(BoolGamePropertyName name) => Data.TryGetBool(name.Name, out var value) ? value : name.DefaultValue;

    public int Get(IntGamePropertyName name) => Data.TryGetInt(name.Name, out var value) ? value : name.DefaultValue;

    public float Get(FloatGamePropertyName name) => Data.TryGetFloat(name.Name, out var value) ? value : name.DefaultValue;

    /// <summary>From the next <see cref="SyncGamePropertiesCommand"/> on, the property is a saved copy of what the function gives.</summary>
    public void RegisterAutoSyncedProperty(Lifetime lifetime, BoolGamePropertyName name, Func<bool> actual) =>
        Register(lifetime, new AutoSyncedProperty<bool>(name.Name, actual, Data.TryGetBool, Data.SetBool));

    public void RegisterAutoSyncedProperty(Lifetime lifetime, IntGamePropertyName name, Func<int> actual) =>
        Register(lifetime, new AutoSyncedProperty<int>(name.Name, actual, Data.TryGetInt, Data.SetInt));

    public void RegisterAutoSyncedProperty(Lifetime lifetime, FloatGamePropertyName name, Func<float> actual) =>
        Register(lifetime, new AutoSyncedProperty<float>(name.Name, actual, Data.TryGetFloat, Data.SetFloat));

    /// <summary>
    /// Bracket pairs the adding with the removal, so a property leaves the list when its lifetime
    /// ends. Its saved record stays.
    /// </summary>
    void Register(Lifetime lifetime, IAutoSyncedProperty property) =>
        lifetime.Bracket(AutoSyncedProperties.Add, one => AutoSyncedProperties.Remove(one), property);

    /// <summary>
    /// An empty list counts as synced, so the sync command then neither writes nor throws.
    /// </summary>
    bool AreAllSynced()
    {
        foreach (var property in AutoSyncedProperties)
            if (!property.IsSynced)
                return false;
        return true;
    }

    /// <summary>
    /// Gives a function rather than a value, so a formula sees later changes too. Booleans win over
    /// ints and ints over floats if a name occurs in several. The default of a typed name plays no
    /// part: with IntGamePropertyName("x", 5) and no record, Get returns 5, but a formula finds no
    /// variable.
    /// </summary>
    Func<BigDouble>? FindFormulaVariable(string name) =>
        Data.Booleans.ContainsKey(name) ? () => Get((BoolGamePropertyName)name) ? 1 : 0
        : Data.Ints.ContainsKey(name) ? () => Get((IntGamePropertyName)name)
        : Data.Floats.ContainsKey(name) ? () => Get((FloatGamePropertyName)name)
        : null;
}

/// <summary>A property that mirrors a live value.</summary>
public interface IAutoSyncedProperty
{
    bool IsSynced { get; }

    void SyncIfRequired();
}

/// <summary>
/// Needed because Func can't describe an out parameter.
/// </summary>
delegate bool DataGetter<T>(string name, out T value);

sealed class AutoSyncedProperty<T>(string name, Func<T> actualGetter, DataGetter<T> dataGetter, Action<string, T> dataSetter) : IAutoSyncedProperty
{
    /// <summary>
    /// A missing record counts as not synced, even if the live value equals the default. So a live
    /// 0 that was never saved is still written once, and formulas can then find the name.
    /// </summary>
    public bool IsSynced => dataGetter(name, out var saved) && EqualityComparer<T>.Default.Equals(saved, actualGetter());

    public void SyncIfRequired()
    {
        // The live function may run twice here, for the comparison and for the value to save, so
        // it should have no side effects.
        if (!IsSynced) dataSetter(name, actualGetter());
    }
}

public sealed class GamePropertiesModule : IScriptableModule
{
    public string Name => "Game Properties";

    public void Setup(ScriptableModule.ModuleSetup module) => module.Provides<GamePropertiesModel>();

    public Task Install(ScriptableModule.Resolver resolver) => resolver.Register<GamePropertiesModel>().ToAsync<GamePropertiesModel>();
}
