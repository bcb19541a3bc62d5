/*
 * Pairs a key with a sound asset and a volume that scales the player's setting.
 */
namespace Grellix.Framework;

/// <summary>One music track.</summary>
[DDEObject]
public sealed class SoundTrackDef
{
    [DDE("key")] public string key;
    [DDE("audio_file"), DDEAsset(ContentKind.Sound)] public string audioFile;
    [DDE("volume", 1f)] public float volume;
}
