/*
 * Holds the state of one tutorial, which TutorialModel reads and the tutorial commands write.
 */
namespace Grellix.Domain;

/// <summary>One tutorial.</summary>
public sealed class TutorialData : UdObject
{
    public readonly UdValue<bool> IsActive;
    /// <summary>
    /// May run past the last stage, as advancing adds 1 without a bound; TutorialModel.CurrentStage
    /// clamps it on reading.
    /// </summary>
    public readonly UdValue<int> CurrentStage;
    public readonly UdValue<int> UIStage;
    public readonly UdValue<bool> ReachedUpgrades;

    public TutorialData(UdArgs args) : base(args)
    {
        IsActive = Child("tut_is_active");
        CurrentStage = Child("tut_curr_stage");
        UIStage = Child("tut_curr_ui_stage");
        ReachedUpgrades = Child("reached_upgrades");
    }
}
