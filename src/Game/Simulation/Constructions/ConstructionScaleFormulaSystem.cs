/*
 * Copies the model's current VisualScale into ScaleFormulaValueComponent on every update, only for
 * buildings in the player's zone whose definition has a scale expression.
 */
namespace Grellix.Game;

/// <summary>Lets buildings grow by their formula.</summary>
public sealed class ConstructionScaleFormulaSystem(World world) : GameSystem
{
    readonly Filter constructions = world.Filter.With<ConstructionComponent>().With<InLocationZoneMarker>().With<ScaleFormulaValueComponent>().Build();

    public override void Update(float dt)
    {
        foreach (var construction in constructions) construction.Get<ScaleFormulaValueComponent>().value = construction.Get<ConstructionComponent>().model.VisualScale;
    }
}
