using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Raylib_cs;

namespace Grellix.Engine.Desktop;

/// <summary>What Raylib exports for drawing with OpenGL, but its C# package doesn't name.</summary>
static unsafe partial class Gl
{
    public const int Float = 0x1406, UnsignedByte = 0x1401, CullFront = 0;

    /// <summary>Factors of blending, such as the alpha that is already in the picture, and how the two colours come together.</summary>
    public const int One = 1, OtherAlpha = 0x0304, OneMinusOtherAlpha = 0x0305, Sum = 0x8006, Least = 0x8007;

    const uint FirstClipDistance = 0x3000;

    const int Picture = 0x0DE1, Rgba = 0x1908, Bgra = 0x80E1, ReadFrom = 0x8CA8, ColorPart = 0x4000, Nearest = 0x2600;

    // Raylib's table of OpenGL functions has them, though its own functions call them otherwise or not at all.
    static readonly nint raylib = NativeLibrary.Load("raylib", typeof(Gl).Assembly, null);
    static readonly delegate* unmanaged<uint, void> enable = (delegate* unmanaged<uint, void>)Find("Enable");
    static readonly delegate* unmanaged<uint, void> disable = (delegate* unmanaged<uint, void>)Find("Disable");
    static readonly delegate* unmanaged<uint, uint, void> bindSampler = (delegate* unmanaged<uint, uint, void>)Find("BindSampler");
    static readonly delegate* unmanaged<uint, int, int, int, int, int, uint, uint, void*, void> setPicture = (delegate* unmanaged<uint, int, int, int, int, int, uint, uint, void*, void>)Find("TexImage2D");
    static readonly delegate* unmanaged<uint, int, int, int, int, int, uint, uint, void*, void> changePicture = (delegate* unmanaged<uint, int, int, int, int, int, uint, uint, void*, void>)Find("TexSubImage2D");
    static readonly delegate* unmanaged<int, int, int, int, uint, uint, void*, void> readPixels = (delegate* unmanaged<int, int, int, int, uint, uint, void*, void>)Find("ReadPixels");
    static readonly delegate* unmanaged<uint, uint, void> bindFramebuffer = (delegate* unmanaged<uint, uint, void>)Find("BindFramebuffer");
    static readonly delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void> copyPixels = (delegate* unmanaged<int, int, int, int, int, int, int, int, uint, uint, void>)Find("BlitFramebuffer");

    [LibraryImport("raylib", EntryPoint = "rlSetVertexAttributeDivisor")]
    public static partial void SetVertexAttributeDivisor(uint index, int divisor);

    [LibraryImport("raylib", EntryPoint = "rlDrawVertexArrayElements")]
    public static partial void DrawElements(int offset, int count, void* buffer);

    [LibraryImport("raylib", EntryPoint = "rlDrawVertexArrayElementsInstanced")]
    public static partial void DrawElementsInstanced(int offset, int count, void* buffer, int instances);

    [LibraryImport("raylib", EntryPoint = "rlUnloadVertexArray")]
    public static partial void UnloadVertexArray(uint id);

    [LibraryImport("raylib", EntryPoint = "rlUnloadVertexBuffer")]
    public static partial void UnloadVertexBuffer(uint id);

    /// <summary>From now on nothing is drawn that lies below the ground.</summary>
    public static void EndAtGround() => enable(FirstClipDistance);

    public static void EndNowhere() => disable(FirstClipDistance);

    /// <summary>The textures of this slot are read again as each of them says.</summary>
    public static void ReleaseSampler(uint slot) => bindSampler(slot, 0);

    /// <summary>Gives a texture the order of colours that windows have, so that its pixels are only copied there.</summary>
    public static void OrderAsWindow(uint texture, int width, int height)
    {
        Rlgl.EnableTexture(texture);
        setPicture(Picture, 0, Rgba, width, height, 0, Bgra, UnsignedByte, null);
        Rlgl.DisableTexture();
    }

    /// <summary>Reads the current framebuffer: blue first, rows run upwards.</summary>
    public static void Read(Span<uint> pixels, int width, int height)
    {
        fixed (uint* data = pixels) readPixels(0, 0, width, height, Bgra, UnsignedByte, data);
    }

    /// <summary>Writes what <see cref="Read"/> has read.</summary>
    public static void Write(uint texture, ReadOnlySpan<uint> pixels, int width, int height)
    {
        Rlgl.EnableTexture(texture);
        fixed (uint* data = pixels) changePicture(Picture, 0, 0, 0, width, height, Bgra, UnsignedByte, data);
        Rlgl.DisableTexture();
    }

    /// <summary>Copies a framebuffer whose rows run downwards into the window.</summary>
    public static void Show(uint framebuffer, int width, int height)
    {
        Rlgl.DisableFramebuffer();
        bindFramebuffer(ReadFrom, framebuffer);
        copyPixels(0, 0, width, height, 0, height, width, 0, ColorPart, Nearest);
        Rlgl.DisableFramebuffer();
    }

