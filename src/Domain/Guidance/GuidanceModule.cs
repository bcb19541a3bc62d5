/*
 * Wires the guidance classes together in two passes: Setup names the types that the module
 * provides, and Install registers the same types, each as itself, and awaits them one by one. Both
 * lists keep one order, with classes that others take in their constructors first. A new class
 * goes into both, below all that it takes.
 */
namespace Grellix.Domain;

/// <summary>Each of them knows only those above it.</summary>
public sealed class GuidanceModule : ScriptableModule
{
    public override void Setup(ModuleSetup module)
    {
        module.Provides<FollowedQuest>();
        module.Provides<Sources>();
        module.Provides<Surroundings>();
        module.Provides<Opener>();
        module.Provides<PreyFinder>();
        module.Provides<Tomorrow>();
        module.Provides<Flights>();
        module.Provides<Warmth>();
        module.Provides<Gains>();
        module.Provides<StepFinder>();
        module.Provides<QuestSteps>();
        module.Provides<AimParts>();
        module.Provides<GoalChoice>();
        module.Provides<Untried>();
        module.Provides<Investments>();
        module.Provides<TodaysGoals>();
        module.Provides<GuidanceModel>();
        module.Provides<Savings>();
    }

    /// <summary>
    /// One registration ends before the next begins, so the order of these lines is the order in
    /// which the classes become known.
    /// </summary>
    public override async Task Install(Resolver resolver)
    {
        await resolver.Register<FollowedQuest>().ToAsync<FollowedQuest>();
        await resolver.Register<Sources>().ToAsync<Sources>();
        await resolver.Register<Surroundings>().ToAsync<Surroundings>();
        await resolver.Register<Opener>().ToAsync<Opener>();
        await resolver.Register<PreyFinder>().ToAsync<PreyFinder>();
        await resolver.Register<Tomorrow>().ToAsync<Tomorrow>();
        await resolver.Register<Flights>().ToAsync<Flights>();
        await resolver.Register<Warmth>().ToAsync<Warmth>();
        await resolver.Register<Gains>().ToAsync<Gains>();
        await resolver.Register<StepFinder>().ToAsync<StepFinder>();
        await resolver.Register<QuestSteps>().ToAsync<QuestSteps>();
        await resolver.Register<AimParts>().ToAsync<AimParts>();
        await resolver.Register<GoalChoice>().ToAsync<GoalChoice>();
        await resolver.Register<Untried>().ToAsync<Untried>();
        // Takes seven of those above, from FollowedQuest down to Untried, so it can't move up past
        // Untried.
        await resolver.Register<Investments>().ToAsync<Investments>();
        await resolver.Register<TodaysGoals>().ToAsync<TodaysGoals>();
        // Joins eleven of those above, TodaysGoals the last of them. It also takes IWays, which
        // this module doesn't register and relies on getting from elsewhere.
        await resolver.Register<GuidanceModel>().ToAsync<GuidanceModel>();
        await resolver.Register<Savings>().ToAsync<Savings>();
    }
}
