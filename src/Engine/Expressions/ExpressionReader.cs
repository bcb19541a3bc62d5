/*
 * Compiles a formula by recursive descent: ReadRow goes from the loosest operators to the
 * tightest, ReadSigned handles minus and power, and ReadOperand takes numbers, names, calls and
 * brackets, which lead back to ReadRow. Steps are appended in running order, operands before their
 * operator, and jumps get their targets once the steps between are known. Meanwhile depth follows
 * how many values are held at each point, and its peak sizes the stack of the evaluation. The
 * fields hold the state of one text, so a reader serves for one call of Read.
 */
namespace Grellix.Engine;

/// <summary>Turns a text into the steps of an expression, in one pass from left to right.</summary>
/// <remarks>Texts may come from outside: their nesting and length are limited, so that none overflows the stack.</remarks>
sealed class ExpressionReader<T, TParser>(string text) where T : unmanaged where TParser : struct, IExpressionParser<T>
{
    /// <summary>
    /// Levels are the brackets and calls open at the moment, operators are counted over the whole
    /// text. Both limits are needed, since "---x" and "2^2^2" recurse without any bracket. A
    /// waiting operand belongs to an operator or a call, so the evaluation holds at most 1 + 1000 +
    /// 100 values.
    /// </summary>
    const int MostLevels = 100;
    const int MostOperators = 1000;

    /// <summary>The loosest first. Within a row, the longer sign stands before the one that it begins with.</summary>
    static readonly (string Sign, Operation Operation)[][] operators =
    [
        [("OR", Operation.Truth)],
        [("AND", Operation.Truth)],
        [("=", Operation.Equal), ("!=", Operation.NotEqual)],
        [("<=", Operation.LessThanOrEqual), ("<", Operation.LessThan), (">=", Operation.GreaterThanOrEqual), (">", Operation.GreaterThan)],
        [("+", Operation.Add), ("-", Operation.Sub)],
        [("*", Operation.Mul), ("/", Operation.Div), ("%", Operation.Mod)],
    ];

    /// <summary>
    /// Indices into the table above, to be changed along with it. The Truth in its first two rows
    /// is ignored: ReadRow picks ReadOr and ReadAnd by the row.
    /// </summary>
    const int OrRow = 0, AndRow = 1, EqualityRow = 2, ComparisonRow = 3;

    readonly List<ExpressionStep<T>> steps = [];
    readonly List<ExpressionName> names = [];
    int position, levels, operatorCount, depth, mostDepth;

    public Expression<T, TParser> Read()
    {
        ReadRow(OrRow);
        SkipBlanks();
        if (position < text.Length) throw Fail("Expected an operator or the end");
        return new Expression<T, TParser>(text, [.. steps], [.. names], mostDepth);
    }

    /// <summary>
    /// Operators of one row join from the left: "10 - 4 - 3" is 3, because each turn of the loop
    /// takes all that was read so far as the first operand.
    /// </summary>
    void ReadRow(int row)
    {
        if (row == operators.Length)
        {
            ReadSigned();
            return;
        }

        ReadRow(row + 1);
        while (TryReadOperator(row, out var operation))
        {
            if (row == AndRow) ReadAnd();
            else if (row == OrRow) ReadOr();
            else
            {
                var start = steps.Count;
                ReadRow(row + 1);
                AddOfTwo(operation, start);
            }

            // "1 < 2 < 3" therefore fails at the second sign, while "1 < 2 = TRUE" works, as its
            // signs are in different rows.
            if (row is EqualityRow or ComparisonRow) return; // these take exactly two operands
        }
    }

    /// <summary>
    /// "a AND b" becomes 0: a, 1: JumpIfFalse to 5, 2: b, 3: Truth, 4: Jump to 6, 5: False. So b
    /// isn't worked out when a is false, and either branch leaves one value.
    /// </summary>
    void ReadAnd()
    {
        var otherwise = AddJump(Operation.JumpIfFalse);
        ReadRow(AndRow + 1);
        steps.Add(new(Operation.Truth));
        var end = AddJump(Operation.Jump);
        SetTarget(otherwise);
        Push(new(Operation.Constant, Constant: TParser.False));
        SetTarget(end);
    }

    void ReadOr()
    {
        var otherwise = AddJump(Operation.JumpIfFalse);
        Push(new(Operation.Constant, Constant: TParser.True));
        var end = AddJump(Operation.Jump);
        SetTarget(otherwise);
        ReadRow(OrRow + 1);
        steps.Add(new(Operation.Truth));
        SetTarget(end);
    }

