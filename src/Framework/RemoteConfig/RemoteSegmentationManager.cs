namespace Grellix.Framework;

/// <summary>Which group of players this one belongs to, once the publisher's kit has told.</summary>
public sealed class RemoteSegmentationManager
{
    [ThreadStatic] static RemoteSegmentationManager? instance;

    public enum SegmentationType
    {
        NONE,
        NPU,
        PU,
        HPU,
    }

    public static RemoteSegmentationManager Instance => instance ??= new();

    public SegmentationType CurrentUserSegmentation { get; private set; }

    public bool HasRemoteConfig => CurrentUserSegmentation != SegmentationType.NONE;

    /// <summary>Anything but a group's name means none.</summary>
    public void SetUserSegmentation(string? segmentation)
    {
        CurrentUserSegmentation = Enum.TryParse<SegmentationType>(segmentation, ignoreCase: true, out var type) && Enum.IsDefined(type) ? type : SegmentationType.NONE;
        Log.Information($"The player's segment is {CurrentUserSegmentation}");
    }
}
