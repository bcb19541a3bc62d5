namespace Grellix.Game;

/// <summary>A building that is there for quests alone. While it has none, it has no sign.</summary>
public struct ConstructionQuestComponent;

/// <summary>The mark of a building with quests, seen from afar: one root for each <see cref="QuestNotice"/>.</summary>
public struct QuestNotifierComponent
{
    public SceneObject canFinishRoot, canNotFinishRoot, canStartRoot, canNotStartRoot;

    /// <summary>What holds them. Whoever stands there sees the sign instead.</summary>
    public SceneObject? markerRoot;
}

public sealed class QuestNotifierProvider : EntityProvider<QuestNotifierComponent>;
