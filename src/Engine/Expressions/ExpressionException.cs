namespace Grellix.Engine;

/// <summary>A text isn't an expression, or names something that nobody knows.</summary>
public sealed class ExpressionException(string message, string expression, int position, Exception? cause = null)
    : Exception($"{message} at character {position + 1} of '{expression}'", cause)
{
    public string Expression { get; } = expression;

    public int Position { get; } = position;
}
