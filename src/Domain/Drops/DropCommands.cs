/*
 * Turns reward definitions into drops and gives queued drops to the player, both by way of
 * DropKinds. Building a box sends each definition in it through BuildDropCommand again, so boxes
 * can hold boxes.
 */
namespace Grellix.Domain;

public sealed class BuildDropCommandHandler : ICommandHandler<BuildDropCommand, Drop>
{
    public Drop Execute(CommandContext context, BuildDropCommand command) => DropKinds.All.Build(context, command.Def);
}

public sealed class OpenDropCommandHandler(UdDropRepo drops, World world) : ICommandHandler<OpenDropCommand>
{
    internal DropKinds Kinds { get; init; } = DropKinds.All;

    public void Execute(CommandContext context, OpenDropCommand command)
    {
        // A drop that has already left the queue is ignored, so opening it twice pays once.
        if (!drops.Contains(command.DropGuid)) return;

        // It leaves the queue before its parts are given. DropKinds.Open logs a part that fails
        // and goes on, so that part doesn't come back.
        var queued = drops.Dequeue(command.DropGuid);
        var parts = Kinds.Open(context, queued.Drop, $"{queued.SourceName}/{queued.SourceKey}");

        // It starts after the commit. Who opens drops holds the slot for flows, so the screen doesn't ask for it.
        if (queued.NewCollectScreen && !command.WithoutScreen)
            _ = world.InitiateFlow(new OpenCollectCurrenciesScreenFlow(command.DropGuid, parts, command.OnFinish, queued.ScreenType), checkSingle: false);
        context.RequestUserDataSave();
    }
}

/// <summary>Builds every reward of a box.</summary>
public readonly record struct BuildLootboxDropCommand(LootboxDropDef Def) : ICommand<Drop>;

public sealed class BuildLootboxDropCommandHandler : ICommandHandler<BuildLootboxDropCommand, Drop>
{
    public Drop Execute(CommandContext context, BuildLootboxDropCommand command) =>
        Drop.LootBox("lootbox", command.Def.key, [.. command.Def.drops.Select(def => context.Execute(new BuildDropCommand(def), default(Drop)))]);
}
