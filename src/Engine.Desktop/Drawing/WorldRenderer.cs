/*
 * Renders the current RenderWorld, camera by camera, into whichever framebuffer is bound. For a
 * camera, the world yields a DrawList; its instances go into one shared buffer, then sky, solids,
 * ground, faded things, glass, veiled things, marks and overlays follow. Gathering and drawing
 * must walk the instanced groups in the same order, since only a running index tells where a
 * call's instances lie. Steps after the solids count on premultiplied blending with depth writing
 * and culling off, and put that back if they change it. At the end raylib gets its usual state
 * back.
 */
using System.Numerics;
using Grellix.Engine.Shapes;
using Raylib_cs;
using Color = Grellix.Engine.Color;

namespace Grellix.Engine.Desktop;

/// <summary>Draws what the cameras of <see cref="RenderWorld"/> see.</summary>
sealed unsafe class WorldRenderer : IDisposable
{
    /// <summary>A mesh that wasn't drawn for so many frames leaves the graphics card.</summary>
    const int KeptFrames = 600;

    static readonly Sun plainSun = new();
    static readonly Sky plainSky = new();

    /// <summary>
    /// The plain variants are chosen when the world has no fine light.
    /// </summary>
    readonly ShaderProgram solid = new("solid", "solid"), plain = new("solid", "solid", "PLAIN");
    readonly ShaderProgram veiled = new("solid", "solid", "VEILED"), plainVeiled = new("solid", "solid", "PLAIN", "VEILED"); // for the creature, if one looks through it
    readonly ShaderProgram near = new("solid", "near"), glass = new("solid", "glass"), ground = new("ground", "ground"), mark = new("ground", "ground", "MARK"), overlay = new("overlay", "overlay");
    readonly Dictionary<Mesh, UploadedMesh> meshes = [];
    readonly List<Mesh> unused = [];
    readonly PictureTexture pictures = new();
    /// <summary>
    /// Kept from frame to frame and only ever grown. What lies beyond the count of the current list
    /// is left over from earlier ones.
    /// </summary>
    Instance[] instances = new Instance[256];
    uint instanceBuffer;
    /// <summary>
    /// Counted in instances, not bytes. Zero until the first upload, which therefore creates the
    /// buffer.
    /// </summary>
    int instanceRoom;
    long frame;

    /// <summary>Of the last frame.</summary>
    public int CallCount { get; private set; }

    /// <summary>
    /// Summed over the cameras from the figures of their draw lists.
    /// </summary>
    public int TriangleCount { get; private set; }

    /// <summary>Draws into the current framebuffer.</summary>
    public void Draw(int width, int height)
    {
        var world = RenderWorld.Current;
        (CallCount, TriangleCount) = (0, 0);
        frame++;
        // What raylib has gathered so far must be drawn before the state below changes, or it
        // would be drawn with the wrong one.
        Rlgl.DrawRenderBatchActive();
        Rlgl.Viewport(0, 0, width, height);
        Rlgl.SetCullFace(Gl.CullFront); // the world's z runs away from the viewer, which turns all triangles round
        // Clearing touches the depth only while it may be written, so this comes before the first
        // Clear.
        Rlgl.EnableDepthMask();
        world.Update();

        if (world.Cameras.Count == 0) Clear(Color.Black);
        for (var i = 0; i < world.Cameras.Count; i++)
        {
            var camera = world.Cameras[i];
            // A later camera without a background clears nothing: it draws over the picture of
            // those before it, and their depth still counts.
            if (camera.background is { } background) Clear(background);
            else if (i == 0) Clear((world.Sky ?? plainSky).color * world.Daylight);
            Draw(world, world.See(camera), new Vector2(width, height));
        }

        // Raylib's own drawing relies on these settings, so whatever is drawn with it afterwards
        // would go wrong without them.
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
        Rlgl.DisableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(1);
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        if (frame % KeptFrames == 0) FreeUnused();
    }

    /// <summary>
    /// The window must still be open, as these calls need its OpenGL context. GameWindow closes it
    /// only afterwards.
    /// </summary>
    public void Dispose()
    {
        foreach (var mesh in meshes.Values) mesh.Dispose();
        solid.Dispose();
        plain.Dispose();
        veiled.Dispose();
        plainVeiled.Dispose();
        near.Dispose();
        glass.Dispose();
        ground.Dispose();
        mark.Dispose();
        overlay.Dispose();
        pictures.Dispose();
        if (instanceBuffer != 0) Gl.UnloadVertexBuffer(instanceBuffer);
    }

