namespace Grellix.Domain;

/// <summary>One of several things that can stand at the same place of the world.</summary>
public sealed class DecorationModel : Model<DecorationDef, DecorationData>
{
    readonly Computed<bool> isAvailable;

    public DecorationModel(Lifetime lifetime, DecorationDef def, DecorationData data, AppSharedFormulaContext formulas) : base(lifetime, def, data) =>
        isAvailable = new Computed<bool>(lifetime, () => Def.conditionExpression?.Calc(formulas) ?? true);

    public string Key => Def.key;
    public string Type => Def.type;
    public string Template => Def.template;
    public bool IsSelected => Data.IsSelected.Value;
    public bool IsUnlocked => Data.IsUnlocked.Value;
    public bool IsAvailable => isAvailable.Value;
}
