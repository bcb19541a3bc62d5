namespace Grellix.Engine;

/// <summary>A sound that can be played, from a WAV or OGG file.</summary>
public sealed class SoundClip
{
    public static SoundClip Load(string path) => throw new NotImplementedException();

    public string Name => throw new NotImplementedException();

    /// <summary>In seconds.</summary>
    public float Length => throw new NotImplementedException();
}