    /// <summary>
    /// The minus covers the whole power: "-2 ^ 2" is -4. The exponent is read by this method again,
    /// so "2 ^ -1" works and "2 ^ 3 ^ 2" is 2 ^ 9 = 512.
    /// </summary>
    void ReadSigned()
    {
        if (TryRead('-'))
        {
            CountOperator();
            ReadSigned();
            steps.Add(new(Operation.Negate));
            return;
        }

        ReadOperand();
        if (!TryRead('^')) return;
        CountOperator();
        var start = steps.Count;
        ReadSigned();
        AddOfTwo(Operation.Pow, start);
    }

    void ReadOperand()
    {
        SkipBlanks();
        var start = position;
        if (position == text.Length) throw Fail("Expected a value");
        var first = text[position];
        if (char.IsAsciiDigit(first) || first == '.') ReadNumber();
        else if (IsNamePart(first)) ReadName();
        else if (TryRead('('))
        {
            Enter(start);
            ReadRow(OrRow);
            Expect(')');
            levels--;
        }
        else throw Fail("Expected a value");
    }

    void ReadNumber()
    {
        var start = position;
        SkipDigits();
        if (position < text.Length && text[position] == '.')
        {
            position++;
            // ".5" is a number, "5." isn't.
            if (SkipDigits() == 0) throw Fail("Expected a digit");
        }

        // Refuses "2x" and "1.2.3", and also "1e5": exponents aren't read.
        if (position < text.Length && (IsNamePart(text[position]) || text[position] == '.')) throw Fail("Expected an operator");
        try
        {
            Push(new(Operation.Constant, Constant: TParser.Parse(text[start..position])));
        }
        catch (Exception exception) when (exception is FormatException or OverflowException)
        {
            throw new ExpressionException($"Expected a {typeof(T).Name}", text, start, exception);
        }
    }

    void ReadName()
    {
        var start = position;
        while (position < text.Length && IsNamePart(text[position])) position++;
        var name = text[start..position];
        // Case counts: "and" or "true" would be a variable.
        switch (name)
        {
            case "TRUE": Push(new(Operation.Constant, Constant: TParser.True)); return;
            case "FALSE": Push(new(Operation.Constant, Constant: TParser.False)); return;
            case "AND" or "OR": throw new ExpressionException("Expected a value", text, start);
        }

        if (TryRead('('))
        {
            Enter(start);
            ReadFunction(name, start);
            levels--;
            return;
        }

        // A name used twice shares one number and keeps the position of its first use, which
        // Compile reports if it is unknown.
        var number = names.FindIndex(known => known.Text == name);
        if (number < 0)
        {
            number = names.Count;
            names.Add(new(name, start));
        }

        Push(new(Operation.Variable, number));
    }

    /// <summary>
    /// The opening bracket is already read, and each function must read its closing one. Errors in
    /// the name or the count point to start, where the name begins.
    /// </summary>
    void ReadFunction(string name, int start)
    {
        switch (name)
        {
            case "FLOOR": ReadOneArgument(Operation.Floor, start); return;
            case "CEILING": ReadOneArgument(Operation.Ceiling, start); return;
            case "ROUND": ReadOneArgument(Operation.Round, start); return;
            case "NOT": ReadOneArgument(Operation.Not, start); return;
            case "LOG":
                // LOG(8, 2) is already joined by a Log step here. LOG(100) has left only its
                // argument, which still needs Log10.
                if (ReadArguments(Operation.Log, 2, start) == 1) steps.Add(new(Operation.Log10));
                return;
            case "MIN": ReadArguments(Operation.Min, int.MaxValue, start); return;
            case "MAX": ReadArguments(Operation.Max, int.MaxValue, start); return;
            case "IF": ReadIf(start); return;
            default: throw new ExpressionException($"Unknown name '{name}'", text, start);
        }
    }

    void ReadOneArgument(Operation operation, int start)
    {
        ReadArguments(operation, 1, start);
        steps.Add(new(operation));
    }

