namespace Grellix.Domain;

/// <summary>Marks a skin as unlocked in the way of older saves.</summary>
public sealed class Legacy_UnlockedHeroSkinData(UdArgs args) : UdObject(args);
