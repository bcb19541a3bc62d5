namespace Grellix.Game;

/// <summary>Asks for a hero's entity.</summary>
public readonly record struct HeroSpawnRequestedEventData(string key, string guid, bool isPlayer, bool isMinigamePlayer);

/// <summary>Switches a player's hero on or off. It never destroys one.</summary>
public readonly record struct HeroDestroyRequestedEventData(string key, bool enable);

public readonly record struct HeroSpawnedEventData(string key);

/// <summary>Asks for damage to a hero. Not everything that hurts has an attacker.</summary>
/// <param name="targetEntityId">The hero.</param>
/// <param name="attackerEntityId">Who hurts it.</param>
/// <param name="damage">How much.</param>
/// <param name="ignoreResist">Whether nothing makes it less.</param>
/// <param name="visualEffect">Whether it is shown.</param>
/// <param name="isOwnDoing">The player has brought it on himself: it also comes while something is shown.</param>
/// <param name="isThrown">It has come from afar.</param>
public readonly record struct HeroDamageRequestedEvent(
    Entity targetEntityId, Entity attackerEntityId, BigDouble damage, bool ignoreResist, bool visualEffect, bool isOwnDoing = false, bool isThrown = false);

/// <param name="targetEntityId">The hero.</param>
/// <param name="damage">What its resistance has left of it.</param>
/// <param name="visualEffect">Whether it is shown.</param>
/// <param name="isOwnDoing">Nobody has attacked it.</param>
public readonly record struct HeroDamagedEvent(Entity targetEntityId, BigDouble damage, bool visualEffect, bool isOwnDoing = false);

public readonly record struct HeroKilledEvent(string? unitKey, Entity targetEntityId);

public readonly record struct PlayerRespawnEvent;

public readonly record struct HeroAttackBlockedByCargoEvent(string heroKey);

/// <param name="isPlayer">Whether the player's hero sold.</param>
/// <param name="heroGuid">Who sold.</param>
/// <param name="constructionKey">Where.</param>
/// <param name="isConstructionHomeBuilding">Whether that is the home.</param>
/// <param name="cargo">All that was carried before, also what isn't bought there.</param>
public readonly record struct HeroCargoSoldEventData(
    bool isPlayer, string heroGuid, string constructionKey, bool isConstructionHomeBuilding, Dictionary<string, BigDouble> cargo);

/// <summary>Asks for a currency that flies through the world. Its counter rises when the last of it has landed.</summary>
public readonly record struct SpawnWorldCurrencyEffectRequestedEvent(DelayedCurrencyVisualization held);

/// <summary>There was a present for the first animal of a kind.</summary>
public readonly record struct FirstCatchPaidEventData(string unit, string currency, BigDouble amount);

/// <summary>A short message to the player.</summary>
public readonly record struct UINotificationMessageEventData(string messageKey, params object[] messageArgs)
{
    /// <summary>Its first sentence is enough: nobody has asked.</summary>
    public bool isBrief { get; init; }

    /// <summary>Asked when its turn comes: what isn't so any more isn't said. None: it stays true.</summary>
    public Func<bool>? isOver { get; init; }
}
