/*
 * Runs a simulator named on the command line through reflection and prints what came of it. Run
 * turns the outcome into an exit code; Play creates the simulator, reads the operations, sets the
 * fields, seeds the chances, calls Init and then the operations in the given order, and ends with
 * Report. The public fields and methods of a simulator thus form its command line, so renaming one
 * changes what must be typed. All text goes to standard error.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using Grellix.Engine;

namespace Grellix.Simulators;

/// <summary>First come fields by their names, then operations with their arguments, one after the other.</summary>
public static class CommandLine
{
    const string TablesFolder = "artifacts/simulators";
    const int RowsShown = 20, BarWidth = 50;

    static readonly (string Name, Type Type)[] simulators =
    [
        ("cookies", typeof(CookieSimulator)),
        ("candies", typeof(HaloweenSimulator)),
        ("mushrooms", typeof(MushroomFarmSimulator)),
        ("scientist", typeof(ScientistSimulator)),
        ("profit", typeof(ProbabilityModelGrellixOperations)),
    ];

    /// <summary>
    /// Gives 0 after a run or the help, 2 for an ArgumentException, which is how Play and Read
    /// report a wrong word, and 1 for trouble with files. Other exceptions pass through.
    /// </summary>
    public static int Run(string[] args)
    {
        if (args.Length == 0)
        {
            foreach (var (name, type) in simulators) Describe(name, type);
            Console.Error.WriteLine("Besides: to=FOLDER for the tables, seed=NUMBER for the same chances again.");
            return 0;
        }

        try
        {
            Play(args);
            return 0;
        }
        catch (ArgumentException mistake)
        {
            Console.Error.WriteLine(mistake.Message);
            return 2;
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine(problem.Message);
            return 1;
        }
    }

    static void Play(string[] args)
    {
        // For an unknown name Array.Find gives a default tuple, and its null Type leads to the
        // throw.
        var type = Array.Find(simulators, one => one.Name == args[0]).Type ?? throw new ArgumentException($"There is no simulator '{args[0]}', but {string.Join(", ", simulators.Select(static one => one.Name))}.");
        var simulator = Activator.CreateInstance(type)!;
        // Fields end at the first word without '='. So "mushrooms to=out Step 10 0.5" gives the
        // field to=out and the operation Step with 10 and 0.5.
        var fields = args.Skip(1).TakeWhile(static arg => arg.Contains('=')).ToList();
        // The operations are read before Init runs, so a misspelt one stops the run before it
        // begins.
        var operations = ReadOperations(type, args.Skip(1 + fields.Count).ToArray());

        var seed = Random.Shared.Next();
        if (simulator is ITableWriter writer) writer.Folder = TablesFolder;
        // Splits at the first '=', so a value may contain more of them. Of a name given twice the
        // last value stays.
        foreach (var (name, value) in fields.Select(static field => (field[..field.IndexOf('=')], field[(field.IndexOf('=') + 1)..])))
        {
            if (name == "seed") seed = (int)Read(name, value, typeof(int));
            else if (name == "to" && simulator is ITableWriter table) table.Folder = value;
            else if (FieldsOf(type).FirstOrDefault(one => one.Name == name) is { } field && IsPlain(field.FieldType)) field.SetValue(simulator, Read(name, value, field.FieldType));
            else throw new ArgumentException($"'{args[0]}' has no field '{name}' that can be set.");
        }

        Chance.Seed(seed);
        Console.Error.WriteLine($"seed={seed}");
        try
        {
            // The fields are already set here, so whatever Init assigns replaces the command line:
            // totalTime of the cookies starts at 0 whatever was given, while numberFunction keeps
            // its value.
            Call(simulator, type.GetMethod("Init")!, []);
            foreach (var (operation, arguments) in operations) Call(simulator, operation, arguments);
        }
        catch (SimulationEndedException end)
        {
            // An operation that ends the simulation skips those after it, but the report still
            // follows.
            Console.Error.WriteLine(end.Message);
        }

        Report(simulator);
    }

    static List<(MethodInfo Operation, object[] Arguments)> ReadOperations(Type type, ReadOnlySpan<string> words)
    {
        var operations = new List<(MethodInfo, object[])>();
        while (words.Length > 0)
        {
            var name = words[0];
            var operation = OperationsOf(type).FirstOrDefault(one => one.Name == name) ?? throw new ArgumentException($"There is no operation '{name}'.");
            var parameters = ArgumentsOf(operation).ToList();
            // The name itself is still among the words, so equal counts mean that one argument is
            // missing.
            if (words.Length <= parameters.Count) throw new ArgumentException($"{Signature(operation)} needs {parameters.Count} arguments.");
            var arguments = new object[parameters.Count];
            for (var i = 0; i < arguments.Length; i++) arguments[i] = Read(parameters[i].Name!, words[1 + i], parameters[i].ParameterType);
            operations.Add((operation, arguments));
            words = words[(1 + arguments.Length)..];
        }

        return operations;
    }

    /// <summary>What an operation takes by reference is the simulator's own field of that type, as its computer is.</summary>
    static void Call(object simulator, MethodInfo operation, object[] arguments)
    {
        var own = operation.GetParameters().Where(static parameter => parameter.ParameterType.IsByRef)
            .Select(parameter => FieldsOf(simulator.GetType()).First(field => field.FieldType == parameter.ParameterType.GetElementType())).ToList();
        // Values for by-reference parameters fill the front of the array, so an operation must
        // declare these before its plain ones. Invoke puts changed values back into the array, and
        // the loop below stores them in the fields.
        object?[] all = [.. own.Select(field => field.GetValue(simulator)), .. arguments];
        // Without DoNotWrapExceptions a SimulationEndedException would arrive inside a
        // TargetInvocationException and miss its catch in Play.
        var result = operation.Invoke(simulator, BindingFlags.DoNotWrapExceptions, null, all, null);
        for (var i = 0; i < own.Count; i++) own[i].SetValue(simulator, all[i]);
        if (result is not null) Console.Error.WriteLine($"{operation.Name}: {Numbers.Text(result)}");
    }

    static object Read(string name, string text, Type type)
    {
        try
        {
            return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (Exception exception) when (exception is FormatException or OverflowException)
        {
            throw new ArgumentException($"{name}: '{text}' is no {NameOf(type)}.");
        }
    }

    static void Describe(string name, Type type)
    {
        var made = Activator.CreateInstance(type);
        Console.Error.WriteLine($"{name}\n  {string.Join(' ', FieldsOf(type).Where(static field => IsPlain(field.FieldType)).Select(field => $"{field.Name}={Convert.ToString(field.GetValue(made), CultureInfo.InvariantCulture)}"))}");
        Console.Error.WriteLine($"  {string.Join("\n  ", OperationsOf(type).Select(Signature))}\n");
    }

    /// <summary>What a person reads after a run: the fields, some rows of the table, and a bar for each number of a list.</summary>
    static void Report(object simulator)
    {
        foreach (var field in FieldsOf(simulator.GetType()))
        {
            var value = field.GetValue(simulator);
            if (IsPlain(field.FieldType)) Console.Error.WriteLine($"{field.Name} = {Numbers.Text(value)}");
            else if (value is List<float> floats) DrawBars(field.Name, floats.ConvertAll(static number => (double)number));
            else if (value is List<double> doubles) DrawBars(field.Name, doubles);
            else if (value is IList list) foreach (var entry in list) Console.Error.WriteLine($"{field.Name} {list.IndexOf(entry)} = {entry}");
            else Console.Error.WriteLine($"{field.Name} = {value}");
        }

        if (simulator is not ITableWriter writer) return;
        var rows = File.ReadAllLines(writer.Path);
        Console.Error.WriteLine($"\n{writer.Path}: {Math.Max(rows.Length - 1, 0)} rows");
        if (rows.Length > 1) PrintRows(rows);
    }

    static void PrintRows(string[] rows)
    {
        var shown = Math.Min(RowsShown, rows.Length - 1);
        // Picks rows evenly from the first to the last, with the header at index 0 in front. Of
        // 100 rows, i = 0, 1 and 19 give rows 1, 6 and 100. A single row is a case of its own
        // because shown - 1 would divide by zero, and the long keeps the product from overflowing.
        var table = Enumerable.Range(0, shown).Select(i => 1 + (shown == 1 ? 0 : (int)((long)i * (rows.Length - 2) / (shown - 1)))).Prepend(0).Select(i => rows[i].Split(';')).ToList();
        // The columns are counted in the header, so a row needs as many cells as the header has.
        var widths = Enumerable.Range(0, table[0].Length).Select(column => table.Max(row => row[column].Length)).ToList();
        foreach (var row in table) Console.Error.WriteLine(string.Join("  ", row.Select((cell, column) => cell.PadLeft(widths[column]))));
    }

    static void DrawBars(string name, List<double> numbers)
    {
        // Max would throw on an empty list.
        if (numbers.Count == 0) return;
        Console.Error.WriteLine(name);
        var most = numbers.Max();
        // The greatest number gets 50 marks and the others their share, rounded down: beside an 8,
        // a 2 gets 12. If none is above zero there are no marks.
        for (var i = 0; i < numbers.Count; i++) Console.Error.WriteLine($"{i,4}  {new string('#', most > 0 ? (int)(BarWidth * numbers[i] / most) : 0),-BarWidth}  {Numbers.Text((float)numbers[i])}");
    }

    static string Signature(MethodInfo operation) => string.Join(' ', ArgumentsOf(operation).Select(static parameter => $"{parameter.Name}:{NameOf(parameter.ParameterType)}").Prepend(operation.Name));

    static IEnumerable<FieldInfo> FieldsOf(Type type) => type.GetFields(BindingFlags.Instance | BindingFlags.Public);

    /// <summary>
    /// Leaves out property accessors, methods that stem from object even when overridden, and
    /// methods with a by-value parameter that is not plain.
    /// </summary>
    static IEnumerable<MethodInfo> OperationsOf(Type type) => type.GetMethods(BindingFlags.Instance | BindingFlags.Public)
        .Where(static method => !method.IsSpecialName && method.GetBaseDefinition().DeclaringType != typeof(object) && ArgumentsOf(method).All(static parameter => IsPlain(parameter.ParameterType)));

    static IEnumerable<ParameterInfo> ArgumentsOf(MethodInfo operation) => operation.GetParameters().Where(static parameter => !parameter.ParameterType.IsByRef);

    /// <summary>
    /// Numbers, bool and char are primitive; string, decimal and enums are not, so such fields
    /// cannot be set.
    /// </summary>
    static bool IsPlain(Type type) => type.IsPrimitive;

    static string NameOf(Type type) => type == typeof(bool) ? "true or false" : type == typeof(int) ? "whole number" : "number";
}
