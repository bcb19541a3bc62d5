namespace Grellix.Engine.Shapes;

/// <summary>What moves below its object belongs to the place, as what stands still does: before the player's creature it has a window (<see cref="KeptInSight"/>). Animals have none.</summary>
public sealed class Scenery : Script;
