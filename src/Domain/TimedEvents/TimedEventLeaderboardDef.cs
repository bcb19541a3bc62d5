namespace Grellix.Domain;

/// <summary>The simulated leaderboard of an event.</summary>
[DDEObject]
public sealed class TimedEventLeaderboardDef
{
    [DDE("key")] public string key;
    [DDE("event_key"), DDEExternalKey(typeof(TimedEventDef))] public string eventKey;
    [DDE("rating_currency"), DDEExternalKey(typeof(CurrencyDef))] public string ratingCurrency;
    [DDE("position_update_rate")] public float positionUpdateRate;
    [DDE("menu_ui", null), DDEAsset(ContentKind.View)] public string? customMenuUi;
    [DDE("item_ui", null), DDEAsset(ContentKind.View)] public string? customItemUi;
    [DDE("item_player_ui", null), DDEAsset(ContentKind.View)] public string? customItemPlayerUi;
    [DDE("positions_group"), DDEExternalKey(typeof(LeaderboardPositionDef), Column = "group")] public string positionsGroup;
    [DDE("rating_type", RatingType.Default)] public RatingType ratingType;
}

public enum RatingType
{
    Default = 0,
    Halloween = 1,
}
