namespace Grellix.Framework;

/// <summary>A configuration text that can't be read. The message tells everything, beginning with file, line and column once the file is known.</summary>
public sealed class DirtyDataParseException : Exception
{
    public DirtyDataParseException(string message, int? position = null) : base(message) => Position = position;

    /// <summary>Says more about a failure. It becomes part of the message instead of an inner exception, since only one message is shown to the player.</summary>
    public DirtyDataParseException(string message, Exception failure, int position) : base($"{message}: {failure.Message}") =>
        Position = (failure as DirtyDataParseException)?.Position ?? position;

    /// <summary>Where in the text reading stopped, as far as it is known.</summary>
    public int? Position { get; }
}
