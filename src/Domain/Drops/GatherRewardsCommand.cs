namespace Grellix.Domain;

/// <summary>
/// Makes one reward of all that wait. What works at once stays as it is. An amount that is next to nothing for the player is no present: he has it
/// at once. Whoever comes with an older game is greeted also if there is nothing for him, and isn't asked to remember what a single building takes or sells.
/// </summary>
/// <param name="HasNews">The page has something to tell also if there is nothing for him.</param>
/// <param name="Quests">So many bring it.</param>
public readonly record struct GatherRewardsCommand(string SourceName, bool HasNews = false, int Quests = 0) : ICommand;

public sealed class GatherRewardsCommandHandler(UdDropRepo drops, CurrenciesModel currencies) : ICommandHandler<GatherRewardsCommand>
{
    /// <summary>Of what he owns.</summary>
    const double LeastPart = 0.01;

    public void Execute(CommandContext context, GatherRewardsCommand command)
    {
        var parts = new List<Drop>();
        var source = drops.Dict.Any(static queued => queued.SourceName == DropSources.WelcomeBack) ? DropSources.WelcomeBack : command.SourceName; // he hasn't seen that page yet
        foreach (var queued in drops.Dict.Where(IsToBeTaken).OrderBy(static queued => queued.Index).ToList())
            foreach (var part in DropUtils.GetAllDrops(drops.Dequeue(queued.Guid).Drop))
            {
                var same = parts.FindIndex(other => part.ItemTypeIs("currency") && other.ItemTypeIs("currency") && other.ItemKey == part.ItemKey);
                if (same < 0) parts.Add(part);
                else parts[same] = Drop.BigDouble("currency", part.ItemKey, AmountOf(parts[same]) + AmountOf(part));
            }

        foreach (var small in parts.FindAll(part => IsNextToNothing(part) || source == DropSources.WelcomeBack && IsOfOneBuilding(part)))
        {
            parts.Remove(small);
            context.Execute(new OpenDropCommand(drops.CreateInternal(small, DropSourceType.InGame, command.SourceName, command.SourceName, false, ScreenType.NoScreen).Guid));
        }

        if (parts.Count > 0 || command.HasNews || source == DropSources.WelcomeBack) context.Execute(new QueueDropCommand(Drop.LootBox("lootbox", source, [.. parts]), DropSourceType.InGame, source, command.Quests > 1 ? $"{command.Quests}" : source, false, ScreenType.General));
    }

    static bool IsToBeTaken(UdDrop queued) => queued.ScreenType != ScreenType.DailyMissions && !queued.Drop.ItemTypeIs("booster") && !queued.Drop.ItemTypeIs("exp");

    bool IsNextToNothing(Drop drop) =>
        drop.ItemTypeIs("currency") && currencies.TryGet(drop.ItemKey, out var currency) && AmountOf(drop) < currency.Amount * LeastPart;

    bool IsOfOneBuilding(Drop drop) => drop.ItemTypeIs("upgrade") || drop.ItemTypeIs("currency") && currencies.TryGet(drop.ItemKey, out var currency) && !currency.IsMoney;

    static BigDouble AmountOf(Drop drop) => drop.AmountTypeIs(DropAmountType.Int) ? drop.IntAmount : drop.BigDoubleAmount;
}
