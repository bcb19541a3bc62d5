using System.Reflection;
using Xunit.Sdk;
using Xunit.v3;

[assembly: TestCollectionOrderer(typeof(Grellix.Game.Tests.LongestFirst))]

namespace Grellix.Game.Tests;

/// <summary>
/// Classes with the trait "Pace" begin first, so that nobody waits for one of them at the end: "slow" on a test that only
/// the whole check runs, "long" on a class that every check does, "hours" on what belongs to "./check pace".
/// </summary>
public sealed class LongestFirst : ITestCollectionOrderer
{
    public IReadOnlyCollection<T> OrderTestCollections<T>(IReadOnlyCollection<T> testCollections) where T : ITestCollection
    {
        var names = typeof(LongestFirst).Assembly.GetTypes().Where(static type => type.GetMethods().Append<MemberInfo>(type).Any(HasPace)).Select(static type => $"{type.FullName} ").ToList();
        return [.. testCollections.OrderByDescending(collection => names.Exists(collection.TestCollectionDisplayName.Contains))];
    }

    static bool HasPace(MemberInfo member) => member.GetCustomAttributes<TraitAttribute>().Any(static trait => trait.Name == "Pace");
}
