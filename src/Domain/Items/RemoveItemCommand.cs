namespace Grellix.Domain;

/// <summary>Takes away an item whose time has run out.</summary>
[Later("ItemsModel")]
public readonly record struct RemoveItemCommand(string ItemKey) : ICommand;
