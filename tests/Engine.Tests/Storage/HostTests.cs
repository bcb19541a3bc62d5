using System.Diagnostics;

namespace Grellix.Engine.Tests;

public class HostTests
{
    [Theory]
    [InlineData("https://example.org/a?b=c", true)]
    [InlineData("mailto:help@example.org?subject=Hi%20there", true)]
    [InlineData("http://example.org", false)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("/usr/bin/env", false)]
    [InlineData("--help", false)]
    public void Only_pages_and_letters_are_opened(string address, bool isOpened) => Assert.Equal(isOpened, Host.IsOpenable(address, out _));

    /// <summary>Linux asks a small program, which says only at its end that there is no other for letters.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(3, false)]
    public void A_letter_that_no_program_takes_is_told_and_stays_secret(int exitCode, bool isOpened) => OwnThread.Run(() =>
    {
        if (!OperatingSystem.IsLinux()) return;
        using var log = new LogCapture();
        var folder = Directory.CreateTempSubdirectory("grellix-test-").FullName;
        // The shell writes it: what this process has written itself may still be open in a child that another test is just starting, and then it can't be run.
        using (var shell = Process.Start("sh", ["-c", $"printf '#!/bin/sh\nexit {exitCode}\n' > '{folder}/xdg-open' && chmod +x '{folder}/xdg-open'"])) shell.WaitForExit();
        var path = Environment.GetEnvironmentVariable("PATH");
        Environment.SetEnvironmentVariable("PATH", $"{folder}:{path}");
        var opening = Host.OpenAddress("mailto:help@example.org?body=secret");
        Environment.SetEnvironmentVariable("PATH", path);
        while (!opening.IsCompleted)
        {
            Thread.Sleep(50);
            Frame.Turn(0.05);
        }

        Assert.Equal(isOpened, opening.Result);
        Assert.DoesNotContain(log.Messages, static message => message.Contains("help@") || message.Contains("secret"));
        Directory.Delete(folder, recursive: true);
    });
}
