namespace Grellix.Domain;

public static partial class CoreConstants
{
    public static class Quests
    {
        /// <summary>Behind a quest's key they name formula variables.</summary>
        public static class Postfixes
        {
            public const string FINISHED = "_Finished";
            public const string STARTED = "_Started";
        }
    }
}
