namespace Grellix.Game;

public readonly record struct ConstructionGenerateRequestedEvent(string constructionKey);

public readonly record struct ConstructionCreatedEvent(string constructionKey);

public readonly record struct ConstructionDestroyRequestedEvent(Entity constructionEntity);

public readonly record struct ConstructionDestroyedEvent;

/// <summary>The player looks at what a construction offers.</summary>
public readonly record struct ConstructionOpenedEvent(string constructionKey);

/// <summary>The player has bought a level of a construction on its screen.</summary>
public readonly record struct UpgradeConstructionEvent(string key, int lvl);
