namespace Grellix.Domain;

/// <summary>One kind of reward.</summary>
/// <param name="Type">Its name in definitions and drops.</param>
/// <param name="Definition">The class of its definitions.</param>
/// <param name="Build">Makes a drop from a definition.</param>
/// <param name="Open">Gives it to the player. What can't be given is refused by an error, before anything is written. Boxes have none: their contents are opened.</param>
public sealed record DropKind(string Type, Type Definition, Func<CommandContext, DropDef, Drop> Build, Action<CommandContext, Drop>? Open)
{
    public static DropKind Of<TDef, TBuild, TOpen>(string type, Func<TDef, TBuild> build, Func<Drop, TOpen> open)
        where TDef : DropDef where TBuild : struct, ICommand<Drop> where TOpen : struct, ICommand =>
        new(type, typeof(TDef), (context, def) => context.Execute(build((TDef)def), default(Drop)), (context, drop) => context.Execute(open(drop)));

    /// <summary>For a drop that only repeats its definition.</summary>
    public static DropKind Of<TDef, TOpen>(string type, Func<TDef, Drop> build, Func<Drop, TOpen> open) where TDef : DropDef where TOpen : struct, ICommand =>
        new(type, typeof(TDef), (_, def) => build((TDef)def), (context, drop) => context.Execute(open(drop)));

    public static DropKind Box<TDef, TBuild>(string type, Func<TDef, TBuild> build) where TDef : DropDef where TBuild : struct, ICommand<Drop> =>
        new(type, typeof(TDef), (context, def) => context.Execute(build((TDef)def), default(Drop)), null);
}

/// <summary>All kinds of reward: how each is built and how the player receives it.</summary>
public sealed class DropKinds(IEnumerable<DropKind> kinds)
{
    public static readonly DropKinds All = new(Rows());

    readonly List<DropKind> kinds = [.. kinds];

    static IEnumerable<DropKind> Rows()
    {
        yield return DropKind.Box("lootbox", (LootboxDropDef def) => new BuildLootboxDropCommand(def));
        yield return DropKind.Of("currency", (CurrencyDropDef def) => new BuildCurrencyDropCommand(def), drop => new OpenCurrencyDropCommand(drop));
        yield return DropKind.Of("item", (ItemDropDef def) => Drop.Int("item", def.key, def.duration), drop => new OpenItemDropCommand(drop));
        yield return DropKind.Of("booster", (BoosterDropDef def) => Drop.Int("booster", def.key, 1), drop => new OpenBoosterDropCommand(drop));
        yield return DropKind.Of("upgrade", (UpgradeDropDef def) => Drop.Int("upgrade", def.key, def.levels), drop => new OpenUpgradeDropCommand(drop));
        yield return DropKind.Of("construction_upgrade", (ConstructionUpgradeDropDef def) => Drop.Int("construction_upgrade", def.key, def.levels),
            drop => new GrantConstructionLevelsCommand(drop.ItemKey!, drop.IntAmount));
        yield return DropKind.Of("card", (CardDropDef def) => Drop.Int("card", def.key, def.shards), drop => new AddCardPartsCommand(drop.ItemKey!, drop.IntAmount));
        yield return DropKind.Box("card_pack", (CardPackDropDef def) => new BuildCardPackDropCommand(def));
        yield return DropKind.Of("timed_card", (TimedCardDropDef def) => Drop.Int("timed_card", def.key, 1), drop => new TimedCardActivateCommand(drop.ItemKey!));
        yield return DropKind.Of("exp", (ExpDropDef def) => new BuildExpDropCommand(def), drop => new OpenExpDropCommand(drop));
        yield return DropKind.Of("hero_skin", (HeroSkinDropDef def) => new BuildHeroSkinDropCommand(def), drop => new OpenHeroSkinDropCommand(drop));
        yield return DropKind.Of("decor", (DecorationDropDef def) => new BuildDecorationDropCommand(def), drop => new OpenDecorationDropCommand(drop));
    }

    public bool CanBuild(Type definition) => kinds.Exists(kind => kind.Definition == definition);

    public Drop Build(CommandContext context, DropDef? def)
    {
        var kind = kinds.Find(kind => kind.Definition == def?.GetType());
        return kind?.Build(context, def!) ?? throw new InvalidOperationException($"Unknown drop type '{def?.GetType().Name}'");
    }

    /// <summary>Gives the player all that is in a drop. What a save or a table may wrongly hold costs only that part, not the game.</summary>
    /// <param name="context">The context of the command that grants it.</param>
    /// <param name="drop">The drop, with everything in it.</param>
    /// <param name="source">Where it came from, for the log.</param>
    /// <returns>The parts, without the boxes around them.</returns>
    public List<Drop> Open(CommandContext context, Drop drop, string? source)
    {
        var parts = DropUtils.GetAllDrops(drop);
        foreach (var part in parts)
        {
            try
            {
                var open = kinds.Find(kind => part.ItemTypeIs(kind.Type))?.Open
                    ?? throw new InvalidOperationException($"No drop handler for '{part.GetItemType()}' drop");
                open(context, part);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"The reward '{part.ItemKey}' from '{source}' could not be given");
            }
        }

        return parts;
    }
}
