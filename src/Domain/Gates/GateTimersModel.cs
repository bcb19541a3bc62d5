/*
 * Joins the gate definitions with their saved data in GameData through a factory, and the module
 * installs that collection before it registers two cheat properties under Places.
 */
namespace Grellix.Domain;

/// <summary>All gates.</summary>
public sealed class GateTimersModel(Lifetime lifetime, Func<GateTimerDef, GateTimerData, GateTimerModel> factory, LookupCollection<GateTimerDef> defs, GameData gameData)
    : KeyedSingleInstanceModel<GateTimerDef, GateTimerData, GateTimerModel>(lifetime, factory, defs, gameData.GateTimers.Lookup)
{
    /// <summary>
    /// Hides the base member and doesn't override it, so whoever holds this as its base type gets
    /// that one.
    /// </summary>
    public new IReadOnlyList<GateTimerModel> Values => base.Values;
}

public sealed class GateTimersModule : KeyedModelModule<GateTimerDef, GateTimerData, GateTimerModel, GateTimersModel>
{
    public override async Task Install(Resolver resolver)
    {
        await base.Install(resolver);
        var properties = (await resolver.Get<ICheatGamePropertiesRegistry>()).In(ConsoleGroups.Places);
        properties.Register(GameProperties.Ints.ThirdWorldMaxArea, 100);
        properties.Register(GameProperties.Booleans.OpenQuestGates);
    }
}
