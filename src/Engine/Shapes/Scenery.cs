namespace Grellix.Engine.Shapes;

/// <summary>What moves below its object belongs to the place, as what stands still does: it is shaded like that, and before the player's creature it fades (<see cref="KeptInSight"/>). Animals don't.</summary>
public sealed class Scenery : Script;