    void Draw(RenderWorld world, DrawList list, Vector2 size)
    {
        CallCount += list.CallCount;
        TriangleCount += list.TriangleCount;
        UploadInstances(list);

        if (list.Sky.IndexCount > 0) DrawSky(list);

        Rlgl.EnableDepthTest();
        Rlgl.EnableBackfaceCulling();
        Rlgl.DisableColorBlend();
        // The index of the next call's first instance. Draw moves it on by the call's count.
        var first = 0;
        var program = world.HasFineLight ? solid : plain;
        Light(program, world, list);
        program.Set("living", new Vector4(1 - world.Clearness));
        foreach (var call in list.Solids) Draw(call, ref first);

        // From here on colours blend over the solids. The depth is still tested but no longer
        // written, so the flat ground hides nothing that is drawn later.
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        Rlgl.DisableDepthMask();
        Rlgl.DisableBackfaceCulling();
        BeginGround(ground, world, list);
        foreach (var call in list.Grounds) Draw(call.Mesh, call.FirstIndex, call.IndexCount);

        if (list.Faded.Count > 0) DrawFaded(program, world, list, ref first);
        if (list.Glasses.Count > 0)
        {
            Rlgl.EnableBackfaceCulling();
            Light(glass, world, list);
            foreach (var call in list.Glasses) Draw(call, ref first);
            Rlgl.DisableBackfaceCulling();
        }

        if (list.Veiled.Count > 0) DrawVeiled(world, list, first);
        if (!list.Marks.IsEmpty)
        {
            ground.Use(); // around the creature they lie on the ground like all else
            foreach (var mesh in list.Marks) Draw(mesh, 0, mesh.IndexCount);
            // The second time nothing in front hides the marks. The halo tells the shader where
            // the creature is.
            Rlgl.DisableDepthTest();
            BeginGround(mark, world, list);
            mark.Set("halo", FindHalo(world, list, size));
            foreach (var mesh in list.Marks) Draw(mesh, 0, mesh.IndexCount);
            Rlgl.EnableDepthTest();
        }

        if (!list.Overlays.IsEmpty)
        {
            BeginPictures(overlay, list);
            foreach (var mesh in list.Overlays) Draw(mesh, 0, mesh.IndexCount);
            Rlgl.DisableTexture();
        }

        // Without this, the Clear of the next camera would leave the old depth in place.
        Rlgl.EnableDepthMask();
    }

    /// <summary>First only how far away they are, and how much of them is seen: nothing before what lives. So one never sees the walls of a house through each other, and the creature is as clear as in the open. The ground is flat and hides nothing, so they end there.</summary>
    void DrawFaded(ShaderProgram program, RenderWorld world, DrawList list, ref int first)
    {
        Rlgl.EnableBackfaceCulling();
        Rlgl.EnableDepthMask();
        // The first pass writes depth and alpha only. Its blending keeps the least alpha, which
        // the second pass then takes as its weight.
        Rlgl.ColorMask(false, false, false, true);
        Gl.EndAtGround();
        Rlgl.SetBlendFactors(Gl.One, Gl.One, Gl.Least);
        Rlgl.SetBlendMode(BlendMode.Custom);
        Begin(near, world, list);
        // Both passes draw the same instances, so the first one counts on a copy and only the
        // second moves the caller's index on.
        var next = first;
        foreach (var call in list.Faded) Draw(call, ref next);
        Rlgl.DisableDepthMask();

        // Alpha stays as it is now: faces that overlap would otherwise change the weight for one
        // another.
        Rlgl.ColorMask(true, true, true, false);
        Rlgl.SetBlendFactors(Gl.OtherAlpha, Gl.OneMinusOtherAlpha, Gl.Sum);
        // New factors take effect only with this call, even though the mode is Custom already.
        Rlgl.SetBlendMode(BlendMode.Custom);
        // Its values were set before the solids and stay with the program, so Use is enough.
        program.Use();
        foreach (var call in list.Faded) Draw(call, ref first);
        Gl.EndNowhere();
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        Rlgl.DisableBackfaceCulling();
    }

