namespace Grellix.Domain;

/// <summary>Gives each row of a table its saved record.</summary>
public abstract class CreateRecordsHandler<TCommand, TDef, TData>(LookupCollection<TDef> defs, UdRepo<TData> records) : ICommandHandler<TCommand>
    where TCommand : struct, ICommand
    where TDef : class
    where TData : UdObject
{
    public void Execute(CommandContext context, TCommand command)
    {
        foreach (var (key, _) in defs) records.Lookup.GetOrCreate(key, out _);
    }
}
