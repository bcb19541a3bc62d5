namespace Grellix.Game;

/// <summary>A rule about what stands in the templates that rows name.</summary>
abstract class TemplatesRule : TablesRule
{
    /// <param name="findMistake">Says what is wrong, as in "has no animator".</param>
    private protected static void Look(CheckedTables tables, object row, string column, string? address, Func<SceneObject, string?> findMistake)
    {
        if (Template.Find(address)?.Instantiate() is not { } instance) return; // other rules report it
        if (findMistake(instance) is { } mistake) tables.Report(row, column, $"{CheckedColumn.KeyColumnOf(row.GetType()).Field.GetValue(row)}.{column}: '{address}' {mistake}");
        instance.Destroy();
    }
}
