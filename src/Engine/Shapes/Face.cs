namespace Grellix.Engine.Shapes;

/// <summary>What is below its object is seen nearly as in the open through what hides it, where the rest of the body is only a shade (<see cref="KeptInSight"/>).</summary>
public sealed class Face : Script;
