using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Grellix.Engine;

/// <summary>The one folder with all that belongs to the player.</summary>
/// <remarks>Until it is opened there are no files, and the preferences live in memory only.</remarks>
public static class PlayerData
{
    static readonly ConcurrentDictionary<string, Lock> gates = new();
    static readonly AsyncLocal<Action<FileStep>?> stepDone = new();

    /// <summary>Hears of each step that changes a file, so that a test can cut the power after it.</summary>
    internal static Action<FileStep>? StepDone { get => stepDone.Value; set => stepDone.Value = value; }

    /// <summary>Where the system keeps the data of programs for this user.</summary>
    public static string UsualFolder =>
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), Host.Product);

    public static bool IsOpen => FrameLoop.Nearest.Storage.Folder is not null;

    public static string Folder => FrameLoop.Nearest.Storage.Folder ?? throw new InvalidOperationException("The player's data folder isn't open");

    /// <summary>Opens the folder, and makes it if need be. Fails if there can be no files in it; a full disk is no reason not to play.</summary>
    public static void Open(string folder)
    {
        folder = Path.GetFullPath(folder);
        var trial = Path.Combine(folder, ".trial");
        Guard(() =>
        {
            Directory.CreateDirectory(folder);
            File.WriteAllBytes(trial, []);
            File.Delete(trial);
        });
        FrameLoop.Nearest.Storage = new Storage(folder);
    }

    public static string PathOf(string file) => Path.Combine(Folder, file);

    /// <summary>Replaces a file, or makes it, in one step: whatever happens, the old or the new content is there.</summary>
    /// <param name="path">A file in any folder. The folder is made if need be.</param>
    /// <param name="content">All of its new content.</param>
    /// <param name="forceToDisk">Returns when the new content would outlast a power cut, too. Otherwise the old may come back, but whole.</param>
    public static void Replace(string path, ReadOnlySpan<byte> content, bool forceToDisk = false)
    {
        path = Path.GetFullPath(path);
        var next = path + ".next";
        lock (gates.GetOrAdd(path, static _ => new Lock()))
        {
            WriteNext(next, content);
            PutInPlace(next, path, forceToDisk);
        }
    }

    /// <summary>The first half of <see cref="Replace"/>: the new content stands beside the old. If the program ends now, it is whole; after a power cut it may not be.</summary>
    public static void WriteNext(string next, ReadOnlySpan<byte> content)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(next)!);
            using var file = new FileStream(next, FileMode.Create, FileAccess.Write, FileShare.None, 0);
            file.Write(content);
            StepDone?.Invoke(new FileStep.Written(next, content.ToArray()));
        }
        catch (Exception exception)
        {
            throw GiveUp(next, exception);
        }
    }

    /// <summary>The second half, which waits for the disk. Any thread may do it.</summary>
    public static void PutInPlace(string next, string path, bool forceToDisk)
    {
        try
        {
            MoveWhole(next, path, forceToDisk);
        }
        catch (Exception exception)
        {
            throw GiveUp(next, exception);
        }
    }

    /// <summary>Gives a file another name once the disk has its content. If that fails, it keeps its own. Needs no room on the disk.</summary>
    public static void MoveWhole(string path, string to, bool forceToDisk)
    {
        // Some file systems write a new name before its content: a power cut would leave an empty file.
        Guard(() =>
        {
            using var file = File.OpenHandle(path, FileMode.Open, FileAccess.Write);
            RandomAccess.FlushToDisk(file);
        });
        StepDone?.Invoke(new FileStep.Forced(path));
        Move(path, to);
        if (forceToDisk && !OperatingSystem.IsWindows()) ForceFolderToDisk(Path.GetDirectoryName(to)!);
    }

    /// <summary>All of a file's content, or nothing if there is no such file.</summary>
    public static byte[]? Read(string path)
    {
        try
        {
            return File.ReadAllBytes(path);
        }
        catch (Exception exception) when (exception is FileNotFoundException or DirectoryNotFoundException)
        {
            return null;
        }
        catch (UnauthorizedAccessException exception)
        {
            throw Denied(exception);
        }
    }

    /// <summary>Gives a file another name, which may be that of an older one.</summary>
    public static void Move(string path, string to)
    {
        Guard(() => File.Move(path, to, overwrite: true));
        StepDone?.Invoke(new FileStep.Moved(path, to));
    }

    /// <summary>There may be no such file.</summary>
    public static void Delete(string path)
    {
        Guard(() => File.Delete(path));
        StepDone?.Invoke(new FileStep.Deleted(path));
    }

    /// <summary>Does something with files. Access denied is an <see cref="IOException"/> like others.</summary>
    public static void Guard(Action action)
    {
        try
        {
            action();
        }
        catch (UnauthorizedAccessException exception)
        {
            throw Denied(exception);
        }
    }

    /// <summary>Gives a damaged file another name, so that it is kept but not in the way. Tells the new path.</summary>
    public static string SetAside(string path, string mark = ".damaged")
    {
        var aside = path + mark;
        for (var number = 2; File.Exists(aside); number++) aside = $"{path}{mark}{number}";
        Move(path, aside);
        return aside;
    }

    static IOException Denied(Exception exception) => new(exception.Message, exception);

    /// <summary>What can't be finished is deleted, so that nobody takes it for something whole. Tells what to throw.</summary>
    static Exception GiveUp(string next, Exception exception)
    {
        try
        {
            Delete(next);
        }
        catch (IOException)
        {
            // what matters is the failure that led here
        }

        return exception is UnauthorizedAccessException ? Denied(exception) : exception;
    }

    /// <summary>The new name of a file stands in its folder, which has to reach the disk, too.</summary>
    static void ForceFolderToDisk(string folder)
    {
        var handle = open(folder, 0);
        if (handle < 0) return;
        _ = fsync(handle);
        _ = close(handle);
        StepDone?.Invoke(new FileStep.Forced(folder));
    }

    [DllImport("libc")]
    static extern int open([MarshalAs(UnmanagedType.LPUTF8Str)] string path, int flags);

    [DllImport("libc")]
    static extern int fsync(int handle);

    [DllImport("libc")]
    static extern int close(int handle);
}

/// <summary>The player's data of one main thread.</summary>
sealed class Storage(string? folder)
{
    public string? Folder { get; } = folder;

    public PreferenceFile Preferences { get; } = new(folder is null ? null : Path.Combine(folder, "preferences.json"));
}

/// <summary>Something that was done to a file, as the disk sees it.</summary>
abstract record FileStep
{
    /// <summary>Its content is new, but the disk may not have it yet.</summary>
    public sealed record Written(string Path, byte[] Content) : FileStep;

    /// <summary>The disk has its content, and all names that were given before.</summary>
    public sealed record Forced(string Path) : FileStep;

    public sealed record Moved(string Path, string To) : FileStep;

    public sealed record Deleted(string Path) : FileStep;
}