    static nint Find(string function) => *(nint*)NativeLibrary.GetExport(raylib, $"glad_gl{function}");

    public static void Attribute(uint index, int parts, int type, int stride, int offset)
    {
        Rlgl.SetVertexAttribute(index, parts, type, type == UnsignedByte, stride, offset);
        Rlgl.EnableVertexAttribute(index);
    }
}

/// <summary>A pair of shaders and the places of its uniform values.</summary>
sealed unsafe class ShaderProgram : IDisposable
{
    readonly uint id;
    readonly Dictionary<string, int> places = [];

    /// <param name="vertexFile">Without its ending, as the other one.</param>
    /// <param name="fragmentFile">Gives each pixel its colour.</param>
    /// <param name="variants">Names for which both ask.</param>
    public ShaderProgram(string vertexFile, string fragmentFile, params ReadOnlySpan<string> variants)
    {
        fixed (byte* vertex = Source(vertexFile + ".vert", variants), fragment = Source(fragmentFile + ".frag", variants))
            id = Rlgl.LoadShaderCode((sbyte*)vertex, (sbyte*)fragment);
        if (id == 0 || id == Rlgl.GetShaderIdDefault()) throw new InvalidOperationException($"The graphics driver refuses the shader '{fragmentFile}'");
    }

    public void Use() => Rlgl.EnableShader(id);

    public void Set(string name, Matrix4x4 value) => Rlgl.SetUniformMatrix(Place(name), value);

    public void Set(string name, Vector4 value) => Rlgl.SetUniform(Place(name), &value, (int)ShaderUniformDataType.Vec4, 1);

    public void Dispose() => Rlgl.UnloadShaderProgram(id);

    int Place(string name)
    {
        if (places.TryGetValue(name, out var place)) return place;
        fixed (byte* text = Encoding.ASCII.GetBytes(name + '\0')) place = Rlgl.GetLocationUniform(id, (sbyte*)text);
        return places[name] = place;
    }

    /// <summary>The text of a shader file, with a zero at its end.</summary>
    public static byte[] Source(string file, params ReadOnlySpan<string> variants)
    {
        var source = Read(file);
        foreach (var variant in variants) source = source.Insert(source.IndexOf('\n') + 1, $"#define {variant}\n"); // the first line names the version
        return Encoding.UTF8.GetBytes(source + '\0');
    }

    static string Read(string file)
    {
        using var stream = typeof(ShaderProgram).Assembly.GetManifestResourceStream(file) ?? throw new InvalidOperationException($"The shader '{file}' is missing");
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}

/// <summary>A mesh in the memory of the graphics card.</summary>
sealed unsafe class UploadedMesh : IDisposable
{
    readonly uint array = Rlgl.LoadVertexArray();
    uint vertices, indices;
    int vertexRoom, indexRoom, version = -1;

    public long LastUse { get; private set; }

    /// <summary>Makes it the one to draw, as it is now.</summary>
    public void Use(Mesh mesh, long frame)
    {
        LastUse = frame;
        Rlgl.EnableVertexArray(array);
        if (version == mesh.Version) return;

        var isFirst = version < 0;
        version = mesh.Version;
        if (mesh.VertexCount > vertexRoom || mesh.IndexCount > indexRoom)
        {
            Free();
            // Meshes that change also grow.
            vertexRoom = isFirst ? mesh.VertexCount : mesh.VertexCount * 3 / 2;
            indexRoom = isFirst ? mesh.IndexCount : mesh.IndexCount * 3 / 2;
            vertices = Rlgl.LoadVertexBuffer(null, vertexRoom * Vertex.Size, true);
            Gl.Attribute(0, 3, Gl.Float, Vertex.Size, 0);
            Gl.Attribute(1, 3, Gl.Float, Vertex.Size, 12);
            Gl.Attribute(2, 2, Gl.Float, Vertex.Size, 24);
            Gl.Attribute(3, 4, Gl.UnsignedByte, Vertex.Size, 32);
            indices = Rlgl.LoadVertexBufferElement(null, indexRoom * sizeof(ushort), true);
        }

        fixed (Vertex* data = mesh.Vertices) Rlgl.UpdateVertexBuffer(vertices, data, mesh.VertexCount * Vertex.Size, 0);
        fixed (ushort* data = mesh.Indices) Rlgl.UpdateVertexBufferElements(indices, data, mesh.IndexCount * sizeof(ushort), 0);
    }

    public void Dispose()
    {
        Free();
        Gl.UnloadVertexArray(array);
    }

    void Free()
    {
        if (vertices == 0) return;
        Gl.UnloadVertexBuffer(vertices);
        Gl.UnloadVertexBuffer(indices);
    }
}
