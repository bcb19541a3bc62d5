/*
 * Gives the engine the system clipboard through raylib, reading null as empty text.
 */
using Raylib_cs;

namespace Grellix.Engine.Desktop;

sealed class WindowClipboard : IClipboard
{
    public string Text { get => Raylib.GetClipboardText_() ?? ""; set => Raylib.SetClipboardText(value); }
}
