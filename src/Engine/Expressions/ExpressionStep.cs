namespace Grellix.Engine;

/// <summary>What one step of an expression does. All from <see cref="FirstOfTwo"/> on take two operands.</summary>
enum Operation : byte
{
    Constant,
    Variable,
    Jump,
    JumpIfFalse,
    Negate,
    Truth,
    Not,
    Round,
    Floor,
    Ceiling,
    Log10,
    Add,
    Sub,
    Mul,
    Div,
    Mod,
    Pow,
    Log,
    Min,
    Max,
    Equal,
    NotEqual,
    LessThan,
    LessThanOrEqual,
    GreaterThan,
    GreaterThanOrEqual,
    FirstOfTwo = Add,
}

/// <param name="Operation">What is done.</param>
/// <param name="Argument">The step to jump to, or the number of the variable.</param>
/// <param name="Constant">A number from the text.</param>
/// <param name="HasConstant">The constant is the second operand.</param>
readonly record struct ExpressionStep<T>(Operation Operation, int Argument = 0, T Constant = default!, bool HasConstant = false);

readonly record struct ExpressionName(string Text, int Position);
