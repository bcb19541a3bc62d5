namespace Grellix.Domain;

/// <summary>The simulated leaderboard of an event.</summary>
[DDEObject]
public sealed class TimedEventLeaderboardDef
{
    [DDE("key")] public string key;
    /// <summary>Whose leaderboard it is.</summary>
    [DDE("event_key"), DDEExternalKey(typeof(TimedEventDef))] public string eventKey;
    /// <summary>What the places are given for.</summary>
    [DDE("rating_currency"), DDEExternalKey(typeof(CurrencyDef))] public string ratingCurrency;
    /// <summary>The rivals gather for so many minutes, then all of them have more.</summary>
    [DDE("position_update_rate")] public float positionUpdateRate;
    /// <summary>What stands round the list.</summary>
    [DDE("menu_ui", null), DDEAsset(ContentKind.View)] public string? customMenuUi;
    /// <summary>One row.</summary>
    [DDE("item_ui", null), DDEAsset(ContentKind.View)] public string? customItemUi;
    /// <summary>The player's row.</summary>
    [DDE("item_player_ui", null), DDEAsset(ContentKind.View)] public string? customItemPlayerUi;
    /// <summary>Which places it has.</summary>
    [DDE("positions_group"), DDEExternalKey(typeof(LeaderboardPositionDef), Column = "group")] public string positionsGroup;
    /// <summary>How fast the rivals gather.</summary>
    [DDE("rating_type", RatingType.Default)] public RatingType ratingType;
}

public enum RatingType
{
    Default = 0,
    Halloween = 1,
    /// <summary>From each place to the next it is the same share of what one has, so whoever goes on gathering keeps passing somebody.</summary>
    Race = 2,
}
