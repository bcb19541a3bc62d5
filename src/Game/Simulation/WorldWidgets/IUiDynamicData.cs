namespace Grellix.Game;

/// <summary>What the widget over a thing of the world shows. Its system fills it each frame; the widget is only built again when a tracked value differs.</summary>
public interface IUiDynamicData
{
    /// <summary>After its end the tracked values can't be used any more.</summary>
    Lifetime Lifetime { get; }
}

/// <summary>Of a widget that plays something once and then sets the mark.</summary>
public interface IPlayedUiDynamicData : IUiDynamicData
{
    bool IsPlayed { get; set; }
}
