namespace Grellix.Domain;

/// <summary>One group of players: which stages they climb, and which items sell them the pass and the compass.</summary>
public sealed class MultiprogressEventSegmentModel(Lifetime lifetime, MultiprogressEventSegmentDef def, MultiprogressEventSegmentData data, AppSharedFormulaContext formulas)
    : Model<MultiprogressEventSegmentDef, MultiprogressEventSegmentData>(lifetime, def, data)
{
    public string Key => Def.key;
    public string TimedEvent => Def.timedEvent;
    public string? StoreItemKeyPremiumCompass => Def.storeItemKeyPremiumCompass;
    public string? StoreItemKeyPremium => Def.storeItemKeyPremium;
    public string? StoreItemKeyCompass => Def.storeItemKeyCompass;

    /// <summary>The player belongs to it now. A run keeps the segment that it began with.</summary>
    public bool IsConditionMet => Def.condition?.Calc(formulas) ?? true;
}

/// <summary>The segments of all events.</summary>
public sealed class MultiprogressEventSegmentsModel(
    Lifetime lifetime, Func<MultiprogressEventSegmentDef, MultiprogressEventSegmentData, MultiprogressEventSegmentModel> factory, LookupCollection<MultiprogressEventSegmentDef> defs,
    GameData gameData)
    : KeyedSingleInstanceModel<MultiprogressEventSegmentDef, MultiprogressEventSegmentData, MultiprogressEventSegmentModel>(lifetime, factory, defs, gameData.MultiprogressEventSegments.Lookup)
{
    public new List<MultiprogressEventSegmentModel> Values => base.Values;

    public List<MultiprogressEventSegmentModel> GetProgressByEvent(string timedEventKey) => Values.FindAll(segment => segment.TimedEvent == timedEventKey);
}

/// <summary>Formulas can ask for each segment: 1 while its event runs for the player.</summary>
public readonly record struct RegisterEventSegmentsCommand : ICommand;

public sealed class RegisterEventSegmentsCommandHandler(TimedEventsModel events, MultiprogressEventSegmentsModel segments, AppSharedFormulaContext formulas)
    : ICommandHandler<RegisterEventSegmentsCommand>
{
    public void Execute(CommandContext context, RegisterEventSegmentsCommand command)
    {
        foreach (var segment in segments.Values)
            formulas.RegisterVariable(segment.Key, () => events.Values.Find(one => one.MultiprogressSegment == segment.Key) is { IsActive: true } ? 1 : 0);
    }
}
