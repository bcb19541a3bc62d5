using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Grellix.Engine.Desktop;

/// <summary>
/// Hears of each press of the left button. The window itself only knows whether it is down now, so it misses a click that
/// has begun and ended since it last looked: a tap on a touchpad, or any click while the machine is busy.
/// </summary>
/// <remarks>For X11. Elsewhere there are none to be heard of.</remarks>
sealed unsafe partial class ShortClicks
{
    const string X11 = "libX11.so.6", Xi = "libXi.so.6";
    const int GenericEvent = 35, RawButtonPress = 15, AllMasterDevices = 1, LeftButton = 1;
    const uint LeftButtonMask = 1 << 8;

    /// <summary>What is heard here may reach the window later, as the window manager looks at each press first.</summary>
    static readonly TimeSpan onItsWay = TimeSpan.FromMilliseconds(100);

    readonly nint display;
    readonly int extension;
    int waiting; // presses that the window has yet to see; -1 if it has seen one that is yet to be heard of, or was taken for missed
    long? ended; // since when the button is up again

    public ShortClicks()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            var opened = XOpenDisplay(0);
            var (major, minor) = (2, 0);
            if (opened == 0 || XQueryExtension(opened, "XInputExtension", out extension, out _, out _) == 0 || XIQueryVersion(opened, ref major, ref minor) != 0) return;
            var wanted = stackalloc byte[2];
            (wanted[0], wanted[1]) = (0, 1 << (RawButtonPress - 8));
            var mask = new EventMask { Device = AllMasterDevices, Length = 2, Bits = wanted };
            if (XISelectEvents(opened, XDefaultRootWindow(opened), &mask, 1) == 0) display = opened;
            XFlush(opened);
        }
        catch (DllNotFoundException)
        {
            // a system without X11
        }
    }

    /// <summary>Asked after each look at the button.</summary>
    /// <param name="isSeen">The window has just seen it go down.</param>
    /// <returns>Whether there was a click of which it has seen nothing.</returns>
    public bool HasMissed(bool isSeen)
    {
        if (display == 0) return false;
        waiting += CountPresses() - (isSeen ? 1 : 0);
        if (waiting == 0 || IsHeld())
        {
            ended = null;
            return false;
        }

        ended ??= Stopwatch.GetTimestamp();
        if (Stopwatch.GetElapsedTime(ended.Value) < onItsWay) return false;
        var isMissed = waiting > 0;
        (waiting, ended) = (0, null);
        return isMissed;
    }

    int CountPresses()
    {
        var presses = 0;
        XEvent one;
        while (XPending(display) > 0)
        {
            XNextEvent(display, &one);
            if (one.Type != GenericEvent || one.Extension != extension || XGetEventData(display, &one) == 0) continue;
            if (one.Kind == RawButtonPress && one.Data->Button == LeftButton) presses++;
            XFreeEventData(display, &one);
        }

        return presses;
    }

    /// <summary>One that is still held will be seen.</summary>
    bool IsHeld() => XQueryPointer(display, XDefaultRootWindow(display), out _, out _, out _, out _, out _, out _, out var buttons) != 0 && (buttons & LeftButtonMask) != 0;

    struct EventMask
    {
        public int Device;
        public int Length;
        public byte* Bits;
    }

    [StructLayout(LayoutKind.Explicit, Size = 192)]
    struct XEvent
    {
        [FieldOffset(0)] public int Type;
        [FieldOffset(32)] public int Extension;
        [FieldOffset(36)] public int Kind;
        [FieldOffset(48)] public RawEvent* Data;
    }

    [StructLayout(LayoutKind.Explicit)]
    struct RawEvent
    {
        [FieldOffset(56)] public int Button;
    }

    [LibraryImport(X11)] private static partial nint XOpenDisplay(nint name);

    [LibraryImport(X11)] private static partial nint XDefaultRootWindow(nint display);

    [LibraryImport(X11, StringMarshalling = StringMarshalling.Utf8)] private static partial int XQueryExtension(nint display, string name, out int opcode, out int firstEvent, out int firstError);

    [LibraryImport(X11)] private static partial int XPending(nint display);

    [LibraryImport(X11)] private static partial int XNextEvent(nint display, XEvent* one);

    [LibraryImport(X11)] private static partial int XGetEventData(nint display, XEvent* one);

    [LibraryImport(X11)] private static partial void XFreeEventData(nint display, XEvent* one);

    [LibraryImport(X11)] private static partial int XQueryPointer(nint display, nint window, out nint root, out nint child, out int rootX, out int rootY, out int x, out int y, out uint buttons);

    [LibraryImport(X11)] private static partial int XFlush(nint display);

    [LibraryImport(Xi)] private static partial int XIQueryVersion(nint display, ref int major, ref int minor);

    [LibraryImport(Xi)] private static partial int XISelectEvents(nint display, nint window, EventMask* masks, int count);
}
