/*
 * Holds the state of a planet's run, which HandleMinigameStateCommandHandler moves on.
 */
namespace Grellix.Domain;

/// <summary>One planet of the minigame.</summary>
public sealed class MinigameData : UdObject
{
    /// <summary>
    /// Rises to the planet's MaxWaves, inclusive.
    /// </summary>
    public readonly UdValue<int> WaveIndex;

    /// <summary>A wave runs; between waves it is false.</summary>
    public readonly UdValue<bool> WaveCanStart;

    /// <summary>
    /// Start and Finish set this and IsFinished to opposites; a reset clears both.
    /// </summary>
    public readonly UdValue<bool> IsStarted;
    public readonly UdValue<bool> IsFinished;
    public readonly UdLocalValue<int> DeathCount;
    /// <summary>
    /// Start raises it, a reset keeps it, ForgetEventPlanetsCommand sets it to 0.
    /// </summary>
    public readonly UdValue<int> RanCount;

    public MinigameData(UdArgs args) : base(args)
    {
        WaveIndex = Child("current_minigame_wave");
        WaveCanStart = Child("wave_can_start");
        IsStarted = Child("is_minigame_started");
        IsFinished = Child("is_minigame_finished");
        DeathCount = Child("player_deaths_during_gameplay");
        RanCount = Child("minigame_ran_count");
    }
}
