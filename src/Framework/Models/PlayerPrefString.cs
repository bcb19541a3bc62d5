namespace Grellix.Framework;

/// <summary>A text in the preferences of this machine. Anybody can read them there: nothing secret belongs here.</summary>
public sealed class PlayerPrefString(string key, string defaultValue = "") : PlayerPrefProperty<string>(key)
{
    protected override string OnRetrieveValue() => Preferences.Get(key, defaultValue);

    protected override void OnSaveValue(string value) => Preferences.Set(key, value);
}
