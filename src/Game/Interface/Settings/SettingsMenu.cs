/*
 * Opens the settings page and builds its content. The flow's runner pushes the page,
 * SettingsMenuState wraps it in a popup, and SettingsMainTabState lists the rows in groups. The
 * rows bring their own states, so this code decides only which of them appear and in what order.
 */
namespace Grellix.Game;

/// <summary>Shows the settings.</summary>
public readonly record struct OpenSettingsFlow : IFlow;

public sealed class OpenSettingsFlowRunner(GameData gameData) : IFlowRunner<OpenSettingsFlow>
{
    /// <summary>On a planet the fight stands until they are closed.</summary>
    public Task Execute(FlowContext context, OpenSettingsFlow flow)
    {
        var page = NavigatorRoutes.PushSettingsMenu(context.RootNavigator);
        // This wait and the caller share one push. The returned task ends when the page is shown,
        // while the detached wait goes on to the route's Closed, so the pause lasts as long as the
        // page. Awaiting it here would hold the caller until then too.
        if (gameData.IsPlayingGalaxySkirmora) RunPages.WhileItStands(context, "Settings", async () => await (await page).Closed).Forget();
        return page;
    }
}

/// <summary>All that the player can set, and the ways to get help.</summary>
public sealed record SettingsMenuWidget : Widget
{
    public Action? OnClose { get; set; }
}

public sealed class SettingsMenuState : BuildState<SettingsMenuWidget>
{
    protected override Widget Build(BuildContext context) => new PopupWidget("POPUP_SETTINGS_MENU")
    {
        OnClose = Widget.OnClose,
        Content = new SettingsMainTabWidget(Widget.OnClose),
    };
}

public sealed record SettingsMainTabWidget(Action? OnClose) : Widget;

public sealed class SettingsMainTabState : BuildState<SettingsMainTabWidget>
{
    /// <summary>What only developers look for stands below the end of the list.</summary>
    const float RoomBeforeDevelopers = 40;

    [Inject] readonly IPylonPrivacy privacy = null!;

    /// <summary>
    /// Where privacy settings must be offered, one button for them takes the place of the links to
    /// the policy and the terms. The choice is made anew at each build. The cast gives both
    /// branches an array type that can be spread into the list.
    /// </summary>
    protected override Widget Build(BuildContext context) => new ScrollListWidget
    {
        CrossAlignment = Alignment.Stretch,
        Gap = 20,
        Children =
        [
            Group("SETTINGS_LANG", new SettingsLangSwitcherWidget()),
            Group("SETTINGS_AUDIO", Toggle(SoundGameProperties.Sound), Toggle(SoundGameProperties.Music), Toggle(SettingsGameProperties.Vibration)),
            Group("SETTINGS_QUALITY",
                Toggle(SettingsGameProperties.HighQuality) with { Detailed = true },
                Toggle(SettingsGameProperties.BatterySave) with { Detailed = true },
                Toggle(SettingsGameProperties.PushNotifications)),
            .. privacy.ShouldShowPrivacySettings()
                ? (Widget[])[new SettingsPrivacyButtonWidget()]
                : [new SettingsPolicyButtonWidget(), new SettingsTermsOfUseButtonWidget()],
            new SettingsSupportButtonWidget(),
            new SettingsUnstuckButtonWidget(),
            new SettingsPlayerIdWidget(CouponsManager.Instance.GetInstallationId()),
            new SettingsGameVersionWidget(Host.Version),
            new ContainerWidget { Width = 1, Height = RoomBeforeDevelopers },
            Group("SETTINGS_DEVELOPER", Toggle(SettingsGameProperties.FrameRateCounter)),
        ],
    };

    static GroupingWidget Group(string key, params Widget[] rows) => new() { GroupingKey2 = key, Content = new ColumnWidget { Children = rows, CrossAlignment = Alignment.Stretch, CrossSize = AxisSize.Greatest, Gap = 12 } };

    /// <summary>
    /// Gives the short form; rows with a description are made from it as a copy with Detailed set.
    /// </summary>
    static SettingsToggleWidget Toggle(BoolGamePropertyName property) => new(property);
}
