namespace Grellix.Game;

/// <summary>Rows that do something when they are tapped. Their key names their text.</summary>
public interface ISettingsButtonState : IViewState
{
    string SettingKey { get; }

    void OnClick();
}

public sealed class SettingsButtonView : AutoView<ISettingsButtonState>
{
    protected override AutoViewEventBinding[] Events => [this.Event("on_click", () => State.OnClick())];
}

/// <summary>What the player allows with his data.</summary>
public sealed record SettingsPrivacyButtonWidget : Widget;

public sealed class SettingsPrivacyButtonState : ViewState<SettingsPrivacyButtonWidget>, ISettingsButtonState
{
    [Inject] readonly IPylonPrivacy privacy = null!;

    public override string View => UiConstants.Views.Settings.SettingsButton;

    public string SettingKey => "PrivacySettings";

    public void OnClick() => privacy.ShowPrivacySettings();
}

public sealed record SettingsPolicyButtonWidget : Widget;

public sealed class SettingsPolicyButtonState : ViewState<SettingsPolicyButtonWidget>, ISettingsButtonState
{
    public override string View => UiConstants.Views.Settings.SettingsButton;

    public string SettingKey => "PrivacyPolicy";

    public void OnClick() => Host.OpenAddress(CoreConstants.Urls.Policy).Forget();
}

public sealed record SettingsTermsOfUseButtonWidget : Widget;

public sealed class SettingsTermsOfUseButtonState : ViewState<SettingsTermsOfUseButtonWidget>, ISettingsButtonState
{
    public override string View => UiConstants.Views.Settings.SettingsButton;

    public string SettingKey => "TermsOfUse";

    public void OnClick() => Host.OpenAddress(CoreConstants.Urls.TermsOfUse).Forget();
}

/// <summary>Signs in to a phone's games. A computer has none, and no list holds it.</summary>
public sealed record SettingsGamesServicesButtonWidget : Widget;

public sealed class SettingsGamesServicesButtonState : ViewState<SettingsGamesServicesButtonWidget>, ISettingsButtonState
{
    public override string View => UiConstants.Views.GamesServices.GpgsButton;

    public string SettingKey => "LogInGoogleGamesServices";

    public void OnClick()
    {
    }
}

/// <summary>The same for a phone's storage.</summary>
public sealed record SettingsICloudButtonWidget : Widget;

public sealed class SettingsICloudButtonState : ViewState<SettingsICloudButtonWidget>, ISettingsButtonState
{
    public override string View => UiConstants.Views.IOSCloudStorage.CloudStorageButton;

    public string SettingKey => "LogInAppleCloudStorage";

    public void OnClick()
    {
    }
}

/// <summary>Writes to those who help.</summary>
public sealed record SettingsSupportButtonWidget : Widget;

public sealed class SettingsSupportButtonState(World world, LocationsModel locations) : ViewState<SettingsSupportButtonWidget>, ISettingsButtonState
{
    public override string View => UiConstants.Views.Settings.SettingsButton;

    public string SettingKey => "ContactUs";

    public void OnClick() => Write().Forget();

    /// <summary>Many computers have no program for letters. Then the player writes here, and sends it as he likes.</summary>
    async Task Write()
    {
        if (!await Host.OpenAddress(SupportLetter.Link(locations.Main.CurrentLevel))) await world.InitiateFlowOfTap(new SupportPopupFlow());
    }
}
