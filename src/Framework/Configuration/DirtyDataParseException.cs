namespace Grellix.Framework;

/// <summary>A configuration text that can't be read. The message begins with file, line and column once the file is known.</summary>
public sealed class DirtyDataParseException : Exception
{
    public DirtyDataParseException(string message) : base(message)
    {
    }

    public DirtyDataParseException(string message, int position) : base(message) => Position = position;

    public DirtyDataParseException(string message, Exception inner, int position) : base($"{message}: {inner.Message}", inner) =>
        Position = inner is DirtyDataParseException { Position: { } deepest } ? deepest : position;

    /// <summary>Where in the text reading stopped, as far as it is known.</summary>
    public int? Position { get; }
}
