/*
 * Handles the command that reports a progress track: it looks the track up by key, records it in
 * the game data and sends its event. It doesn't ask whether the track was recorded before, so that
 * is up to the caller.
 */
namespace Grellix.Domain;

/// <summary>Reports a milestone, and notes that it was reported.</summary>
public readonly record struct TrackProgressCommand(string ProgressKey) : ICommand;

public sealed class TrackProgressCommandHandler(LookupCollection<ProgressTrackDef> defs, GameData gameData, IAnalytics analytics) : ICommandHandler<TrackProgressCommand>
{
    public void Execute(CommandContext context, TrackProgressCommand command)
    {
        // An unknown key is only logged; nothing is recorded or sent.
        if (!defs.TryGet(command.ProgressKey, out var track))
        {
            Log.Error($"No progress track - {command.ProgressKey}");
            return;
        }

        gameData.ProgressTracks.AddTraced(track.key);
        analytics.Send(new LevelProgressionEvent
        {
            Name = track.eventName,
            Adapters = track.adapters,
            Args = new AnalyticsArgCollection().AddIf(!string.IsNullOrEmpty(track.parameterName), track.parameterName!, null),
        });
    }
}
