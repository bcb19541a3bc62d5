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

    /// <summary>What is heard here may reach the window a little later.</summary>
    static readonly TimeSpan onItsWay = TimeSpan.FromMilliseconds(50);

    readonly nint display;
    readonly int extension;
    int waiting; // presses that the window has yet to see; -1 if it was faster
    long heardAt;

    public ShortClicks()
    {
        if (!OperatingSystem.IsLinux()) return;
        try
        {
            var opened = XOpenDisplay(0);
            var (major, minor) = (2, 0);
            if (opened == 0 || XQueryExtension(opened, "XInputExtension", out extension, out _, out _) == 0 || XIQueryVersion(opened, ref major, ref minor) != 0) return;
            var wanted = stackalloc byte[3];
            (wanted[0], wanted[1], wanted[2]) = (0, 1 << (RawButtonPress - 8), 0);
            var mask = new EventMask { Device = AllMasterDevices, Length = 3, Bits = wanted };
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
        var heard = CountPresses();
        if (waiting <= 0 && heard > 0) heardAt = Stopwatch.GetTimestamp();
        waiting += heard - (isSeen ? 1 : 0);
        if (waiting <= 0 || Stopwatch.GetElapsedTime(heardAt) < onItsWay) return false;
        waiting = 0;
        return true;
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

    [LibraryImport(X11)] private static partial int XFlush(nint display);

    [LibraryImport(Xi)] private static partial int XIQueryVersion(nint display, ref int major, ref int minor);

    [LibraryImport(Xi)] private static partial int XISelectEvents(nint display, nint window, EventMask* masks, int count);
}
