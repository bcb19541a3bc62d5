namespace Grellix.Domain;

/// <summary>A correction of one column of one row.</summary>
public readonly record struct RemoteConfigData(string configName, string propertyName, string fieldKey, string fieldValue);
