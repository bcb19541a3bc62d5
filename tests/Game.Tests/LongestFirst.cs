using System.Reflection;
using Xunit.Sdk;
using Xunit.v3;

[assembly: TestCollectionOrderer(typeof(Grellix.Game.Tests.LongestFirst))]

namespace Grellix.Game.Tests;

/// <summary>
/// Classes with the trait "Pace" begin first, so that nobody waits for one of them at the end: "slow" on a test that only
/// the whole check runs, "long" on a class that every check does, "hours" on what belongs to "./check pace". Of those the
/// longest come first: "Minutes" says how long somebody plays in a test, or in all of a class, if it is more than a few.
/// </summary>
public sealed class LongestFirst : ITestCollectionOrderer
{
    public IReadOnlyCollection<T> OrderTestCollections<T>(IReadOnlyCollection<T> testCollections) where T : ITestCollection
    {
        var paces = typeof(LongestFirst).Assembly.GetTypes().Where(static type => !type.IsAbstract)
            .Select(static type => (Name: $"{type.FullName} ", Traits: type.GetMethods().Append<MemberInfo>(type).SelectMany(static member => member.GetCustomAttributes<TraitAttribute>()).ToList()))
            .Where(static type => type.Traits.Exists(static trait => trait.Name == "Pace"))
            .ToDictionary(static type => type.Name, static type => 1 + type.Traits.Where(static trait => trait.Name == "Minutes").Sum(static trait => int.Parse(trait.Value)));
        return [.. testCollections.OrderByDescending(collection => paces.FirstOrDefault(pace => collection.TestCollectionDisplayName.Contains(pace.Key)).Value)];
    }
}
