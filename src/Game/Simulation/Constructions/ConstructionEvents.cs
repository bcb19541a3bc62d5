namespace Grellix.Game;

public readonly record struct ConstructionGenerateRequestedEvent(string constructionKey);

public readonly record struct ConstructionCreatedEvent(string constructionKey);

public readonly record struct ConstructionDestroyRequestedEvent(Entity constructionEntity);

public readonly record struct ConstructionDestroyedEvent;
