/*
 * Defines a sample tree of saved data with values, a local value, lists, dictionaries and nested
 * objects for tests of the Ud classes. GardenData is the root, Beds holds BedData by key, and each
 * bed holds MarkData. New makes an empty root and Read builds one from bytes, both through the
 * same constructor.
 */
using System.Numerics;

namespace Grellix.Framework.Tests;

/// <summary>A small tree with every kind of node and every type of value.</summary>
public sealed class GardenData : UdObject
{
    public readonly UdValue<bool> IsOpen;
    public readonly UdValue<int> Visitors;
    public readonly UdValue<long> Seeds;
    public readonly UdValue<float> Slope;
    public readonly UdValue<double> Area;
    public readonly UdValue<string?> Name;
    public readonly UdValue<DateTime> Founded;
    public readonly UdValue<GameTime> Watered;
    public readonly UdValue<Vector3> Gate;
    public readonly UdValue<BigDouble> Price;
    public readonly UdValue<ProtectedBigDouble> Debt;
    public readonly UdValue<ProtectedInt> Level;
    public readonly UdLocalValue<float> Warmth;
    public readonly UdListValue<int> Steps;
    public readonly UdDictValue<BigDouble> Stock;
    public readonly UdRepo<BedData> Beds;

    public GardenData(UdArgs args) : base(args)
    {
        // A plain value is converted from what Child returns. The text is the name of the node, so
        // it has to stay the same as long as bytes written under it are to be read.
        IsOpen = Child("open");
        Visitors = Child("visitors");
        Seeds = Child("seeds");
        Slope = Child("slope");
        Area = Child("area");
        Name = Child("name");
        Founded = Child("founded");
        Watered = Child("watered");
        Gate = Child("gate");
        Price = Child("price");
        Debt = Child("debt");
        Level = Child("level");
        Warmth = Child("warmth");
        Steps = Child("steps");
        Stock = Child("stock");
        // Nested objects need a factory, which the repo calls with the place of the bed in the
        // tree.
        Beds = new(Child("beds"), static args => new BedData(args));
    }

    public static UdRoot<GardenData> New() => UdRoot.Create(static args => new GardenData(args));

    public static UdRoot<GardenData> Read(ReadOnlyMemory<byte> bytes) => UdRoot.FromMemory(static args => new GardenData(args), bytes);
}

public sealed class BedData : UdObject
{
    public readonly UdValue<string> Plant;
    public readonly UdValue<int> Height;
    public readonly UdDict<MarkData> Marks;

    public BedData(UdArgs args) : base(args)
    {
        Plant = new(Child("plant"), "");
        // A bed without a stored height reads as 3, not as 0, and one without a plant as empty
        // text, not as null.
        Height = new(Child("height"), 3);
        Marks = new(Child("marks"), static args => new MarkData(args));
    }
}

/// <summary>
/// Has no values of its own, so a mark says something only by being there under its key.
/// </summary>
public sealed class MarkData(UdArgs args) : UdObject(args);
