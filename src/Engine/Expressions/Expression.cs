/*
 * Reads each distinct formula text once and runs it on a small stack machine. Parse gets the steps
 * from ExpressionReader and keeps them in a static dictionary; Compile binds the names to
 * functions of a context and returns a delegate that runs Evaluate over the shared steps. Evaluate
 * relies on what the reader worked out: jump targets, variable numbers and the greatest stack
 * depth. Arithmetic and comparisons go to TParser, so the number type decides what they mean.
 */
using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Grellix.Engine;

/// <summary>A text such as "10 * 1.15 ^ level", read once and ready to be compiled for any number of contexts.</summary>
public sealed class Expression<T, TParser> where T : unmanaged where TParser : struct, IExpressionParser<T>
{
    /// <summary>
    /// The key is the exact text: "1+1" and "1 + 1" are two entries. A text that fails throws
    /// before it is added, so it is read again next time.
    /// </summary>
    static readonly ConcurrentDictionary<string, Expression<T, TParser>> known = new();

    readonly string text;
    readonly ExpressionStep<T>[] steps;
    readonly ExpressionName[] names;
    readonly int depth;

    internal Expression(string text, ExpressionStep<T>[] steps, ExpressionName[] names, int depth) =>
        (this.text, this.steps, this.names, this.depth) = (text, steps, names, depth);

    /// <summary>The variables that the text uses.</summary>
    public IEnumerable<string> Names => names.Select(name => name.Text);

    /// <summary>Fails with an <see cref="ExpressionException"/> when the text isn't correct.</summary>
    public static Expression<T, TParser> Parse(string text) =>
        known.TryGetValue(text, out var expression) ? expression : known.GetOrAdd(text, new ExpressionReader<T, TParser>(text).Read());

    /// <summary>Finds the variables. The result works the expression out anew at each call.</summary>
    public Func<T> Compile(ExpressionContext<T> context)
    {
        // Slot i belongs to names[i], the number that Variable steps carry in Argument. A name
        // must be known even if it stands in a branch that is never taken.
        var variables = new Func<T>[names.Length];
        for (var i = 0; i < names.Length; i++)
            variables[i] = context.Find(names[i].Text) ?? throw new ExpressionException($"Unknown variable '{names[i].Text}'", text, names[i].Position);
        return () => Evaluate(variables);
    }

    /// <remarks>Formulas are worked out all the time: a flat list of steps needs no memory and can't overflow the stack.</remarks>
    [SkipLocalsInit]
    T Evaluate(Func<T>[] variables)
    {
        // The newest value lives in "value", the older ones here. The first push stores the
        // default, so depth counts the newest value too. Slots start with garbage, but each is
        // written before it is popped.
        Span<T> stack = stackalloc T[depth];
        var top = 0;
        T value = default;
        for (var i = 0; i < steps.Length; i++)
        {
            ref readonly var step = ref steps[i];
            switch (step.Operation)
            {
                case Operation.Constant:
                    stack[top++] = value;
                    value = step.Constant;
                    break;
                case Operation.Variable:
                    stack[top++] = value;
                    value = variables[step.Argument]();
                    break;
                case Operation.Jump:
                    // One less, because the loop adds one before the next step.
                    i = step.Argument - 1;
                    break;
                case Operation.JumpIfFalse:
                    if (!TParser.IsTrue(value)) i = step.Argument - 1;
                    // The condition is used up whether it jumps or not, as the reader's AddJump
                    // counts it.
                    value = stack[--top];
                    break;
                case < Operation.FirstOfTwo:
                    value = Apply(step.Operation, value);
                    break;
                default:
                    // "level - 2" ends in one Sub step that holds the 2, so nothing is popped.
                    value = step.HasConstant ? Apply(step.Operation, value, step.Constant) : Apply(step.Operation, stack[--top], value);
                    break;
            }
        }

        return value;
    }

    static T Apply(Operation operation, T value) => operation switch
    {
        Operation.Negate => TParser.Negate(value),
        Operation.Truth => Truth(TParser.IsTrue(value)),
        Operation.Not => Truth(!TParser.IsTrue(value)),
        Operation.Round => TParser.Round(value),
        Operation.Floor => TParser.Floor(value),
        Operation.Ceiling => TParser.Ceiling(value),
        Operation.Log10 => TParser.Log10(value),
        _ => throw new InvalidOperationException($"{operation} doesn't take one operand"),
    };

    /// <summary>
    /// "Greater" swaps the operands instead of negating "less", so with a float NaN it is false
    /// too.
    /// </summary>
    static T Apply(Operation operation, T a, T b) => operation switch
    {
        Operation.Add => TParser.Add(a, b),
        Operation.Sub => TParser.Sub(a, b),
        Operation.Mul => TParser.Mul(a, b),
        Operation.Div => TParser.Div(a, b),
        Operation.Mod => TParser.Mod(a, b),
        Operation.Pow => TParser.Pow(a, b),
        Operation.Log => TParser.Log(a, b),
        Operation.Min => TParser.LessThan(b, a) ? b : a,
        Operation.Max => TParser.LessThan(a, b) ? b : a,
        Operation.Equal => Truth(TParser.Equal(a, b)),
        Operation.NotEqual => Truth(!TParser.Equal(a, b)),
        Operation.LessThan => Truth(TParser.LessThan(a, b)),
        Operation.LessThanOrEqual => Truth(TParser.LessThanOrEqual(a, b)),
        Operation.GreaterThan => Truth(TParser.LessThan(b, a)),
        Operation.GreaterThanOrEqual => Truth(TParser.LessThanOrEqual(b, a)),
        _ => throw new InvalidOperationException($"{operation} doesn't take two operands"),
    };

    static T Truth(bool value) => value ? TParser.True : TParser.False;
}
