/*
 * Builds a game for the save tests by walking through the fields of GameData with reflection. New
 * opens a transaction, and Fill goes down through nested records and dictionaries and asks Make
 * for each single value. One counter runs through the whole walk, so the same fields in the same
 * order give the same game each time. A kind of field or value that isn't known here throws, so
 * that it can't stay unfilled unnoticed.
 */
using System.Numerics;
using System.Reflection;

namespace Grellix.Domain.Tests;

/// <summary>A saved game in which every value of every record differs from its first one.</summary>
static class FilledGame
{
    public static UdRoot<GameData> New()
    {
        var root = UdRoot.Create(static args => new GameData(args));
        var number = 0;
        using (root.BeginTransactionScope()) Fill(root.Value, ref number);
        return root;
    }

    static void Fill(UdObject record, ref int number)
    {
        // Fields of base classes come last, so "list" isn't always filled first: only the file's order counts.
        foreach (var field in record.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
        {
            if (!typeof(UdObjectBase).IsAssignableFrom(field.FieldType)) continue;
            var node = field.GetValue(record)!;
            // Nested records have to be handled before the generic argument is read below, as a
            // field type without one would fail there.
            if (node is UdObject child)
            {
                Fill(child, ref number);
                continue;
            }

            var type = field.FieldType.GetGenericArguments()[0];
            switch (field.FieldType.Name)
            {
                case "UdValue`1" or "UdLocalValue`1":
                    field.FieldType.GetProperty("Value")!.SetValue(node, Make(type, ref number));
                    break;
                case "UdListValue`1":
                    // Two entries, so that a changed order shows as well.
                    for (var i = 0; i < 2; i++) Call(node, "Add", Make(type, ref number));
                    break;
                case "UdDictValue`1":
                    // The key takes its number before the value does: from 0, a dictionary of int
                    // gets key1 with 2 and key3 with 4.
                    for (var i = 0; i < 2; i++) Call(node, "Add", $"key{++number}", Make(type, ref number));
                    break;
                case "UdDict`1":
                    for (var i = 0; i < 2; i++) Fill((UdObject)Call(node, "Create", $"key{++number}")!, ref number);
                    break;
                default:
                    throw new NotSupportedException($"{field.Name} is a {field.FieldType}");
            }
        }
    }

    /// <summary>
    /// GetMethod throws if the name has several public overloads, and Invoke wraps an exception of
    /// the called method in a TargetInvocationException.
    /// </summary>
    static object? Call(object node, string method, params object[] arguments) => node.GetType().GetMethod(method)!.Invoke(node, arguments);

    /// <summary>
    /// Counts up before use, so the first number is 1 and not the 0 that an unset value would have.
    /// </summary>
    static object Make(Type type, ref int number)
    {
        number++;
        if (type == typeof(bool)) return true;
        if (type == typeof(int)) return number;
        if (type == typeof(float)) return number + 0.5f;
        if (type == typeof(double)) return number + 0.1;
        if (type == typeof(string)) return $"text {number}";
        if (type == typeof(DateTime)) return new DateTime(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc).AddMinutes(number);
        if (type == typeof(GameTime)) return new GameTime(new DateTime(2024, 1, 1, 0, 0, 0, DateTimeKind.Utc).AddHours(number));
        // The parts differ from each other, so that swapped ones are noticed.
        if (type == typeof(Vector3)) return new Vector3(number, -number, 0.25f);
        if (type == typeof(BigDouble)) return new BigDouble(1.5, number);
        if (type == typeof(ProtectedBigDouble)) return new ProtectedBigDouble(new BigDouble(1.5, number));
        if (type == typeof(ProtectedInt)) return new ProtectedInt(number);
        if (type == typeof(Drop)) return Drop.LootBox("lootbox", $"box{number}", [Drop.Int("item", "hat", number), Drop.BigDouble("currency", "gem", number)]);
        if (type == typeof(RewardSlot)) return new RewardSlot(RewardType.Upgrade, $"slot{number}", null, number, true);
        throw new NotSupportedException($"No value is known for {type}");
    }
}
