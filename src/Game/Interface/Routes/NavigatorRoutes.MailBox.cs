namespace Grellix.Game;

public static partial class NavigatorRoutes
{
    public static Task<PageRoute> PushMailBoxMenu(NavigatorState navigator) =>
        Shown(navigator, SlideDown("mail_box_menu", static route => new MailBoxMenuWidget { OnClose = route.Close }));

    /// <param name="navigator">The pages.</param>
    /// <param name="mailGuid">The letter.</param>
    /// <param name="isSealed">Whether the player sees its seal break.</param>
    public static Task<PageRoute> PushMailBoxMessageMenu(NavigatorState navigator, string mailGuid, bool isSealed = false) =>
        Shown(navigator, SlideDown("mail_box_message_menu", route => new MailBoxMessageMenuWidget(mailGuid) { IsSealed = isSealed, OnClose = route.Close }));
}