    /// <summary>Reads up to the closing bracket. From the second argument on, each is joined to what stands before it.</summary>
    int ReadArguments(Operation operation, int most, int start)
    {
        if (TryRead(')')) throw WrongCount(start);
        ReadRow(OrRow);
        var count = 1;
        while (!TryRead(')'))
        {
            if (!TryRead(',')) throw Fail("Expected ',' or ')'");
            if (++count > most) throw WrongCount(start);
            var argument = steps.Count;
            ReadRow(OrRow);
            // MIN(3, x, 5) gives 3, x, Min, then Min with the constant 5. A single argument stays
            // as it is.
            AddOfTwo(operation, argument);
        }

        return count;
    }

    /// <summary>Condition, value, condition, value … and the value otherwise.</summary>
    void ReadIf(int start)
    {
        if (TryRead(')')) throw WrongCount(start);
        List<int> ends = [];
        while (true)
        {
            // Only the sign behind it tells what was read: before ")" it is the value otherwise,
            // before "," a condition.
            ReadRow(OrRow);
            if (TryRead(')')) break;
            if (!TryRead(',')) throw Fail("Expected ',' or ')'");
            var otherwise = AddJump(Operation.JumpIfFalse);
            ReadRow(OrRow);
            if (TryRead(')')) throw WrongCount(start);
            Expect(',');
            // Must be added before the target is set, so that a false condition lands behind it.
            // IF(a, 2, 3) becomes 0: a, 1: JumpIfFalse to 4, 2: 2, 3: Jump to 5, 4: 3.
            ends.Add(AddJump(Operation.Jump));
            SetTarget(otherwise);
        }

        if (ends.Count == 0) throw WrongCount(start);
        foreach (var end in ends) SetTarget(end);
    }

    bool TryReadOperator(int row, out Operation operation)
    {
        SkipBlanks();
        foreach (var (sign, candidate) in operators[row])
        {
            if (string.CompareOrdinal(text, position, sign, 0, sign.Length) != 0) continue;
            var end = position + sign.Length;
            // Keeps a word such as "ORDER" from being read as OR.
            if (char.IsLetter(sign[0]) && end < text.Length && IsNamePart(text[end])) continue;

            position = end;
            operation = candidate;
            CountOperator();
            return true;
        }

        operation = default;
        return false;
    }

    void Push(ExpressionStep<T> step)
    {
        steps.Add(step);
        mostDepth = Math.Max(mostDepth, ++depth);
    }

    /// <param name="operation">Joins the two last values.</param>
    /// <param name="second">The step at which the second one begins.</param>
    void AddOfTwo(Operation operation, int second)
    {
        depth--;
        // A second operand that is just one constant is folded into the operator, which saves a
        // push and a pop. The new step keeps the index, so a jump aimed at the constant still
        // lands right.
        if (second == steps.Count - 1 && steps[second] is { Operation: Operation.Constant } step)
            steps[second] = new(operation, Constant: step.Constant, HasConstant: true);
        else steps.Add(new(operation));
    }

    /// <summary>Either way, the value before the jump doesn't count for the steps that follow.</summary>
    int AddJump(Operation operation)
    {
        steps.Add(new(operation));
        depth--;
        return steps.Count - 1;
    }

    /// <summary>
    /// Aims the jump at whatever step is added next. If none follows, the target is the number of
    /// steps, which ends the evaluation.
    /// </summary>
    void SetTarget(int jump) => steps[jump] = steps[jump] with { Argument = steps.Count };

    /// <summary>
    /// The caller lowers levels after the closing bracket, so brackets side by side don't add up.
    /// </summary>
    void Enter(int start)
    {
        if (++levels > MostLevels) throw new ExpressionException($"More than {MostLevels} nested levels", text, start);
    }

    void CountOperator()
    {
        if (++operatorCount > MostOperators) throw Fail($"More than {MostOperators} operators");
    }

    bool TryRead(char sign)
    {
        SkipBlanks();
        if (position == text.Length || text[position] != sign) return false;
        position++;
        return true;
    }

    void Expect(char sign)
    {
        if (!TryRead(sign)) throw Fail($"Expected '{sign}'");
    }

    void SkipBlanks()
    {
        while (position < text.Length && char.IsWhiteSpace(text[position])) position++;
    }

    int SkipDigits()
    {
        var start = position;
        while (position < text.Length && char.IsAsciiDigit(text[position])) position++;
        return position - start;
    }

    static bool IsNamePart(char sign) => char.IsLetterOrDigit(sign) || sign == '_';

    ExpressionException WrongCount(int start) => new("Wrong parameters count", text, start);

    ExpressionException Fail(string message) => new(message, text, position);
}
