/*
 * Holds the rows of the settings page: toggles, the language switcher, the player's id and the
 * version. Each row is a widget with its data, a state that reads or changes the game, and a view
 * that binds the template's events or variables to that state. The states keep no copy of a
 * setting, but read it from its owner whenever asked.
 */
namespace Grellix.Game;

/// <summary>Switches one thing on and off.</summary>
public sealed record SettingsToggleWidget(BoolGamePropertyName Property) : Widget
{
    /// <summary>Says below its name what it does.</summary>
    public bool Detailed { get; set; }
}

public interface ISettingsToggleState : IViewState
{
    string SettingKey { get; }

    bool IsOn { get; }

    void Toggle();
}

public sealed class SettingsToggleState(World world) : ViewState<SettingsToggleWidget>, ISettingsToggleState
{
    [Inject] readonly GamePropertiesModel properties = null!;
    [Inject] readonly ISoundEffectService sounds = null!;

    /// <summary>
    /// Both templates work with the same state, so Detailed changes the look and not what a tap
    /// does.
    /// </summary>
    public override string View => Widget.Detailed ? UiConstants.Views.Settings.SettingsDetailedToggle : UiConstants.Views.Settings.SettingsToggle;

    public string SettingKey => Widget.Property.Name;

    /// <summary>
    /// Read afresh each time, which Toggle relies on: the same property gives the old value before
    /// the command and the new one after it.
    /// </summary>
    public bool IsOn => properties.Get(Widget.Property);

    public void Toggle()
    {
        // The order matters. The new value is worked out from the old one first, then saved, and
        // only then is IsOn asked again. Switching sound on goes from false to true and plays the
        // click; switching it off ends with false and plays nothing here.
        world.Execute(new SetBoolGamePropertyCommand(Widget.Property, !IsOn));
        App.Current.UserDataService.SaveUserData(); // who has silenced the game wants it silent, whatever happens next
        if (Widget.Property == SoundGameProperties.Sound && IsOn) sounds.PlayOneShot(SoundKeys.Button); // the tap itself was still silent
    }
}

public sealed class SettingsToggleView : AutoView<ISettingsToggleState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("toggle_clicked", () => State.Toggle())];
}

/// <summary>Goes through the languages.</summary>
public sealed record SettingsLangSwitcherWidget : Widget;

public interface ISettingsSwitcherState : IViewState
{
    string SettingKey { get; }

    string SettingValue { get; }

    void Switch();
}

public sealed class SettingsLangSwitcherState : ViewState<SettingsLangSwitcherWidget>, ISettingsSwitcherState
{
    public override string View => UiConstants.Views.Settings.SettingsSwitcher;

    public string SettingKey => "Lang";

    public string SettingValue => LocalizationService.SelectedLang;

    public void Switch()
    {
        List<string> languages = [.. LocalizationService.Languages];
        // Takes the next language and starts over after the last: with three, index 2 leads to (2
        // + 1) % 3 = 0. A selected language that isn't in the list has index -1 and so leads to
        // the first. The check on Count keeps the remainder from dividing by zero.
        if (languages.Count > 0) LocalizationService.SelectedLang = languages[(languages.IndexOf(SettingValue) + 1) % languages.Count];
    }
}

public sealed class SettingsSwitcherView : AutoView<ISettingsSwitcherState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("switch_clicked", () => State.Switch())];
}

/// <summary>Whoever asks for help is asked for it.</summary>
public sealed record SettingsPlayerIdWidget(string PlayerId) : Widget;

public interface ISettingsPlayerIdState : IViewState
{
    string PlayerId { get; }

    void CopyId();
}

public sealed class SettingsPlayerIdState : ViewState<SettingsPlayerIdWidget>, ISettingsPlayerIdState
{
    public override string View => UiConstants.Views.Settings.PlayerId;

    public string PlayerId => Widget.PlayerId;

    /// <summary>
    /// Copies the manager's id, not the widget's text. They agree because the settings page fills
    /// the row from the same manager.
    /// </summary>
    public void CopyId() => CouponsManager.Instance.CopyInstallationId();
}

public sealed class SettingsPlayerIdView : AutoView<ISettingsPlayerIdState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("copy_id", Copy)];

    /// <summary>
    /// The trigger comes after the copy, so the row doesn't report success if copying throws.
    /// </summary>
    void Copy()
    {
        State.CopyId();
        Element.SetTrigger("copied");
    }
}

public sealed record SettingsGameVersionWidget(string Version) : Widget;

public interface ISettingsGameVersionState : IViewState
{
    string Version { get; }
}

public sealed class SettingsGameVersionState : ViewState<SettingsGameVersionWidget>, ISettingsGameVersionState
{
    public override string View => UiConstants.Views.Settings.GameVersion;

    public string Version => Widget.Version;
}

public sealed class SettingsGameVersionView : AutoView<ISettingsGameVersionState>
{
    protected override AutoViewVariableBinding[] Variables => [this.Variable("game_version", () => State.Version, Host.Version)];
}