    /// <summary>First only how far away it is, so that one doesn't see its own arms through its body.</summary>
    void DrawVeiled(RenderWorld world, DrawList list, int first)
    {
        Rlgl.EnableBackfaceCulling();
        Rlgl.EnableDepthMask();
        Rlgl.ColorMask(false, false, false, false);
        // The colour mask is shut, so only the depth remains of this pass. The index needn't go
        // back to the caller, as no instances follow the veiled ones.
        Begin(near, world, list);
        var next = first;
        foreach (var call in list.Veiled) Draw(call, ref next);
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.DisableDepthMask();

        var program = world.HasFineLight ? veiled : plainVeiled;
        Light(program, world, list);
        program.Set("veil", new Vector4(world.Veil));
        foreach (var call in list.Veiled) Draw(call, ref first);
        Rlgl.DisableBackfaceCulling();
    }

    /// <summary>The light around the creature: its middle, half of the creature's width in the picture, and how strong it is.</summary>
    static Vector4 FindHalo(RenderWorld world, DrawList list, Vector2 size)
    {
        var body = world.BodyInSight;
        var middle = new Vector3(body.X, body.Y, body.Z);
        var (at, beside) = (ToPicture(middle), ToPicture(middle + list.Right * body.W));
        // The width is at least one pixel, so it is never zero or negative for the shader.
        return new Vector4(at, MathF.Max(beside.X - at.X, 1), world.Clearness);

        Vector2 ToPicture(Vector3 point)
        {
            var seen = Vector4.Transform(point, list.Matrix);
            // From -1 to 1 into pixels, counted from the lower left: in a picture 540 wide, 0
            // becomes 270 and 0.5 becomes 405.
            return new Vector2(seen.X / seen.W + 1, seen.Y / seen.W + 1) / 2 * size;
        }
    }

