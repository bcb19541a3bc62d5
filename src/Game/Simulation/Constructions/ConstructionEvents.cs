namespace Grellix.Game;

public readonly record struct ConstructionGenerateRequestedEvent(string constructionKey);

public readonly record struct ConstructionCreatedEvent(string constructionKey);

public readonly record struct ConstructionDestroyRequestedEvent(Entity constructionEntity);

public readonly record struct ConstructionDestroyedEvent;

/// <summary>The player looks at what a construction offers.</summary>
public readonly record struct ConstructionOpenedEvent(string constructionKey);

/// <summary>The player has bought a level of a construction on its screen.</summary>
public readonly record struct UpgradeConstructionEvent(string key, int lvl);

/// <summary>Currencies were spent in a menu. Missions and ranks count them.</summary>
/// <param name="key">What was bought, or where.</param>
/// <param name="upgradeKey">The upgrade, if it was one of several there.</param>
/// <param name="currencies">By their keys.</param>
public readonly record struct SpendCurrenciesOnUpgradeEvent(string key, string? upgradeKey, IReadOnlyDictionary<string, BigDouble> currencies);
