namespace Grellix.Domain;

/// <summary>A minigame spawner with its id and zones.</summary>
[DDEObject, DDEImpl(typeof(SpawnerDef), "spawner")]
public sealed class MinigameSpawnerDef : SpawnerDef
{
    [DDE("id")] public int id;
    [DDE("zones"), DDEExternalKey(typeof(UnitZoneDef))] public List<string> zones;
}
