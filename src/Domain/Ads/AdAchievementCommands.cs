/*
 * Changes the saved advertising data through three commands: one creates milestone records, one
 * adds up adverts and their revenue, one marks a milestone as sent. One handler serves them all.
 */
namespace Grellix.Domain;

/// <summary>Creates the records of new milestones.</summary>
public readonly record struct InitialConfigureAdAchievementsCommand : ICommand;

/// <summary>Counts an advert and what it earned.</summary>
public readonly record struct AddImpressionDataCommand(AdImpressionEvent ImpressionData) : ICommand;

/// <summary>The milestone was reported and never will be again.</summary>
public readonly record struct AdAchievementSendCommand(string AdAchievementKey) : ICommand;

public sealed class AdAchievementCommandsHandler(UdAdAchievementsRepo repo, LookupCollection<AdAchievementDef> defs, UdUserStatsRepo userStats) :
    ICommandHandler<InitialConfigureAdAchievementsCommand>,
    ICommandHandler<AddImpressionDataCommand>,
    ICommandHandler<AdAchievementSendCommand>
{
    public void Execute(CommandContext context, InitialConfigureAdAchievementsCommand command)
    {
        // An existing record is kept with its WasSent, so this can run again after new definitions
        // were added.
        foreach (var def in defs.Items) repo.Lookup.GetOrCreate(def.key, out _);
    }

    public void Execute(CommandContext context, AddImpressionDataCommand command)
    {
        // Revenue and count change together, since the earnings per thousand adverts are worked
        // out from both.
        userStats.Revenue.Value += command.ImpressionData.revenue;
        userStats.ImpressionCount.Value++;
    }

    /// <summary>
    /// Doesn't create the record, so the configuring command must have run for this key.
    /// </summary>
    public void Execute(CommandContext context, AdAchievementSendCommand command) => repo.Lookup[command.AdAchievementKey].WasSent.Value = true;
}
