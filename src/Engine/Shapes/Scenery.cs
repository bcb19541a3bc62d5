namespace Grellix.Engine.Shapes;

/// <summary>What moves below its object belongs to the place, as what stands still does: it is shaded like that, and before the player's creature it has a window (<see cref="KeptInSight"/>). Animals have none.</summary>
public sealed class Scenery : Script;
