namespace Grellix.Framework;

/// <summary>The variants of one sound. The file "Pop.wav" is variant 0 of "Pop", "Pop.1.wav" is variant 1.</summary>
public sealed class SoundAsset(SoundClip[] clipVariants)
{
    /// <summary>Any variant, each as often as the others.</summary>
    public SoundClip? GetClip() => GetClipByIndex(Chance.Whole(0, clipVariants.Length));

    public SoundClip? GetClipByIndex(int index) => index >= 0 && index < clipVariants.Length ? clipVariants[index] : null;
}

sealed class SoundAssetReader() : AssetReader<SoundAsset>(AssetKind.Sounds)
{
    public override SoundAsset Read(string address, string path)
    {
        var clips = new List<SoundClip> { Assets.Load<SoundClip>(address) };
        while (Assets.Has(AssetKind.Sounds, $"{address}.{clips.Count}")) clips.Add(Assets.Load<SoundClip>($"{address}.{clips.Count}"));
        return new SoundAsset([.. clips]);
    }
}

/// <summary>What the player has set for sounds.</summary>
public static class SoundGameProperties
{
    public static readonly BoolGamePropertyName Sound = new("Sound", true);
    public static readonly BoolGamePropertyName Music = new("Music", true);
    public static readonly FloatGamePropertyName Volume = new("Volume", 0.5f);
}
