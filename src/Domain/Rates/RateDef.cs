namespace Grellix.Domain;

/// <summary>The rate-us prompt: the play-time minutes at which it may show.</summary>
[DDEObject]
public sealed class RateDef
{
    [DDE("key", null)] public string? key;
    /// <summary>He is asked after so many minutes of play: the first time, the second, and so on.</summary>
    [DDE("delay", DDE.Empty)] public List<float> delay;
}
