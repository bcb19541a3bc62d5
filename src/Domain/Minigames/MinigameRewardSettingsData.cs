namespace Grellix.Domain;

/// <summary>Marks reward settings of the minigame as known.</summary>
public sealed class MinigameRewardSettingsData(UdArgs args) : UdObject(args);
