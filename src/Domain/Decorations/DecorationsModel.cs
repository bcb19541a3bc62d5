/*
 * Gives access to the decoration models by key, built over the records in the game data, and finds
 * the selected one of a type. The selection itself is written by the decoration commands.
 */
using System.Diagnostics.CodeAnalysis;

namespace Grellix.Domain;

/// <summary>All decorations. Of each type one is shown.</summary>
public sealed class DecorationsModel(Lifetime lifetime, Func<DecorationDef, DecorationData, DecorationModel> factory, LookupCollection<DecorationDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<DecorationDef, DecorationData, DecorationModel>(lifetime, factory, defs, gameData.Decorations.Lookup)
{
    public new IReadOnlyList<DecorationModel> Values => base.Values;

    /// <summary>
    /// Gives false if none of the type is selected. The type is passed as an argument so that the
    /// static lambda captures nothing.
    /// </summary>
    public bool TryGetSelected(string type, [NotNullWhen(true)] out DecorationModel? decoration) =>
        TryFind(type, static (type, decoration) => decoration.Type == type && decoration.IsSelected, out decoration);
}

public sealed class DecorationModule : KeyedModelModule<DecorationDef, DecorationData, DecorationModel, DecorationsModel>;
