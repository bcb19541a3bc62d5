namespace Grellix.Game;

/// <summary>Says where a new game begins: the jar, before and after it has burst, and what happens in between.</summary>
public sealed class IntroCinematicProvider : Script
{
    /// <summary>Plays the burst. Without one that of its own object does.</summary>
    public SequencePlayer? timelineDirector;

    /// <summary>Over it floats the button that starts everything.</summary>
    public Transform? uiAnchor;

    /// <summary>Nobody farther away gets the intro.</summary>
    public float activationDistance = 80;
    public float worldUiOffsetY = 3;

    /// <summary>From the tap to the moment when the creature wakes.</summary>
    public float grellixSleepDuration = 3;
    public Transform? tank, tankDestroyed;

    /// <summary>Where a creature lies that has never been anywhere.</summary>
    public Transform? bed;

    public SequencePlayer? TimelineDirector => timelineDirector;

    public Transform UiAnchor => uiAnchor ?? Transform;

    public void PrepareDirectorForPlayback()
    {
        if (timelineDirector is not { } player) return;
        Object.Active = true;
        player.Enabled = true;
        player.unscaled = false;
        player.Stop();
        player.Time = 0;
        player.Evaluate();
    }

    protected override void OnCreated()
    {
        timelineDirector ??= Object.Get<SequencePlayer>();
        timelineDirector?.Stop();
        timelineDirector?.Time = 0;
    }
}
