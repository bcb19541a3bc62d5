namespace Grellix.Framework;

/// <summary>One sound effect.</summary>
[DDEObject]
public sealed class SoundEffectDef
{
    [DDE("key")] public string key;
    /// <summary>The file without its ending. "Pop.1" is its second variant.</summary>
    [DDE("audio_file"), DDEAsset(ContentKind.Sound)] public string audioFile;
    /// <summary>1 is as loud as the file.</summary>
    [DDE("volume", 1f)] public float volume;
}
