/*
 * Holds a value that starts from a remote text, converted to T, or from a default when there is no
 * usable text. The constructor loads once; ReloadFromFirebase loads again and ResetToDefault goes
 * back, both through the Value setter, so that listeners hear of it. Loading and conversion
 * failures are logged and end in the default instead of an exception.
 */
using System.Globalization;

namespace Grellix.Framework;

/// <summary>A tuning value that can be changed remotely. It is read once, and again on request.</summary>
public sealed class FirebaseVariable<T> : IEquatable<T>
{
    readonly IPylonAnalytics pylonAnalytics;
    T value;

    public FirebaseVariable(string firebaseKey, T defaultValue)
    {
        FirebaseKey = firebaseKey;
        DefaultValue = defaultValue;
        pylonAnalytics = World.Default.Get<IPylonAnalytics>();
        Log.Information($"Initialize FirebaseVariable => {firebaseKey}");
        // Must come last: loading reads the key, the default and the service set above. Without a
        // key nothing is looked up. The field is set directly, so no event is raised.
        value = string.IsNullOrEmpty(firebaseKey) ? defaultValue : LoadValueFromFirebase();
    }

    /// <summary>Raised with each assignment, also of an equal value.</summary>
    public event Action<T>? OnValueChanged;

    /// <summary>The same with the new and the previous value.</summary>
    public event Action<T, T>? OnValueChangedWithPrevious;

    public T Value
    {
        get => value;
        set
        {
            // The field changes before the events, so a handler that reads Value already sees the
            // new one. A handler that throws leaves the new value in place and keeps later
            // handlers from being called.
            var previous = this.value;
            this.value = value;
            OnValueChanged?.Invoke(value);
            OnValueChangedWithPrevious?.Invoke(value, previous);
        }
    }

    public T DefaultValue { get; }

    public string FirebaseKey { get; }

    public void ResetToDefault() => Value = DefaultValue;

    /// <summary>
    /// A failed load assigns the default, not the value held so far: with default 5 and current
    /// value 8, an empty remote text gives 5 and raises both events.
    /// </summary>
    public void ReloadFromFirebase()
    {
        if (string.IsNullOrEmpty(FirebaseKey)) Log.Warning("Firebase key is empty. Cannot reload from Firebase.");
        else Value = LoadValueFromFirebase();
    }

    public static implicit operator T(FirebaseVariable<T> variable) => variable.Value;

    public bool Equals(T? other) => EqualityComparer<T>.Default.Equals(value, other);

    /// <summary>
    /// Compares current values only; two variables with different keys can be equal. Null is never
    /// equal, even if the value held is null.
    /// </summary>
    public override bool Equals(object? obj) => obj switch
    {
        FirebaseVariable<T> other => Equals(other.Value),
        T other => Equals(other),
        _ => false,
    };

    /// <summary>
    /// Follows the current value, so the variable mustn't change while it is a key in a hash-based
    /// collection.
    /// </summary>
    public override int GetHashCode() => value?.GetHashCode() ?? 0;

    public override string ToString() => value?.ToString() ?? "";

    T LoadValueFromFirebase()
    {
        try
        {
            var text = pylonAnalytics.GetStringValue(FirebaseKey);
            if (!string.IsNullOrEmpty(text)) return ConvertFromString(text);
            Log.Information($"Failed to load Firebase value for key '{FirebaseKey}': Using default value => {DefaultValue}");
        }
        catch (Exception exception)
        {
            Log.Error($"Failed to load Firebase value for key '{FirebaseKey}': {exception.Message}. Using default value.");
        }

        return DefaultValue;
    }

    T ConvertFromString(string text)
    {
        // The invariant culture reads "1.5" alike everywhere. For an int, "abc" is a format error
        // and "3000000000" an overflow; both give the default. Other exceptions are caught by
        // LoadValueFromFirebase, with the same result.
        try
        {
            return (T)Convert.ChangeType(text, typeof(T), CultureInfo.InvariantCulture);
        }
        catch (Exception exception) when (exception is FormatException or OverflowException or InvalidCastException)
        {
            Log.Warning($"Failed to convert '{text}' to {typeof(T).Name} for key '{FirebaseKey}'. Using default value. Error: {exception.Message}");
            return DefaultValue;
        }
    }
}
