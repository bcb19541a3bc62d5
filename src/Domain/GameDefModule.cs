namespace Grellix.Domain;

/// <summary>Publishes the game's configuration with all its tables.</summary>
public sealed class GameDefModule : GameDefBaseModule<GameDef>
{
    protected override GameDef CreateDef(IEnumerableCache<string> cache)
    {
        Later("RemoteDDEFiles"); // whole files from outside come before those of the game
        return GameDef.FromCache(cache);
    }
}
