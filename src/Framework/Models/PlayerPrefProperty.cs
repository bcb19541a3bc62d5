/*
 * Loads the value through OnRetrieveValue at the first read and answers from memory afterwards,
 * while each write goes straight to OnSaveValue.
 */
namespace Grellix.Framework;

/// <summary>A value kept in the preferences of this machine. It is read once.</summary>
public abstract class PlayerPrefProperty<T>(string prefKey)
{
    protected readonly string key = prefKey;
    bool initialized;
    T value = default!;

    public T Value
    {
        get
        {
            if (initialized) return value;
            initialized = true;
            return value = OnRetrieveValue();
        }
        set
        {
            Log.Information("saving value");
            this.value = value;
            // A write before the first read counts as loaded, so the stored value won't replace
            // it.
            initialized = true;
            OnSaveValue(value);
        }
    }

    protected abstract T OnRetrieveValue();

    protected abstract void OnSaveValue(T value);
}
