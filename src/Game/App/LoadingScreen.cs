using System.Numerics;
using SkiaSharp;

namespace Grellix.Game;

/// <summary>The bar that fills while the game starts, over another picture each time. It is painted without content files: they aren't open yet.</summary>
sealed class LoadingScreen : PreloaderUI
{
    static readonly TextLook title = new() { Size = 190 }, small = new() { Size = 30, Color = Color.White.WithAlpha(0.35f), Outline = Color.Clear, Align = TextAlign.Left, Wraps = true }, patience = new() { Size = 40 };

    /// <summary>Whoever waits for longer reads that it goes on.</summary>
    const double SecondsToWonder = 5;

    readonly double shownSince = Clock.RealTime;
    readonly Task<LoadingPictures.LoadingPicture> picture = Task.Run(LoadingPictures.Next); // it notes the next one on the disk, and the start needn't wait for that
    SKRect copyButton;
    bool isCopied;

    /// <summary>The player's id, under which others find this installation. None until there is one.</summary>
    static string? PlayerId => CouponsManager.Instance.GetInstallationId() is not CouponsManager.DefaultInstallationId and var id ? id : null;

    public override void Paint(Painter painter)
    {
        var size = ScreenLayers.Size;
        using var fading = painter.Group(new SKRect(0, 0, size.X, size.Y), Opacity);

        var bar = SKRect.Create(size.X / 2 - 320, size.Y * 0.68f, 640, 88);
        picture.Result(painter, size, new Vector2(size.X / 2, bar.Top - 150), Progress, new Vector2(bar.Left + bar.Width * Progress, bar.MidY));
        painter.Text(Host.Product, SKRect.Create(0, size.Y * 0.1f, size.X, 240), title);
        painter.Panel(bar, PanelLook.Pill);
        bar.Inflate(-18, -18);
        bar.Bottom -= 6;
        painter.Bar(bar, Progress, InterfaceColors.Progress);
        if (Clock.RealTime > shownSince + SecondsToWonder) painter.Text(LocalizationService.Localize("START_TAKES_TIME", ""), SKRect.Create(40, bar.Bottom + 50, size.X - 80, 60), patience);

        copyButton = SKRect.Create(24, size.Y - 96, size.X - 48, 80); // pale and at the very edge: only who asks for help needs it
        painter.Text(PlayerId is { } id ? $"Version: {Host.Version} · PlayerId: {id}{(isCopied ? " ✓" : "")}" : $"Version: {Host.Version}", copyButton, small);
    }

    /// <summary>A tap on the player's id copies it.</summary>
    public override void OnPointer(in Pointer pointer)
    {
        if (pointer.Phase != PointerPhase.Pressed || PlayerId is null || !copyButton.Contains(pointer.Position.X, pointer.Position.Y)) return;
        CouponsManager.Instance.CopyInstallationId();
        isCopied = true;
    }
}
