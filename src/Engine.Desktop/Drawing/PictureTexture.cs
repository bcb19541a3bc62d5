using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>The sheet of <see cref="WorldPictures"/> on the graphics card.</summary>
sealed unsafe class PictureTexture : IDisposable
{
    uint id;
    int version = -1;

    /// <summary>The texture as the sheet is now.</summary>
    public uint Current
    {
        get
        {
            if (version == WorldPictures.Version) return id;

            version = WorldPictures.Version;
            var (first, end) = WorldPictures.TakeChangedRows();
            var pixels = (byte*)WorldPictures.Sheet.GetPixels();
            if (id == 0)
            {
                id = Rlgl.LoadTexture(null, WorldPictures.Size, WorldPictures.Size, PixelFormat.UncompressedR8G8B8A8, 1);
                Rlgl.TextureParameters(id, 0x2800, 0x2601); // linear, both for smaller
                Rlgl.TextureParameters(id, 0x2801, 0x2601); // and for larger pictures
            }

            if (end > first) Rlgl.UpdateTexture(id, 0, first, WorldPictures.Size, end - first, PixelFormat.UncompressedR8G8B8A8, pixels + first * WorldPictures.Size * 4L);
            return id;
        }
    }

    public void Dispose()
    {
        if (id != 0) Rlgl.UnloadTexture(id);
    }
}
