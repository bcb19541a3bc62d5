/*
 * Goes through the progress tracks at each run and sends a command for those that aren't traced
 * yet, whose level is reached and whose condition holds.
 */
namespace Grellix.Game;

/// <summary>Reports each milestone of the player once.</summary>
public readonly record struct TrackProgressFlow : IFlow;

public sealed class TrackProgressFlowRunner(LookupCollection<ProgressTrackDef> tracks, AppSharedFormulaContext formulas, GameData gameData, LocationsModel locations)
    : IFlowRunner<TrackProgressFlow>
{
    public Task Execute(FlowContext context, TrackProgressFlow flow)
    {
        // A track without a condition passes: its result is null, and null is not false.
        foreach (var track in tracks.Items)
            if (!gameData.ProgressTracks.IsTraced(track.key) && locations.Current.Level >= track.minLevel && track.condition?.Calc(formulas) != false)
                context.Execute(new TrackProgressCommand(track.key));
        return Task.CompletedTask;
    }
}
