/*
 * Holds the string keys of the ascension ranks; AscendTiersModel appends a rank number to the
 * prefixes, so rank 3 gives "Rank_3".
 */
namespace Grellix.Domain;

public static partial class CoreConstants
{
    public static class Ascend
    {
        public const string TITLE = "POPUP_Ascension";
        public const string FINISHED = "Finished";
        public const string RANK_LEVEL = "RankLevel";
        public const string RANK_PREFIX = "Rank_";
        public const string PROFILE_PREFIX = "Rank_Profile_";
    }
}
