using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>The bar that fills while the game starts, over another picture each time. It is painted without content files: they aren't open yet.</summary>
sealed class LoadingScreen : PreloaderUI
{
    static readonly TextLook title = new() { Size = 190 }, small = new() { Size = 30 };

    readonly LoadingPictures.LoadingPicture paintPicture = LoadingPictures.Next();
    SKRect copyButton;
    bool isCopied;

    /// <summary>The player's id, under which others find this installation. None until there is one.</summary>
    static string? PlayerId => CouponsManager.Instance.GetInstallationId() is not CouponsManager.DefaultInstallationId and var id ? id : null;

    public override void Paint(Painter painter)
    {
        var size = ScreenLayers.Size;
        using var fading = painter.Group(new SKRect(0, 0, size.X, size.Y), Opacity);

        var bar = SKRect.Create(size.X / 2 - 320, size.Y * 0.68f, 640, 88);
        paintPicture(painter, size, new Vector2(size.X / 2, bar.Top - 150), Progress, new Vector2(bar.Left + bar.Width * Progress, bar.MidY));
        painter.Text(Host.Product, SKRect.Create(0, size.Y * 0.1f, size.X, 240), title);
        painter.Panel(bar, PanelLook.Pill);
        bar.Inflate(-18, -18);
        bar.Bottom -= 6;
        painter.Bar(bar, Progress, InterfaceColors.Progress);

        painter.Text($"Version: {Host.Version}", SKRect.Create(0, size.Y - 130, size.X, 44), small);
        if (PlayerId is not { } id) return;
        copyButton = SKRect.Create(size.X / 2 - 430, size.Y - 84, 860, 54);
        painter.Text(isCopied ? $"PlayerId: {id} ✓" : $"PlayerId: {id}", copyButton, small);
        if (isCopied) return;
        PaintSheet(painter, new Vector2(copyButton.Right - 58, copyButton.Top + 6));
        PaintSheet(painter, new Vector2(copyButton.Right - 48, copyButton.Top + 14));
    }

    /// <summary>Two of them mean: this can be copied.</summary>
    static void PaintSheet(Painter painter, Vector2 corner)
    {
        var sheet = SKRect.Create(corner.X, corner.Y, 26, 32);
        painter.Box(sheet, InterfaceColors.Ink, 7);
        sheet.Inflate(-4, -4);
        painter.Box(sheet, Color.White, 4);
    }

    /// <summary>A tap on the player's id copies it.</summary>
    public override void OnPointer(in Pointer pointer)
    {
        if (pointer.Phase != PointerPhase.Pressed || PlayerId is null || !copyButton.Contains(pointer.Position.X, pointer.Position.Y)) return;
        CouponsManager.Instance.CopyInstallationId();
        isCopied = true;
    }
}
