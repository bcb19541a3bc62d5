using System.Numerics;

namespace Grellix.Domain;

/// <summary>Names and values that several places of the code share. Each feature keeps its group in its own folder.</summary>
public static partial class CoreConstants
{
    public const string EMPTY_SCENE = "scenes/Empty";
    public const string DROP_ANIMATION_SCENE = "scenes/DropAnimationScene";
    public const string NO_ADS_ITEM = "NoAds";

    /// <summary>Pages of the publisher.</summary>
    public static class Urls
    {
        public static string TermsOfUse { get; set; } = "https://example.com/terms";

        public static string Policy { get; set; } = "https://example.com/privacy";

        /// <summary>There is somebody who has written them. Until then no page leads there.</summary>
        public static bool AreReal => !TermsOfUse.Contains("example.com", StringComparison.Ordinal) && !Policy.Contains("example.com", StringComparison.Ordinal);

        /// <summary>Where players write to when they need help.</summary>
        public static string SupportMail { get; set; } = NoMail;

        /// <summary>Somebody reads what is written to it.</summary>
        public static bool HasSupportMail => SupportMail != NoMail;

        const string NoMail = "support@example.com";
    }

    public static class WorldPositions
    {
        public static readonly Vector3 FirstWorldRocketPadPosition = new(69, 0, 164);
    }
}
