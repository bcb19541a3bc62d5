namespace Grellix.Engine.Shapes;

/// <summary>What moves below its object belongs to the place, as what stands still does: it is shaded like that, and the player's creature is seen through it (<see cref="KeptInSight"/>), but not through animals.</summary>
public sealed class Scenery : Script;
