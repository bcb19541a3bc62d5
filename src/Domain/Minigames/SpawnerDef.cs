namespace Grellix.Domain;

/// <summary>A spawner of a minigame planet; its column "type" comes first and names the kind. The one kind is "spawner" (MinigameSpawnerDef).</summary>
[DDEObject, DDEBase("type")]
public abstract class SpawnerDef
{
    [DDE("type")] public string type;
}