    void DrawSky(DrawList list)
    {
        // Without the depth test no depth is written either, so the sky hides nothing, however
        // near its mesh lies.
        Rlgl.DisableDepthTest();
        Rlgl.DisableBackfaceCulling();
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.AlphaPremultiply);
        BeginPictures(overlay, list);
        Draw(list.Sky, 0, list.Sky.IndexCount);
        Rlgl.DisableTexture();
    }

    void BeginPictures(ShaderProgram program, DrawList list)
    {
        program.Use();
        program.Set("view", list.Matrix);
        Rlgl.ActiveTextureSlot(0);
        // Reading Current may upload changed rows and bind textures itself. It is evaluated before
        // EnableTexture binds the sheet, and after the slot is chosen.
        Rlgl.EnableTexture(pictures.Current);
    }

    void Draw(DrawCall call, ref int first)
    {
        Uploaded(call.Mesh).Use(call.Mesh, frame);
        // The attributes below take the buffer bound at this moment, so this must follow Use.
        Rlgl.EnableVertexBuffer(instanceBuffer);
        var start = first * Instance.Size;
        // The draw call has no first instance, so the attributes start further into the buffer
        // instead. Three groups of four floats lie at bytes 0, 16 and 32, two groups of four bytes
        // at 48 and 52.
        for (uint part = 0; part < 5; part++)
        {
            if (part < 3) Gl.Attribute(4 + part, 4, Gl.Float, Instance.Size, start + (int)part * 16);
            else Gl.Attribute(4 + part, 4, Gl.UnsignedByte, Instance.Size, start + 48 + ((int)part - 3) * 4);
            // Moves on once for each instance, not for each vertex.
            Gl.SetVertexAttributeDivisor(4 + part, 1);
        }

        Gl.DrawElementsInstanced(0, call.Mesh.IndexCount, null, call.Count);
        first += call.Count;
    }

    void Draw(Mesh mesh, int first, int count)
    {
        Uploaded(mesh).Use(mesh, frame);
        Gl.DrawElements(first, count, null);
    }

    UploadedMesh Uploaded(Mesh mesh)
    {
        if (!meshes.TryGetValue(mesh, out var uploaded)) meshes[mesh] = uploaded = new UploadedMesh();
        return uploaded;
    }

    /// <summary>All copies of all meshes go to the graphics card at once.</summary>
    void UploadInstances(DrawList list)
    {
        var count = 0;
        // The order must be that of drawing: solids, faded, glasses, veiled.
        foreach (var call in list.Solids) Gather(call, ref count);
        foreach (var call in list.Faded) Gather(call, ref count);
        foreach (var call in list.Glasses) Gather(call, ref count);
        foreach (var call in list.Veiled) Gather(call, ref count);
        if (count == 0) return;

        if (count > instanceRoom)
        {
            if (instanceBuffer != 0) Gl.UnloadVertexBuffer(instanceBuffer);
            // The buffer takes the array's whole length, not just the count, so that a few more
            // instances next time need no new one.
            instanceRoom = instances.Length;
            instanceBuffer = Rlgl.LoadVertexBuffer(null, instanceRoom * Instance.Size, true);
        }

        fixed (Instance* data = instances) Rlgl.UpdateVertexBuffer(instanceBuffer, data, count * Instance.Size, 0);
    }

    void Gather(DrawCall call, ref int count)
    {
        // At least doubles: 300 instances turn 256 places into 512, while 900 get exactly 900.
        // Those already gathered are kept.
        if (count + call.Count > instances.Length) Array.Resize(ref instances, Math.Max(count + call.Count, instances.Length * 2));
        call.Instances.CopyTo(instances.AsSpan(count));
        count += call.Count;
    }

    static void Begin(ShaderProgram program, RenderWorld world, DrawList list)
    {
        program.Use();
        program.Set("view", list.Matrix);
        var haze = world.Haze;
        // The second value is one over the haze's length, so the shader needn't divide: from 20 to
        // 70 gives 0.02. The lower limit prevents a division by zero. Without haze all four are
        // zero.
        program.Set("hazeRange", haze is null ? default : new Vector4(haze.from, 1 / Math.Max(haze.to - haze.from, 1e-3f), haze.thickness, -haze.Clearness));
        program.Set("hazeColor", (haze?.color ?? Color.White) * world.Daylight);
        // Starts again after 10,000 seconds, because a float grows coarser with its size. Below
        // that its steps are still under a thousandth of a second.
        program.Set("time", new Vector4((float)(Clock.Time % 10_000)));
    }

    static void BeginGround(ShaderProgram program, RenderWorld world, DrawList list)
    {
        Begin(program, world, list);
        program.Set("daylight", world.Daylight);
    }

    static void Light(ShaderProgram program, RenderWorld world, DrawList list)
    {
        Begin(program, world, list);
        var sun = world.Sun;
        var look = sun ?? plainSun;
        // Points to the sun, against the direction in which it shines. Without a sun a fixed
        // direction and the colours of plainSun serve.
        var towards = sun is null ? Vector3.Normalize(new Vector3(-0.45f, 0.8f, -0.35f)) : -sun.Transform.Forward;
        program.Set("eye", new Vector4(list.Eye, 1));
        program.Set("sun", new Vector4(towards, 0));
        program.Set("daylight", world.Daylight);
        program.Set("sunColor", look.color);
        program.Set("shadeColor", look.shade);
        program.Set("rimColor", look.rim * look.rim.A * world.Daylight);
    }

    static void Clear(Color color)
    {
        var packed = color.Packed;
        // Red is in the lowest byte: 0xFF804020 gives red 0x20, green 0x40 and blue 0x80. The
        // packed alpha is ignored, so the picture starts opaque.
        Rlgl.ClearColor((byte)packed, (byte)(packed >> 8), (byte)(packed >> 16), 255);
        Rlgl.ClearScreenBuffers();
    }

    void FreeUnused()
    {
        foreach (var (mesh, uploaded) in meshes)
        {
            // This runs only every 600 frames, so a mesh stays up to 1199 frames: last used in
            // 601, it survives the check at 1200 and goes at 1800.
            if (uploaded.LastUse > frame - KeptFrames) continue;
            uploaded.Dispose();
            unused.Add(mesh);
        }

        // Removed after the loop, so the dictionary doesn't change while it is walked through.
        // Clearing the list then lets go of the meshes.
        foreach (var mesh in unused) meshes.Remove(mesh);
        unused.Clear();
    }
}
