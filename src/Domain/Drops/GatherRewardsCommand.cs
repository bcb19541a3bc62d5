namespace Grellix.Domain;

/// <summary>Makes one reward of all that wait, also if none does. What works at once stays as it is.</summary>
public readonly record struct GatherRewardsCommand(string SourceName) : ICommand;

public sealed class GatherRewardsCommandHandler(UdDropRepo drops) : ICommandHandler<GatherRewardsCommand>
{
    public void Execute(CommandContext context, GatherRewardsCommand command)
    {
        var parts = new List<Drop>();
        foreach (var queued in drops.Dict.Where(IsToBeTaken).OrderBy(static queued => queued.Index).ToList())
            foreach (var part in DropUtils.GetAllDrops(drops.Dequeue(queued.Guid).Drop))
            {
                var same = parts.FindIndex(other => part.ItemTypeIs("currency") && other.ItemTypeIs("currency") && other.ItemKey == part.ItemKey);
                if (same < 0) parts.Add(part);
                else parts[same] = Drop.BigDouble("currency", part.ItemKey, AmountOf(parts[same]) + AmountOf(part));
            }

        context.Execute(new QueueDropCommand(Drop.LootBox("lootbox", command.SourceName, [.. parts]), DropSourceType.InGame, command.SourceName, command.SourceName, false, ScreenType.General));
    }

    static bool IsToBeTaken(UdDrop queued) => queued.ScreenType != ScreenType.DailyMissions && !queued.Drop.ItemTypeIs("booster") && !queued.Drop.ItemTypeIs("exp");

    static BigDouble AmountOf(Drop drop) => drop.AmountTypeIs(DropAmountType.Int) ? drop.IntAmount : drop.BigDoubleAmount;
}
