namespace Grellix.Framework;

/// <summary>One sound effect.</summary>
[DDEObject]
public sealed class SoundEffectDef
{
    [DDE("key")] public string key;
    [DDE("audio_file"), DDEAsset(ContentKind.Sound)] public string audioFile;
    [DDE("volume", 1f)] public float volume;
}
